#pragma once

#include <string>
#include <vector>

enum class Platform {
    Desktop,
    IosSimulator,
    Ios,
    Android
};

// The switches of a build. Developers change them in data/developer.json, which phones neither get nor read.
struct Setting {
    Platform platform = Platform::Desktop;
    bool isSingleServerZone = false;  // a package with one zone for all its servers
    bool isDebug = false;
    bool isGuide = false;        // the tutorial runs
    bool isCheckUpdate = false;  // desktop builds update their resources before the sign-in too
    bool innerUsed = false;      // the next developer sign-in takes its channel from the server configuration
    int isWarTest = 0;           // 1 legion map, 2 emperor map, 3 rescue map
    int isWarWithNetTest = 0;
    bool isNetTest = false;
    bool isForEditor = false;
    bool isVerbose = false;  // ids are shown, and each change of what the lord owns
    bool isOpenMusic = true, isOpenSound = true;
    std::string macAddress;
    std::string developerAccount, developerPassword;
    std::vector<std::string> testAccounts;  // "account@game@channel"
};
inline Setting g_setting;

// Phones sign in and pay through the publisher's plug-in; desktops and simulators do without.
inline bool isDesktop() {
    return g_setting.platform == Platform::Desktop || g_setting.platform == Platform::IosSimulator;
}

// Where the client signs in, and as which package. The update server may change some of it.
struct ServerConfig {
    std::string loginServerHost = "127.0.0.1";
    int loginServerPort = 7000;
    std::string channelId = "1001", gameId = "1";
    bool isAudit = false;  // a build under a store's review
    std::string censoring;
    bool isSdkNeedPrefix = false;
    int groupDefault = 0, groupIndex = 0, groupSep = 0, groupCount = 0;
};
inline ServerConfig g_serverConfig;

// What a store's reviewers shall not see is hidden then.
inline bool isAuditVersion() { return g_setting.platform == Platform::Ios && g_serverConfig.isAudit; }

// At every start: reads data/developer.json over both, where developers work.
void readDeveloperSettings();
