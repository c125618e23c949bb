/*
 * Keeps the daily quests and crusades as the server reports them and sends the player's requests.
 * Replies replace or patch a list, sort it and then notify the observers, who read it through the
 * getters. Finishing and claiming use the same messages for quests and crusades: kCrusadeType
 * tells them apart, and m_askedCrusade remembers which crusade the reply concerns. everySecond()
 * requests the lists again when something has run out.
 */
#include "Quests/DailyAchieveManager.h"

#include <algorithm>
#include <tuple>

#include "Metadatas/ArgConfig.h"
#include "Net/Socket.h"
#include "Player/DayEvents.h"
#include "Player/GamePlayer.h"
#include "Player/InitData.h"
#include "Player/SecondsUntil.h"
#include "Scene.h"
#include "Util/FindIn.h"
#include "proto/Quest.pb.h"

namespace {

// Negated numbers sort in descending order: quality 3 comes before quality 2 because -3 is less
// than -2. Then follows the higher state number, and the lower id breaks ties, which keeps the
// order definite although this sort isn't stable.
void sortByRank(DailyAchieveManager::Achieves& achieves) {
    std::ranges::sort(achieves, {}, [](const DailyAchieve& achieve) {
        return std::tuple(-achieve.config->quality, -static_cast<int>(achieve.state), achieve.id);
    });
}

bool isAnyRunning(const DailyAchieveManager::Achieves& achieves) {
    return std::ranges::any_of(achieves, &DailyAchieve::isRunning);
}
// Counts the finished entries whose reward is still to be taken; a claimed crusade is erased from
// its list.
bool areAllDone(const DailyAchieveManager::Achieves& achieves) {
    return std::ranges::count(achieves, DailyAchieveState::kFinish, &DailyAchieve::state) >= kQuestsAtOnce;
}
bool isOverdue(const DailyAchieveManager::Achieves& achieves) {
    return std::ranges::any_of(achieves, [](const auto& one) { return one.isRunning() && one.getLeftTime() == 0; });
}

// The result keeps a pointer to `row`, so pass a row of the table and not a temporary copy. The
// end comes from the server's times, but the duration from the table.
DailyAchieve crusadeOf(const msg::msgcrusade& record, const CrusadeConfig& row) {
    return {.id = record.id(),
            .state = static_cast<DailyAchieveState>(record.state()),
            .endTime = record.start_time() + record.need_time(),
            .duration = static_cast<double>(row.second),
            .heroes = {record.heroid_list().begin(), record.heroid_list().end()},
            .config = &row};
}

}  // namespace

int64_t DailyAchieve::getLeftTime() const { return secondsUntil(endTime); }

float DailyAchieve::getProgress() const {
    if (state == DailyAchieveState::kFinish) return 1;
    // A duration of 0 would otherwise be a divisor below.
    if (!isRunning() || duration <= 0) return 0;
    // With 150 of 600 seconds left the progress is 0.75. If the server's end is further away than
    // the table's duration, the value would be negative and is raised to 0.
    return static_cast<float>(std::max(0.0, 1 - static_cast<double>(getLeftTime()) / duration));
}

DailyAchieveManager::DailyAchieveManager() {
    listen(&DailyAchieveManager::onGetDailyAchieveReply);
    listenReply(&DailyAchieveManager::onFinishAchieveFastlyReply);
    // Shows only the items. The quests themselves change when onGetDailyAchieveReply() receives a
    // list.
    listenReply<msg::msgs10503>([](const auto& reply) { g_scene->showReward(rewardsOf(reply.item())); });
    listenReply(&DailyAchieveManager::onGetDailyAchieveRewardReply);
    listen(&DailyAchieveManager::onGetCrusadeInfoReply);
    listenReply(&DailyAchieveManager::onGetCrusadeTaskReply);
    listenReply(&DailyAchieveManager::onGetCrusadeRefreshReply);
    listenReply(&DailyAchieveManager::onGetCrusadeSSvipReply);
    const auto ask = [this] {
        onGetDailyAchieveRequest();
        onGetCrusadeInfoRequest();
    };
    // Both lists are needed at login and again when a new day begins.
    listen(init_data_finish, ask);
    listen(day_passed, ask);
}

