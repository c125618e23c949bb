#pragma once

#include "Campaign/GameStageManager.h"
#include "Dialog.h"

class PageView;

// Visits to famous heroes, a page for each chapter that has some. Whom the player wins is the server's choice; until it
// is known a light runs from card to card, and it ends on him.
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
    Node& getPage() const;  // that is shown
    void onTurn(int index);
    void refreshPage();
    void refreshVisitStateNode();
    void visit();
    void setWaiting(bool isWaiting);
    void light(int pos);  // 0: none
    void step();
    void stopOnHero();
    void showResult();

    const int m_firstChapter;
    std::vector<int> m_chapters;  // by page
    std::vector<Node*> m_pages;
    PageView* m_pageView = nullptr;
    bool m_isWaiting = false;  // from the tap to the answer, and to the end of the light's run
    bool m_isRunning = false;  // the light
    int m_lightPos = 0, m_steps = 0;
    StageVisit m_won;
    int m_stepsLeft = 0;             // after the answer
    std::vector<int> m_ownedHeroes;  // at the tap: his card may come before the answer
};
