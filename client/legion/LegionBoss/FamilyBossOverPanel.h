#pragma once

#include <cstdint>
#include <vector>

#include "Dialog.h"
#include "LineUp/ArenaHeroView.h"

// The result of a fight against the legion boss or one of his vanguards: how many soldiers the enemy has lost. The
// player has fought himself or watched another member.
class FamilyBossOverPanel : public Dialog {
public:
    struct Args {
        int chapterId = 1, stageId = 0;
        int64_t damage = 0;
        std::vector<ArenaHeroView::Info> heroes;  // the attacker's heroes
        FIELDS(chapterId, stageId, damage);
    };
    explicit FamilyBossOverPanel(Args args);

protected:
    void initNode() override;
    void onTouchMask(const Touch&) override { leave(); }

private:
    void leave() const;
    const Args m_args;
};
