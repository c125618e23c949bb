#pragma once

#include <cstdint>
#include <string>
#include <utility>
#include <vector>

#include "Metadatas/TableRows.h"

// The bosses of the hall. What both kinds have in common:
struct BossRow {
    int id = 0;
    std::string name;
    int icon = 0;  // a hero
    int boss_level = 0;
    int level = 0;    // opens him: of the lord, or of the main hall
    int drop_id = 0;  // a pool: what a challenge pays
    FIELDS(id, name, icon, boss_level, level, drop_id);
};

// Whom all lords of a server fight together.
struct WholeNationBossConfig : BossRow, Table<WholeNationBossConfig> {
    int challenge_time = 0;     // so many challenges fell him
    int resurrection_time = 0;  // seconds until he is back
    int first_drop = 0;         // a pool, for who deals the most damage
    // In place of drop_id; the first that the row has counts.
    std::vector<std::pair<int, int>> challenge_reward;
    int challenge_drop = 0;
    MORE_FIELDS(BossRow, challenge_time, resurrection_time, first_drop, challenge_reward, challenge_drop);
};

// Whom one lord may own for a while.
struct ExclusiveBossConfig : BossRow, Table<ExclusiveBossConfig> {
    std::pair<int, int> item_num;  // the orders that a challenge takes
    int max_round = 0;
    std::vector<std::pair<int, int>> npc;  // his six, of the server: army, number of the hero
    std::vector<int> appear_time;          // hours of the server's day
    int continued_time = 0;                // seconds until he escapes
    int occupy_time = 0;                   // seconds that he is one lord's
    int mail_id = 0;                       // with which the owner gets the pool
    MORE_FIELDS(BossRow, item_num, max_round, npc, appear_time, continued_time, occupy_time, mail_id);
};

// What so many challenges of the nation's bosses bring.
struct WholeNationBossBoxConfig : Table<WholeNationBossBoxConfig> {
    int id = 0, times = 0;
    std::vector<std::pair<int, int>> reward;
    FIELDS(id, times, reward);
};

// The rules that client and server share.
namespace BossHall {
inline constexpr int kMaxTries = 10;            // at the nation's bosses
inline constexpr int kTriesPerLife = 2;         // of them at one boss, until he falls
int64_t tryInterval();                          // seconds until a try is back
int orderPrice(int number);                     // diamonds for the n-th boss crusade order that a lord buys
int64_t orderPrice(int bought, int64_t count);  // for so many more
}  // namespace BossHall
