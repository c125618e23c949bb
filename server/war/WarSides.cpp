/*
 * Answers who fights for whom in a war and passes messages to the right players. Legions that
 * still fight are in m_legions; those that are out are in m_quit, and their members in m_fallen.
 * Names and points are looked up in both groups, but roles, main cities and the owner of a troop
 * only among the fighting legions. A member counts as a player if m_players has his id, and
 * otherwise as controlled by the computer.
 */
#include "war/WarSides.h"

#include <algorithm>
#include <functional>

#include "Util/FindIn.h"

// --- legions

std::string WarSides::legionName(int64_t id) const {
    const auto legion = m_legions.find(id);
    if (legion != m_legions.end()) return legion->second.group_name();
    const auto quit = std::ranges::find(m_quit, id, &msg::legionquitgroup::group_id);
    // hasLegion() takes the empty name as the sign of an unknown id.
    return quit == m_quit.end() ? "" : quit->group_name();
}
std::string WarSides::armyName(int64_t legion) const {
    // Id 0 gives "守军", the name for neutral guards. The suffix isn't doubled: "飞虎" becomes "飞虎军",
    // and "飞虎军" stays as it is.
    const std::string name = legion > 0 ? legionName(legion) : "守";
    return name.ends_with("军") ? name : name + "军";
}

int64_t WarSides::legionsPoints(int64_t legionId) const {
    const auto* out = findIn(m_quit, legionId, &msg::legionquitgroup::group_id);
    // The id must belong to a legion of this war, because at() throws for an unknown one.
    return out ? out->score() : m_legions.at(legionId).group_jifen();
}

bool WarSides::isMainCity(int64_t cityId) const {
    return std::ranges::any_of(m_legions, [cityId](const auto& entry) { return entry.second.main_city() == cityId; });
}

WarResultFlag WarSides::resultFor(int64_t legionId) const {
    // This must come first: when the war is over, m_legions is empty, and each legion would be
    // reported as out.
    if (isOver()) return WarResultFlag::kOver;
    return m_legions.contains(legionId) ? WarResultFlag::kGrouped : WarResultFlag::kOut;
}

// --- members and players

const msg::legionrole* WarSides::roleOf(int64_t id) const {
    for (const auto& [legionId, legion] : m_legions) {
        for (const msg::legionrole& role : legion.role_list()) {
            // The pointer leads into m_legions, so it must not be kept after the legion is removed
            // or its role list changes.
            if (role.base().id() == id) return &role;
        }
    }
    return nullptr;
}
std::vector<msg::legionrole> WarSides::allRoles() const {
    std::vector<msg::legionrole> roles = m_fallen;
    for (const auto& [id, legion] : m_legions)
        roles.insert(roles.end(), legion.role_list().begin(), legion.role_list().end());
    return roles;
}
int64_t WarSides::legionOf(const msg::legiontroop& troop) const {
    const msg::legionrole* role = roleOf(troop.role_id());
    // Troops of a legion that is out also give 0, like neutral guards, because roleOf() no longer
    // finds their owner.
    return role ? role->group_id() : 0;
}

std::vector<int64_t> WarSides::computerMembersOf(int64_t legionId) const {
    std::vector<int64_t> all;
    const auto legion = m_legions.find(legionId);
    if (legion == m_legions.end()) return all;
    for (const msg::legionrole& role : legion->second.role_list()) {
        // A player who hasn't entered the war yet isn't listed either, since has() asks only for a
        // record.
        if (!has(role.base().id())) all.push_back(role.base().id());
    }
    return all;
}

bool WarSides::hasPlayer(int64_t legionId) const {
    return std::ranges::any_of(m_players, [=](const auto& one) { return one.second.legion() == legionId; });
}
std::vector<WarFighter*> WarSides::allPlayersOf(int64_t legionId) {
    std::vector<WarFighter*> all;
    for (auto& [id, player] : m_players) {
        // The pointers stay valid when other players join, because a std::map doesn't move its
        // elements.
        if (player.legion() == legionId) all.push_back(&player);
    }
    return all;
}
std::vector<WarFighter*> WarSides::playersOf(int64_t legionId) {
    std::vector<WarFighter*> all = allPlayersOf(legionId);
    std::erase_if(all, std::not_fn(&WarFighter::hasEntered));
    return all;
}
WarFighter* WarSides::playerOf(const msg::legiontroop& troop) { return findIn(m_players, troop.role_id()); }

void WarSides::renameMember(const Lord& lord) {
    const auto rename = [&](msg::legionrole& role) {
        // The comparison of names keeps sendRole() from sending a role that hasn't changed.
        if (role.base().id() != lord.id || role.base().name() == lord.name) return;
        role.mutable_base()->set_name(lord.name);
        sendRole(role);
    };
    for (auto& [id, legion] : m_legions) std::ranges::for_each(*legion.mutable_role_list(), rename);
    // allRoles() still returns the fallen members, so they need the new name, too.
    std::ranges::for_each(m_fallen, rename);
}

// --- messages to players

void WarSides::sendToAll(const google::protobuf::Message& message, bool alsoWhoIsOut) const {
    for (const auto& [id, player] : m_players) {
        // Once the war is over, isOut() is true for everyone, so a message then reaches players
        // only with `alsoWhoIsOut`.
        if (player.hasEntered && (alsoWhoIsOut || !isOut(player))) player.send(message);
    }
}
void WarSides::tell(int64_t legionId, const google::protobuf::Message& message) const {
    for (const auto& [id, player] : m_players) {
        // Only the legion's id counts here, so players still get the message after their legion is
        // out.
        if (player.hasEntered && player.legion() == legionId) player.send(message);
    }
}
void WarSides::announce(int64_t legionId, const std::string& news) const {
    for (const auto& [id, player] : m_players) {
        if (player.hasEntered && player.legion() == legionId) player.announce(news);
    }
}

void WarSides::announceTeam(const msg::legiontroop& troop, const std::string& action, ChatType type) {
    const WarFighter* player = playerOf(troop);
    // The formation is found by the troop's id, and its name goes into the text. If no formation
    // of the player has this troop, nothing is announced.
    const auto* team = player ? findIn(player->own.biandui_list(), troop.id(), &msg::biandui::troop_id) : nullptr;
    if (team) player->announce("我方" + team->name() + action, type);
}
