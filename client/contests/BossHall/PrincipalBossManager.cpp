/*
 * Keeps the client's copy of the boss hall and exchanges messages about it with the server.
 * Replies overwrite parts of this copy and then notify the observers, while the getters derive
 * states, refusals and times from it, the config tables and the server clock. A fight spans
 * several steps: the request remembers the boss, the reply starts the replay, and showResult()
 * opens the result dialog afterwards. Because times run out without a message from the server,
 * askForWhatHasEnded() has to be called regularly to fetch fresh data.
 */
#include "BossHall/PrincipalBossManager.h"

#include <algorithm>

#include "Bag/DepotManager.h"
#include "BossHall/PrincipalBossPanel.h"
#include "Buildings/TerrBuildManager.h"
#include "Campaign/GameStage.h"
#include "Fight/StageFailedPanel.h"
#include "Fight/StageVictoryPanel.h"
#include "Item/ItemUtil.h"
#include "Net/Socket.h"
#include "Player/GamePlayer.h"
#include "Serialize.h"
#include "Util/FindIn.h"
#include "Util/TimeText.h"

namespace {

template <class List>
auto byBoss(const List& list) {
    // The decay turns the reference that list[0] yields into the plain message type, so the map
    // owns copies that outlive the reply. If an id occurs twice, the later entry wins.
    std::map<int, std::decay_t<decltype(list[0])>> bosses;
    for (const auto& boss : list) bosses[boss.boss_id()] = boss;
    return bosses;
}
}  // namespace

PrincipalBossManager::PrincipalBossManager()
    : m_fight([this](const StageFight::Result& result) { showResult(result); }) {
    listenReply(&PrincipalBossManager::onGetSelfBossInfoReply);
    listenReply(&PrincipalBossManager::onGetBossListReply);
    listenReply(&PrincipalBossManager::onBuyFightTimeReply);
    listenReply(&PrincipalBossManager::onFightBossReply);
    listenReply(&PrincipalBossManager::onGetBossRankReply);
    listenReply(&PrincipalBossManager::onFightExclusiveBossReply);
    listenReply(&PrincipalBossManager::onBuyChallegeOrderReply);
    listenReply(&PrincipalBossManager::onReceiveBoxReply);
}

// ---------------------------------------------------------------- bosses

std::vector<const BossRow*> PrincipalBossManager::getBosses(BossKind kind) {
    // The pointers refer to the rows of the config tables. Both tables have rows that can be used
    // as BossRow, so callers can treat the two kinds alike.
    std::vector<const BossRow*> bosses;
    if (kind == BossKind::kAllBoss)
        for (const auto& row : WholeNationBossConfig::rows()) bosses.push_back(&row);
    else
        for (const auto& row : ExclusiveBossConfig::rows()) bosses.push_back(&row);
    return bosses;
}

Found<BossRow> PrincipalBossManager::getBoss(const BossKey& boss) {
    if (boss.kind == BossKind::kAllBoss) return WholeNationBossConfig::find(boss.id);
    return ExclusiveBossConfig::find(boss.id);
}

// For a national boss, a fixed challenge_reward comes first, then challenge_drop if it is above 0,
// and only then the drop_id that both kinds have. An exclusive boss always uses drop_id, and an
// unknown boss gives an empty list.
RewardList PrincipalBossManager::getReward(const BossKey& boss) {
    const auto row = getBoss(boss);
    const auto whole = boss.kind == BossKind::kAllBoss ? WholeNationBossConfig::find(boss.id) : nullptr;
    if (whole && !whole->challenge_reward.empty()) return rewardsOf(whole->challenge_reward);
    return row ? dropsOf(whole && whole->challenge_drop > 0 ? whole->challenge_drop : row->drop_id) : RewardList();
}

