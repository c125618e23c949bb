#pragma once

#include "Scene.h"

// The health notice: the first scene, for two seconds.
class AntiAddictScene : public Scene {
public:
    void init() override;

private:
    void leave();
};
