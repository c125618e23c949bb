#pragma once

#include <cstdint>
#include <map>
#include <set>

#include "items/Items.h"
#include "proto/LegionMap1.pb.h"
#include "shared/war/LegionMapTables.h"
#include "war/WarMap.h"

class LegionWar;

// The barracks shop (军营商店) of the legion war. Each player has goods of his own, and the members of a legion share
// others. Shared purchases bring points for the whole legion, and each player opens the boxes for these points himself.
// The shop gets new goods several times during a war.
class LegionWarShop {
public:
    explicit LegionWarShop(LegionWar& war) : m_war(war) {}
    void tick();
    void show(WarFighter& self, const msg::msgc13060&, msg::msgs13060& reply);
    void buyForSelf(WarFighter& self, const msg::msgc13061& request, msg::msgs13061& reply);
    void buyForAll(WarFighter& self, const msg::msgc13062& request, msg::msgs13062& reply);
    void takeReward(WarFighter& self, const msg::msgc13063& request, msg::msgs13063& reply);

private:
    // Returns the row whose goods are on sale now, or null while the shop is closed.
    const LegionWarShopTypeConfig* periodNow() const;
    int64_t overTime() const;  // server time at which the shop opens or closes next; 0 after the last goods
    template <class Goods>
    void buy(WarFighter& self, const auto& request, auto& reply, std::map<int, int>& bought);
    // Resources for the war go into the player's stores, even above their limits. Other items, such as diamonds, are
    // given as usual.
    ItemCounts give(WarFighter& self, const ItemCounts& items);
    bool isReady(const WarFighter& self, const LegionWarShopJifenConfig& box) const;
    void addRewards(google::protobuf::RepeatedPtrField<msg::msgkingwarshopjifenrewardinfo>& list,
                    const WarFighter& self) const;

    LegionWar& m_war;
    // Number of purchases by slot, for each player and each legion.
    std::map<int64_t, std::map<int, int>> m_personalBought, m_shareBought;
    int m_shopPeriod = 0;                             // share_shop_num of the goods to which the purchases belong
    std::map<int64_t, int64_t> m_shopPoints;          // by legion
    std::map<int64_t, std::set<int>> m_scoreRewards;  // ids of the collected rewards, by player

public:
    FIELDS(m_personalBought, m_shareBought, m_shopPeriod, m_shopPoints, m_scoreRewards);
};