// National bosses depend on the player's level, exclusive ones on the level from TerrBuildManager.
// The result is the required level itself and not the difference: level 28 with 30 required gives
// 30. A boss without a table row gives 0, as if the level were reached.
int PrincipalBossManager::getMissingLevel(const BossKey& boss) {
    const auto row = getBoss(boss);
    const int level = boss.kind == BossKind::kAllBoss ? GamePlayer::instance().getLevel()
                                                      : TerrBuildManager::instance().getBuildLevel();
    return row && level < row->level ? row->level : 0;
}

const msg::msgwnbossinfo* PrincipalBossManager::getWholeBoss(int id) const { return findIn(m_wholeBosses, id); }
const msg::msgexbossinfo* PrincipalBossManager::getExclusiveBoss(int id) const { return findIn(m_exclusiveBosses, id); }

// Counts the challenges of all lords: with a challenge_time of 50 and 47 challenges made, 3 are
// left. The result is also 0 if the boss is unknown or hasn't been sent, so a caller who takes 0
// for "dead" must check getWholeBoss() first.
int PrincipalBossManager::getLeftChallenges(int id) const {
    const auto row = WholeNationBossConfig::find(id);
    const auto* boss = getWholeBoss(id);
    return row && boss ? std::max(0, row->challenge_time - boss->challenge_times()) : 0;
}

// A return time that has been reached counts as 0, so the boss is alive again for the client even
// before the new list arrives. With a deadtime of 1000 and a resurrection_time of 600, the result
// is 1600 until the clock reaches 1600.
int64_t PrincipalBossManager::getReturnTime(int id) const {
    const auto row = WholeNationBossConfig::find(id);
    const auto* boss = getWholeBoss(id);
    const int64_t time = row && boss && boss->deadtime() > 0 ? boss->deadtime() + row->resurrection_time : 0;
    return time > serverTime() ? time : 0;
}

// While the boss is there, lift_time() is the start of his stay. Once he is dead or has escaped,
// the same field holds the time of his return, hence the check of dead(). Unlike getReturnTime(),
// this can return a time in the past.
int64_t PrincipalBossManager::getEscapeTime(int id) const {
    const auto row = ExclusiveBossConfig::find(id);
    const auto* boss = getExclusiveBoss(id);
    return row && boss && !boss->dead() ? boss->lift_time() + row->continued_time : 0;
}

// For the owner of a boss, value() holds the time at which he took the boss: 1000 with an
// occupy_time of 300 gives 1300. The result isn't compared with the clock, so until new data
// arrives it may lie in the past.
int64_t PrincipalBossManager::getOwnedUntil(int id) const {
    const auto row = ExclusiveBossConfig::find(id);
    const auto* boss = getExclusiveBoss(id);
    return row && boss && !boss->dead() && boss->roleinfo().role_id() > 0 ? boss->roleinfo().value() + row->occupy_time
                                                                          : 0;
}

// The first reason that applies wins, beginning with the level. A boss whose state hasn't arrived
// yet isn't refused because of that state, so the text may change from "" to a reason after the
// first reply.
std::string PrincipalBossManager::getRefusal(const BossKey& boss) const {
    if (const int level = getMissingLevel(boss))
        return Serialize::format(boss.kind == BossKind::kAllBoss ? "Boss_lordLevel" : "Boss_hallLevel", level);
    if (boss.kind == BossKind::kAllBoss) {
        const auto* state = getWholeBoss(boss.id);
        if (getReturnTime(boss.id) > 0) return Serialize::text("12401");
        if (getChallengeTime() <= 0) return Serialize::text("Boss_noTries");
        // Apart from his attempts in total, the player has a limit for each boss, which
        // role_challenge_times() counts against.
        return state && state->role_challenge_times() >= BossHall::kTriesPerLife ? Serialize::text("12402") : "";
    }
    const auto* state = getExclusiveBoss(boss.id);
    if (state && state->dead()) return Serialize::format("Boss_comes", formatDate("H:M:S", state->lift_time()));
    // A lord who occupies any exclusive boss can't challenge one, not even his own. The comparison
    // with the clock matters because getOwnedUntil() may still return an end that has passed.
    const bool ownsOne = std::ranges::any_of(m_exclusiveBosses, [this](const auto& other) {
        return getOwnedUntil(other.first) > serverTime() &&
               other.second.roleinfo().role_id() == GamePlayer::instance().getPlayerID();
    });
    if (ownsOne) return Serialize::text("12404");
    const auto& [order, count] = ExclusiveBossConfig::find(boss.id)->item_num;
    return DepotManager::instance().getItemCount(order) < count
               ? Serialize::format("depot_itemLack", ItemUtil::getName(order))
               : "";
}

