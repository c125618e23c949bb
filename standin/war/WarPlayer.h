#pragma once

#include <optional>
#include <string>
#include <vector>

#include "Chat/ChatTypes.h"
#include "battle/Fight.h"
#include "items/Items.h"
#include "proto/legiontype.pb.h"

enum class ProgressType;  // see Missions.h

struct WarHero {
    msg::legioncard card;  // without soldiers
    FightHero fighter;
    int soldierPrice = 1;  // coins for each
};

// A player in a war or a match, and the way to him. His lord is found by his id each time, so a war can be saved with
// its players, and does the same for one who is away: he is paid, finds letters, and only hears nothing. Each kind of
// war adds its own record of him:
//
//   struct RescuePlayer : WarPlayer {
//       std::vector<int> boxes;
//       MORE_FIELDS(WarPlayer, boxes);
//   };
struct WarPlayer {
    int64_t id = 0;
    FIELDS(id);

    void send(const google::protobuf::Message& message) const;
    // A line of the system's in his chat, wherever he is. A broadcast also runs across the screen, one after the other.
    void announce(std::string news, ChatType type = ChatType::kText) const;
    void say(const msg::msgrolebase& member, const std::string& text) const;  // in his legion's

    std::optional<WarHero> hero(int64_t uid) const;  // nothing for a deputy, and for one whom he hasn't
    void addTeamBonuses(FightSide& side) const;      // to his: bonds, his beast, his drum

    int pay(int itemId, int64_t count) const;  // 0, or the code of what is lacking
    void give(const ItemCounts& items) const;
    void mail(const std::string& title, const std::string& text, const ItemCounts& rewards) const;
    void mailUnopened(const ItemCounts& boxes) const;  // what he has earned, once the war is over
    void addPrestige(int64_t prestige) const;          // for him and his legion
    void count(ProgressType progressType, int64_t key, int64_t amount) const;  // for his missions
    void countFromMember(ProgressType progressType,
                         int64_t amount) const;  // for those of his legion: whom nobody plays has done it
};

std::vector<int64_t> bestHeroes(Peer& peer, size_t squad = 1);  // the lord's first six, the next six, ...
