#include "Road.h"

#define ASIO_STANDALONE
#include <fmt/format.h>
#include <algorithm>
#include <asio.hpp>
#include <chrono>
#include <filesystem>
#include <fstream>
#include <nlohmann/json.hpp>
#include <set>
#include <sstream>
#include <stdexcept>
#include <thread>

#include "Chat/ChatManager.h"
#include "Dialog.h"
#include "Fight/StageFailedPanel.h"
#include "Hero/HeroManager.h"
#include "Home/MenuScene.h"
#include "Login/LoginManager.h"
#include "Net/Socket.h"
#include "Setting.h"
#include "Transcript.h"
#include "Unlocks/FunctionMainPanel.h"
#include "Util/NodeUtil.h"
#include "Util/Text.h"
#include "World/WorldScene.h"
#include "platform/Application.h"
#include "platform/Clock.h"
#include "platform/Device.h"
#include "platform/Files.h"
#include "platform/Layout.h"
#include "platform/LayoutCheck.h"
#include "platform/Log.h"
#include "platform/NodeTree.h"
#include "platform/Random.h"
#include "platform/Widgets.h"
#include "proto/Chat.pb.h"

namespace {

constexpr float kFrame = 1 / 60.f;
constexpr std::string_view kLayout = "layout:";
constexpr float kLoading = 60;  // in seconds; a scene can take long to load on a busy machine

// The empty scene on which signIn() begins, because signIn() needs no login dialogs.
class RoadStart : public Scene {};

// Collects the visible texts of a node.
void readTexts(const Node& node, std::vector<std::string>& texts) {
    if (!node.isVisible()) return;
    if (const auto* label = dynamic_cast<const Label*>(&node)) texts.push_back(label->getShownText());
    for (const auto& child : node.getChildren()) readTexts(*child, texts);
}

bool matches(std::string_view pattern, std::string_view text) {
    if (pattern.empty()) return text.empty();
    if (pattern[0] != '*') return !text.empty() && pattern[0] == text[0] && matches(pattern.substr(1), text.substr(1));
    for (size_t i = 0; i <= text.size(); ++i) {
        if (matches(pattern.substr(1), text.substr(i))) return true;
    }
    return false;
}

// Collects the paths of all nodes with a red dot, even those of hidden buttons.
void readRedDots(const Node& node, std::string& paths) {
    if (hasRedDot(node)) paths += " " + node.getPath();
    for (const auto& child : node.getChildren()) readRedDots(*child, paths);
}

std::string nameOf(const Node& node) {
    const std::string path = node.getPath();
    return path.empty() ? "a node without a name" : path;
}

std::shared_ptr<Node> loadWithSamples(const std::string& layout) {
    const Layout::Samples samples;
    return Layout::load(layout);
}

// Keeps the clocks of the client and the game server of a road in step: both advance by one frame at a time. pass()
// returns when the server has advanced, too. A server without this connection runs in real time, and then the client
// does, too.
class SharedTime {
public:
    SharedTime() {
        asio::error_code error;
        m_server.connect(Files::writablePath() + "/Server/beat", error);
        if ((m_isShared = !error)) Clock::freeze(Clock::now());
    }
    ~SharedTime() {
        if (!m_isShared) return;
        Clock::unfreeze();
        Application::instance().input().reset();  // the times of its clicks are in the future now
    }
    bool isShared() const { return m_isShared; }
    void pass(double seconds) {
        if (!m_isShared) return;
        Clock::advance(seconds);
        asio::write(m_server, asio::buffer(&seconds, sizeof seconds));
        asio::read(m_server, asio::buffer(&seconds, sizeof seconds));
    }

private:
    asio::io_context m_io;
    asio::local::stream_protocol::socket m_server{m_io};
    bool m_isShared = false;
};

double wallSeconds() {
    return std::chrono::duration<double>(std::chrono::steady_clock::now().time_since_epoch()).count();
}

// With this environment variable, a road writes its transcript instead of comparing it.
bool acceptsChanges() { return std::getenv("ACCEPT") != nullptr; }

class Walker {
public:
    explicit Walker(const Road& road) : m_road(road) {
        // `content` contains the call stack, and then the message.
        Device::setCrashReporter([this](const std::string&, const std::string& content) {
            if (m_error.empty()) m_error = "an error was reported: " + content.substr(content.rfind("\n\t") + 2);
        });
    }
    ~Walker() { Device::setCrashReporter(nullptr); }