const PrincipalBossManager::RankList* PrincipalBossManager::getRankList(int bossId) const {
    return findIn(m_ranks, bossId);
}

// Depends on the order that onGetBossRankReply() gives the list. The result is 0 both for a player
// who isn't in the ranking and for a ranking that hasn't arrived.
int PrincipalBossManager::getSelfRank(int bossId) const {
    const RankList* ranks = getRankList(bossId);
    if (!ranks) return 0;
    const auto own =
        std::ranges::find(*ranks, GamePlayer::instance().getPlayerID(), &msg::msgroledamagerankinfo::role_id);
    return own == ranks->end() ? 0 : static_cast<int>(own - ranks->begin()) + 1;
}

int64_t PrincipalBossManager::getSelfDamage(int bossId) const {
    const int rank = getSelfRank(bossId);
    return rank > 0 ? getRankList(bossId)->at(static_cast<size_t>(rank - 1)).value() : 0;
}

// ---------------------------------------------------------------- boxes

std::vector<RewardBox> PrincipalBossManager::getBoxList() const {
    std::vector<RewardBox> boxes;
    for (const auto& row : WholeNationBossBoxConfig::rows())
        boxes.push_back({.id = row.id, .reward = rewardsOf(row.reward), .times = row.times});
    // The rows of the table only know the required attempts. This call brings in the player's
    // attempts and the server's reward list, from which the boxes get their states.
    refreshRewardList(boxes, m_self.all_times(), {m_self.reward_list().begin(), m_self.reward_list().end()});
    return boxes;
}

int PrincipalBossManager::getLestReceiveTimes() const {
    const std::vector<RewardBox> boxes = getBoxList();
    if (boxes.empty()) return 0;
    // kClose marks a box that the player has taken, not one that he can't open yet. With boxes at
    // 5, 10 and 20 attempts and the first one taken, the result is 10, whether or not he has
    // reached it.
    const auto next =
        std::ranges::find_if(boxes, [](const RewardBox& box) { return box.state != RewardBox::State::kClose; });
    return next == boxes.end() ? boxes.back().times : next->times;
}

// ---------------------------------------------------------------- requests

void PrincipalBossManager::onGetSelfBossInfoRequest() { Socket::instance().send(msg::msgc12407()); }
void PrincipalBossManager::onGetBossListRequest() { Socket::instance().send(msg::msgc12408()); }
void PrincipalBossManager::onGetBossRankRequest(int bossId) {
    Socket::instance().send<msg::msgc12411>([&](auto& request) { request.set_id(bossId); });
}

// The requests that the player makes go through sendAndLock(). Those that the client sends by
// itself, partly on a timer, use plain send().
void PrincipalBossManager::onBuyFightTimeRequest() { Socket::instance().sendAndLock(msg::msgc12409()); }

void PrincipalBossManager::onFightBossRequest(const BossKey& boss, const LineUp& lineUp) {
    // The replies don't say which kind of boss was fought, so showResult() relies on this value.
    // The panel also uses it to open at the same boss again.
    m_lastBoss = boss;
    // Generic because the messages for both kinds have the same fields but different types.
    const auto fill = [&](auto& request) {
        request.set_id(boss.id);
        *request.mutable_card_list() = cardsOf(lineUp);
    };
    if (boss.kind == BossKind::kAllBoss)
        Socket::instance().sendAndLock<msg::msgc12410>(fill);
    else
        Socket::instance().sendAndLock<msg::msgc12412>(fill);
}

