/*
 * Turns the bag records of the server into models whose class depends on the type of the item.
 * createItemModel picks the class, the constructor reads the first record, and updateInfo applies
 * later ones to the same object. Fixed properties come from the config tables by item id, while
 * the state of equipment and treasures comes from their managers by uid. If a manager doesn't know
 * the uid, the methods fall back to the record or to an empty result.
 */
#include "Bag/ItemModel.h"

#include <algorithm>
#include <tuple>

#include "Beasts/GodBeastManager.h"
#include "Equip/EquipManager.h"
#include "Hero/HeroManager.h"
#include "Item/ItemNode.h"
#include "LordEquip/LordEquipManager.h"
#include "Metadatas/ArgConfig.h"
#include "Scene.h"
#include "Serialize.h"
#include "Stratagems/PlanShopManager.h"
#include "Stratagems/PlanShopUtil.h"
#include "Treasures/FabaoManager.h"
#include "Util/Number.h"
#include "Util/TableAdd.h"
#include "proto/type2.pb.h"
#include "shared/heroes/BeastTables.h"
#include "shared/lord/InscriptionTables.h"

namespace {
// Returns false whether or not a tip appears, so a check can end with "condition || refuse(...)".
bool refuse(bool showWarning, const char* key) {
    if (showWarning && g_scene) g_scene->showTipByKey(key);
    return false;
}
}  // namespace

// A virtual call in a constructor doesn't reach derived classes. Classes with extra fields
// therefore call their own updateInfo in their constructors.
BaseItemModel::BaseItemModel(const msg::msgbagitem& record) : m_uid(record.id()) { BaseItemModel::updateInfo(record); }

void BaseItemModel::updateInfo(const msg::msgbagitem& record) {
    // A record without a type id keeps the known id. The fields below are overwritten even if the
    // record leaves them unset.
    if (record.has_type_id()) m_id = static_cast<int>(record.type_id());
    m_count = Number::toAmount(record.num());
    m_heroUid = record.equip_card_id();
    m_strength = Number::toCount(record.strength_level());
    m_isLocked = record.lock();
}

void BaseItemModel::showIn(ItemNode& cell, std::optional<int64_t> count) const {
    cell.initItem(m_id, count);
    showGrowth(cell);
}

bool BaseItemModel::isFaBaoItemReturnConfig() const {
    return isFabao() || isLordEquip() || isRune() || isInscription();
}

bool BaseItemModel::isEquipToEquip() const { return LordEquipManager::instance().isInscriptionSet(m_uid); }

// ---------------------------------------------------------------- equipment and treasures

int EquipItemModel::getStrengthLv() const {
    // The level in EquipManager takes precedence. The one from the last bag record serves as long
    // as the manager has no entry for this uid.
    const Equip* equip = EquipManager::instance().getEquip(m_uid);
    return equip ? equip->getStrengthLv() : m_strength;
}
int EquipItemModel::getLevel() const {
    const Equip* equip = EquipManager::instance().getEquip(m_uid);
    return equip ? equip->getLevel() : 0;
}
void EquipItemModel::showGrowth(ItemNode& cell) const { cell.setToEquip(getStrengthLv(), getLevel()); }
bool EquipItemModel::canUsed(bool showWarning) const {
    // The second check runs only if the first succeeds, so the player sees at most one tip, and
    // the one about strengthening comes first.
    return canUsedForStrength(showWarning) && canUsedForAscend(showWarning);
}
bool EquipItemModel::canUsedForStrength(bool showWarning) const {
    return getStrengthLv() < HeroUtil::kMaxStrengthLv || refuse(showWarning, "bag_EquipItem_1");
}
bool EquipItemModel::canUsedForAscend(bool showWarning) const {
    return getQuality() < HeroUtil::kMaxQuality || refuse(showWarning, "bag_EquipItem_2");
}
// Relies on the hero uid stored in the model, so setEquipCardId changes the answer at once.
// Treasures ask FabaoManager instead.
bool EquipItemModel::isEquipped() const { return m_heroUid > 0; }
bool EquipItemModel::canReborn() const {
    const Equip* equip = EquipManager::instance().getEquip(m_uid);
    return equip && equip->canReborn();
}
std::map<int, int64_t> EquipItemModel::getRebornReturn(int washExp) const {
    const Equip* equip = EquipManager::instance().getEquip(m_uid);
    return equip ? equip->getRebornReturn(washExp) : std::map<int, int64_t>();
}

void FabaoItemModel::showGrowth(ItemNode& cell) const {
    const Fabao* fabao = FabaoManager::instance().getFabao(m_uid);
    if (fabao) cell.setToFabao(fabao->getLevel(), fabao->getJinglianDegree(), fabao->getStarLevel());
}
bool FabaoItemModel::isEquipped() const {
    const Fabao* fabao = FabaoManager::instance().getFabao(m_uid);
    return fabao && fabao->getHeroUid() > 0;
}
bool FabaoItemModel::canReborn() const {
    const Fabao* fabao = FabaoManager::instance().getFabao(m_uid);
    return fabao && fabao->canReborn();
}
std::map<int, int64_t> FabaoItemModel::getRebornReturn(int) const {
    const Fabao* fabao = FabaoManager::instance().getFabao(m_uid);
    return fabao ? fabao->getRebornReturn() : std::map<int, int64_t>();
}

