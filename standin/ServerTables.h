#pragma once

#include <string>
#include <utility>
#include <vector>

#include "Metadatas/TableRows.h"

// The tables that the client ships but never reads: what the game server goes by. Their files say "server": true, and
// one that a rule wants gets its struct here.

// Who holds the arena's ranks until a lord takes them.
struct ArenaNPCConfig : Table<ArenaNPCConfig> {
    int id = 0, min_num = 0, max_num = 0;  // the ranks, both included
    int icon_type = 0, level = 0, power = 0;
    std::string name;
    std::vector<std::pair<int, int>> hero;  // by slot, rows of HeroNpcConfig and BehaviorConfig
    FIELDS(id, name, min_num, max_num, icon_type, level, power, hero);
};

struct ArenaRankingConfig : Table<ArenaRankingConfig> {
    int id = 0, top = 0, lowest = 0;  // the ranks, both included
    int solt_type = 0;                // the band's rows of ArenaSoltConfig
    int coefficient = 0;
    std::vector<std::pair<int, int>> win_reward, lose_reward;  // of one challenge
    FIELDS(id, top, lowest, solt_type, win_reward, lose_reward, coefficient);
};

// The three opponents that the arena offers: how far above a lord each of them stands, in parts of his own rank.
struct ArenaSoltConfig : Table<ArenaSoltConfig> {
    static constexpr int kSolts = 3;
    static const ArenaSoltConfig* of(int type, int solt) { return find((type - 1) * kSolts + solt); }

    int id = 0, solt_type = 0, solt = 0;
    double min_mun = 0, max_mun = 0;  // at most and at least; 0: nobody stands there
    FIELDS(id, solt_type, solt, min_mun, max_mun);
};

// What an awakened arm has over others: more damage or less, against troops of these types and countries, or a wall.
struct ArmEffectConfig : Table<ArmEffectConfig> {
    int id = 0;
    std::vector<int> country, arm_type;
    bool if_wall_take = false;
    std::vector<std::pair<int, double>> num;
    std::string des;  // the same in words
    FIELDS(id, country, arm_type, if_wall_take, num, des);
};

// What the tournament adds for a fight that was over in so many rounds.
struct CompetitionRoundConfig : Table<CompetitionRoundConfig> {
    int id = 0, add_point = 0;
    FIELDS(named("round", id), add_point);
};

// The attributes that an inscription for a slot of the lord's equipment can carry.
struct InscriptionAttributeConfig : Table<InscriptionAttributeConfig> {
    static const InscriptionAttributeConfig* of(int pos, int index) { return find(keyOf(pos, 100, index)); }

    int id = 0, solt = 0, type = 0, weight = 0;
    std::vector<std::pair<int, int>> quality_weight;
    FIELDS(id, solt, type, weight, quality_weight);
};

// The drawings by which the forge makes an inscription for a certain slot; 0: for any.
struct InscriptionItemConfig : Table<InscriptionItemConfig> {
    int id = 0, solt = 0, quality = 0;
    FIELDS(named("appoint_item", id), solt, quality);
};

// What the forge's fortune adds to the chances of an inscription's qualities and of what is left over. A row holds
// until the next one begins.
struct InscriptionLuckyConfig : Table<InscriptionLuckyConfig> {
    static const InscriptionLuckyConfig& of(int fortune);

    int id = 0, min_num = 0, max_num = 0;
    std::string name;
    int res_id = 0, weight = 0;
    std::vector<std::pair<int, int>> arise_weight;
    std::vector<std::tuple<int, int, int>> arise_particular;  // an item, its count, the weight
    FIELDS(id, name, res_id, min_num, max_num, weight, arise_weight, arise_particular);
};

// How often a hero comes when heroes are recruited.
struct CardRecruitConfig : Table<CardRecruitConfig> {
    int id = 0, country_id = 0;
    std::string name;
    int weight1 = 0, weight2 = 0;  // in common and in special draws; 0: never
    int integral = 0;
    FIELDS(named("item_id", id), name, country_id, weight1, weight2, integral);
};

// The same for recruiting within a limited time, where one hero at a time is the exclusive one.
struct LimitRecruitConfig : Table<LimitRecruitConfig> {
    int id = 0;
    std::string name;
    int re_weight = 0, fe_weight = 0;  // to be won, to be the exclusive one
    int favours = 0;
    bool orange = false;  // he can be the exclusive one
    FIELDS(named("item_id", id), name, re_weight, fe_weight, favours, orange);
};

// Books of skills and their pieces, in groups.
struct EmbroideredRewardConfig : Table<EmbroideredRewardConfig> {
    int id = 0, quality = 0, weight = 0, item_id = 0, num = 0;
    std::string name;
    FIELDS(id, quality, weight, item_id, num, name);
};

// The boxes that the open world gives by time, in seconds after the beginning of a match.
struct BattleBoxConfig : Table<BattleBoxConfig> {
    int id = 0, seconds = 0, drop_id = 0;
    FIELDS(id, seconds, drop_id);
};

// When activities come again for everybody on the server, by Recurrence in Calendar.h. The others have their window in
// the code.
struct ActivityCalendarConfig : Table<ActivityCalendarConfig> {
    int id = 0;         // the activity
    std::string name;   // for who reads the table
    int first_day = 1;  // of the server
    int days = 7, every = 0;
    FIELDS(id, name, first_day, days, every);
};

// The look that an item unlocks: a PlayerEffectType and its row there.
struct ItemMappingConfig : Table<ItemMappingConfig> {
    int id = 0, type = 0, look = 0;
    int time_type = 1;  // 2: for ever
    FIELDS(named("item_id", id), type, named("id", look), time_type);
};
