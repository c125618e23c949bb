/*
 * Builds the rule dialog of the rescue war from two tables. Rows of RescueEmperorRuleConfig become
 * text pages, and one more page groups the rewards by ranking.
 */
#include "Serialize.h"
#include "WarWeek/WarRulePanel.h"
#include "shared/war/RescueTables.h"

// The rewards for each ranking.
class RescueWarRuleRewardNode : public WarRuleNode {
protected:
    void initNode() override {
        constexpr int kRankings = 4;
        for (int type = 1; type <= kRankings; ++type) {
            addTitle(Serialize::text("RescueWar_reward" + std::to_string(type)));
            // The whole table is read again for each ranking, so its rows need no order. Rows with
            // a type outside 1 to 4 aren't shown.
            for (const auto& row : RescueEmperorRuleRewardConfig::rows()) {
                if (row.reward_type == type) addRewards(row);
            }
        }
    }
};
REGISTER_VIEW(RescueWarRuleRewardNode, "RescueEmperor.RescueWarRuleRewardNode");

// The rules of the rescue war (勤王战规则).
class RescueWarRulePanel : public WarRulePanel {
protected:
    void initNode() override {
        constexpr size_t kMaxPages = 5;  // without the page with the rewards
        setTitle(Serialize::text("RescueWar_rules"));
        size_t pages = 0;
        for (const RescueEmperorRuleConfig& row : RescueEmperorRuleConfig::rows()) {
            // With seven rows, the sixth ends the loop. The rewards page is still added after it.
            if (++pages > kMaxPages) break;
            addPage(row.paging_name, [&row] { return create<WarRuleTextNode>(row.paging_name, row.paging_text); });
        }
        addPage(Serialize::text("WarRule_rewards"), [] { return create<RescueWarRuleRewardNode>(); });
    }
};
REGISTER_DIALOG(RescueWarRulePanel, "RescueEmperor.RescueWarRulePanel");
