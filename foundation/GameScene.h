#pragma once

#include "Scene.h"
#include "platform/Application.h"

// An empty scene, to which other code adds the content.
class GameScene : public Scene, public ApplicationListener {
public:
    // Returns the module path of the scene to open. This is the map editor if `isForEditor` is set and the editor
    // exists.
    static const char* getClass();
    void onEnter() override;
    void onExit() override;
    virtual void initUI() {}
};
