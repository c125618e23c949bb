/*
 * Runs the client from the command line: it opens the application and then plays a road, shows one
 * screen or hands over to a player. read() yields a Command, roadOf() turns both --road and --show
 * into a list of steps, and go() walks them and chooses the exit code. The options and the road
 * are read before the application opens, so that a mistake in them ends the program early with
 * code 2. The start callback runs again after each restart and therefore repeats the setup that a
 * restart discards.
 */
#include <malloc.h>

#include <algorithm>
#include <cstdio>
#include <cstdlib>
#include <filesystem>
#include <fstream>
#include <iterator>
#include <nlohmann/json.hpp>
#include <optional>
#include <stdexcept>
#include <string>
#include <tuple>

#include "Dialog.h"
#include "Login/ResourceUpdate.h"
#include "Main.h"
#include "Road.h"
#include "Setting.h"
#include "Util/Record.h"
#include "platform/Application.h"
#include "platform/Files.h"
#include "platform/LayoutCheck.h"
#include "platform/Log.h"

namespace {

struct Command {
    std::string road, show, argument, picture;
    std::string serverHost;
    int serverPort = 0;
    int width = 0, height = 0;
    bool isDebug = false, compares = false;
    // Without an X11 or Wayland display there can be no window, so this holds then even if
    // --headless isn't given.
    bool headless = !std::getenv("DISPLAY") && !std::getenv("WAYLAND_DISPLAY");
    // With --picture, there is no window.
    bool inWindow() const { return !headless && picture.empty(); }
};

constexpr const char* kWindowFile = "Window";

// Both --size and the saved window size are checked here, so a damaged record can't lead to an
// unusable window.
bool isSoundSize(int width, int height) {
    return width >= Application::kMinWidth && width <= 8192 && height >= Application::kMinHeight && height <= 8192;
}

// Reads the command line. Throws std::runtime_error if it contains a mistake.
Command read(int argc, char** argv) {
    Command command;
    for (int i = 1; i < argc; ++i) {
        const std::string option = argv[i];
        // Moves i on to the value, so that the loop doesn't take it for an option afterwards.
        const auto value = [&] {
            if (i + 1 == argc) throw std::runtime_error(option + " needs a value");
            return std::string(argv[++i]);
        };
        if (option == "--road") {
            command.road = value();
        } else if (option == "--show") {
            command.show = value();
            // The argument is optional and is taken only if it doesn't begin with a dash. A
            // negative number therefore can't be passed this way.
            if (i + 1 < argc && argv[i + 1][0] != '-') command.argument = value();
        } else if (option == "--picture") {
            command.picture = value();
        } else if (option == "--size") {
            const std::string size = value();
            char end = 0;
            // The %c catches trailing text: "1280x720" fills two fields, "1280x720p" three and
            // "1280" one, so only the first passes.
            const int read = std::sscanf(size.c_str(), "%dx%d%c", &command.width, &command.height, &end);
            if (read != 2 || !isSoundSize(command.width, command.height))
                throw std::runtime_error("--size " + size + ": 480x270 to 8192x8192 is possible");
        } else if (option == "--server") {
            const std::string address = value();
            // Without a colon, rfind() gives npos, which min() turns into the length. The host is
            // then the whole text and the port 0, which is refused below.
            const size_t colon = std::min(address.rfind(':'), address.size());
            command.serverHost = address.substr(0, colon);
            command.serverPort = colon < address.size() ? std::atoi(address.c_str() + colon + 1) : 0;
            if (command.serverHost.empty() || command.serverPort <= 0 || command.serverPort > 0xffff)
                throw std::runtime_error("--server " + address + ": HOST:PORT is needed");
        } else if (option == "--headless") {
            command.headless = true;
        } else if (option == "--compare") {
            command.compares = true;
        } else if (option == "--debug") {
            command.isDebug = true;
        } else {
            throw std::runtime_error("there is no option " + option);
        }
    }
    if (!command.inWindow() && command.road.empty() && command.show.empty())
        throw std::runtime_error("without a window, and with --picture, --road or --show is needed");
    if (command.width > 0) return command;
    if (!command.road.empty() || !command.show.empty()) {
        // A fixed size keeps the pictures independent of the player's last window.
        std::tie(command.width, command.height) = std::pair(1280, 720);
        return command;
    }
    // A player's window opens with the size that it had the last time. The first time, the application chooses the
    // size.
    const nlohmann::json left = Files::loadRecord(kWindowFile);
    command.width = Record::valueOr(left, "width", 0);
    command.height = Record::valueOr(left, "height", 0);
    if (!isSoundSize(command.width, command.height)) command.width = command.height = 0;
    return command;
}

// Returns the road to play. For --show, this is a road with the step "open" and, without a window, the step "picture".
Road roadOf(const Command& command) {
    namespace fs = std::filesystem;
    Road road{.inWindow = command.inWindow()};
    if (command.show.empty()) {
        road.name = command.road;
        // For roads/login.txt, the pictures go to out/login, and --compare uses
        // tests/transcripts/login.txt.
        road.pictures = command.picture.empty() ? "out/" + fs::path(command.road).stem().string() : command.picture;
        if (command.compares) road.transcript = "tests/transcripts/" + fs::path(command.road).stem().string() + ".txt";
        std::ifstream file(command.road);
        if (!file) throw std::runtime_error("there is no road " + command.road);
        try {
            road.steps = readRoad({std::istreambuf_iterator<char>(file), {}});
        } catch (const std::exception& fault) {
            throw std::runtime_error(command.road + ":" + fault.what());
        }
        return road;
    }
    // "Login.AntiAddictScene" gives "AntiAddictScene". Without a separator, npos + 1 wraps to 0
    // and the whole name stays.
    const std::string name = command.show.substr(command.show.find_last_of("./:") + 1);
    const fs::path picture = command.picture.empty() ? "out/" + name + ".png" : command.picture;
    // A picture without a folder, such as a.png, goes to the current one, because its parent path
    // is empty.
    road.pictures = picture.has_parent_path() ? picture.parent_path().string() : ".";
    road.steps.push_back(readStep("open " + command.show + " " + command.argument));
    if (!command.inWindow()) road.steps.push_back({.verb = "picture", .name = picture.filename().string()});
    return road;
}

// Escape leaves the topmost dialog or, without a dialog, calls Scene::onEscape(). If the setting isDebug is on, F1
// switches a mode on and off in which each click shows the path of the clicked node and the files of its screen.
class Keys final : public ApplicationListener {
    void onKeyDown(const std::string& key) override {
        if (!g_scene) return;
        if (key == "Escape") g_scene->leaveTopDialog();
        // removeGetNodePathListener() tells whether the mode was on. The listener is added only if
        // it wasn't, which makes the key a switch.
        if (key == "F1" && !g_scene->removeGetNodePathListener()) g_scene->addGetNodePathListener();
    }
};

// The exit code is 0 for success, 1 for a failed road, 2 for a failed --show and 3 if only the
// transcript differs. Layout problems are logged and leave the code at 0.
int go(const Road& road, const Command& command) {
    const auto failure = walk(road);
    if (!failure) {
        if (command.show.empty()) return 0;
        const Node* shown = g_scene->getTopDialog();
        if (!shown) shown = g_scene->getChildByName("shown");
        if (shown) {  // scenes aren't checked, because their maps are larger than the screen
            for (const std::string& untidy : findLayoutProblems(*shown)) logLine(untidy);
        }
        // In a window, the screen stays usable until run() returns. Without one, the picture has
        // been taken and the program ends.
        if (command.inWindow()) Application::instance().run();
        return 0;
    }
    if (!command.show.empty()) {
        std::fprintf(stderr, "%s: %s\n", failure->place.c_str(), failure->reason.c_str());
        return 2;
    }
    std::fprintf(stderr, "%s\n    %s\n", failure->place.c_str(), failure->reason.c_str());
    if (!failure->picture.empty()) std::fprintf(stderr, "    picture: %s\n", failure->picture.c_str());
    return failure->isOnlyTranscript ? 3 : 1;
}

}  // namespace

