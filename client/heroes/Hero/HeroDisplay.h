#pragma once

#include <optional>
#include <string>
#include <vector>

#include "Pictures/ThemePeople.h"
#include "shared/heroes/AttributeMap.h"

class Hero;
class ItemNode;
class Node;
class Sprite;
struct HeroConfig;

// Functions that show heroes, skills and attributes, for all features.

std::string getHeroIcon(int portrait);   // `portrait` is the picture's number, for example a hero type
std::string getRedHeroIcon(int heroId);  // for a hero of the highest quality
std::string getSkillIcon(int icon);

// Fills the nodes of a hero's card. The layout can contain `icon` (the whole card with his name), `level`, `text` (the
// fight power), `star1` to `star5`, and `xingdian` with `light.dian1` to `light.dian3` (awakening).
void showHeroCard(Node& card, const Hero& hero);
void showStars(const Node& parent, int stars);  // shows the first `stars` of the nodes `star1` to `star5`
// Shows a hero of the player in an item cell, with his level and his stars.
void showHeroItem(ItemNode& cell, const Hero& hero);
// Shows a picture of the hero's head in the size of the sprite. If `quality` is 0, uses the one in HeroConfig.
void showHeroPortrait(Sprite& icon, int heroId, int quality = 0);
// Shows a hero in an item cell, with his name.
void showHeroCell(Sprite& icon, Sprite& frame, const HeroConfig& row, int quality = 0);
// Shows the whole card in the size of the sprite. On a small card, `hasRows` leaves more space at the bottom for other
// nodes.
void showHeroPicture(Sprite& picture, const HeroConfig& row, int quality, bool hasRows = false);
// A tap on the node opens RecruitHeroPanel, which shows the hero's skill, bonds and growth.
void introduceHeroOnTap(Node& node, int heroId);

struct AttrText {
    std::string name, value;  // "武力", "+12"
};
// If `isExact` is true, percentages have two decimals.
AttrText getAttrStr(int attrId, double amount, bool isExact = false);
template <class Attributes>
std::vector<AttrText> getAttrTexts(const Attributes& attributes, bool isExact = false) {
    std::vector<AttrText> texts;
    for (const auto& [attrId, value] : attributes) texts.push_back(getAttrStr(attrId, value, isExact));
    return texts;
}
// Shows the attributes in the Facts `property1`, `property2` and so on, and hides the remaining ones.
void showAttributeLines(Node& column, const std::vector<AttrText>& texts);
template <class Attributes>
void showAttributeLines(Node& column, const Attributes& attributes) {
    showAttributeLines(column, getAttrTexts(attributes));
}

// Returns the name and the description of a bond, with colour tags. Empty if there is no such bond.
std::string getFetterStr(int fetterId, const char* nameColor);

// Returns the hero who is `step` places after `heroId` in the list, or `heroId` if the list ends before. Also updates
// the arrows `zuo` (previous) and `you` (next) of the panel.
int turnToHero(const Node& panel, const std::vector<int>& list, int heroId, int step);

// Returns the text for a feature that opens on a certain day or at a tier of the ranked match. Day 1 is the day on
// which the lord was created.
std::string getOpenStr(int day, int tier);

// Shows a short message for each attribute that has increased.
void showGains(const AttributeMap& before, const AttributeMap& now);

// Fills a list with the names and values of attributes. Percentages have two decimals.
void showAttributes(Node& scrollView, const AttributeMap& attributes, const std::string& color = "A0");

// Shows a flash over each row of a list of attributes, from `anchor` downwards. Ends the previous flash.
void createAttrEffect(Node* anchor, int rows, float spacing = 31, int leastRows = 0);
