#pragma once

#include <memory>

#include "Login/LoginManager.h"
#include "Login/ResourceUpdate.h"
#include "Scene.h"

// The first screen with something to do: new content arrives, the player consents, signs in, picks a server and enters.
class LoginScene : public Scene, public LoginObserver, public ResourceUpdateListener {
public:
    void init() override;
    void onEnter() override;

    void onLoginLoginServer(int errorCode) override;
    // Without a server: the one that the login manager selected.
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
    bool m_isReady = false;  // a server is known and shown
    std::shared_ptr<LoginServer> m_server;
    std::unique_ptr<ResourceUpdate> m_update;
};