int main(int argc, char** argv) {
    mallopt(M_MMAP_THRESHOLD, 1 << 20);  // the memory of freed pictures returns to the system at once
    Command command;
    std::optional<Road> road;
    // The client looks for a file first in the update, and then among the installed files.
    Files::setWritablePath(Files::playerFolder());
    auto folders = Files::searchPaths();
    folders.insert(folders.begin(), Files::writablePath() + "/Update");
    Files::setSearchPaths(std::move(folders));
    try {
        command = read(argc, argv);
        if (!command.road.empty() || !command.show.empty()) road = roadOf(command);
    } catch (const std::exception& fault) {
        std::fprintf(stderr, "play: %s\n", fault.what());
        return 2;
    }

    g_setting.isDebug = command.isDebug;
    Keys keys;
    // The callback holds command and keys by reference and can run again at a restart, so both
    // must live until the application is closed.
    const auto start = [&command, &keys] {
        Application::instance().addListener(keys);  // a restart removes all listeners
        if (!startClient()) {
            // If refuseContent() returns true, the client starts again. Otherwise quit() ends it,
            // and main() returns 1.
            if (!ResourceUpdate::refuseContent()) return Application::instance().quit();
            return Application::instance().restart();
        }
        // The address from the command line is set after startClient(), which reads the settings,
        // so that it takes precedence, also after a restart.
        if (command.serverPort != 0) {
            g_serverConfig.loginServerHost = command.serverHost;
            g_serverConfig.loginServerPort = command.serverPort;
        }
        switchScene("Login.AntiAddictScene");
    };
    Application& application = Application::instance();
    try {
        application.open(
            {.title = "群雄", .width = command.width, .height = command.height, .window = command.inWindow()}, start,
            stopClient);
    } catch (const std::exception& fault) {
        std::fprintf(stderr, "play: the window can't be opened: %s\n", fault.what());
        return 1;
    }
    int result = 0;
    if (application.quits())
        result = 1;  // the start has failed and reported the reason
    else if (road)
        result = go(*road, command);
    else {
        application.run();
        // Only a player's own session saves the size. Roads and --show leave the record alone.
        const Size size = application.windowSize();
        Files::saveRecord(kWindowFile,
                          {{"width", static_cast<int>(size.width)}, {"height", static_cast<int>(size.height)}});
    }
    application.close();
    return result;
}
