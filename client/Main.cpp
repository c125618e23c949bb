#include "Main.h"

#include "Base/Singleton.h"
#include "LogError.h"
#include "Managers.h"
#include "Scene.h"
#include "platform/Log.h"

void startClient() {
    setErrorHandler([](std::string_view text) { logError(text); });
    initManagers();
}

void stopClient() {
    g_scene = nullptr;
    Run::end();
}
