/*
 * Shows how a challenge went. The shares and rewards come with the arguments, but progress and
 * gain are read from the stage, where the challenge reply has stored them beforehand. showTeams()
 * first fills the views of the line-ups that fought, then shares the width among them. The button
 * queues a dialog for this copy and changes to the menu scene.
 */
#include "DailyCopies/SingleStageEndPanel.h"

#include <nlohmann/json.hpp>

#include "Campaign/GameStage.h"
#include "DailyCopies/SingleManager.h"
#include "Figures/Moment.h"
#include "Hero/HeroManager.h"
#include "Home/MenuScene.h"
#include "Item/ItemRow.h"
#include "LineUp/ArenaHeroView.h"
#include "LineUp/TeamFlag.h"
#include "Serialize.h"
#include "Util/FindIn.h"
#include "platform/Audio.h"
#include "platform/Widgets.h"

REGISTER_DIALOG(SingleStageEndPanel, "SingleDaily.SingleStageEndPanel");

void SingleStageEndPanel::initNode() {
    const GameSingleStage& stage = mustExist(SingleManager::instance().getStage(m_args.stageId));
    const int progress = stage.getCurentPercent(), change = stage.getProgressChange();
    need<Label>("number").setString(std::to_string(progress) + "%");
    auto& bar = need<ProgressBar>("board.jindutiao");
    // The bar starts at the old best result if there is a gain: 55 percent with a gain of 15 gives
    // 40, with 55 as the planned value. Without a gain both values are the last result.
    bar.setPercent(static_cast<float>(progress - change));
    bar.setPlanned(static_cast<float>(progress));
    need("board.change").setVisible(change > 0);
    need<Label>("board.change.numbertisheng").setString(std::to_string(change) + "%");
    showTeams();
    need<ItemRow>("board.rewards").show(m_args.rewards);
    bringRewards(need("board.rewards"));
    need("board.button").setCareful(false);
    // Takes the type by value, so the handler doesn't depend on this function's locals. The dialog
    // is queued before the scene changes.
    need("board.button").onTap([copy = stage.getConfig().type] {
        Scene::addDelayDialog("Warfare.WarfarePanel", {{"tabIndex", 1}, {"arg", {{"id", copy}}}});
        switchScene<MenuScene>();
    });
    Audio::playEffect("Win.mp3");
}

// Shows the first hero of each line-up that has fought, and its share of the damage.
void SingleStageEndPanel::showTeams() {
    constexpr float kRoom = 600, kGap = 10, kWithBar = 290, kHero = 72;
    const GameSingleStage& stage = mustExist(SingleManager::instance().getStage(m_args.stageId));
    std::vector<Node*> shown;
    for (int number = 1; number <= GameSingleStage::kMaxTeam; ++number) {
        Node& view = need("board.team" + std::to_string(number));
        const LineUp& team = stage.getTeam(number);
        const int* hurt = findIn(m_args.hurts, number);
        view.setVisible(hurt && !team.empty());
        // Skipping here also protects the lines below, which dereference hurt and the first entry
        // of the line-up.
        if (!view.isVisible()) continue;
        shown.push_back(&view);
        const Hero* hero = HeroManager::instance().getHero(team.begin()->second);
        auto& card = view.need("hero").add(create<ArenaHeroView>(ArenaHeroView::infoOf(hero)));
        card.setScale(kHero / card.getContentSize().width);
        card.setPlacement({});
        view.need<Label>("name").setString(Serialize::format("DailyCopy_team", teamNumeral(number)));
        view.need<Label>("numbershanghai").setString(std::to_string(*hurt) + "%");
        view.need<ProgressBar>("share").setPercent(static_cast<float>(*hurt));
    }
    // A second loop, because the width depends on how many views are shown. One gets min(580, 600)
    // = 580, two get 295 each and three about 193. Bar and caption need 290, so they disappear
    // with three line-ups. With none shown the loop doesn't run, so nothing is divided by 0.
    for (Node* view : shown) {
        const auto count = static_cast<float>(shown.size());
        const float width = std::min(2 * kWithBar, (kRoom - kGap * (count - 1)) / count);
        view->setContentSize({width, view->getContentSize().height});
        for (const char* part : {"share", "caption"}) view->need(part).setVisible(width >= kWithBar);
    }
}
