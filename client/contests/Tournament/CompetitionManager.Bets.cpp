/*
 * Keeps the player's bets and the champions' likes in step with the server. Requests change
 * nothing locally; the replies update the stored lists and counters first and then notify the
 * observers, so a dialog that reads the manager in its handler sees the new state. Changes to the
 * champions also raise an event that makes the red dot check again. What may be bet on follows
 * from the current stage, which the weekly schedule supplies.
 */
#include <algorithm>

#include "Dialog.h"
#include "Item/ItemUtil.h"
#include "Metadatas/ArgConfig.h"
#include "Net/Socket.h"
#include "RedDot/RedDotManager.h"
#include "Serialize.h"
#include "Tournament/CompetitionManager.h"
#include "Util/FindIn.h"
#include "Util/Text.h"
#include "proto/BetsHonor.pb.h"

// Bets on matches, and likes for the champions.

static const RedDot honoursDot({
    .node = "PalacePanel.tep3",
    .events = {competition_honor_refresh},
    .check = [] { return CompetitionManager::instance().isHaveHonorRed(); },
});

namespace {

constexpr int kOwnServer = 1, kOtherServer = 2;  // types of champions in the messages for likes

CompetitionBet betOf(const msg::msbetsinfo& info) {
    return {.orderId = info.order_id(),
            .roleId = info.role_id(),
            .roleName = info.role_name(),
            .betNum = info.betnum(),
            .betType = info.bettype(),
            .state = static_cast<CompetitionBet::State>(info.betstate()),
            .time = info.cur_time(),
            .index = info.team_index(),
            .battleIndex = info.battle_index()};
}

// A reward count above 0 means that the player has already liked this champion.
CompetitionChampion championOf(const msg::mshonorinfo& info) {
    return {info.role_id(), info.role_name(), info.icon(), info.reward_count() > 0};
}

// The list in ArgConfig contains an item and its count per token. If the list is missing, both texts are empty.
CompetitionManager::Return returnOf(const std::string& key, int64_t betNum) {
    // The first value is the item and the second its count per token. With a count of 20 and 3
    // tokens, the text shows 60. The count is cut to a whole number before it is multiplied, so
    // 2.5 for 4 tokens gives 8 and not 10.
    const std::vector<double> values = ArgConfig::getList(key);
    if (values.size() < 2) return {};
    return {Text::formatCount(static_cast<int64_t>(values[1]) * betNum),
            ItemUtil::getName(static_cast<int>(values[0]))};
}

}  // namespace

void CompetitionManager::listenToBets() {
    listenReply(&CompetitionManager::onGetBatInfoReply);
    listenReply(&CompetitionManager::onBetPlayerReply);
    listen(&CompetitionManager::onHonorInfoReply);
    listen(&CompetitionManager::onHonorInfosReply);
    listenReply(&CompetitionManager::onSupportPlayerReply);
    // While the player can like a champion, the button of the palace in OfficialPanel has a red dot, too. So the
    // champions are already requested when OfficialPanel opens.
    listen(dialog_open, [this](const Dialog* dialog) {
        if (dialog->getName() == "PalacePanel" || dialog->getName() == "OfficialPanel") onHonorInfoRequest();
    });
}

// ---------------------------------------------------------------- bets

int CompetitionManager::getBateState() const { return CompetitionCalendar::betLevelOf(getNowStage(m_serverType)); }

// A bet on level 16 can grow only while bets on level 16 are taken. Once the stage moves on,
// getBateState returns 0 or another level and the comparison fails.
bool CompetitionManager::canAddTo(const CompetitionBet& bet) const {
    return bet.state == CompetitionBet::State::kbeforeFight && bet.betType == getBateState() && getBetNumLeft() > 0;
}

// Returns the first open bet of this level on one of the given lords, or null. The pointer leads
// into m_bets, so don't keep it: the next reply about bets may clear the list or move its
// elements.
const CompetitionBet* CompetitionManager::getBetInfoWithRoleIds(const std::vector<int64_t>& roles, int betType) const {
    const auto found = std::ranges::find_if(m_bets, [&](const CompetitionBet& bet) {
        return bet.state == CompetitionBet::State::kbeforeFight && bet.betType == betType &&
               std::ranges::count(roles, bet.roleId) > 0;
    });
    return found == m_bets.end() ? nullptr : &*found;
}

int CompetitionManager::getMaxBetBuyNum() {
    return static_cast<int>(ArgConfig::getNumber("competition_guess_max_times"));
}
// The limit holds for all bets together, not for each match. If the limit is 10 and the server
// reports 12 bought tokens, the result is 0 and not -2.
int CompetitionManager::getBetNumLeft() const { return std::max(0, getMaxBetBuyNum() - m_tokensBought); }
int64_t CompetitionManager::getBetOneCost(int64_t betNum) {
    return static_cast<int64_t>(ArgConfig::getNumber("competition_guess_integral_cost")) * betNum;
}
CompetitionManager::Return CompetitionManager::getSucessBetReturn(int64_t betNum) {
    return returnOf("competition_guess_right_return_integral", betNum);
}
CompetitionManager::Return CompetitionManager::getFailBetReturn(int64_t betNum) {
    return returnOf("competition_guess_worse_return_integral", betNum);
}

