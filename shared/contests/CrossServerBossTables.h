#pragma once

#include <string>
#include <utility>
#include <vector>

#include "Metadatas/TableRows.h"

// The boss whom the lords of several servers fight on some evenings (跨服首领).
struct CrossServerBossConfig : Table<CrossServerBossConfig> {
    int id = 0;
    std::string name;
    int level = 0, icon = 0;
    std::string image;                          // his portrait; not used
    int bgId = 0;                               // background of the fight
    std::vector<int> week;                      // 1: Monday
    int open_time = 0, close_time = 0;          // seconds since midnight, in server time
    int star = 0;                               // minimum for each hero: stars × 5 + phase
    int challenge_time = 0;                     // teams per day
    int round = 0;                              // rounds of each fight
    std::vector<int> encourage_skill;           // skills of heroes with raised morale; not used
    int buff_price = 0;                         // diamonds for raising the morale of one team
    int challenge_reward = 0;                   // id in DropConfig
    std::vector<std::pair<int, int>> npcgroup;  // the six fighters; not used
    FIELDS(named("BossID", id), name, level, icon, image, bgId, week, open_time, close_time, star, challenge_time,
           round, encourage_skill, buff_price, challenge_reward, npcgroup);
};

// The reward for the places from `max` (the best) to `min` in the ranking. The server sends it by mail.
struct CrossServerBossRewardConfig : Table<CrossServerBossRewardConfig> {
    int id = 0, boss_id = 0;
    int max = 0, min = 0;
    std::vector<std::pair<int, int>> rewardlist;
    int mail = 0;
    FIELDS(id, boss_id, max, min, rewardlist, mail);
};