// The server sends nothing when a quest or crusade ends or when a card is restored. So the client requests the lists
// then, and again every 5 seconds until the reply arrives.
void DailyAchieveManager::everySecond() {
    constexpr int kPatience = 5, kLongAgo = 60;
    // If the time of the next card is long ago, no card is being restored.
    const int64_t sinceCard = serverTime() - m_nextCard;
    const bool isQuestOver = isOverdue(m_quests);
    // With the next card due at 1000, the server times 1000 to 1059 count as due. From 1060 on the
    // time is taken as no longer relevant, which also covers a time of 0.
    const bool isCrusadeOver = isOverdue(m_crusades) || (sinceCard >= 0 && sinceCard < kLongAgo);
    // The counter restarts at 0, and 0 % 5 is 0, so a new case is requested in the first second
    // and then after 5, 10 and so on.
    if (!isQuestOver && !isCrusadeOver) {
        m_overdue = 0;
    } else if (m_overdue++ % kPatience == 0) {
        if (isQuestOver) onGetDailyAchieveRequest();
        if (isCrusadeOver) onGetCrusadeInfoRequest();
    }
    // Sent on every call, even if nothing is due, because the views move their countdowns with it.
    notifyObservers(&DailyAchieveObserver::onAchieveUpdate);
}

// Observers are called directly, and listeners elsewhere get the event. Call this after sorting,
// since both may read the list at once.
void DailyAchieveManager::notifyQuests() {
    notifyObservers(&DailyAchieveObserver::onDailyAchieveRefresh);
    EventDispatcher::instance().dispatcher(daily_achieve_refresh);
}
void DailyAchieveManager::notifyCrusades() {
    notifyObservers(&DailyAchieveObserver::onGetCrusadeInfo);
    EventDispatcher::instance().dispatcher(crusade_info_refresh);
}

// ---------------------------------------------------------------- quests

int64_t DailyAchieveManager::getLeftRefreshTime() const { return secondsUntil(m_freeRefresh); }
bool DailyAchieveManager::isCanStartAchieve() const { return !isAnyRunning(m_quests); }
bool DailyAchieveManager::areQuestsDone() const { return areAllDone(m_quests); }

void DailyAchieveManager::onGetDailyAchieveRequest() { Socket::instance().send(msg::msgc10500()); }
void DailyAchieveManager::onStartDailyAchieveRequest(int id) {
    Socket::instance().sendAndLock<msg::msgc10501>([id](auto& request) { request.set_id(id); });
}
void DailyAchieveManager::onFinishAchieveFastlyRequest(int id) {
    Socket::instance().sendAndLock<msg::msgc10502>([id](auto& request) { request.set_id(id); });
}
void DailyAchieveManager::onRefreshDailyAchieveRequest() { Socket::instance().sendAndLock(msg::msgc10503()); }
void DailyAchieveManager::onGetDailyAchieveRewardRequest(int id) {
    Socket::instance().sendAndLock<msg::msgc10504>([id](auto& request) { request.set_id(id); });
}

void DailyAchieveManager::onGetDailyAchieveReply(const msg::msgs10500& reply) {
    m_maxADay = reply.totalachievecount();
    m_finished = reply.achievecount();
    // The reply gives a span, which is turned into a point in time: 300 seconds at server time
    // 10000 become 10300. The crusade replies carry points in time and are stored unchanged.
    m_freeRefresh = serverTime() + reply.refreshsecondinterval();
    m_quests.clear();
    for (const msg::msgdailyquest& record : reply.dailyquests()) {
        const auto row = MissionConfig::find(record.id());
        // Quests without a row are left out, so `config` is never null; sortByRank() relies on
        // that.
        if (!row) continue;
        // The start is widened to 64 bits before the addition, so that the sum can't overflow a
        // smaller type. The table counts in minutes, so 30 becomes a duration of 1800 seconds.
        m_quests.push_back({.id = record.id(),
                            .state = static_cast<DailyAchieveState>(record.state()),
                            .endTime = int64_t{record.starttime()} + record.totalsecond(),
                            .duration = row->minute * 60,
                            .heroes = {},
                            .config = row});
    }
    sortByRank(m_quests);
    notifyQuests();
}

void DailyAchieveManager::onFinishAchieveFastlyReply(const msg::msgs10502& reply) {
    // Quests need nothing here, as their state is taken from the next quest list.
    if (reply.type() != kCrusadeType) return;
    for (DailyAchieve& crusade : m_crusades) {
        // Marks the crusade locally, so the view can offer the reward without requesting the list
        // again.
        if (crusade.id == m_askedCrusade) crusade.state = DailyAchieveState::kFinish;
    }
    sortByRank(m_crusades);
    notifyCrusades();
}

void DailyAchieveManager::onGetDailyAchieveRewardReply(const msg::msgs10504& reply) {
    g_scene->showReward(rewardsOf(reply.item()));
    if (reply.type() != kCrusadeType) return;
    // Also frees its heroes, because getBusyHeroes() collects them from the crusades in this list.
    std::erase_if(m_crusades, [this](const DailyAchieve& crusade) { return crusade.id == m_askedCrusade; });
    if (m_crusades.empty()) onGetCrusadeInfoRequest();  // the server makes a new offer for free
    notifyCrusades();
}

// ---------------------------------------------------------------- crusades

