/*
 * Turns the numbers for qualities, countries, troop types and other hero values into texts,
 * colours and picture paths. Texts are looked up by a key built from a kind and a number, while
 * colours and picture numbers come from one fixed table indexed by quality. Colour lookups clamp
 * an unknown quality, but file lookups return an empty string for it.
 */
#include "shared/heroes/HeroUtil.h"

#include <algorithm>

#include "Serialize.h"

namespace {

struct QualityLook {
    Color name, card, smallCard;
    int image;
};
// The entry for quality q is at index q - 1. White and green share picture 1, so later picture
// numbers are one lower than the quality: red, quality 6, uses picture 5.
constexpr QualityLook kLooks[] = {
    {{255, 255, 255}, {47, 46, 46}, {30, 28, 30}, 1}, {{0, 255, 6}, {2, 58, 35}, {1, 2, 1}, 1},
    {{49, 204, 255}, {10, 34, 70}, {10, 34, 70}, 2},  {{156, 0, 255}, {17, 13, 20}, {2, 1, 2}, 3},
    {{255, 180, 0}, {66, 48, 12}, {32, 34, 1}, 4},    {{254, 0, 0}, {66, 48, 12}, {32, 34, 1}, 5},
    {{255, 180, 0}, {66, 48, 12}, {32, 34, 1}, 6},    {{254, 0, 0}, {66, 48, 12}, {32, 34, 1}, 7},
};

// The clamp keeps the index within the table: quality 0 looks like white and 9 like kGold.
const QualityLook& lookOf(int quality) { return kLooks[std::clamp(quality, 1, 8) - 1]; }

std::string qualityFile(const char* name, int quality) {
    if (quality < Quality::kWhite || quality > Quality::kGold) return {};
    return "MenuScene/" + std::string(name) + std::to_string(lookOf(quality).image) + ".png";
}

// Returns a reference, so the fallback is static and outlives the call. Kind "star" and value 3
// give the key Hero_star3.
const std::string& textOf(const char* kind, int value) {
    static const std::string kNone;
    const std::string* text = Serialize::find("Hero_" + std::string(kind) + std::to_string(value));
    return text ? *text : kNone;
}

}  // namespace

namespace HeroUtil {

const std::string& HeroStateDesp(HeroState state) { return textOf("state", static_cast<int>(state)); }
const std::string& QualityText(int quality) { return textOf("quality", quality); }
const std::string& CountryName(int country) { return textOf("country", country); }
const std::string& SoilderTypeName(int type) { return textOf("soilder", type); }
const std::string& StarName(int star) { return textOf("star", star); }
const std::string& PhaseName(int phase) { return textOf("phase", phase); }

Color QualityColor(int quality) { return lookOf(quality).name; }
Color CardQualityColor(int quality) { return lookOf(quality).card; }
Color SmallCardQualityColor(int quality) { return lookOf(quality).smallCard; }
std::string QualityBgFile(int quality) { return qualityFile("heroqulitybg", quality); }
std::string QualityFrameFile(int quality) { return qualityFile("heroqulity", quality); }
std::string QualityBigFrameFile(int quality) { return qualityFile("bheroqulity", quality); }
std::string QualityFightPowerFrameFile(int quality) { return qualityFile("herofightbg", quality); }

std::string CountryNameFile(int country) {
    if (country < Country::kShuGuo || country > Country::kQunXiong) return {};
    return "MenuScene/country" + std::to_string(country) + ".png";
}

// The file number is 1000 plus the type, so kCavalry gives 1002.png.
std::string SoilderIcon(int type) {
    if (type < SoilderType::kShield || type > SoilderType::kSapperCar) return {};
    return "Icons/Skill/" + std::to_string(1000 + type) + ".png";
}

}  // namespace HeroUtil
