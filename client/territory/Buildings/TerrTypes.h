#pragma once

#include <cstdint>
#include <string>
#include <utility>

// The territory's fixed numbers; the server's records and the tables hold them too.

enum class TerrObjectState {
    kNormal = 0,
    kUpdating = 1,
    kLocked = 2,
    kCompleteLocked = 3  // of several conditions one before the last is not met
};

// Real buildings count from 1, those that only open a feature from 1000.
enum class TerrBuildType {
    kNone = 0,
    kGuanfu = 1,    // main hall; the building with the id 1 too
    kBingYing = 2,  // barracks, one for each kind of troops
    kMinJu = 3,
    kNongTian = 4,
    kJiTan = 5,       // altar
    kJiangJunFu = 6,  // general's mansion
    kJiaoChang = 7,   // drill ground
    kTaiXueYuan = 8,  // academy
    kTieJiangPu = 9,  // blacksmith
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

// Why an upgrade or a speed-up can't begin.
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
    std::string key;  // the text of a missing cost
    explicit operator bool() const { return response == TerrResponse::kOK; }
};

// What a question about build queues is about.
enum class TerrAccelerateMode {
    kNormal = 0,
    kImmFinish = 1,  // finish at once
    kAddQueue = 2,   // another queue could be opened
    kQueueFull = 3
};

// How a speed-up was confirmed.
enum class TerrAccelerateSkipMode {
    kNone,
    kNoTips,      // with a price
    kInFreeTime,  // not at all, the rest costs nothing
    kPreView      // it wasn't: only asks whether an upgrade that may begin could be sped up
};

enum class TerrUpType {
    kNormal,
    kNow  // for diamonds, without a queue
};

enum class TerrBuildRequestMode {
    kUpgrade,
    kOther  // the building's own feature
};

inline constexpr int kTerrVipBuildQueueId = 3;              // opened by a membership, never rented
inline constexpr int kProductFactor = 60;                   // from a row's production to that of an hour
inline constexpr int kTerrBuildProductIntervalInView = 60;  // seconds between two counts of what waits
inline constexpr int kProductRefreshTimeFactor = 3600 / kTerrBuildProductIntervalInView;  // how many fill an hour
inline constexpr const char* kTerrBuildProductIntervalDesc = "Territory_perHour";         // the text after a yield
// Hours that the player can add to the absence that counts, and the seconds of one.
inline constexpr int kTerrOfflineTimeLimitBuyTimesLimit = 8, kTerrOfflineTimeBuyOnce = 3600;

// Patrols: the duration and the kind when the player has chosen none.
inline constexpr int kTerrDefaultPatrolTimeType = 1, kTerrDefaultPatrolType = 1;

// Help for the forge: requests and helps received that count in a day, and the seconds between two requests.
inline constexpr int TerrPolyMaxBegTime = 5, TerrPolyMaxHelpTime = 10, TerrSendHelpCDTime = 600;

namespace TerrFormula {
// Diamonds for the seconds that are skipped: one a minute.
constexpr int64_t kBuildAccSkipCost(int64_t seconds) { return seconds <= 0 ? 0 : (seconds + 59) / 60; }
constexpr int64_t kTechnAccSkipCost(int64_t seconds) { return kBuildAccSkipCost(seconds); }
}  // namespace TerrFormula
