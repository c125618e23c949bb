#pragma once

#include <string>

class Hero;
class Node;

// How the stages of awakening are shown, from 1.

// What a stage adds besides: for the last one the awakened skill.
struct AwakeEffect {
    std::string title, description;
};
AwakeEffect getAwakeTitle(const Hero& hero, int stage);
// Fills the Labels `effect` and `desc`.
void showAwakeEffect(const Node& node, const Hero& hero, int stage, bool isAwakened);
// Why he is not yet up to it; empty if he is.
std::string getParagraphUnlockLimit(const Hero& hero, int stage);
