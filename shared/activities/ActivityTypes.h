#pragma once

// Types and constants for activities, their tables and their pages.

// The state of a row. Pages sort their rows by this value.
enum class ActObjectState {
    kNormal = 0,     // the conditions are met, but the reward isn't taken yet
    kLocked = 1,     // the conditions aren't met yet
    kCompleted = 2,  // already taken
    kInvalid = 3     // the task was given up
};

// The kind of a row: a reward that the player claims, an exchange of items for items, or the reward for places in a
// ranking.
enum class ActRowKind {
    kReward,
    kExchange,
    kRank
};

// Numbers of activity messages. Most of them request the state of an activity. The replies have the same numbers.
namespace ActType {
inline constexpr int kFirstPay = 12000, kTotalLogin = 12001, kGrowJijin = 12002, kTotalPay = 12003, kOnlineTime = 12005,
                     kUplevel = 12006, kGroupRecharge = 12007, kOpenTask = 12008, kInvestmentPlan = 12011,
                     kAddOffice = 12012, kTongQueTai = 12013, kLimitRecruit = 12015, kLimitRecharge = 12019,
                     kPrizeDraw = 12021, kImpactChampion = 12022, kMonthlyCard = 12023, kSpringBox = 12041,
                     kSpringWish = 12044, kSeceondWeek = 12048;
}

// The hall that shows an activity. A hall is a dialog with a tab for each activity.
enum class ActFreshMode {
    kNone = 0,
    kNormal = 1,  // opened by the button "活动" on the home screen
    kTimeLimit = 2,
    kCrossZoom = 3,
    kHappy = 4,
    kLeiChong = 5,
    kIdle = 11,  // no hall: the activity has its own button on the home screen
    kFestive = 12,
    kSeceondWeek = 13
};

// Bits for the events after which the stored state of an activity is outdated.
namespace ActDirtyReasonType {
inline constexpr int kNormal = 0, kAllWays = 1, kRecharge = 2, kTime = 4, kDay = 8, kLevel = 16, kRankLevel = 32,
                     kItemUpdate = 64, kCostDiamond = 128;  // kTime: the game was in the background
}

// Bits for the appearance of an activity's tab and page.
namespace ActResType {
inline constexpr int kTimeLimitPic = 2, kNotShowPay = 4, kNotShowDesc = 8, kNotShowPayDetail = 16, kNotShowTitle = 32;
}

// Ids of activities to which the code refers. The client finds the class of a queue activity by its sub_type or
// type_name.
namespace NewActivityType {
inline constexpr int kFirstPay = 1, kLimitRecharge = 20, kYuanxiaoDraw = 22, kSignInDaily = 29, kContinuePay = 31,
                     kEntireConsume = 36, kNormalDraw = 37, kLaborContinuePay = 38, kLuckyDraw = 43,
                     kLuckyRoulette = 46, kFabaoDraw = 52, kLimitedTimePreferential = 55, kSpendGold = 66,
                     kBestKing = 67, kBestKing3 = 69, kCumulative = 70, kDailyRecharge = 71, kCelebration = 72,
                     kPhoneCardAd = 80, kActiveTable = 101, kWestShop1 = 102, kWestShop2 = 103, kWestShop3 = 104,
                     kWuDaoShop1 = 105, kWuDaoShop4 = 108, kScoreShop = 109, kBingFaRoulette = 110, kLimitRecruit = 111,
                     kAnimalTable = 112, kRedHeroTable = 113, kDecreeTask = 114, kExpedition = 115,
                     kSeasonRecharge = 116, kHonorPay = 117;  // rows of ActivityTypeConfig
}

enum class NewActivityState {
    kNotOpen,  // closed, usually because the lord's level is too low
    kNotStart,
    kUpdating,  // running
    kEnded
};

// The item that pays in the score shop (积分商店).
inline constexpr int kScoreShopCostItemId = 348;  // row of ItemConfig

// The panel of the first wins (ActivityRookiePanel) doesn't pop up if the tutorial is running and hasn't passed step
// kActRookieOpenGuideId, and the lord's level is at most kActRookieOpenLevel.
inline constexpr int kActRookieOpenGuideId = 25, kActRookieOpenLevel = 13;
