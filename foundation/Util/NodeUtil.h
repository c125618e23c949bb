#pragma once

#include <memory>
#include <string>
#include <vector>

#include "Util/EffectConfig.h"
#include "platform/Skeleton.h"

class Button;
class Label;
class ScrollView;

// Functions for nodes that many views need.

struct EffectInfo {
    bool isLoop = false, isMirrored = false;
    Skeleton::Listener listener;
    std::string action = "animation";
};
// Creates an effect that plays immediately. The caller sets its position, adds it to a node and removes it.
std::shared_ptr<Skeleton> createEffect(const std::string& name, EffectInfo info = {});
// Plays an effect once and then removes it.
Skeleton& playEffect(Node& parent, const std::string& name, Vec place, EffectInfo info = {}, int order = 0);
// Shows or hides a looping effect in the middle of a node. If it is already shown, it only follows the node's size.
void refreshEffect(Node& node, const std::string& name, bool show);
// Like refreshEffect(), for an effect that is only decoration: nothing is shown if its file doesn't exist.
void showOrnament(bool show, Node& node, const std::string& name);
// Shows or hides a looping effect behind a node, such as a box with rewards. `style` is the number in the name of the
// effect: BaoXiang1. If `isGray` is true, the node is grey.
void createBoxEffect(bool show, Node& box, int style = 1, bool isGray = false);

// For a button that isn't always available. `getRefusal` returns the reason why it isn't, or "". If there is a reason,
// the button is grey, and a tap shows the reason. Call onTapIf() again when the result may have changed.
//
//   onTapIf(need<Button>("raise"), [this] { return m_pos.getRefusal(); }, [this] { raise(); });
void onTapIf(Button& button, std::function<std::string()> getRefusal, std::function<void()> act);
// For a button that decides about a row, which then disappears, for example "accept". A second click must not decide
// about the next row, which has moved there.
void onDecision(Node& button, std::function<void()> decide);

// Adds a red dot to the upper right corner of the node.
Node& createRedDotTo(Node& parent);
void refreshRedDot(Node& node, bool show, Vec offset = {}, float scale = 1);
bool hasRedDot(const Node& node);

void hideNodeList(Node& parent, const std::vector<std::string>& names);  // ignores names that don't exist
// Sets the labels text1, text2 ... of the node, and hides those without a text.
void resetTexts(Node& node, const std::vector<std::string>& texts);
// Places nodes in a row with gaps. The row is in the middle of `width` or, if this is 0, begins at `startX`.
void linearLayoutNodes(float gap, const std::vector<Node*>& nodes, float width, float startX = 0);

// Fills a scroll view with one text. If `width` is 0, the text fills the width of the view except for a margin.
void resetScoolSize(ScrollView& view, const std::string& richText, float width = 0);
// Fills a scroll view with two texts: names on the left and their values on the right, one per line.
void resetScoolSize(ScrollView& view, const std::string& names, const std::string& values, float width = 0);
// Call it when the only item of a scroll view has changed its size. The view gets the new length and keeps its scroll
// position.
void fitToItem(ScrollView& view);
// Makes a panel as high as the rows of its list need, up to a maximum. If the panel has an EmptyState, there is also
// room for its text, because the list can become empty later. `around` is the height above and below the list.
void fitToRows(Node& panel, float around, float rowStep, size_t rows);
// Like fitToRows(), for a list that is already filled. The list must stretch with the panel.
void fitToList(Node& panel, const ScrollView& list);
