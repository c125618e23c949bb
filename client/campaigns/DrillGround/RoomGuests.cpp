/*
 * Supplies the two callbacks of an invite list for one kind of room: sending the invitation, and a
 * status text that stays empty while nothing speaks against inviting the lord.
 */
#include "DrillGround/RoomGuests.h"

#include "DrillGround/WarfareManager.h"
#include "Serialize.h"
#include "WarTower/WarTowerManager.h"

InviteListNode::Info roomGuests(TeamType type) {
    const auto getStatus = [type](const InviteLord& lord) {
        const WarfareManager& rooms = WarfareManager::instance();
        const WarfareTeam* team = rooms.getMyTeam(type);
        // canInvite() doesn't check the minimum level of the war tower.
        const bool isTooLow = type == TeamType::kWarTowerTeam && lord.level < WarTowerManager::getOpenLevel();
        // Membership is tested first, so a lord in the room is reported as present even if
        // canInvite() rejects him.
        return team && team->getRole(lord.id)          ? Serialize::text("Warfare_isHere")
               : rooms.canInvite(lord.id) && !isTooLow ? ""
                                                       : Serialize::text("Warfare_tooLow");
    };
    return {.onInvite = [type](int64_t id) { WarfareManager::instance().onGetTowerInviteRequest(id, type); },
            .getStatus = getStatus};
}
