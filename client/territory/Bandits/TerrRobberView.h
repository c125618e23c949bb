#pragma once

#include "View.h"

class TerrRobber;

// The figure of bandits on the map of the territory; a tap leads to them.
class TerrRobberView : public View {
public:
    struct Args {
        int posId = 0;
        bool isBoss = false;
    };
    explicit TerrRobberView(Args args) : m_args(args) {}
    void init() override;
    // Whether those whom it shows are still there.
    bool isUpToDate() const;

    // The men on their ground, around their middle.
    static std::shared_ptr<Node> createMen(const TerrRobber& robber, float scale = 1);

private:
    const TerrRobber* getRobber() const;

    const Args m_args;
    int m_robberId = 0;
};
