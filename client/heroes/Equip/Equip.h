#pragma once

#include <cstdint>
#include <map>
#include <memory>
#include <vector>

namespace msg {
class msgbagitem;
}
class EquipItemModel;

// One piece of equipment that the player owns.
class Equip {
public:
    explicit Equip(const msg::msgbagitem& record);
    void updateInfo(const msg::msgbagitem& record);

    int64_t getUid() const { return m_uid; }
    int getEquipId() const { return m_equipId; }
    int getStrengthLv() const { return m_strengthLv; }
    int getLevel() const { return m_level; }
    int64_t getHeroUid() const;  // of the card that wears it, 0 for none
    void setHeroUid(int64_t heroUid);
    // Its entry in the bag, which the bag shares.
    const std::shared_ptr<EquipItemModel>& getItem() const { return m_item; }

    struct Attribute {
        int attrId = 0;
        double value = 0;
    };
    std::vector<Attribute> getAddAttr() const;
    bool canReborn() const;
    // Items and counts; `washExp` is the experience of its washing.
    std::map<int, int64_t> getRebornReturn(int washExp) const;

private:
    int64_t m_uid;
    int m_equipId = 0, m_strengthLv = 0, m_level = 0, m_washes = 0;
    std::shared_ptr<EquipItemModel> m_item;
};
