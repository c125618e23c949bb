#pragma once

#include "View.h"

class BattlePerformer;

// A hero and the name of the skill that he begins, on his side of the screen. It goes by itself.
class SkillBanner : public View {
public:
    SkillBanner(const BattlePerformer& troops, const std::string& skill);
};
