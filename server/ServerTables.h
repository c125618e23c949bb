#pragma once

#include <string>
#include <utility>
#include <vector>

#include "Metadatas/TableRows.h"

// Returns where a table isn't valid JSON, with its file, line and column. Returns "" if all tables are valid.
std::string findSyntaxError();

// Tables that only the server reads. Their files in data/tables/ contain "server": true. If a rule needs another one of
// these tables, add its struct here.

// The guards of both arenas. They hold the places that no lord holds.
struct ArenaNPCConfig : Table<ArenaNPCConfig> {
    int id = 0, min_num = 0, max_num = 0;  // min_num and max_num: the first and the last place that such a guard holds
    int icon_type = 0, level = 0, power = 0;
    std::string name;
    std::vector<std::pair<int, int>> hero;  // by slot; ids of rows of HeroNpcConfig and BehaviorConfig
    FIELDS(id, name, min_num, max_num, icon_type, level, power, hero);
};

struct ArenaRankingConfig : Table<ArenaRankingConfig> {
    int id = 0, top = 0, lowest = 0;  // top and lowest: the places for which the row is valid, both included
    int solt_type = 0;                // selects the rows of ArenaSoltConfig for these places
    int coefficient = 0;
    std::vector<std::pair<int, int>> win_reward, lose_reward;  // for one challenge
    FIELDS(id, top, lowest, solt_type, win_reward, lose_reward, coefficient);
};

// The opponents that an arena offers to a lord. The numbers say how far their places are above his own, as fractions of
// his place: 0.2 at place 100 means place 80.
struct ArenaSoltConfig : Table<ArenaSoltConfig> {
    static constexpr int kSolts = 3;
    static Found<ArenaSoltConfig> of(int type, int solt) { return find((type - 1) * kSolts + solt); }

    int id = 0, solt_type = 0, solt = 0;
    double min_mun = 0, max_mun = 0;  // the largest and the smallest distance; 0: no opponent
    FIELDS(id, solt_type, solt, min_mun, max_mun);
};

// Advantages of awakened troops over certain troop types and countries: more damage dealt or less damage taken, or less
// damage from a wall.
struct ArmEffectConfig : Table<ArmEffectConfig> {
    int id = 0;
    std::vector<int> country, arm_type;
    bool if_wall_take = false;
    std::vector<std::pair<int, double>> num;
    std::string des;
    FIELDS(id, country, arm_type, if_wall_take, num, des);
};

// The extra points in the preliminaries of the tournament for a victory after this number of rounds.
struct CompetitionRoundConfig : Table<CompetitionRoundConfig> {
    int id = 0, add_point = 0;
    FIELDS(named("round", id), add_point);
};

// The attributes that an inscription for the lord's equipment can have, by the slot of the equipment.
struct InscriptionAttributeConfig : Table<InscriptionAttributeConfig> {
    static Found<InscriptionAttributeConfig> of(int pos, int index) { return find(keyOf(pos, 100, index)); }

    int id = 0, solt = 0, type = 0, weight = 0;
    std::vector<std::pair<int, int>> quality_weight;
    FIELDS(id, solt, type, weight, quality_weight);
};

// Drawings that decide for which slot the smithy makes an inscription; slot 0: a random one.
struct InscriptionItemConfig : Table<InscriptionItemConfig> {
    int id = 0, solt = 0, quality = 0;
    FIELDS(named("appoint_item", id), solt, quality);
};

// How the smithy's luck changes the chances for the quality of an inscription and for extra items. A row is valid from
// its `min_num` up to that of the next row.
struct InscriptionLuckyConfig : Table<InscriptionLuckyConfig> {
    static const InscriptionLuckyConfig& of(int fortune);

    int id = 0, min_num = 0, max_num = 0;
    std::string name;
    int res_id = 0, weight = 0;
    std::vector<std::pair<int, int>> arise_weight;
    std::vector<std::tuple<int, int, int>> arise_particular;  // item, count, weight
    FIELDS(id, name, res_id, min_num, max_num, weight, arise_weight, arise_particular);
};

// How often each hero comes when the player recruits heroes.
struct CardRecruitConfig : Table<CardRecruitConfig> {
    int id = 0, country_id = 0;
    std::string name;
    int weight1 = 0, weight2 = 0;  // weights in common and in special draws; 0: never
    int integral = 0;
    FIELDS(named("item_id", id), name, country_id, weight1, weight2, integral);
};

// How often each hero comes in the limited-time recruitment, where one hero is the exclusive one.
struct LimitRecruitConfig : Table<LimitRecruitConfig> {
    int id = 0;
    std::string name;
    int re_weight = 0, fe_weight = 0;  // weights for being recruited, and for being chosen as the exclusive hero
    int favours = 0;
    bool orange = false;  // can be the exclusive hero
    FIELDS(named("item_id", id), name, re_weight, fe_weight, favours, orange);
};

// Skill books and their fragments. No rule uses this table.
struct EmbroideredRewardConfig : Table<EmbroideredRewardConfig> {
    int id = 0, quality = 0, weight = 0, item_id = 0, num = 0;
    std::string name;
    FIELDS(id, quality, weight, item_id, num, name);
};

// The boxes that players get in a match (争霸赛) or in the emperor war (皇帝战), by the seconds since its start.
struct BattleBoxConfig : Table<BattleBoxConfig> {
    int id = 0, seconds = 0, drop_id = 0;
    FIELDS(id, seconds, drop_id);
};

// When some activities take place for all players, as a Recurrence (Calendar.h). The times of the other activities are
// in the code.
struct ActivityCalendarConfig : Table<ActivityCalendarConfig> {
    int id = 0;         // id of the activity
    std::string name;   // only for people who read the table
    int first_day = 1;  // day 1 is the day when the server opened
    int days = 7, every = 0;
    FIELDS(id, name, first_day, days, every);
};

// The look that an item unlocks: its PlayerEffectType, and its row in the table of that type.
struct ItemMappingConfig : Table<ItemMappingConfig> {
    int id = 0, type = 0, look = 0;
    int time_type = 1;  // 2: permanent
    FIELDS(named("item_id", id), type, named("id", look), time_type);
};