    void frame() {
        const double begin = wallSeconds();
        // The client always draws the same, so that a random text doesn't depend on the frame in which it appears.
        if (!m_road.transcript.empty()) randomSource().seed(1);
        // Without a window, nothing is drawn until a picture is saved.
        Application::instance().frame(kFrame, m_road.inWindow);
        if (!m_error.empty()) throw std::runtime_error(m_error);
        if (Application::instance().quits()) throw std::runtime_error("the client was closed");
        m_time.pass(kFrame);
        const double rest = kFrame / getSpeed() - (wallSeconds() - begin);
        if (rest > 0) std::this_thread::sleep_for(std::chrono::duration<double>(rest));
    }

    // Returns how many seconds of game time pass in a second, at most.
    float getSpeed() const {
        constexpr float kHurry = 10;
        return m_road.inWindow || !m_time.isShared() ? 1 : kHurry;
    }

    void pass(float seconds) {
        for (; seconds > 0; seconds -= kFrame) frame();
    }

    // Waits until `findObstacle` returns "". After `patience` seconds, it throws the returned text as an error. On a
    // busy computer, it waits longer, because it measures the time in frames.
    void await(const std::function<std::string()>& findObstacle, float patience = 10) {
        const float end = patience * getSpeed();
        for (float time = 0;; time += kFrame) {
            const std::string obstacle = findObstacle();
            if (obstacle.empty()) return;
            if (time > end) throw std::runtime_error(obstacle);
            frame();
        }
    }

    void awaitServer() {
        await([] { return g_scene->isTouchLocked() ? "the server does not answer" : ""; });
    }

    void signIn() {
        m_events.listen(dialog_open, [this](const Dialog* dialog) { m_openers[dialog->getName()] = m_tapped; });
        switchScene<RoadStart>();
        frame();
        LoginManager& login = LoginManager::instance();
        auto account = login.getUserAccount();
        // The developers' account always exists.
        if (account.password.empty()) account.username = account.password = "dev";
        login.onLoginLoginServerRequest({.sdkuid = account.username, .password = account.password});
        await([&login]() -> std::string {
            if (login.getState() == LoginState::kFree)
                throw std::runtime_error("no server answers at " + g_serverConfig.loginServerHost + ":" +
                                         std::to_string(g_serverConfig.loginServerPort));
            // The announcement opens when the sign-in has finished.
            return g_scene->getTopDialog() ? "" : "the account can't sign in";
        });
        login.onLoginGameServerRequest(login.getLoginServer()->getId());
        bool isMaking = false;
        await(
            [&login, &isMaking]() -> std::string {
                if (g_scene->getName() == "CreateRoleScene" && !std::exchange(isMaking, true))
                    login.onRegisterRoleRequest("刘玄德", 1);
                const auto* home = dynamic_cast<const MenuScene*>(g_scene);
                // Opens instead of the home screen while a match is running.
                const auto* world = dynamic_cast<const WorldScene*>(g_scene);
                return (home && home->isInit()) || (world && world->isInit()) ? "" : "the home screen does not open";
            },
            kLoading);
    }

    std::string whyMissing(const std::string& path) const {
        try {
            g_scene->need(path);
        } catch (const std::exception& missing) {
            return missing.what();
        }
        return "it is hidden";
    }

    // Opens the drawer of the home screen that contains the node, so that a road needn't do this. Which buttons are in
    // a drawer depends on the width of the screen and on the red dots.
    bool openDrawer(const std::string& path) {
        if (!g_scene->getChildByName(path)) return false;
        constexpr std::string_view kCalls = "sceneUI.huodong_button", kShelf = "sceneUI.close_bg";
        constexpr std::pair<std::string_view, std::string_view> kDrawers[] = {{"sceneUI.huodong.", kCalls},
                                                                              {"sceneUI.saint_btns.", kCalls},
                                                                              {"sceneUI.wordvipbg", kCalls},
                                                                              {"sceneUI.res_info.", kCalls},
                                                                              {"sceneUI.panel_btns.", kShelf}};
        for (const auto& [buttons, change] : kDrawers) {
            const Node* node = path.starts_with(buttons) ? g_scene->getChildByName(change) : nullptr;
            if (!node || !node->isShown()) continue;
            press(std::string(change));
            lift();
            return true;
        }
        return false;
    }

