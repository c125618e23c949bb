#pragma once

#include "Map/WarMap.h"
#include "View.h"

// On the strip of the player's marches: where one goes, and when it is there.
class LegionMarchView : public View {
public:
    explicit LegionMarchView(int64_t march = 0) : m_march(march) {}
    void onEnter() override;
    int64_t getMarchId() const { return m_march; }

private:
    void refresh();
    int64_t m_march;
};

// Warns of those who march to a city of our legion: how many, and when the first is there. A tap shows the city.
class LegionMarchDangerView : public View {
public:
    explicit LegionMarchDangerView(int city = 0) : m_city(city) {}
    void onEnter() override;
    int getCityId() const { return m_city; }
    void refresh();

private:
    int m_city;
};
