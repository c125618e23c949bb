/*
 * Ties red dots to the friends button and to two tabs of the FriendPanel. The button's check is
 * true if the check of either tab is, and friend_waits_changed is the event for all three.
 */
#include "Friend/FriendManager.h"
#include "RedDot/RedDotManager.h"

namespace {

using Kind = FriendManager::Kind;
bool waits(Kind kind) { return FriendManager::instance().hasWaiting(kind); }

const RedDot buttonDot({
    .node = "sceneUI.panel_btns.friend",
    .events = {friend_waits_changed},
    .check = [] { return waits(Kind::kFriend) || waits(Kind::kApplying); },
});
const RedDot friendsDot({
    .node = "FriendPanel.tab1",
    .events = {friend_waits_changed},
    .check = [] { return waits(Kind::kFriend); },
});
const RedDot requestsDot({
    .node = "FriendPanel.tab2",
    .events = {friend_waits_changed},
    .check = [] { return waits(Kind::kApplying); },
});

}  // namespace
