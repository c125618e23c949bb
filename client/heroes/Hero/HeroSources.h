#pragma once

#include <cstdint>
#include <functional>
#include <map>
#include <optional>
#include <vector>

#include "Hero/AttributeMap.h"

class Hero;

// Where the attributes of a hero come from. The hero keeps what each gave last, and takes only the difference.
enum class AttrSource {
    kGrowth,  // level, stars and quality
    kEquip,
    kEquipClear,  // masters of equipment
    kFabao,       // magic treasure
    kDeputy,
    kPoint,
    kSoilder,       // the troops that the hero leads
    kSoilderAwake,  // their awakening
    kFetter,        // bonds
    kSkill,         // passive skills and runes

    // Given to many heroes at once.
    kJiaoChang,   // training ground
    kTaixueyuan,  // academy
    kRating,      // legion rank
    kScience,     // legion science
    kArray,       // country array
    kMingWang,    // prestige and what else the lord has
    kDrum,
    kWangDao,  // king way
    kSaint,
    kNobility,
    kArmyTactical,
    kInscription,

    kFate,
    kAwake,
    kRefine,
    kTactics,
    kCount
};

// What heroes ask other features for. Each feature puts its answers in when it starts; without one there is no bonus.
struct HeroSources {
    // What the feature gives to this hero now. Absent: it isn't open yet, and what was given stays.
    // What is for a troop type is only asked for while the hero leads one.
    using Attrs = std::function<std::optional<AttributeMap>(const Hero&)>;
    std::map<AttrSource, Attrs> attrs;

    std::function<bool(int heroId)> isInEmbattle;  // in the line-up of the campaign
    // Adds what a reset of the hero gives back.
    std::vector<std::function<void(const Hero&, std::map<int, int64_t>&)>> rebornReturn;
};
