#pragma once

#include <array>
#include <cstdint>
#include <map>
#include <optional>
#include <vector>

#include "Awakening/AwakeData.h"
#include "Hero/HeroUtil.h"
#include "Refinement/HeroRefine.h"
#include "Tactics/HeroTactics.h"

// What a hero is made from: the server's card, the few values of one that is only shown, or the state of another hero.
// Lists by position begin at position 1.
struct HeroInfo {
    int heroId = 0;  // the type
    int64_t uid = 0;
    std::optional<int> starLv, level, quality;  // absent: 0, 1 and the table's; stars and phases are one number
    HeroState state = HeroState::kInFree;
    bool isGot = false;
    int primary = 0;  // types, as are the deputies
    std::array<int, 2> deputy{};
    std::array<int64_t, 3> equip{};
    int64_t fabao = 0;
    std::array<int, 4> points{};  // strength, intelligence, command, defence

    struct Troop {
        int type = 0, phase = 1, awakeLevel = 0;
        std::array<int, 4> points{};
    };
    std::vector<Troop> troops;
    int soilder = 0;     // the type that the hero leads
    int awakeForce = 0;  // the awakened arm chosen for it; 0 keeps the earlier choice

    std::map<int, int> skills;     // by open slot, 0 for none
    std::map<int, int64_t> runes;  // the same
    AwakeData awake;
    HeroRefine refine;
    HeroTactics tactics;
    std::map<int, int> fates;  // levels
};
