#pragma once

#include <string>

#include "platform/Color.h"

// The words that heroes and what they carry have in common. The numbers are those of servers and tables.

enum class HeroState {
    kInFree = 1,
    kInMarch = 2,
    kInGarrison = 3,
    kFighting = 4
};

// Of heroes and items.
namespace Quality {
enum : int {
    kWhite = 1,
    kGreen = 2,
    kBlue = 3,
    kPurple = 4,
    kOrange = 5,
    kRed = 6,
    kYellow = 7,  // called gold
    kGold = 8     // the highest, called pink
};
}  // namespace Quality

namespace EquipPos {
enum : int {
    kWeapons = 1,
    kClothes = 2,
    kHorse = 3,
    kMax = 3
};
}  // namespace EquipPos

namespace FabaoPos {
enum : int {
    kFirst = 1,
    kMax = 1
};
}  // namespace FabaoPos

namespace DeputyPos {
enum : int {
    kPos1 = 1,
    kPos2 = 2
};
}  // namespace DeputyPos

namespace Country {
enum : int {
    kShuGuo = 1,
    kWeiGuo = 2,
    kWuGuo = 3,
    kQunXiong = 4
};
}  // namespace Country

// Heroes train and lead the types 1 to 4.
namespace SoilderType {
enum : int {
    kWallSoilder = 0,
    kShield = 1,
    kCavalry = 2,
    kArcher = 3,
    kSapperCar = 4,
    kGodMonster = 5
};
}  // namespace SoilderType

namespace HeroUtil {

inline constexpr int kMaxStarLv = 5;
inline constexpr int kPhases = 5;          // of a star
inline constexpr int kMaxQuality = 6;      // of equipment
inline constexpr int kMaxStrengthLv = 10;  // of equipment
inline constexpr int kSoilderMaxPhase = 10;
inline constexpr int kSoilderAwakeMaxPhase = 10;
inline constexpr int kSoliderMultiTrainTime = 10;      // trainings of one tap
inline constexpr int kHeroMultiUpgradeLevelTime = 10;  // levels of one tap
inline constexpr double QualityFactor = 1;             // of the base stats, whatever the quality

// Features open from a day of the role on, or from a tier of the ranked match on.
inline constexpr int kDeputyFuncOpenDay = 2, kDeputyFuncOpenRank = 6;
inline constexpr int kSoilderFuncOpenDay = 3, kSoilderFuncOpenRank = 12;
inline constexpr int kSkillFuncOpenDay = 4, kSkillFuncOpenRank = 15;
// From a level of the lord on.
inline constexpr int kFateFuncOpenLevel = 25;
inline constexpr int MasterOpenLevel = 30;
inline constexpr int ClearOpenLevel = 49;
inline constexpr int ClearOpenTipsLevel = 7;  // stars of a washed attribute that are not washed away unasked

inline constexpr int kMaxHeroResetFreeTimes = 1;  // a week
inline constexpr int kMaxHeroResetWithGold = 5;   // the price row of every later reset
inline constexpr int kMaxPsvTransFreeTimes = 1;   // a week
inline constexpr int kBuyAttrPointCost = 20;

// Item ids.
inline constexpr int kHeroExpItem = 105, kStarStoneItem = 113, kHeroResetItem = 123;
constexpr int pieceOf(int heroId) { return heroId + 10000; }

// Texts and pictures of the values above; empty for a value that has none.
const std::string& HeroStateDesp(HeroState state);
const std::string& QualityText(int quality);
const std::string& CountryName(int country);
const std::string& SoilderTypeName(int type);
const std::string& StarName(int star);
const std::string& PhaseName(int phase);
Color QualityColor(int quality);
Color CardQualityColor(int quality);       // of the country's character on a large card
Color SmallCardQualityColor(int quality);  // and on a small one
std::string QualityBgFile(int quality);
std::string QualityFrameFile(int quality);
std::string QualityBigFrameFile(int quality);
std::string QualityFightPowerFrameFile(int quality);
std::string CountryNameFile(int country);
std::string SoilderIcon(int type);

}  // namespace HeroUtil
