#include "Drum/DrumManager.h"
#include "Player/GamePlayer.h"
#include "Serialize.h"
#include "Standings/RewardRankPanel.h"
#include "UI/HelpTips.h"

// The weekly ranking by spirit (战意榜), with the rewards for its ten places. Players need a drum of the highest level
// to enter it.
class BattleDrumRankPanel : public RewardRankPanel, public DrumObserver {
public:
    BattleDrumRankPanel() { fileName = "MenuScene/NodeUI/BattleDrumRank"; }
    void onGetRankList() override { refresh(); }

protected:
    void initNode() override;

private:
    void refresh();
};
REGISTER_DIALOG(BattleDrumRankPanel, "Drum.BattleDrumRankPanel");

// Returns the reward for a place. Each row is valid from its first rank to the beginning of the next row.
static RewardList rewardOf(int rank) {
    RewardList rewards;
    for (const auto& row : DrumRankConfig::rows()) {
        if (row.rank.front() <= rank) rewards = rewardsOf(row.reward);
    }
    return rewards;
}

void BattleDrumRankPanel::initNode() {
    RewardRankPanel::initNode();
    HelpTips::explainOnTap(need("help"), Serialize::text("Drum_rankHelp"));
    observe(DrumManager::instance());
    refresh();
    DrumManager::instance().onGetRankListRequest();
}

void BattleDrumRankPanel::refresh() {
    constexpr size_t kPlaces = 10;
    const DrumManager& drum = DrumManager::instance();
    const auto placeOf = [](const msg::msgdrumrank& entry) {
        return Place{.rank = entry.rank(),
                     .name = entry.name(),
                     .value = std::to_string(entry.value()),
                     .rewards = rewardOf(entry.rank())};
    };
    const auto& ranking = drum.getRankList();
    std::vector<Place> places;
    for (size_t i = 0; i < kPlaces; ++i) {
        const int rank = static_cast<int>(i) + 1;
        places.push_back(i < ranking.size() ? placeOf(ranking[i]) : Place{.rank = rank, .rewards = rewardOf(rank)});
    }
    const auto* own = drum.getSelfRankData();
    const bool isTop = !drum.getNextDrumConfig();
    show(std::move(places),
         own ? placeOf(*own)
             : Place{.name = GamePlayer::instance().getRoleName(),
                     .value = isTop ? std::to_string(drum.getFightingValue()) : Serialize::text("Drum_rankNeeds")});
}
