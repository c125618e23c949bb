#pragma once

#include "Campaign/GameStageManager.h"
#include "Dialog.h"

class PageView;

// 拜访名将: visits to the famous heroes of a chapter. The player can turn to other chapters that have such heroes. The
// server decides which hero the player wins. Meanwhile, a light moves from card to card, and it finally stops at this
// hero. At the last visit of a chapter, the light doesn't move, because only one hero is left.
class StageVisitHeroPanel : public Dialog, public GameStageObserver {
public:
    struct Args {
        int chapterId = 1;
        FIELDS(chapterId);
    };
    explicit StageVisitHeroPanel(Args args);
    void onExit() override;
    void onVisitHero(const StageVisit& visit) override;
    void onVisitRefused() override;

protected:
    void initNode() override;

private:
    const GameChapter& getChapter() const;
    Node& getPage() const;  // the current page
    void onTurn(int index);
    void showCards(int index);
    void refreshPage();
    void refreshVisitStateNode();
    void askToVisit();
    void visit();
    void setWaiting(bool isWaiting);
    void light(int pos);  // 0: none
    void step();
    void stopOnHero();
    void showResult();

    const int m_firstChapter;
    std::vector<int> m_chapters;  // chapter ids, by page
    std::vector<Node*> m_pages;
    PageView* m_pageView = nullptr;
    bool m_isWaiting = false;  // from the tap until the reply has arrived and the light has stopped
    bool m_isRunning = false;  // the light moves during this visit
    int m_lightPos = 0, m_steps = 0;
    StageVisit m_won;
    int m_stepsLeft = 0;             // minimum number of steps of the light after the reply
    std::vector<int> m_ownedHeroes;  // stored at the tap, because the new hero can arrive before the reply
};
