#pragma once

#include <cstdint>
#include <map>
#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "Hero/AttributeMap.h"
#include "Item/ItemUtil.h"

class ItemNode;

// One entry of the bag: a stack, or a single copy of what doesn't stack. Dialogs keep uids and ask the bag again: an
// entry that is gone would still answer.
class BaseItemModel : public std::enable_shared_from_this<BaseItemModel> {
public:
    explicit BaseItemModel(const msg::msgbagitem& record);
    virtual ~BaseItemModel() = default;
    virtual void updateInfo(const msg::msgbagitem& record);

    int64_t getUid() const { return m_uid; }
    int getId() const { return m_id; }
    int64_t getCount() const { return m_count; }
    void setCount(int64_t count) { m_count = count; }
    int64_t getEquipCardId() const { return m_heroUid; }  // the hero card that wears it, 0 for none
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

    virtual void showGrowth(ItemNode&) const {}  // what has grown on it, on its cell
    virtual bool isVisible() const { return true; }
    // With the flag the player is told why not.
    virtual bool canUsed(bool /*showWarning*/ = false) const { return true; }
    virtual bool isEquipped() const { return false; }
    virtual bool canReborn() const { return false; }
    // Items and counts; equipment takes the experience of its washing.
    virtual std::map<int, int64_t> getRebornReturn(int /*washExp*/ = 0) const { return {}; }
    // Taken apart it gives what its table says, not its price.
    bool isFaBaoItemReturnConfig() const;
    bool isEquipToEquip() const;  // an inscription that is set into the lord's equipment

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

// A stone for the lord's equipment. A perfect one has the attributes of its table, the others what the server drew.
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

// A stratagem.
class PlanItemModel : public PropsItemModel {
public:
    using PropsItemModel::PropsItemModel;
    bool isPlanCanUsed() const;  // only food and copper are used from the bag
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
    int getTargetId() const;            // what it turns into, 0 for nothing
    int64_t getSynthesizeCost() const;  // how many that takes; 0: it can't be made
    ItemType getProductType() const;
    bool isHeroSpall() const { return getProductType() == ItemType::kHeroSpall; }
    bool isEquipSpall() const { return getProductType() == ItemType::kEquipSpall; }
    bool isTargetOwned() const;  // a hero or beast that the player has already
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
    // The better of two; this one on a tie.
    const TacticsItemModel& compareTactics(const TacticsItemModel* other) const;

private:
    const TacticsConfig& row() const;  // an empty one for an unknown item
};

std::shared_ptr<BaseItemModel> createItemModel(const msg::msgbagitem& record);
