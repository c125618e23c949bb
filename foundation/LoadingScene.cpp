#include "LoadingScene.h"

#include <algorithm>
#include <cmath>

#include "Dialog.h"
#include "Net/Socket.h"
#include "Serialize.h"
#include "Setting.h"
#include "UI/PopDialogManager.h"
#include "platform/Audio.h"
#include "platform/Clock.h"
#include "platform/Files.h"
#include "platform/Label.h"
#include "platform/Layout.h"
#include "platform/Log.h"
#include "platform/Random.h"
#include "platform/Renderer.h"
#include "platform/Sprite.h"
#include "platform/Widgets.h"

namespace {
constexpr int kAboveAll = 0xfffff;

std::string randomHint() {
    std::vector<std::string> hints;
    for (int i = 1; const std::string* hint = Serialize::find("UI_loading_hint" + std::to_string(i)); ++i)
        hints.push_back(*hint);
    return hints.empty() ? "" : randomOf(hints);
}
}  // namespace

LoadingScene::LoadingScene() {
    setType(SceneType::kLoadingScene);
    scheduleUpdate();
}

void LoadingScene::onEnter() {
    m_layout = Layout::load("MenuScene/NodeUI/LoadingScene");
    m_layout->setName("LoadingLayout");
    m_begin = Clock::steady();
    addChild(m_layout, kAboveAll);

    // The type of the scene decides which picture is shown.
    auto& background = m_layout->need<Sprite>("bg");
    background.setImage("LoginScene/loading" + std::to_string(2 - static_cast<int>(getType()) % 2) + ".jpg");
    background.setTouch({.isScale = false});  // blocks touches on the scene below
    for (const char* child : {"btn", "select", "tishi"}) {
        if (Node* node = m_layout->find(child)) node->setVisible(false);
    }
    showProgress(0);
    Audio::playMusic("Bg_Main.mp3");
    // If the connection is lost, the dialog for signing in again must be above the cover.
    listen(connect_lost, [this] {
        if (m_layout) m_layout->setLocalZOrder(0);
    });

    if (!isAuditVersion()) {
        m_layout->need<Label>("progress.text").setString(randomHint());
        m_layout->need("progress.text1").setVisible(false);
        return;
    }
    for (const char* child : {"zhuangshi1", "zhuangshi2", "bg", "bar", "state", "light"})
        m_layout->need("progress").need(child).setVisible(false);
    if (Files::exists("Audit/zhuanquan.png")) {
        auto& spinner = m_layout->add(std::make_shared<Sprite>("Audit/zhuanquan.png"));
        spinner.setPlacement({});
        spinner.setScale(0.3f);
        spinner.setColor({0, 255, 0});
        spinner.runAction(repeatForever(rotateBy(2.5f, 360)));
    }
}

bool LoadingScene::isPatient() const { return Clock::steady() - m_begin < 0.8; }

void LoadingScene::draw(Renderer& renderer, const DrawState&) {
    if ((m_layout || m_cover) && isPatient()) renderer.keepPicture();
}

void LoadingScene::onExit() {
    Scene::onExit();
    Audio::stopMusic();
}

void LoadingScene::update(float dt) {
    constexpr float kPatience = 60;
    const Dialog* dialog = getTopDialog();
    const bool isOpening = dialog ? !dialog->hasAppeared() : hasDelayDialog();
    if (m_cover && !(isOpening && isPatient())) std::exchange(m_cover, nullptr)->removeFromParent();
    if (m_tasks.empty()) return;
    if (m_index == m_tasks.size()) return loadFinish();
    LoadingTask& task = *m_tasks[m_index];
    guarded([&task] { task.execute(); });  // a step that throws isn't repeated
    if (!task.isFinish()) {
        // If the server doesn't reply for a long time, the connection is closed, so that the player can sign in again.
        const bool wasPatient = m_waited < kPatience;
        m_waited += dt;
        if (wasPatient && m_waited >= kPatience) Socket::instance().giveUp();
        return;
    }
    updateProgress();
    m_waited = 0;
    ++m_index;
}

void LoadingScene::updateProgress() {
    showProgress(static_cast<float>(m_index + 1) / static_cast<float>(m_tasks.size()));
}

void LoadingScene::showProgress(float share) {
    if (!m_layout) return;
    share = std::clamp(share, 0.f, 1.f);
    Node& progress = m_layout->need("progress");
    progress.need<ProgressBar>("bar").setPercent(share * 100);
    progress.need<Label>("state").setString(std::to_string(static_cast<int>(std::floor(share * 100 + 0.001f))) + "%");
    const Rect frame = progress.need("bg").getBoundingBox();
    progress.need("light").setPositionX(frame.x + frame.width * share);
}

void LoadingScene::loadFinish() {
    unlockTouch();
    if (m_layout) {
        m_cover = std::exchange(m_layout, nullptr);
        m_cover->removeAllChildren();
        m_cover->setTouch({.isScale = false});  // no click reaches what the player doesn't see yet
        m_begin = Clock::steady();
    }
    m_tasks.clear();
    m_index = 0;
    PopDialogManager::showSoon();
}
