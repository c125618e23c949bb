#pragma once

#include <string>
#include <vector>

#include "Hero/AttributeMap.h"

class Node;
struct AttrText;

// Fills one of the two cards of the layout MenuScene/NodeUI/LordSteps. The cards list the attributes that all heroes
// get from the lord, now and after his next step.
//
//   showLordStep(need("steps.now"), Serialize::format("KingWay_level", level), attributes);
void showLordStep(const Node& card, const std::string& caption, const AttributeMap& attributes);
// The same with ready texts, for lines that aren't attributes of all heroes.
void showLordStep(const Node& card, const std::string& caption, const std::vector<AttrText>& texts);
