#pragma once

#include "NodeView.h"
#include "WarMap/GameMap.h"

// On the strip of the player's marches: where one goes, and when it is there.
class LegionMarchView : public NodeView {
public:
    explicit LegionMarchView(int64_t march) : m_march(march) { fileName = "LegionScene/NodeUI/LegionMarchingItem"; }
    int64_t getMarchId() const { return m_march; }

protected:
    void initNode() override;
    void refreshNode() override;

private:
    const int64_t m_march;
};

// Warns of those who march to a city of our legion: how many, and when the first is there. A tap shows the city.
class LegionMarchDangerView : public NodeView {
public:
    LegionMarchDangerView(GameMapType map, int city) : m_map(map), m_city(city) {
        fileName = "LegionScene/NodeUI/LegionDangerous";
    }
    int getCityId() const { return m_city; }
    void refreshNode() override;

protected:
    void initNode() override;

private:
    const GameMapType m_map;
    const int m_city;
};
