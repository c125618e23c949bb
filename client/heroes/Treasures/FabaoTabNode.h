#pragma once

#include "Equip/CultivateTab.h"
#include "Treasures/FabaoManager.h"

// One way of growing the treasure that the dialog shows.
class FabaoTabNode : public CultivateTab {
public:
    // Shows the treasure as it is now, and nothing without one. What has grown flashes.
    void refresh() override;

protected:
    // `spacing`: between the lines that flash.
    FabaoTabNode(CultivatePanel& panel, const char* layout, const char* helpKey, float spacing)
        : CultivateTab(panel, layout, helpKey), m_spacing(spacing) {}

    // What grows in this tab, and how many values it brings.
    struct Figure {
        int step = 0;
        size_t values = 0;
    };
    virtual Figure setFabao(const Fabao& fabao) = 0;

    const Fabao* getFabao() const { return FabaoManager::instance().getFabao(m_panel.getChosenUid()); }
    // Else the player is told why not.
    static bool canGrow(bool isTop, const char* topKey, int lordLevel);

private:
    const float m_spacing;
    int64_t m_shownUid = 0;
    int m_shownStep = 0;
};
