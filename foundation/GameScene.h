#pragma once

#include "Scene.h"
#include "platform/Application.h"

// An empty scene, for what brings its own content.
class GameScene : public Scene, public ApplicationListener {
public:
    // The module path to make it from: the map editor of desktop builds takes its place.
    static const char* getClass();
    void onEnter() override;
    void onExit() override;
    virtual void initUI() {}
};
