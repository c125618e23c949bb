#pragma once

#include <string>
#include <utility>
#include <vector>

#include "Metadatas/TableRows.h"

// A boss whom all lords of a server fight together.
struct WholeNationBossConfig : Table<WholeNationBossConfig> {
    int id = 0;
    std::string name;
    int icon = 0;  // a hero
    int boss_level = 0;
    int level = 0;              // that a lord needs
    int challenge_time = 0;     // so many challenges fell him
    int resurrection_time = 0;  // seconds until he is back
    int first_drop = 0;         // a pool, for who deals the most damage
    // What a challenge pays: the first of these that the row has. Two are pools.
    std::vector<std::pair<int, int>> challenge_reward;
    int challenge_drop = 0, drop_id = 0;
    FIELDS(id, name, icon, boss_level, level, challenge_time, resurrection_time, first_drop, challenge_reward,
           challenge_drop, drop_id);
};

// What so many challenges of the nation's bosses bring.
struct WholeNationBossBoxConfig : Table<WholeNationBossBoxConfig> {
    int id = 0, times = 0;
    std::vector<std::pair<int, int>> reward;
    FIELDS(id, times, reward);
};

// A boss whom one lord may own for a while.
struct ExclusiveBossConfig : Table<ExclusiveBossConfig> {
    int id = 0;
    std::string name;
    int icon = 0;  // a hero
    int boss_level = 0;
    int level = 0;                         // that the main hall needs
    std::pair<int, int> item_num;          // the orders that a challenge takes
    int max_round = 0, drop_id = 0;        // drop_id: a pool
    std::vector<std::pair<int, int>> npc;  // his six, of the server: army, number of the hero
    std::vector<int> appear_time;          // hours of the server's day
    int continued_time = 0;                // seconds until he escapes
    int occupy_time = 0;                   // seconds that he is one lord's
    int mail_id = 0;                       // with which the owner gets the pool
    FIELDS(id, name, icon, boss_level, level, item_num, max_round, drop_id, npc, appear_time, continued_time,
           occupy_time, mail_id);
};
