#pragma once

#include "Skill/SkillCommon.h"

class Node;

// The skill of a beast (神兽). A beast has no place among the troops. It appears on the battlefield only while its
// skill is shown.
class SkillMonster : public SkillCommon {
public:
    using SkillCommon::SkillCommon;
    void work(const ActionPtr& action) override;

private:
    std::shared_ptr<Node> createFigure() const;
};
