#pragma once

#include <google/protobuf/repeated_ptr_field.h>

#include "Altar/TerrAltarItemView.h"
#include "Buildings/TerrBuild.h"
#include "proto/Building.names.h"

// The altar (祭坛), a building that sells a few goods. The server decides which goods are offered and which slots are
// open.
class TerrBuildingJiTan : public TerrBuild {
public:
    TerrBuildingJiTan(const TerrBuildTypeConfig& config, const TerrBuildManager& manager);

    int getAltarItemCount() const { return static_cast<int>(m_slots.size()); }
    ShopGoods getGoods(int slotId) const;
    // True if goods of a high quality can still be bought. Goods without a limit don't count.
    bool hasDiscountLeft() const;
    int getDataTimes() const { return m_refreshTimes; }  // how often the player has replaced the goods today

    // Buys the goods of a slot, after a question if they cost diamonds. If the player can't pay, shows a tip or, if
    // diamonds are missing, asks whether to open the dialog that sells diamonds.
    void requestBuy(int slotId);
    void onRefreshAltarRequest();

private:
    struct Slot {
        int itemId = 0, buyTime = 0;
        int needRank = 0;  // tier that opens the slot; shown while it is locked
    };
    using Records = google::protobuf::RepeatedPtrField<msg::msgjitanbuilding>;
    void onGetAltarInfoReply(const msg::msgs11519& reply);
    void onBuyAltarItemReply(const msg::msgs11520& reply);
    void onRefreshAltarReply(const msg::msgs11522& reply);
    // Changes nothing and returns false if there are no records or if the first one has no level.
    bool updateSlots(const Records& records);
    void updateSlots(const Records& records, int refreshTimes);

    std::map<int, Slot> m_slots;
    int m_refreshTimes = 0;
};
