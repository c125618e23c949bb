#pragma once

#include <string>
#include <vector>

#include "shared/heroes/AttributeMap.h"

class Node;
struct AttrText;

// Fills a card with the attributes that all heroes get from the lord. The layout MenuScene/NodeUI/LordSteps has two of
// these cards: `now`, and `next` for the lord's next step.
//
//   showLordStep(need("steps.now"), Serialize::format("KingWay_level", level), attributes);
void showLordStep(const Node& card, const std::string& caption, const AttributeMap& attributes);
// The same with the texts as they are. The function above puts "全体武将" (all heroes) before each attribute.
void showLordStep(const Node& card, const std::string& caption, const std::vector<AttrText>& texts);
