#pragma once

#include <set>

#include "LoadingScene.h"

// Between the role login and the game: it counts the initial data as it arrives.
class InitDataScene : public LoadingScene {
public:
    void init() override;
    void onEnter() override;
    void update(float dt) override;

private:
    void onInitDataFinish();
    std::set<int> m_awaited;  // commands
    size_t m_total = 0;
};