    // Closes the news of the court, which only appear on some days. So a road needn't contain a step for this.
    static bool closeNews(const std::string& path) {
        constexpr std::string_view kNews[] = {"OfficialNewEmperor", "OfficialEdictPanel"};
        Dialog* top = g_scene->getTopDialog();
        if (!top || !top->acceptsTaps() || path.starts_with(top->getName()) ||
            std::ranges::count(kNews, top->getName()) == 0)
            return false;
        top->close();
        return true;
    }

    // Returns the reason why a finger can't tap the node, or "". `point` is the middle of the node at the last call,
    // and the function updates it. If the node has moved since then, it can't be tapped yet. `point` is {0, 0} if
    // something covers the node.
    std::string findObstacle(const std::string& path, Vec& point) const {
        const Node* node = g_scene->getChildByName(path);
        if (!node || !node->isShown()) return whyMissing(path);
        if (g_scene->isTouchLocked()) return "the server does not answer";
        if (g_scene->getChildByName("Tips")) return "a tip is still shown";  // the next tip could be dropped
        constexpr float kStill = 2;  // ignores the movement of a node that only pulses
        // A new button on the home screen first flies to its place. It can be tapped when it has arrived and shows its
        // name.
        const Node* icon = dynamic_cast<const EntryButton*>(node) ? node->find("icon") : nullptr;
        if (icon && (node->getOpacity() == 0 || node->need("caption").getOpacity() == 0))
            return "the button has not appeared yet";
        const Vec before = std::exchange(point, (icon ? icon : node)->worldBox().getCenterXY());
        if (Vec::getDistance(before, point) > kStill) return "it is moving";
        if (!Application::instance().visibleRect().isContainsPoint(point)) return "it is outside the screen";
        const Dialog* top = g_scene->getTopDialog();
        if (top && !top->acceptsTaps()) return nameOf(*top) + " is still opening";
        const Node* touched = findTouched(*g_scene, point, *node);
        if (!touched) return "it can't be touched";
        if (isInside(*touched, *node) || isInside(*node, *touched)) return "";
        point = {};
        return nameOf(*touched) + " covers it";
    }

    // Waits until the node can be tapped, and returns its middle.
    Vec reach(const std::string& path) {
        lift();
        Vec point;
        bool isDrawerOpen = false;
        int pause = 0;  // frames
        await([&]() -> std::string {
            if (closeNews(path)) return "news of the court covers it";
            const Node* node = g_scene->getChildByName(path);
            if ((!node || !node->isShown()) && !isDrawerOpen) isDrawerOpen = openDrawer(path);
            std::string obstacle = findObstacle(path, point);
            if (obstacle.empty() && Application::instance().input().isIgnored(*g_scene, point))
                obstacle = "the last tap was a moment ago";
            if (point == Vec{}) pause = 10;  // when a dialog has closed, the next one may open some frames later
            return obstacle.empty() && pause-- > 0 ? "another dialog may follow" : obstacle;
        });
        return point;
    }

    void touch(Input::Phase phase, Vec point) {
        Application::instance().input().push(phase, 0, point);
        frame();
    }
    void press(const std::string& path) {
        m_finger = reach(path);
        m_tapped = path;
        touch(Input::Phase::Began, *m_finger);
    }
    void lift() {
        if (m_finger) touch(Input::Phase::Ended, *std::exchange(m_finger, std::nullopt));
    }

    // Taps the node until it disappears or a tap doesn't make the client wait for a reply. Closes the panels with the
    // rewards.
    void take(const std::string& path) {
        constexpr int kMax = 60;
        constexpr float kPause = 0.3f;
        Input& input = Application::instance().input();
        press(path);
        for (int times = 0; times < kMax; ++times) {
            input.push(Input::Phase::Ended, 0, *std::exchange(m_finger, std::nullopt));
            input.dispatch(*g_scene);
            const bool asks = g_scene->isTouchLocked();  // must be read before the frame processes the reply
            awaitServer();
            pass(kPause);
            if (g_scene->getDialog("RewardPanel")) {
                press("RewardPanel.ok");
                lift();
                pass(kPause);
            }
            const Node* node = g_scene->getChildByName(path);
            if (!asks || !node || !node->isShown()) return;
            press(path);
        }
        throw std::runtime_error("each tap sends another request");
    }

