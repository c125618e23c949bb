/*
 * Lets the player put teams together, check them before the fight and look up the rewards. The
 * editor and the pre-fight dialog lead to each other and share their teams only through
 * CrossServerBossManager, so a change in the editor has to be saved before it shows up elsewhere.
 * The pre-fight dialog works on its own filtered copy of the teams, marks whose morale is raised,
 * and hands both to the manager, which sends the request and plays the result.
 */
#include "CrossServerBoss/CrossServerBossDialogs.h"

#include <algorithm>

#include "AudioEngineEx.h"
#include "Hero/HeroManager.h"
#include "Item/Balance.h"
#include "LineUp/LineUp.h"
#include "LineUp/PeakContestTeamRow.h"
#include "LineUp/TeamFlag.h"
#include "Player/GamePlayer.h"
#include "Questions/CostConfirmPanel.h"
#include "Serialize.h"
#include "UI/ShowRows.h"
#include "Util/NodeUtil.h"
#include "platform/ScrollView.h"
#include "platform/Widgets.h"
#include "shared/items/ItemIds.h"

REGISTER_DIALOG(CrossServerBossArrayPanel, "CrossServerBoss.CrossServerBossArrayPanel");
REGISTER_DIALOG(CrossServerBossDefensePanel, "CrossServerBoss.CrossServerBossDefensePanel");
REGISTER_DIALOG(CrossServerBossRewardPanel, "CrossServerBoss.CrossServerBossRewardPanel");
REGISTER_DIALOG(BossCrossEmbattlePanel, "CrossServerBoss.BossCrossEmbattlePanel");

// ---------------------------------------------------------------- the editor

void CrossServerBossArrayPanel::initNode() {
    TeamsPanel::initNode();
    need<Label>("nobody.note").setString(Serialize::text("CrossBoss_stars"));
}

// The dialog with the saved teams opens, if there are any.
void CrossServerBossArrayPanel::onLeave() {
    close();
    // Reads the saved teams, not those in the editor, so unsaved changes don't reach the next
    // dialog. It is opened through the scene because this dialog has just been closed.
    if (!crossServerBoss().reqGetTroopData().empty())
        g_scene->openDialog<CrossServerBossDefensePanel>({.cardList = crossServerBoss().reqGetTroopData()});
}

TroopList CrossServerBossArrayPanel::getTroopSource() const {
    TroopList teams = withoutUnavailable(crossServerBoss().reqGetTroopData());
    // The manager stores no empty teams, so the list is filled up to the fixed number of slots: 3
    // saved teams become 10 entries, of which the last 7 are empty.
    teams.resize(CrossServerBossManager::kTeams);
    return teams;
}

std::vector<Hero*> CrossServerBossArrayPanel::getHeroSource() const {
    return crossServerBoss().getCanEmbattleHeroList();
}

// When the player has filled a team, the next team is selected automatically if it is incomplete.
void CrossServerBossArrayPanel::refresh() {
    TeamsPanel::refresh();
    const int team = getSelectTroop();
    // Only the step from five heroes to six within the same team counts as filling it. Going from
    // {3, 5} to {3, 6} moves on to team 4, but selecting a team that is already full doesn't,
    // because the team number in m_last differs.
    const std::pair now(team, getTroop(team).size()), before = std::exchange(m_last, now);
    const bool isFull = now.second == kLineUpSize && before == std::pair<int, size_t>(team, kLineUpSize - 1);
    if (isFull && team < getTroopCount() && getTroop(team + 1).size() < kLineUpSize) selectTroop(team + 1);
}

void CrossServerBossArrayPanel::saveTroops(const TroopList& troops) {
    AudioEngineEx::playEffect("TopArenaSave.mp3");
    // This only stores the teams in the manager's memory. Nothing is sent, so the tip needn't wait
    // for a reply.
    crossServerBoss().reqSaveTroopData(troops);
    g_scene->showTipByKey("PeakContest_saved");
}

// ---------------------------------------------------------------- before the fight

namespace {

class CrossServerBossDefenseItem : public NodeView {
public:
    struct Entry {
        std::vector<int64_t> team;
        bool isRaised = false;
    };
    explicit CrossServerBossDefenseItem(std::function<void(size_t)> toggle) : m_toggle(std::move(toggle)) {
        fileName = "MenuScene/NodeUI/CrossServerBossDefenseItem";
    }
    void setModel(const Entry& entry, int number) {
        need<TeamFlag>("flag").show(number);
        need<Label>("name").setString(Serialize::format("CrossBoss_team", number));
        need<PeakContestTeamRow>("team").showOwn(entry.team);
        int64_t power = 0;
        for (const int64_t uid : entry.team) {
            // A uid without a hero adds nothing to the power.
            if (const Hero* hero = HeroManager::instance().getHeroByUid(uid)) power += hero->getFightPower();
        }
        need<Label>("power").setString(std::to_string(power));
        auto& morale = need<CheckBox>("morale");
        morale.setSelected(entry.isRaised);
        // Rows count from 1 and the panel's vectors from 0, so row 1 reports team 0. The new tick
        // state is ignored, because the panel decides whether the morale is raised.
        morale.setHandler([this, number](bool) { m_toggle(static_cast<size_t>(number) - 1); });
    }

private:
    const std::function<void(size_t)> m_toggle;
};

}  // namespace

