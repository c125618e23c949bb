/*
 * Turns the JSON result of a war into a Settlement and shows it in two dialogs. from_json fills
 * the structure and uses defaults for missing keys. The panel draws the legions and the best
 * lords, whose names and points it finds by id in the structure's maps, and hands a copy of the
 * structure to the reward dialog. That dialog takes the player's places from it and looks up the
 * rewards in the tables.
 */
#include <algorithm>
#include <nlohmann/json.hpp>

#include "Dialog.h"
#include "Item/ItemRow.h"
#include "Player/GamePlayer.h"
#include "Serialize.h"
#include "Util/FindIn.h"
#include "Util/NodeUtil.h"
#include "Util/Number.h"
#include "Util/Text.h"
#include "WarMap/GameMapManager.h"
#include "WarMap/WarMap.h"
#include "platform/Art.h"
#include "platform/Label.h"
#include "shared/war/LegionMapTables.h"

namespace {

// This is the number of banners in the panel, and also the last place for which rewards are looked
// up.
constexpr int kPlaces = 4;

// The result of a war.
struct Settlement {
    GameMapType map = GameMapType::kLegionMap;
    std::map<int64_t, std::string> legions, players;  // names by id
    std::map<int64_t, int64_t> points;                // points by legion
    std::vector<int64_t> ranking;                     // ids of the legions, the winner first
    std::vector<int64_t> miners, killers, builders;   // ids of the best lords
    std::vector<int> ownRanks;  // the player's places in these three rankings, then his legion's place
};

// Makes a map from a JSON array of objects: the field named by `id` becomes the key and the field
// named by `value` its value. A missing list gives an empty map, and a missing field counts as 0
// or an empty text. If an id occurs twice, the last entry wins.
template <class Value>
std::map<int64_t, Value> valuesOf(const nlohmann::json& msg, const char* list, const char* id, const char* value) {
    std::map<int64_t, Value> values;
    for (const nlohmann::json& entry : msg.value(list, nlohmann::json::array()))
        values[entry.value(id, int64_t{0})] = entry.value(value, Value());
    return values;
}

// The JSON library finds this function through the type of its argument, so it has to stay in the
// same namespace as Settlement.
void from_json(const nlohmann::json& json, Settlement& settlement) {
    // The defaults help with missing keys only. A key that is there with an unsuitable type, such
    // as null for a number, makes value() throw.
    settlement.map = static_cast<GameMapType>(json.value("map", static_cast<int>(settlement.map)));
    const nlohmann::json msg = json.value("msg", nlohmann::json::object());
    settlement.legions = valuesOf<std::string>(msg, "group_list", "group_id", "group_name");
    // The same list is read twice, once for the names and once for the points, so both maps have
    // the same ids.
    settlement.points = valuesOf<int64_t>(msg, "group_list", "group_id", "score");
    settlement.players = valuesOf<std::string>(msg, "role_list", "id", "name");
    // The current member is the default, so a missing key leaves the list as it is.
    settlement.ranking = msg.value("group_rank_list", settlement.ranking);
    settlement.miners = msg.value("wakuang_list", settlement.miners);
    settlement.killers = msg.value("shadi_list", settlement.killers);
    settlement.builders = msg.value("jianshe_list", settlement.builders);
    settlement.ownRanks = msg.value("my_rank_list", settlement.ownRanks);
}

}  // namespace

// The player's rewards for ore, kills, construction and his legion's place at the end of a war (结算奖励).
class LegionSettlementReward : public Dialog {
public:
    using Args = Settlement;
    explicit LegionSettlementReward(Args args) : m_args(std::move(args)) {
        fileName = "LegionScene/NodeUI/LegionSettlementReward";
        isQuickExit = true;
    }

protected:
    void initNode() override {
        constexpr size_t kRows = 4;  // the last row also contains the rewards of all further rankings
        std::array<RewardList, kRows> rewards;
        for (size_t i = 0; i < m_args.ownRanks.size(); ++i) {
            // A rank below 1 means that the player isn't ranked. He gets the rewards of place 4,
            // like everyone from the fourth place on: the ranks 0, 4 and 57 all become 4, while 2
            // stays 2.
            const int rank = m_args.ownRanks[i], place = rank < 1 || rank >= kPlaces ? kPlaces : rank;
            RewardList& row = rewards[std::min(i, kRows - 1)];
            // The tables count the rankings from 1, so index 0 asks for ranking 1. With six ranks,
            // the rewards for the indexes 3, 4 and 5 all go to the last row.
            for (const RewardItem& item : rewardsOf(rewardOf(static_cast<int>(i) + 1, place))) row.push_back(item);
            // The label shows the real rank, not the limited place. Rankings after the fourth have
            // no label of their own, they just add rewards to the last row.
            if (i < kRows)
                need<Label>("row" + std::to_string(i + 1) + ".place")
                    .setString(rank > 0 ? Serialize::format("LegionExit_place", Number::numberToWord(rank))
                                        : Serialize::text("LegionRanking_notRanked"));
        }
        for (size_t i = 0; i < kRows; ++i) {
            Node& row = need("row" + std::to_string(i + 1));
            // This also hides the rows beyond the end of ownRanks, because their lists have stayed
            // empty.
            row.setVisible(!rewards[i].empty());
            row.need<ItemRow>("items").show(rewards[i]);
        }
        constexpr float kAround = 76, kRow = 86;
        // Just the rows with rewards count for the size: if one of the four lists is empty, the
        // dialog is fitted to 3 rows.
        fitToRows(*m_csNode, kAround, kRow,
                  kRows - static_cast<size_t>(std::ranges::count_if(rewards, &RewardList::empty)));
    }

private:
    // The rewards depend on the map's type and level, the ranking and the place. If the tables
    // have no entry for the map or for the place, the result is empty and adds nothing to the row
    // in initNode.
    WarRewards rewardOf(int ranking, int place) const {
        const auto map = LegionMapRoomConfig::of(static_cast<int>(m_args.map), warMap(m_args.map).getMapLevel());
        const auto row = map ? LegionWarRewardConfig::of(*map, ranking, place) : nullptr;
        return row ? row->reward_list : WarRewards();
    }

