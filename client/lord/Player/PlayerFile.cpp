#include "Player/PlayerFile.h"

#include "Player/GamePlayer.h"
#include "platform/Files.h"

namespace {
std::string player() { return std::to_string(GamePlayer::instance().getPlayerID()); }
}  // namespace

// Files of older versions have only one value per player, without a key. This value is returned for every key.
nlohmann::json PlayerFile::values(const std::string& key) const {
    const nlohmann::json players = Files::loadRecord(m_name);
    const auto own = players.find(player());
    if (own == players.end()) return nlohmann::json::object();
    return own->is_object() ? *own : nlohmann::json{{key, *own}};
}

void PlayerFile::set(const std::string& key, nlohmann::json value) const {
    nlohmann::json players = Files::loadRecord(m_name);
    nlohmann::json& own = players[player()];
    if (!own.is_object()) own = nlohmann::json::object();
    own[key] = std::move(value);
    Files::saveRecord(m_name, players);
}
