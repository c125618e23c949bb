/*
 * Stores values per player in a named record: one JSON object with player ids as keys, so several
 * accounts can share it.
 */
#include "Player/PlayerFile.h"

#include "Player/GamePlayer.h"
#include "platform/Files.h"

namespace {
std::string player() { return std::to_string(GamePlayer::instance().getPlayerID()); }
}  // namespace

nlohmann::json PlayerFile::values() const {
    return Record::valueOr(Files::loadRecord(m_name), player(), nlohmann::json::object());
}

void PlayerFile::set(const std::string& key, nlohmann::json value) const {
    nlohmann::json players = Files::loadRecord(m_name);
    nlohmann::json& own = players[player()];
    // A new player's entry starts as null and becomes an object here.
    if (!own.is_object()) own = nlohmann::json::object();
    own[key] = std::move(value);
    Files::saveRecord(m_name, players);
}
