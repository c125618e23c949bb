/*
 * Registers an empty scene that listens to the application from onEnter() to onExit().
 */
#include "GameScene.h"

#include "Setting.h"
#include "platform/Application.h"
#include "platform/Log.h"

REGISTER_SCENE(GameScene, "GameScene");

const char* GameScene::getClass() {
    constexpr const char* kEditor = "GameEditor";
    return g_setting.isForEditor && Registry::find(kEditor) ? kEditor : "GameScene";
}

void GameScene::onEnter() {
    Scene::onEnter();
    Application::instance().addListener(*this);
    logLine("GameScene onEnter");
}

// Undoes onEnter() in reverse order, so the base class leaves last.
void GameScene::onExit() {
    Application::instance().removeListener(*this);
    Scene::onExit();
}