bool LordEquipItemModel::isEquipped() const { return m_heroUid > 0 || LordEquipManager::instance().isWorn(m_uid); }

// ---------------------------------------------------------------- props

bool PropsItemModel::canUsed(bool showWarning) const {
    // Hidden props are refused without a tip, even if the caller wants warnings.
    if (!isVisible()) return false;
    const ItemUtil::Usage usage = ItemUtil::canUsed(m_id);
    constexpr size_t kEverywhere = 3;
    if (!usage.canUse) return refuse(showWarning, "bag_PropsItem_3_c");
    // Three or more places count as everywhere, so the current scene no longer matters.
    if (usage.places.size() >= kEverywhere) return true;
    const auto holds = [&usage](ItemUsageType place) {
        return std::ranges::find(usage.places, static_cast<int>(place)) != usage.places.end();
    };
    // The world and the city share one scene type, so either place permits use in the world scene.
    const bool inWorld = holds(ItemUsageType::kInWorld) || holds(ItemUsageType::kInCity);
    const bool inTerritory = holds(ItemUsageType::kInTerritory);
    const SceneType scene = g_scene ? g_scene->getType() : SceneType::kNone;
    if ((inWorld && scene == SceneType::kWorldScene) || (inTerritory && scene == SceneType::kHomeScene)) return true;
    // A tip can name the right scene only if exactly one kind of place is allowed. For example, a
    // prop for the world used at home shows bag_PropsItem_1_c; with both kinds or neither, the
    // method just returns false.
    if (inWorld != inTerritory) refuse(showWarning, inWorld ? "bag_PropsItem_1_c" : "bag_PropsItem_2_c");
    return false;
}

InscriptionItemModel::InscriptionItemModel(const msg::msgbagitem& record) : PropsItemModel(record) {
    constexpr int kBest = 5;
    const auto isPerfect = [this](const InscriptionConfig& row) {
        // A row without attributes doesn't make the inscription perfect; its attributes then come
        // from the record.
        return row.item_id == m_id && !row.attribute.empty();
    };
    const auto& rows = InscriptionConfig::rows();
    if (const auto perfect = std::ranges::find_if(rows, isPerfect); perfect != rows.end()) {
        for (const auto& [id, value] : perfect->attribute) m_attributes.push_back({id, value, kBest});
    }
    // Must follow the lookup above: updateInfo leaves a filled list alone, so perfect attributes
    // win over those in the record. In the reverse order both sets would end up in the list.
    InscriptionItemModel::updateInfo(record);
}

// The server draws the attributes only once, so later messages don't change them.
void InscriptionItemModel::updateInfo(const msg::msgbagitem& record) {
    BaseItemModel::updateInfo(record);
    const auto& drawn = record.msg_alabaster_info();
    // The three lists run in parallel, and the shortest sets the length: 3 types, 3 values and 2
    // qualities give 2 attributes.
    const int count =
        std::min({drawn.attr_type_list_size(), drawn.attr_value_list_size(), drawn.attr_quality_list_size()});
    // As long as the list is empty, a later record can still fill it. The base fields have been
    // updated by now in either case.
    if (!m_attributes.empty()) return;
    for (int i = 0; i < count; ++i)
        m_attributes.push_back({static_cast<int>(drawn.attr_type_list(i)), drawn.attr_value_list(i),
                                static_cast<int>(drawn.attr_quality_list(i))});
}

bool PlanItemModel::isPlanCanUsed() const { return PlanShopUtil::isPlanCanUsed(m_id); }

void PlanItemModel::useAsPlan(int64_t count) const {
    // Other stratagems send no request, so callers needn't check first.
    if (!isPlanCanUsed()) return;
    PlanShopManager::instance().onUsePlanRequest(static_cast<JiCeType>(PlanShopUtil::getPlanIdByItemId(m_id)),
                                                 static_cast<int>(count), false);
}

// ---------------------------------------------------------------- runes

RuneItemModel::RuneItemModel(const msg::msgbagitem& record) : BaseItemModel(record) {
    // The base constructor runs before m_attr and m_skillIds exist, so they are filled here.
    RuneItemModel::updateInfo(record);
}

void RuneItemModel::updateInfo(const msg::msgbagitem& record) {
    BaseItemModel::updateInfo(record);
    // The loop adds to the map, so without this each update would add the same values again.
    m_attr.clear();
    for (const int64_t id : record.msgrunestone_info().atr_id_list()) {
        const auto row = AttributeLibraryConfig::find(id);
        // Ids without a row are skipped. Two rows for the same attribute add up: 5 and 7 give 12.
        if (row) m_attr[row->attribute.first] += row->attribute.second;
    }
    const auto& skills = record.msgrunestone_info().skill_list();
    m_skillIds.assign(skills.begin(), skills.end());
}

