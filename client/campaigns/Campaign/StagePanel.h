#pragma once

#include "Campaign/GameStageManager.h"
#include "Dialog.h"
#include "Player/GamePlayer.h"

class PageView;
class StagePage;

// The map of the campaign, a page for each chapter that the player has reached, for both campaigns.
class StagePanel : public Dialog, public GameStageObserver, public PlayerObserver {
public:
    struct Args {
        // Where the player was last, or where a box waits for him, not where the next stage is.
        bool lastchapter = false, box = false;
        int type = 0;  // of the campaign; by default where the player was last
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
    void buildPages(int chapterId);  // and shows this one
    void refresh();                  // after the server has spoken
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
    bool m_hasSpoken = false;  // the bubble is seen once
};
