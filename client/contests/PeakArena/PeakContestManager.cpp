/*
 * Keeps the client's copy of the player's arena state and is the link between the server and the
 * dialogs. A dialog calls a request method, the server answers later, and the handler of the reply
 * writes to m_data before it notifies the observers, so they can read the new state through the
 * getters. Ranking and shop lists aren't stored, but are passed on to the observers. Some handlers
 * also open dialogs or show rewards. The state is requested after login, on a new day and when the
 * player reaches the opening level.
 */
#include "PeakArena/PeakContestManager.h"

#include <algorithm>

#include "Hero/HeroManager.h"
#include "LineUp/LineUp.h"
#include "Net/Socket.h"
#include "PeakArena/PeakContestReportPanel.h"
#include "PeakArena/PeakContestResultPanels.h"
#include "Player/DayEvents.h"
#include "Player/GamePlayer.h"
#include "Player/InitData.h"
#include "Player/LevelReached.h"
#include "Report/ReportManager.h"
#include "Scene.h"
#include "Serialize.h"
#include "proto/SuperCompete.pb.h"
#include "shared/contests/PeakContestTables.h"
#include "shared/items/StoreTables.h"

namespace {

using Cards = google::protobuf::RepeatedField<int64_t>;

// Converts the entries of both shops into one type for the observers. If the entry type has no
// config_id, that line is dropped at compile time and the slot keeps the default 0.
template <class Queue>
std::vector<ContestSlot> slotsOf(const Queue& queue) {
    std::vector<ContestSlot> slots;
    for (const auto& entry : queue) {
        ContestSlot slot{.trench = entry.trench(), .buy_times = entry.buy_times()};
        if constexpr (requires { entry.config_id(); }) slot.config_id = entry.config_id();
        slots.push_back(slot);
    }
    return slots;
}

// Shows nothing if the tables have no row for the bought goods.
void showGoods(Found<ContestGoods> goods) {
    if (goods) g_scene->showReward({{goods->item_id, goods->item_num}});
}

// An id without a row counts as not reached. With a frequency of 5, a count of 4 gives false and 5
// gives true.
template <class Row>
bool isReached(int id, int count) {
    const auto row = Row::find(id);
    return row && count >= row->frequency;
}

}  // namespace

PeakContestManager::PeakContestManager() : m_data(std::make_unique<msg::msgs13200>()) {
    // 0 means that an unclaimed reward exists. So the fields are 1 until the server has sent the player's state.
    m_data->set_is_get_role_reward(1);
    m_data->set_is_get_group_reward(1);
    listenReply(&PeakContestManager::onMyDataReply);
    listenReply(&PeakContestManager::onUpdateChallengeReply);
    listenReply(&PeakContestManager::onSaveTroopReply);
    listenReply(&PeakContestManager::onBuyChallengeReply);
    listenReply(&PeakContestManager::onRankReply);
    listenReply(&PeakContestManager::onChallengeReply);
    listen(&PeakContestManager::onHonorShopReply);
    listenReply(&PeakContestManager::onBuyHonorShopReply);
    listen(&PeakContestManager::onPeakShopReply);
    listenReply(&PeakContestManager::onBuyPeakShopReply);
    listenReply(&PeakContestManager::onUpdatePeakShopReply);
    listenReply(&PeakContestManager::onReportReply);
    listenReply(&PeakContestManager::onCleanCDReply);
    listenReply(&PeakContestManager::onFirstGroupReply);
    listenReply(&PeakContestManager::onRoleRewardReply);
    listenReply(&PeakContestManager::onGroupRewardReply);
    listenReply(&PeakContestManager::onFightRewardReply);
    // The leading legion is requested at every level, but the player's own state only from
    // kOpenLevel on. A player below it gets his state later through onLevelChanged.
    listen(init_data_finish, [this] {
        reqFirstGroupData();
        if (isOpen()) reqMyPeakContest();
    });
    // The counter and the record of the daily boxes are part of m_data, so a new day needs a new
    // copy from the server.
    listen(day_passed, [this] {
        if (isOpen()) reqMyPeakContest();
    });
    listen(player_attr_changed, &PeakContestManager::onLevelChanged);
}
// Defined here and not in the header, because unique_ptr needs the complete message type to delete
// m_data, and SuperCompete.pb.h is included here.
PeakContestManager::~PeakContestManager() = default;

