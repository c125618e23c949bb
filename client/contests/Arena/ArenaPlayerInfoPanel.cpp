/*
 * Fills the dialog once from the copy of the lord in m_args, so nothing is requested or observed
 * here. His place picks one of two looks for the header, a medal or a plate with text.
 */
#include "Arena/ArenaPlayerInfoPanel.h"

#include "Arena/PlacePlate.h"
#include "LineUp/PeakContestTeamRow.h"
#include "Looks/PlayerPictures.h"
#include "Serialize.h"
#include "platform/Sprite.h"

REGISTER_DIALOG(ArenaPlayerInfoPanel, "Arena.ArenaPlayerInfoPanel");

ArenaPlayerInfoPanel::ArenaPlayerInfoPanel(Args args) : m_args(std::move(args)) {
    fileName = "MenuScene/NodeUI/ArenaMainRankingItemDetails";
}

void ArenaPlayerInfoPanel::initNode() {
    const BasePlayer& player = m_args.player;
    need<Label>("name").setString(player.getName());
    need<Label>("pic.level").setString(std::to_string(player.getLevel()));
    setPlayerFigure(need<Sprite>("pic.icon"), player.getIcon());
    const std::string& legion = player.getGroupName();
    need<Label>("family").setString(legion.empty() ? Serialize::text("Arena_PlayerInfo_1")
                                                   : Serialize::format("Arena_PlayerInfo_4", legion));
    need<Label>("fightnum").setString(Serialize::format("Arena_PlayerInfo_3", player.getPower()));

    // Place 2 shows the medal with the number 2. Place 57 hides the whole "top" node and goes on
    // the plate, and 0, a lord without a place, gets a fixed text there.
    const int place = player.getRankIndex();
    const bool hasMedal = showMedal(need<Art>("top.medal"), place);
    need("top").setVisible(hasMedal);
    need("pic.rank").setVisible(!hasMedal);
    if (hasMedal) {
        need<Label>("top.number").setString(std::to_string(place));
    } else {
        need<PlacePlate>("pic.rank")
            .setString(place > 0 ? Serialize::format("Arena_PlayerInfo_2", place)
                                 : Serialize::text("Arena_HelpTips_1_c"));
    }

    PeakContestTeamRow::Infos heroes;
    // The values go by position, and their order differs from that of BasePlayer::Card, where
    // heroId and star come before level.
    for (const BasePlayer::Card& card : player.getCardList())
        heroes.push_back({card.id, card.level, card.star, card.heroId, card.awake});
    need<PeakContestTeamRow>("heroes").show(heroes);
}
