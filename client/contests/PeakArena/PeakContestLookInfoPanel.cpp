/*
 * Fills a dialog once with the data of one lord, which it holds as its own constant copy. The text
 * fields and the medal come first, then the three defence line-ups, whose cards are converted into
 * the form that the rows display. Nothing here asks the server or observes the arena, so an open
 * dialog keeps showing the state from when it was opened.
 */
#include "PeakArena/PeakContestLookInfoPanel.h"

#include "Arena/PlacePlate.h"
#include "LineUp/PeakContestTeamRow.h"
#include "Looks/PlayerPictures.h"
#include "Serialize.h"
#include "platform/Sprite.h"
#include "shared/contests/PeakContestTables.h"
#include "shared/heroes/HeroTables.h"

REGISTER_DIALOG(PeakContestLookInfoPanel, "PeakContest.PeakContestLookInfoPanel");

namespace {

// Keeps the order of the cards. A card whose type isn't in HeroConfig stays in the list with
// heroId 0, so the number of entries still matches the line-up.
PeakContestTeamRow::Infos heroesOf(const google::protobuf::RepeatedPtrField<msg::msgsupercompetecard>& cards) {
    PeakContestTeamRow::Infos heroes;
    for (const msg::msgsupercompetecard& card : cards) {
        heroes.push_back({.id = card.card_id(),
                          .level = card.level(),
                          .star = card.star(),
                          .heroId = HeroConfig::find(card.card_type()) ? card.card_type() : 0,
                          .awake = card.awake()});
    }
    return heroes;
}

}  // namespace

PeakContestLookInfoPanel::PeakContestLookInfoPanel(Args args) : m_args(std::move(args)) {
    fileName = "MenuScene/NodeUI/PeakContestLookInfo";
}

void PeakContestLookInfoPanel::initNode() {
    const msg::msgsupercompete& player = m_args.player;
    need<Label>("name").setString(player.name());
    setPlayerFigure(need<Sprite>("icon"), player.icon());
    need<Label>("level").setString(std::to_string(player.level()));
    need<PlacePlate>("rank").showPlace(player.rank_id());
    need<Label>("power").setString(Serialize::format("PeakBoard_power", player.power()));
    const std::string legion =
        player.group_name().empty() ? Serialize::text("PeakBoard_noLegion") : player.group_name();
    need<Label>("legion").setString(Serialize::format("PeakBoard_legion", legion));
    const int best = player.max_rank_id();
    const bool hasMedal = showMedal(need<Art>("medal"), best);
    need<Label>("best").setString(std::to_string(best));
    need<Label>("best").setColorId(hasMedal ? "paperInk" : "A0");

    // Counts from 1, because the nodes are named troop1 to troop3 and isHidden gets the same
    // number.
    int troop = 0;
    for (const auto* cards : {&player.card_list1(), &player.card_list2(), &player.card_list3()}) {
        ++troop;
        need<PeakContestTeamRow>("troop" + std::to_string(troop) + ".strip.heroes")
            .show(heroesOf(*cards), TopArenaRankingConfig::isHidden(player.rank_id(), troop));
    }
}
