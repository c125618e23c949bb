#include "Login/LoginUI.h"
#include "Scene.h"
#include "Setting.h"
#include "Tools/GameMapUtil.h"

// The first scene after the start. It shows the health notice for two seconds.
class AntiAddictScene : public Scene {
public:
    void init() override;

private:
    void leave();
};
REGISTER_SCENE(AntiAddictScene, "Login.AntiAddictScene");

void AntiAddictScene::init() {
    Scene::init();
    loadLayout("GameScene/NodeUI/JianKangScene");
    setTimer(2, [this] { leave(); });
}

void AntiAddictScene::leave() {
    if (!g_setting.isDebug || (!g_setting.isWarWithNetTest && !g_setting.isWarTest))
        return switchScene("Login.LoginScene");
    if (!g_setting.isWarWithNetTest) return GameMapUtil::getTestor(static_cast<GameMapType>(g_setting.isWarTest), true);
    // The setting isWarWithNetTest is for developers of the war maps. With this setting, the client signs in and enters
    // a server without any input.
    openDialog<LoginUI>().login();
    setTimer(
        0.5f,
        [] {
            if (const auto server = LoginManager::instance().getLoginServer())
                LoginManager::instance().onLoginGameServerRequest(server->getId());
        },
        "login_action1");
}
