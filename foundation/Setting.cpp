/*
 * Resets the server settings and, on desktops, overlays them and g_setting with values from
 * developer.json.
 */
#include "Setting.h"

#include <nlohmann/json.hpp>

#include "platform/Files.h"

void readDeveloperSettings() {
    g_serverConfig = {};  // the update server may have changed values before the restart
    if (!isDesktop()) return;
    const auto json = Files::parse(Files::read("developer.json").value_or("{}"));
    if (!json.is_object()) return;
    // A key that the file lacks keeps its current value. For g_setting this can come from an
    // earlier call, because only g_serverConfig is reset above.
    const auto read = [&json](const char* name, auto& value) {
        if (json.contains(name)) json.at(name).get_to(value);
    };
    read("developerAccount", g_setting.developerAccount);
    read("developerPassword", g_setting.developerPassword);
    // The account above is read even without debug mode, while the switches and the login server
    // below need it.
    if (!g_setting.isDebug) return;
    read("isGuide", g_setting.isGuide);
    read("isCheckUpdate", g_setting.isCheckUpdate);
    read("innerUsed", g_setting.innerUsed);
    read("isWarTest", g_setting.isWarTest);
    read("isWarWithNetTest", g_setting.isWarWithNetTest);
    read("isNetTest", g_setting.isNetTest);
    read("isForEditor", g_setting.isForEditor);
    read("isVerbose", g_setting.isVerbose);
    read("testAccounts", g_setting.testAccounts);
    read("loginServerHost", g_serverConfig.loginServerHost);
    read("loginServerPort", g_serverConfig.loginServerPort);
}
