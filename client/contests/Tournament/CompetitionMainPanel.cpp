/*
 * Turns the current stage of the tournament into what the player sees and may tap. Opening the
 * dialog or a change of stage or zone draws the stored data and sends requests, and the replies
 * come back as notifications that only draw again. The stage is read once per redraw and kept, and
 * the buttons and tap handlers rely on that copy. A second, smaller dialog shows the same bracket
 * from the same layout, but requests nothing itself.
 */
#include <algorithm>
#include <nlohmann/json.hpp>

#include "Dialog.h"
#include "Player/GamePlayer.h"
#include "Serialize.h"
#include "Standings/WarSteps.h"
#include "Tournament/BracketView.h"
#include "Tournament/CompetitionManager.h"
#include "UI/ViewUtil.h"
#include "Util/Text.h"
#include "Util/TimeText.h"
#include "platform/Layout.h"
#include "platform/Widgets.h"

namespace {

void showCountdown(const Node& view, CompetitionType type) {
    const CompetitionManager::Countdown countdown = tournament().getCountdown(type);
    view.need<Label>("stage").setString(countdown.stage + Serialize::text("Competition_countdown"));
    view.need<Label>("time").setString(getFormatDtimeStr(countdown.left));
}

// The text gets the number of days from the constant that the age check uses, 21, so the tip and
// the rule can't drift apart.
void sayTooEarly() { g_scene->showTips(Serialize::format("Competition_tooEarly", CompetitionCalendar::kOpenDays)); }
}  // namespace

// The main dialog of the tournament (演武争霸, 跨服演武). It shows the steps of the tournament until the knockout
// begins, and then the bracket. Its buttons open the line-ups, the bets, the results, the rules and the shop.
class CompetitionMainPanel : public Dialog, public CompetitionObserver {
public:
    struct Args {
        CompetitionType type = CompetitionType::kOwn;
        FIELDS(type);
    };
    explicit CompetitionMainPanel(Args args) : m_type(args.type) { fileName = "GameScene/NodeUI/Competition"; }

protected:
    void initNode() override;
    // The handlers for replies call refresh and not ask. If they asked, each reply would cause the
    // next request, without end.
    void onSignUp() override { refresh(); }
    void onGetSelfCompetitionInfo() override { refresh(); }
    void onGetFightInfoWithBattleIndex() override { refresh(); }
    void onGetBatInfo() override { refresh(); }
    void onBetPlayer(const CompetitionBet&) override { refresh(); }
    // A new zone or stage needs other data than what is stored, so these two handlers send
    // requests as well.
    void battlIndexChange() override { ask(); }
    void onCompetionStageChange() override { ask(); }

private:
    void ask();
    void rest();
    void refresh();
    void refreshButtons();
    void openArray();
    void openReports();
    // Relies on the order of the values in CompetitionState. It judges by the stage that refresh
    // stored last, so refresh must have run before.
    bool isKnockout() const { return m_stage > CompetitionState::kWaitFight; }

    const CompetitionType m_type;
    CompetitionState m_stage = CompetitionState::kbutton;
    bool m_isResting = false;  // the refresh button is disabled for 30 seconds
    BracketView* m_bracket = nullptr;
};
REGISTER_DIALOG(CompetitionMainPanel, "Competition.CompetitionMainPanel");

// Opens the main dialog only if the server is old enough for tournaments.
static const ViewUtil::Jump tournamentJump(
    "CompetitionMainPanel",
    [](const nlohmann::json& argument) {
        const GamePlayer& player = GamePlayer::instance();
        if (CompetitionCalendar::isOldEnough(player.getOpenServerTime(), player.getServerTime()))
            g_scene->openDialog("Competition.CompetitionMainPanel", argument);
        else
            sayTooEarly();
    },
    "CompetitionMainPanel");