    void drag(const RoadStep& step) {
        constexpr int kMoves = 12;
        Vec way;
        std::istringstream(step.rest) >> way.x >> way.y;
        press(step.name);
        const Vec begin = *m_finger;
        for (int i = 1; i <= kMoves; ++i) touch(Input::Phase::Moved, *(m_finger = begin + way * (i / float{kMoves})));
        lift();
    }

    void type(const RoadStep& step) {
        press(step.name);
        lift();
        Input& input = Application::instance().input();
        auto* field = dynamic_cast<TextInput*>(input.focus());
        if (!field) throw std::runtime_error("it is not a text input");
        field->setString("");
        input.text(step.rest);
        frame();
    }

    void see(const RoadStep& step, float patience = 10) {
        const auto findObstacle = [&]() -> std::string {
            const Node* node = g_scene->getChildByName(step.name);
            if (!node || !node->isShown()) return whyMissing(step.name);
            if (step.rest.empty()) return "";
            // Several nodes, such as tips, can have the same name.
            std::vector<std::string> texts;
            for (const auto& child : node->getParent()->getChildren()) {
                if (child->getName() == node->getName()) readTexts(*child, texts);
            }
            std::string all = "it shows";
            for (const std::string& text : texts) {
                if (matches(step.rest, text)) return "";
                all += " \"" + text + "\"";
            }
            return all;
        };
        await(findObstacle, patience);
    }

    // Closes the dialog that contains the node, and opens it with the same tap as before. If the texts in the node are
    // different then, the open dialog showed outdated ones.
    void openAgain(const std::string& path) {
        const auto read = [&] {
            constexpr float kAnimations = 1;
            pass(kAnimations);
            see({.name = path});
            pass(kAnimations);
            std::vector<std::string> texts;
            readTexts(g_scene->need(path), texts);
            return texts;
        };
        const std::vector<std::string> before = read();
        if (before.empty()) throw std::runtime_error("it contains no text");
        auto* dialog = dynamic_cast<Dialog*>(&dialogOwnerOf(g_scene->need(path)));
        const std::string opener = dialog ? m_openers[dialog->getName()] : "";
        if (opener.empty()) throw std::runtime_error("no tap has opened its dialog");
        dialog->close();
        press(opener);
        lift();
        const std::vector<std::string> now = read();
        const auto [old, fresh] = std::ranges::mismatch(before, now);
        if (old == before.end() && fresh == now.end()) return;
        throw std::runtime_error(fmt::format("it showed \"{}\" instead of \"{}\"", old == before.end() ? "" : *old,
                                             fresh == now.end() ? "" : *fresh));
    }

    void beDark(const std::string& path) {
        await([&]() -> std::string {
            const Node* node = g_scene->getChildByName(path);
            if (!node || !node->isShown()) return whyMissing(path);
            std::string lit;
            readRedDots(*node, lit);
            return lit.empty() ? "" : "red dots are lit on" + lit;
        });
    }

    // Returns the fight power of the strongest heroes. Throws an error if it is lower than at the last call or, with
    // `hasRisen`, not higher.
    int64_t comparePower(bool hasRisen) {
        awaitServer();
        const int64_t before = std::exchange(m_power, HeroManager::instance().getStrongestPower());
        logLine(fmt::format("power: {} after {}", m_power, before));
        if (m_power < before)
            throw std::runtime_error(fmt::format("the fight power has fallen from {} to {}", before, m_power));
        if (hasRisen && m_power == before) throw std::runtime_error(fmt::format("the fight power is still {}", before));
        return m_power;
    }

