/*
 * Decides which stage a war dialog shows and supplies what is particular to the legion war.
 * Replies from the server refresh the dialog, and showStage() derives the stage anew from the
 * state of the war, the fight flag, the result flag and the list of legions. The stages call back
 * into the panel to respond, to request data or to open the ranking. LegionWarRankPanel reads the
 * same LegionWarData as the stages.
 */
#include "LegionWar/LegionWarPanel.h"

#include "Grades/FamilyRatingManager.h"
#include "LegionWar/LegionWarStages.h"
#include "Player/OwnStanding.h"
#include "RedDot/RedDotManager.h"
#include "Serialize.h"
#include "Standings/WarStandingsPanel.h"
#include "WarWeek/RulesPanel.h"
#include "shared/war/EntrantTables.h"

REGISTER_DIALOG(LegionWarPanel, "LegionEntrant.LegionWarPanel");

static bool hasPledgeReward() { return FamilyRatingManager::instance().hasCastRed(GameMapType::kLegionMap); }
static const RedDot stripDot({.node = "sceneUI.huodong.juntuanzhan",
                              .events = {science_change},
                              .check = hasPledgeReward});
// Uses the same event and check as stripDot, so the two dots agree with each other.
static const RedDot pledgeDot({.node = "LegionWarPanel.pledge", .events = {science_change}, .check = hasPledgeReward});

void ResponseWarPanel::initListener() {
    WarPanel::initListener();
    // Needed for onGetFamilyInfoChange(), which closes the dialog when the player no longer has a
    // legion.
    observe(FamilyManager::instance());
}

// The states before the preparation are settled by the switch alone. kPrepare, kFight and kEnd
// leave it with break, because there the stage also depends on what the server has sent. For
// example, kFight with the fight flag set leads to the grouping stage on kWaiting, to the result
// on kOver, and otherwise to the fight stage.
void ResponseWarPanel::showStage() {
    const ResponseWarData& data = getData();
    const KingWarBtnState state = data.getState();
    switch (state) {
        case KingWarBtnState::kPreView: return show<LegionWarPreviewNode>(state, *this);
        case KingWarBtnState::kSignUp: return show<LegionWarResponseNode>(state, *this);
        case KingWarBtnState::kPrepare:
        case KingWarBtnState::kFight:
        case KingWarBtnState::kEnd: break;
        default: return show<LegionWarBeforeNode>(state, *this);
    }
    // Must precede the tests below: in kPrepare, a legion that doesn't take part and has an empty
    // list would otherwise get the grouping stage.
    if (!data.getFightFlag()) return show<LegionWarNotSignUpNode>(state, *this);
    // Even during the fights, a player who has just joined a legion can have no opponents yet.
    const bool isPreparing = state == KingWarBtnState::kPrepare;
    const bool isWaiting = state == KingWarBtnState::kFight && data.getResultFlag() == WarResultFlag::kWaiting;
    if (isWaiting || (isPreparing && data.getGroupList().empty())) return show<LegionWarGroupNode>(state, *this);
    if (isPreparing) return show<LegionWarPrepareNode>(state, *this);
    // The result can arrive while the state is still kFight.
    if (state == KingWarBtnState::kFight && data.getResultFlag() != WarResultFlag::kOver)
        return show<LegionWarFightNode>(state, *this);
    // Passes kEnd instead of the present state, so a result that arrives during kFight is shown in
    // the same way as one after the end.
    show<LegionWarResultNode>(KingWarBtnState::kEnd, *this);
}

// ---------------------------------------------------------------- the legion war

void LegionWarPanel::initNode() {
    ResponseWarPanel::initNode();
    need("rules").onTap([] { g_scene->openDialog<RulesPanel>({.rulesType = RulesType::kLegion}); });
    need("pledge").setVisible(true);
}

// Not only for opening the dialog: LegionWarGroupNode calls this repeatedly while it waits, and
// LegionWarFightNode calls it when the map can't be entered. It must therefore stay fit for
// repetition.
void LegionWarPanel::request() {
    EntrantManager::instance().onLegionWarInfoRequest();
    FamilyRatingManager::instance().onGetCastInfoRequest();
    FamilyRatingManager::instance().onGetCastInfoScheduleRequest();
}

RewardList LegionWarPanel::getFirstPrize() const {
    const auto first = LegionMapRuleRewardConfig::find(1);
    // Without a row 1 in the table, the prize is an empty list.
    return first ? rewardsOf(first->reward_list) : RewardList();
}

std::vector<WarWinner> LegionWarPanel::getWinners() const {
    std::vector<WarWinner> winners;
    // getRoleRank() is already sorted by rank, so the winners come out best first and the stage
    // can simply take the first ones.
    for (const WarRole& role : EntrantManager::instance().getLegionWarData().getRoleRank())
        winners.push_back({role.id, role.name, Serialize::fill("%s-%s", role.name, role.groupName), role.icon});
    return winners;
}

// The ranking of the lords in the legion war, by points.
class LegionWarRankPanel : public WarStandingsPanel {
public:
    LegionWarRankPanel()
        : WarStandingsPanel(
              {.title = "LegionWar_ranking", .from = "LegionWar_legion", .value = "LegionWar_points", .level = "Lv."}) {
    }

protected:
    std::vector<WarStanding> getRankData() const override {
        std::vector<WarStanding> rows;
        // Lords without a rank were dropped when the result was stored, so they have no row here.
        for (const WarRole& role : war().getRoleRank()) rows.push_back(standingOf(role));
        return rows;
    }
    WarStanding getMyRank() const override {
        const WarRole* own = war().getMyRank();
        // A player outside the ranking still gets a row of his own, built from his own data and
        // the name of his legion.
        return own ? standingOf(*own) : ownStanding(FamilyManager::instance().getMyFamilyName());
    }

private:
    static const LegionWarData& war() { return EntrantManager::instance().getLegionWarData(); }
    static WarStanding standingOf(const WarRole& role) {
        return {role.id, role.rank, role.level, role.name, role.groupName, role.value};
    }
};
REGISTER_DIALOG(LegionWarRankPanel, "LegionEntrant.LegionWarRankPanel");

void LegionWarPanel::openRanking() { g_scene->openDialog<LegionWarRankPanel>(); }
