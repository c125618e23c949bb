#include <fmt/printf.h>
#include <algorithm>
#include <memory>
#include <nlohmann/json.hpp>

#include "GameSetting.h"
#include "Login/LoginManager.h"
#include "Login/ResourceUpdate.h"
#include "Login/ServerListPanel.h"
#include "Login/SystemAnnouncePanel.h"
#include "Scene.h"
#include "Sdk/SdkManager.h"
#include "Serialize.h"
#include "Setting.h"
#include "UI/ConfirmBox.h"
#include "Util/Record.h"
#include "platform/Application.h"
#include "platform/Audio.h"
#include "platform/Device.h"
#include "platform/Files.h"
#include "platform/Sprite.h"
#include "platform/Widgets.h"

// The login screen. It updates the game's content, asks for consent to the user agreement, signs the account in and
// lets the player choose a server.
class LoginScene : public Scene, public LoginObserver, public ResourceUpdateListener {
public:
    void init() override;
    void onEnter() override;

    void onLoginLoginServer(int errorCode) override;
    // Shows the server. Without an argument, it shows the server that LoginManager has selected.
    void updateServerInfo(std::shared_ptr<LoginServer> server = nullptr);

    // --- the update of the game's content
    void onInvalidVersion(const std::string& address) override;
    void onConfigLost() override;
    void onNewVersion(int64_t totalSize) override;
    void onDownloadStart() override;
    void onDownloading(const Progress& progress) override;
    void onUnzipStart(const std::string& file) override;
    void onUnziping(const Progress& progress) override;
    void onFileLost(const std::string& file) override;
    void onUpdateFinish(bool hasNewContent) override;

private:
    void start();
    void initControls();
    void enterGame();
    void showConsent();
    void beginStep(const std::string& step);
    void showProgress(const std::string& step, float share, const std::string& text);

    bool m_hasConsent = false;
    bool m_isReady = false;  // a server is selected and shown
    std::shared_ptr<LoginServer> m_server;
    std::unique_ptr<ResourceUpdate> m_update;
};
REGISTER_SCENE(LoginScene, "Login.LoginScene");

namespace {
constexpr const char* kConsentFile = "account_argee";
constexpr const char* kFallbackUpdateSite = "https://update-fallback.example.invalid/root";

// Uses the pictures from the "Audit" folders where they exist. They are for the reviewers of an app store.
void showReviewPictures() {
    constexpr const char* kFolder = "/Audit";
    const std::vector<std::string> usual = Files::searchPaths();
    if (usual.empty() || usual.front().ends_with(kFolder)) return;
    std::vector<std::string> folders;
    for (const std::string& folder : usual) folders.push_back(folder + kFolder);
    folders.insert(folders.end(), usual.begin(), usual.end());
    Files::setSearchPaths(std::move(folders));
    TextureCache::removeUnused();
}

double megabytes(int64_t bytes) { return static_cast<double>(bytes) / 1024 / 1024; }
void restartClient() { Application::instance().restart(); }
}  // namespace

void LoginScene::init() {
    Scene::init();
    Node& layout = loadLayout("LoginScene/NodeUI/LoginScene");
    layout.setOpacity(0);
    layout.runAction(fadeIn(0.3f));
    layout.need<Label>("progress.state").setString(Serialize::text("Login_update_prepare"));
    for (const char* child : {"isbn", "selectZone", "switchAccount", "progress", "SystemPopup", "logo"})
        layout.need(child).setVisible(false);
    m_hasConsent = Record::valueOr(Files::loadRecord(kConsentFile), "argee", 0) > 0;
    showConsent();
}

void LoginScene::onEnter() {
    Audio::playMusic("Bg_Main.mp3");
    if (!isDesktop() || g_setting.isCheckUpdate)
        m_update = std::make_unique<ResourceUpdate>(*this);
    else
        start();
}

// Called when the check for new content has finished, or at once if it is switched off. From now on the player can sign
// in.
void LoginScene::start() {
    m_update.reset();
    if (isAuditVersion()) showReviewPictures();
    observe(LoginManager::instance());
    initControls();
    setTimer(0.3f, [] { SdkManager::instance().login(); });
    updateServerInfo();
}

void LoginScene::initControls() {
    Node& layout = *m_csNode;
    layout.need("login").onTap([this] { enterGame(); });
    layout.need("selectZone.changeBtn").onTap([this] {
        openDialog<ServerListPanel>({.selectHandler = [this](auto server) { updateServerInfo(server); }});
    });
    layout.need("SystemPopup").onTap([] { LoginManager::instance().onSystemAnnouncementRequest(); });
    layout.need("argeeInfo.argee").onTap([this] {
        m_hasConsent = !m_hasConsent;
        showConsent();
        Files::saveRecord(kConsentFile, {{"argee", m_hasConsent ? 100000 : 0}});
    });
    layout.need("argeeInfo.yonghu").onTap([this] { openDialog<SystemTips>({.type = 1}); });
    layout.need("argeeInfo.yingsi").onTap([this] { openDialog<SystemTips>({.type = 2}); });
    layout.need("bg").setTouch({.onEnded = [](const Touch&) { SdkManager::instance().login(); }, .isScale = false});
}

