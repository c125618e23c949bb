#pragma once

#include <cstdint>
#include <functional>
#include <map>
#include <optional>
#include <string>
#include <vector>

#include "Base/BaseModel.h"
#include "Base/SecondTick.h"
#include "Base/Singleton.h"
#include "GameChannel.h"
#include "platform/Application.h"
#include "proto/Match.names.h"
#include "proto/Player.names.h"
#include "shared/heroes/AttributeMap.h"

enum class PlayerAttr;
enum class PlayerEffectType;
using GamePlayerChanelId = ChannelMainId;

struct PlayerAttrChange {
    PlayerAttr attrId;
    int64_t old, value;
};
// Sent when msgs10201 has changed a value of the lord, and when his fame level has risen. Changes by the client don't
// send this event.
inline constexpr Event<PlayerAttrChange> player_attr_changed{"player_attr_changed"};
inline constexpr Event<> day_passed_withoutnet{"day_passed_withoutnet"};
inline constexpr Event<> merge_server{"merge_server"};
inline constexpr Event<> menu_scene_enter{"menu_scene_enter"};
inline constexpr Event<> world_map_end{"world_map_end"};

struct PlayerObserver {
    virtual void onPlayerAttrChanged(PlayerAttr /*attrId*/, int64_t /*old*/, int64_t /*value*/) {}
    virtual void onPlayerLevelChanged(int /*level*/) {}
    virtual void onGetSeasonInfo(const msg::msgseasoninfo&) {}
    virtual void onCodeSubmit() {}
    virtual void onGetMingWangUp() {}
    virtual void onGetVipReward(int /*giftId*/) {}
    virtual void onDayPassed() {}
    virtual void onMergeServer() {}
    virtual void onCheckSkinLeftTime() {}
    virtual void onModifyGamePlayerSkin(PlayerEffectType, int /*id*/) {}
    virtual void onRefreshGamePlayerEffect() {}

protected:
    ~PlayerObserver() = default;
};

// The parameters of costDiamond(), costGold() and checkGold().
struct CostInfo {
    int64_t cost = 0;
    std::function<void()> okHandler;
    std::string title, desc, note;
    std::function<bool()> check;  // called when the player confirms; false if there is nothing left to pay for
    int itemId = 0;
    bool nocheck = false;    // checkGold(): don't compare with the balance, but always act as if gold were missing
    bool nowarming = false;  // checkGold(): open the exchange for gold without asking the player
};

// The values of the player's lord, such as level and currencies. Also the server time, the questions before payments,
// and the looks that the lord has collected.
class GamePlayer : public BaseModel<PlayerObserver>, public Singleton<GamePlayer>, public Updatable {
public:
    static constexpr int kMaxLevel = 100;
    static constexpr int kMaxPower = 120;  // shown behind the stamina, for example 80/120; the lord can have more
    static constexpr int kOpenGoldChangeLevel = 15;  // lord level that opens the exchange of diamonds for gold

    GamePlayer();
    ~GamePlayer() override;

    bool isInit() const { return m_isInit; }            // true after the server has sent the lord's values
    bool isEnterGame() const { return m_isEnterGame; }  // true after the loading screen of the login
    void onGameDataLoadFinishNotify();                  // called by the scene that loads the initial data

    // --- values
    // Returns the default if the value is missing or 0.
    int64_t getPlayerAttrWithType(PlayerAttr attrId, int64_t defaultValue = 0) const;
    // Changes the value only in the client. Notifies the observers, but doesn't send player_attr_changed.
    void mofifyPlayerAttr(PlayerAttr attrId, int64_t value);

    int64_t getPlayerID() const;
    void setPlayerID(int64_t id);
    const std::string& getRoleName() const { return m_name; }
    void setRoleName(const std::string& name);
    const std::string& getAccount() const { return m_account; }
    void setAccount(std::string account) { m_account = std::move(account); }
    const std::string& getUserCode() const { return m_userCode; }
    int getIcon() const;
    void setIcon(int icon);
    int getLevel() const;
    void setLevel(int level);
    int64_t getExp() const;
    void setExp(int64_t exp);
    int64_t getReserveExp() const;
    void setReserveExp(int64_t exp);
    int64_t getPower() const;
    void setPower(int64_t power);
    int64_t getSilver() const;
    void setSilver(int64_t silver);
    int64_t getGold() const;
    void setGold(int64_t gold);
    int64_t getDiamond() const;
    void setDiamond(int64_t diamond);
    int64_t getZhangong() const;
    int64_t getSoul() const;
    int64_t getJingjibi() const;
    int64_t getContributionbi() const;
    int64_t getPeakContestbi() const;
    int64_t getSkillReel() const;
    int64_t getJunGong() const;
    int64_t getAnimalSoul() const;
    int64_t getStone() const;
    int64_t getRefinedScore() const;
    int64_t getMonumentCoin() const;
    int getTitle() const;
    void setTitle(int title);
    int getEffect() const;
    void setEffect(int effect);
    int64_t getMingWangValue() const;
    int getMingWangLv() const;
    int getSpeed() const { return getLevel() * 2; }

    // These setters don't notify the observers.
    int getPowBuyTime() const;
    void setPowBuyTime(int times);
    int64_t getRoleCreateTime() const;
    void setRoleCreateTime(int64_t time);
    int getWorldChatNum() const;
    void setWorldChatNum(int count);

    // Ids of the features whose opening reward has been taken. FunctionNoticeManager adds to the list.
    std::vector<int>& getSystemOpenReward() { return m_systemOpenReward; }
    const std::vector<int>& getVipRewardState() const { return m_vipRewards; }

