#include <fcntl.h>
#include <sys/file.h>
#include <unistd.h>

#include <algorithm>
#include <chrono>
#include <csignal>
#include <cstdio>
#include <cstdlib>
#include <filesystem>
#include <fstream>
#include <functional>
#include <optional>
#include <stdexcept>
#include <system_error>
#include <thread>

#include "Acceptor.h"
#include "LockstepClock.h"
#include "Server.h"
#include "ServerTables.h"
#include "Storage.h"
#include "platform/Clock.h"
#include "platform/Files.h"

using namespace std::chrono_literals;

namespace {

std::string fileOf(const char* name) { return Files::writablePath() + "/Server/" + name; }

// Writes the output to a log file. The program that started the server reads only the ports, which main() writes to the
// original output.
void writeLog() {
    const int log = open(fileOf("log").c_str(), O_WRONLY | O_CREAT | O_APPEND | O_CLOEXEC, 0600);
    if (log < 0) return;
    flock(log, LOCK_SH);  // tools/start renames large logs, but not while a program writes to them
    dup2(log, STDOUT_FILENO);
    close(log);
}

struct Ports {
    int login = 0, game = 0;
};
// Returns the ports of the last server of this world, or zeros.
Ports readPorts() {
    std::ifstream file(fileOf("ports"));
    Ports ports;
    file >> ports.login >> ports.game;
    return ports;
}

// Returns the ports of the server that already uses this world, or "" if it doesn't accept clients.
std::string portsOfOther() {
    const auto [login, game] = readPorts();
    asio::io_context io;
    asio::ip::tcp::socket socket(io);
    asio::error_code error;
    socket.connect({asio::ip::address_v4::loopback(), static_cast<asio::ip::port_type>(login)}, error);
    return error ? "" : std::to_string(login) + " " + std::to_string(game) + "\n";
}

// If `port` is 0, the server uses `last` again, so that clients with --server find it after a restart. If `last` is in
// use, it takes any free port.
Acceptor acceptAt(asio::io_context& io, int port, int last, Link::Mode mode) {
    if (port == 0) {
        try {
            return {io, last, mode};
        } catch (const asio::system_error&) {
        }
    }
    return {io, port, mode};
}

// True when the last client has ended. Called ten times per second.
//
// tools/start keeps the file "players" locked while its clients run. Before the server ends, it locks the file itself,
// so that a new client waits until the world is closed. Clients that were started with --server don't lock the file.
// The server goes on while such a client is connected, and then as long as it was connected, at most a minute, because
// clients also disconnect to change the account.
bool isAbandoned() {
    constexpr int kMinute = 600;
    static const int players = open(fileOf("players").c_str(), O_RDWR | O_CREAT | O_CLOEXEC, 0600);
    static int patience = 0;
    if (players < 0 || flock(players, LOCK_EX | LOCK_NB) != 0) {
        patience = 0;
        return false;
    }
    patience = Acceptor::hasClients() ? std::min(patience + 1, kMinute) : patience - 1;
    if (patience < 0) return true;
    flock(players, LOCK_UN);
    return false;
}

void each(asio::steady_timer& timer, std::chrono::milliseconds time, const std::function<void()>& work) {
    timer.expires_after(time);
    timer.async_wait([&timer, time, work](asio::error_code error) {
        if (error) return;
        work();
        each(timer, time, work);
    });
}

}  // namespace

// server [LOGIN_PORT GAME_PORT [play|road]]
//
// Port 0, the default, chooses the port of the last start or, if it is in use, any free port. The server prints both
// ports in one line. If another server already uses this world, the new one prints the ports of that server and ends.
// If the server can't open the world, it prints the reason instead. With "play", it also refuses to start if a table
// isn't valid JSON, because it would crash later.
// With "play" or "road", the server ends when the last client has ended, and writes a log to the player's folder. With
// "road", each new world begins on the same day.
int main(int argc, char** argv) {
    const std::string kind = argc > 3 ? argv[3] : "";
    Files::setWritablePath(Files::playerFolder());
    std::error_code ignored;
    std::filesystem::create_directories(fileOf(""), ignored);
    // The world contains password hashes and private chats, which other users of this computer must not read.
    std::filesystem::permissions(fileOf(""), std::filesystem::perms::owner_all, ignored);
    std::FILE* answer = fdopen(dup(STDOUT_FILENO), "w");
    if (!kind.empty()) writeLog();
    std::setvbuf(stdout, nullptr, _IOLBF, 0);

    const auto fail = [answer](const std::string& reason) {
        // If the disk is full, the reason can't be written to the log.
        for (std::FILE* output : {stdout, answer}) std::fprintf(output, "%s\n", reason.c_str());
        return 1;
    };
    if (const std::string error = kind == "play" ? findSyntaxError() : ""; !error.empty()) return fail(error);
    try {
        for (int tries = 0; Storage::open() == Storage::Start::kTaken; ++tries) {
            if (const std::string ports = portsOfOther(); !ports.empty()) return std::fputs(ports.c_str(), answer) < 0;
            constexpr int kMax = 300;
            if (tries == kMax) throw std::runtime_error("another server uses it, but accepts no clients");
            std::this_thread::sleep_for(100ms);  // the other server is just starting or ending
        }
    } catch (const std::exception& fault) {
        return fail("The saved world can't be opened: " + std::string(fault.what()) + ".");
    }
    if (!kind.empty()) dup2(STDOUT_FILENO, STDERR_FILENO);  // until now, Storage could write to the terminal
    asio::io_context io;
    std::optional<LockstepClock> clock;
    if (kind == "road") {
        clock.emplace(io, fileOf("beat"));
        World::instance().makeRepeatable();
    }
    const Ports last = readPorts();
    const Acceptor login = acceptAt(io, argc > 1 ? std::atoi(argv[1]) : 0, last.login, Link::Mode::Login);
    const Acceptor game = acceptAt(io, argc > 2 ? std::atoi(argv[2]) : 0, last.game, Link::Mode::Game);
    setGamePort(game.port());
    const std::string ports = std::to_string(login.port()) + " " + std::to_string(game.port()) + "\n";
    Files::replace(fileOf("ports"), ports);
    std::fputs(ports.c_str(), answer);
    std::fclose(answer);

    // End the loop on these signals, so that Storage::close() saves the world.
    asio::signal_set ends(io, SIGINT, SIGTERM, SIGHUP);
    ends.async_wait([&io](asio::error_code, int) { io.stop(); });
    asio::steady_timer saving(io), living(io), watching(io);
    each(saving, 2s, Storage::save);
    each(living, 1s, [] {
        if (!Clock::isFrozen()) WorldRule::runSecond();
    });
    if (!kind.empty()) {
        each(watching, 100ms, [&io] {
            if (isAbandoned()) io.stop();
        });
    }
    io.run();
    Storage::close();
}
