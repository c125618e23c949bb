/*
 * Connects the server with the boss's data and with whatever displays it: replies go into
 * m_dataModel first, and observers and red dots are told afterwards. State is loaded in a chain,
 * in which the reply with the legion's values triggers the request for the member's own. The chain
 * starts with the first legion info, on a new day, after a summoning and when the phase of the day
 * changes. Refusals and red dots are worked out locally from the stored data and the clock,
 * without a request.
 */
#include "Invasion/LegionAbossManager.h"

#include "Fight/StageFailedPanel.h"
#include "Fight/StageVictoryPanel.h"
#include "Legion/FamilyPanel.h"
#include "Legion/FamilyTabDot.h"
#include "Net/Socket.h"
#include "Player/DayEvents.h"
#include "Recharge/SystemManager.h"
#include "Serialize.h"
#include "proto/Group1.pb.h"

namespace {

// Looks the manager up at each call, so the static dots below needn't hold a reference to it.
bool isWaiting() { return LegionAbossManager::instance().isRedDot(); }
const FamilyTabDot affairsDot("neiwu", {legion_aboss_change}, isWaiting);
const RedDot doorDot({.node = "FamilyPanel.FamilyAffairsNode.active",
                      .events = {legion_aboss_change},
                      .check = isWaiting});

// Opens the boss again when the home scene is back after the fight.
void returnToBoss() {
    Scene::addDelayDialog({"LegionAbossPanel",
                           [](Scene& home) {
                               // The family panel is opened first so that the boss's dialog lies
                               // above it, and closing that one leads back to the legion.
                               home.openDialog<FamilyPanel>({.tab = "neiwu"});
                               home.openDialog("LegionAboss.LegionAbossPanel");
                           },
                           "MenuScene"});
}

void showResult(const StageFight::Result& result) {
    if (result.isWin)
        g_scene->openDialog<StageVictoryPanel>({.callback = returnToBoss, .damage = damageDealt()});
    else
        g_scene->openDialog<StageFailedPanel>({.callback = returnToBoss, .damage = damageDealt()});
}

}  // namespace

// m_tick is the last member, so everything that its callback uses is already constructed.
LegionAbossManager::LegionAbossManager()
    : m_fight(showResult), m_tick([this] {
          const LegionAbossPhase phase = LegionAbossData::calculatePhase();
          // The new phase is stored at once, so each change is handled a single time. An empty
          // m_phase differs from every phase: a first check during the fights only notifies, and
          // the later change to kFreeLuckyDraw also sends a request.
          const auto before = std::exchange(m_phase, phase);
          if (before == phase) return;
          if (before) request();  // the end of the fights can change the contents of the reward pool
          notifyChange();
      }) {
    FamilyManager::instance().addObserver(*this);
    // Clears the mark so that the next onGetMyFamilyInfo() loads the state again.
    listen(init_role_info, [this] { m_isAsked = false; });
    listen(day_passed, &LegionAbossManager::request);
    listen(&LegionAbossManager::onLegionAbossInfoReply);
    listen(&LegionAbossManager::onLegionAbossRoleInfoReply);
    listenReply(&LegionAbossManager::onLegionAbossOpenReply);
    listenReply(&LegionAbossManager::onLegionAbossChallengeReply);
    listenReply(&LegionAbossManager::onLegionAbossLuckyDrawReply);
}

// Tells both kinds of listeners: observers get a direct call, while red dots know only the event.
void LegionAbossManager::notifyChange() {
    notifyObservers(&LegionAbossObserver::onLegionAbossChange);
    EventDispatcher::instance().dispatcher(legion_aboss_change);
}

// ---------------------------------------------------------------- what the player can do

std::string LegionAbossManager::getOpenRefusal() const {
    // The first condition that fails supplies the text, so the order decides which reason the
    // player reads when several apply.
    if (!LegionAbossData::isHaveOpenPower()) return Serialize::text("LegionAboss_power");
    if (!LegionAbossData::isAtOpenTime()) return LegionAbossData::getOpenTimeTips();
    if (m_dataModel.getLeftOpenNum() <= 0) return Serialize::text("LegionAboss_noOpens");
    // Before the first info message the defaults are 0 points of 1 required, so summoning is
    // refused and its red dot stays off.
    return m_dataModel.getCurActive() < m_dataModel.getMaxActive() ? Serialize::text("LegionAboss_lacksActive") : "";
}
std::string LegionAbossManager::getChallengeRefusal() const {
    if (!LegionAbossData::isAtOpenTime()) return Serialize::text("LegionAboss_over");
    return m_dataModel.getMyLeftPlayNum() <= 0 ? Serialize::text("LegionAboss_noTries") : "";
}

