/*
 * Installs the hooks for errors, texts and doors, then starts the settings, the channel and the
 * managers inside guarded(), whose result tells whether the client can run.
 */
#include "Main.h"

#include "Base/Singleton.h"
#include "GameChannel.h"
#include "LogError.h"
#include "Managers.h"
#include "Scene.h"
#include "Serialize.h"
#include "Setting.h"
#include "UI/ViewUtil.h"
#include "platform/Files.h"
#include "platform/Layout.h"
#include "platform/Log.h"
#include "platform/Widgets.h"

bool startClient() {
    setErrorHandler([](std::string_view text) { logError(text); });
    Layout::setTexts([](const std::string& key) { return Serialize::find(key); });
    Layout::setDoors(ViewUtil::makeDoor);
    return guarded([] {
        Button::setClaimCaption(Serialize::text("Activity_take"));
        readDeveloperSettings();
        GameChannel::init();
        initManagers();
    });
}

void stopClient() {
    // g_scene is cleared first, so that code which checks it, such as the unlocking in Socket,
    // skips the scene from here on.
    g_scene = nullptr;
    Scene::clearShared();
    Run::end();
}
