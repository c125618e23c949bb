/*
 * Builds a rule dialog with three pages: a text with the player's best rank, the rewards by
 * personal rank, and the rewards by legion rank. Both reward pages come from one template, which
 * creates a row view for each line of its config table. The constructors of the row view bring the
 * two tables into the same fields, so that a single initNode can draw either kind.
 */
#include "Arena/PlacePlate.h"
#include "Item/ItemRow.h"
#include "PeakArena/PeakContestManager.h"
#include "Serialize.h"
#include "WarWeek/WarRulePanel.h"
#include "platform/ScrollView.h"
#include "platform/Theme.h"
#include "proto/SuperCompete.pb.h"
#include "shared/contests/PeakContestTables.h"

// The rules of the peak arena, and the rewards for each rank.
class PeakContestRulePanel : public WarRulePanel {
protected:
    void initNode() override;
};
REGISTER_DIALOG(PeakContestRulePanel, "PeakContest.PeakContestRulePanel");

namespace {

const msg::msgs13200& myData() { return PeakContestManager::instance().getMyData(); }

// A row with the rewards for one or several ranks.
class PeakContestRuleItemView : public NodeView {
public:
    explicit PeakContestRuleItemView(const TopArenaRewardConfig& row) : PeakContestRuleItemView() {
        // In this table max is the best place and therefore the smaller number. A row with max 4
        // and min 10 is shown as "4~10"; if both are 4, it is shown as "4".
        m_first = row.max;
        m_last = row.min;
        m_rewards = rewardsOf(row.rewardlist);
        m_isMine = row.id == myData().role_reward();
    }
    explicit PeakContestRuleItemView(const TopArenaLegionRewardConfig& row) : PeakContestRuleItemView() {
        // The id of a legion row is also its place, so such a row always stands for a single
        // place.
        m_first = m_last = row.id;
        m_members = row.rank_number;
        m_rewards = rewardsOf(row.rewardlist);
        m_isMine = row.id == myData().group_reward();
    }

protected:
    void initNode() override;

private:
    // Both public constructors go through this one, so the layout file is set for either table.
    PeakContestRuleItemView() { fileName = "MenuScene/NodeUI/PeakContestRuleReward"; }
    // m_members stays 0 for personal rewards, which hides the "number" child.
    int m_first = 0, m_last = 0, m_members = 0;
    RewardList m_rewards;
    bool m_isMine = false;
};

void PeakContestRuleItemView::initNode() {
    constexpr Look kMetals[] = {Look::RankFirst, Look::RankSecond, Look::RankThird};
    // A row for several places passes 0 and so asks for no medal, even if it begins at a place
    // that has one. The index into kMetals below relies on showMedal returning true only for
    // places 1 to 3.
    const bool hasMedal = showMedal(need<Art>("medal"), m_first == m_last ? m_first : 0);
    auto& ground = need<ThemeBox>("bg");
    // The player's own row comes first: at place 1 it gets the RankMine ground and not the one for
    // the first rank.
    if (m_isMine)
        ground.setLook(Look::RankMine);
    else if (hasMedal)
        ground.setLook(kMetals[m_first - 1]);
    auto& place = need<Label>("place");
    place.setString(m_first == m_last ? std::to_string(m_first) : Serialize::fill("%d~%d", m_first, m_last));
    place.setColorId(hasMedal ? "paperInk" : m_isMine ? "A2" : "A0");
    need("number").setVisible(m_members > 0);
    need<Label>("number").setString(Serialize::format("PeakReward_needs", m_members));
    need<ItemRow>("rewards").show(m_rewards);
}

class RulePage : public WarRuleNode {
protected:
    void initNode() override {
        // A best rank of 0 means that the player has had none, and a text takes the place of the
        // number.
        const int best = PeakContestManager::instance().getMyMaxRank();
        addTitle(Serialize::text("PeakReward_rule"));
        addText("<A5>" +
                Serialize::format("PeakReward_best",
                                  "<A2>" + (best > 0 ? std::to_string(best) : Serialize::text("PeakFight_unranked"))));
        addText(Serialize::text("peak_contest_help_tips"));
    }
};

// Row needs a static rows() and a matching constructor in PeakContestRuleItemView. The rows appear
// in the order of the table.
template <class Row>
class TierPage : public WarRuleNode {
public:
    explicit TierPage(const char* title) : m_title(title) {}

protected:
    void initNode() override {
        addTitle(Serialize::text(m_title));
        for (const Row& row : Row::rows()) need<ScrollView>("list").pushNode(create<PeakContestRuleItemView>(row));
    }

private:
    // Only the pointer is kept, so the text must outlive the page. The string literals passed in
    // initNode last as long as the program.
    const char* m_title;
};

}  // namespace

void PeakContestRulePanel::initNode() {
    setTitle(Serialize::text("PeakReward_rules"));
    addPage(Serialize::text("PeakReward_tabRule"), [] { return create<RulePage>(); });
    addPage(Serialize::text("PeakReward_tabPersonal"),
            [] { return create<TierPage<TopArenaRewardConfig>>("PeakReward_personalTitle"); });
    addPage(Serialize::text("PeakReward_tabLegion"),
            [] { return create<TierPage<TopArenaLegionRewardConfig>>("PeakReward_legionTitle"); });
}
