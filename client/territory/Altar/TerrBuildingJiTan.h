#pragma once

#include <google/protobuf/repeated_ptr_field.h>

#include "Altar/TerrAltarItemView.h"
#include "Buildings/TerrBuild.h"
#include "proto/Building.names.h"

// The altar, where a few goods are on offer. The server decides which, and which slots are open.
class TerrBuildingJiTan : public TerrBuild {
public:
    TerrBuildingJiTan(const TerrBuildTypeConfig& config, const TerrBuildManager& manager);

    int getAltarItemCount() const { return static_cast<int>(m_slots.size()); }
    TerrGoods getGoods(int slotId) const;
    // Goods of a high quality that can still be bought; those without a limit don't count.
    bool hasDiscountLeft() const;
    int getDataTimes() const { return m_refreshTimes; }  // how often the lord has refreshed them

    // False, after telling the player, when he can't pay.
    bool requestBuy(int slotId);
    void onRefreshAltarRequest();

private:
    struct Slot {
        int itemId = 0, buyTime = 0;
        int needRank = 0;  // the tier that the player is told of
    };
    using Records = google::protobuf::RepeatedPtrField<msg::msgjitanbuilding>;
    void onGetAltarInfoReply(const msg::msgs11519& reply);
    void onBuyAltarItemReply(const msg::msgs11520& reply);
    void onRefreshAltarReply(const msg::msgs11522& reply);
    bool updateSlots(const Records& records);  // false: its first record has no level, so it carries no goods
    void updateSlots(const Records& records, int refreshTimes);

    std::map<int, Slot> m_slots;
    int m_refreshTimes = 0;
};
