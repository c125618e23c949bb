/*
 * Keeps the chat commands by name: the constructors of Command register them with add(), and run()
 * splits a line and calls the matching one.
 */
#include "Commands.h"

#include <map>

namespace {
// Created on first use, because global Command objects in other files may register before this
// file's globals are initialized.
auto& commands() {
    static std::map<std::string, std::function<void(Peer&, std::istream&)>> all;
    return all;
}
}  // namespace

void Command::add(const std::string& name, std::function<void(Peer&, std::istream&)> work) {
    if (!commands().emplace(name, std::move(work)).second) throw std::logic_error("a second command " + name);
}

bool Command::run(Peer& peer, const std::string& line) {
    // The command reads its parameters from the rest of this stream.
    std::istringstream words(line);
    std::string name;
    words >> name;
    const auto command = commands().find(name);
    if (command == commands().end()) return false;
    command->second(peer, words);
    return true;
}