    void open(const RoadStep& step) {
        const auto argument = step.rest.empty() ? nlohmann::json() : nlohmann::json::parse(step.rest);
        const Registry::Entry* entry = Registry::find(step.name);
        if (entry && entry->kind == Registry::Kind::Scene) {
            switchScene(step.name, argument);
            frame();
        } else if (entry && entry->kind == Registry::Kind::Dialog) {
            g_scene->openDialog(step.name, argument);
        } else {
            const auto node = entry ? entry->make(argument) : loadWithSamples(step.name.substr(kLayout.size()));
            auto& ground = g_scene->add(std::make_shared<ColorLayer>(kBlack, 190), kQuestionOrder);
            ground.setName("shown");
            ground.fillScreen();
            node->setPosition(Application::instance().visibleCenter());
            ground.addChild(node);
        }
        await(
            [&step]() -> std::string {
                // The new dialog stays invisible while a new emperor is announced, so the announcement is closed.
                Dialog* crowning = g_scene->getDialog("OfficialNewEmperor");
                if (crowning && crowning->acceptsTaps() && !step.name.ends_with(crowning->getName())) crowning->close();
                const Dialog* top = g_scene->getTopDialog();
                return g_scene->isLoading() || (top && !top->acceptsTaps()) ? "it does not open" : "";
            },
            kLoading);
    }

    // Sends a developers' command and waits for its reply. On desktops, the client sends "command_on" before it, so
    // there are two replies.
    void command(const std::string& text) {
        struct Answers : Listener {
            int count = 0, refusal = 0;
            Answers() { listen(&Answers::hear); }
            void hear(const msg::msgs10800& reply) {
                if (reply.has_chat()) return;  // a chat message, not a reply
                ++count;
                refusal = reply.err_code();
            }
        } answers;
        ChatManager::instance().onSendGmRequest(text);
        m_hasLived |= text.starts_with("newcomer") || text.starts_with("live");
        constexpr float kMuchToDo = 300;  // in seconds; a command can simulate many days of a lord
        await([&] { return answers.count < 2 ? "the server does not answer" : ""; }, kMuchToDo);
        if (answers.refusal != 0) throw std::runtime_error("the server refuses the command");
    }

    void restart(bool signsIn) {
        const auto enter = [this, signsIn] {
            Application::instance().restart();
            frame();
            if (signsIn) signIn();
        };
        // The lord has lived for many days or belongs to another account.
        if (m_transcript && (std::exchange(m_hasLived, false) || !signsIn))
            m_transcript->leaveOut(enter);
        else
            enter();
    }

    void savePicture(const std::string& name) {
        m_picture = m_road.pictures + "/" + name + (std::filesystem::path(name).has_extension() ? "" : ".png");
        std::filesystem::create_directories(std::filesystem::path(m_picture).parent_path());
        Application::instance().savePicture(m_picture);
        logLine("picture: " + m_picture);
    }

    void beginTranscript() {
        if (!m_road.transcript.empty()) m_transcript.emplace(m_road.transcript);
    }
    void endTranscript() const {
        if (m_transcript && acceptsChanges()) m_transcript->save();
    }
    void compareTranscript(const RoadStep& step) {
        if (!m_transcript) return;
        awaitServer();
        // Waits for the end of animations, but not if something always moves.
        constexpr float kCalm = 1.5f;
        constexpr int kMax = 3;
        std::string before, now = m_transcript->readScreen(step.rest);
        for (int i = 0; i < kMax && !Transcript::isSame(before, now); ++i) {
            pass(kCalm);
            before = std::exchange(now, m_transcript->readScreen(step.rest));
        }
        const std::string section = m_transcript->getSection(step.name);
        if (acceptsChanges()) {
            m_transcript->accept(step.name, now);
        } else if (!Transcript::isSame(section, now)) {
            // A busy machine can delay a text. After the first difference, waiting would only cause others.
            constexpr float kPatience = 1;
            bool isLate = false;
            for (float time = 0; m_changes.empty() && !isLate && time < kPatience * getSpeed(); time += kFrame) {
                frame();
                isLate = Transcript::isSame(section, m_transcript->readScreen(step.rest));
            }
            if (!isLate) m_changes += "\n    " + step.text + Transcript::findChanges(section, now);
        }
        m_transcript->endSection();
    }
    // Returns how the screen has differed from the transcript.
    const std::string& getChanges() const { return m_changes; }
    const std::string& lastPicture() const { return m_picture; }

private:
    const Road& m_road;
    SharedTime m_time;
    std::string m_error, m_picture, m_changes;
    std::optional<Transcript> m_transcript;
    int64_t m_power = 0;
    bool m_hasLived = false;                       // a command has simulated days, which the next sign-in shows
    std::optional<Vec> m_finger;                   // where a finger is touching the screen
    std::string m_tapped;                          // the node of the last tap
    std::map<std::string, std::string> m_openers;  // the nodes whose taps have opened the dialogs, by class name
    struct Events : Listener {
    } m_events;
};

// Plays by the game's advice, see the step "follow" in Road.h.
class Follower {
public:
    explicit Follower(Walker& walker) : m_walker(walker) {}

