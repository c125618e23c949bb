/*
 * Keeps the data of the river tower, sends its requests and turns the replies into state, dialogs
 * and notifications. Replies that change m_data do so before they notify the observers, so panels
 * can redraw from getTowerData(). A fight takes a longer way: its reply starts m_floorFight or
 * m_seatFight, whose callback later shows the result. The rewards of a floor come separately and
 * wait in m_rewards until showFloorResult() takes them. Fights in a room enter through
 * onFightResult() and end in the same method.
 */
#include "RiverTower/TowerManager.h"

#include <nlohmann/json.hpp>

#include "Net/Socket.h"
#include "Player/DayEvents.h"
#include "Player/InitData.h"
#include "Player/LevelReached.h"
#include "Player/PlayerFile.h"
#include "RiverTower/TowerResultPanels.h"
#include "Serialize.h"
#include "Util/FindIn.h"
#include "proto/Tower.pb.h"
#include "shared/heroes/HeroTables.h"
#include "shared/territory/TerrTables.h"

namespace {

constexpr PlayerFile kLineUps{"ToweManagerLevelHeroFileName"};  // the war tower stores its line-up in the same file
constexpr const char *kLineUp = "LevelHeroList", *kPage = "SingleDaily.TowerPanel";

// Returns the texts that describe the goal of a room.
WarfareGoal describe(int floor, int, int) {
    const auto row = TierRewardConfig::find(floor);
    // A floor without a row, or a row whose icon is no known hero, gives an empty foe instead of a
    // null access.
    const auto keeper = row ? HeroConfig::find(row->icon) : nullptr;
    return {.name = Serialize::text("Tower_title"),
            .hardDesc = Serialize::format("SingleDaily_TowerItem_2", floor),
            .foe = keeper ? keeper->name : ""};
}
// This object is built during static initialisation. The lambda puts off the call to
// TowerManager::instance() until the line-up is needed.
const TeamKind roomsKind(TeamType::kTowerTeam,
                         {describe, kPage, [] { return TowerManager::instance().getLevelHeroList(); }, "shore"});

}  // namespace

TowerManager::TowerManager()
    : m_floorFight([this](const StageFight::Result& fight) { showFloorResult(fight.isWin, true); }),
      m_seatFight([this](const StageFight::Result& fight) {
          showTowerResult({.isWin = fight.isWin,
                           .tower = kPage,
                           .arg = {{"towerChllengeCallBack", true}},
                           .note = Serialize::format("Tower_seatWon", m_contested)});
      }) {
    listenReply(&TowerManager::onGetTowerInfoReply);
    listenReply(&TowerManager::onGetLevelChallengeReply);
    listenReply(&TowerManager::onGetDayRewardReply);
    listen(&TowerManager::onGetPassLevelRewardReply);
    listenReply(&TowerManager::onGetLevelRewardReply);
    listen(&TowerManager::onGetMasterInfoReply);
    listenReply(&TowerManager::onChallengeHeroReply);
    listenReply(&TowerManager::onProtectHeroListReply);
    listenReply<msg::msgs13803>([this](const auto& reply) {
        m_data.setCoolingTime(reply.cd_time());
        notifyObservers(&TowerObserver::onGetRefreshCoolingTime);
    });
    listen(init_data_finish, [this] { askForToday(); });
    listen(day_passed, [this] { askForToday(); });
    // Below the opening level askForToday() sends nothing, so the level-up that reaches it has to
    // request the data.
    listen(player_attr_changed, [this](const PlayerAttrChange& change) {
        if (hasReached(change, getOpenLevel())) onGetTowerInfoRequest();
    });
    WarfareManager::instance().addObserver(*this);
}

int TowerManager::getOpenLevel() {
    const auto building = findIn(TerrBuildTypeConfig::rows(), "ZhenHeTa", &TerrBuildTypeConfig::type_name);
    // Without the building's row the level is 0, and askForToday() then sends its request at any
    // player level.
    return building ? building->open_level : 0;
}

void TowerManager::askForToday() {
    if (GamePlayer::instance().getLevel() >= getOpenLevel()) onGetTowerInfoRequest();
}

