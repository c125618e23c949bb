#pragma once

#include "platform/Node.h"

class ItemNode;
class LegionCard;
class ProgressBar;
class Sprite;

// A hero of a troop: his cell, and below it how many of his soldiers are left. In layouts: <LegionCard name="card"/>
class LegionCardView : public Node {
public:
    void init() override;
    void setModel(const LegionCard* card);  // null: nothing

private:
    ItemNode* m_hero = nullptr;
    ProgressBar* m_hp = nullptr;
};

// His portrait, as large as the sprite.
void showPortrait(Sprite& icon, const LegionCard& card);
