#pragma once

#include "Scene.h"

// The health notice: the first scene, for two seconds.
class AntiAddictScene : public Scene {
public:
    void init() override;
    void update(float dt) override;

private:
    void leave();
    float m_elapsed = 0;
    bool m_isRunning = true;
};
