#pragma once

#include <cstdint>

// Constants of the legions. The messages and tables use the same numbers for posts, buildings, effects and troop types.

// Posts, from the highest to the lowest.
enum class FamilyTitle {
    kNone = 0,
    kMengZhu = 1,  // the leader
    kFuMengZhu = 2,
    kZhangLao = 3,
    kJingYing = 4,
    kChengYuan = 5  // a member without a special post
};

// The rights of posts. FamilyPowerConfig has a column for most of them, LegionWarPowerConfig a row for the last two.
enum class FamilyPower {
    kAgreeApplying,
    kKickOff,
    kDismiss,
    kRename,
    kChangeDesc,
    kUpgrade,
    kAppoint,
    kOpenShop,
    kOpenStage,
    kUnlockBuild,
    kUpgradeBuild,
    kSendMail,
    kRelieve,  // pays the upkeep of a building again
    kInherit,  // takes over from a leader who has been away for long
    kResearch,
    kCdTime,
    kReceiptor,
    kBidders,
    kEnroll,
    kDeclareMwar,
    kPromotion,  // raises the legion's grade
    kAppointMilitary,
    kSelect,  // chooses the pledge for a war
    kLegionWarChangeCity,
    kLegionTechnologyLevelUp
};

enum class FamilyBuildType {
    kYiShiTing = 1,  // council hall
    kShangDian = 2,  // shop
    kShangHui = 3,   // chamber of commerce
    kJunJiChu = 4    // military office
};
inline constexpr FamilyBuildType kFamilyBuildTypes[] = {FamilyBuildType::kYiShiTing, FamilyBuildType::kShangDian,
                                                        FamilyBuildType::kShangHui, FamilyBuildType::kJunJiChu};

// The effects of buildings.
enum class FamilyPrerogativeType {
    kPeopleNum = 1001,      // more members
    kFundsDividend = 1002,  // level of the dividend
    kStoreContrbQuality = 1003,
    kStoreContrbSlotNum = 1004,
    kStoreFundsQuality = 1005,
    kStoreFundsSlotNum = 1006,
    kFamilyDonateAddition = 1007,  // factor for the funds that a donation adds
    kFamilyScience = 1009          // maximum level of the sciences
};

enum class FamilyScienceTab {
    kBuBing = 1,
    kQiBing = 2,
    kGongBing = 3,
    kCheBing = 4
};
inline constexpr FamilyScienceTab kFamilyScienceTabs[] = {FamilyScienceTab::kBuBing, FamilyScienceTab::kQiBing,
                                                          FamilyScienceTab::kGongBing, FamilyScienceTab::kCheBing};

// The legion's funds, and the contribution of a member.
inline constexpr int kFamilyFunds = 126, kFamilyContribution = 127;  // rows of ItemConfig

inline constexpr int kFamilyMaxLevel = 99;
inline constexpr int kFamilyCreatCost = 50000, kFamilyRenameCost = 200;  // prices in diamonds
inline constexpr int kFamilyCreatLimit = 30;  // in yuan: only players who have recharged this much can found a legion
inline constexpr int kFamilyInviteSendApplyCD = 300;  // seconds between two calls for new members
inline constexpr int kFamilyDonateTimes = 3;          // donations of a member per day
// How long a leader must be away, in seconds, before members with the right kInherit can take over, and before every
// member can.
inline constexpr int64_t kFamilyHeadOfflineTime = 3 * 86400, kFamilyHeadOfflineTime2 = 7 * 86400;
