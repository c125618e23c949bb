#include "Login/LoginManager.h"
#include "Scene.h"
#include "Setting.h"
#include "platform/Random.h"

// For developers: signs in with a random test account and enters the selected server, without any input.
class TestLoginScene : public Scene, public LoginObserver {
public:
    void init() override;
    void onEnter() override;
    void onLoginLoginServer(int errorCode) override;
};
REGISTER_SCENE(TestLoginScene, "Login.TestLoginScene");

void TestLoginScene::init() {
    Scene::init();
    loadLayout("GameScene/NodeUI/JianKangScene");
}

void TestLoginScene::onEnter() {
    observe(LoginManager::instance());
    const auto& accounts = g_setting.testAccounts;
    if (!g_setting.isDebug || accounts.empty()) return;
    const std::string& id = randomOf(accounts);
    // The format is "account@game@channel". The account can contain "@", so the search starts at the end.
    const size_t channel = id.rfind('@'), game = channel == std::string::npos ? channel : id.rfind('@', channel - 1);
    if (game == std::string::npos) return;
    LoginManager::instance().onLoginLoginServerRequest({.sdkuid = id.substr(0, game),
                                                        .gameId = id.substr(game + 1, channel - game - 1),
                                                        .loginChannel = id.substr(channel + 1),
                                                        .password = g_setting.developerPassword,
                                                        .ip = "127.0.0.1"});
}

void TestLoginScene::onLoginLoginServer(int errorCode) {
    const auto server = LoginManager::instance().getLoginServer();
    if (errorCode <= 0 && server) LoginManager::instance().onLoginGameServerRequest(server->getId());
}
