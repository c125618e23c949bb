/*
 * Shows two rankings of the emperor war, the lords by dragon qi and the teams by their result, as
 * the same kind of table. The standingOf() overloads turn a lord or a team into a common row, and
 * standingsOf() does this for a whole list. It keeps the order, which KingWarData has already
 * sorted. Each panel also supplies the player's own row and falls back to ownStanding() if the
 * list has none for him.
 */
#include "EmperorWar/KingWarData.h"
#include "Player/OwnStanding.h"
#include "Standings/WarStandingsPanel.h"
#include "Util/FindIn.h"
#include "WarWeek/EntrantManager.h"

namespace {

WarStanding standingOf(const KingWarRole& role) {
    return {role.id, role.loongRank, role.level, role.name, role.getAreaName(), role.loongVal};
}
// A team appears under its leader's id, name and server. Its value is the number of cities,
// followed by the members left.
WarStanding standingOf(const KingWarResult& team) {
    return {team.leaderId, team.rank, team.level, team.name, team.getAreaName(), team.cityNum, team.leftMember};
}

template <class Row>
std::vector<WarStanding> standingsOf(const std::vector<Row>& rows) {
    std::vector<WarStanding> standings;
    // The type of the row selects the overload, so another kind of ranking needs only its own
    // standingOf().
    for (const Row& row : rows) standings.push_back(standingOf(row));
    return standings;
}

}  // namespace

// The ranking of lords by dragon qi (龙气).
class KingWarLoongRankPanel : public WarStandingsPanel {
public:
    KingWarLoongRankPanel()
        : WarStandingsPanel({.title = "KingWar_loongRank", .from = "KingWar_area", .value = "KingWar_loong"}) {}

protected:
    std::vector<WarStanding> getRankData() const override { return standingsOf(emperorWar().getLoongRank()); }
    WarStanding getMyRank() const override {
        const auto* own = findIn(emperorWar().getLoongRank(), GamePlayer::instance().getPlayerID(), &KingWarRole::id);
        return own ? standingOf(*own) : ownStanding();
    }
};
REGISTER_DIALOG(KingWarLoongRankPanel, "LegionEntrant.KingWarLoongRankPanel");

// The ranking of the teams at the end of the war.
class KingWarResultRankPanel : public WarStandingsPanel {
public:
    KingWarResultRankPanel()
        : WarStandingsPanel({.title = "KingWar_resultRank",
                             .from = "KingWar_area",
                             .value = "KingWar_cities",
                             .count = "KingWar_leftMembers"}) {}

protected:
    std::vector<WarStanding> getRankData() const override { return standingsOf(emperorWar().getResultRank()); }
    WarStanding getMyRank() const override {
        // Searches by team id, because a result holds only the leader's id. A member who isn't the
        // leader thus also finds his team, shown under the leader's name.
        const auto* own = findIn(emperorWar().getResultRank(), emperorWar().getMyTeamId(), &KingWarResult::teamId);
        return own ? standingOf(*own) : ownStanding();
    }
};
REGISTER_DIALOG(KingWarResultRankPanel, "LegionEntrant.KingWarResultRankPanel");