void CompetitionMainPanel::initNode() {
    // Comes first because the manager uses this type to choose the zone, the bracket and the
    // contents of its requests, and ask sends some of them below.
    tournament().setServerType(m_type);
    observe(tournament());
    const bool isOwn = m_type == CompetitionType::kOwn;
    need<Label>("title").setString(Serialize::text(isOwn ? "Competition_title" : "Competition_crossTitle"));
    Layout::loadInto(need("signUp"), "GameScene/NodeUI/CompetitionSignUp");
    WarSteps::name(need("signUp"), Text::split(Serialize::text("Competition_steps")));
    m_bracket = &need("bracket").add(create<BracketView>());
    m_bracket->setPlacement({});

    // The flag blocks the tap during the rest; the gray look only shows it. The rest starts before
    // the request, so quick taps send one set of requests and not several.
    need("refresh").onTap([this] {
        if (m_isResting) return;
        rest();
        ask();
    });
    need("shop").onTap([] { g_scene->openDialog("Store.CompetitionShopPanel"); });
    for (const char* rules : {"rule", "help"})
        need(rules).onTap([] { g_scene->openDialog("Competition.CompetitionRulePanel"); });
    need("enter").onTap([] {
        if (tournament().isOpen(CompetitionType::kOwn))
            g_scene->openDialog("Competition.CompetitionDefenseFightPanel");
        else
            sayTooEarly();
    });
    need("array").onTap([this] { openArray(); });
    need("bets").onTap([] { g_scene->openDialog("Competition.BetsInfoPanel"); });
    need("report").onTap([this] { openReports(); });
    // The reply to this request is passed on to observers and isn't stored by the manager.
    need("bracket.zone").onTap([] {
        tournament().onGetWarZoneRequest();
        g_scene->openDialog("Competition.CompetitionReplaceServerPanel");
    });
    // Opening the dialog already requests everything, so the refresh button starts with its 30
    // seconds of rest.
    rest();
    ask();
    // Updates the two countdown labels each second. A change of stage isn't noticed here but comes
    // through onCompetionStageChange.
    setTimer(1, [this] { showCountdown(*this, m_type); }, "countdown", Timer::kForever);
}

// Shows the stored data at once, and requests new data.
void CompetitionMainPanel::ask() {
    // Must run before the check below, because it brings m_stage up to date. With an old stage,
    // the first opening during the knockout would request neither bets nor bracket.
    refresh();
    tournament().onGetSelfInfoRequest();
    if (!isKnockout()) return;
    tournament().onGetBatInfoRequest();
    tournament().onGetTeamFightDataRequest();
}

void CompetitionMainPanel::rest() {
    constexpr float kRest = 30;
    m_isResting = true;
    need("refresh").setGray(true);
    setTimer(kRest, [this] {
        m_isResting = false;
        need("refresh").setGray(false);
    });
}

void CompetitionMainPanel::refresh() {
    // Everything below, including isKnockout and refreshButtons, reads m_stage, so it is set
    // first.
    m_stage = tournament().getNowStage(m_type);
    showCountdown(*this, m_type);
    need("signUp").setVisible(!isKnockout());
    need("bracket").setVisible(isKnockout());
    refreshButtons();
    // The stages "line-ups" and "fights" of the preliminaries are one step here.
    if (!isKnockout())
        return WarSteps::show(need("signUp"),
                              std::min(static_cast<int>(m_stage), static_cast<int>(CompetitionState::kArray)));
    // The button for choosing a zone makes sense only for the tournament of many servers, and only
    // while that one is running.
    need("bracket.zone").setVisible(m_type == CompetitionType::kCross && tournament().isCrossSever());
    need<Label>("bracket.zone.name").setString(Serialize::format("Competition_zone", tournament().getBattleIndex()));
    m_bracket->show(m_stage);
}

