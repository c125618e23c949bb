#pragma once

class Hero;
class Node;
struct RefinementSkillTypeConfig;

// Functions that the tab and the dialogs of the refinement (精进) share.

// Shows an item, its name, its description and the player's number of it in the child `head`.
void showRefineHead(Node& layout, int itemId);
// Also shows the item's attributes in `attributes` and the required hero level in `wearLevel`.
void showRefineItem(Node& layout, const Hero& hero, int itemId);
// Shows the skill in the cell `icon`.
void showRefineSkill(Node& layout, const RefinementSkillTypeConfig& skill);
