#pragma once

#include <optional>
#include <string>
#include <vector>

#include "Hero/AttributeMap.h"
#include "platform/Theme.h"

class Hero;
class Node;
class Sprite;
struct HeroConfig;

// How heroes, skills and attributes are shown all over the game.

std::string getHeroIcon(int portrait);   // a hero type, or the icon of its row
std::string getRedHeroIcon(int heroId);  // of a hero of the highest quality
std::string getSkillIcon(int icon);

// As the theme shows him, by his face if it is painted; without a quality in that of his row.
Theme::Person personOf(const HeroConfig& row, int quality = 0);

// Fills what a card's layout has of these: `icon` (the whole card), `name` and `country` (which the theme writes itself
// while the card's picture is missing), `level`, `text` (the fight power), `star1` to `star5`, and `xingdian` with
// `light.dian1` to `light.dian3` (awakening).
void showHeroCard(Node& card, const Hero& hero);
void showStars(const Node& parent, int stars);  // star1 to star5
// His head and shoulders, as large as the sprite; without a quality in that of his kind.
void showHeroPortrait(Sprite& icon, int heroId, int quality = 0);
// A hero in an item cell, his name at its foot.
void showHeroCell(Sprite& icon, Sprite& frame, const HeroConfig& row, int quality = 0);
// The whole card, in the sprite's size; with `hasRows` its lower half is free.
void showHeroPicture(Sprite& picture, const HeroConfig& row, int quality, bool hasRows = false);
// A tap on the node opens RecruitHeroPanel, which shows the hero's skill, bonds and growth. For the pictures of heroes
// whom the player doesn't own yet.
void introduceHeroOnTap(Node& node, int heroId);

struct AttrText {
    std::string name, value;  // "武力", "+12"
};
// Exact: with two decimals for what is a percentage.
AttrText getAttrStr(int attrId, double amount, bool isExact = false);
template <class Attributes>
std::vector<AttrText> getAttrTexts(const Attributes& attributes, bool isExact = false) {
    std::vector<AttrText> texts;
    for (const auto& [attrId, value] : attributes) texts.push_back(getAttrStr(attrId, value, isExact));
    return texts;
}
// In the facts `property1` and so on; those that are left over go.
void showAttributeLines(Node& column, const std::vector<AttrText>& texts);
template <class Attributes>
void showAttributeLines(Node& column, const Attributes& attributes) {
    showAttributeLines(column, getAttrTexts(attributes));
}

// A bond's name and what it does, with colour tags; empty when there is no such bond.
std::string getFetterStr(int fetterId, const char* nameColor);

// Who stands so many places further in the list through which a panel's arrows `zuo` and `you` lead; beyond its ends it
// is the same hero. Shows the arrows that lead on from there.
int turnToHero(const Node& panel, const std::vector<int>& list, int heroId, int step);

// From when on something can be used: a day of the lord's, or a tier of the ranked match.
std::string getOpenStr(int day, int tier);

// By how much some of them have grown rises over the screen.
void showGains(const AttributeMap& before, const AttributeMap& now);

// Fills a list: each attribute's name at the left and its exact value at the right.
void showAttributes(Node& scrollView, const AttributeMap& attributes, const std::string& color = "A0");

// A flash over each row of a list of attributes below the anchor. It takes the place of the last one.
void createAttrEffect(Node* anchor, int rows, float spacing = 31, int leastRows = 0);