// Makes up for the request that was skipped at login while the level was below kOpenLevel. Without
// it, m_data would keep its initial values until something else requests the state.
void PeakContestManager::onLevelChanged(const PlayerAttrChange& change) {
    if (hasReached(change, kOpenLevel)) reqMyPeakContest();
}

// --- the player's state

bool PeakContestManager::isOpen() const { return GamePlayer::instance().getLevel() >= kOpenLevel; }
int PeakContestManager::getMyRank() const { return m_data->rank_id(); }
int PeakContestManager::getMyMaxRank() const { return m_data->max_rank_id(); }
int PeakContestManager::getChallengeTimes() const { return m_data->challenge_times(); }
std::string PeakContestManager::getFirstPlayer() const { return m_data->previous_day_frist_role(); }

// The server sends the time at which the pause ends, so the rest is calculated anew on each call
// and needs no timer. With an end at 1000 and a server time of 970, the result is 30; from 1000 on
// it is 0, never negative.
int64_t PeakContestManager::getChallengeCD() const {
    return std::max<int64_t>(0, m_data->next_refresh_time() - serverTime());
}

// Counts the heroes after getMyTroop has filtered them, so a defence from which withoutUnavailable
// removes every hero is treated as no defence.
bool PeakContestManager::isDefened() const {
    return std::ranges::any_of(getMyTroop(TroopType::Defened), [](const auto& troop) { return !troop.empty(); });
}

// Each flag stands for its own reward, and 0 in either of them is enough.
bool PeakContestManager::hasRankReward() const {
    return m_data->is_get_role_reward() == 0 || m_data->is_get_group_reward() == 0;
}

// Builds a new list on each call, so a caller can edit the result without changing m_data. Any
// type other than Attack yields the defence.
TroopList PeakContestManager::getMyTroop(TroopType type) const {
    TroopList troops;
    for (const msg::msglineup& troop : type == TroopType::Attack ? m_data->attack_lineup() : m_data->defened_lineup())
        troops.emplace_back(troop.card_list().begin(), troop.card_list().end());
    // The message can have fewer line-ups, for example none before the first save. The missing
    // ones are added as empty, so that callers can use the indexes 0 to 2.
    troops.resize(kTroops);
    return withoutUnavailable(std::move(troops));
}

// --- boxes for challenges

PeakContestManager::BoxState PeakContestManager::getTaskState(int id, BoxType type) const {
    const bool isDay = type == BoxType::kDay;
    const auto& taken = isDay ? m_data->day_reward_record() : m_data->week_reward_record();
    // This must be checked first, because a box that was taken still meets its condition and would
    // be offered again. For a box with a frequency of 5, 4 challenges give kUnReceive, 5 give
    // kCanReceive, and an entry in the record gives kHasReceive.
    if (std::ranges::find(taken, id) != taken.end()) return BoxState::kHasReceive;
    // The daily and the weekly boxes have separate tables, counters and records, so an id is only
    // meaningful together with its type.
    const bool isOpen = isDay ? isReached<DailyRewardConfig>(id, m_data->day_challenge_times())
                              : isReached<WeeklyRewardConfig>(id, m_data->week_challenge_times());
    return isOpen ? BoxState::kCanReceive : BoxState::kUnReceive;
}

// Searches all rows, so the order of the table doesn't matter. An empty table gives 0.
int PeakContestManager::getMaxfrequency() {
    int max = 0;
    for (const auto& row : WeeklyRewardConfig::rows()) max = std::max(max, row.frequency);
    return max;
}

// The two tables have different row types, which is why isWaiting is a generic lambda. It asks
// getTaskState for each row, so the marks and the boxes can't disagree.
bool PeakContestManager::hasRewardTool(BoxType type) const {
    const auto isWaiting = [&](const auto& row) { return getTaskState(row.id, type) == BoxState::kCanReceive; };
    return type == BoxType::kDay ? std::ranges::any_of(DailyRewardConfig::rows(), isWaiting)
                                 : std::ranges::any_of(WeeklyRewardConfig::rows(), isWaiting);
}

