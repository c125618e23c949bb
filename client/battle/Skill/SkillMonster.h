#pragma once

#include "Skill/SkillCommon.h"

class Node;

// A divine beast has no place among the troops: it appears on the field for as long as its skill lasts.
class SkillMonster : public SkillCommon {
public:
    using SkillCommon::SkillCommon;
    void work(const ActionPtr& action) override;

private:
    std::shared_ptr<Node> createFigure() const;
};