void CompetitionManager::onGetBatInfoRequest() {
    Socket::instance().send<msg::msgc14500>(
        [this](auto& request) { request.set_type(static_cast<int>(m_serverType)); });
}

// The reply holds the complete list, so the old one is dropped first. Without that, each refresh
// would add the same bets again.
void CompetitionManager::onGetBatInfoReply(const msg::msgs14500& reply) {
    m_bets.clear();
    for (const msg::msbetsinfo& info : reply.betsinfos()) m_bets.push_back(betOf(info));
    m_tokensBought = reply.betbuytimes();
    notifyObservers(&CompetitionObserver::onGetBatInfo);
}

// The state and the time of the bet aren't sent. Nothing is stored yet either; the bet enters the
// list with the reply.
void CompetitionManager::onBetPlayerRequest(const CompetitionBet& bet) {
    Socket::instance().sendAndLock<msg::msgc14501>([&](auto& request) {
        request.set_order_id(bet.orderId);
        request.set_battle_index(bet.battleIndex);
        request.set_index(bet.index);
        request.set_bettype(bet.betType);
        request.set_role_id(bet.roleId);
        request.set_role_name(bet.roleName);
        request.set_betnum(bet.betNum);
    });
}

void CompetitionManager::onBetPlayerReply(const msg::msgs14501& reply) {
    const CompetitionBet bet = betOf(reply.betsinfo());
    // There is at most one open entry per lord and level. The reply replaces it and isn't added to
    // it: if 2 tokens were held and the reply says 5, the entry says 5. Bets that are already
    // settled don't match and stay as they are.
    const auto held = std::ranges::find_if(m_bets, [&](const CompetitionBet& old) {
        return old.state == CompetitionBet::State::kbeforeFight && old.roleId == bet.roleId &&
               old.betType == bet.betType;
    });
    if (held == m_bets.end())
        m_bets.push_back(bet);
    else
        *held = bet;
    m_tokensBought = reply.betbuytime();
    g_scene->showTipByKey("Competition_betPlaced");
    notifyObservers(&CompetitionObserver::onBetPlayer, bet);
}

// ---------------------------------------------------------------- champions

const CompetitionChampion* CompetitionManager::findHonor(int64_t roleId) const {
    // The own server's champion is looked up first, then the others. The result is null for an
    // unknown lord, and a pointer into the second list becomes invalid when onHonorInfosReply
    // fills it again.
    return m_champion.roleId == roleId ? &m_champion : findIn(m_otherChampions, roleId, &CompetitionChampion::roleId);
}

// The check of the red dot. It runs on competition_honor_refresh, so whatever changes a like has
// to dispatch that event afterwards.
bool CompetitionManager::isHaveHonorRed() const {
    return m_champion.canLike() || std::ranges::any_of(m_otherChampions, &CompetitionChampion::canLike);
}

void CompetitionManager::onHonorInfoRequest() { Socket::instance().send(msg::msgc14502()); }

void CompetitionManager::onHonorInfoReply(const msg::msgs14502& reply) {
    m_champion = championOf(reply.myhonorinfo());
    notifyObservers(&CompetitionObserver::onHonorInfo);
    EventDispatcher::instance().dispatcher(competition_honor_refresh);
}

void CompetitionManager::onHonorInfosReply(const msg::msgs14503& reply) {
    m_otherChampions.clear();
    for (const msg::mshonorinfo& info : reply.myhonorinfo()) m_otherChampions.push_back(championOf(info));
    notifyObservers(&CompetitionObserver::onHonorInfos);
    EventDispatcher::instance().dispatcher(competition_honor_refresh);
}

void CompetitionManager::onSupportPlayerRequest(int64_t roleId) {
    Socket::instance().sendAndLock<msg::msgc14504>([&](auto& request) {
        request.set_roleid(roleId);
        // The type of the champion is derived from the id. The reply returns a type as well, and
        // the handler uses it to find the champion and to choose the reward.
        request.set_rewardtype(roleId == m_champion.roleId ? kOwnServer : kOtherServer);
    });
}

void CompetitionManager::onSupportPlayerReply(const msg::msgs14504& reply) {
    const bool isOwn = reply.rewardtype() == kOwnServer;
    CompetitionChampion* champion =
        isOwn ? &m_champion : findIn(m_otherChampions, reply.roleid(), &CompetitionChampion::roleId);
    // The champion can be null if the list doesn't contain this lord. The reward is still shown
    // then, and only the mark and the notification to observers are left out.
    if (champion) champion->isLiked = true;
    g_scene->showReward(
        rewardsOf(ArgConfig::getPairs(isOwn ? "local_server_praise_reward" : "cross_server_praise_reward")));
    if (champion) notifyObservers(&CompetitionObserver::onSupportPlayer, champion->roleId);
    EventDispatcher::instance().dispatcher(competition_honor_refresh);
}
