/*
 * Lets the player pick a duration and a formation, then sends that formation to speed up a city's
 * upgrade, for diamonds or for free. initNode() builds the options and rows once. Taps change
 * m_option or m_team and call refresh(), which derives the visible state from these two and from
 * the formations' current state. Because that state can change while the dialog is open, refresh()
 * drops a choice that no longer fits, and help() tests the formation again just before the
 * request.
 */
#include <algorithm>

#include "Item/ItemNodes.h"
#include "LegionWar/LegionCityDialog.h"
#include "Player/GamePlayer.h"
#include "Serialize.h"
#include "Util/FindIn.h"
#include "Util/TimeText.h"
#include "WarMap/LegionCardView.h"
#include "platform/Layout.h"
#include "platform/ScrollView.h"
#include "platform/Sprite.h"
#include "platform/Widgets.h"
#include "shared/items/ItemIds.h"

// The dialog for sending a formation to help with the upgrade of a city (建设加速).
class LegionTechSelectJSDPanel : public LegionCityDialog {
public:
    struct Args {
        int city = 0, pos = 1;
        FIELDS(city, pos);
    };
    explicit LegionTechSelectJSDPanel(Args args) : LegionCityDialog(args.city), m_pos(args.pos) {
        fileName = "LegionScene/NodeUI/LegionTechSelectJSD";
    }

protected:
    void initNode() override;
    void refresh() override;

private:
    static bool isFree(const LegionBianDui& team) {
        return !team.isEmpty() && team.getState() == LegionTroopState::kIdle;
    }
    // The tick boxes, the reset in refresh() and the last test in help() share this condition, so
    // they agree on who can be sent.
    static bool canHelp(const LegionBianDui& team) {
        return isFree(team) && team.getFightPower() >= legionWar().getMinJianSheDuFightPower();
    }
    std::string getHint() const;
    void refreshRow(Node& row, const LegionBianDui& team) const;
    void help(bool isPaid);

    const int m_pos;
    // m_option is the id of a config row and must exist there, because help() reads the cost from
    // it. A m_team of 0 means that no formation is chosen, since formations count from 1.
    int m_option = 1, m_team = 0;
    std::map<int, std::shared_ptr<Node>> m_rows;  // by formation
};
REGISTER_DIALOG(LegionTechSelectJSDPanel, "Map.LegionTechSelectJSDPanel");

void LegionTechSelectJSDPanel::initNode() {
    constexpr int kSecondsInMinute = 60;
    // The layout needs a node "option" plus id for each config row.
    for (const LegionTechnologyBuildConfig& row : LegionTechnologyBuildConfig::rows()) {
        Node& option = need("option" + std::to_string(row.id));
        option.need<Label>("time").setString(Serialize::format("LegionWorks_minutes", row.time / kSecondsInMinute));
        option.need<Label>("value").setString(Serialize::format("LegionWorks_value", row.value));
        option.onTap([this, id = row.id] {
            m_option = id;
            // Without the city there is no refresh, because refreshRow() reads the end time from
            // it.
            if (getCity()) refresh();
        });
    }
    auto& list = need<ScrollView>("list");
    // Ends at the first position without a formation. Empty formations are skipped but keep their
    // number: if the second of three is empty, m_rows has the keys 1 and 3.
    for (int pos = 1; const LegionBianDui* team = legionWar().getBianDui(pos); ++pos) {
        if (team->isEmpty()) continue;
        auto row = Layout::load("LegionScene/NodeUI/LegionTechTroopItem");
        // Unticking sets the choice to 0. Ticking another row replaces it, and the refresh then
        // clears the earlier tick, so at most one formation is chosen.
        row->need<CheckBox>("tick").setHandler([this, pos](bool isChosen) {
            m_team = isChosen ? pos : 0;
            if (getCity()) refresh();
        });
        // Has to come before the move into m_rows, which leaves row empty.
        list.pushNode(row);
        m_rows[pos] = std::move(row);
    }
    need("empty").setVisible(m_rows.empty());
    need("pay").onTap([this] { help(true); });
    need("free").onTap([this] { help(false); });
    setTimer(
        1,
        [this] {
            if (getCity()) refresh();
        },
        "time", Timer::kForever);
}

