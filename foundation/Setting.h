#pragma once

#include <string>
#include <vector>

enum class Platform {
    Desktop,
    IosSimulator,
    Ios,
    Android
};

// Settings of the build. Developers can change most of them in data/developer.json. Without ./play --debug, the client
// reads only the developers' account there.
struct Setting {
    Platform platform = Platform::Desktop;
    bool isSingleServerZone = false;  // the package keeps its server zone while a store reviews it
    bool isDebug = false;             // ./play --debug: the login dialog and some keys help developers
    bool isGuide = false;             // a match during the tutorial ends with ShengZhiPanel
    bool isCheckUpdate = false;       // desktops, too, download updates before the sign-in
    bool innerUsed = false;           // the next sign-in through LoginUI uses the ids in g_serverConfig
    // Starts a simulated war without a server if isDebug is set: 1 legion war, 3 rescue war.
    int isWarTest = 0;
    // Opens a war map after the sign-in if isDebug is set: 1 legion war, 2 emperor war, 3 rescue war.
    int isWarWithNetTest = 0;
    bool isNetTest = false;
    bool isForEditor = false;
    bool isVerbose = false;  // shows the ids of items, heroes and reports, and changes of the bag and the diamonds
    bool isOpenMusic = true, isOpenSound = true;
    std::string macAddress;
    std::string developerAccount, developerPassword;
    std::vector<std::string> testAccounts;  // "account@game@channel"
};
inline Setting g_setting;

// The simulator for iOS counts as a desktop, too.
inline bool isDesktop() {
    return g_setting.platform == Platform::Desktop || g_setting.platform == Platform::IosSimulator;
}

// The address of the login server, and the ids of the channel and the game on desktops. The update server can change
// some of the values.
struct ServerConfig {
    std::string loginServerHost = "127.0.0.1";
    int loginServerPort = 7000;
    std::string channelId = "1001", gameId = "1";
    bool isAudit = false;  // a store is reviewing this version
    std::string censoring;
    bool isSdkNeedPrefix = false;
    int groupDefault = 0, groupIndex = 0, groupSep = 0, groupCount = 0;
};
inline ServerConfig g_serverConfig;

// True while a store reviews the version for iOS. Some features are hidden then.
inline bool isAuditVersion() { return g_setting.platform == Platform::Ios && g_serverConfig.isAudit; }

// Called at every start. Resets g_serverConfig and reads data/developer.json into both structs.
void readDeveloperSettings();
