#pragma once

#include <map>
#include <string>

#include "shared/account/Privilege.h"
#include "shared/items/ItemTables.h"

// The rewards of a membership card, with the numbers of the messages. kActive is paid once after the purchase, and
// kRenewal when the player extends the card.
enum class VipReward {
    kActive = 1,
    kDaily = 2,
    kRenewal = 3
};

// The membership cards (会员卡) by level. Row 0 contains the privileges of players without a card.
struct VipConfig : Table<VipConfig> {
    int id = 0;
    std::string name;
    std::string character;  // the large character on the card
    int product = 0;        // id of the card in ShopConfig
    int open_box_num = 2;   // how many countdowns of war boxes can run at the same time
    // Additional fights per day that can be bought in the peak arena; the values of lower cards are added.
    int toparena_times = 0;
    std::map<std::string, double> privileges;  // the keys are the names from getPrivilegeField()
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

// A gift that each player can take once, for free or for diamonds.
struct BtVipGiftConfig : Table<BtVipGiftConfig> {
    int id = 0, cost = 0;
    ItemPairs reward;
    FIELDS(id, reward, cost);
};
