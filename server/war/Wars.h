#pragma once

#include <algorithm>
#include <map>
#include <memory>
#include <vector>

#include "Server.h"

// All wars or matches of one class. Wars<Realm>, for example, contains the matches and the emperor war. The wars belong
// to the server and not to a player, and continue even if no player is online.
//
//   class RescueWar {
//   public:
//       static std::string savedName() { return "RescueWars"; }
//       RescueWar() = default;               // for loading a saved war
//       bool isValid() const;                // optional; a saved war for which this is false is deleted
//       bool has(int64_t role) const;        // true if this player takes part in the war
//       int64_t next(int64_t after) const;   // time of the next tick; kNever when the war is over
//       void tick();
//       FIELDS(...);
//   };
//   wars<RescueWar>().begin(std::make_shared<RescueWar>(fightTime, legions));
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
    // Returns the latest war for which the test is true, or null.
    template <class Test>
    War* find(Test test) const {
        const auto war = std::find_if(m_all.rbegin(), m_all.rend(), [&](const auto& one) { return test(*one.second); });
        return war == m_all.rend() ? nullptr : war->second.get();
    }
    War* of(int64_t role) const {
        return find([=](const War& war) { return war.has(role); });
    }
    // Deletes wars. Those that are still running end without a result.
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
            // After an error, the war continues with its next tick.
            if (war->next(now() - 1) <= now()) runGuarded([&] { war->tick(); });
        }
    }

    // --- for saving: each war has its own row in the database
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

// Within a second, updates the player's heroes and his name on the maps of all matches and wars. Call this when they
// may have changed.
void updateMaps(Peer& peer);
