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

    void onHeroInfoChanged(int heroId) override { refreshFor(heroId); }
    void onDeputyChanged(int) override { refresh(); }  // he may have become a deputy himself
    void onUpgradeStarLv(int heroId) override { refreshFor(heroId); }
    void onUpgradeQuality(int heroId) override { refreshFor(heroId); }
    void onUpgradeLevel(int heroId) override { refreshFor(heroId); }
    void onHeroReset(int) override { refresh(); }

protected:
    void initNode() override;

private:
    void choose(int pos);
    void refreshFor(int heroId);
    void refresh();
    void refreshSlot(const Hero& hero, int pos);

    int m_heroId = 0;
    std::array<LegionItemView*, 2> m_cells{};
};
