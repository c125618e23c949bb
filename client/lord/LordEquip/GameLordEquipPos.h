#pragma once

#include <cstdint>
#include <map>
#include <optional>
#include <string>

#include "Hero/AttributeMap.h"
#include "LordEquip/LordEquipTables.h"

// What keeps something from growing.
enum class LorderEquipTip {
    kEmpty,      // nothing
    kLevel,      // the lord's level
    kNeed,       // what it costs
    kCondition,  // a break-through, or other positions
    kFull        // it is at its top
};

// By itself, without the suit that it may belong to: by what it is worth to the heroes, then by its colour.
bool isBetterPiece(const LordEquipConfig& piece, const LordEquipConfig* other);

// One of the places where the lord wears a piece of equipment. It grows by itself, whatever is worn there.
class GameLordEquipPos {
public:
    explicit GameLordEquipPos(const LordEquipSlotUnlockConfig& config) : m_config(config) {}

    int getPos() const { return m_config.id; }
    const std::string& getName() const { return m_config.name; }
    int getLvLimit() const { return m_config.unlock_level; }  // of the lord, who opens it
    int getNormalEquipId() const { return m_config.item_id; }
    bool isLock() const;  // never where something is worn

    int64_t getEquipUid() const { return m_equipUid; }  // 0: nothing is worn
    int getEquipId() const;                             // its item, 0 for none
    const LordEquipConfig* getEquipData() const;        // null for none

    int getLv() const { return m_lv; }
    int getBreakLv() const { return m_breakLv; }
    const LordEquipSlotStrengthenConfig& getEquipLv() const;
    const LordEquipSlotBreachConfig& getBreak() const;
    bool isTop() const;
    // The next level waits for a break-through.
    bool needsBreak() const { return getEquipLv().condition != m_breakLv; }

    struct Step {
        LorderEquipTip reason = LorderEquipTip::kEmpty;
        std::string hint;  // what to tell the player; none when it can be done
        explicit operator bool() const { return reason == LorderEquipTip::kEmpty; }
    };
    Step isCanUp() const;
    Step isCanBreak() const;

    AttributeMap getAttr(int equipId) const;  // of its level, and of a piece that is worn there
    int64_t getAttrScore(int equipId) const;

    // By slot; 0 for an empty one.
    const std::map<int, int64_t>& getInscriptionKeyList() const { return m_inscriptions; }
    int64_t getInscriptionKeyItem(int slot) const;
    // The break-through that opens a slot; nothing when none does.
    std::optional<int> getSlotBreakLv(int slot) const;
    bool isSlotOpen(int slot) const { return slot <= getBreak().equip_num; }

    void clear();  // as at the beginning
    void setLv(int level) { m_lv = level; }
    void setBreakLv(int level) { m_breakLv = level; }
    void setEquipUid(int64_t uid) { m_equipUid = uid; }
    void setInscriptionKeyItem(int slot, int64_t uid) { m_inscriptions[slot] = uid; }

private:
    const LordEquipSlotUnlockConfig& m_config;
    int m_lv = 0, m_breakLv = 0;
    int64_t m_equipUid = 0;
    std::map<int, int64_t> m_inscriptions;
};
