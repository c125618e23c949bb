#pragma once

#include <map>
#include <string>

#include "Item/ItemTables.h"
#include "Vip/Privilege.h"

// What a card pays, by the server's numbers: once when it is activated, every day, and when its time is extended.
enum class VipReward {
    kActive = 1,
    kDaily = 2,
    kRenewal = 3
};

// The membership cards, by their level; row 0 is what everybody has.
struct VipConfig : Table<VipConfig> {
    int id = 0;
    std::string name;
    std::string character;   // on its seal
    int product = 0;         // of ShopConfig, that sells it
    int open_box_num = 2;    // war boxes that may count down at once
    int toparena_times = 0;  // fights in the peak arena that can be bought a day, on top of those of lower cards
    std::map<std::string, double> privileges;  // by getPrivilegeField()
    ItemPairs active_reward, daily_reward, renewal_reward;
    FIELDS(id, name, character, product, open_box_num, toparena_times, privileges, active_reward, daily_reward,
           renewal_reward);

    double getValue(Privilege privilege) const {
        const auto value = privileges.find(getPrivilegeField(privilege));
        return value == privileges.end() ? 0 : value->second;
    }
    const ItemPairs& getReward(VipReward reward) const {
        return reward == VipReward::kActive    ? active_reward
               : reward == VipReward::kRenewal ? renewal_reward
                                               : daily_reward;
    }
};

// A gift that the lord takes once, free or for diamonds.
struct BtVipGiftConfig : Table<BtVipGiftConfig> {
    int id = 0, cost = 0;
    ItemPairs reward;
    FIELDS(id, reward, cost);
};