    void follow(const RoadStep& step) {
        constexpr int kPatience = 6;
        Ways ways = readWays(step.name);
        const int64_t atFirst = m_walker.comparePower(false);
        int64_t power = atFirst;
        int idle = 0;
        std::string feature;
        for (bool isDefeated = false; !(feature = openList()).empty(); isDefeated = !isDefeated) {
            if (isDefeated) {
                g_scene->closeAllDialog();
                g_scene->openDialog<StageFailedPanel>();
            }
            m_walker.press(isDefeated ? "StageFailedPanel.board.peiyang.yuanbg"
                                      : "FunctionMainPanel.notices.list.updateItem1.go");
            m_walker.lift();
            takeWays(ways[feature]);
            logLine("follow: " + feature);
            const int64_t before = std::exchange(power, m_walker.comparePower(false));
            idle = power > before ? 0 : idle + 1;
            if (idle == kPatience)
                throw std::runtime_error(feature + " is recommended, but doesn't raise the fight power");
        }
        g_scene->closeAllDialog();
        if (static_cast<double>(power) < std::stod(step.rest) * static_cast<double>(atFirst))
            throw std::runtime_error(fmt::format("the fight power has only changed from {} to {}", atFirst, power));
    }

private:
    using Ways = std::map<std::string, std::vector<std::string>>;  // the nodes to tap, by feature

    // Reads which nodes to tap for each feature, in lines such as "兵种 SoilderTrainPanel.cost.cultureAll".
    static Ways readWays(const std::string& path) {
        std::ifstream file(path);
        if (!file) throw std::runtime_error("there is no file " + path);
        Ways ways;
        for (std::string line; std::getline(file, line);) {
            const size_t space = std::min(line.find(' '), line.size());
            if (space < line.size() && line[0] != '#') ways[line.substr(0, space)].push_back(line.substr(space + 1));
        }
        return ways;
    }

    // Returns the first path that a player would tap now. Nodes that are grey, lack the red dot that the path asks for,
    // or have been tapped before are left out.
    std::string findWay(const std::vector<std::string>& paths, std::set<std::string>& touched) {
        constexpr std::string_view kDot = ".hongdian";
        constexpr int kRows = 30;
        for (const std::string& pattern : paths) {
            const size_t place = pattern.find('#');
            for (int number = 0; number < (place < pattern.size() ? kRows : 1); ++number) {
                std::string path = pattern;
                if (place < path.size()) path.replace(place, 1, std::to_string(number));
                const bool needsDot = path.ends_with(kDot);
                if (needsDot) path.resize(path.size() - kDot.size());
                const Node* node = g_scene->getChildByName(path);
                const auto* button = dynamic_cast<const Button*>(node);
                // A button with a new caption can be tapped again.
                const std::string touch = path + (button ? button->getString() : "");
                if (!node || touched.contains(touch) || (needsDot && !hasRedDot(*node)) || node->isGray() ||
                    (button && !button->looksEnabled()))
                    continue;
                Vec point = node->worldBox().getCenterXY();
                if (!m_walker.findObstacle(path, point).empty()) continue;
                touched.insert(touch);
                return path;
            }
        }
        return {};
    }

