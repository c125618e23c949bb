#pragma once

#include "View.h"

class BattlePerformer;

// Shows the portrait of a hero and the name of the skill that he is using, on his side of the screen. It removes itself
// after its animation.
class SkillBanner : public View {
public:
    SkillBanner(const BattlePerformer& troops, const std::string& skill);
};
