#pragma once

#include <memory>

#include "Figures/SkillCell.h"

class Label;

// A skill of a rune as a cell, which says what it does while a finger rests on it. In layouts: <RuneSkill size="58"/>
class RunePreviewItemView : public SkillCell {
public:
    explicit RunePreviewItemView(int skillId = 0) : m_skillId(skillId) {}
    void init() override;
    void refresh(int skillId);
    void showName();

private:
    int m_skillId;
    std::shared_ptr<Sprite> m_rare;
    std::shared_ptr<Label> m_name;
};
