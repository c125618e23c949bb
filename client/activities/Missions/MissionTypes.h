#pragma once

// What the server knows of missions too.

// 4, 11, 14 and 17 are kept by the features that they belong to.
enum class AchieveType {
    kMainLine = 1,
    kMapMission = 2,
    kTianXiaDaShi = 3,  // world trend
    kOpenTask = 4,
    kWeekly = 5,  // vitality
    kChapter = 6,
    kGongXun = 7,         // merit
    kFamilyActive = 8,    // vitality of the legion
    kJunTuanDaShi = 9,    // a legion's war
    kWeiWang = 10,        // prestige in that war
    kTouMingZhuang = 11,  // pledges
    kZhengJi = 12,        // political record: pays in war boxes
    kLimitedTimePreferential = 13,
    kNobility = 14,
    kDayGift = 15,
    kWeekGift = 16,
    kDecree = 17,
    kGrowGift = 18
};

enum class AchieveState {
    kHaseFinish = 1,  // its reward waits
    kUpdating = 2,
    kHaseReward = 3,
    kGiveUp = 4
};

// What missions count, in the column progress_type of their tables.
enum class ProgressType {
    kLogin = 6,
    kBanditBeaten = 12,
    kYuanPaid = 28,        // count: the price
    kRecharged = 30,       // key: the product
    kChapterStep = 101,    // of the main line; key: its head
    kStageWon = 102,       // key: the stage; 1000 + an elite one
    kStarBox = 103,        // of a chapter
    kChallengeWon = 104,   // a challenge stage
    kHeroTrained = 201,    // count: levels
    kHeroStar = 202,       // a star more
    kHeroRecruited = 203,  // count: draws
    kItemUsed = 211,
    kEquipRaised = 212,  // strengthened or of a higher level
    kEquipWashed = 213,
    kRecycled = 214,  // taken apart or reborn
    kRuneWorn = 215,
    kBuildingRaised = 301,  // key: the building; count: its new level
    kBuildingWork = 302,    // any upgrade
    kStudied = 303,         // begun at the academy
    kPatrolSent = 304,
    kAltarTrade = 305,
    kMatchWon = 401,     // a ranked match
    kMatchFought = 402,  // key: 1 in a team with comrades of the legion
    kPlayerBeaten = 403,
    kCityTaken = 404,
    kPlanUsed = 405,            // key: the stratagem
    kCapitalTaken = 408,        // in a match; key: the capital
    kCityOfLevel = 409,         // an own city rises; key: to which level
    kCityBuildingRaised = 410,  // in a match
    kCityBuilding = 411,        // a building in a match, new or raised; key: its kind
    kCityAttacked = 417,        // key: the city
    kCityHeld = 419,            // taken in a match
    kQuestDone = 501,           // a daily quest
    kCrusadeDone = 502,
    kBoxOpened = 503,  // a war box
    kFriendAsked = 601,
    kLineSaid = 602,  // in the chat
    kMailTaken = 603,
    kShopping = 604,  // in any shop
    kDonated = 701,   // to the legion
    kLegionJoined = 702,
    kLegionWarTroops = 801,  // count: the enemy's losses in attacks
    // For the legion, in its war.
    kCitiesHeld = 901,     // count: how many now
    kBuildingsHeld = 902,  // key: the building; count: as above
    kOreBrought = 903,     // count: the ore
    kTroopsBeaten = 905,   // count: the enemy's losses
    kCapitalSeized = 906,  // key: the city
    kWarCityHelped = 907,  // with the work on a building
    kDeputyNamed = 1201,
    kOfficePaid = 1501,
    kNoticeClaimed = 1601,  // a feature's first reward; key: its row in FunctionNoticeConfig
    kHomagePaid = 2301,     // in the palace
    kArenaFought = 2401,
    kPeakArenaFought = 2411,
    kBossFought = 2601,     // of any kind
    kRiverFloorWon = 2701,  // a new floor of the tower
    kWarFloorWon = 2711,
    kDailyCopyFought = 2721,
    kWardenBeaten = 2801,  // of the expedition
    kTroopsTrained = 2901,
    kSkillLearned = 2902,
    kFateLit = 3001,
    kCountryArrayLit = 3002,
    kRefinementWorn = 3003,
    kTacticsWorn = 3004,
    kAwakeningStarLit = 3005,
    kForgeStarted = 3101,
    kTitleClaimed = 3201,  // its reward
    kFameRaised = 3202,
    kVirtueRaised = 3203,  // lit or raised
    kLordEquipWorn = 3204,
    kDrumFed = 3205,  // spirit put into it
    kArmyArrayFilled = 3206,
    kLordEquipRaised = 3207,
    kTreasureWorn = 3301,
    kBeastPlaced = 3302,  // in the line
    kBeastRaised = 3303,  // count: levels
    kGoldExchanged = 3501,
    kDiamondsSpent = 3502  // count: the diamonds
};
