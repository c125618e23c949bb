#pragma once

class Hero;
class Node;
struct RefinementSkillTypeConfig;

// Functions that the tab and the dialogs of the refinement (精进) share.

// Shows an item in the child `head`, with its name, its description and how many of them the player has.
void showRefineHead(Node& layout, int itemId);
// Like showRefineHead(), and also shows the item's attributes in `attributes` and the required hero level in
// `wearLevel`.
void showRefineItem(Node& layout, const Hero& hero, int itemId);
// Shows the skill in the cell `icon`.
void showRefineSkill(Node& layout, const RefinementSkillTypeConfig& skill);
