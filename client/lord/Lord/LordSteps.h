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
// The same with the texts as they are. The function above puts "全体武将" (all heroes) before each attribute.
void showLordStep(const Node& card, const std::string& caption, const std::vector<AttrText>& texts);
