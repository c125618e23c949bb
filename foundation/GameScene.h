#pragma once

#include "Scene.h"
#include "platform/Application.h"

// An empty scene. Tests and benchmarks open dialogs on it.
class GameScene : public Scene, public ApplicationListener {
public:
    // Returns the module path of this scene, or that of the map editor if `isForEditor` is set and the editor exists.
    // No code calls this function.
    static const char* getClass();
    void onEnter() override;
    void onExit() override;
    virtual void initUI() {}
};