    // --- the map that the lord is on
    int64_t getMapId() const;
    int getMapType() const;
    int64_t getLegionMapId() const;
    bool isInWorld() const { return getMapId() > 0; }
    bool isInMatchMap() const;
    bool isInKingMap() const { return isInWorld() && !isInMatchMap(); }
    bool isInLegionMap() const { return getLegionMapId() > 0; }

    // --- requests
    void onGetPlayerInfoRequest();
    void onGetSeasonInfoRequest();
    void onModifyPlayerNameRequest(const std::string& name);
    void onSubmitCodeRequest(const std::string& code);
    void onGetMingWangUpRequest();
    void onGetVipRewardRequest(int id);
    void onGameTimeSynRequest();
    void onGetOwnedRoleWidgetsRequest();
    void onRefreshGamePlayerEffectRequest(PlayerEffectType type, int id);
    void onModifyPlayerIconRequest(int id);
    void onModifyPlayerTitleRequest(int id);
    void onModifyPlayerEffectRequest(int id);

    // --- server time, for countdowns and dates
    int64_t getServerTime() const { return getMilliServerTime() / 1000; }
    int64_t getMilliServerTime() const;
    void update(float) override;
    void setOpenServerTime(int64_t time);
    int64_t getOpenServerTime() const { return m_openServerTime; }
    std::optional<int64_t> getMergeServTime() const { return m_mergeServerTime; }
    bool isMergeServerStart() const { return getServerTime() >= m_mergeServerTime.value_or(0); }
    // Returns the number of the current day, counted from the day of `time` as day 1. Server days begin at midnight in
    // UTC+8.
    int getTimeDay(std::optional<int64_t> time) const;
    int getOpenServerDays() const { return getTimeDay(m_openServerTime); }
    int getRoleCreateDays() const { return getTimeDay(getRoleCreateTime()); }
    int getServMergeDays() const { return getTimeDay(m_mergeServerTime); }

    // --- costs
    bool isEnoughDiamond(int64_t count) const { return getDiamond() >= count; }
    bool isEnoughGold(int64_t count) const { return getGold() >= count; }
    // Return true if the player has enough. Otherwise, and always with `nocheck`, they return false and show the player
    // where to get more.
    bool checkDiamond(int64_t cost, bool nocheck = false);
    bool checkGold(const CostInfo& info);
    // Ask the player for confirmation, then check the balance, and call okHandler if he has enough.
    void costDiamond(CostInfo info);
    void costGold(CostInfo info);
    // Returns true if the feature is still locked at the lord's level. `showTip` shows the player which level opens it.
    bool checkOpenlvLimit(int configId, bool showTip = false) const;

    // --- appearance
    static constexpr int64_t kPermanent = -1;
    using OwnedEffects = std::map<int, int64_t>;  // end times by id of the look; kPermanent if it doesn't end
    const OwnedEffects& getPlayerEffectListWithType(PlayerEffectType type) const;
    static PlayerAttr convertEffectTypeToPlayerAttrType(PlayerEffectType type);
    AttributeMap getPlayerSkinAttr() const;
    // Returns what all heroes get from the lord's fame level, the skins of his towns and marches, his deployed beasts
    // and his own equipment, without its inscriptions. Call updateMingWang() after a change, so that the heroes update
    // their values.
    AttributeMap getMingWangAttr() const;
    static void updateMingWang(bool isGain = true);  // `isGain` false: don't show the change of fight power

    // --- device and sales channel
    bool checkChanelId(GamePlayerChanelId id) const;
    // isIPhioneX() is true on iPhones with a notch and in debug mode, isPad() on iPads.
    bool isIPhioneX() const;
    bool isPad() const;

private:
    int64_t get(PlayerAttr attrId) const { return getPlayerAttrWithType(attrId); }
    int64_t store(PlayerAttr attrId, int64_t value);  // returns the old value
    void pushAttr(PlayerAttr attrId, int64_t value);
    void everySecond();
    int64_t currentServerDay() const;
    void addErrorFlows();
    void checkSkinLeftTime();

    void onGetPlayerInfoReply(const msg::msgs10200& reply);
    void onPlayerAttrNotify(const msg::msgs10201& push);
    void onGameTimeSynNotify(const msg::msgs10202& reply);
    void onMatchEndNotify(const msg::msgs11207& push);
    void onGetSeasonInfoReply(const msg::msgs10209& reply);
    void onModifyPlayerNameReply(const msg::msgs10210& reply);
    void onSubmitCodeReply(const msg::msgs10212& reply);
    void onGetOwnedRoleWidgetsReply(const msg::msgs10213& reply);
    void onRefreshGamePlayerEffectReply(const msg::msgs10214& reply);
    void onGetMingWangUpReply(const msg::msgs10215& reply);
    void onGetVipRewardReply(const msg::msgs10218& reply);

    std::map<PlayerAttr, int64_t> m_values;
    std::string m_name, m_userCode, m_account;
    std::vector<int> m_systemOpenReward, m_vipRewards;
    std::map<PlayerEffectType, OwnedEffects> m_effects;
    std::optional<int64_t> m_endedMap;  // map id of a ranked match whose result hasn't been shown yet
    bool m_isInit = false, m_isEnterGame = false;

    int64_t m_clockOffset = 0, m_deviceTime = 0;
    std::optional<SecondTick> m_tick;  // exists only after the login
    int m_secondsSinceSync = 0;
    int64_t m_serverDay = 0;
    int64_t m_openServerTime = 0;
    std::optional<int64_t> m_mergeServerTime;
    bool m_mergeAnnounced = false;
};

// The time on the server, in seconds.
inline int64_t serverTime() { return GamePlayer::instance().getServerTime(); }
