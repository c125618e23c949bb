#include "Login/ReloginUI.h"

#include "Login/LoginManager.h"
#include "Serialize.h"
#include "platform/Label.h"

REGISTER_DIALOG(ReloginUI, "Login.ReloginUI");

void ReloginUI::initNode() {
    // A request may have locked the touches, and its reply will never arrive.
    if (g_scene) g_scene->unlockTouch();
    need("login").setTouch(
        {.onEnded = [](const Touch&) { LoginManager::instance().switchAccount(); }, .isScale = false});
}

void ReloginUI::setToConnectLost() { need<Label>("reason").setString(Serialize::text("Login_connectLost")); }