// Replaces the floor and resets the fields of the daily reward, without notifying the observers.
// The next onGetTowerInfoReply() overwrites all three with the server's values.
void TowerManager::showLevel(int floor) {
    m_data.setLevelNum(floor);
    m_data.setYesterdayLevel(0);
    m_data.setIsReceiver(SingleTowerDayRewardState::kNone);
}

// Unavailable heroes are filtered out on reading, not on saving, so the stored line-up still
// contains them if they become available again.
LineUp TowerManager::getLevelHeroList() const { return withoutUnavailable(kLineUps.get(kLineUp, LineUp())); }
void TowerManager::setLevelHeroList(const LineUp& lineUp) { kLineUps.set(kLineUp, lineUp); }

// ---------------------------------------------------------------- floors

void TowerManager::onGetTowerInfoRequest() { Socket::instance().send(msg::msgc13900()); }
void TowerManager::onGetTowerInfoReply(const msg::msgs13900& reply) {
    m_data.setLevelNum(reply.stage_id());
    m_data.setIsHaveBoxReward(reply.is_box());
    m_data.setYesterdayLevel(reply.prev_stage_id());
    m_data.setIsReceiver(static_cast<SingleTowerDayRewardState>(reply.reward_idx()));
    m_data.setLeftTeamCount(reply.add_team_count());
    notifyObservers(&TowerObserver::onGetTowerInfo);
    EventDispatcher::instance().dispatcher(river_tower_changed);
}

// The server sends the rewards in a separate push, which can arrive before or after the reply.
void TowerManager::onGetLevelChallengeRequest(const LineUp& lineUp) {
    // Drops what an earlier fight may have left. This must happen before sending: clearing in the
    // reply would lose rewards whose push came first.
    m_rewards.clear();
    Socket::instance().sendAndLock<msg::msgc13901>(
        [&](auto& request) { *request.mutable_card_list() = cardsOf(lineUp); });
}
void TowerManager::onGetLevelChallengeReply(const msg::msgs13901& reply) {
    m_floorFight.in(TeamKind::getLand(TeamType::kTowerTeam))
        .start(reply, {.isWin = reply.is_win()}, PlayMode::kStage, 2);
}

void TowerManager::onGetPassLevelRewardReply(const msg::msgs13903& push) {
    // Kept for showFloorResult(), which runs when the fight's result is shown.
    m_rewards = rewardsOf(push.reward_list());
    // In another lord's room, the push contains that lord's floor.
    if (!GameTowerData::myNotTeamLeader()) m_data.setLevelNum(push.new_stage_id());
    notifyObservers(&TowerObserver::onGetTowerInfo);
}

// Shows the result of a fight in a room. Only the owner of the room returns to the tower dialog afterwards.
void TowerManager::onFightResult(const WarfareResult& result) {
    if (result.team.type != TeamType::kTowerTeam) return;
    showFloorResult(result.isWin, result.team.ownerId == GamePlayer::instance().getPlayerID());
}

void TowerManager::showFloorResult(bool isWin, bool isOwner) {
    // The exchange empties m_rewards, so a later result can't show the same rewards again. A guest
    // gets an empty `tower`, the owner gets the page to return to.
    TowerFight fight{.isWin = isWin, .rewards = std::exchange(m_rewards, {}), .tower = isOwner ? kPage : ""};
    // The button for changing the line-up is offered only to the owner, and only if the saved
    // line-up leaves better heroes on the bench.
    if (isOwner && hasBetterOnBench(getLevelHeroList()))
        fight.embattle = [] { g_scene->openDialog(kPage, {{"embattle", true}}); };
    showTowerResult(std::move(fight));
}

void TowerManager::onGetLevelRewardRequest() { Socket::instance().sendAndLock(msg::msgc13904()); }
void TowerManager::onGetLevelRewardReply(const msg::msgs13904& reply) {
    // The box belongs to stage_id(), not to the floor that follows. With stage_id 12 and
    // new_stage_id 13, the player sees the reward of floor 12 and then stands at 13.
    if (const auto floor = TierRewardConfig::find(reply.stage_id())) g_scene->showReward(rewardsOf(floor->passreward));
    m_data.setLevelNum(reply.new_stage_id());
    notifyObservers(&TowerObserver::onGetTowerInfo);
}