// Shows the buttons for the current stage.
void CompetitionMainPanel::refreshButtons() {
    const bool isSignUp = m_stage == CompetitionState::kSignUp, takesPart = tournament().getIsSignUp();
    const bool isArrayStage = CompetitionCalendar::isArrayStage(m_stage);
    const bool isWaiting = m_stage == CompetitionState::kSelection || m_stage == CompetitionState::kWaitFight;
    need("help").setVisible(isKnockout());
    need("rule").setVisible(!isKnockout());
    need("report").setVisible(isKnockout());
    // The text changes at the same stage at which openReports switches to another dialog. Change
    // both together, or the button will promise something that it doesn't open.
    need<Button>("report").setString(Serialize::text(
        m_stage < CompetitionState::kSiQiangCompetition ? "Competition_preliminaries" : "Competition_fights"));
    need("bets").setVisible(isKnockout());
    // The button for bets stands out while at least one placed bet can still get more tokens, that
    // is, before its match, on the current level and with tokens left to buy.
    const bool canAdd = std::ranges::any_of(tournament().getBetInfo(),
                                            [](const CompetitionBet& bet) { return tournament().canAddTo(bet); });
    need<Button>("bets").setKind(canAdd ? Button::Kind::Primary : Button::Kind::Secondary);
    // During the sign-up exactly one of these two is visible; in other stages neither is.
    need("enter").setVisible(isSignUp && !takesPart);
    need("signedUp").setVisible(isSignUp && takesPart);
    auto& array = need<Button>("array");
    array.setVisible(isKnockout() || m_stage == CompetitionState::kArray);
    // In the knockout the button moves from 12 to 234 from the right edge, as the buttons for
    // reports and bets are visible then, too.
    array.setPlacement({.right = isKnockout() ? 234.0f : 12.0f, .bottom = 14});
    array.setKind(isArrayStage ? Button::Kind::Primary : Button::Kind::Secondary);
    // Only the look depends on this. openArray checks both conditions again and tells the player
    // which one isn't met.
    array.setEnabledLook(isArrayStage && takesPart);
    need("waiting").setVisible(isWaiting);
    if (isWaiting)
        need<Label>("waiting").setString(
            Serialize::text(m_stage == CompetitionState::kSelection ? "Competition_drawing" : "Competition_fighting"));
}

void CompetitionMainPanel::openArray() {
    // Participation is checked first: a lord who doesn't take part learns that, and not that he
    // should wait for a line-up stage. In the knockout the tip says that he is out, before it that
    // he hasn't signed up.
    if (!tournament().getIsSignUp())
        g_scene->showTips(Serialize::text(isKnockout() ? "Competition_isOut" : "Competition_notSignedUp"));
    else if (!CompetitionCalendar::isArrayStage(m_stage))
        g_scene->showTipByKey("Competition_noArrayStage");
    else
        g_scene->openDialog("Competition.CompetitionDefenseFightPanel");
}

void CompetitionMainPanel::openReports() {
    if (m_stage >= CompetitionState::kSiQiangCompetition) {
        g_scene->openDialog("Competition.CompetitionAllBattleInfoPanel", {{"type", static_cast<int>(m_type)}});
        return;
    }
    // The dialog opens before the request is sent. The manager only passes the ranking on to its
    // observers, so a reply without an observer would be lost.
    g_scene->openDialog("Competition.CompetitionResultPanel");
    tournament().onGetTeamInfoRequest();
}

// The bracket of the knockout, with a button that opens the line-ups. No code opens this dialog.
class CompetitionIngPanel : public Dialog, public CompetitionObserver {
public:
    explicit CompetitionIngPanel(Args = {}) { fileName = "GameScene/NodeUI/Competition"; }

protected:
    void initNode() override {
        observe(tournament());
        // The layout belongs to the main dialog. What this dialog has no handler for is hidden, so
        // that no dead button remains.
        for (const char* other : {"signUp", "bracket.zone", "refresh", "help", "shop", "rule", "report", "bets",
                                  "enter", "signedUp", "waiting"})
            need(other).setVisible(false);
        need("array").onTap([] { g_scene->openDialog("Competition.CompetitionDefenseFightPanel"); });
        need("array").setPlacement({.right = 12, .bottom = 14});
        m_bracket = &need("bracket").add(create<BracketView>());
        m_bracket->setPlacement({});
        // Calls the handler directly to fill the dialog with the stored bracket at once. Later
        // replies take the same path.
        onGetFightInfoWithBattleIndex();
    }
    void onGetFightInfoWithBattleIndex() override {
        // The type is read on every update, because this dialog has no argument for it and follows
        // the manager's current choice.
        const CompetitionType type = tournament().getServerType();
        need<Label>("title").setString(
            Serialize::text(type == CompetitionType::kOwn ? "Competition_title" : "Competition_crossTitle"));
        showCountdown(*this, type);
        m_bracket->show(tournament().getNowStage(type));
    }

private:
    BracketView* m_bracket = nullptr;
};
REGISTER_DIALOG(CompetitionIngPanel, "Competition.CompetitionIngPanel");
