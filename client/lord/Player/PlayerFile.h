#pragma once

#include <nlohmann/json.hpp>
#include <string>

#include "Util/Record.h"

// What this device remembers for the player who is logged in. Several who play on it share a file, each with values of
// his own:
//
//   constexpr PlayerFile kLineUps{"LineUps"};
//   kLineUps.set("tower", heroes);
//   const auto heroes = kLineUps.get("tower", std::vector<int>{});
class PlayerFile {
public:
    constexpr explicit PlayerFile(const char* name) : m_name(name) {}

    // The other value where nothing of its type is stored.
    template <class T>
    T get(const std::string& key, T otherwise) const {
        return Record::valueOr(values(key), key, std::move(otherwise));
    }
    void set(const std::string& key, nlohmann::json value) const;  // on the disk at once

    // Whether he has seen what happens again and again, this time: `time` tells one from the next.
    bool isSeen(const std::string& key, int64_t time) const { return get<int64_t>(key, kNever) == time; }
    void setSeen(const std::string& key, int64_t time) const { set(key, time); }

private:
    static constexpr int64_t kNever = -2;
    nlohmann::json values(const std::string& key) const;

    const char* m_name;
};
