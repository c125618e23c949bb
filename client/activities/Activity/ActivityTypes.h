#pragma once

// The words that activities, their tables and their pages share.

// Of a reward row. Pages list their rows in this order.
enum class ActObjectState {
    kNormal = 0,  // can be taken now
    kLocked = 1,
    kCompleted = 2,  // taken
    kInvalid = 3
};

// What a row is: a reward that is claimed, items for items, or what the places of a ranking get.
enum class ActRowKind {
    kReward,
    kExchange,
    kRank
};

// The commands that ask for an activity's state, and bring it.
namespace ActType {
inline constexpr int kFirstPay = 12000, kTotalLogin = 12001, kGrowJijin = 12002, kTotalPay = 12003, kOnlineTime = 12005,
                     kUplevel = 12006, kGroupRecharge = 12007, kOpenTask = 12008, kInvestmentPlan = 12011,
                     kAddOffice = 12012, kTongQueTai = 12013, kLimitRecruit = 12015, kLimitRecharge = 12019,
                     kPrizeDraw = 12021, kImpactChampion = 12022, kMonthlyCard = 12023, kSpringBox = 12041,
                     kSpringWish = 12044, kSeceondWeek = 12048;
}

// The hall in which an activity stands.
enum class ActFreshMode {
    kNone = 0,
    kNormal = 1,  // that of the home screen's button
    kTimeLimit = 2,
    kCrossZoom = 3,
    kHappy = 4,
    kLeiChong = 5,
    kIdle = 11,  // none: it has a button of its own
    kFestive = 12,
    kSeceondWeek = 13
};

// Bits: after what an activity's state is stale.
namespace ActDirtyReasonType {
inline constexpr int kNormal = 0, kAllWays = 1, kRecharge = 2, kTime = 4, kDay = 8, kLevel = 16, kRankLevel = 32,
                     kItemUpdate = 64, kCostDiamond = 128;  // kTime: the game was in the background
}

// Bits: how its tab and its page present an activity.
namespace ActResType {
inline constexpr int kTimeLimitPic = 2, kNotShowPay = 4, kNotShowDesc = 8, kNotShowPayDetail = 16, kNotShowTitle = 32;
}

// The activities that code names. What else the tables hold is found by its kind.
namespace NewActivityType {
inline constexpr int kFirstPay = 1, kLimitRecharge = 20, kYuanxiaoDraw = 22, kSignInDaily = 29, kContinuePay = 31,
                     kEntireConsume = 36, kNormalDraw = 37, kLaborContinuePay = 38, kLuckyDraw = 43,
                     kLuckyRoulette = 46, kFabaoDraw = 52, kLimitedTimePreferential = 55, kSpendGold = 66,
                     kBestKing = 67, kBestKing3 = 69, kCumulative = 70, kDailyRecharge = 71, kCelebration = 72,
                     kPhoneCardAd = 80, kActiveTable = 101, kWestShop1 = 102, kWestShop2 = 103, kWestShop3 = 104,
                     kWuDaoShop1 = 105, kWuDaoShop4 = 108, kScoreShop = 109, kBingFaRoulette = 110, kLimitRecruit = 111,
                     kAnimalTable = 112, kRedHeroTable = 113, kDecreeTask = 114, kExpedition = 115,
                     kSeasonRecharge = 116, kHonorPay = 117;
}

enum class NewActivityState {
    kNotOpen,  // not for this lord
    kNotStart,
    kUpdating,  // it runs
    kEnded
};

// The coin of the score shop, which lies in the bag.
inline constexpr int kScoreShopCostItemId = 348;

// The targets of a new server don't pop up over the tutorial: not up to this step and this level of the lord.
inline constexpr int kActRookieOpenGuideId = 25, kActRookieOpenLevel = 13;
