#pragma once

#include <cstdint>
#include <map>
#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "Item/ItemUtil.h"
#include "shared/heroes/AttributeMap.h"

class ItemNode;

// An item of the bag: a stack, or a single copy of an item that doesn't stack. Dialogs should store its uid and ask
// DepotManager for the item when they need it, because a stored pointer still works after the item has left the bag.
class BaseItemModel : public std::enable_shared_from_this<BaseItemModel> {
public:
    explicit BaseItemModel(const msg::msgbagitem& record);
    virtual ~BaseItemModel() = default;
    virtual void updateInfo(const msg::msgbagitem& record);

    int64_t getUid() const { return m_uid; }
    int getId() const { return m_id; }
    int64_t getCount() const { return m_count; }
    void setCount(int64_t count) { m_count = count; }
    int64_t getEquipCardId() const { return m_heroUid; }  // uid of the hero who wears the item, 0 for none
    void setEquipCardId(int64_t heroUid) { m_heroUid = heroUid; }
    bool isLocked() const { return m_isLocked; }

    ItemCommonType getType() const { return ItemUtil::getType(m_id); }
    bool checkCommonType(ItemCommonType type) const { return getType() == type; }
    bool isEquip() const { return checkCommonType(ItemCommonType::kEquip); }
    bool isFabao() const { return checkCommonType(ItemCommonType::kFaBao); }
    bool isLordEquip() const { return checkCommonType(ItemCommonType::kLordEquip); }
    bool isRune() const { return checkCommonType(ItemCommonType::kRune); }
    bool isSpall() const { return checkCommonType(ItemCommonType::kSpall); }
    bool isPack() const { return checkCommonType(ItemCommonType::kPropPack); }
    bool isInscription() const { return checkCommonType(ItemCommonType::kInscription); }
    bool isPlan() const { return ItemUtil::isPlan(m_id); }
    bool isPassiveSkill() const { return ItemUtil::isPassiveSkill(m_id); }
    bool isInscriptionBooks() const { return ItemUtil::isInscriptionBooks(m_id); }
    const std::string& getName() const { return ItemUtil::getName(m_id); }
    const std::string& getComment() const { return ItemUtil::getComment(m_id); }
    const std::string& getItemGetWays() const { return ItemUtil::getItemGetWays(m_id); }
    int getPrice() const { return ItemUtil::getPrice(m_id); }
    int getPriceMoneyType() const { return ItemUtil::getPriceMoneyType(m_id); }
    int getQuality() const { return ItemUtil::getQuality(m_id); }
    bool canBeSold() const { return getPriceMoneyType() > 0; }
    void resetId(int itemId) { m_id = itemId; }

    // Shows the item in a cell, with its level, stars and similar marks.
    void showIn(ItemNode& cell, std::optional<int64_t> count = {}) const;
    virtual void showGrowth(ItemNode&) const {}  // shows only the item's level or stars on the cell
    virtual bool isVisible() const { return true; }
    // For props, true if the player can use the item in the current scene; for fragments, true if he can combine them;
    // for equipment, true if neither its strengthening level nor its quality is at the maximum. With showWarning, a tip
    // can explain why he can't.
    virtual bool canUsed(bool /*showWarning*/ = false) const { return true; }
    virtual bool isEquipped() const { return false; }
    virtual bool canReborn() const { return false; }
    // Returns the items and counts that a rebirth returns. For equipment, washExp is the experience from washing
    // (洗炼).
    virtual std::map<int, int64_t> getRebornReturn(int /*washExp*/ = 0) const { return {}; }
    // True for the types of items for which ItemReturnConfig says what decomposing returns. Items without a row in this
    // table return their selling price.
    bool isFaBaoItemReturnConfig() const;
    bool isEquipToEquip() const;  // true if the item is an inscription in a slot of the lord's equipment

protected:
    int64_t m_uid = 0, m_count = 0, m_heroUid = 0;
    int m_id = 0, m_strength = 0;
    bool m_isLocked = false;
};