const DailyAchieve* DailyAchieveManager::getCrusade(int id) const { return findIn(m_crusades, id, &DailyAchieve::id); }
int64_t DailyAchieveManager::getNextCardTime() const { return secondsUntil(m_nextCard); }
int64_t DailyAchieveManager::getCrusadeRefreshTime() const { return secondsUntil(m_freeCrusades); }
bool DailyAchieveManager::isCanRefreshCrusades() const { return !isAnyRunning(m_crusades); }
bool DailyAchieveManager::areCrusadesDone() const { return areAllDone(m_crusades); }
bool DailyAchieveManager::achieveHasReward() const {
    return std::ranges::count(m_crusades, DailyAchieveState::kFinish, &DailyAchieve::state) > 0;
}
std::set<int> DailyAchieveManager::getBusyHeroes() const {
    std::set<int> busy;
    // Includes finished crusades, whose heroes stay bound until the reward is taken.
    for (const DailyAchieve& crusade : m_crusades) busy.insert(crusade.heroes.begin(), crusade.heroes.end());
    return busy;
}

void DailyAchieveManager::onGetCrusadeInfoRequest() {
    if (GamePlayer::instance().getLevel() >= ArgConfig::getNumber("open_level"))
        Socket::instance().send(msg::msgc10505());
}
void DailyAchieveManager::onGetCrusadeTaskRequest(int id, const std::vector<int>& heroes) {
    // Captures `heroes` by reference, so the callback has to run before this call returns.
    Socket::instance().sendAndLock<msg::msgc10506>([&](auto& request) {
        request.set_id(id);
        request.mutable_heroid_list()->Assign(heroes.begin(), heroes.end());
    });
}
void DailyAchieveManager::onFinishCrusadeRequest(int id) {
    // Finishing and claiming share this one field, so a second request before the reply would make
    // the handler change the wrong crusade.
    m_askedCrusade = id;
    Socket::instance().sendAndLock<msg::msgc10502>([id](auto& request) {
        request.set_id(id);
        request.set_type(kCrusadeType);
    });
}
void DailyAchieveManager::onGetCrusadeRewardRequest(int id) {
    m_askedCrusade = id;
    Socket::instance().sendAndLock<msg::msgc10504>([id](auto& request) {
        request.set_id(id);
        request.set_type(kCrusadeType);
    });
}
void DailyAchieveManager::onGetCrusadeRefreshRequest() { Socket::instance().sendAndLock(msg::msgc10507()); }
void DailyAchieveManager::onGetCrusadeSSvipRequest() { Socket::instance().sendAndLock(msg::msgc10508()); }

template <class List>
void DailyAchieveManager::setCrusades(const List& records) {
    m_crusades.clear();
    for (const msg::msgcrusade& record : records) {
        // Drops crusades without a row, so that `config` is never null and always points to a
        // CrusadeConfig.
        if (const auto row = CrusadeConfig::find(record.id())) m_crusades.push_back(crusadeOf(record, *row));
    }
    sortByRank(m_crusades);
}

void DailyAchieveManager::onGetCrusadeInfoReply(const msg::msgs10505& reply) {
    setCrusades(reply.crusade_list());
    m_cards = reply.crusade_card_num();
    m_freeCrusades = reply.reflesh_time();
    m_nextCard = reply.resume_time();
    notifyCrusades();
}
void DailyAchieveManager::onGetCrusadeTaskReply(const msg::msgs10506& reply) {
    for (DailyAchieve& crusade : m_crusades) {
        if (crusade.id != reply.crusade_info().id()) continue;
        // Reuses the row that the entry already has. The new value is complete before it replaces
        // the old one, so reading `config` from the same entry works. If the id is no longer in
        // the list, only the cards and their timer change.
        crusade = crusadeOf(reply.crusade_info(), static_cast<const CrusadeConfig&>(*crusade.config));
    }
    sortByRank(m_crusades);
    m_cards = reply.crusade_card_num();
    m_nextCard = reply.resume_time();
    notifyCrusades();
}
void DailyAchieveManager::onGetCrusadeRefreshReply(const msg::msgs10507& reply) {
    g_scene->showReward(rewardsOf(reply.item()));
    // Replaces the whole offer, but leaves the cards and their timer as they are.
    setCrusades(reply.crusade_list());
    m_freeCrusades = reply.reflesh_time();
    notifyCrusades();
}
void DailyAchieveManager::onGetCrusadeSSvipReply(const msg::msgs10508& reply) {
    g_scene->showReward(rewardsOf(reply.item()));
    // Set at once, so that whyNoCrusade() refuses further crusades even before the requested list
    // arrives.
    m_cards = 0;
    notifyCrusades();
    onGetCrusadeInfoRequest();  // the reply contains the time of the next card
}
