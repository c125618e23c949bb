#pragma once

#include <functional>
#include <sstream>
#include <string>

#include "Server.h"

// What developers type and what roads ask of the server, by the road of a chat line: "give 1001 3". Each command stands
// beside the rules that it serves:
//
//   const Command give("give", [](Peer& peer, int typeId, int64_t count) { giveItems(peer, {{typeId, count}}); });
//
// Words that are missing are 0 or empty.
// A command that can't do what the words ask refuses with kNoCommand.
inline constexpr int kNoCommand = 10801;

class Command {
public:
    template <class Work>
    Command(const std::string& name, Work work) : Command(name, std::function(std::move(work))) {}
    template <class... Values>
    Command(const std::string& name, std::function<void(Peer&, Values...)> work) {
        add(name, [work = std::move(work)](Peer& peer, std::istream& words) {
            std::tuple<std::decay_t<Values>...> values;  // read from the left to the right
            std::apply([&](auto&... value) { (..., static_cast<void>(words >> value)); }, values);
            std::apply([&](auto&... value) { work(peer, value...); }, values);
        });
    }
    // False when there is no such command.
    static bool run(Peer& peer, const std::string& line);

private:
    static void add(const std::string& name, std::function<void(Peer&, std::istream&)> work);
};
