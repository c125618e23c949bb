/*
 * Shows the arena's rules beside the player's best and current rank and the daily reward that goes
 * with the current one. The panel keeps no state of its own: refresh reads the ranks from
 * ArenaManager and the reward from the table. It runs once at opening and again when ArenaManager
 * reports new arena data.
 */
#include <algorithm>

#include "Arena/ArenaManager.h"
#include "Arena/PlacePlate.h"
#include "Dialog.h"
#include "Item/ItemRow.h"
#include "Serialize.h"
#include "shared/contests/ArenaTables.h"

// The rules of the arena (竞技场规则), the player's ranks, and a daily reward.
class ArenaHelpTipsPanel : public Dialog, public ArenaObserver {
public:
    ArenaHelpTipsPanel() { fileName = "MenuScene/NodeUI/ArenaMainHelp"; }
    void onRefreshArenaInfo() override { refresh(); }

protected:
    void initNode() override;

private:
    void refresh();
};
// The class has no header, so ArenaPanel opens it by this string; a change must be made in both
// places.
REGISTER_DIALOG(ArenaHelpTipsPanel, "Arena.ArenaHelpTipsPanel");

void ArenaHelpTipsPanel::initNode() {
    observe(ArenaManager::instance());
    need<Label>("rule").setString(Serialize::text("Arena_HelpTips_2"));
    refresh();
}

void ArenaHelpTipsPanel::refresh() {
    constexpr int kLast = ArenaManager::kMaxRankIndex;  // the last rank with a reward
    const ArenaManager& arena = ArenaManager::instance();
    const int best = arena.getRankIndexInHistory(), place = arena.getRankIndex();
    const bool hasMedal = showMedal(need<Art>("rank.top3"), best);
    need("rank").setVisible(place > 0);
    need<Label>("rank.number").setString(best > 0 ? std::to_string(best) : Serialize::text("Arena_HelpTips_1_c"));
    need<Label>("rank.number").setColorId(hasMedal ? "paperInk" : "A2");

    need<Label>("text").setString(place > 0 ? std::to_string(place) : Serialize::text("Arena_unranked"));
    const bool earns = place > 0 && place <= kLast;
    need<Label>("jiangli").setString(earns ? Serialize::text("Arena_HelpTips_earns")
                                           : Serialize::fill(Serialize::text("Arena_HelpTips_needs"), kLast));

    // If the player's rank has no reward, the dialog shows the reward of the last rank that has one.
    const auto& rows = ArenaRewardConfig::rows();
    // In a band, max is the better end and so the smaller number: with max 11 and min 20, place 15
    // matches, as 11 <= 15 <= 20.
    auto row = std::ranges::find_if(rows, [&](const auto& band) { return band.max <= place && place <= band.min; });
    if (row == rows.end()) row = std::ranges::find_if(rows, [](const auto& band) { return band.min >= kLast; });
    need<ItemRow>("reward").show(row == rows.end() ? RewardList() : rewardsOf(row->rewardlist));
}
