#pragma once

#include "NodeView.h"

// The icon of a treasure's skill (专属特技), or a lock if the treasure has none. A tap shows all levels of the skill.
// In layouts: <FabaoSkill size="50"/>. With beside="1" the level is at the right of the icon.
class FabaoSkillView : public NodeView {
public:
    explicit FabaoSkillView(float size = 66, bool isLevelBeside = false);
    void setFabao(int64_t fabaoUid);
    // Shows the skill of a kind of treasure with this number of stars. The player doesn't have to own the treasure.
    void setFabaoData(int fabaoItemId, int starLevel);
    void hideActivationState() { m_hidesStars = true; }

protected:
    void initNode() override;

private:
    void showFabaoSkill();
    void showLevels();
    const float m_size;
    const bool m_isLevelBeside;
    int m_itemId = 0, m_star = 0;
    bool m_hidesStars = false;
};
