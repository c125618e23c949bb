/*
 * Keeps the lord's values in step with the server, sends the player's requests and picks the first
 * scene after the login. msgs10200 replaces all values at once, msgs10201 changes single ones
 * through pushAttr(), and changes by the client go through mofifyPlayerAttr(); they all end in
 * store(). Until onGameDataLoadFinishNotify() sets m_isEnterGame, level rises aren't announced and
 * the result of an ended match waits in m_endedMap.
 */
#include "Player/GamePlayer.h"

#include "Hero/HeroManager.h"
#include "Home/LordRise.h"
#include "Item/Owned.h"
#include "Login/LoginManager.h"
#include "Match/MatchBattleEndPanel.h"
#include "Match/MatchManager.h"
#include "Metadatas/Table.h"
#include "Net/Socket.h"
#include "Recharge/SystemManager.h"
#include "RewardItem.h"
#include "Scene.h"
#include "Setting.h"
#include "Tools/GameMapUtil.h"
#include "UI/PopDialogManager.h"
#include "Util/Number.h"
#include "proto/Match.pb.h"
#include "proto/Player.pb.h"
#include "shared/lord/PlayerAttr.h"
#include "shared/lord/PlayerFields.h"
#include "shared/lord/PlayerTables.h"

REGISTER_TABLE(OpenLevelConfig);
REGISTER_TABLE(RolePrestigeConfig);

GamePlayer::GamePlayer() {
    // Code that asks for the level before the server has answered gets 1 instead of 0. The first
    // msgs10200 clears this entry.
    m_values[PlayerAttr::level] = 1;
    listen(&GamePlayer::onGetPlayerInfoReply);
    listen(&GamePlayer::onPlayerAttrNotify);
    listen(&GamePlayer::onGameTimeSynNotify);
    listen(&GamePlayer::onMatchEndNotify);
    listen(&GamePlayer::onGetSeasonInfoReply);
    listenReply(&GamePlayer::onModifyPlayerNameReply);
    listenReply(&GamePlayer::onSubmitCodeReply);
    listenReply(&GamePlayer::onGetOwnedRoleWidgetsReply);
    listenReply(&GamePlayer::onRefreshGamePlayerEffectReply);
    listenReply(&GamePlayer::onGetMingWangUpReply);
    listenReply(&GamePlayer::onGetVipRewardReply);
    addErrorFlows();
}

// The list must not keep a reference to a destroyed object. onGameDataLoadFinishNotify() adds it.
GamePlayer::~GamePlayer() { Application::instance().removeFromUpdateList(*this); }

// ---------------------------------------------------------------- values

int64_t GamePlayer::getPlayerAttrWithType(PlayerAttr attrId, int64_t defaultValue) const {
    // find() leaves the map unchanged, whereas operator[] would insert the key and can't be used
    // in a const method.
    const auto value = m_values.find(attrId);
    return value == m_values.end() || value->second == 0 ? defaultValue : value->second;
}

int64_t GamePlayer::store(PlayerAttr attrId, int64_t value) {
    using enum PlayerAttr;
    // Ids are stored exactly as they come, since an adjusted id would mean another player or map.
    const bool isId = attrId == id || attrId == map_id || attrId == group_war_map_id;
    const bool isCount = attrId == level || attrId == power_buy_times || attrId == mingwang_level;
    // A key that isn't there yet is created with 0, so the first call for it returns 0 as the old
    // value.
    return std::exchange(m_values[attrId], isId ? value : isCount ? Number::toCount(value) : Number::toAmount(value));
}

void GamePlayer::mofifyPlayerAttr(PlayerAttr attrId, int64_t value) {
    const int64_t old = store(attrId, value);
    // Reads the value back from the map, because store() may have adjusted the one passed in.
    notifyObservers(&PlayerObserver::onPlayerAttrChanged, attrId, old, m_values[attrId]);
    EventDispatcher::instance().dispatcher(owned_changed);
}

