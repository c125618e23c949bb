#pragma once

#include "View.h"
#include "World/WorldMapManager.h"

// Returns the name of the building's picture in data/art. Buildings grow at the levels 2 and 4. For the governor's
// mansion, this is a picture of the whole city.
std::string pictureOf(const WorldBuild& build);

// The inside of one of the player's cities, with its plots and buildings. A tap on a plot opens a dialog for building
// or upgrading.
class CityUI : public View {
public:
    explicit CityUI(int city) : m_city(city) {}
    void init() override;
    void onEnter() override;

    int getCityId() const { return m_city; }
    void refresh();

private:
    void letPeopleWalk();
    void refreshPlot(int pos);
    void refreshYield();
    void touch(int pos);

    const int m_city;
};
