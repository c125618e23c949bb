#pragma once

#include <memory>

#include "Server.h"
#include "war/WarField.h"

// A war or a match that goes on when the server has been started anew. What was saved of it waits until somebody asks,
// since a war can't be without its office.
//
//   struct OwnWar {
//       KeptWar<War> war;
//       KEPT("OwnWar", war);
//   };
//   if (!own.war.resume(*office)) ...   what was saved can't be read any more: pay it back
//   own.war.live();                     whoever was away, and the server too: it is as if they had been there
template <class War>
class KeptWar {
public:
    War* get() const { return m_war.get(); }
    void begin(std::shared_ptr<War> war) {
        m_war = std::move(war);
        m_saved = nullptr;
        m_lived = now() - 1;
    }
    void end() { *this = {}; }

    bool isWaiting() const { return !m_saved.is_null(); }
    const nlohmann::json& saved() const { return m_saved; }
    bool resume(WarOffice& office) {
        if (!isWaiting()) return true;
        auto war = std::make_shared<War>(office, WarField::Saved());
        FieldReader reader("a war that was saved");
        reader.read(m_saved, *war);
        if (!reader.isSound() || !war->isOnTodaysMap()) return false;
        const int64_t lived = m_lived;
        begin(std::move(war));
        if (lived > 0) m_lived = lived;  // older ones stood still while nobody was there
        return true;
    }

    // Each second since the last one, as if it were that one still, until the war is over.
    void live() {
        const std::shared_ptr<War> war = m_war;
        bool isOver = !war;
        const auto at = [&](int64_t second, const std::function<void()>& work) {
            if (isOver) return;
            World::instance().during(second, [&] {
                work();
                isOver = war->isOver();
            });
        };
        at(m_lived, [] {});
        while (!isOver && m_lived < now()) {
            at(++m_lived, [&] {
                if (auto& luck = World::instance().luck) luck->meetHour();
                runByItself([&] { war->tick(); });  // the next second may go better
            });
        }
    }
    int64_t lived() const { return m_lived; }  // the last of these seconds

    template <class Visitor>
    void eachField(Visitor& visitor) {
        const PackedMessages packed;
        visitor("lived", m_lived);
        if (m_war)
            visitor("war", *m_war);
        else
            visitor("war", m_saved);
    }

private:
    std::shared_ptr<War> m_war;
    nlohmann::json m_saved;
    int64_t m_lived = 0;
};
