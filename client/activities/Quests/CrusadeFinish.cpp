/*
 * Fills the general cost dialog with the price and question for ending a crusade early, and adds
 * the crusade's progress and heroes.
 */
#include "Quests/CrusadeFinish.h"

#include "Hero/HeroManager.h"
#include "LineUp/ArenaHeroView.h"
#include "Quests/DailyAchieveManager.h"
#include "Serialize.h"
#include "platform/Widgets.h"

REGISTER_DIALOG(CrusadeFinish, "Achieve.CrusadeFinish");

static CostConfirmPanel::Args questionOf(int id) {
    const DailyAchieve* crusade = DailyAchieveManager::instance().getCrusade(id);
    // The cast relies on the manager building its crusades from CrusadeConfig rows only.
    return {.cost = crusade ? static_cast<const CrusadeConfig*>(crusade->config)->acceleratemoney : 0,
            .desc = Serialize::text("achieve_finishNow"),
            .fileName = "MenuScene/NodeUI/TaskCrusadeFinish",
            .okHandler = [id] { DailyAchieveManager::instance().onFinishCrusadeRequest(id); },
            .check =
                [id] {
                    // Looked up again by id, because a reply can rebuild the list while the dialog
                    // is open and a kept pointer would dangle.
                    const DailyAchieve* running = DailyAchieveManager::instance().getCrusade(id);
                    return running && running->isRunning() && running->getLeftTime() > 0;
                }};
}

CrusadeFinish::CrusadeFinish(const Args& args)
    : CostConfirmPanel(questionOf(args.crusadeId)), m_crusadeId(args.crusadeId) {}

void CrusadeFinish::initNode() {
    CostConfirmPanel::initNode();
    const DailyAchieve* crusade = DailyAchieveManager::instance().getCrusade(m_crusadeId);
    if (!crusade) return;
    // Progress runs from 0 to 1, so 0.25 becomes 25 percent.
    need<ProgressBar>("process").setPercent(crusade->getProgress() * 100);
    for (const int heroId : crusade->heroes) {
        if (const Hero* hero = HeroManager::instance().getHero(heroId))
            need("heros").addChild(create<ArenaHeroView>(ArenaHeroView::infoOf(hero)));
    }
}
