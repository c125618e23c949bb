#pragma once

#include "View.h"

class TerrRobber;

// A group of bandits on the map of the territory. A tap opens their dialog.
class TerrRobberView : public View {
public:
    struct Args {
        int posId = 0;
        bool isBoss = false;
    };
    explicit TerrRobberView(Args args) : m_args(args) {}
    void init() override;
    // False if the bandits have left or another kind of bandits has taken their place.
    bool isUpToDate() const;

    // Creates the figures of the men and the red ellipse below them.
    static std::shared_ptr<Node> createMen(const TerrRobber& robber, float scale = 1);

private:
    const TerrRobber* getRobber() const;

    const Args m_args;
    int m_robberId = 0;
};
