/*
 * Builds the rules dialog: a page of text, then a page of rewards for each group of chapters. The
 * panel hands over a function that creates each page's node, and the nodes add their titles, texts
 * and rows from top to bottom. The number of pages comes from the chapter table, but the rows on
 * them are chosen by id, so the tables must follow the same grouping.
 */
#include "Serialize.h"
#include "WarWeek/WarRulePanel.h"
#include "shared/legion/LegionBossTables.h"

namespace {

class FamilyRuleTextNode : public WarRuleNode {
protected:
    void initNode() override {
        addTitle(Serialize::text("FamilyBoss_rules"));
        addText(Serialize::text("family_RulePanel_1"));
        addTitle(Serialize::text("FamilyBoss_rewards"));
        addText(Serialize::text("family_RulePanel_2"));
    }
};

// The rewards for the places of legions and of their members. Three chapters form a group with the same rewards.
class FamilyRuleRewardNode : public WarRuleNode {
public:
    explicit FamilyRuleRewardNode(int group) : m_group(group) {}

protected:
    void initNode() override {
        addTitle(Serialize::text("FamilyBoss_legionRewards"));
        addRows<LegionBossRankConfig>();
        addTitle(Serialize::text("family_RuleItem_1"));
        addRows<PersonalBossRankConfig>();
    }

private:
    template <class Row>
    void addRows() {
        constexpr int kGroup = 100;  // the ids of group 1 are 1 to 99, those of group 2 are 101 to 199
        for (const Row& row : Row::rows()) {
            // Integer division gives the group: id 12 gives 0 + 1 = 1, id 205 gives 2 + 1 = 3.
            if (row.id / kGroup + 1 != m_group) continue;
            addRewards({row.reward.begin(), row.reward.end()}, row.minRank, placesOf(row.minRank, row.maxRank));
        }
    }
    static std::string placesOf(int first, int last) {
        // A negative end means that the range is open: 51 and -1 give the text for places from 51.
        // Equal ends give a single number, so 1 and 1 give "1".
        if (last < 0) return Serialize::format("FamilyBoss_placesFrom", first);
        return first == last ? std::to_string(first) : Serialize::format("FamilyBoss_places", first, last);
    }

    const int m_group;
};

class FamilyRulePanel : public WarRulePanel {
protected:
    void initNode() override {
        constexpr int kChapters = 3;  // chapters per group
        setTitle(Serialize::text("FamilyBoss_ruleTitle"));
        addPage(Serialize::text("FamilyBoss_rules"), [] { return create<FamilyRuleTextNode>(); });
        // Counts full groups only: 6 chapters give 2 pages of rewards, and so do 7.
        const int groups = static_cast<int>(LegionStagePrepareConfig::rows().size()) / kChapters;
        for (int group = 1; group <= groups; ++group) {
            // The group is captured by value below, so each page keeps its own number after the
            // loop has moved on.
            addPage(Serialize::text("FamilyBoss_group" + std::to_string(group)),
                    [group] { return create<FamilyRuleRewardNode>(group); });
        }
    }
};
REGISTER_DIALOG(FamilyRulePanel, "Family.FamilyRulePanel");

}  // namespace
