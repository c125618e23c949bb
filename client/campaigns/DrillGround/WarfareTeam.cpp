/*
 * Turns room messages from two protocols into one WarfareTeam, and looks up what each feature has
 * registered about its rooms. TeamKind objects fill a table keyed by TeamType, and both room
 * constructors call TeamKind::describe to get the goal. The goal is therefore worked out once,
 * when the room is built, and a feature has to be registered before that.
 */
#include "DrillGround/WarfareTeam.h"

#include <algorithm>
#include <map>
#include <nlohmann/json.hpp>

#include "Player/GamePlayer.h"
#include "Scene.h"
#include "Serialize.h"
#include "Util/FindIn.h"
#include "Util/Record.h"
#include "proto/DailyCopy.pb.h"
#include "proto/TeamFight.pb.h"

namespace {

// The map is a local static, so it is built on first use. TeamKind objects that are statics in
// other source files can then register whatever the order in which those files are initialized.
std::map<TeamType, TeamKind::Info>& kinds() {
    static std::map<TeamType, TeamKind::Info> all;  // filled before the game starts
    return all;
}

// Reads the fields that msgteamrole and msg_team_member have in common.
template <class Record>
void read(WarfareRole& role, const Record& record) {
    role.id = record.role_id();
    role.name = record.role_name();
    role.icon = record.role_icon();
    role.level = record.role_level();
    role.rankLv = record.rank_level();
    role.groupId = record.group_id();
    role.groupName = record.group_name();
    role.groupTitle = record.group_title();
    role.power = record.fight_power();
    role.isReady = record.is_ready();
}

}  // namespace

WarfareRole::WarfareRole(const msg::msgteamrole& record) { read(*this, record); }
// read() leaves out vipLevel because only this message supplies it here; a role built from
// msgteamrole keeps 0.
WarfareRole::WarfareRole(const msg::msg_team_member& record) : vipLevel(record.vip_level()) { read(*this, record); }

// A second registration for the same type replaces the first.
TeamKind::TeamKind(TeamType type, Info info) { kinds()[type] = std::move(info); }

// A type without registration yields an empty goal, whose type is 0 and whose name is empty.
WarfareGoal TeamKind::describe(TeamType type, int copyId, int copyLevel, int copyKey) {
    const Info* kind = findIn(kinds(), type);
    return kind ? kind->describe(copyId, copyLevel, copyKey) : WarfareGoal();
}

void TeamKind::openPage(TeamType type) {
    if (const Info* kind = findIn(kinds(), type)) g_scene->openDialog(kind->page);
}

LineUp TeamKind::getLineUp(TeamType type) {
    const Info* kind = findIn(kinds(), type);
    return kind && kind->lineUp ? kind->lineUp() : LineUp();
}

std::string TeamKind::getLand(TeamType type) {
    const Info* kind = findIn(kinds(), type);
    return kind ? kind->land : "";
}

// Members are initialized in the order of the header, so type, copyId and copyLevel are set before
// goal reads them. Keep goal below them there. This message sets no type, so the default kWarTeam
// selects the description.
WarfareTeam::WarfareTeam(const msg::msgteaminfo& record)
    : id(record.team_id()),
      copyId(record.copy_id()),
      copyLevel(record.copy_level()),
      goal(TeamKind::describe(type, copyId, copyLevel, record.copy_key())),
      ownerId(record.owner_id()),
      roles(record.role_list().begin(), record.role_list().end()) {}

// Here def_team_id serves as copyId. copyLevel stays 0, and describe gets 0 for the level and the
// key.
WarfareTeam::WarfareTeam(const msg::msg_team& record)
    : id(record.team_id()),
      type(static_cast<TeamType>(record.team_type())),
      copyId(static_cast<int>(record.def_team_id())),
      goal(TeamKind::describe(type, copyId, 0)),
      ownerId(record.captain_id()),
      isAutoJoin(record.is_auto_fight()),
      roles(record.member_list().begin(), record.member_list().end()) {}

static std::string fullNameOf(const WarfareGoal& goal) {
    return goal.hardDesc.empty() ? goal.name : goal.name + "(" + goal.hardDesc + ")";
}
std::string warNameIn(const nlohmann::json& invitation) {
    const auto type = static_cast<TeamType>(Record::valueOr(invitation, "team_type", 0));
    const int copyId = Record::valueOr(invitation, "copy_id", 0);
    const std::string name = Record::textOr(invitation, "war_full_name");
    // A name carried by the invitation wins. Without one, copyId 0 gives an empty text; otherwise
    // the name is composed as in getWarFullName, so name "A" with hardDesc "B" becomes "A(B)".
    if (!name.empty() || copyId == 0) return name;
    return fullNameOf(TeamKind::describe(type, copyId, Record::valueOr(invitation, "copy_level", 0)));
}

std::string WarfareTeam::getWarFullName() const { return fullNameOf(goal); }

// The pointer leads into roles, so it must not be kept across a change of that vector.
const WarfareRole* WarfareTeam::getRole(int64_t roleId) const { return findIn(roles, roleId, &WarfareRole::id); }
const WarfareRole* WarfareTeam::getMainRole() const { return getRole(GamePlayer::instance().getPlayerID()); }

// The owner's own flag is ignored. A room with only the owner, or with no roles, gives no refusal.
std::string WarfareTeam::getRefusal() const {
    const bool isReady =
        std::ranges::all_of(roles, [this](const WarfareRole& role) { return role.isReady || role.id == ownerId; });
    return isReady ? "" : Serialize::text("Warfare_notReady");
}
