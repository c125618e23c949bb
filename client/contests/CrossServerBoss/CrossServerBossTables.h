#pragma once

#include <string>
#include <utility>
#include <vector>

#include "Metadatas/TableRows.h"

// The boss whom the lords of several servers fight on some evenings.
struct CrossServerBossConfig : Table<CrossServerBossConfig> {
    int id = 0;
    std::string name;
    int level = 0, icon = 0;
    std::string image;
    int bgId = 0;                               // the battle's background
    std::vector<int> week;                      // Monday is 1
    int open_time = 0, close_time = 0;          // seconds of the server's day
    int star = 0;                               // that a hero needs: stars x 5 + phase
    int challenge_time = 0;                     // teams a day
    int round = 0;                              // of each fight
    std::vector<int> encourage_skill;           // what raised morale grants
    int buff_price = 0;                         // diamonds for the morale of one team
    int challenge_reward = 0;                   // a pool
    std::vector<std::pair<int, int>> npcgroup;  // his six, of the server: army, number of the hero
    FIELDS(named("BossID", id), name, level, icon, image, bgId, week, open_time, close_time, star, challenge_time,
           round, encourage_skill, buff_price, challenge_reward, npcgroup);
};

// What a place in the ranking brings, by mail.
struct CrossServerBossRewardConfig : Table<CrossServerBossRewardConfig> {
    int id = 0, boss_id = 0;
    int max = 0, min = 0;  // the best place and the last
    std::vector<std::pair<int, int>> rewardlist;
    int mail = 0;
    FIELDS(id, boss_id, max, min, rewardlist, mail);
};
