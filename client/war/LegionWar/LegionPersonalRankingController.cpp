/*
 * Shows the points ranking that the manager holds, and the player's own line below it. Data flows
 * one way: the manager reports a new ranking or new map data, and refreshNode then rebuilds the
 * list and the own line from the manager's getters. A tap on the own line opens a tip with the
 * points by source, which are read at the moment of the tap.
 */
#include <algorithm>

#include "LegionWar/LegionMapManager.h"
#include "NodeView.h"
#include "Player/GamePlayer.h"
#include "Serialize.h"
#include "UI/HelpTips.h"
#include "UI/RankPageListLayer.h"
#include "UI/ShowRows.h"
#include "UI/ViewUtil.h"
#include "platform/Label.h"

namespace {

// The place is stored with the lord, because refreshNode leaves some lords out and the index in
// the remaining list can then differ from the place.
struct RankedPlayer {
    int place = 0;
    // This is a copy, so a row doesn't refer to the manager's list, which can change with the next
    // push.
    IntegralRank rank;
};

class PersonalRankingRow : public NodeView {
public:
    PersonalRankingRow() { fileName = "LegionScene/NodeUI/LegionPersonalRankingItem"; }
    void setModel(const RankedPlayer& player) {
        need<Label>("place").setString(std::to_string(player.place));
        need<Label>("name").setString(player.rank.name);
        need<Label>("score").setString(Serialize::format("LegionPoints_points", player.rank.value));
    }
};

}  // namespace

// The ranking of the lords in the legion war, by points. The player's own place is below the list.
class LegionPersonalRankingController : public NodeView, public WarMapObserver {
public:
    LegionPersonalRankingController() { fileName = "LegionScene/NodeUI/LegionPersonalRanking"; }
    void onEnter() override {
        observe(m_map);
        NodeView::onEnter();
    }
    void onGetIntegralRankInfo() override { refreshNode(); }
    void onGetLegionMapInfo() override { refreshNode(); }

protected:
    void initNode() override {
        setName("");
        setAnchorPoint({0, 0});
        need("own").onTap([this] { showDetails(); });
    }

    // Lords without points aren't in the list.
    void refreshNode() override {
        constexpr float kNameRoom = 66;
        const std::vector<IntegralRank>& ranking = m_map.getJifenRankList();
        std::vector<RankedPlayer> players;
        for (size_t i = 0; i < ranking.size(); ++i) {
            // The place comes from the index in the full ranking, not in the filtered one. With
            // the values 50, 0 and 30 the list shows the places 1 and 3.
            if (ranking[i].value > 0) players.push_back({static_cast<int>(i) + 1, ranking[i]});
        }
        const int place = m_map.getJiFenRank();
        // The search fails in two cases: getJiFenRank gives 0, which no entry has as its place, or
        // the player is in the ranking without points and was left out above. Both show him as not
        // ranked.
        const auto own = std::ranges::find(players, place, &RankedPlayer::place);
        const bool isRanked = own != players.end();
        need("own.place").setVisible(isRanked);
        need("own.score").setVisible(isRanked);
        need("own.notRanked").setVisible(!isRanked);
        need<Label>("own.name").setString(isRanked ? own->rank.name : GamePlayer::instance().getRoleName());
        // The width depends on the text, so this has to follow setString.
        ViewUtil::shrinkToWidth(need("own.name"), kNameRoom);
        if (isRanked) {
            need<Label>("own.place").setString(std::to_string(place));
            need<Label>("own.score").setString(Serialize::format("LegionPoints_points", own->rank.value));
        }
        // `own` points into `players`, so the own line has to be complete before the list is moved
        // away.
        showRows<PersonalRankingRow>(need("list"), std::move(players));
    }

private:
    // Shows the player's points from each source, and their maximum.
    void showDetails() {
        using enum LegionIntegralType;
        std::string text;
        for (const LegionIntegralType source : {kLegionTransport, kLegionBuild, kLegionKill, kLegionDamage}) {
            // The number of the enum value is part of the text's key, so a further source in this
            // loop also needs a text with its number.
            const std::string key = "LegionRanking_source" + std::to_string(static_cast<int>(source));
            text += (text.empty() ? "" : "\n") +
                    Serialize::format(key, m_map.getJifenDetail(source), m_map.getJifenMax(source));
        }
        dialogOwnerOf(*this).openDialog<HelpTips>({.text = text, .node = need("own.details").weak_from_this()});
    }

    LegionMapManager& m_map = LegionMapManager::instance();
};
REGISTER_VIEW(LegionPersonalRankingController, "Map.LegionPersonalRankingController");
