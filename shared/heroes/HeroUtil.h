#pragma once

#include <string>

#include "platform/Color.h"

// Constants for heroes and their equipment. Messages and tables use the same numbers as the enums.

enum class HeroState {
    kInFree = 1,
    kInMarch = 2,
    kInGarrison = 3,
    kFighting = 4
};

// The qualities of heroes and items.
namespace Quality {
enum : int {
    kWhite = 1,
    kGreen = 2,
    kBlue = 3,
    kPurple = 4,
    kOrange = 5,
    kRed = 6,
    kYellow = 7,  // named "gold" in texts
    kGold = 8     // the highest quality, named "pink" in texts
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

// Heroes can lead the types 1 to 4.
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
inline constexpr int kPhases = 5;          // phases of each star
inline constexpr int kMaxQuality = 6;      // of equipment
inline constexpr int kMaxStrengthLv = 10;  // of equipment
inline constexpr int kSoilderMaxPhase = 10;
inline constexpr int kSoilderAwakeMaxPhase = 10;
inline constexpr int kSoliderMultiTrainTime = 10;      // maximum number of trainings with one tap
inline constexpr int kHeroMultiUpgradeLevelTime = 10;  // maximum number of levels with one tap
inline constexpr double QualityFactor = 1;             // factor for initial base attributes, equal for all qualities

// Deputies and troops open on this day of the lord, or at this tier of the ranked match.
inline constexpr int kDeputyFuncOpenDay = 2, kDeputyFuncOpenRank = 6;
inline constexpr int kSoilderFuncOpenDay = 3, kSoilderFuncOpenRank = 12;
// The skill tab is never locked. Until this day or tier, it shows a note on how slots open.
inline constexpr int kSkillFuncOpenDay = 4, kSkillFuncOpenRank = 15;
// Features that open at a lord level.
inline constexpr int kFateFuncOpenLevel = 25;
inline constexpr int MasterOpenLevel = 30;
inline constexpr int ClearOpenLevel = 49;
// If a washed attribute has at least this number of stars, the game asks before the player washes the attribute again.
// The player can turn off this question.
inline constexpr int ClearOpenTipsLevel = 7;

inline constexpr int kMaxHeroResetFreeTimes = 1;  // per week
inline constexpr int kMaxHeroResetWithGold = 5;   // row of ResetHeroConfig with the price of all later resets
inline constexpr int kMaxPsvTransFreeTimes = 1;   // per week
inline constexpr int kBuyAttrPointCost = 20;

// Items for heroes.
inline constexpr int kHeroExpItem = 105, kStarStoneItem = 113, kHeroResetItem = 123;  // rows of ItemConfig
constexpr int pieceOf(int heroId) { return heroId + 10000; }

// The texts, colours and pictures of the values above. A text or file name is empty if there is none.
const std::string& HeroStateDesp(HeroState state);
const std::string& QualityText(int quality);
const std::string& CountryName(int country);
const std::string& SoilderTypeName(int type);
const std::string& StarName(int star);
const std::string& PhaseName(int phase);
Color QualityColor(int quality);
Color CardQualityColor(int quality);
Color SmallCardQualityColor(int quality);
std::string QualityBgFile(int quality);
std::string QualityFrameFile(int quality);
std::string QualityBigFrameFile(int quality);
std::string QualityFightPowerFrameFile(int quality);
std::string CountryNameFile(int country);
std::string SoilderIcon(int type);

}  // namespace HeroUtil
