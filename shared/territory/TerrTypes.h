#pragma once

#include <cstdint>
#include <string>
#include <utility>

// Types and constants of the territory. Messages and tables contain values of TerrObjectState, TerrBuildType and
// TerrConditionType as numbers.

enum class TerrObjectState {
    kNormal = 0,
    kUpdating = 1,
    kLocked = 2,         // only the last condition isn't met; for a queue: the player can't use it
    kCompleteLocked = 3  // an earlier condition isn't met
};

// Real buildings have types from 1. Those that only open a feature have types from 1000.
enum class TerrBuildType {
    kNone = 0,
    kGuanfu = 1,    // main hall; its building id is also 1
    kBingYing = 2,  // barracks; one building for each troop type
    kMinJu = 3,
    kNongTian = 4,
    kJiTan = 5,       // altar
    kJiangJunFu = 6,  // general's mansion
    kJiaoChang = 7,   // drill ground
    kTaiXueYuan = 8,  // academy
    kTieJiangPu = 9,  // smithy
    kFirstEntry = 1000,
    kJingJi = 1003,  // the arena
    kWuDaoShangDian = 1005,
    kYiJi = 1007  // the relics
};

enum class TerrConditionType {
    kNone = 0,
    kPlayerLev = 1,
    kTerrMainBuildLev = 2,
    kTerrSelfBuildLev = 3,
    kRankLev = 4,
    kArenaRank = 5,
    kVipLevel = 6,
    kFamilyLevel = 7,
    kFamilySelfBuildLev = 8,
    kFamilyTitle = 9,
    kComplex = 10
};

// The reason why an upgrade or a speed-up can't begin.
enum class TerrResponse {
    kOK,
    kFailByMaxLevel,
    kFailByLocked,
    kFailByCost,
    kFailByLockedAndCost,
    kFailByStateErr,
    kFailByTimeEnd
};
struct TerrAnswer {
    TerrResponse response = TerrResponse::kOK;
    std::string key;  // what is missing, for example "goldLack"
    explicit operator bool() const { return response == TerrResponse::kOK; }
};

// The question that TerrBuildConfirmPanel asks.
enum class TerrAccelerateMode {
    kNormal = 0,
    kImmFinish = 1,  // finish the upgrade immediately
    kAddQueue = 2,   // all queues are busy, but the player could open another one
    kQueueFull = 3
};

// How the player has confirmed that an upgrade is to be finished immediately.
enum class TerrAccelerateSkipMode {
    kNone,
    kNoTips,      // he has accepted a price
    kInFreeTime,  // without a question, because the rest of the upgrade is free
    kPreView      // not confirmed: only checks whether an upgrade could be finished immediately if it began now
};

enum class TerrUpType {
    kNormal,
    kNow  // immediately and without a queue; usually costs diamonds
};

enum class TerrBuildRequestMode {
    kUpgrade,
    kOther  // open the building's own feature
};

inline constexpr int kTerrVipBuildQueueId = 3;  // row of TerrBuildQueueConfig that belongs to a membership
inline constexpr int kProductFactor = 60;       // converts the production in the table to the production per hour
// Seconds between two updates of the amount that can be collected.
inline constexpr int kTerrBuildProductIntervalInView = 60;
// Number of these updates per hour.
inline constexpr int kProductRefreshTimeFactor = 3600 / kTerrBuildProductIntervalInView;
inline constexpr const char* kTerrBuildProductIntervalDesc = "Territory_perHour";  // key of the text "/小时"
// The time limit of the offline income can be extended this many times, each time by this many seconds. The client
// doesn't offer this yet.
inline constexpr int kTerrOfflineTimeLimitBuyTimesLimit = 8, kTerrOfflineTimeBuyOnce = 3600;

// Patrols: the duration and the type that are selected at first.
inline constexpr int kTerrDefaultPatrolTimeType = 1, kTerrDefaultPatrolType = 1;

// Help for the smithy: requests per day, received helps per day, and the seconds between two requests.
inline constexpr int TerrPolyMaxBegTime = 5, TerrPolyMaxHelpTime = 10, TerrSendHelpCDTime = 600;

namespace TerrFormula {
// Returns the price in diamonds for skipping this many seconds: one diamond per started minute.
constexpr int64_t kBuildAccSkipCost(int64_t seconds) { return seconds <= 0 ? 0 : (seconds + 59) / 60; }
constexpr int64_t kTechnAccSkipCost(int64_t seconds) { return kBuildAccSkipCost(seconds); }
}  // namespace TerrFormula