void TowerManager::onGetDayRewardRequest(SingleTowerDayRewardState kind) {
    Socket::instance().sendAndLock<msg::msgc13902>(
        [=](auto& request) { request.set_reward_idx(static_cast<int>(kind)); });
}
void TowerManager::onGetDayRewardReply(const msg::msgs13902& reply) {
    const auto kind = static_cast<SingleTowerDayRewardState>(reply.reward_idx());
    m_data.setIsReceiver(kind);
    // Only the kind is taken from the reply; the items come from the local reward row. If there is
    // no row, no reward is shown, but the panels are still told that it was taken.
    if (const auto* day = m_data.getDayReward())
        g_scene->showReward(
            rewardsOf(kind == SingleTowerDayRewardState::kMoneyReward ? day->moneyreward : day->reward));
    notifyObservers(&TowerObserver::onGetDayReward);
    EventDispatcher::instance().dispatcher(river_tower_changed);
}

// ---------------------------------------------------------------- seats

void TowerManager::onGetMasterInfoRequest() { Socket::instance().send(msg::msgc13800()); }
void TowerManager::onGetMasterInfoReply(const msg::msgs13800& reply) {
    m_data.updateMasterList(reply.tower_master_list());
    // Both logs are replaced as a whole here, while onChallengeHeroReply() adds a single entry to
    // masterLog.
    m_data.masterLog = {reply.master_log_list().begin(), reply.master_log_list().end()};
    m_data.roleLog = {reply.role_log_list().begin(), reply.role_log_list().end()};
    m_data.setCoolingTime(reply.cd_time());
    notifyObservers(&TowerObserver::onGetMasterInfo);
}

void TowerManager::onChallengeHeroRequest(int seat, const LineUp& lineUp) {
    Socket::instance().sendAndLock<msg::msgc13801>([&](auto& request) {
        request.set_level(seat);
        *request.mutable_card_list() = cardsOf(lineUp);
    });
}
void TowerManager::onChallengeHeroReply(const msg::msgs13801& reply) {
    if (reply.new_master_log().level() == reply.level()) {  // the seat has a new holder
        m_data.updateMasterList(reply.tower_master_list());
        // Inserted at the front, ahead of the older entries.
        m_data.masterLog.insert(m_data.masterLog.begin(), reply.new_master_log());
    }
    // The player's own log and the waiting time are updated whether or not the seat changed hands,
    // which is why the observers are notified in either case.
    m_data.roleLog = {reply.new_role_log_list().begin(), reply.new_role_log_list().end()};
    m_data.setCoolingTime(reply.cd_time());
    const auto result = static_cast<BattleResult>(reply.report().state());
    if (result != BattleResult::kNone) {  // the seat wasn't free, so there was a fight
        // Must be set before the fight starts, because the callback made in the constructor reads
        // it for the text about the seat that was won.
        m_contested = reply.level();
        m_seatFight.in(TeamKind::getLand(TeamType::kTowerTeam))
            .start(reply, {.isWin = result == BattleResult::kAttackerVictory}, PlayMode::kStage, 2);
    }
    notifyObservers(&TowerObserver::onGetMasterInfo);
}

void TowerManager::onProtectHeroListRequest(int seat, const LineUp& lineUp) {
    Socket::instance().sendAndLock<msg::msgc13802>([&](auto& request) {
        request.set_level(seat);
        *request.mutable_card_list() = cardsOf(lineUp);
    });
}
void TowerManager::onProtectHeroListReply(const msg::msgs13802& reply) {
    // A seat that isn't in the local list gives null and is skipped.
    if (GameTowerMaster* master = m_data.getMaster(reply.level())) {
        // The reply brings only the line-up and its power. Changing a copy of the holder keeps the
        // other fields, such as name and icon, when updateInfor() receives the whole record.
        msg::msgtowermaster holder = master->getHolder();
        *holder.mutable_card_list() = reply.card_list();
        holder.set_power(reply.power());
        master->updateInfor(holder);
    }
    notifyObservers(&TowerObserver::onGetMasterInfo);
}

void TowerManager::onGetRefreshCoolingTimeRequest() { Socket::instance().sendAndLock(msg::msgc13803()); }
