#pragma once

#include <algorithm>
#include <map>
#include <memory>
#include <vector>

#include "Server.h"

// The wars of one kind, or the matches, that are under way. They are the world's: each lives every second, whoever is
// there, and all who fight in one meet on its map.
//
//   class RescueWar {
//   public:
//       static std::string savedName() { return "RescueWars"; }
//       RescueWar() = default;               // its FIELDS are read then
//       bool isValid() const;                // false: tables have changed since it was saved, and it ends
//       bool has(int64_t role) const;        // who fights in it
//       int64_t next(int64_t after) const;   // when it lives on; kNever once it is over, and can only be looked at
//       void tick();
//       FIELDS(...);
//   };
//   wars<RescueWar>().begin(std::make_shared<RescueWar>(legions));
//   if (RescueWar* war = wars<RescueWar>().of(peer.role().id)) ...
//   const WorldRule clock([](int64_t after) { return wars<RescueWar>().next(after); },
//                         [] { wars<RescueWar>().tick(); });
template <class War>
class Wars {
public:
    War& begin(std::shared_ptr<War> war) {
        const int64_t number = m_all.empty() ? 1 : m_all.rbegin()->first + 1;
        return *(m_all[number] = std::move(war));
    }
    // Null for none; of several the last.
    template <class Test>
    War* find(Test test) const {
        const auto war = std::find_if(m_all.rbegin(), m_all.rend(), [&](const auto& one) { return test(*one.second); });
        return war == m_all.rend() ? nullptr : war->second.get();
    }
    War* of(int64_t role) const {
        return find([=](const War& war) { return war.has(role); });
    }
    // Those that still run are gone without a result.
    template <class Test>
    void end(Test test) {
        std::erase_if(m_all, [&](const auto& one) { return test(*one.second); });
    }
    std::vector<std::shared_ptr<War>> all() const {
        std::vector<std::shared_ptr<War>> wars;
        for (const auto& [number, war] : m_all) wars.push_back(war);
        return wars;
    }
    int64_t next(int64_t after) const {
        int64_t next = kNever;
        for (const auto& [number, war] : m_all) next = std::min(next, war->next(after));
        return next;
    }
    void tick() {
        for (const auto& war : all()) {
            if (war->next(now() - 1) <= now()) runGuarded([&] { war->tick(); });  // the next second may go better
        }
    }

    // --- each has a row of its own
    static std::string savedName() { return War::savedName(); }
    template <class Visitor>
    void eachField(Visitor& visitor) {
        std::vector<int64_t> numbers;
        for (const auto& [number, war] : m_all) numbers.push_back(number);
        visitor("numbers", numbers);
        for (const int64_t number : numbers) {
            if (!m_all.contains(number)) m_all[number] = std::make_shared<War>();
        }
    }
    template <class Work>
    void eachPart(Work work) {
        for (const auto& [number, war] : m_all) work(number, *war);
    }
    void dropPart(int64_t number) { m_all.erase(number); }

private:
    std::map<int64_t, std::shared_ptr<War>> m_all;
};

template <class War>
Wars<War>& wars() {
    return World::instance().states.get<Wars<War>>();
}
