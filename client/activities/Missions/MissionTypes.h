#pragma once

// Types that the development server also uses.

// The types of missions. Types 4, 11, 14 and 17 belong to other features. AchieveManager and VitalityManager store the
// others except kTianXiaDaShi, if the client has registered a table for them.
enum class AchieveType {
    kMainLine = 1,
    kMapMission = 2,
    kTianXiaDaShi = 3,  // world trend (天下大势)
    kOpenTask = 4,
    kWeekly = 5,  // vitality (活跃)
    kChapter = 6,
    kGongXun = 7,         // merit (功勋)
    kFamilyActive = 8,    // vitality of the legion
    kJunTuanDaShi = 9,    // missions of a legion in a war (军团大势)
    kWeiWang = 10,        // prestige in a legion war (威望)
    kTouMingZhuang = 11,  // pledges (投名状)
    kZhengJi = 12,        // political record (政绩); the rewards are war boxes
    kLimitedTimePreferential = 13,
    kNobility = 14,
    kDayGift = 15,
    kWeekGift = 16,
    kDecree = 17,
    kGrowGift = 18
};

enum class AchieveState {
    kHaseFinish = 1,  // the reward can be taken
    kUpdating = 2,    // not finished yet
    kHaseReward = 3,  // the reward has been taken
    kGiveUp = 4
};

// The events that missions count (column progress_type). "key" is the column key1: if it isn't 0, only events with this
// key count. "count" is how much is added to the progress. Without a note, this is the number of events.
enum class ProgressType {
    kLogin = 6,
    kBanditBeaten = 12,
    kYuanPaid = 28,        // count: the price
    kRecharged = 30,       // key: the product
    kChapterStep = 101,    // a step of the main missions; key: id of the chapter's main mission
    kStageWon = 102,       // key: the stage; for elite stages 1000 + the stage
    kStarBox = 103,        // star box of a chapter
    kChallengeWon = 104,   // a challenge stage
    kHeroTrained = 201,    // count: levels
    kHeroStar = 202,       // a hero gained a star
    kHeroRecruited = 203,  // count: draws
    kItemUsed = 211,
    kEquipRaised = 212,  // equipment strengthened or raised in level
    kEquipWashed = 213,
    kRecycled = 214,  // taken apart or reborn
    kRuneWorn = 215,
    kBuildingRaised = 301,  // key: the building; count: its new level
    kBuildingWork = 302,    // any upgrade of a building
    kStudied = 303,         // a study at the academy was started
    kPatrolSent = 304,
    kAltarTrade = 305,
    kMatchWon = 401,     // a ranked match
    kMatchFought = 402,  // key: 1 for a match in a team with members of the own legion
    kPlayerBeaten = 403,
    kCityTaken = 404,
    kPlanUsed = 405,            // key: the stratagem
    kCapitalTaken = 408,        // capital conquered in a match, or taken over from a defeated lord; key: the city
    kCityOfLevel = 409,         // a city of the lord reached a level; key: the level
    kCityBuildingRaised = 410,  // building upgraded in a match
    kCityBuilding = 411,        // building built or upgraded in a match; key: its kind
    kCityAttacked = 417,        // key: the city
    kCityHeld = 419,            // city conquered in a match, or taken over from a defeated lord; key: the city
    kQuestDone = 501,           // a daily quest
    kCrusadeDone = 502,
    kBoxOpened = 503,  // opened a war box
    kFriendAsked = 601,
    kLineSaid = 602,  // sent a chat message
    kMailTaken = 603,
    kShopping = 604,  // bought something in any shop
    kDonated = 701,   // to the legion
    kLegionJoined = 702,
    kLegionWarTroops = 801,  // count: the enemy's losses in attacks
    // These events are counted for the whole legion during a legion war.
    kCitiesHeld = 901,     // count: number of cities that it holds now
    kBuildingsHeld = 902,  // key: the building; count: number of these buildings that it holds now
    kOreBrought = 903,     // count: the ore
    kTroopsBeaten = 905,   // count: the enemy's losses
    kCapitalSeized = 906,  // key: the city
    kWarCityHelped = 907,  // helped to upgrade a building
    kDeputyNamed = 1201,
    kOfficePaid = 1501,
    kNoticeClaimed = 1601,  // the first reward of a new feature was taken; key: id in FunctionNoticeConfig
    kHomagePaid = 2301,     // in the palace
    kArenaFought = 2401,
    kPeakArenaFought = 2411,
    kBossFought = 2601,     // any boss
    kRiverFloorWon = 2701,  // a new floor of the river tower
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
    kTitleClaimed = 3201,  // the reward of a title was taken
    kFameRaised = 3202,
    kVirtueRaised = 3203,  // virtue lit or upgraded
    kLordEquipWorn = 3204,
    kDrumFed = 3205,  // spirit added to the war drum
    kArmyArrayFilled = 3206,
    kLordEquipRaised = 3207,
    kTreasureWorn = 3301,
    kBeastPlaced = 3302,  // beast placed in the line-up
    kBeastRaised = 3303,  // count: levels
    kGoldExchanged = 3501,
    kDiamondsSpent = 3502  // count: the diamonds
};
