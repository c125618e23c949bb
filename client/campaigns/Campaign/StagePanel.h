#pragma once

#include "Campaign/GameStageManager.h"
#include "Dialog.h"
#include "Player/GamePlayer.h"

class PageView;
class StagePage;

// The map of the campaign (战役), with a page for each chapter that the player has reached. Two tabs switch between the
// normal and the elite campaign.
class StagePanel : public Dialog, public GameStageObserver, public PlayerObserver {
public:
    struct Args {
        // Which chapter is shown first: the chapter of the last stage that the player opened, or one with a star box
        // that he can take. By default it is the chapter of the next stage.
        bool lastchapter = false, box = false;
        int type = 0;  // a GameStageManagerStageType; 0: the campaign that the player opened last
        FIELDS(lastchapter, box, type);
    };
    explicit StagePanel(Args args);
    void onStarRewardChanged(int chapterId, int level) override;
    void onVisitHero(const StageVisit& visit) override;
    void onPlayerAttrChanged(PlayerAttr attrId, int64_t old, int64_t value) override;

protected:
    void initNode() override;

private:
    using Type = GameStageManagerStageType;
    bool selectTab(Type type);
    void buildPages(int chapterId);  // also shows this chapter
    void refresh();
    void onTurn(int index);
    const GameChapter* getChapter() const;
    int getPageCount() const;
    void onNextChapter();
    void refreshVigor();
    void refreshVisitNode();
    void refreshMarks();

    const Args m_args;
    Type m_type;
    PageView* m_pageView = nullptr;
    std::vector<StagePage*> m_pages;
    TerrTabGroupBehaviour m_tabs;
    bool m_hasSpoken = false;  // true: the speech bubble no longer appears
};