    const Args m_args;
};
REGISTER_DIALOG(LegionSettlementReward, "Map.LegionSettlementReward");

// The result of the legion war (战争结算): the four legions in their order, and the best lords for ore, kills and
// construction.
class LegionSettlementPanel : public Dialog {
public:
    using Args = Settlement;
    explicit LegionSettlementPanel(Args args) : m_args(std::move(args)) {
        fileName = "LegionScene/NodeUI/LegionSettlement";
    }

protected:
    void initNode() override {
        // The winner's banner is between those of the second and the third legion.
        constexpr int kOrder[] = {2, 1, 3, 4};
        // The number in the holder's name is a position on the screen, not a place: "legion1"
        // shows the second legion and "legion2" the winner.
        for (int i = 0; i < kPlaces; ++i) showLegion("legion" + std::to_string(i + 1), kOrder[i]);
        showBest("best1", m_args.miners);
        showBest("best2", m_args.killers);
        showBest("best3", m_args.builders);
        need("rewards").setVisible(!m_args.ownRanks.empty());
        // m_args is constant, so the reward dialog gets a copy and the panel can open it again
        // with the same data.
        need("rewards").onTap([this] { openDialog<LegionSettlementReward>(m_args); });
    }

private:
    void showLegion(const std::string& holder, int place) {
        Node &step = need(holder), &flag = step.need("flag");
        // Places count from 1 and the ranking's indexes from 0. If just two legions are in the
        // ranking, the holders for the places 3 and 4 show neither flag nor stone.
        const bool isThere = place <= std::ssize(m_args.ranking);
        flag.setVisible(isThere);
        step.need("stone").setVisible(isThere);
        if (!isThere) return;
        const int64_t id = m_args.ranking[static_cast<size_t>(place) - 1];
        const std::string name = valueIn(m_args.legions, id);
        // The colours are the same as on the map. They are calculated here, because the map may not have been loaded.
        const std::string tones = WarMap::getLegionColor({m_args.ranking.begin(), m_args.ranking.end()}, id);
        constexpr float kBanner = 1.1f, kPennant = 3.4f;
        flag.need<Art>("banner").setArt({.name = "banner", .tones = tones, .scale = kBanner});
        for (const char* side : {"left", "right"})
            flag.need<Art>(side).setArt({.name = "pennant", .tones = tones, .scale = kPennant});
        flag.need<Label>("mark").setString(Text::getChar(name, 1));
        step.need<Label>("stone.name").setString(name);
        step.need<Label>("stone.points")
            .setString(Serialize::format("LegionPoints_points", valueIn(m_args.points, id)));
        rise(flag, place);
    }

    // The banners appear one after the other, the winner's last.
    static void rise(Node& flag, int place) {
        constexpr float kStep = 0.25f, kTime = 0.35f, kWay = 40;
        flag.setOpacity(0);
        // The flag starts below its position in the layout, and the action moves it up by the same
        // distance. Both have to use kWay, or the flag would end in the wrong place.
        flag.setPositionY(flag.getPositionY() - kWay);
        // The delay grows towards the winner: 0.25 for place 4, 0.5 for place 3, 0.75 for place 2
        // and 1 for place 1.
        flag.runAction(sequence(delay(kStep * static_cast<float>(kPlaces - place + 1)),
                                parallel(fadeIn(kTime), moveBy(kTime, {0, kWay}).eased(Ease::BackOut))));
    }

    void showBest(const std::string& column, const std::vector<int64_t>& players) {
        constexpr size_t kBest = 3;
        for (size_t i = 0; i < kBest; ++i) {
            auto& name = need<Label>(column + ".name" + std::to_string(i + 1));
            // Longer lists are cut after three lords. In shorter ones the free places get the id 0
            // and go through the same steps, so all three labels are set.
            const int64_t id = i < players.size() ? players[i] : 0;
            name.setString(valueIn(m_args.players, id));
            name.setColorId(id == GamePlayer::instance().getPlayerID() ? "G2" : "A0");
        }
    }

    const Args m_args;
};
REGISTER_DIALOG(LegionSettlementPanel, "Map.LegionSettlementPanel");
