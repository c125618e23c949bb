#pragma once

#include "View.h"
#include "World/WorldMapManager.h"

// What stands on a plot, painted; for the governor's mansion the whole town.
const char* pictureOf(BuildType type);

// One of the player's towns from within: its plots, and what stands on them. A touch builds, or raises what is there.
class CityUI : public View {
public:
    explicit CityUI(int city) : m_city(city) {}
    void init() override;
    void onEnter() override;

    int getCityId() const { return m_city; }
    void refresh();

private:
    void refreshPlot(int pos);
    void refreshYield();
    void touch(int pos);

    const int m_city;
};