class EquipItemModel : public BaseItemModel {
public:
    explicit EquipItemModel(const msg::msgbagitem& record) : BaseItemModel(record) {}
    int getStrengthLv() const;
    int getLevel() const;
    bool canUsed(bool showWarning = false) const override;
    bool canUsedForStrength(bool showWarning = false) const;
    bool canUsedForAscend(bool showWarning = false) const;
    void showGrowth(ItemNode& cell) const override;
    bool isEquipped() const override;
    bool canReborn() const override;
    std::map<int, int64_t> getRebornReturn(int washExp) const override;
};

class FabaoItemModel : public BaseItemModel {
public:
    using BaseItemModel::BaseItemModel;
    void showGrowth(ItemNode& cell) const override;
    bool isEquipped() const override;
    bool canReborn() const override;
    std::map<int, int64_t> getRebornReturn(int washExp = 0) const override;
};

class LordEquipItemModel : public BaseItemModel {
public:
    using BaseItemModel::BaseItemModel;
    bool isEquipped() const override;
};

class PropsItemModel : public BaseItemModel {
public:
    using BaseItemModel::BaseItemModel;
    bool isVisible() const override { return ItemUtil::isItemVisible(m_id); }
    bool canUsed(bool showWarning = false) const override;
};

// An inscription (铭文) for the lord's equipment. Perfect inscriptions have the attributes of InscriptionConfig; the
// server draws the attributes of the others.
class InscriptionItemModel : public PropsItemModel {
public:
    explicit InscriptionItemModel(const msg::msgbagitem& record);
    void updateInfo(const msg::msgbagitem& record) override;
    struct Attribute {
        int id = 0;
        double value = 0;
        int quality = 1;
    };
    const std::vector<Attribute>& getAttributes() const { return m_attributes; }

private:
    std::vector<Attribute> m_attributes;
};

// A stratagem (计策).
class PlanItemModel : public PropsItemModel {
public:
    using PropsItemModel::PropsItemModel;
    bool isPlanCanUsed() const;  // only the stratagems for silver and food can be used from the bag
    void useAsPlan(int64_t count) const;
};

class RuneItemModel : public BaseItemModel {
public:
    explicit RuneItemModel(const msg::msgbagitem& record);
    void updateInfo(const msg::msgbagitem& record) override;
    bool isEquipped() const override { return m_heroUid > 0; }
    const AttributeMap& getAttr() const { return m_attr; }
    const std::vector<int>& getSkillIds() const { return m_skillIds; }

private:
    AttributeMap m_attr;
    std::vector<int> m_skillIds;
};

class SpallItemModel : public BaseItemModel {
public:
    using BaseItemModel::BaseItemModel;
    int getTargetId() const;            // the hero or item that the fragments make; 0 for none, as for souls of beasts
    int64_t getSynthesizeCost() const;  // how many fragments are needed; 0: they can't be combined
    ItemType getProductType() const;
    bool isHeroSpall() const { return getProductType() == ItemType::kHeroSpall; }
    bool isEquipSpall() const { return getProductType() == ItemType::kEquipSpall; }
    bool isTargetOwned() const;  // true if the player already owns the hero or beast
    bool canUsed(bool showWarning = false) const override;
};

class TacticsItemModel : public BaseItemModel {
public:
    using BaseItemModel::BaseItemModel;
    void showGrowth(ItemNode& cell) const override;
    int getTacticsType() const { return row().type; }
    int getStar() const { return row().star; }
    static int getMaxStar();
    bool isMaxStar() const { return getStar() == getMaxStar() || !TacticsConfig::find(getNextStarTargetId()); }
    ItemPairs getUpgradeStarCost() const;
    int getNextStarTargetId() const { return m_id + 1; }
    AttributeMap getAttrs() const;
    bool isWear() const { return m_heroUid != 0; }
    bool canUsed(bool = false) const override { return false; }
    // Returns the better of two tactics items; this item if both are equal.
    const TacticsItemModel& compareTactics(const TacticsItemModel* other) const;

private:
    const TacticsConfig& row() const;  // an empty row for an unknown item
};

std::shared_ptr<BaseItemModel> createItemModel(const msg::msgbagitem& record);
