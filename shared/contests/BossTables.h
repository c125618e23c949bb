#pragma once

#include <cstdint>
#include <string>
#include <utility>
#include <vector>

#include "Metadatas/TableRows.h"

// The columns that the tables of both kinds of bosses have in common.
struct BossRow {
    int id = 0;
    std::string name;
    int icon = 0;  // id of a hero whose picture is shown
    int boss_level = 0;
    int level = 0;    // required level: of the lord for a national boss, of the main hall for an exclusive boss
    int drop_id = 0;  // id in DropConfig: the reward
    FIELDS(id, name, icon, boss_level, level, drop_id);
};

// The bosses that all lords of a server fight together (全民首领).
struct WholeNationBossConfig : BossRow, Table<WholeNationBossConfig> {
    int challenge_time = 0;     // number of challenges after which the boss dies
    int resurrection_time = 0;  // seconds until the boss returns
    int first_drop = 0;         // id in DropConfig: the reward of the lord with the most damage
    // The reward of a challenge: `challenge_reward`, or `challenge_drop` if it is empty, or `drop_id` if that is 0.
    std::vector<std::pair<int, int>> challenge_reward;
    int challenge_drop = 0;
    MORE_FIELDS(BossRow, challenge_time, resurrection_time, first_drop, challenge_reward, challenge_drop);
};

// The bosses that one lord can occupy for some time (专属首领).
struct ExclusiveBossConfig : BossRow, Table<ExclusiveBossConfig> {
    std::pair<int, int> item_num;  // the crusade orders (讨伐令) that a challenge costs
    int max_round = 0;
    std::vector<std::pair<int, int>> npc;  // the six fighters; not used
    std::vector<int> appear_time;          // hours of the day, in server time
    int continued_time = 0;                // seconds until the boss escapes
    int occupy_time = 0;                   // how many seconds a lord can occupy the boss
    int mail_id = 0;                       // id of the mail with the reward; not used
    MORE_FIELDS(BossRow, item_num, max_round, npc, appear_time, continued_time, occupy_time, mail_id);
};

// Reward boxes for a number of challenges of national bosses (次数奖励).
struct WholeNationBossBoxConfig : Table<WholeNationBossBoxConfig> {
    int id = 0, times = 0;
    std::vector<std::pair<int, int>> reward;
    FIELDS(id, times, reward);
};

// Rules that the client and the development server share.
namespace BossHall {
inline constexpr int kMaxTries = 10;            // how many attempts at national bosses a player can collect
inline constexpr int kTriesPerLife = 2;         // attempts of one player at the same boss until the boss dies
int64_t tryInterval();                          // interval in seconds at which a player gets another attempt
int orderPrice(int number);                     // price in diamonds of crusade order number `number` on a day
int64_t orderPrice(int bought, int64_t count);  // price of the next `count` orders on the same day
}  // namespace BossHall
