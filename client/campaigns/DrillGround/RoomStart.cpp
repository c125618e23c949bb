/*
 * Controls the single button of a room by reading the current state from WarfareManager on each
 * call. Nothing is stored here, so a dialog has to call show() again after every change in the
 * room. press() repeats the checks itself and doesn't rely on how the button looks.
 */
#include "DrillGround/RoomStart.h"

#include <algorithm>

#include "DrillGround/WarfareManager.h"
#include "Scene.h"
#include "Serialize.h"
#include "Util/FindIn.h"
#include "platform/Widgets.h"

static bool fights(TeamType type) { return std::ranges::count(WarfareManager::instance().getNowWarState(), type) > 0; }
static bool isReady(const WarfareTeam& team) { return team.getMainRole() && team.getMainRole()->isReady; }

void RoomStart::show(Button& button, TeamType type) {
    const WarfareManager& rooms = WarfareManager::instance();
    if (!rooms.hasTeam(type)) return;
    const WarfareTeam& team = mustExist(rooms.getMyTeam(type));
    const bool isOwner = rooms.isTeamLeader(type), isGuestReady = !isOwner && isReady(team);
    // A running fight takes precedence over the player's role. A guest who is ready gets the
    // opposite text, because his next press takes the report back.
    button.setString(Serialize::text(fights(type)   ? "Warfare_fights"
                                     : isOwner      ? "Warfare_start"
                                     : isGuestReady ? "Warfare_notYet"
                                                    : "Warfare_ready"));
    button.setKind(isGuestReady ? Button::Kind::Secondary : Button::Kind::Primary);
    button.setEnabledLook(!fights(type) && (!isOwner || team.getRefusal().empty()));
}

void RoomStart::press(TeamType type, const std::function<void()>& embattle, int copyId) {
    WarfareManager& rooms = WarfareManager::instance();
    if (!rooms.hasTeam(type)) return;
    if (fights(type)) return g_scene->showTipByKey("Warfare_fights");
    // This check comes before both requests, so neither a ready report nor a start is sent without
    // a line-up. After choosing one, the player has to press again.
    if (!rooms.hadEmbattled(type)) {
        g_scene->showTipByKey("Warfare_noLineUp");
        return embattle();
    }
    const WarfareTeam& team = mustExist(rooms.getMyTeam(type));
    if (!rooms.isTeamLeader(type))
        rooms.onPrepareWarRequest(!isReady(team), type);
    else if (const std::string refusal = team.getRefusal(); !refusal.empty())
        g_scene->showTips(refusal);
    else
        rooms.onWarfareBattleRequest(type, copyId);
}

void RoomStart::takeBackReady(TeamType type) {
    WarfareManager& rooms = WarfareManager::instance();
    // hasTeam() must come first, because mustExist() needs a room.
    if (rooms.hasTeam(type) && !rooms.isTeamLeader(type) && isReady(mustExist(rooms.getMyTeam(type))))
        rooms.onPrepareWarRequest(false, type);
}
