#include "Tour.h"

#include <chrono>
#include <filesystem>
#include <set>
#include <thread>

#include "Chat/ChatManager.h"
#include "Dialog.h"
#include "Scene.h"
#include "platform/Application.h"
#include "platform/Device.h"
#include "platform/Label.h"
#include "platform/Log.h"

namespace {

constexpr float kFrame = 1 / 60.f;

// What a player does on his way, scene by scene, each as soon as it can be touched.
struct Step {
    const char* scene;
    const char* node;            // what he taps
    const char* mark = nullptr;  // a child that shows when it is done already
    const char* text = nullptr;  // he taps nothing but waits until the node shows this
    // In place of a tap, to the stand-in server: "pass 60" lets time pass. "restart" starts the client anew.
    const char* command = nullptr;
};
constexpr Step kSteps[] = {
    {"LoginScene", "LoginUI.m_csNode.login"},
    {"LoginScene", "SystemAnnouncePanel.m_csNode.confirmButton"},
    {"LoginScene", "m_csNode.argeeInfo.argee", "text"},
    {"LoginScene", "m_csNode.login"},
    {"CreateRoleScene", "m_csNode.random"},
    {"CreateRoleScene", "m_csNode.button"},
    // He raises his houses ...
    {"MenuScene", "m_csNode.click4"},
    {"MenuScene", "TerrBuildUpgradePanel.m_csNode.open.levelup"},
    {.scene = "MenuScene", .node = "sceneUI.build_queue.TerrBuildQueueView.m_csNode.mode3.name", .text = "民居"},
    {.scene = "MenuScene", .command = "pass 3600"},
    {.scene = "MenuScene", .node = "m_csNode.menuView4.m_csNode.title.level", .text = "4"},
    // ... and finds, an hour later, what they have yielded.
    {.scene = "MenuScene", .command = "away 3700"},
    {.scene = "MenuScene", .command = "restart"},
    {"LoginScene", "LoginUI.m_csNode.login"},
    {"LoginScene", "SystemAnnouncePanel.m_csNode.confirmButton"},
    {"LoginScene", "m_csNode.login"},
    {"MenuScene", "TerrOfflineIncomePanel.m_csNode.button"},
    {.scene = "MenuScene", .node = "m_csNode.menuView4.m_csNode.title.level", .text = "4"},
    {"MenuScene", "sceneUI.m_csNode.panel_btns.prop"},
    {"MenuScene", "DepotMainUI.m_csNode.close"},
    // His heroes make him a saint of the first level, whose box he opens.
    {"MenuScene", "sceneUI.m_csNode.saint_btns.saint"},
    {"MenuScene", "SaintUpgradePanel.m_csNode.closebg"},
    {"MenuScene", "sceneUI.m_csNode.saint_btns.saintBox"},
    {"MenuScene", "SaintBoxRewardPanel.m_csNode.scrollView.scrollNode0.button"},
    {.scene = "MenuScene", .node = "SaintBoxRewardPanel.m_csNode.scrollView.scrollNode0.level", .text = "3级"},
    {"MenuScene", "SaintBoxRewardPanel.m_csNode.closebg"},
    // What he has too much of is taken apart.
    {"MenuScene", "sceneUI.m_csNode.close_bg"},
    {"MenuScene", "sceneUI.m_csNode.panel_btns.huishou"},
    {"MenuScene", "RecyclePanel.m_csNode.group2"},
    {"MenuScene", "RecyclePanel.m_csNode.page.Hero2.auto"},
    {"MenuScene", "RecyclePanel.m_csNode.page.Hero2.action"},
    {"MenuScene", "RecyclePreviewPanel.m_csNode.confirm"},
    {.scene = "MenuScene", .node = "RecyclePanel.m_csNode.page.Hero2.soul", .text = "1000"},
};

bool canTouch(const Node* node) {
    if (!node || g_scene->isTouchLocked()) return false;
    for (const Node* n = node; n; n = n->getParent()) {
        if (!n->isVisible()) return false;
    }
    const Dialog* top = g_scene->getTopDialog();
    for (const Node* n = node; n && top; n = n->getParent()) {
        if (n == top) return top->takesTaps();
    }
    return !top;
}

void tap(Node& node) {
    Input& input = Application::instance().input();
    const Vec point = node.worldBox().getCenterXY();
    input.push(Input::Phase::Began, 0, point);
    Application::instance().frame(kFrame);
    input.push(Input::Phase::Ended, 0, point);
}

void obey(const std::string& command) {
    if (command == "restart")
        Application::instance().restart();
    else
        ChatManager::instance().onSendGmRequest(command);
}

}  // namespace

void savePicture(const std::string& file) {
    if (const auto folder = std::filesystem::path(file).parent_path(); !folder.empty())
        std::filesystem::create_directories(folder);
    Application::instance().savePicture(file);
    logLine("picture: " + file);
}

bool takeTour(const std::string& folder) {
    constexpr float kPause = 0.6f, kLongest = 240;
    int errors = 0;
    Device::setCrashReporter([&errors](const std::string&, const std::string&) { ++errors; });

    const Step* next = std::begin(kSteps);
    std::string scene;
    float shown = 0;  // since the scene came or was last touched
    for (float time = 0; time < kLongest && !Application::instance().quits(); time += kFrame) {
        Application::instance().frame(kFrame);
        // The server answers in its own time.
        std::this_thread::sleep_for(std::chrono::milliseconds(2));
        if (!g_scene) continue;
        if (scene != g_scene->getName()) {
            scene = g_scene->getName();
            shown = 0;
            // A lord who is there already is not made again.
            while (next != std::end(kSteps) && scene != next->scene &&
                   std::any_of(next, std::end(kSteps), [&](const Step& step) { return scene == step.scene; }))
                ++next;
        }
        const float before = std::exchange(shown, shown + kFrame);
        if (before < kPause && shown >= kPause) savePicture(folder + "/" + scene + ".png");
        if (next == std::end(kSteps) && shown > 2 * kPause) {
            savePicture(folder + "/" + scene + ".png");
            if (errors > 0) logLine(std::to_string(errors) + " errors were reported on the way");
            return errors == 0;
        }
        if (next == std::end(kSteps) || scene != next->scene || shown < kPause) continue;
        if (next->command) {
            obey(next->command);
            ++next;
            shown = 0;
            continue;
        }
        Node* node = g_scene->getChildByName(next->node);
        if (next->text) {
            const auto* label = dynamic_cast<const Label*>(node);
            if (label && label->getString() == next->text) ++next;
            continue;
        }
        if (!canTouch(node)) continue;
        if (const Node* mark = next->mark ? node->getChildByName(next->mark) : nullptr; mark && mark->isVisible()) {
            ++next;
            continue;
        }
        savePicture(folder + "/" + scene + "-" + std::to_string(next - std::begin(kSteps) + 1) + ".png");
        tap(*node);
        ++next;
        shown = 0;
    }
    savePicture(folder + "/end.png");
    logLine("the way ends in " + scene +
            (next != std::end(kSteps) ? std::string(", before ") + (next->command ?: next->node) : ""));
    return false;
}
