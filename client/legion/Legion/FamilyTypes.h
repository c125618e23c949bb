#pragma once

#include <cstdint>

// The fixed numbers of legions; the server's records and the tables hold them too.

// Posts; a lower number is a higher one. Those from 6 on are given in wars.
enum class FamilyTitle {
    kNone = 0,
    kMengZhu = 1,  // leads the legion
    kFuMengZhu = 2,
    kZhangLao = 3,
    kJingYing = 4,
    kChengYuan = 5  // a plain member
};

// What a post may allow. The tables name them: FamilyPowerConfig in its columns, LegionWarPowerConfig in its rows.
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
    kRelieve,  // ends a building's low maintenance
    kInherit,  // succeeds a leader who is long away
    kResearch,
    kCdTime,  // clears the cool-down of a stratagem
    kReceiptor,
    kBidders,
    kEnroll,  // signs up for a war
    kDeclareMwar,
    kPromotion,  // raises the legion's grade
    kAppointMilitary,
    kSelect,  // chooses the pledge for a war
    kLegionWarChangeCity,
    kLegionTechnologyLevelUp
};

enum class FamilyBuildType {
    kYiShiTing = 1,  // the council hall
    kShangDian = 2,  // the shop
    kShangHui = 3,   // the chamber of commerce
    kJunJiChu = 4    // the military office
};
inline constexpr FamilyBuildType kFamilyBuildTypes[] = {FamilyBuildType::kYiShiTing, FamilyBuildType::kShangDian,
                                                        FamilyBuildType::kShangHui, FamilyBuildType::kJunJiChu};

// What a building grants.
enum class FamilyPrerogativeType {
    kPeopleNum = 1001,      // more members
    kFundsDividend = 1002,  // the level of the dividend
    kStoreContrbQuality = 1003,
    kStoreContrbSlotNum = 1004,
    kStoreFundsQuality = 1005,
    kStoreFundsSlotNum = 1006,
    kFamilyDonateAddition = 1007,  // what a donation brings is multiplied by it
    kFamilyScience = 1009          // the highest level of research
};

enum class FamilyScienceTab {
    kBuBing = 1,
    kQiBing = 2,
    kGongBing = 3,
    kCheBing = 4
};
inline constexpr FamilyScienceTab kFamilyScienceTabs[] = {FamilyScienceTab::kBuBing, FamilyScienceTab::kQiBing,
                                                          FamilyScienceTab::kGongBing, FamilyScienceTab::kCheBing};

inline constexpr int kFamilyFunds = 126, kFamilyContribution = 127;  // items: the legion's money, a member's own

inline constexpr int kFamilyMaxLevel = 99;
inline constexpr int kFamilyCreatCost = 50000, kFamilyRenameCost = 200;  // diamonds
inline constexpr int kFamilyCreatLimit = 30;          // who founds a legion has recharged this much, in yuan
inline constexpr int kFamilyInviteSendApplyCD = 300;  // seconds between two calls for members
inline constexpr int kFamilyDonateTimes = 3;          // a day
// How long a leader is away before those with the right to it may succeed him, and before anybody may.
inline constexpr int64_t kFamilyHeadOfflineTime = 3 * 86400, kFamilyHeadOfflineTime2 = 7 * 86400;