void GamePlayer::pushAttr(PlayerAttr attrId, int64_t value) {
    const int64_t old = store(attrId, value);
    // Compare and report what was really stored, not what the server sent.
    value = m_values[attrId];
    // A repeated push of the same value causes no events.
    if (old == value) return;
    // Only a rise is announced, and only in the running game.
    if (attrId == PlayerAttr::level && value > old && m_isEnterGame) LordRise::announce();
    notifyObservers(&PlayerObserver::onPlayerAttrChanged, attrId, old, value);
    EventDispatcher::instance().dispatcher(owned_changed);
    // Listeners need both values: a jump from level 14 to 16 passes 15, and hasReached() detects
    // that from old < 15 and value >= 15.
    EventDispatcher::instance().dispatcher(player_attr_changed, {attrId, old, value});
}

void GamePlayer::setRoleName(const std::string& name) {
    m_name = name;
    // A text doesn't fit into the numeric parameters, so both are 0 and observers have to call
    // getRoleName().
    notifyObservers(&PlayerObserver::onPlayerAttrChanged, PlayerAttr::name, int64_t{0}, int64_t{0});
}

void GamePlayer::setLevel(int level) {
    mofifyPlayerAttr(PlayerAttr::level, level);
    // pushAttr() doesn't call this, so a level pushed by the server reaches observers through
    // onPlayerAttrChanged() alone.
    notifyObservers(&PlayerObserver::onPlayerLevelChanged, level);
}

void GamePlayer::onGetPlayerInfoReply(const msg::msgs10200& info) {
    // Removes values of an earlier login that the new message may not overwrite. No observer is
    // notified about the refill.
    m_values.clear();
    for (const auto& [attrId, name] : playerFields()) store(attrId, MessageFields::getNumber(info, name));
    m_name = info.name();
    m_userCode = info.user_code();
    m_systemOpenReward = {info.system_open_reward().begin(), info.system_open_reward().end()};
    m_vipRewards = {info.bt_gift_list().begin(), info.bt_gift_list().end()};
    SystemManager::instance().setDiamondBuyInfo(info);
    // Set last, so that isInit() is true only once the values above are filled in.
    m_isInit = true;
}

void GamePlayer::onPlayerAttrNotify(const msg::msgs10201& push) {
    // Types and values are parallel lists; with 3 types and 2 values, the third type is ignored.
    for (int i = 0; i < std::min(push.type_size(), push.value_size()); ++i) {
        const auto attrId = static_cast<PlayerAttr>(push.type(i));
        // These values are texts and lists. msgs10201 can only contain numbers.
        using enum PlayerAttr;
        if (attrId == name || attrId == user_code || attrId == system_open_reward || attrId == bt_gift_list) continue;
        // Each value is reported before the next one is stored, so an observer may still read old
        // values of later entries.
        pushAttr(attrId, push.value(i));
    }
}

// ---------------------------------------------------------------- requests

void GamePlayer::onGetPlayerInfoRequest() { Socket::instance().send(msg::msgc10200()); }
void GamePlayer::onGetSeasonInfoRequest() { Socket::instance().send(msg::msgc10209()); }
void GamePlayer::onGetSeasonInfoReply(const msg::msgs10209& reply) {
    // The season info isn't kept here; an observer that needs it later must copy it.
    notifyObservers(&PlayerObserver::onGetSeasonInfo, reply.info());
}

void GamePlayer::onModifyPlayerNameRequest(const std::string& name) {
    Socket::instance().sendAndLock<msg::msgc10210>([&](auto& request) { request.set_name(name); });
}
void GamePlayer::onModifyPlayerNameReply(const msg::msgs10210& reply) {
    if (reply.name() != m_name) setRoleName(reply.name());
}

void GamePlayer::onSubmitCodeRequest(const std::string& code) {
    constexpr int kInvalidCode = 10012;
    // An empty code is answered locally with the error, without sending or locking anything.
    if (code.empty()) return g_scene->handleErrorCode(kInvalidCode);
    Socket::instance().sendAndLock<msg::msgc10212>([&](auto& request) { request.set_code(code); });
}
void GamePlayer::onSubmitCodeReply(const msg::msgs10212& reply) {
    RewardList rewards;
    for (int i = 0; i < std::min(reply.item_id_list_size(), reply.item_num_list_size()); ++i) {
        // Ids 5, 0, 7 with counts 2, 3, 0 give a single reward: 5 with count 2.
        if (reply.item_id_list(i) > 0 && reply.item_num_list(i) > 0)
            rewards.emplace_back(reply.item_id_list(i), reply.item_num_list(i));
    }
    g_scene->showReward(rewards);
    notifyObservers(&PlayerObserver::onCodeSubmit);
}

