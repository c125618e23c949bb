#pragma once

// Ids of items that several features use.
namespace ItemId {
inline constexpr int kGold = 101, kDiamond = 102;  // rows of ItemConfig
// Universal fragments (万能碎片), which the player can exchange for fragments of heroes.
inline constexpr int kAnyPiece = 121;  // row of ItemConfig
// A ticket (抽奖券) for the wheel of ActivityLivelyTurnTablePanel.
inline constexpr int kTurntableTicket = 500;  // row of ItemConfig
}  // namespace ItemId

// Kinds of items that share a range of ids.
namespace ItemUtil {
constexpr bool isPlan(int id) { return id > 2000 && id < 3000; }
constexpr bool isPassiveSkill(int id) { return id > 60000 && id < 60999; }
constexpr bool isAnimalSpall(int id) { return id > 101000 && id < 102000; }
constexpr bool isInscriptionBooks(int id) { return id > 1100 && id < 1110; }
constexpr bool isRefinement(int id) { return id > 92100 && id < 93300; }
}  // namespace ItemUtil
