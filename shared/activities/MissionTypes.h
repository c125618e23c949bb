#pragma once

// Types that the development server also uses.

// The types of missions. AchieveManager and VitalityManager store most of them. kOpenTask, kTouMingZhuang, kNobility
// and kDecree belong to other features. The client ignores missions of the types kMapMission, kTianXiaDaShi and
// kChapter.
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
    kWeiWang = 10,        // prestige in a legion war (军威)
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
// Some progress isn't a sum: for kBuildingRaised it is the highest level, and for kCitiesHeld and kBuildingsHeld the
// latest number.
enum class ProgressType {
    kLogin = 6,
    kBanditBeaten = 12,
    kYuanPaid = 28,        // count: the price
    kRecharged = 30,       // key: the product
    kChapterStep = 101,    // a step of the main missions was claimed; key: id of the chapter's main mission
    kStageWon = 102,       // key: the stage; for elite stages 1000 + the stage
    kStarBox = 103,        // star box of a chapter
    kChallengeWon = 104,   // a challenge stage
    kHeroTrained = 201,    // count: levels
    kHeroStar = 202,       // a hero's star was upgraded; each star takes five upgrades
    kHeroRecruited = 203,  // count: draws
    kItemUsed = 211,
    kEquipRaised = 212,  // equipment raised in level, or an attempt to strengthen it
    kEquipWashed = 213,
    kRecycled = 214,  // taken apart or reborn
    kRuneWorn = 215,
    kBuildingRaised = 301,  // key: the building; count: its new level
    kBuildingWork = 302,    // a building of the territory was upgraded
    kStudied = 303,         // a study at the academy was started
    kPatrolSent = 304,
    kAltarTrade = 305,
    kMatchWon = 401,     // a ranked match
    kMatchFought = 402,  // key: 1 for a match in a team with members of the own legion
    // "On the map" means the map of a ranked match or of the emperor war.
    kPlayerBeaten = 403,
    kCityTaken = 404,
    kPlanUsed = 405,            // key: the stratagem
    kCapitalTaken = 408,        // capital conquered on the map, or taken over from a defeated lord; key: the city
    kCityOfLevel = 409,         // a city of the lord reached a level; key: the level
    kCityBuildingRaised = 410,  // building upgraded on the map
    kCityBuilding = 411,        // building built or upgraded on the map; key: its kind
    kCityAttacked = 417,        // key: the city
    kCityHeld = 419,            // city conquered on the map, or taken over from a defeated lord; key: the city
    kQuestDone = 501,           // the reward of a daily quest was taken
    kCrusadeDone = 502,         // the reward of a crusade was taken
    kBoxOpened = 503,           // opened a war box
    kFriendAsked = 601,
    kLineSaid = 602,  // sent a chat message
    kMailTaken = 603,
    kShopping = 604,  // bought goods from a shop (商店), a merchant or the altar (祭坛)
    kDonated = 701,   // to the legion
    kLegionJoined = 702,
    kLegionWarTroops = 801,  // count: the enemy's losses in the lord's own attacks
    // Events of a legion war. The missions of a whole legion (kJunTuanDaShi) count what all its members do.
    kCitiesHeld = 901,     // count: number of cities that the legion holds now
    kBuildingsHeld = 902,  // key: the building; count: number of these buildings that the legion holds now
    kOreBrought = 903,     // count: the ore
    kTroopsBeaten = 905,   // count: the enemy's losses
    kCapitalSeized = 906,  // key: the city
    kWarCityHelped = 907,  // helped to upgrade a building
    kDeputyNamed = 1201,
    kOfficePaid = 1501,
    kNoticeClaimed = 1601,  // the reward for the opening of a feature was taken; key: id in FunctionNoticeConfig
    kHomagePaid = 2301,     // at the emperor's court (皇宫)
    kArenaFought = 2401,
    kPeakArenaFought = 2411,
    kBossFought = 2601,     // national, exclusive, cross-server or legion boss, or an invasion
    kRiverFloorWon = 2701,  // a new floor of the river tower
    kWarFloorWon = 2711,
    kDailyCopyFought = 2721,
    kWardenBeaten = 2801,   // of the expedition
    kTroopsTrained = 2901,  // key: the troop type
    kSkillLearned = 2902,
    kFateLit = 3001,
    kCountryArrayLit = 3002,
    kRefinementWorn = 3003,  // count: the items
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
    kBeastPlaced = 3302,  // beast deployed to a position
    kBeastRaised = 3303,  // count: levels
    kGoldExchanged = 3501,
    kDiamondsSpent = 3502  // count: the diamonds
};
