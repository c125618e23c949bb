/*
 * Answers fixed questions about fights by comparing enum values, without any state: what the
 * player may do in a play mode, and how troop types sound and match up.
 */
#include "shared/battle/BattleUtil.h"

#include "shared/heroes/HeroUtil.h"

bool BattlePlayAccelerate(PlayMode mode) {
    using enum PlayMode;
    return mode == kStage || mode == kReport || mode == kArena || mode == kWarSingle || mode == kWarSingleMultiQueue ||
           mode == kCrossServBoss;
}

// Not a subset of the modes with a choice of speed: kRescu can be skipped but not accelerated, and
// kArena the other way round.
bool BattlePlaySkip(PlayMode mode) {
    using enum PlayMode;
    return mode == kStage || mode == kReport || mode == kWarSingle || mode == kRescu || mode == kCrossServBoss;
}

bool BattlePlayMultiReport(PlayMode mode) {
    using enum PlayMode;
    return mode == kWorld || mode == kWarfare || mode == kWarSingleMultiQueue || mode == kCrossServBoss;
}

std::string SoilderAttackSound(int type) {
    switch (type) {
        case SoilderType::kShield: return "Atk_Bu.mp3";
        case SoilderType::kCavalry: return "Atk_Qi.mp3";
        case SoilderType::kArcher: return "Atk_Gong.mp3";
        case SoilderType::kSapperCar: return "Atk_Tou.mp3";
        default: return "";
    }
}

// Shield beats archer, archer beats cavalry and cavalry beats shield. kSapperCar is outside this
// circle and is strong only against its own type.
bool isKeZhi(int attackerType, int targetType) {
    switch (attackerType) {
        case SoilderType::kShield: return targetType == SoilderType::kArcher;
        case SoilderType::kCavalry: return targetType == SoilderType::kShield;
        case SoilderType::kArcher: return targetType == SoilderType::kCavalry;
        case SoilderType::kSapperCar: return targetType == SoilderType::kSapperCar;
        default: return false;
    }
}
