#pragma once

#include "Territory/TerritoryManager.h"
#include "View.h"

// The figure of bandits on the map of the territory.
class TerrRobberView : public View {
public:
    struct Args {
        TerrRobber robber;
    };
    explicit TerrRobberView(Args args) : m_robber(args.robber) {}
    void init() override;

private:
    TerrRobber m_robber;
};
