#include "Main.h"

#include "Base/Singleton.h"
#include "LogError.h"
#include "Managers.h"
#include "Scene.h"
#include "Serialize.h"
#include "platform/Layout.h"
#include "platform/Log.h"

void startClient() {
    setErrorHandler([](std::string_view text) { logError(text); });
    Layout::setTexts([](const std::string& key) { return Serialize::find(key); });
    initManagers();
}

void stopClient() {
    g_scene = nullptr;
    Scene::clearShared();
    Run::end();
}
