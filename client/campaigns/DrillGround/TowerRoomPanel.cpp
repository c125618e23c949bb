/*
 * Contains what the tower dialogs share: the seats, the line-up and the handling of a room that
 * may exist only in this client. Derived classes supply refresh(), the floor's name and the
 * storage of the line-up. They add their seats before they call showSeats().
 */
#include "DrillGround/TowerRoomPanel.h"

#include "DrillGround/RoomStart.h"
#include "LineUp/TerrBattleHeroPanel.h"
#include "Serialize.h"

void TowerRoomPanel::onOpen() {
    Dialog::onOpen();
    if (m_opensLineUp) openLineUp();
}

void TowerRoomPanel::onExitTowerTeam(TeamType type, const WarfareRole& who, bool isMe) {
    if (type != m_type) return;
    const WarfareTeam* team = WarfareManager::instance().getMyTeam(m_type);
    if (isMe || !team || team->ownerId != who.id)
        close();
    else
        refresh();
}

const WarfareTeam& TowerRoomPanel::showSeats() {
    WarfareManager& rooms = WarfareManager::instance();
    const WarfareTeam* known = rooms.getMyTeam(m_type);
    // The second argument tells whether a line-up is already saved, so the local room starts with
    // the right state.
    const WarfareTeam& team = known ? *known : rooms.createMyTeam(m_type, !TeamKind::getLineUp(m_type).empty());
    for (size_t i = 0; i < m_seats.size(); ++i)
        m_seats[i]->setModel(team, i < team.roles.size() ? &team.roles[i] : nullptr);
    return team;
}

std::string TowerRoomPanel::getHelpNote() const {
    const WarfareManager& rooms = WarfareManager::instance();
    // The owner fights for his own floor and needs no note. The test for a room also protects the
    // access to the team below.
    if (!rooms.hasTeam(m_type) || rooms.isTeamLeader(m_type)) return "";
    return Serialize::format("Tower_helping", rooms.getMyTeam(m_type)->goal.hardDesc);
}

void TowerRoomPanel::openLineUp() {
    RoomStart::takeBackReady(m_type);
    openDialog<TerrBattleHeroPanel>({
        .targetType = TerrBattleTarget::kTower,
        .attacker = getFloorName(),
        .heroSource = TeamKind::getLineUp(m_type),
        .battleHandler =
            [this](const LineUp& lineUp) {
                WarfareManager& rooms = WarfareManager::instance();
                // The line-up is saved in either case. If the player is in a room, the server is
                // told as well. Otherwise the local room is created again, so that it reflects
                // whether there are heroes now.
                saveLineUp(lineUp);
                if (rooms.hasTeam(m_type))
                    rooms.onWarEmbattleHerosRequest(lineUp, m_type);
                else
                    rooms.createMyTeam(m_type, !lineUp.empty());
                refresh();
                return true;
            },
    });
}

LineUp TowerRoomPanel::needLineUp() {
    LineUp lineUp = TeamKind::getLineUp(m_type);
    if (lineUp.empty()) {
        g_scene->showTipByKey("SingleDaily_TowerMain_8");
        openLineUp();
    }
    // This copy was taken before the line-up opened, so it stays empty even if the player then
    // chooses heroes. The caller has to stop in that case.
    return lineUp;
}
