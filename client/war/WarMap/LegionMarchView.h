#pragma once

#include "NodeView.h"
#include "shared/war/GameMap.h"

// A row in the small list of the player's marches beside the map: target and remaining time.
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

// Warns of enemies who march to a city of our legion. The view shows the number of marches and the time until the first
// arrives. A tap moves the map to the city.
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