void LegionTechSelectJSDPanel::refresh() {
    for (const LegionTechnologyBuildConfig& row : LegionTechnologyBuildConfig::rows()) {
        need("option" + std::to_string(row.id) + ".chosen").setVisible(row.id == m_option);
        if (row.id == m_option) showPrice(need<Button>("pay"), {ItemId::kDiamond, row.cost});
    }
    const LegionBianDui* chosen = legionWar().getBianDui(m_team);
    // The chosen formation may have left or become too weak since the last refresh. This must
    // precede the rows and buttons below, which read m_team.
    if (!chosen || !canHelp(*chosen)) m_team = 0;
    for (const auto& [pos, row] : m_rows) {
        const LegionBianDui* team = legionWar().getBianDui(pos);
        row->setVisible(team && !team->isEmpty());
        // refreshRow() requires a troop and a leader, so empty formations are hidden and not
        // passed on.
        if (row->isVisible()) refreshRow(*row, *team);
    }
    need<Label>("how").setString(getHint());
    for (const char* button : {"pay", "free"}) need<Button>(button).setEnabledLook(m_team > 0);
}

std::string LegionTechSelectJSDPanel::getHint() const {
    // Asks the formations for their current state on each call. Suppose that the minimum is 1000,
    // an idle formation has 800 and a busy one 5000: nobody can help, but one is free, so the hint
    // says too weak and not all busy.
    const auto isAny = [this](bool (*check)(const LegionBianDui&)) {
        return std::ranges::any_of(m_rows, [check](const auto& row) {
            const LegionBianDui* team = legionWar().getBianDui(row.first);
            return team && check(*team);
        });
    };
    if (m_rows.empty() || isAny(canHelp)) return Serialize::text("LegionWorks_how");
    return isAny(isFree) ? Serialize::format("LegionWorks_tooWeak", legionWar().getMinJianSheDuFightPower())
                         : Serialize::text("LegionWorks_allBusy");
}

void LegionTechSelectJSDPanel::refreshRow(Node& row, const LegionBianDui& team) const {
    const LegionTroop& troop = mustExist(team.getTroop());
    showPortrait(row.need<Sprite>("icon"), mustExist(team.getLeader()));
    row.need<Label>("name").setString(team.getName());
    row.need<Label>("power").setString(Serialize::format("LegionWorks_power", team.getFightPower()));
    const std::string place = legionWar().getCityName(troop.getCityId());
    row.need<Label>("state").setString((place.empty() ? "" : place + "-") + getLegionTroopStateText(troop.getState()));
    row.need("tick").setVisible(canHelp(team));
    row.need<CheckBox>("tick").setSelected(team.getPos() == m_team);
    // The callers have already tested getCity(). The difference can be negative when the time is
    // over but the state hasn't changed yet; then the label is hidden.
    const int64_t left = getCity()->getAddSpeedEndTime(troop.getId()) - serverTime();
    row.need("time").setVisible(troop.getState() == LegionTroopState::kTechAddSpeed && left >= 0);
    row.need<Label>("time").setString(formatTime("H:M:S", std::max<int64_t>(0, left)));
}

void LegionTechSelectJSDPanel::help(bool isPaid) {
    if (m_team == 0) return g_scene->showTipByKey("LegionWorks_choose");
    // Copies the choice, because refresh() can reset m_team while the question about the diamonds
    // is open. The weak pointer lets the request go out even if this dialog has been closed in the
    // meantime.
    const auto send = [panel = weak_from_this(), city = m_cityId, pos = m_pos, team = m_team, option = m_option,
                       isPaid] {
        const LegionBianDui* chosen = legionWar().getBianDui(team);
        // For a paid request, time may have passed since the tap, and the formation may have
        // marched off.
        if (!chosen || !canHelp(*chosen)) return g_scene->showTipByKey("LegionWorks_busy");
        legionWar().onCityUpgradeAddSpeedRequest(city, pos, team, option, isPaid);
        if (const auto self = std::static_pointer_cast<LegionTechSelectJSDPanel>(panel.lock())) self->close();
    };
    if (!isPaid) return send();
    GamePlayer::instance().costDiamond({.cost = LegionTechnologyBuildConfig::find(m_option)->cost,
                                        .okHandler = send,
                                        .desc = Serialize::text("legion_war_build_speed_tip")});
}
