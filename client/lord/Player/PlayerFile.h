#pragma once

#include <nlohmann/json.hpp>
#include <string>

#include "Util/Record.h"

// Stores data on this device for the player who is logged in. Several players can use the same device: the file has
// separate values for each of them.
//
//   constexpr PlayerFile kLineUps{"LineUps"};
//   kLineUps.set("tower", heroes);
//   const auto heroes = kLineUps.get("tower", std::vector<int>{});
class PlayerFile {
public:
    constexpr explicit PlayerFile(const char* name) : m_name(name) {}

    // Returns `otherwise` if no value of this type is stored.
    template <class T>
    T get(const std::string& key, T otherwise) const {
        return Record::valueOr(values(key), key, std::move(otherwise));
    }
    void set(const std::string& key, nlohmann::json value) const;  // writes the file immediately

    // Stores whether the player has seen something that happens repeatedly. `time` identifies the occurrence, so the
    // next one counts as unseen.
    bool isSeen(const std::string& key, int64_t time) const { return get<int64_t>(key, kNever) == time; }
    void setSeen(const std::string& key, int64_t time) const { set(key, time); }

private:
    static constexpr int64_t kNever = -2;
    nlohmann::json values(const std::string& key) const;

    const char* m_name;
};
