/*
 * Holds the state of one owned piece of equipment and answers questions about its attributes,
 * costs and limits. updateInfo() copies a record into the fields and passes it on to the shared
 * item model, which also stores the wearer. The other results are derived from these fields, the
 * config tables and EquipWorth.
 */
#include "Equip/Equip.h"

#include <algorithm>

#include "Bag/ItemModel.h"
#include "Hero/HeroManager.h"
#include "Player/GamePlayer.h"
#include "Serialize.h"
#include "Util/Number.h"
#include "Util/TableAdd.h"
#include "proto/type2.pb.h"
#include "shared/heroes/HeroUtil.h"

Equip::Equip(const msg::msgbagitem& record) : m_uid(record.id()), m_item(std::make_shared<EquipItemModel>(record)) {
    // m_item must exist by now, because updateInfo() passes the record on to it.
    updateInfo(record);
}

void Equip::updateInfo(const msg::msgbagitem& record) {
    m_equipId = static_cast<int>(record.type_id());
    m_strengthLv = Number::toCount(record.strength_level());
    m_progress = Number::toCount(record.process());
    m_level = Number::toCount(record.level());
    m_clearList = washListOf(record.wash_attribute());
    m_item->updateInfo(record);
}

int Equip::getQuality() const { return ItemUtil::getQuality(m_equipId); }
bool Equip::isWashable() const { return EquipmentQualityConfig::find(getQuality()) != nullptr; }
int64_t Equip::getHeroUid() const { return m_item->getEquipCardId(); }
void Equip::setHeroUid(int64_t heroUid) { m_item->setEquipCardId(heroUid); }
int Equip::getHeroId() const {
    const Hero* hero = HeroManager::instance().getHeroByUid(getHeroUid());
    return hero ? hero->getId() : 0;
}

const EquipConfig& Equip::getConfig() const {
    static const EquipConfig kUnknown;
    const auto row = EquipConfig::find(m_equipId);
    return row ? *row : kUnknown;
}

Equip::Attributes Equip::getAddAttr(EquipCalcMode mode, int strengthLv) const {
    if (mode == EquipCalcMode::kWash) return EquipWorth::ofPiece(m_equipId, m_strengthLv, m_level, m_clearList);
    // Only kStrength uses the parameter `strengthLv`. For id 2003 at strengthening 7, kAscend asks
    // for 2004 at 7, and kStrength with 8 asks for 2003 at 8.
    return EquipWorth::ofStrength(mode == EquipCalcMode::kAscend ? m_equipId + 1 : m_equipId,
                                  mode == EquipCalcMode::kStrength ? strengthLv : m_strengthLv);
}

Equip::Attributes Equip::getUpLevelAttr(int level) const { return EquipWorth::ofLevel(m_equipId, level); }

Found<EquipUpConfig> Equip::getStrengthUpConfig() const {
    return EquipUpConfig::of(getWearPos(), std::min(m_strengthLv + 1, HeroUtil::kMaxStrengthLv));
}

std::string Equip::getStrengthenRefusal() const {
    const auto next = getStrengthUpConfig();
    // getStrengthUpConfig() asks for a row even at the highest level, so the level needs a test of
    // its own.
    if (!next || m_strengthLv >= HeroUtil::kMaxStrengthLv) return Serialize::text("to_max_strength_lv");
    const bool isOpen = GamePlayer::instance().getLevel() >= next->player_level;
    return isOpen ? "" : Serialize::format("equip_AscendNode_1_c", next->player_level);
}

std::map<int, int64_t> Equip::getUpLevelCost(int level) const {
    std::map<int, int64_t> sum;
    // The row of a level holds the price of the step to the next one: from 3 to 5, rows 3 and 4
    // are added. A target at or below the current level gives an empty sum.
    for (int from = m_level; from < std::min(level, kMaxUpLevel); ++from) {
        if (const auto row = EquipLevelUpConfig::of(getWearPos(), from)) tableAdd(sum, row->cost);
    }
    return sum;
}

int Equip::getClearTotalLevel() const { return EquipWorth::starsOf(m_clearList); }

// A worn piece is refused, and so is one without any improvement that could be reset.
bool Equip::canReborn() const { return getHeroUid() <= 0 && (m_strengthLv > 0 || m_level > 0 || !m_clearList.empty()); }

std::map<int, int64_t> Equip::getRebornReturn(int washExp) const {
    return EquipWorth::getRebornReturn(m_equipId, m_strengthLv, m_level, washExp);
}
