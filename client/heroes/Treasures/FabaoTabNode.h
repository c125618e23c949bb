#pragma once

#include "Equip/CultivateTab.h"
#include "Treasures/FabaoManager.h"

// Base class of the tabs in FabaoCultivatePanel. Each tab improves the chosen treasure in one way.
class FabaoTabNode : public CultivateTab {
public:
    // Shows the chosen treasure. The tab is hidden if there is none. The attributes flash if the level, degree or star
    // that this tab raises has grown since the last call.
    void refresh() override;

protected:
    // `spacing` is the distance between the lines that flash.
    FabaoTabNode(CultivatePanel& panel, const char* layout, const char* helpKey, float spacing)
        : CultivateTab(panel, layout, helpKey), m_spacing(spacing) {}

    // The current level, degree or star, and the number of attributes that flash when it rises.
    struct Figure {
        int step = 0;
        size_t values = 0;
    };
    virtual Figure setFabao(const Fabao& fabao) = 0;

    const Fabao* getFabao() const { return FabaoManager::instance().getFabao(m_panel.getChosenUid()); }
    // Returns true if the treasure isn't at the top and the lord's level is high enough. Otherwise, a tip tells the
    // player the reason.
    static bool canGrow(bool isTop, const char* topKey, int lordLevel);

private:
    const float m_spacing;
    int64_t m_shownUid = 0;
    int m_shownStep = 0;
};
