/*
 * Shows how a challenge ended and leads the player back to the arena. Both dialogs keep a copy of
 * the result and share the helpers for the ranks and the rewards. On leaving, returnToArena()
 * queues the arena's dialog and switches to the menu scene. After a win it also hands over a new
 * best rank, and after a loss the player may go to the editor of his defence instead.
 */
#include "Arena/ArenaResultPanels.h"

#include <algorithm>

#include "Arena/ArenaEmbattlePanel.h"
#include "Arena/ArenaPanel.h"
#include "Arena/PlacePlate.h"
#include "Figures/Moment.h"
#include "Home/MenuScene.h"
#include "Item/ItemRow.h"
#include "Serialize.h"
#include "UI/ViewUtil.h"
#include "platform/Art.h"
#include "platform/Audio.h"
#include "shared/items/ItemIds.h"

REGISTER_DIALOG(ArenaVictoryPanel, "Arena.ArenaVictoryPanel");
REGISTER_DIALOG(ArenaFailedPanel, "Arena.ArenaFailedPanel");
REGISTER_DIALOG(ArenaRankUpReawrdPanel, "Arena.ArenaRankUpReawrdPanel");

namespace {

// A rank of 0 means that the player has none, so both labels have a text for that case.
void showPlaces(const Node& view, const ArenaResult& result) {
    view.need<Label>("paiming").setRichText(result.maxRank > 0
                                                ? Serialize::format("Arena_FailedPanel_1_c", result.maxRank)
                                                : Serialize::text("Arena_FailedPanel_2_c"));
    const std::string place = result.curRank > 0 ? std::to_string(result.curRank) : Serialize::text("Arena_unranked");
    view.need<Label>("dangqianpaiming").setRichText(Serialize::format("Arena_FailedPanel_3_c", place));
}

// Shows only the first two rewards. The layouts are made for two.
void showRewards(ItemRow& row, RewardList rewards) {
    constexpr size_t kMax = 2;
    // Cuts from the end, so the order of the list decides what is seen. Callers first remove what
    // shouldn't take up one of the two slots.
    if (rewards.size() > kMax) rewards.resize(kMax);
    row.show(rewards);
}

void returnToArena(ArenaPanel::Args args = {}) {
    // The dialog is queued before the scene changes. If the arena isn't open for the player, he
    // just lands in the menu scene.
    if (ArenaManager::instance().isArenaOpened()) Scene::addDelayDialog<ArenaPanel>(std::move(args));
    switchScene<MenuScene>();
}

// Returns a function that opens the editor of the defence, or null if the defence can't be improved. The line-up for
// the next attack starts as a copy of the defence.
std::function<void()> getLineUpDoor() {
    if (!hasBetterOnBench(ArenaManager::instance().getDefence())) return nullptr;
    // The editor is opened from the arena's dialog, which therefore has to be opened first.
    return [] { g_scene->openDialog<ArenaPanel>().openDialog<ArenaEmbattlePanel>({}); };
}

}  // namespace

// ---------------------------------------------------------------- won

ArenaVictoryPanel::ArenaVictoryPanel(Args args) : m_result(std::move(args)) {
    fileName = "GameScene/NodeUI/ArenaWin";
    isAnnouncement = true;
}

void ArenaVictoryPanel::initNode() {
    showPlaces(*m_csNode, m_result);
    // Smaller numbers are better. Place 40 with a best rank of 40 shows the mark, place 55 with
    // the same best rank doesn't.
    need("high").setVisible(m_result.curRank <= m_result.maxRank);

    // If the player had no rank before the challenge, the dialog shows no improvement.
    const int risen = m_result.oldRank > 0 ? m_result.oldRank - m_result.curRank : 0;
    // Going from place 120 to 95 gives 25. At 0 or below both nodes are hidden, although their
    // texts are still set.
    need("risen").setVisible(risen > 0);
    need("before").setVisible(risen > 0);
    need<Label>("risen.changetext").setString(Serialize::format("Arena_VictoryPanel_1", risen));
    need<PlacePlate>("before.rank").showPlace(m_result.oldRank);
    need<Art>("ring").setArt({"duel-ring", "red"});
    showLord(*m_csNode, m_result.curRank);

    RewardList rewards = m_result.rewardList;
    // Diamonds get a line of their own, so they are taken out before the list is cut to two:
    // diamonds and two items are all visible. The count is read before erase() makes the iterator
    // invalid, and it stays in m_diamonds for leave().
    const auto diamonds = std::ranges::find(rewards, ItemId::kDiamond, &RewardItem::id);
    if (diamonds != rewards.end()) {
        m_diamonds = diamonds->count;
        rewards.erase(diamonds);
    }
    need("jiangli").setVisible(m_diamonds > 0);
    need<Label>("jiangli.text").setRichText(Serialize::format("Arena_VictoryPanel_2", m_diamonds));
    auto& row = need<ItemRow>("reward");
    showRewards(row, std::move(rewards));
    bringRewards(row);
    ViewUtil::pulse(need("continue"));
    need("board").onTap([this] { leave(); });
    Audio::playEffect("Win.mp3");
}

// Compares the best ranks, not the current ones: from 100 to 80 reports a rise of 20. Without an
// earlier best rank, or without a better one, rankUp stays empty.
void ArenaVictoryPanel::leave() const {
    ArenaPanel::Args args;
    const int risen = m_result.oldMaxRank > 0 ? m_result.oldMaxRank - m_result.maxRank : 0;
    if (risen > 0) args.rankUp = {.maxRank = m_result.maxRank, .offsetRank = risen, .diamond = m_diamonds};
    returnToArena(std::move(args));
}

// ---------------------------------------------------------------- lost

ArenaFailedPanel::ArenaFailedPanel(Args args)
    : StageFailedPanel({.embattle = getLineUpDoor(), .leave = [] { returnToArena(); }}), m_result(std::move(args)) {
    fileName = "GameScene/NodeUI/ArenFail";
}

void ArenaFailedPanel::initNode() {
    StageFailedPanel::initNode();
    showPlaces(need("board"), m_result);
    RewardList rewards = m_result.rewardList;
    // Rewards with a count of 0 go before the list is cut, or they could push a real one out of
    // the two slots.
    std::erase_if(rewards, [](const RewardItem& reward) { return reward.count == 0; });
    showRewards(need<ItemRow>("board.reward"), std::move(rewards));
}
