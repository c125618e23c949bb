#pragma once

#include <memory>

#include "Figures/SkillCell.h"

class Label;

// The icon of a rune's skill. It shows a description while the player touches it. In layouts: <RuneSkill size="58"/>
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
