#pragma once

#include <optional>
#include <string>
#include <utility>
#include <vector>

#include "Metadatas/TableRows.h"

// The relation between two lords, in a team and on the map.
enum class MatchRelationType {
    kSingle = 0,  // no relation
    kJun = 1,     // lord of vassals (君)
    kChen = 2,    // vassal (臣)
    kAlly = 3,    // ally (同盟)
    kTongPao = 4  // another vassal of the same lord (同袍)
};

// The areas of the match, such as 进阶区 and 高手区. Each area is for one or more tiers.
struct MatchingAreaConfig : Table<MatchingAreaConfig> {
    int id = 0;
    std::string rank_name, show_img;
    std::pair<int, int> office_area;  // lowest and highest tier
    FIELDS(id, rank_name, show_img, office_area);
};

// The groups of lords who meet in a match, by their levels. Players can invite only lords of their own group.
struct MatchingRoomConfig : Table<MatchingRoomConfig> {
    int id = 0, Minlevel = 0, Maxlevel = 0;
    // Columns for the server. `player` contains cities where lords start, and `Maxpeople` is the maximum number of
    // lords.
    std::vector<int> npcid, player, type;
    int max_area = 0, Maxpeople = 0, Minoffice = 0, Maxoffice = 0;
    FIELDS(named("ID", id), Minlevel, Maxlevel, npcid, player, type, max_area, Maxpeople, Minoffice, Maxoffice);
};

// The goal of a season: a tier. The player also reaches the goal with kWins victories.
struct SeasonConfig : Table<SeasonConfig> {
    static constexpr int kWins = 10;

    int id = 0, rank_limit = 0;  // `rank_limit`: the tier to reach
    std::pair<int, int> reward;
    FIELDS(id, rank_limit, reward);
};

// The rewards at the end of a season, depending on the highest tier that the player has reached in it.
struct SeasonRewardConfig : Table<SeasonRewardConfig> {
    static Found<SeasonRewardConfig> of(int season, int tier) { return find(keyOf(season, 1000, tier)); }

    int id = 0;
    std::vector<std::pair<int, int>> office_reward;
    // Returns the first reward, which the dialogs show.
    static std::optional<std::pair<int, int>> firstOf(int season, int tier) {
        const auto row = of(season, tier);
        if (!row || row->office_reward.empty()) return std::nullopt;
        return row->office_reward.front();
    }
    FIELDS(id, office_reward);
};
