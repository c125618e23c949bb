/*
 * Builds the pages of the tournament's rules: one page of text for each row of
 * CompetitionRuleConfig, then a page of rewards. Each page is passed to addPage() as a function
 * that creates it.
 */
#include "Serialize.h"
#include "WarWeek/WarRulePanel.h"
#include "shared/contests/CompetitionTables.h"

namespace {

// The page with the rewards for each place, for both tournaments.
class CompetitionRuleRewardNode : public WarRuleNode {
protected:
    void initNode() override {
        for (const CompetitionType type : {CompetitionType::kOwn, CompetitionType::kCross}) {
            addTitle(
                Serialize::text(type == CompetitionType::kOwn ? "Competition_rewards" : "Competition_crossRewards"));
            // The whole table is read once for each tournament, so rows land under the right title
            // even if the table mixes the types. Within a title they keep the order of the table.
            for (const CompetitionRewardConfig& row : CompetitionRewardConfig::rows()) {
                if (row.type == type) addRewards(row.reward_list, row.name);
            }
        }
    }
};

}  // namespace

class CompetitionRulePanel : public WarRulePanel {
public:
    explicit CompetitionRulePanel(Args = {}) {}

protected:
    void initNode() override {
        setTitle(Serialize::text("Competition_rules"));
        // The function keeps a reference to the row of the table, so the table must stay loaded as
        // long as pages can be created.
        for (const CompetitionRuleConfig& row : CompetitionRuleConfig::rows())
            addPage(row.paging_name, [&row] { return create<WarRuleTextNode>(row.paging_name, row.paging_text); });
        addPage(Serialize::text("Competition_reward"), [] { return create<CompetitionRuleRewardNode>(); });
    }
};
REGISTER_DIALOG(CompetitionRulePanel, "Competition.CompetitionRulePanel");
