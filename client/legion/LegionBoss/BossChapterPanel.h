#pragma once

#include <vector>

#include "Dialog.h"
#include "LegionBoss/FamilyBossManager.h"

class BossStageView;

// A chapter of the legion's boss: who stands where, how many men they have left, and who is at them.
class BossChapterPanel : public Dialog, public FamilyBossObserver, public FamilyObserver {
public:
    struct Args {
        int chapterId = 1;
        int stageId = 0;  // who is chosen while he stands; 0: the first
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
    const FamilyBossChapter& getChapter() const { return *FamilyBossManager::instance().getChapter(m_chapterId); }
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

// Home from a fight, to where the player was.
void returnToBossChapter(int chapterId, int stageId);
