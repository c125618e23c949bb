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

void TeamWarRoleView::initNode() {
    need("empty.invite").onTap(m_invite);
    need("role").onTap([this] { g_scene->openDialog("RoleInfoPanel", {{"id", m_shown.first}}); });
}

void TeamWarRoleView::setModel(const WarfareTeam& team, const WarfareRole* seated) {
    need("empty").setVisible(!seated);
    need("role").setVisible(seated);
    if (!seated) return;
    const bool isMine = seated == team.getMainRole();
    WarfareRole role = *seated;
    if (isMine) {  // the name, portrait and level in the room can be outdated
        const GamePlayer& player = GamePlayer::instance();
        role.name = player.getRoleName();
        role.icon = player.getIcon();
        role.level = player.getLevel();
    }
    const std::pair looks(role.id, role.icon);
    const bool isOther = std::exchange(m_shown, looks) != looks;
    if (auto* portrait = find<Sprite>("role.portrait")) {
        if (isOther) setPlayerIconNodeImage(*portrait, role.icon, role.name);
    } else if (isOther) {
        Node& figure = need("role.figure");
        figure.removeAllChildren();
        const auto [width, height] = figure.getContentSize();
        addPlayerFigure(figure, {width / 2, 0}, role.icon, height);
    }
    // The owner is ready when he has a line-up, that is, fight power. Before the server has created the room, only
    // isReady is known.
    const bool isOwner = role.id == team.ownerId;
    const bool isReady = role.isReady || (isOwner && team.id > 0 && role.power > 0);
    need<Label>("role.level").setString(std::to_string(role.level));
    need<Label>("role.name").setString(role.name);
    need<Label>("role.name").setColorId(isMine ? "G2" : "A0");
    if (Node* worth = find("role.worth")) {
        worth->setVisible(role.power > 0);  // 0: no line-up, or a room that exists only in this client
        worth->need<Label>("power").setString(Text::formatCount(role.power));
    }
    if (Node* mine = find("role.mine")) mine->setVisible(isMine);
    need("role.owner").setVisible(isOwner);
    need("role.ready").setVisible(isReady);
    need("role.waits").setVisible(!isReady);
}
