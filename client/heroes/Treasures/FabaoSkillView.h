#pragma once

#include "NodeView.h"

// The skill that a treasure has of its own, or a lock. A tap shows its levels. In layouts: <FabaoSkill size="50"/>,
// with beside="1" its level stands at the right.
class FabaoSkillView : public NodeView {
public:
    explicit FabaoSkillView(float size = 66, bool isLevelBeside = false);
    void setFabao(int64_t fabaoUid);
    // Any treasure with so many stars, owned or not.
    void setFabaoData(int fabaoItemId, int starLevel);
    void hideActivationState() { m_hidesStars = true; }

protected:
    void initData() override;

private:
    void showFabaoSkill();
    void showLevels();
    const float m_size;
    const bool m_isLevelBeside;
    int m_itemId = 0, m_star = 0;
    bool m_hidesStars = false;
};