// --- requests

void PeakContestManager::reqMyPeakContest() { Socket::instance().send(msg::msgc13200()); }
void PeakContestManager::reqUpdateChallenge() { Socket::instance().sendAndLock(msg::msgc13201()); }

// The message has a separate field for each of the three line-ups. A line-up that troopList
// doesn't have is sent as an empty list, and entries after the third are ignored. m_data stays
// unchanged until onSaveTroopReply.
void PeakContestManager::reqSaveTroopData(TroopType type, const TroopList& troopList) {
    Socket::instance().sendAndLock<msg::msgc13202>([&](auto& request) {
        request.set_type(static_cast<int>(type));
        const auto cards = [&](size_t troop) {
            return troop < troopList.size() ? Cards(troopList[troop].begin(), troopList[troop].end()) : Cards();
        };
        *request.mutable_card_list1() = cards(0);
        *request.mutable_card_list2() = cards(1);
        *request.mutable_card_list3() = cards(2);
    });
}

// Buys one challenge per request. The new counts come with the reply and aren't calculated here.
void PeakContestManager::reqBuyChallenge() {
    Socket::instance().sendAndLock<msg::msgc13203>([](auto& request) { request.set_buy_time(1); });
}

void PeakContestManager::reqSeeRankData() {
    msg::msgc13204 request;
    request.set_start_index(1);
    request.set_end_index(50);
    Socket::instance().send(request);
}

void PeakContestManager::reqChallengeRole(int rank, int64_t roleId) {
    Socket::instance().sendAndLock<msg::msgc13205>([=](auto& request) {
        request.set_rank_id(rank);
        request.set_role_id(roleId);
    });
}

void PeakContestManager::reqHonorShopData() { Socket::instance().send(msg::msgc13206()); }

void PeakContestManager::reqBuyHonorShop(int slot, int itemId) {
    Socket::instance().sendAndLock<msg::msgc13207>([&](auto& request) {
        request.set_trench(slot);
        request.set_item_id(itemId);
    });
}

void PeakContestManager::reqPeakShopData() { Socket::instance().send(msg::msgc13208()); }

void PeakContestManager::reqBuyPeakShop(int slot, int goodsId) {
    Socket::instance().sendAndLock<msg::msgc13209>([&](auto& request) {
        request.set_trench(slot);
        request.set_config_id(goodsId);
    });
}

void PeakContestManager::reqUpdatePeakShopData() { Socket::instance().sendAndLock(msg::msgc13210()); }
// The dialog with the reports is opened by onReportReply, so callers only need to send this
// request.
void PeakContestManager::reqReportData() { Socket::instance().sendAndLock(msg::msgc13211()); }
void PeakContestManager::reqCleanChallengeCD() { Socket::instance().sendAndLock(msg::msgc13212()); }
void PeakContestManager::reqFirstGroupData() { Socket::instance().send(msg::msgc13213()); }
void PeakContestManager::reqReceiveRoleReward() { Socket::instance().sendAndLock(msg::msgc13214()); }
void PeakContestManager::reqReceiveGroupReward() { Socket::instance().sendAndLock(msg::msgc13215()); }

void PeakContestManager::reqReceiveFightReward(BoxType type, int id) {
    Socket::instance().sendAndLock<msg::msgc13217>([=](auto& request) {
        request.set_type(static_cast<int>(type));
        request.set_id(id);
    });
}

// --- replies

void PeakContestManager::onMyDataReply(const msg::msgs13200& reply) {
    *m_data = reply;
    // The whole message has been replaced, including its lists. Whoever needs an entry for longer,
    // such as a lord in a view, has to keep a copy and not a reference.
    notifyObservers(&PeakContestObserver::setMyPeakContestData);
}

