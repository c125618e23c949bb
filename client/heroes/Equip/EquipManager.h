#pragma once

#include <map>
#include <memory>

#include "Base/BaseModel.h"
#include "Base/Singleton.h"
#include "Equip/Equip.h"

namespace msg {
class msgs10600;
class msgs10601;
class msgs12800;
}  // namespace msg
class Hero;

// The pieces are up to date; the bag follows with the same message.
inline constexpr Event<const msg::msgs10600*> equip_init{"equip_init"};
inline constexpr Event<const msg::msgs10601*> equip_changed{"equip_changed"};

struct EquipObserver {
    virtual void onStrengthLevel(int64_t /*uid*/, bool /*succeeded*/) {}
    virtual void onEquipUpLevel(int64_t /*uid*/) {}
    // The experience that a piece has gained in washing, levels passed included.
    virtual void updateEquipClearMaster(int64_t /*uid*/, int /*experience*/) {}

protected:
    ~EquipObserver() = default;
};

// The player's equipment.
class EquipManager : public BaseModel<EquipObserver>, public Singleton<EquipManager> {
public:
    EquipManager();
    Equip* getEquip(int64_t uid) const;           // null when the player doesn't hold it
    int getStrengthLvOf(const Hero& hero) const;  // the sum of what he wears
    // The bag entries of what no hero wears.
    std::vector<std::shared_ptr<EquipItemModel>> getEquipItemList() const;
    void onReqSeeEquipClearData(int64_t uid);

private:
    void onSeeEquipClearDataReply(const msg::msgs12800& reply);
    void onGetEquipNotify(const msg::msgs10600& push);
    void onEquipChangedNotify(const msg::msgs10601& push);
    void take(const msg::msgbagitem& record);

    std::map<int64_t, std::unique_ptr<Equip>> m_equips;
};
