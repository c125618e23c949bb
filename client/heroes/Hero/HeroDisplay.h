#pragma once

#include <optional>
#include <string>

class Node;

// How heroes, skills and attributes are shown all over the game.

std::string getHeroIcon(int portrait);   // a hero type, or the icon of its row
std::string getRedHeroIcon(int heroId);  // of a hero of the highest quality
std::string getSkillIcon(int icon);

struct AttrText {
    std::string name, value;  // "武力", "+12"
};
// Exact: with two decimals for what is a percentage.
AttrText getAttrStr(int attrId, double amount, bool isExact = false);

// A flash over each row of a list of attributes below the anchor. It takes the place of the last one.
void createAttrEffect(Node* anchor, int rows, float spacing = 31, int leastRows = 0);
