#pragma once

#include <memory>
#include <string>
#include <vector>

#include "Util/EffectConfig.h"
#include "platform/Skeleton.h"

class Button;
class Label;
class ScrollView;

// What views do with nodes again and again.

struct EffectInfo {
    bool isLoop = false, isMirrored = false;
    Skeleton::Listener listener;
    std::string action = "animation";
};
// An effect that plays at once. Who wants it places it, adds it and takes it away.
std::shared_ptr<Skeleton> createEffect(const std::string& name, EffectInfo info = {});
// One that plays once in a place and goes.
Skeleton& playEffect(Node& parent, const std::string& name, Vec place, EffectInfo info = {}, int order = 0);
// The looping effect in the middle of a node: it is there, once, or it is not.
void refreshEffect(Node& node, const std::string& name, bool show);
// The same for one that only pleases: without its art there is nothing.
void showOrnament(bool show, Node& node, const std::string& name);
// A box of rewards: it glows while they are ready, and is grey once they are taken.
void createBoxEffect(bool show, Node& box, int style = 1, bool isGray = false);

// Whether a button can do something now is decided once: `getRefusal` has the reason, or nothing. The button is grey
// for it, and a tap tells it. Called anew whenever what it depends on may have changed.
//
//   onTapIf(need<Button>("raise"), [this] { return m_pos.getRefusal(); }, [this] { raise(); });
void onTapIf(Button& button, std::function<std::string()> getRefusal, std::function<void()> act);

// On the node's upper right corner.
Node& createRedDotTo(Node& parent);
void refreshRedDot(Node& node, bool show, Vec offset = {}, float scale = 1);
bool hasRedDot(const Node& node);

void hideNodeList(Node& parent, const std::vector<std::string>& names);  // those that there are
// Writes text1, text2 ... of the node and hides those that are left over.
void resetTexts(Node& node, const std::vector<std::string>& texts);
// In a row with gaps: centred in the width, or from a start.
void linearLayoutNodes(float gap, const std::vector<Node*>& nodes, float width, float startX = 0);

// Fills a list with one text, from its upper left corner. Without a width: as wide as the list.
void resetScoolSize(ScrollView& view, const std::string& richText, float width = 0);
// The same with two texts of as many lines: names at the left, their values at the right.
void resetScoolSize(ScrollView& view, const std::string& names, const std::string& values, float width = 0);
// After the one item of a list has changed: the list is as long as it, and stays where the player was.
void fitToItem(ScrollView& view);
// A panel is as high as the rows of its list need, up to the screen; without any there is room for what says so.
// `around`: what lies above and below the list.
void fitToRows(Node& panel, float around, float rowStep, size_t rows);
// The same for what a list of the panel shows, which stretches with it.
void fitToList(Node& panel, const ScrollView& list);
