#pragma once

#include <vector>

#include "Dialog.h"
#include "LegionBoss/FamilyBossManager.h"
#include "Util/FindIn.h"

class BossStageView;

// The dialog of a chapter of the legion boss (军团boss). It shows the three enemies, their remaining soldiers, and
// which of them a member is fighting.
class BossChapterPanel : public Dialog, public FamilyBossObserver, public FamilyObserver {
public:
    struct Args {
        int chapterId = 1;
        int stageId = 0;  // the enemy to select if he isn't defeated; 0: the first
        FIELDS(chapterId, stageId);
    };
    explicit BossChapterPanel(Args args);
    void onRefreshBossChapter(int chapterId) override;
    void onGetBossReward() override { refresh(); }
    void onGetBossRankList(const msg::msgs12116&) override { refresh(); }
    void onMyFamilyChange() override { refresh(); }
    void onGetFamilyInfoChange(bool hasFamily) override;

protected:
    void initNode() override;

private:
    const FamilyBossChapter& getChapter() const {
        return mustExist(FamilyBossManager::instance().getChapter(m_chapterId));
    }
    void choose(int orderIndex);
    int getChosen() const;
    void refresh();
    void countDown();
    void askToOpen();

    const int m_chapterId;
    int m_chosen = 1;
    bool m_isTapped = false;
    std::vector<BossStageView*> m_stages;
};

// Returns from a fight to the home scene and opens BossChapterPanel again.
void returnToBossChapter(int chapterId, int stageId);
