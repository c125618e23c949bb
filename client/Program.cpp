#include <cstdio>
#include <cstdlib>
#include <filesystem>
#include <nlohmann/json.hpp>
#include <optional>
#include <string>

#include "Dialog.h"
#include "Main.h"
#include "Registry.h"
#include "Setting.h"
#include "Tour.h"
#include "platform/Application.h"
#include "platform/Art.h"
#include "platform/Files.h"
#include "platform/Layout.h"
#include "platform/LayoutCheck.h"
#include "platform/Log.h"
#include "platform/Sprite.h"

namespace {

struct Command {
    std::string show;  // a dialog or scene by module path
    nlohmann::json argument;
    std::string picture;
    std::string serverHost;
    int serverPort = 0;
    int width = 1280, height = 720;
    bool headless = !std::getenv("DISPLAY") && !std::getenv("WAYLAND_DISPLAY");
};

int complain(const std::string& text) {
    std::fprintf(stderr, "%s\n", text.c_str());
    return 2;
}

std::optional<Command> read(int argc, char** argv) {
    Command command;
    for (int i = 1; i < argc; ++i) {
        const std::string option = argv[i];
        const auto value = [&] { return i + 1 < argc ? std::string(argv[++i]) : std::string(); };
        if (option == "--show") {
            command.show = value();
            if (i + 1 < argc && argv[i + 1][0] != '-')
                command.argument = nlohmann::json::parse(value(), nullptr, false);
            if (command.argument.is_discarded()) return std::nullopt;
        } else if (option == "--picture") {
            command.picture = value();
        } else if (option == "--size") {
            if (std::sscanf(value().c_str(), "%dx%d", &command.width, &command.height) != 2) return std::nullopt;
        } else if (option == "--server") {
            const std::string address = value();
            const size_t colon = address.rfind(':');
            if (colon == std::string::npos) return std::nullopt;
            command.serverHost = address.substr(0, colon);
            command.serverPort = std::atoi(address.c_str() + colon + 1);
        } else if (option == "--headless") {
            command.headless = true;
        } else {
            return std::nullopt;
        }
    }
    return command;
}

void letPass(float seconds) {
    for (float time = 0; time < seconds; time += 1 / 60.f) Application::instance().frame(1 / 60.f);
}

// The player's own folder, as desktops arrange it.
std::string playerFolder() {
    const auto folder = [](const char* variable) { return std::string(std::getenv(variable) ?: ""); };
    const std::string data = folder("XDG_DATA_HOME"), home = folder("HOME");
    return (data.empty() ? (home.empty() ? "." : home) + "/.local/share" : data) + "/warlords";
}

// The ground on which dialogs, views and layouts are shown.
class PreviewScene : public Scene {
public:
    void init() override {
        Scene::init();
        const Application& application = Application::instance();
        add(std::make_shared<Sprite>(Art::texture({"dawn"}))).setPosition(application.visibleCenter());
    }
};

// Opens one scene, or one dialog, view or bare layout ("layout:UI/ConfirmPanel") over an empty one.
int show(const Command& command) {
    constexpr std::string_view kLayout = "layout:";
    const bool isLayout = command.show.starts_with(kLayout);
    const Registry::Entry* entry = Registry::find(command.show);
    if (!entry && !isLayout) return complain("no dialog, scene or view is called " + command.show);
    if (entry && entry->kind == Registry::Kind::Scene)
        switchScene(command.show, command.argument);
    else
        switchScene<PreviewScene>();
    letPass(0.1f);
    if (entry && entry->kind == Registry::Kind::Dialog) {
        g_scene->openDialog(command.show, command.argument);
    } else if (isLayout || entry->kind == Registry::Kind::View) {
        const auto node = isLayout ? Layout::load(command.show.substr(kLayout.size())) : entry->make(command.argument);
        node->setPosition(Application::instance().visibleCenter());
        g_scene->addChild(node);
    }
    if (!command.headless && command.picture.empty()) {
        Application::instance().run();
        return 0;
    }
    letPass(2);
    for (const std::string& untidy : findUntidy(*g_scene)) logLine(untidy);
    savePicture(command.picture.empty() ? "out/" + (entry ? entry->className : "layout") + ".png" : command.picture);
    return 0;
}

}  // namespace

int main(int argc, char** argv) {
    const std::optional<Command> command = read(argc, argv);
    if (!command) {
        return complain(
            "usage: play [--server HOST:PORT] [--size 1280x720] [--headless]\n"
            "       play --show PATH [JSON] [--picture FILE] [--size 1280x720] [--headless]");
    }
    // What an update brought stands in front of what was installed.
    Files::setWritablePath(playerFolder());
    Files::setSearchPaths({Files::writablePath() + "/Update", "data"});

    const auto start = [&command] {
        if (!startClient()) return Application::instance().quit();
        if (command->serverPort != 0) {
            g_serverConfig.loginServerHost = command->serverHost;
            g_serverConfig.loginServerPort = command->serverPort;
        }
        if (command->show.empty()) switchScene("Login.AntiAddictScene");
    };
    Application& application = Application::instance();
    const bool window = !command->headless && command->picture.empty();
    application.open({.title = "三国", .width = command->width, .height = command->height, .window = window}, start,
                     stopClient);
    int result = 0;
    if (application.quits())
        result = 1;  // the start failed and said why
    else if (!command->show.empty())
        result = show(*command);
    else if (window)
        application.run();
    else
        result = takeTour("out") ? 0 : 1;
    application.close();
    return result;
}
