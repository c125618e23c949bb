#pragma once

#include "NodeView.h"

struct TierRewardConfig;

// A floor of the river tower in TowerPanel. It shows the hero who guards the floor, its box, and whether the player has
// passed it. Higher floors have a smaller width.
class TowerItemView : public NodeView {
public:
    explicit TowerItemView(float width) : m_width(width) { fileName = "MenuScene/NodeUI/TowerList"; }
    void setModel(const TierRewardConfig& floor);
    bool getIsPassed() const { return m_isPassed; }

protected:
    void initNode() override;

private:
    void openBox();

    const float m_width;
    const TierRewardConfig* m_floor = nullptr;
    bool m_isPassed = false;
};
