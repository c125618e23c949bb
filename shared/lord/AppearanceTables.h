#pragma once

#include <cstdint>
#include <string>
#include <tuple>
#include <utility>
#include <vector>

#include "Metadatas/TableRows.h"
#include "shared/lord/PlayerAttr.h"

// The tables of the looks (换装) that players see on a lord: one table for each PlayerEffectType.

// Towns and marches have skins. Every lord has the first skin from the beginning.
inline constexpr int kDefaultSkin = 1;
constexpr bool isSkin(PlayerEffectType kind) {
    return kind == PlayerEffectType::cityicon || kind == PlayerEffectType::mounticon;
}

// Returns the player attribute that contains the id of the current look.
constexpr PlayerAttr attrOfLook(PlayerEffectType kind) {
    switch (kind) {
        case PlayerEffectType::icon: return PlayerAttr::icon;
        case PlayerEffectType::title: return PlayerAttr::title;
        case PlayerEffectType::effect: return PlayerAttr::effect;
        case PlayerEffectType::cityicon: return PlayerAttr::cityicon;
        default: return PlayerAttr::mounticon;
    }
}

// The columns that all five tables have.
struct Appearance {
    int id = 0, quality = 1;
    int64_t time = -1;  // how long the lord can use the look, in seconds; -1: forever
    std::string name, des, unlock_des;
    std::vector<std::pair<int, int>> item;  // items that unlock the look, and for how many days; -1: forever
    FIELDS(quality, time, name, des, unlock_des, item);
};

// More columns of the portraits, frames and titles. Many of these looks aren't for sale.
struct SoldAppearance : Appearance {
    std::pair<int, int> price;  // an item and its count; count 0: not for sale
    std::string text2;          // how long the look lasts, as a text
    MORE_FIELDS(Appearance, named("ID", id), price, text2);
};

// The ids of the portraits from which a new lord can choose.
inline constexpr int kRoleList[] = {1, 2, 3};

// Portraits.
struct ImageConfig : Table<ImageConfig>, SoldAppearance {
    std::string head, image, dynamic_image;  // small portrait; large figure; animated large figure
    int valid = 1;                           // 0: players can't choose this portrait
    MORE_FIELDS(SoldAppearance, head, image, dynamic_image, valid);
};

// The frames around the portrait.
struct ImageEffectConfig : Table<ImageEffectConfig>, SoldAppearance {
    std::string head_effect;
    MORE_FIELDS(SoldAppearance, head_effect);
};

struct TitleConfig : Table<TitleConfig>, SoldAppearance {
    std::string head, titlebg;  // picture of the title, and its background
    MORE_FIELDS(SoldAppearance, head, titlebg);
};

// A skin can also add attributes to all heroes while it is used.
struct Skin : Appearance {
    std::vector<std::pair<int, double>> attribute;
    MORE_FIELDS(Appearance, id, attribute);
};

struct CityAppearanceConfig : Table<CityAppearanceConfig>, Skin {
    std::vector<std::string> city_picture, city_effect;  // by the level of the city
    MORE_FIELDS(Skin, city_picture, city_effect);
};

struct MarchAppearanceConfig : Table<MarchAppearanceConfig>, Skin {
    // Figures of the march, each with x, y and scale.
    std::vector<std::tuple<std::string, double, double, double>> house_arg;
    MORE_FIELDS(Skin, house_arg);
};
