#pragma once

#include <string>

// The switches of a build. Developers change them in data/settings.json, which release builds neither ship nor read.
struct Setting {
    bool isDebug = false;
    bool isGuide = false;        // the tutorial runs
    bool isCheckUpdate = false;  // desktop builds update their resources before the sign-in too
    bool innerUsed = false;      // the next developer sign-in takes its channel from the server configuration
    int isWarTest = 0;           // 1 legion map, 2 emperor map, 3 rescue map
    int isWarWithNetTest = 0;
    bool isNetTest = false;
    bool isForEditor = false;
    bool isOpenMusic = true, isOpenSound = true;
    std::string macAddress;
    std::string developerAccount, developerPassword;
};
inline Setting g_setting;