void LoginScene::showConsent() { need("argeeInfo.argee.text").setVisible(m_hasConsent); }

void LoginScene::enterGame() {
    if (!m_hasConsent) {
        showTipByKey("Login_agreeFirst");
    } else if (!m_isReady) {
        SdkManager::instance().login();
    } else if (m_server->getState() == ServerState::kMaintenance) {
        showTipByKey("Login_maintenance");
    } else {
        if (isAuditVersion()) Device::call("showPrivacyStatementView");
        LoginManager::instance().onLoginGameServerRequest(m_server->getId());
    }
}

void LoginScene::onLoginLoginServer(int errorCode) {
    if (errorCode == 0) updateServerInfo();
}

void LoginScene::updateServerInfo(std::shared_ptr<LoginServer> server) {
    if (!server) server = LoginManager::instance().getLoginServer();
    Node& zone = need("selectZone");
    m_isReady = server != nullptr;
    zone.setVisible(m_isReady);
    need("SystemPopup").setVisible(m_isReady && !isAuditVersion());
    if (!server) return;
    m_server = server;
    zone.need<Label>("area").setString(Serialize::format("Login_servers_area", server->getIndexInGroup()));
    zone.need<Label>("name").setString(server->getName());
    showServerState(zone.need<Sprite>("state"), server->getState());
}

// ---------------------------------------------------------------- new content

void LoginScene::showProgress(const std::string& step, float share, const std::string& text) {
    Node& progress = need("progress");
    progress.setVisible(true);
    progress.need<Label>("state").setString(step);
    progress.need<Label>("text").setString(text);
    auto& bar = progress.need<ProgressBar>("bar");
    bar.setPercent(share * 100);
    const Rect box = bar.getBoundingBox();
    progress.need("light").setPositionX(box.x + box.width * share);
}

void LoginScene::onInvalidVersion(const std::string& address) {
    if (address.empty()) {
        openDialog<ConfirmBox>({.tips = Serialize::text("Login_update_maintenance")});
        return;
    }
    openDialog<ConfirmBox>({
        .tips = Serialize::text("Login_update_invalid"),
        .onConfirm =
            [address] {
                ResourceUpdate::removeContent();
                Device::openUrl(address);
                SdkManager::instance().exit();
            },
    });
}

void LoginScene::onConfigLost() {
    // After three failures in a row, the client tries another update site. After five failures it returns to the first
    // one.
    GameSetting& settings = GameSetting::instance();
    int failures = settings.getNumber("UpdateServerSiteFail") + 1;
    if (failures == 3) settings.set("UpdateServerSite", kFallbackUpdateSite);
    if (failures > 4) {
        failures = 0;
        settings.remove("UpdateServerSite");
    }
    settings.set("UpdateServerSiteFail", failures);
    settings.save();
    openDialog<ConfirmBox>({.tips = Serialize::text("Login_update_siteFail"), .onConfirm = restartClient});
}

void LoginScene::onNewVersion(int64_t totalSize) {
    closeAllDialog();
    openDialog<ConfirmBox>({.tips = Serialize::format("Login_update_new", std::max(0.01, megabytes(totalSize))),
                            .onConfirm = [this] { m_update->startDownload(); }});
}

void LoginScene::beginStep(const std::string& step) {
    m_isReady = false;
    need("login").setVisible(false);
    need("selectZone").setVisible(false);
    showProgress(step, 0, "0%");
}

void LoginScene::onDownloadStart() { beginStep(Serialize::text("Login_update_download")); }

void LoginScene::onDownloading(const Progress& progress) {
    showProgress(Serialize::format("Login_update_downloading", progress.file, progress.number, progress.count),
                 progress.share(),
                 fmt::sprintf("%.1f%%  (%.1f/%.1fM)", progress.share() * 100, megabytes(progress.done),
                              megabytes(progress.total)));
}

void LoginScene::onUnzipStart(const std::string&) { beginStep(Serialize::text("Login_update_unzip")); }

void LoginScene::onUnziping(const Progress& progress) {
    showProgress(Serialize::format("Login_update_unzipping", progress.file, progress.number, progress.count),
                 progress.share(), fmt::sprintf("%.1f%%", progress.share() * 100));
}

void LoginScene::onFileLost(const std::string& file) {
    if (getDialog<ConfirmBox>()) return;
    openDialog<ConfirmBox>({.tips = Serialize::format("Login_update_fileLost", file), .onConfirm = restartClient});
}

void LoginScene::onUpdateFinish(bool hasNewContent) {
    GameSetting& settings = GameSetting::instance();
    settings.remove("UpdateServerSite");
    settings.set("UpdateServerSiteFail", 0);
    settings.save();
    if (hasNewContent) return restartClient();
    need("progress").setVisible(false);
    need("login").setVisible(true);
    // onUpdateFinish() is called by m_update, and start() deletes m_update. So start() must run later.
    Application::instance().post([weak = weak_from_this(), this] {
        if (weak.lock()) start();
    });
}