// ---------------------------------------------------------------- fragments

int SpallItemModel::getTargetId() const {
    const ItemPairs* target = ItemUtil::getTargetInfo(m_id);
    return target && !target->empty() ? target->front().first : 0;
}

int64_t SpallItemModel::getSynthesizeCost() const {
    const ItemPairs* need = ItemUtil::getTargetCost(m_id);
    return need && !need->empty() ? need->front().second : 0;
}

ItemType SpallItemModel::getProductType() const {
    // The category is requested only if there is a target, so value() isn't called for fragments
    // that make nothing.
    return getTargetId() ? ItemUtil::getItemCategory(m_id).value() : ItemType::kPropsSpall;
}

bool SpallItemModel::isTargetOwned() const {
    if (isHeroSpall()) return HeroManager::instance().isGotHero(getTargetId());
    // Fragments of other kinds, such as equipment, don't count as owned, so they can be combined
    // repeatedly.
    if (!ItemUtil::isAnimalSpall(m_id)) return false;
    // The stars of a beast cost souls of the same beast.
    const auto isItsSoul = [this](const auto& row) {
        // The test for an empty cost must come first, because front() on an empty container is
        // undefined.
        return !row.star_up_cost.empty() && row.star_up_cost.front().first == m_id;
    };
    const auto& rows = MythicalAnimalsStarConfig::rows();
    const auto row = std::ranges::find_if(rows, isItsSoul);
    // Souls have no target id, so the beast is found backwards, from the star cost that uses this
    // soul to the type in its row.
    return row != rows.end() && GodBeastManager::instance().isGotHero(row->type);
}

bool SpallItemModel::canUsed(bool) const {
    // With a cost of 30, 29 fragments aren't enough and 30 are, unless the hero or beast is
    // already owned. No tip appears, whatever the argument says.
    const int64_t cost = getSynthesizeCost();
    return cost > 0 && cost <= m_count && !isTargetOwned();
}

// ---------------------------------------------------------------- tactics

const TacticsConfig& TacticsItemModel::row() const {
    // Static, because the caller receives a reference that must outlive this call.
    static const TacticsConfig none;
    const auto found = TacticsConfig::find(m_id);
    return found ? *found : none;
}

int TacticsItemModel::getMaxStar() { return static_cast<int>(ArgConfig::getNumber("tactics_starlevel")); }

ItemPairs TacticsItemModel::getUpgradeStarCost() const {
    // Without this check, the empty row of an unknown item would yield two meaningless cost
    // entries instead of none.
    return TacticsConfig::find(m_id) ? ItemPairs{row().starUpTactics, row().starUpItem} : ItemPairs();
}

AttributeMap TacticsItemModel::getAttrs() const {
    AttributeMap sum;
    tableAdd(sum, row().attributes);
    return sum;
}

const TacticsItemModel& TacticsItemModel::compareTactics(const TacticsItemModel* other) const {
    // An item of better quality with fewer stars can have lower attributes, so the attributes decide and not the
    // quality.
    const auto rank = [](const TacticsItemModel& item) { return std::pair(item.getAttrs(), item.getId()); };
    // The item id matters only if the attributes are equal. The strict comparison keeps this item
    // on a full tie, and a null other is never dereferenced.
    return other && rank(*other) > rank(*this) ? *other : *this;
}

void TacticsItemModel::showGrowth(ItemNode& cell) const { cell.setToTactics(getStar(), getMaxStar()); }

// ---------------------------------------------------------------- creation by type

std::shared_ptr<BaseItemModel> createItemModel(const msg::msgbagitem& record) {
    const int id = static_cast<int>(record.type_id());
    // The class is chosen once. A later updateInfo or resetId can change the id, but the object
    // keeps its class.
    switch (ItemUtil::getType(id)) {
        case ItemCommonType::kProps:
        case ItemCommonType::kPropPack:
            // Stratagems share these types with ordinary props, so they must be picked out first.
            // ItemUseUI::use recognizes them by their class.
            if (ItemUtil::isPlan(id)) return std::make_shared<PlanItemModel>(record);
            return std::make_shared<PropsItemModel>(record);
        case ItemCommonType::kEquip: return std::make_shared<EquipItemModel>(record);
        case ItemCommonType::kFaBao: return std::make_shared<FabaoItemModel>(record);
        case ItemCommonType::kSpall: return std::make_shared<SpallItemModel>(record);
        case ItemCommonType::kInscription: return std::make_shared<InscriptionItemModel>(record);
        case ItemCommonType::kLordEquip: return std::make_shared<LordEquipItemModel>(record);
        case ItemCommonType::kRune: return std::make_shared<RuneItemModel>(record);
        case ItemCommonType::kTactics: return std::make_shared<TacticsItemModel>(record);
        // Other types get the defaults of the base class: visible, usable, not worn and without
        // rebirth.
        default: return std::make_shared<BaseItemModel>(record);
    }
}
