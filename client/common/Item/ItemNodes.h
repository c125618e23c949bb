#pragma once

#include <functional>

#include "RewardItem.h"

class Button;
class ItemNode;
class Label;
class Node;
class ScrollView;
class Sprite;

// What views do with item cells again and again.

// The one item cell of a holder: made at its first call, then showing other items. A cost cell shows what is owned
// against what is needed.
ItemNode& creatItemNode(Node& holder, const RewardItem& item, bool isCost = false);
// An item's picture without a frame, as beside prices.
void showItemIcon(Sprite& icon, int itemId);
// Its name, in the colour of its quality.
void showItemName(Label& label, int itemId);
// The same with its cell and description: `item`, `name` and `des` of a block.
void showItemHead(Node& block, int itemId);
// While it is pressed, what the item is and where it comes from.
void explainItem(Node& node, std::function<int()> getItemId);
// A price in the button that pays it.
void showPrice(Button& button, const RewardItem& price);
// An item's picture, name and description, each in its place; the description wraps at the width.
void refreshItemInfo(int itemId, Sprite& icon, Label& name, Label& description, float width);
// Fills a list with item cells, or with cost cells.
void resetScoolItemNode(ScrollView& view, const RewardList& items, bool isCost = false, float gap = 8, int columns = 0);
// True, after telling the player what is missing, when a cost cell isn't covered.
bool checkNeedItem(const ScrollView& view);
// In the costs `cost1` and so on; those that are left over are hidden.
void showCosts(const Node& holder, const RewardList& costs);
// False when the player lacks something: he is told what, or led to where there is more gold or diamonds.
bool canPay(const RewardList& costs, const char* lackText = "Store_lacks");
