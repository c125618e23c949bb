#include <ranges>

#include "Bag/ItemNode.h"
#include "Match/MatchManager.h"
#include "Match/MatchTables.h"
#include "Match/MatchTier.h"
#include "Match/MatchingConfig.h"
#include "NodeUI.h"
#include "NodeView.h"
#include "Registry.h"
#include "Serialize.h"
#include "UI/RankPageListLayer.h"
#include "UI/ShowRows.h"
#include "platform/Label.h"
#include "platform/Theme.h"

// What the season is worth to each tier.
class MatchingLevelListRewardPanel : public NodeUI {
public:
    MatchingLevelListRewardPanel() { fileName = "MenuScene/NodeUI/MatchingLevelListReward"; }

protected:
    void initNode() override;
};

class MatchingLevelListRewardItemView : public NodeView {
public:
    MatchingLevelListRewardItemView() { fileName = "MenuScene/NodeUI/MatchingLevelListRewardItem"; }
    void setModel(int tier);
};

// Rewards for recharging within the season.
class MatchingLevelListRechargePanel : public NodeUI {
public:
    MatchingLevelListRechargePanel() { fileName = "MenuScene/NodeUI/MatchingLevelListRecharge"; }
};
REGISTER_VIEW(MatchingLevelListRewardPanel, "Match.MatchingLevelListRewardPanel");
REGISTER_VIEW(MatchingLevelListRechargePanel, "Match.MatchingLevelListRechargePanel");

void MatchingLevelListRewardPanel::initNode() {
    showRows<MatchingLevelListRewardItemView>(need("tray.ScrollView"),
                                              std::views::iota(1, kMaxMatchRankLv + 1) | std::views::reverse)
        .openAt(kMaxMatchRankLv - MatchTier::rowOf(MatchManager::instance().getRankLv()).id);
}

void MatchingLevelListRewardItemView::setModel(int tier) {
    const MatchManager& match = MatchManager::instance();
    const bool isOwn = tier == MatchTier::rowOf(match.getRankLv()).id;
    need<ThemeBox>("bg").setLook(isOwn ? Look::ListRowSelected : Look::ListRow);
    MatchTier::show(*this, tier);
    need<Label>("marquis").setColorId(isOwn ? "G2" : "A0");
    need<Label>("des").setString(Serialize::format("Match_tierReward", MatchTier::nameOf(tier)));
    const auto reward = SeasonRewardConfig::firstOf(match.getSeasonId(), tier);
    need("season_item").setVisible(reward.has_value());
    if (reward) need<ItemNode>("season_item").initItem(reward->first, reward->second);
}
