#pragma once

#include <string>

#include "Hero/AttributeMap.h"

class Node;

// What the lord's growth gives to all heroes, now or after its next step: one of the two cards of the layout
// MenuScene/NodeUI/LordSteps.
//
//   showLordStep(need("steps.now"), Serialize::format("KingWay_level", level), attributes);
void showLordStep(const Node& card, const std::string& caption, const AttributeMap& attributes);

// The same lines in a list of another layout.
void showForAllHeroes(Node& scrollView, const AttributeMap& attributes, const std::string& color = "A0");
