#pragma once

#include <cstdint>
#include <vector>

#include "Dialog.h"
#include "LineUp/ArenaHeroView.h"

// After a fight against the legion's boss, one's own or one that was watched: how many men it has cost him.
class FamilyBossOverPanel : public Dialog {
public:
    struct Args {
        int chapterId = 1, stageId = 0;
        int64_t damage = 0;
        std::vector<ArenaHeroView::Info> heroes;  // who fought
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