    // Taps the listed nodes of a feature until none is left to tap, and closes the open dialogs.
    void takeWays(const std::vector<std::string>& ways) {
        constexpr float kOpening = 0.5f;
        std::set<std::string> touched;
        for (;;) {
            m_walker.awaitServer();
            m_walker.pass(kOpening);
            m_walker.await([] { return g_scene->getChildByName("Tips") ? "a tip is still shown" : ""; });
            const std::string path = findWay(ways, touched);
            Dialog* top = g_scene->getTopDialog();
            if (!path.empty()) {
                logLine("    " + path);
                m_walker.take(path);
            } else if (top) {
                top->close();
            } else {
                return;
            }
        }
    }

    // Opens the list of features and claims the rewards in it. Returns the name of the feature that the game recommends
    // first, or "" if it recommends none.
    std::string openList() {
        const std::string first = "FunctionMainPanel.notices.list.updateItem1.";
        const Dialog& panel = g_scene->openDialog<FunctionMainPanel>({.tab = 2});
        m_walker.await([&] {
            return panel.acceptsTaps() && g_scene->getChildByName(first + "go") ? "" : "the list does not open";
        });
        while (g_scene->need(first + "claim").isShown()) m_walker.take(first + "claim");
        return hasRedDot(g_scene->need(first + "go")) ? g_scene->need<Label>(first + "name").getString() : "";
    }

    Walker& m_walker;
};

enum class Part {
    None,
    Optional,
    Needed
};
struct Verb {
    std::string_view name;
    Part first, rest;  // the first word after the verb, and the rest of the line
    void (*take)(Walker& walker, const RoadStep& step);
};
constexpr Verb kVerbs[] = {
    {"tap", Part::Needed, Part::None,
     [](Walker& walker, const RoadStep& step) {
         walker.press(step.name);
         walker.lift();
     }},
    {"take", Part::Needed, Part::None, [](Walker& walker, const RoadStep& step) { walker.take(step.name); }},
    {"hold", Part::Needed, Part::None, [](Walker& walker, const RoadStep& step) { walker.press(step.name); }},
    {"drag", Part::Needed, Part::Needed, [](Walker& walker, const RoadStep& step) { walker.drag(step); }},
    {"type", Part::Needed, Part::Needed, [](Walker& walker, const RoadStep& step) { walker.type(step); }},
    {"see", Part::Needed, Part::Optional, [](Walker& walker, const RoadStep& step) { walker.see(step); }},
    {"await", Part::Needed, Part::Optional,
     [](Walker& walker, const RoadStep& step) {
         constexpr float kForOthers = 120;
         walker.see(step, kForOthers);
     }},
    {"gone", Part::Needed, Part::None,
     [](Walker& walker, const RoadStep& step) {
         walker.await([&step] {
             const Node* node = g_scene->getChildByName(step.name);
             return node && node->isShown() ? "it is still shown" : "";
         });
     }},
    {"again", Part::Needed, Part::None, [](Walker& walker, const RoadStep& step) { walker.openAgain(step.name); }},
    {"dark", Part::Needed, Part::None, [](Walker& walker, const RoadStep& step) { walker.beDark(step.name); }},
    {"power", Part::Optional, Part::None,
     [](Walker& walker, const RoadStep& step) { walker.comparePower(!step.name.empty()); }},
    {"follow", Part::Needed, Part::Needed, [](Walker& walker, const RoadStep& step) { Follower(walker).follow(step); }},
    {"picture", Part::Needed, Part::Optional,
     [](Walker& walker, const RoadStep& step) {
         walker.pass(0.5f);  // gives short animations time to finish
         walker.savePicture(step.name);
         walker.compareTranscript(step);
     }},
    {"open", Part::Needed, Part::Optional, [](Walker& walker, const RoadStep& step) { walker.open(step); }},
    {"server", Part::None, Part::Needed, [](Walker& walker, const RoadStep& step) { walker.command(step.rest); }},
    {"size", Part::Needed, Part::Needed,
     [](Walker& walker, const RoadStep& step) {
         Application::instance().resize(std::stoi(step.name), std::stoi(step.rest));
         walker.frame();
     }},
    {"wait", Part::Needed, Part::None, [](Walker& walker, const RoadStep& step) { walker.pass(std::stof(step.name)); }},
    {"restart", Part::Optional, Part::None,
     [](Walker& walker, const RoadStep& step) { walker.restart(step.name.empty()); }},
    {"cut", Part::None, Part::None, [](Walker&, const RoadStep&) { Socket::instance().giveUp(); }},
};
const Verb* findVerb(std::string_view name) {
    const auto verb = std::ranges::find(kVerbs, name, &Verb::name);
    return verb == std::end(kVerbs) ? nullptr : verb;
}

std::string takeWord(std::string& text) {
    const size_t end = std::min(text.find(' '), text.size());
    const std::string word = text.substr(0, end);
    text.erase(0, std::min(text.find_first_not_of(' ', end), text.size()));
    return word;
}

bool fits(Part part, const std::string& text) { return part == Part::Optional || text.empty() == (part == Part::None); }

std::string findFault(const RoadStep& step) {
    const Verb* verb = findVerb(step.verb);
    if (!verb) return "there is no such step";
    if (!fits(verb->first, step.name) || !fits(verb->rest, step.rest)) return "the step has too few or too many words";
    float x = 0, y = 0;
    if (step.verb == "wait" && !(std::istringstream(step.name) >> x)) return "no number of seconds";
    if (step.verb == "follow" && !(std::istringstream(step.rest) >> x)) return "no factor";
    if (step.verb == "size" && (std::atoi(step.name.c_str()) < Application::kMinWidth ||
                                std::atoi(step.rest.c_str()) < Application::kMinHeight))
        return "no size of at least 480 270";
    if (step.verb == "drag" && !(std::istringstream(step.rest) >> x >> y)) return "no two numbers";
    if (step.verb == "restart" && !step.name.empty() && step.name != "signed-out") return "only signed-out may follow";
    if (step.verb == "power" && !step.name.empty() && step.name != "more") return "only more may follow";
    if (step.verb != "open") return "";
    if (!step.rest.empty() && !nlohmann::json::accept(step.rest)) return "its argument is no JSON";
    const bool exists = step.name.starts_with(kLayout) ? Layout::exists(step.name.substr(kLayout.size()))
                                                       : Registry::find(step.name) != nullptr;
    return exists ? "" : "there is no such dialog, scene, view or layout";
}

}  // namespace

