#include <set>

#include "LoadingScene.h"
#include "Net/Socket.h"
#include "Player/GamePlayer.h"
#include "Player/InitData.h"
#include "RedDot/RedDotManager.h"
#include "Sdk/SdkManager.h"
#include "Setting.h"
#include "platform/Audio.h"
#include "platform/Files.h"
#include "proto/Player.pb.h"

// The loading screen between the role login and the game. It shows how much of the initial data has arrived.
class InitDataScene : public LoadingScene {
public:
    void init() override;
    void onEnter() override;
    void update(float dt) override;

protected:
    // Shows the cover at once. After the login, it stays until the home screen has loaded, so it doesn't just flash up.
    void draw(Renderer&, const DrawState&) override {}

private:
    void onInitDataFinish();
    std::set<int> m_awaited;  // numbers of the messages that haven't arrived yet
    size_t m_total = 0;
};
REGISTER_SCENE(InitDataScene, "Login.InitDataScene");

void InitDataScene::init() {
    LoadingScene::init();
    RedDotManager::instance().initRedDots();
    // The progress bar counts these messages of the server. On phones, the reply to onPushJPushIDToServerRequest()
    // counts, too.
    m_awaited = {10202, 10200, 11700, 10600, 10400, 10700, 10801, 10900, 11001,
                 10301, 11200, 11212, 10208, 11900, 11800, 12005, 12000, 12200};
    if (g_setting.platform != Platform::Desktop) m_awaited.insert(10007);
    m_total = m_awaited.size();
    for (const int command : m_awaited) listen(command, [this, command] { m_awaited.erase(command); });
    listen<msg::msgs10203>([this](const auto&) { onInitDataFinish(); });
}

void InitDataScene::onEnter() {
    constexpr float kPatience = 60;
    LoadingScene::onEnter();
    need("LoadingLayout").setLocalZOrder(0);
    // If the initial data doesn't arrive within this time, the client closes the connection, and the player can log in
    // again.
    setTimer(kPatience, [] { Socket::instance().giveUp(); }, "init_data");
}

void InitDataScene::onInitDataFinish() {
    const std::string kFolder = "sounds";
    SdkManager::instance().onPushJPushIDToServerRequest();
    EventDispatcher::instance().dispatcher(init_data_finish);
    // Music ("Bg_…") isn't preloaded, because it is read during playback.
    for (const std::string& file : Files::list(kFolder)) {
        const std::string sound = file.substr(kFolder.size() + 1);
        if (sound.ends_with(".mp3") && !sound.starts_with("Bg_")) Audio::preload(sound);
    }
    setTimer(0.5f, [] { GamePlayer::instance().onGameDataLoadFinishNotify(); }, "init_data");
}

void InitDataScene::update(float) {
    showProgress(1 - static_cast<float>(m_awaited.size()) / static_cast<float>(m_total));
}