// Replaces only the lords and keeps the rest of the state. They stay in the order of the reply,
// and PeakContestPanel sorts its own copy.
void PeakContestManager::onUpdateChallengeReply(const msg::msgs13201& reply) {
    *m_data->mutable_challenge_member_list() = reply.challenge_member_list();
    notifyObservers(&PeakContestObserver::setChallenge);
}

void PeakContestManager::onSaveTroopReply(const msg::msgs13202& reply) {
    const auto type = static_cast<TroopType>(reply.type());
    auto& troops = type == TroopType::Attack ? *m_data->mutable_attack_lineup() : *m_data->mutable_defened_lineup();
    // The old line-ups must go first, since the loop appends. It then adds exactly three, even if
    // some are empty, so the position in the list remains the number of the line-up.
    troops.Clear();
    for (const Cards* cards : {&reply.card_list1(), &reply.card_list2(), &reply.card_list3()})
        *troops.Add()->mutable_card_list() = *cards;
    // Power and ranks are taken from the reply for both types, and before the observers are
    // called, because they redraw these values from m_data.
    m_data->set_power(reply.power());
    m_data->set_rank_id(reply.rank_id());
    m_data->set_max_rank_id(reply.max_rank_id());
    notifyObservers(&PeakContestObserver::updateTroopData, type);
    g_scene->showTipByKey("PeakContest_saved");
}

void PeakContestManager::onBuyChallengeReply(const msg::msgs13203& reply) {
    m_data->set_challenge_times(reply.challenge_time());
    m_data->set_buy_times(reply.buy_time());
    notifyObservers(&PeakContestObserver::updateChallengeNum);
}

// The ranking isn't kept in m_data. The observers get a sorted copy that lasts only for the call,
// so they must copy what they want to keep.
void PeakContestManager::onRankReply(const msg::msgs13204& reply) {
    std::vector<msg::msgsupercompete> players(reply.challenge_member_list().begin(),
                                              reply.challenge_member_list().end());
    // Players with equal rank stay in the order of the reply.
    std::ranges::stable_sort(players, {}, [](const auto& player) { return player.rank_id(); });
    notifyObservers(&PeakContestObserver::UpdateRankData, players);
}

// Takes over the results of a challenge in a fixed order: first the reports, then the player's
// state, then the observers, and the dialogs last. So the panels below are already up to date when
// the result appears.
void PeakContestManager::onChallengeReply(const msg::msgs13205& reply) {
    const auto& fights = reply.report().report_list();
    for (const msg::MSGReportSimple& fight : fights) ReportManager::instance().addReport(fight);
    m_data->set_next_refresh_time(reply.next_refresh_time());
    m_data->set_rank_id(reply.rank());
    m_data->set_max_rank_id(reply.max_rank());
    m_data->set_challenge_times(reply.challenge_time());
    m_data->set_role_reward(reply.role_reward());
    m_data->set_group_reward(reply.group_reward());
    m_data->set_day_challenge_times(reply.day_challenge_times());
    m_data->set_week_challenge_times(reply.week_challenge_times());
    auto& players = *m_data->mutable_challenge_member_list();
    players = reply.challenge_member_list();
    // The reply brings new lords, which are stored with the best rank first.
    std::ranges::stable_sort(players, {}, [](const auto& player) { return player.rank_id(); });
    notifyObservers(&PeakContestObserver::setMyPeakContestData);
    // The dialog with the result covers the dialog with the list of fights.
    g_scene->openDialog<PeakContestBattleInfoPanel>({.reports = {fights.begin(), fights.end()}});
    // Victory needs more than half of the fights. With 3 fights, a res of 2 gives 4 > 3 and opens
    // the victory dialog, while 1 gives 2 > 3, which is false. Exactly half isn't enough: with 2
    // fights and a res of 1, 2 > 2 is false.
    if (2 * reply.report().res() > fights.size())
        g_scene->openDialog<PeakContestVictoryPanel>({.reply = reply});
    else
        g_scene->openDialog<PeakContestEndPanel>({.reply = reply});
}

void PeakContestManager::onHonorShopReply(const msg::msgs13206& reply) {
    notifyObservers(&PeakContestObserver::UpdateShopItem, slotsOf(reply.queue_list()), PeakContestShopType::Honor);
}

