/*
 * Shows one seat of a room: either an invitation or the lord who sits there. setModel can be
 * called again for each change of the room, and redraws the figure just when another lord takes
 * the seat. The id in m_shown serves both that check and the tap on the figure.
 */
#include "Warfare/TeamWarRoleView.h"

#include <nlohmann/json.hpp>

#include "Player/LookPictures.h"
#include "Scene.h"
#include "Serialize.h"
#include "Util/Text.h"
#include "platform/Label.h"

void TeamWarRoleView::initData() {
    need("empty.invite").onTap(m_invite);
    need("role.figure").onTap([this] { g_scene->openDialog("RoleInfoPanel", {{"id", m_shown}}); });
}

void TeamWarRoleView::setModel(const WarfareTeam& team, const WarfareRole* role) {
    need("empty").setVisible(!role);
    need("role").setVisible(role);
    if (!role) return;
    if (std::exchange(m_shown, role->id) != role->id) {
        Node& figure = need("role.figure");
        figure.removeAllChildren();
        const auto [width, height] = figure.getContentSize();
        addPlayerFigure(figure, {width / 2, 0}, role->icon, height);
    }
    const bool isOwner = role->id == team.ownerId, isReady = isOwner || role->isReady;
    need<Label>("role.level").setString(std::to_string(role->level));
    need<Label>("role.name").setString(role->name);
    // This compares pointers, so role must be the team's own entry; a copy with the same id would
    // get A0.
    need<Label>("role.name").setColorId(role == team.getMainRole() ? "G2" : "A0");
    need("role.worth").setVisible(role->power > 0);  // not before he has a line-up
    need<Label>("role.worth.power").setString(Text::formatCount(role->power));
    need("role.owner").setVisible(isOwner);
    need("role.ready").setVisible(isReady);
    need("role.waits").setVisible(!isReady);
}
