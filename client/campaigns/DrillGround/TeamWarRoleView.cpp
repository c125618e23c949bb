#include "DrillGround/TeamWarRoleView.h"

#include <nlohmann/json.hpp>

#include "Looks/LookPictures.h"
#include "Looks/PlayerPictures.h"
#include "Player/GamePlayer.h"
#include "Scene.h"
#include "Serialize.h"
#include "Util/Text.h"
#include "platform/Label.h"
#include "platform/Sprite.h"

void TeamWarRoleView::initData() {
    need("empty.invite").onTap(m_invite);
    need("role").onTap([this] { g_scene->openDialog("RoleInfoPanel", {{"id", m_shown}}); });
}

void TeamWarRoleView::setModel(const WarfareTeam& team, const WarfareRole* role) {
    need("empty").setVisible(!role);
    need("role").setVisible(role);
    if (!role) return;
    const bool isOther = std::exchange(m_shown, role->id) != role->id;
    if (auto* portrait = find<Sprite>("role.portrait")) {
        if (isOther) setPlayerIconNodeImage(*portrait, role->icon, role->name);
    } else if (isOther) {
        Node& figure = need("role.figure");
        figure.removeAllChildren();
        const auto [width, height] = figure.getContentSize();
        addPlayerFigure(figure, {width / 2, 0}, role->icon, height);
    }
    // Its owner is, unless he has nobody to fight with yet: his own client knows that before it opens the room.
    const bool isOwner = role->id == team.ownerId, isReady = role->isReady || (isOwner && team.id > 0);
    // His own may have risen since he sat down.
    const int level = role == team.getMainRole() ? GamePlayer::instance().getLevel() : role->level;
    need<Label>("role.level").setString(std::to_string(level));
    need<Label>("role.name").setString(role->name);
    need<Label>("role.name").setColorId(role == team.getMainRole() ? "G2" : "A0");
    if (Node* worth = find("role.worth")) {
        worth->setVisible(role->power > 0);  // not before he has a line-up
        worth->need<Label>("power").setString(Text::formatCount(role->power));
    }
    if (Node* mine = find("role.mine")) mine->setVisible(role == team.getMainRole());
    need("role.owner").setVisible(isOwner);
    need("role.ready").setVisible(isReady);
    need("role.waits").setVisible(!isReady);
}
