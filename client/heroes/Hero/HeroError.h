/*
 * Gives the reasons for a refusal as keys of texts, and a small result type that carries one of
 * them. A check on a hero returns a HeroCheck; the caller tests it like a bool, and if it fails,
 * takes the key from `error` to tell the player why.
 */
#pragma once

// Why a hero can't do something: keys of texts for the player.
namespace HeroError {
inline constexpr const char* kToLevelLimit = "to_level_limit";
inline constexpr const char* kExpNotEnough = "exp_not_enough";
inline constexpr const char* kToStarLimit = "to_star_limit";
inline constexpr const char* kPieceNoEnough = "piece_not_enough";
inline constexpr const char* kStarNotEnough = "star_not_enough";
inline constexpr const char* kToMaxQuality = "to_max_quality";
inline constexpr const char* kHasNoDeputyPos = "has_no_deputy_pos";
inline constexpr const char* kQualityNotEnough = "quality_not_enough";
inline constexpr const char* kQualityMoreBig = "quality_more_big";
inline constexpr const char* kHasNoDeputy = "has_no_deputy";
inline constexpr const char* kHaveGotDeputy = "have_got_deputy";
inline constexpr const char* kHaveNoHero = "have_no_hero";
inline constexpr const char* kHaveGotHero = "have_got_hero";
inline constexpr const char* kHaveBeDeputy = "have_be_deputy";
inline constexpr const char* kHaveBePrimary = "have_be_primary";
inline constexpr const char* kDeputyPos1Lock = "deputy_pos1_lock";
inline constexpr const char* kDeputyPos2Lock = "deputy_pos2_lock";
inline constexpr const char* kHaveNoEquip = "have_no_equip";
inline constexpr const char* kHaveWearEquip = "have_wear_equip";
inline constexpr const char* kEquipHaveWeard = "equip_have_weard";
inline constexpr const char* kEquipPosWrong = "equip_pos_wrong";
inline constexpr const char* kInStageEmbattle = "in_stage_embattle";
inline constexpr const char* kHeroState1 = "in_free";  // kHeroState1 to kHeroState4: the values of HeroState
inline constexpr const char* kHeroState2 = "in_march";
inline constexpr const char* kHeroState3 = "in_garrision";
inline constexpr const char* kHeroState4 = "in_fighting";
inline constexpr const char* kDataError = "data_error";
}  // namespace HeroError

// A null `error` means that the action is allowed, so a default HeroCheck passes. Only the pointer
// is kept, so the text must live longer than the check; string literals such as the constants
// above do.
struct HeroCheck {
    const char* error = nullptr;
    // True means success, the reverse of `error`: {} gives true, {kHaveNoHero} gives false.
    explicit operator bool() const { return !error; }
};
