#pragma once

class Hero;
class Node;
struct RefinementSkillTypeConfig;

// What the refinement's tab and dialogs have in common.

// An item's cell, name, description and how many the player has, in the layout's `head`.
void showRefineHead(Node& layout, int itemId);
// Also what it gives, in `attributes`, and whom it suits, in `wearLevel`.
void showRefineItem(Node& layout, const Hero& hero, int itemId);
// In the cell `icon`.
void showRefineSkill(Node& layout, const RefinementSkillTypeConfig& skill);
