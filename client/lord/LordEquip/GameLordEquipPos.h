#pragma once

#include <cstdint>
#include <map>
#include <optional>
#include <string>

#include "shared/heroes/AttributeMap.h"
#include "shared/lord/LordEquipTables.h"

// The reason why a position can't be strengthened or broken through.
enum class LorderEquipTip {
    kEmpty,      // no reason: it is possible
    kLevel,      // the lord's level is too low
    kNeed,       // items are missing
    kCondition,  // a break-through or higher levels of the positions are missing
    kFull        // the highest level is reached
};

// True if `piece` is better than `other`, or if `other` is null. The bonuses of suits don't count.
bool isBetterPiece(const LordEquipConfig& piece, Found<LordEquipConfig> other);

// One of the positions (部位) where the lord wears a piece of equipment. The level and the break-throughs belong to the
// position, so they stay when the player changes the piece.
class GameLordEquipPos {
public:
    explicit GameLordEquipPos(const LordEquipSlotUnlockConfig& config) : m_config(config) {}

    int getPos() const { return m_config.id; }
    const std::string& getName() const { return m_config.name; }
    int getLvLimit() const { return m_config.unlock_level; }   // level of the lord that opens the position
    int getNormalEquipId() const { return m_config.item_id; }  // item to show while nothing is worn
    bool isLock() const;                                       // always false while a piece is worn

    int64_t getEquipUid() const { return m_equipUid; }  // 0 if nothing is worn
    int getEquipId() const;                             // item id of the worn piece; 0 if nothing is worn
    Found<LordEquipConfig> getEquipData() const;        // null if nothing is worn

    int getLv() const { return m_lv; }
    int getBreakLv() const { return m_breakLv; }
    const LordEquipSlotStrengthenConfig& getEquipLv() const;
    const LordEquipSlotBreachConfig& getBreak() const;
    bool isTop() const;
    // True if the next step of the position is a break-through (突破) and not a level.
    bool needsBreak() const { return getEquipLv().condition != m_breakLv; }

    struct Step {
        LorderEquipTip reason = LorderEquipTip::kEmpty;  // kEmpty if the step is possible
        // The reason as a text for the player. Empty if the step is possible, or if only a break-through is missing.
        std::string hint;
        explicit operator bool() const { return reason == LorderEquipTip::kEmpty; }
    };
    Step isCanUp() const;
    Step isCanBreak() const;

    // Attributes from the position's level, plus those of the piece `equipId` if it isn't 0.
    AttributeMap getAttr(int equipId) const;
    int64_t getAttrScore(int equipId) const;

    // Uids of the inscriptions by slot. An empty slot has the uid 0 or no entry.
    const std::map<int, int64_t>& getInscriptionKeyList() const { return m_inscriptions; }
    int64_t getInscriptionKeyItem(int slot) const;
    // Returns the number of break-throughs that opens the slot; nothing if the position never gets this slot.
    std::optional<int> getSlotBreakLv(int slot) const;
    bool isSlotOpen(int slot) const { return slot <= getBreak().equip_num; }

    void clear();  // resets the position to its state before the first message of the server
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