void PrincipalBossManager::onBuyChallegeOrderRequest(int itemId, int itemNum) {
    Socket::instance().sendAndLock<msg::msgc12413>([&](auto& request) {
        request.set_id(itemId);
        request.set_num(itemNum);
    });
}

void PrincipalBossManager::onReceiveBoxRequest(int id) {
    Socket::instance().sendAndLock<msg::msgc12414>([&](auto& request) { request.set_id(id); });
}

void PrincipalBossManager::askForWhatHasEnded() {
    const int64_t tryTime = getNextTryTime();
    // A refresh_time() of 0 means that no state has arrived, and a full stock of attempts doesn't
    // grow. The exchange comes last, so it records the due time only when a request really
    // follows. For an attempt due at 1000, the request goes out at 1001; at 1002 the recorded time
    // is equal and nothing is sent, even if the reply is still on its way.
    if (m_self.refresh_time() > 0 && getChallengeTime() < BossHall::kMaxTries && tryTime < serverTime() &&
        std::exchange(m_askedTry, tryTime) != tryTime)
        onGetSelfBossInfoRequest();
    if (m_nextChange == 0 || m_nextChange >= serverTime()) return;
    // Moves on to the next change before the reply arrives, or the request would be repeated every
    // second. If changes are due at 1000 and 1060, the client asks at 1001 and then waits for
    // 1060, unless the reply brings other times.
    m_nextChange = getNextChange();
    onGetBossListRequest();
}

int64_t PrincipalBossManager::getNextChange() const {
    int64_t next = 0;
    // Keeps the earliest time that isn't over yet. This also drops the 0 with which the getters
    // say that nothing is due.
    const auto consider = [&next, now = serverTime()](int64_t time) {
        if (time >= now && (next == 0 || time < next)) next = time;
    };
    for (const auto& [id, boss] : m_wholeBosses) consider(getReturnTime(id));
    for (const auto& [id, boss] : m_exclusiveBosses) {
        // A dead boss changes when he returns. For him the two calls below add nothing, since both
        // getters return 0.
        if (boss.dead()) consider(boss.lift_time());
        consider(getEscapeTime(id));
        consider(getOwnedUntil(id));
    }
    return next;
}

// ---------------------------------------------------------------- replies

void PrincipalBossManager::onGetSelfBossInfoReply(const msg::msgs12407& reply) {
    m_self = reply;
    notifyObservers(&PrincipalBossObserver::onGetSelfWholeBossInfo);
}

void PrincipalBossManager::onGetBossListReply(const msg::msgs12408& reply) {
    // Both maps are replaced as a whole, so a boss missing from the reply is gone afterwards.
    m_wholeBosses = byBoss(reply.wn_boss_list());
    m_exclusiveBosses = byBoss(reply.ex_boss_list());
    // Must follow the two assignments, because it reads the new maps.
    m_nextChange = getNextChange();
    // The list doesn't contain the rankings. They arrive later, each with its own notification.
    for (const auto& boss : reply.wn_boss_list()) onGetBossRankRequest(boss.boss_id());
    notifyObservers(&PrincipalBossObserver::onGetWholeBossListInfo);
}

void PrincipalBossManager::onBuyFightTimeReply(const msg::msgs12409& reply) {
    m_self.set_challenge_times(reply.challenge_times());
    notifyObservers(&PrincipalBossObserver::onBuyWholeBossInfo);
}

