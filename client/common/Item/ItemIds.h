#pragma once

// Ids of items that the code uses directly.
namespace ItemId {
inline constexpr int kGold = 101, kDiamond = 102;
inline constexpr int kAnyPiece = 121;         // a placeholder for fragments of any hero
inline constexpr int kTurntableTicket = 500;  // 抽奖券, pays for a draw at the wheel of ActivityLivelyTurnTablePanel
}  // namespace ItemId
