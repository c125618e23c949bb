#pragma once

// Ids of items that several features use.
namespace ItemId {
inline constexpr int kGold = 101, kDiamond = 102;
// Universal fragments (万能碎片), which the player can exchange for fragments of heroes.
inline constexpr int kAnyPiece = 121;
inline constexpr int kTurntableTicket = 500;  // 抽奖券, pays for a draw at the wheel of ActivityLivelyTurnTablePanel
}  // namespace ItemId
