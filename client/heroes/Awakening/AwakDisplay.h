#pragma once

#include <string>

class Hero;
class Node;

// The texts for the stages of a hero's awakening (觉醒). Stages count from 1.

// The special effect of a stage. For the last stage this is the awakened skill.
struct AwakeEffect {
    std::string title, description;
};
AwakeEffect getAwakeTitle(const Hero& hero, int stage);
// Shows the special effect in the Labels `effect` and `desc` of the node.
void showAwakeEffect(const Node& node, const Hero& hero, int stage, bool isAwakened);
// If the hero's level is too low for this stage, returns the requirement as a text. Otherwise the text is empty.
std::string getParagraphUnlockLimit(const Hero& hero, int stage);