void PeakContestManager::onBuyHonorShopReply(const msg::msgs13207& reply) {
    // In this shop the number of the slot is also the key of the goods. The other shop looks them
    // up by config_id.
    showGoods(TopArenaFirstShopConfig::find(reply.trench()));
    notifyObservers(&PeakContestObserver::UpdateShopItem, slotsOf(reply.queue_list()), PeakContestShopType::Honor);
}

// Two notifications are needed, because the number of used refreshes isn't part of the slots.
void PeakContestManager::onPeakShopReply(const msg::msgs13208& reply) {
    notifyObservers(&PeakContestObserver::UpdateRefreshTimes, reply.refresh_times());
    notifyObservers(&PeakContestObserver::UpdateShopItem, slotsOf(reply.queue_list()), PeakContestShopType::Peak);
}

void PeakContestManager::onBuyPeakShopReply(const msg::msgs13209& reply) {
    showGoods(TopArenaCommonShopConfig::find(reply.config_id()));
    notifyObservers(&PeakContestObserver::UpdateShopItem, slotsOf(reply.queue_list()), PeakContestShopType::Peak);
}

void PeakContestManager::onUpdatePeakShopReply(const msg::msgs13210& reply) {
    notifyObservers(&PeakContestObserver::UpdateShopItem, slotsOf(reply.queue_list()), PeakContestShopType::Peak);
    notifyObservers(&PeakContestObserver::UpdateRefreshTimes, reply.refresh_times());
}

void PeakContestManager::onReportReply(const msg::msgs13211& reply) {
    for (const msg::MSGSuperCompeteReportList& challenge : reply.report_list()) {
        // A challenge consists of several reports, of which the first is passed to ReportManager.
        // The check is needed because report_list(0) requires at least one entry. The dialog gets
        // all challenges, also those without reports.
        if (!challenge.report_list().empty()) ReportManager::instance().addReport(challenge.report_list(0));
    }
    const auto& challenges = reply.report_list();
    g_scene->openDialog<PeakContestReportPanel>({.reportList = {challenges.begin(), challenges.end()}});
}

// Sends no notification. PeakContestPanel calculates the pause anew in everySecond and so shows
// the change with its next tick.
void PeakContestManager::onCleanCDReply(const msg::msgs13212& reply) {
    m_data->set_next_refresh_time(reply.next_challenge_time());
}

// The name is kept outside m_data, so onMyDataReply doesn't erase it when it replaces the whole
// message.
void PeakContestManager::onFirstGroupReply(const msg::msgs13213& reply) {
    m_firstGroup = reply.group_name();
    notifyObservers(&PeakContestObserver::updateFirstGroup);
}

void PeakContestManager::onRoleRewardReply(const msg::msgs13214& reply) {
    // Set at once and not only with the requested state, so that the observers called by
    // notifyRankReward no longer see this reward as unclaimed.
    m_data->set_is_get_role_reward(1);
    notifyRankReward();
    g_scene->showReward(rewardsOf(reply.reward_list()));
}

void PeakContestManager::onGroupRewardReply(const msg::msgs13215& reply) {
    m_data->set_is_get_group_reward(1);
    notifyRankReward();
    g_scene->showReward(rewardsOf(reply.reward_list()));
}

// Requests the player's state, because the reply doesn't contain the reward for his current rank.
void PeakContestManager::notifyRankReward() {
    reqMyPeakContest();
    notifyObservers(&PeakContestObserver::updateBoxData);
    notifyObservers(&PeakContestObserver::updateRewardEffect);
}

// Both records are replaced and not extended, so getTaskState sees exactly the boxes that the
// reply lists as taken. This has to happen before the observers ask for the state of the boxes.
void PeakContestManager::onFightRewardReply(const msg::msgs13217& reply) {
    *m_data->mutable_day_reward_record() = reply.day_reward_record();
    *m_data->mutable_week_reward_record() = reply.week_reward_record();
    notifyObservers(&PeakContestObserver::updateBoxRewardState);
    g_scene->showReward(rewardsOf(reply.reward_list()));
}
