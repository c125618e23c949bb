/*
 * Declares a hero tab with two deputy slots: choose() and refreshSlot() work on one position,
 * while refresh() takes none, and m_cells holds a view for each slot, null at first.
 */
#pragma once

#include <array>

#include "Hero/HeroManager.h"
#include "Hero/HeroTabPage.h"

class LegionItemView;

// The two deputies of a hero, and what they lend him.
class LegionTabNode : public HeroTabPage, public HeroObserver {
public:
    LegionTabNode() { fileName = "GameScene/NodeUI/HeroLegion"; }
    void onEnter() override;
    void setModel(int heroId) override;

    void onValuesChanged(int heroId) override;

protected:
    void initNode() override;

private:
    void choose(int pos);
    void refresh();
    void refreshSlot(const Hero& hero, int pos);

    int m_heroId = 0;
    std::array<LegionItemView*, 2> m_cells{};
};
