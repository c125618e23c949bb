#pragma once

#include <cstdint>
#include <map>
#include <string>
#include <vector>

#include "People.h"

// Fights: two line-ups in, a report out. Every feature whose fights are watched takes them from here.
//
//   const auto report = fight(sideOf(peer, request.card_list()),
//                             {.name = "黄巾贼", .heroes = {{.heroId = 10179, .pos = 2, .level = 8}}});
//   *reply.mutable_report() = report;
//   if (report.state() == 1) ...                    // the attacker won
//
// It begins two seconds from now, and can be asked for by its id from then on.

struct FightHero {
    int heroId = 0, pos = 0;  // positions 1 to 6; of two heroes of a kind the first fights
    int level = 1, star = 0, quality = 0;
    int forceType = 0, forceLv = 1;  // his soldiers; 0: those that suit him
    int64_t hp = 0;                  // 0: what he is worth at his level
    double strength = 1;             // a factor on what he is worth, for bosses and weaklings
    double men = 1;                  // and on his men alone, for those who are worn down in many fights
    std::vector<int> buffs;          // that he begins with: 1001 combos, 1002 a second life
};

struct FightSide {
    int64_t id = 0;  // of the role; 0 for one that no player owns
    std::string name;
    int level = 1, icon = 10001;
    std::vector<FightHero> heroes;
    int64_t wallHp = 0;  // defenders only: above 0 there is a city wall
    int beastId = 0;
    int drumLevel = 0;
    int64_t armyId = 0;
    std::map<std::string, std::string> notes;  // what reports say of it besides: {"group_name", "桃园"} is its legion
};

// The player's line-up: uids of his heroes by position, 0 for none.
FightSide sideOf(Peer& peer, const google::protobuf::RepeatedField<int64_t>& cards);
FightSide sideOf(const Lord& lord);  // another lord with his best heroes

struct FightPlace {
    int64_t cityId = 0;
    int64_t delay = 2000;  // milliseconds from now
    int type = 0;          // as the client's reports number them; 0: nobody lists it
};

msg::MSGReport fight(const FightSide& attacker, const FightSide& defender, const FightPlace& place = {});
// Without its course.
msg::MSGReportSimple summaryOf(const msg::MSGReport& report);
const std::map<int64_t, msg::MSGReport>& fightReports();  // of all fights so far