// m_isRaised takes its size from m_teams, which is declared before it and so is already filled.
// Both must keep the same length, as they are read with the same index.
CrossServerBossDefensePanel::CrossServerBossDefensePanel(Args args)
    : m_teams(withoutUnavailable(std::move(args.cardList))), m_isRaised(m_teams.size()) {
    fileName = "MenuScene/NodeUI/CrossServerBossDefense";
}

void CrossServerBossDefensePanel::initNode() {
    need("replace").onTap([this] {
        close();
        g_scene->openDialog<CrossServerBossArrayPanel>();
    });
    refresh();
    fitToList(*m_csNode, need<ScrollView>("list"));
}

void CrossServerBossDefensePanel::refresh() {
    std::vector<CrossServerBossDefenseItem::Entry> entries;
    for (size_t i = 0; i < m_teams.size(); ++i) entries.push_back({m_teams[i], m_isRaised[i]});
    showRows<CrossServerBossDefenseItem>(need("list"), std::move(entries), [this](size_t team) { toggleMorale(team); });
    need("price").setVisible(getPrice() > 0);
    need<Price>("price.value").show({ItemId::kDiamond, getPrice()});
    // The teams are checked again here, because withoutUnavailable() may have left one with fewer
    // than six heroes since it was saved.
    onTapIf(need<Button>("fight"), [this] { return CrossServerBossManager::getRefusal(m_teams); }, [this] { fight(); });
}

int64_t CrossServerBossDefensePanel::getPrice() const {
    // For example, three raised teams at a buff_price of 20 cost 60.
    return std::ranges::count(m_isRaised, true) * CrossServerBossManager::getBossConfig().buff_price;
}

// The checkbox of the team is ticked when CostConfirmPanel calls `okHandler`, not by the tap itself.
void CrossServerBossDefensePanel::toggleMorale(size_t team) {
    // The flag is cleared and the rows are redrawn in both cases. For a raised team that is all,
    // and no question is asked. For the others it keeps the box unticked while the question is
    // open, so declining needs no clean-up.
    const bool wasRaised = m_isRaised[team];
    m_isRaised[team] = false;
    refresh();
    if (wasRaised) return;
    openDialog<CostConfirmPanel>({
        .cost = CrossServerBossManager::getBossConfig().buff_price,
        .desc = Serialize::format("CrossBoss_askMorale", team + 1),
        .notips = "跨服boss",
        .okHandler =
            [this, team] {
                m_isRaised[team] = true;
                refresh();
            },
    });
}

void CrossServerBossDefensePanel::fight() {
    // Confirming a team only sets its flag, so this is where the total for all raised teams is
    // checked. If it is too high, the dialog stays open with its ticks.
    if (!GamePlayer::instance().checkDiamond(getPrice())) return;
    crossServerBoss().onFightBossRequest(m_teams, m_isRaised);
    close();
}

// ---------------------------------------------------------------- rewards

namespace {

class RewardPage : public WarRuleNode {
protected:
    void initNode() override {
        // The rank is 0 if the last received ranking doesn't contain the player.
        const int rank = crossServerBoss().getSelfRank();
        addTitle(Serialize::text("CrossBoss_rewards"));
        addText(rank > 0 ? Serialize::format("CrossBoss_rank", rank) : Serialize::text("CrossBoss_noRank"));
        for (const auto& row : CrossServerBossRewardConfig::rows())
            addRewards(WarRankReward{.id = row.id,
                                     .condition_list = {row.max, row.min},
                                     .reward_list = {row.rewardlist.begin(), row.rewardlist.end()}});
    }
};

}  // namespace

void CrossServerBossRewardPanel::initNode() {
    setTitle(Serialize::text("CrossBoss_title"));
    addPage(Serialize::text("CrossBoss_rewardTab"), [] { return create<RewardPage>(); });
}

// ---------------------------------------------------------------- one team

void BossCrossEmbattlePanel::initBaseInfo() {
    showHead(Serialize::text("CrossBoss_lineUp"), GamePlayer::instance().getRoleName());
}