// The reply doesn't contain the remaining attempts and the boxes. The client gets them when the boss hall opens again
// after the fight.
void PrincipalBossManager::onFightBossReply(const msg::msgs12410& reply) {
    m_self.set_refresh_time(reply.refresh_time());
    // Counts the challenge here, since getRefusal() needs the new number before the next list of
    // bosses brings it.
    if (const auto boss = m_wholeBosses.find(reply.id()); boss != m_wholeBosses.end())
        boss->second.set_role_challenge_times(boss->second.role_challenge_times() + 1);
    // Must be read before the new ranking replaces the old one. With 12000 here and 15500 after
    // the fight, showResult() shows 3500.
    m_damageBefore = getSelfDamage(reply.id());
    onGetBossRankRequest(reply.id());
    // The player gets the reward even if he loses the fight.
    m_fight.in("night").start(reply, {.isWin = true, .items = rewardsOf(reply.raward_list())}, PlayMode::kReport, 2);
}

void PrincipalBossManager::onGetBossRankReply(const msg::msgs12411& reply) {
    RankList ranks(reply.rankinfo().begin(), reply.rankinfo().end());
    // Highest damage first, since the position in this list serves as the rank. Being stable, the
    // sort keeps the server's order for equal damage.
    std::ranges::stable_sort(ranks, std::greater(), &msg::msgroledamagerankinfo::value);
    m_ranks[reply.id()] = std::move(ranks);
    notifyObservers(&PrincipalBossObserver::onGetBossRankInfo);
}

// The fight counts as lost only if another lord occupies the boss afterwards.
void PrincipalBossManager::onFightExclusiveBossReply(const msg::msgs12412& reply) {
    m_exclusiveBosses[reply.boss_info().boss_id()] = reply.boss_info();
    // The fight may have changed the owner or killed the boss, and with that the time of the next
    // change.
    m_nextChange = getNextChange();
    const int64_t owner = reply.boss_info().roleinfo().role_id();
    m_fight.in("night").start(reply, {.isWin = owner == 0 || owner == GamePlayer::instance().getPlayerID()},
                              PlayMode::kReport, 2);
}

void PrincipalBossManager::showResult(const StageFight::Result& result) const {
    // For national bosses, the dialog shows how much the player's damage in the ranking has grown. This also counts
    // soldiers whom the boss has regained by healing. If the ranking hasn't arrived yet or doesn't contain the player,
    // the dialog shows how many soldiers the boss has lost.
    const int64_t counted = m_lastBoss.kind == BossKind::kAllBoss ? getSelfDamage(m_lastBoss.id) - m_damageBefore : 0;
    const int64_t damage = counted > 0 ? counted : damageDealt();
    // Opening the panel again also requests the player's state and the list of bosses, which
    // brings the data that the fight's reply left out.
    const auto goBack = [] { Scene::addDelayDialog<PrincipalBossPanel>(); };
    // onFightBossReply() always sets isWin, so only a fight against an exclusive boss can open the
    // failure dialog.
    if (result.isWin)
        g_scene->openDialog<StageVictoryPanel>({.dropInfo = result.items,
                                                .callback = goBack,
                                                .note = result.items.empty() ? Serialize::text("Boss_rewardLater") : "",
                                                .damage = damage});
    else
        g_scene->openDialog<StageFailedPanel>({.callback = goBack, .damage = damage});
}

void PrincipalBossManager::onBuyChallegeOrderReply(const msg::msgs12413& reply) {
    // The prices in ItemBuyPanel follow from this number, so the next order is priced by the new
    // count.
    m_self.set_ex_boss_buy_times(reply.ex_boss_buy_times());
    notifyObservers(&PrincipalBossObserver::onBuyExBossFight);
}

void PrincipalBossManager::onReceiveBoxReply(const msg::msgs12414& reply) {
    *m_self.mutable_reward_list() = reply.reward_list();
    notifyObservers(&PrincipalBossObserver::onReceiveWholeBossBox);
    // The items shown come from the table of boxes, looked up by the id in the reply.
    if (const auto box = WholeNationBossBoxConfig::find(reply.id())) g_scene->showReward(rewardsOf(box->reward));
}
