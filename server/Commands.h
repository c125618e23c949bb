#pragma once

#include <functional>
#include <sstream>
#include <string>

#include "Server.h"

// Commands for roads and tests. They are sent as a chat message, for example "give 1001 3". On a server for players,
// only "command_on" and "recharge" run. Most commands are in the file of the feature that they change, and the general
// ones in account/Exchange.cpp:
//
//   const Command give("give", [](Peer& peer, int typeId, int64_t count) { giveItems(peer, {{typeId, count}}); });
//
// Missing parameters are 0 or empty. The error kNoCommand means that there is no such command, that it doesn't run on
// this server, or that it can't do what was asked.
inline constexpr int kNoCommand = 10801;

class Command {
public:
    template <class Work>
    Command(const std::string& name, Work work) : Command(name, std::function(std::move(work))) {}
    template <class... Values>
    Command(const std::string& name, std::function<void(Peer&, Values...)> work) {
        add(name, [work = std::move(work)](Peer& peer, std::istream& words) {
            std::tuple<std::decay_t<Values>...> values;  // in a tuple, because its elements are read from left to right
            std::apply([&](auto&... value) { (..., static_cast<void>(words >> value)); }, values);
            std::apply([&](auto&... value) { work(peer, value...); }, values);
        });
    }
    // Runs a command with its parameters. Returns false if there is no such command.
    static bool run(Peer& peer, const std::string& line);

private:
    static void add(const std::string& name, std::function<void(Peer&, std::istream&)> work);
};
