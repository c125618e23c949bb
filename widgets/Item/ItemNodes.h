#pragma once

#include <functional>

#include "RewardItem.h"

class Button;
class ItemNode;
class Label;
class Node;
class ScrollView;
class Sprite;

// Functions that show items, prices and costs. Many views use them.

// Shows the item in the item cell of `holder`. If `holder` has no cell yet, the function creates one. If `isCost` is
// true, the cell shows "owned/needed".
ItemNode& creatItemNode(Node& holder, const RewardItem& item, bool isCost = false);
// Shows the item's picture without a frame, for example next to a price. The sprite must already have its fixed size.
void showItemIcon(Sprite& icon, int itemId);
// Shows the item's name in the colour of its quality.
void showItemName(Label& label, int itemId);
// Shows cell, name and description of an item in the children `item`, `name` and `des` of `block`.
void showItemHead(Node& block, int itemId);
// Shows the description of an item while the player presses the node.
void explainItem(Node& node, std::function<int()> getItemId);
// Shows a price in the button that pays it.
void showPrice(Button& button, const RewardItem& price);
// Shows picture, name and description of an item. The description is wrapped at `width`.
void refreshItemInfo(int itemId, Sprite& icon, Label& name, Label& description, float width);
// Fills a list with item cells. If `isCost` is true, the cells show "owned/needed".
void resetScoolItemNode(ScrollView& view, const RewardList& items, bool isCost = false, float gap = 8, int columns = 0);
// Checks the cost cells of a list. Returns true if the player lacks an item, and shows a tip with its name.
bool checkNeedItem(const ScrollView& view);
// Shows the costs in the children `cost1`, `cost2` … of `holder`, and hides the remaining ones.
void showCosts(const Node& holder, const RewardList& costs);
// Returns false if the player can't pay. He then sees what is missing. If diamonds are missing, he can go to the
// recharge shop from there.
bool canPay(const RewardList& costs, const char* lackText = "Store_lacks");
