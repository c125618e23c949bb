#pragma once

#include <array>
#include <cstdint>
#include <map>
#include <optional>
#include <vector>

#include "shared/heroes/AwakeData.h"
#include "shared/heroes/HeroRefine.h"
#include "shared/heroes/HeroTactics.h"
#include "shared/heroes/HeroUtil.h"

// The data from which a Hero is created. It comes from the server, from another hero, or contains only the few values
// of a hero who is just shown. In the arrays, position 1 has the index 0.
struct HeroInfo {
    int heroId = 0;  // the hero type
    int64_t uid = 0;
    // By default 0, 1 and the quality in HeroConfig; starLv counts phases, five for each star.
    std::optional<int> starLv, level, quality;
    HeroState state = HeroState::kInFree;
    bool isGot = false;
    // The hero whose deputy he is; 0: none. `primary` and `deputy` contain hero types, not uids.
    int primary = 0;
    std::array<int, 2> deputy{};
    std::array<int64_t, 3> equip{};
    int64_t fabao = 0;
    std::array<int, 4> points{};  // strength, intelligence, command, defence

    struct Troop {
        int type = 0, phase = 1, awakeLevel = 0;
        std::array<int, 4> points{};
    };
    std::vector<Troop> troops;
    int soilder = 0;     // the troop type that the hero leads
    int awakeForce = 0;  // the chosen kind of the awakened troop; 0 keeps the current one

    std::map<int, int> skills;     // by open slot; 0: no skill
    std::map<int, int64_t> runes;  // by open slot; 0: no rune
    AwakeData awake;
    HeroRefine refine;
    HeroTactics tactics;
    std::map<int, int> fates;  // levels by fate id
};
