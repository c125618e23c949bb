#pragma once

#include "platform/Node.h"

class ItemNode;
class LegionCard;
class ProgressBar;
class Sprite;

// A hero of a formation, with a bar for his remaining soldiers. In layouts: <LegionCard name="card"/>
class LegionCardView : public Node {
public:
    void init() override;
    void setModel(const LegionCard* card);  // null hides the hero

private:
    ItemNode* m_hero = nullptr;
    ProgressBar* m_hp = nullptr;
};

// Shows the hero's portrait in the size of the sprite.
void showPortrait(Sprite& icon, const LegionCard& card);
