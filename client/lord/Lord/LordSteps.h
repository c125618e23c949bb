#pragma once

#include <string>
#include <vector>

#include "Hero/AttributeMap.h"

class Node;
struct AttrText;

// What the lord's growth gives to all heroes, now or after its next step: one of the two cards of the layout
// MenuScene/NodeUI/LordSteps.
//
//   showLordStep(need("steps.now"), Serialize::format("KingWay_level", level), attributes);
void showLordStep(const Node& card, const std::string& caption, const AttributeMap& attributes);
// The same in words of its own.
void showLordStep(const Node& card, const std::string& caption, const std::vector<AttrText>& texts);
