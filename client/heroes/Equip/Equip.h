#pragma once

#include <cstdint>
#include <map>
#include <memory>
#include <string>
#include <vector>

#include "Equip/EquipTables.h"
#include "Equip/EquipWorth.h"
#include "proto/type2.names.h"

class EquipItemModel;

// What is asked of a piece's attributes.
enum class EquipCalcMode {
    kNone,      // what it gives by itself, as strong as it is
    kStrength,  // the same at another strength
    kAscend,    // the same once it has ascended; nothing if it can't
    kWash       // all that it gives its wearer, washing and level included
};

// One piece of equipment that the player owns.
class Equip {
public:
    explicit Equip(const msg::msgbagitem& record);
    void updateInfo(const msg::msgbagitem& record);

    int64_t getUid() const { return m_uid; }
    int getEquipId() const { return m_equipId; }
    int getWearPos() const { return getConfig().type; }
    int getStrengthLv() const { return m_strengthLv; }
    int getProgress() const { return m_progress; }  // luck for the next strengthening
    int getLevel() const { return m_level; }
    int getQuality() const;
    bool isWashable() const;     // not the best quality
    int64_t getHeroUid() const;  // of the card that wears it, 0 for none
    int getHeroId() const;       // his type
    void setHeroUid(int64_t heroUid);
    const WashList& getClearList() const { return m_clearList; }
    const EquipConfig& getConfig() const;  // one without attributes if the id is unknown
    // Its entry in the bag, which the bag shares.
    const std::shared_ptr<EquipItemModel>& getItem() const { return m_item; }

    using Attributes = EquipAttributes;
    Attributes getAddAttr(EquipCalcMode mode = EquipCalcMode::kNone, int strengthLv = 0) const;
    // What a level gives; at 0 the names of what the first one will give, beyond the highest nothing.
    Attributes getUpLevelAttr(int level) const;
    Attributes getUpLevelAttr() const { return getUpLevelAttr(m_level); }

    static constexpr int kMaxUpLevel = EquipWorth::kMaxLevel;
    // The row of the next strengthening, at the top that of the last one.
    const EquipUpConfig* getStrengthUpConfig() const;
    std::string getStrengthenRefusal() const;  // apart from what it costs; empty when it can be done
    // What it takes to get from its level to another one.
    std::map<int, int64_t> getUpLevelCost(int level) const;
    int getClearTotalLevel() const;  // the stars of its washing

    bool canReborn() const;
    // Items and counts; `washExp` is the experience of its washing.
    std::map<int, int64_t> getRebornReturn(int washExp) const;

private:
    int64_t m_uid;
    int m_equipId = 0, m_strengthLv = 0, m_progress = 0, m_level = 0;
    WashList m_clearList;
    std::shared_ptr<EquipItemModel> m_item;
};
