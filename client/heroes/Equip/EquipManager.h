#pragma once

#include <map>
#include <memory>

#include "Base/BaseModel.h"
#include "Base/Singleton.h"
#include "Equip/Equip.h"
#include "proto/Bag.names.h"
#include "proto/Hero.names.h"
#include "proto/Wash.names.h"
#include "proto/hero2.names.h"

class Hero;

// Sent when EquipManager has processed the message. The bag then reads the same message.
inline constexpr Event<const msg::msgs10600*> equip_init{"equip_init"};
inline constexpr Event<const msg::msgs10601*> equip_changed{"equip_changed"};

// The bonuses for all equipment of a hero together.
enum class EquipMasterType {
    kStrength = 1,
    kClear = 2
};

struct EquipObserver {
    // Called when a message about the bag has added, changed or removed a piece.
    virtual void onAddEquip(int64_t /*uid*/) {}
    virtual void onUpdateEquip(int64_t /*uid*/) {}
    virtual void onRemoveEquip(int64_t /*uid*/) {}

    // The reply to an action of the player.
    virtual void onStrengthLevel(int64_t /*uid*/, bool /*succeeded*/) {}
    virtual void onEquipUpgradeQuality(int64_t /*uid*/) {}
    virtual void onEquipUpLevel(int64_t /*uid*/) {}

    // Washing (洗炼). `level` and `exp` are the washing level of the piece and its experience.
    virtual void updateEquipClearMaster(int64_t /*uid*/, int /*level*/, int /*exp*/) {}
    virtual void updateEquipClearAttribute(int64_t /*uid*/, const WashList&) {}
    virtual void updateReplaceAttribute(int64_t /*uid*/, int /*slot*/, int /*washId*/) {}
    // `canWash` is false while the player has to keep or reject a new attribute.
    virtual void updateCostState(int64_t /*uid*/, bool /*canWash*/) {}
    virtual void updateClearLevel(int64_t /*uid*/, const WashList&) {}  // washed attributes of a material
    virtual void clearEffect(int64_t /*uid*/, int /*slot*/, bool /*isKept*/) {}
    virtual void onEquipChanged(int /*heroId*/) {}
    virtual void updateBuyNumber(const std::map<int, int>& /*bought*/) {}  // purchases today, by row of the shop
    virtual void updateEquipMasterAttr(EquipMasterType, int /*level*/) {}

protected:
    ~EquipObserver() = default;
};

// The player's equipment (装备).
class EquipManager : public BaseModel<EquipObserver>, public Singleton<EquipManager> {
public:
    EquipManager();
    Equip* getEquip(int64_t uid) const;  // null if the player doesn't own the piece
    const std::map<int64_t, std::unique_ptr<Equip>>& getEquips() const { return m_equips; }
    int getStrengthLvOf(const Hero& hero) const;  // sum of the strengthening levels of his equipment
    // The bag's items for the equipment that no hero wears.
    std::vector<std::shared_ptr<EquipItemModel>> getEquipItemList() const;
    // The uids of the equipment that no hero wears, the best first. `wearPos` selects a slot, 0 means all slots.
    std::vector<int64_t> getEquipUnWeared(int wearPos = 0) const;

    void onStrengthLevelRequest(int64_t uid, StrengthenType type);
    // `materials` are the uids of other equipment and of items.
    void onEquipUpgradeQualityRequest(int64_t uid, const std::vector<int64_t>& materials);
    void onEquipUpLevelRequest(int64_t uid, int levels);

    // The reason for loading the washed attributes of a piece.
    enum class Look {
        kView = 1,
        kMaterial = 2,  // checks whether washed attributes are lost if the piece is used up
        kWashTab = 3
    };
    void onReqSeeEquipClearData(int64_t uid, Look look = Look::kView);
    void onReqEquipClear(int64_t uid, int slot);
    void onReqClearReplace(int64_t uid, int slot, int washId, bool keeps);
    void onReqStoneData();
    void onReqStoneBuy(int row);
    void onReqEquipMaster(int64_t heroUid, EquipMasterType type);

private:
    void onStrengthLevelReply(const msg::msgs10406& reply);
    void onEquipUpgradeQualityReply(const msg::msgs10415& reply);
    void onEquipUpLevelReply(const msg::msgs10445& reply);
    void onSeeEquipClearDataReply(const msg::msgs12800& reply);
    void onEquipClearReply(const msg::msgs12801& reply);
    void onClearReplaceReply(const msg::msgs12802& reply);
    void onStoneDataReply(const msg::msgs12803& reply);
    void onStoneBuyReply(const msg::msgs12804& reply);
    void onEquipMasterReply(const msg::msgs12805& reply);
    void onGetEquipNotify(const msg::msgs10600& push);
    void onEquipChangedNotify(const msg::msgs10601& push);
    void take(const msg::msgbagitem& record);
    void notifyMaster(int64_t uid, const msg::msgwashmaster& master);

    std::map<int64_t, std::unique_ptr<Equip>> m_equips;
};
