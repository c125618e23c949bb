#pragma once

#include "Fields.h"

class Hero;
class Node;
struct RefinementSkillTypeConfig;

// What the refinement's tab and dialogs have in common.

// A position of a hero. Dialogs keep this, for the hero's state may be another one later.
struct RefinePlace {
    int heroId = 0;
    int pos = 1;
    FIELDS(heroId, pos);

    const Hero* getHero() const;
    int getItemId() const;  // that the position needs now; 0 for nobody's
};

// An item's cell, name, description and how many the player has, in the layout's `head`.
void showRefineHead(Node& layout, int itemId);
// Also what it gives, in `attributes`, and whom it suits, in `wearLevel`.
void showRefineItem(Node& layout, const Hero& hero, int itemId);
// In the cell `icon`.
void showRefineSkill(Node& layout, const RefinementSkillTypeConfig& skill);