RoadStep readStep(std::string text) {
    std::ranges::replace_if(text, [](char c) { return c == '\t' || c == '\r' || c == '\n'; }, ' ');
    text = std::string(Text::trim(text));
    RoadStep step{.text = text};
    step.verb = takeWord(text);
    const Verb* verb = findVerb(step.verb);
    if (verb && verb->first != Part::None) step.name = takeWord(text);
    step.rest = text;
    if (const std::string fault = findFault(step); !fault.empty()) throw std::runtime_error(step.text + ": " + fault);
    return step;
}

std::vector<RoadStep> readRoad(const std::string& text) {
    std::vector<RoadStep> steps;
    std::istringstream lines(text);
    int number = 0;
    for (std::string line; std::getline(lines, line);) {
        ++number;
        if (const size_t comment = (' ' + line).find(" #"); comment != std::string::npos) line.erase(comment);
        if (Text::trim(line).empty()) continue;
        try {
            steps.push_back(readStep(line));
        } catch (const std::exception& fault) {
            throw std::runtime_error(std::to_string(number) + ": " + fault.what());
        }
        steps.back().line = number;
    }
    return steps;
}

std::optional<RoadFailure> walk(const Road& road) {
    Walker walker(road);
    std::string place = "on the way home";
    try {
        walker.signIn();
        walker.beginTranscript();
        for (const RoadStep& step : road.steps) {
            place = (road.name.empty() ? "" : road.name + ":" + std::to_string(step.line) + ": ") + step.text;
            logLine(place);
            findVerb(step.verb)->take(walker, step);
        }
        walker.lift();
        walker.frame();  // throws if the last step has reported an error
        walker.endTranscript();
        if (walker.getChanges().empty()) return std::nullopt;
        return RoadFailure{
            road.transcript,
            "the screen shows something else. If this is right, start the test with ACCEPT=1." + walker.getChanges(),
            "", true};
    } catch (const std::exception& failure) {
        RoadFailure result{place, failure.what() + walker.getChanges(), ""};
        try {
            walker.savePicture("failed");
            result.picture = walker.lastPicture();
        } catch (const std::exception& fault) {
            logLine(fault.what());  // for example, the folder belongs to another user
        }
        return result;
    }
}
