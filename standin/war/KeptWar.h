#pragma once

#include <memory>

#include "States.h"
#include "war/WarField.h"

// A war or a match that goes on when the server has been started anew. What was saved of it waits until somebody asks,
// since a war can't be without its office.
//
//   struct OwnWar {
//       KeptWar<War> war;
//       KEPT("OwnWar", war);
//   };
//   if (!own.war.resume(*office)) ...   what was saved can't be read any more: pay it back
template <class War>
class KeptWar {
public:
    War* get() const { return m_war.get(); }
    void begin(std::shared_ptr<War> war) {
        m_war = std::move(war);
        m_saved = nullptr;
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
        begin(std::move(war));
        return true;
    }

    template <class Visitor>
    void eachField(Visitor& visitor) {
        const PackedMessages packed;
        if (m_war)
            visitor("war", *m_war);
        else
            visitor("war", m_saved);
    }

private:
    std::shared_ptr<War> m_war;
    nlohmann::json m_saved;
};