// The refusals ignore whether the boss is summoned, so that is checked here. The opposite tests on
// getIsOpen() keep this dot and the one for fights from showing together.
bool LegionAbossManager::isOpenAbossRedDot() const { return !m_dataModel.getIsOpen() && getOpenRefusal().empty(); }
bool LegionAbossManager::isChallengeRedDot() const { return m_dataModel.getIsOpen() && getChallengeRefusal().empty(); }
// A pool that is empty or not loaded yet has a sum of 0, so it shows no dot even if free draws are
// left.
bool LegionAbossManager::isFreeDrawRedDot() const {
    return LegionAbossData::isAtFreeLuckyDrawTime() && m_dataModel.getLeftFreeNum() > 0 &&
           m_dataModel.getRewardLeftNum() > 0;
}
bool LegionAbossManager::isRedDot() const {
    // Passes false because dots are checked without the player asking, and a tip would pop up each
    // time.
    return LegionAbossData::checkUnlock(false) && (isOpenAbossRedDot() || isChallengeRedDot() || isFreeDrawRedDot());
}

// ---------------------------------------------------------------- current state

void LegionAbossManager::onGetFamilyInfoChange(bool) {
    // The stored values belong to the former legion. They go back to the defaults before anyone is
    // notified, and the cleared mark lets the next legion info load new ones.
    m_isAsked = false;
    m_dataModel = {};
    notifyChange();
}

void LegionAbossManager::onGetMyFamilyInfo() {
    // Legion info can arrive repeatedly, but only the first one after the mark was cleared sends a
    // request.
    if (!std::exchange(m_isAsked, true)) request();
}

void LegionAbossManager::request() {
    // The timer and the change of day also reach players without a legion, who have nothing to ask
    // for.
    if (FamilyManager::instance().hasFamily()) Socket::instance().send(msg::msgc12160());
}

// The server also sends this message without a request, for example when a member has summoned the boss.
void LegionAbossManager::onLegionAbossInfoReply(const msg::msgs12160& info) {
    m_dataModel.handlerLegionAbossInfoMsg(info);
    // Listeners are told twice per load. Between this call and the role reply they see new values
    // of the legion beside the member's old ones.
    notifyChange();
    Socket::instance().send(msg::msgc12161());
}

void LegionAbossManager::onLegionAbossRoleInfoReply(const msg::msgs12161& info) {
    m_dataModel.handlerLegionAbossRoleInfoMsg(info);
    notifyChange();
}

void LegionAbossManager::onLegionAbossOpenRequest() const { Socket::instance().sendAndLock(msg::msgc12162()); }

// The reply doesn't contain the new state.
void LegionAbossManager::onLegionAbossOpenReply(const msg::msgs12162&) { request(); }

// ---------------------------------------------------------------- fight and draws

void LegionAbossManager::onLegionAbossChallengeRequest(const LineUp& lineUp) const {
    Socket::instance().sendAndLock<msg::msgc12163>(
        [&](auto& request) { *request.mutable_card_list() = cardsOf(lineUp); });
}

void LegionAbossManager::onLegionAbossChallengeReply(const msg::msgs12163& reply) {
    // Stored before the fight is shown, so the tries left and the used heroes are already right
    // when the boss's dialog opens again.
    m_dataModel.handlerLegionAbossChallengeMsg(reply);
    notifyChange();
    // The outcome is already in the server's report, in which the player's side is the attacker;
    // the fight shown merely plays it back.
    const bool isWin = reply.report().state() == static_cast<int>(BattleResult::kAttackerVictory);
    m_fight.in("night").start(reply, {.isWin = isWin}, PlayMode::kReport, LegionAbossData::getConfig().bgId);
}

void LegionAbossManager::onLegionAbossLuckyDrawRequest(bool isPaid) const {
    // These numbers are part of the protocol and must agree with the server.
    constexpr int kFree = 1, kPaid = 2;
    Socket::instance().sendAndLock<msg::msgc12164>([&](auto& request) { request.set_type(isPaid ? kPaid : kFree); });
}

void LegionAbossManager::onLegionAbossLuckyDrawReply(const msg::msgs12164& reply) {
    m_dataModel.handlerLegionAbossLuckyDrawMsg(reply);
    notifyObservers(&LegionAbossObserver::onLegionAbossLuckyDrawReply, reply.jackpot_id());
    // notifyChange() would also call onLegionAbossChange(), so just its event is sent here; the
    // red dots need it because the number of free draws may have changed.
    EventDispatcher::instance().dispatcher(legion_aboss_change);
}
