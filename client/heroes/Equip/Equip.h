#pragma once

#include <cstdint>
#include <map>
#include <memory>
#include <string>
#include <vector>

#include "proto/type2.names.h"
#include "shared/heroes/EquipTables.h"
#include "shared/heroes/EquipWorth.h"

class EquipItemModel;

// Selects the attributes that Equip::getAddAttr() returns.
enum class EquipCalcMode {
    kNone,      // the attributes at the current strengthening (强化)
    kStrength,  // the attributes at another strengthening
    kAscend,    // the attributes of the next id in EquipConfig, for the ascent (升阶); empty if the id is unknown
    kWash       // all attributes, including those of level and washing (洗炼)
};

// A piece of equipment (装备) that the player owns.
class Equip {
public:
    explicit Equip(const msg::msgbagitem& record);
    void updateInfo(const msg::msgbagitem& record);

    int64_t getUid() const { return m_uid; }
    int getEquipId() const { return m_equipId; }
    int getWearPos() const { return getConfig().type; }
    int getStrengthLv() const { return m_strengthLv; }
    int getProgress() const { return m_progress; }  // luck (幸运值) for the next strengthening
    int getLevel() const { return m_level; }
    int getQuality() const;
    bool isWashable() const;     // false for qualities without a row in EquipmentQualityConfig
    int64_t getHeroUid() const;  // uid of the hero who wears the piece, or 0
    int getHeroId() const;       // type of the hero who wears the piece, or 0
    void setHeroUid(int64_t heroUid);
    const WashList& getClearList() const { return m_clearList; }
    const EquipConfig& getConfig() const;  // returns a row without attributes if the id is unknown
    // The piece as an item. The bag uses the same object.
    const std::shared_ptr<EquipItemModel>& getItem() const { return m_item; }

    using Attributes = EquipAttributes;
    Attributes getAddAttr(EquipCalcMode mode = EquipCalcMode::kNone, int strengthLv = 0) const;
    // The attributes that a level gives. For level 0 the values are 0. Beyond the highest level the list is empty.
    Attributes getUpLevelAttr(int level) const;
    Attributes getUpLevelAttr() const { return getUpLevelAttr(m_level); }

    static constexpr int kMaxUpLevel = EquipWorth::kMaxLevel;
    // The row of the next strengthening level, or of the highest one if there is no next.
    Found<EquipUpConfig> getStrengthUpConfig() const;
    std::string getStrengthenRefusal() const;  // ignores the price; empty if the piece can be strengthened
    // The items that raise the piece from its current level to `level`.
    std::map<int, int64_t> getUpLevelCost(int level) const;
    int getClearTotalLevel() const;  // the sum of the stars of all washed attributes

    bool canReborn() const;
    // The items that the player gets back when the piece is reset (重生). `washExp` is the piece's total experience in
    // washing.
    std::map<int, int64_t> getRebornReturn(int washExp) const;

private:
    int64_t m_uid;
    int m_equipId = 0, m_strengthLv = 0, m_progress = 0, m_level = 0;
    WashList m_clearList;
    std::shared_ptr<EquipItemModel> m_item;
};
