#include "WarWeek/WarStageNode.h"

#include <nlohmann/json.hpp>

#include "Looks/PlayerPictures.h"
#include "Offices/Courtier.h"
#include "Pictures/ThemePeople.h"
#include "Scene.h"
#include "Serialize.h"
#include "UI/ViewUtil.h"
#include "Util/TimeText.h"
#include "platform/Label.h"
#include "platform/Sprite.h"

void WarStageNode::refreshNode() {
    observe(EntrantManager::instance());
    refresh();
}

void WarStageNode::updateLeftTime(int64_t seconds) {
    if (auto* time = find<Label>("time")) time->setString(formatDTime(Serialize::text("WarPanel_time"), seconds));
}

void WarStageNode::showWinners(const std::vector<WarWinner>& winners) {
    for (size_t place = 0; place < 3; ++place) {
        Node& stand = need("place" + std::to_string(place + 1));
        const WarWinner* winner = place < winners.size() && !winners[place].name.empty() ? &winners[place] : nullptr;
        stand.need("figure").setVisible(winner);
        stand.need("plate").setVisible(winner);
        stand.need("empty").setVisible(!winner);
        if (!winner) continue;
        for (const char* part : {"figure", "plate"})
            stand.need(part).onTap([id = winner->id] { g_scene->openDialog("Player.RoleInfoPanel", {{"id", id}}); });
        auto& figure = stand.need<Sprite>("figure");
        const Size room = figure.getContentSize();
        setPlayerFeltNodeResource(
            figure, winner->icon,
            winner->robe.empty()
                ? Theme::heroCard(getPlayerPerson(winner->icon, winner->name, 7 - static_cast<int>(place)), room)
                : courtierPicture(winner->name, winner->robe, room));
        auto& title = stand.need<Label>("plate.name");
        title.setString(winner->title);
        ViewUtil::shrinkToWidth(title, stand.need("plate").getContentSize().width - 16);
    }
}
