/*
 * Answers what a position of the lord's equipment is worth and whether its next step is possible.
 * The object holds just levels and uids; pieces come from DepotManager and the numbers from the
 * config tables. isCanUp and isCanBreak share the waitFor checks, then add their own condition.
 * The first check that fails supplies the reason and the hint, so the order of the checks decides
 * what the player reads.
 */
#include "LordEquip/GameLordEquipPos.h"

#include <cmath>
#include <tuple>

#include "Bag/DepotManager.h"
#include "Hero/HeroManager.h"
#include "LordEquip/LordEquipManager.h"
#include "Player/GamePlayer.h"
#include "Serialize.h"
#include "shared/lord/LordEquipWorth.h"

namespace {

using Step = GameLordEquipPos::Step;

// Reports the first item that is short, with the missing number: a cost of 5 with 3 in the bag
// gives 2. If nothing is missing, the default Step counts as possible.
Step waitFor(const ItemPairs& cost) {
    const DepotManager& bag = DepotManager::instance();
    for (const auto& [itemId, count] : cost) {
        const int64_t missing = count - bag.getItemOrResCount(itemId);
        if (missing > 0)
            return {LorderEquipTip::kNeed, Serialize::text("activity_AssassinsPanel_1_c") +
                                               Serialize::format("LordEquip_lack", ItemUtil::getName(itemId), missing)};
    }
    return {};
}

// Checks the requirements that strengthening and break-throughs have in common.
template <class Row>
Step waitFor(const GameLordEquipPos& pos, const Row& row, const char* levelHint) {
    if (pos.isLock()) return {LorderEquipTip::kLevel, Serialize::format("achieve_MainPanel_1_c", pos.getLvLimit())};
    if (pos.isTop()) return {LorderEquipTip::kFull, Serialize::text("Awake_OverviewTab_5_c")};
    if (GamePlayer::instance().getLevel() < row.need_level)
        return {LorderEquipTip::kLevel, Serialize::format(levelHint, row.need_level)};
    return waitFor(row.cost);
}

}  // namespace

bool GameLordEquipPos::isLock() const {
    // A worn piece keeps the position open even if the lord's level is below the limit.
    return m_equipUid == 0 && GamePlayer::instance().getLevel() < m_config.unlock_level;
}

void GameLordEquipPos::clear() {
    m_lv = m_breakLv = 0;
    m_equipUid = 0;
    m_inscriptions.clear();
}

// ---------------------------------------------------------------- the worn piece

int GameLordEquipPos::getEquipId() const {
    const auto item = DepotManager::instance().getItemByUid(m_equipUid);
    // The uid may have no item in the depot, for example 0 while nothing is worn. The id is then
    // 0.
    return item ? item->getId() : 0;
}

Found<LordEquipConfig> GameLordEquipPos::getEquipData() const { return LordEquipConfig::find(getEquipId()); }

bool isBetterPiece(const LordEquipConfig& piece, Found<LordEquipConfig> other) {
    const auto rankOf = [](const LordEquipConfig& row) {
        // Compared from left to right: fight power first, then quality, level and id. The id
        // settles ties, so two different pieces can't both be better than each other, nor neither
        // of them.
        return std::tuple(HeroManager::getAttrKeyFightPower(LordEquipWorth::ofPiece(row.id)),
                          ItemUtil::getQuality(row.id), row.level, row.id);
    };
    return !other || rankOf(piece) > rankOf(*other);
}

// ---------------------------------------------------------------- levels and break-throughs

const LordEquipSlotStrengthenConfig& GameLordEquipPos::getEquipLv() const {
    // The result is a reference, so a missing row needs an object that outlives the call. This one
    // has the default values of the config.
    static const LordEquipSlotStrengthenConfig none;
    const auto row = LordEquipSlotStrengthenConfig::of(getPos(), m_lv);
    return row ? *row : none;
}

const LordEquipSlotBreachConfig& GameLordEquipPos::getBreak() const {
    static const LordEquipSlotBreachConfig none;
    const auto row = LordEquipSlotBreachConfig::of(getPos(), m_breakLv);
    return row ? *row : none;
}

// The table has no row for one more break-through, so the last row is the top.
bool GameLordEquipPos::isTop() const { return !LordEquipSlotBreachConfig::of(getPos(), m_breakLv + 1); }

Step GameLordEquipPos::isCanUp() const {
    Step step = waitFor(*this, getEquipLv(), "greater_player_level");
    // Reached when level and items suffice but the row asks for more break-throughs than are done,
    // say 2 with 1 done. The hint stays empty; the reason alone tells the caller.
    if (step && getEquipLv().condition > m_breakLv) step.reason = LorderEquipTip::kCondition;
    return step;
}

Step GameLordEquipPos::isCanBreak() const {
    const Step step = waitFor(*this, getBreak(), "Awake_EquipBreak_1_c");
    if (!step) return step;
    // Other positions must have reached given levels too. The first one that is too low is named
    // in the hint; a position that the manager doesn't know is skipped.
    for (const auto& [pos, level] : getBreak().condition) {
        const GameLordEquipPos* other = LordEquipManager::instance().getPos(pos);
        if (other && other->getLv() < level)
            return {LorderEquipTip::kCondition, other->getName() + Serialize::format("Awake_EquipBreak_2", level)};
    }
    return {};
}

AttributeMap GameLordEquipPos::getAttr(int equipId) const {
    AttributeMap sum = LordEquipWorth::ofLevels(getPos(), m_lv, m_breakLv);
    tableAdd(sum, LordEquipWorth::ofPiece(equipId));
    return sum;
}

int64_t GameLordEquipPos::getAttrScore(int equipId) const {
    return static_cast<int64_t>(std::floor(HeroManager::getAttrKeyFightPower(getAttr(equipId))));
}

// ---------------------------------------------------------------- inscriptions

int64_t GameLordEquipPos::getInscriptionKeyItem(int slot) const { return valueIn(m_inscriptions, slot); }

std::optional<int> GameLordEquipPos::getSlotBreakLv(int slot) const {
    // Goes up from 0 break-throughs to the first row with enough slots: if equip_num runs 0, 1, 1,
    // 2, slot 2 opens at 3. The search ends at the first missing level, so the table must have no
    // gaps.
    for (int level = 0; const auto row = LordEquipSlotBreachConfig::of(getPos(), level); ++level) {
        if (row->equip_num >= slot) return level;
    }
    return {};
}
