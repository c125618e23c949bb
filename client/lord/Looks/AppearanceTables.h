#pragma once

#include <cstdint>
#include <string>
#include <tuple>
#include <utility>
#include <vector>

#include "Metadatas/TableRows.h"
#include "Player/PlayerAttr.h"

// How a lord looks to others: a table for each PlayerEffectType.

// Towns and marches have skins, of which everybody has the first.
inline constexpr int kDefaultSkin = 1;
constexpr bool isSkin(PlayerEffectType kind) {
    return kind == PlayerEffectType::cityicon || kind == PlayerEffectType::mounticon;
}

// The value that says which one he wears.
constexpr PlayerAttr attrOfLook(PlayerEffectType kind) {
    switch (kind) {
        case PlayerEffectType::icon: return PlayerAttr::icon;
        case PlayerEffectType::title: return PlayerAttr::title;
        case PlayerEffectType::effect: return PlayerAttr::effect;
        case PlayerEffectType::cityicon: return PlayerAttr::cityicon;
        default: return PlayerAttr::mounticon;
    }
}

// What the rows of all five say.
struct Appearance {
    int id = 0, quality = 1;
    int64_t time = -1;  // seconds for which it is his; -1: for ever
    std::string name, des, unlock_des;
    std::vector<std::pair<int, int>> item;  // each unlocks it, for so many days; -1: for ever
    FIELDS(quality, time, name, des, unlock_des, item);
};

// One that is also sold.
struct SoldAppearance : Appearance {
    std::pair<int, int> price;  // an item and its count; 0: not for sale
    std::string text2;          // how long he keeps it
    MORE_FIELDS(Appearance, named("ID", id), price, text2);
};

// Portraits.
struct ImageConfig : Table<ImageConfig>, SoldAppearance {
    std::string head, image, dynamic_image;  // small; large, or as an animation
    int valid = 1;                           // 0: only NPC lords look so
    MORE_FIELDS(SoldAppearance, head, image, dynamic_image, valid);
};

// What plays around the portrait.
struct ImageEffectConfig : Table<ImageEffectConfig>, SoldAppearance {
    std::string head_effect;
    MORE_FIELDS(SoldAppearance, head_effect);
};

struct TitleConfig : Table<TitleConfig>, SoldAppearance {
    std::string head, titlebg;  // its picture, and what lies behind that
    MORE_FIELDS(SoldAppearance, head, titlebg);
};

// Skins also strengthen all heroes while they are worn.
struct Skin : Appearance {
    std::vector<std::pair<int, double>> attribute;
    MORE_FIELDS(Appearance, id, attribute);
};

struct CityAppearanceConfig : Table<CityAppearanceConfig>, Skin {
    std::vector<std::string> city_picture, city_effect;  // by the city's level
    MORE_FIELDS(Skin, city_picture, city_effect);
};

struct MarchAppearanceConfig : Table<MarchAppearanceConfig>, Skin {
    std::vector<std::tuple<std::string, double, double, double>> house_arg;  // figures: x, y and scale
    MORE_FIELDS(Skin, house_arg);
};
