#pragma once

#include <optional>
#include <string>
#include <utility>
#include <vector>

#include "Metadatas/TableRows.h"

// Where the tiers fight.
struct MatchingAreaConfig : Table<MatchingAreaConfig> {
    int id = 0;
    std::string rank_name, show_img;
    std::pair<int, int> office_area;  // its lowest and its highest tier
    FIELDS(id, rank_name, show_img, office_area);
};

// Lords of like levels; teams are of one type.
struct MatchingRoomConfig : Table<MatchingRoomConfig> {
    int id = 0, Minlevel = 0, Maxlevel = 0;
    // For the server alone: the lords whom the computer plays, the towns in which lords begin, and how many there are.
    std::vector<int> npcid, player, type;
    int max_area = 0, Maxpeople = 0, Minoffice = 0, Maxoffice = 0;
    FIELDS(named("ID", id), Minlevel, Maxlevel, npcid, player, type, max_area, Maxpeople, Minoffice, Maxoffice);
};

// The goal of a season, which so many victories reach as well.
struct SeasonConfig : Table<SeasonConfig> {
    static constexpr int kWins = 10;

    int id = 0, rank_limit = 0;  // the tier to reach
    std::pair<int, int> reward;
    FIELDS(id, rank_limit, reward);
};

// What the highest tier of a season is worth at its end.
struct SeasonRewardConfig : Table<SeasonRewardConfig> {
    static const SeasonRewardConfig* of(int season, int tier) { return find(keyOf(season, 1000, tier)); }

    int id = 0;
    std::vector<std::pair<int, int>> office_reward;
    // What is shown of it.
    static std::optional<std::pair<int, int>> firstOf(int season, int tier) {
        const SeasonRewardConfig* row = of(season, tier);
        if (!row || row->office_reward.empty()) return std::nullopt;
        return row->office_reward.front();
    }
    FIELDS(id, office_reward);
};