void GamePlayer::onGetMingWangUpRequest() { Socket::instance().sendAndLock(msg::msgc10215()); }
void GamePlayer::onGetMingWangUpReply(const msg::msgs10215& reply) {
    // The level must be stored before updateMingWang(), which makes the heroes update their values
    // from it.
    pushAttr(PlayerAttr::mingwang_level, reply.level());
    updateMingWang();
    notifyObservers(&PlayerObserver::onGetMingWangUp);
    EventDispatcher::instance().dispatcher(menu_scene_enter);
}

void GamePlayer::onGetVipRewardRequest(int id) {
    Socket::instance().sendAndLock<msg::msgc10218>([&](auto& request) { request.set_id(id); });
}
void GamePlayer::onGetVipRewardReply(const msg::msgs10218& reply) {
    constexpr size_t kMaxGifts = 2;
    // The list stops growing at two entries, but the observers are notified in any case.
    if (m_vipRewards.size() < kMaxGifts) m_vipRewards.push_back(reply.id());
    notifyObservers(&PlayerObserver::onPlayerAttrChanged, PlayerAttr::bt_gift_list, int64_t{0}, int64_t{0});
    notifyObservers(&PlayerObserver::onGetVipReward, reply.id());
}

// ---------------------------------------------------------------- entering the game

void GamePlayer::onMatchEndNotify(const msg::msgs11207& push) {
    const int64_t mapId = push.map_result().map_id();
    auto& reports = MatchManager::instance().getBattleReports();
    // A second record of the same match replaces the first one, but isn't shown again.
    if (!reports.contains(mapId)) m_endedMap = mapId;
    // Must come after the contains() check, because this line inserts the key. Whoever still holds
    // the previous record keeps it alive through its shared pointer.
    reports[mapId] = std::make_shared<const msg::msgmapresult>(push.map_result());
    // During the login, m_endedMap stays set and onGameDataLoadFinishNotify() shows the result.
    if (!m_isEnterGame) return;
    // Empty here means that this record is a repetition, so there is nothing to show and the
    // player just returns home.
    if (!m_endedMap) return switchScene("Home.MenuScene");
    // The dialog can open later than this call, so the lambda holds its own copy of the map id,
    // and the reset below doesn't affect it.
    PopDialogManager::instance().addPopDialog({
        .name = "Match.MatchBattleEndPanel",
        .func = [ended = *m_endedMap]() -> Dialog* {
            return &g_scene->openDialog<MatchBattleEndPanel>({.mapId = ended});
        },
        .level = DialogLevel::kTopLevel,
        .scenes = {"MenuScene", "WorldScene"},  // not during another fight
        .bCheck = true,
    });
    m_endedMap.reset();
    EventDispatcher::instance().dispatcher(world_map_end);
}

void GamePlayer::onGameDataLoadFinishNotify() {
    Application::instance().addToUpdateList(*this);
    m_tick.emplace([this] { everySecond(); });
    // From here on, onMatchEndNotify() queues its dialog itself.
    m_isEnterGame = true;
    m_serverDay = currentServerDay();
    // A match that is still running comes before the result of an ended one, and m_endedMap is
    // then left as it is. A lord on a king map isn't sent to WorldScene here.
    if (isInMatchMap()) {
        switchScene("World.WorldScene");
    } else if (const auto ended = std::exchange(m_endedMap, std::nullopt)) {
        // Taking the id with exchange() shows the result only once. The scene is requested before
        // the delayed dialog.
        switchScene("Home.MenuScene");
        Scene::addDelayDialog<MatchBattleEndPanel>({.mapId = *ended});
    } else if (g_setting.isDebug && g_setting.isWarTest) {
        // The setting is both switch and map type: 0 turns the test off, any other number is the
        // GameMapType to enter.
        GameMapUtil::getTestor(static_cast<GameMapType>(g_setting.isWarTest), true);
    } else if (g_setting.isDebug && g_setting.isWarWithNetTest) {
        GameMapUtil::enterMap(static_cast<GameMapType>(g_setting.isWarWithNetTest));
    } else {
        switchScene("Home.MenuScene");
    }
    EventDispatcher::instance().dispatcher(enter_game_server);
}
