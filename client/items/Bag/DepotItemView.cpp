/*
 * Shows a bag item in a cell with up to two lines of text below it, and decides which items call
 * for a red dot. init() creates the cell and the caption labels, setModel() stores the item, and
 * refresh() writes its data into the nodes; a reported change of the same item also leads to
 * refresh(). The order matters: refresh() uses the cell and the item without testing them, so
 * init() and setModel() must have run before it.
 */
#include "Bag/DepotItemView.h"

#include <algorithm>
#include <cmath>

#include "Bag/DepotManager.h"
#include "Bag/ItemModel.h"
#include "Equip/EquipManager.h"
#include "Hero/HeroManager.h"
#include "Serialize.h"
#include "Util/NodeUtil.h"
#include "Util/Number.h"
#include "platform/Label.h"
#include "shared/battle/AttrInfo.h"
#include "shared/items/ItemConfig.h"
#include "shared/items/ItemIds.h"
#include "shared/items/ItemTables.h"

bool callsForUse(const BaseItemModel& item) {
    if (item.getId() == ItemId::kTurntableTicket) return true;
    // Fragments are decided here and don't reach the test for packs below; those that aren't for a
    // hero give false.
    if (const auto* spall = dynamic_cast<const SpallItemModel*>(&item)) return spall->isHeroSpall() && spall->canUsed();
    if (!item.isPack() || !item.canUsed()) return false;
    // Reads just the first element of an entry, the item id, so that it works for the entries of
    // both lists below although their types differ.
    const auto serves = [](const auto& entry) {
        const int id = std::get<0>(entry);
        const ItemCommonType type = ItemUtil::getType(id);
        return id == ItemId::kDiamond || type == ItemCommonType::kHero || type == ItemCommonType::kEquip ||
               ItemUtil::isPassiveSkill(id);
    };
    // The contents can come from a package list, a drop pool or both. Either may be missing, and
    // one entry that serves is enough.
    const ItemPairs* options = ItemUtil::getPackageList(item.getId());
    const auto pool = DropConfig::find(ItemConfig::find(item.getId())->drop_id);
    return (options && std::ranges::any_of(*options, serves)) || (pool && std::ranges::any_of(pool->dropInfo, serves));
}

void DepotItemView::init() {
    View::init();
    setAnchorPoint({0.5f, 0.5f});
    m_cell = create<ItemNode>(0, std::nullopt, false);
    constexpr float kLine = 22;
    const Size size = m_cell->getContentSize();
    // The caption's enum value is used as its number of lines: None is 0, Name 1 and Worth 2,
    // which adds 44 to the height. The order of the enum must therefore stay.
    const float below = kLine * static_cast<float>(m_caption);
    setContentSize({size.width, size.height + below});
    add(m_cell).setPosition(size.width / 2, size.height / 2 + below);
    // Centre of the top line. Worth gives 44 - 11 - 2 = 31 and then 9; Name gives 9 and then -13,
    // which ends the loop; None starts at -13. Labels that aren't created stay null, which
    // refreshCaption() tests.
    float y = below - kLine / 2 - 2;
    for (auto* line : {&m_name, &m_worth}) {
        if (y < 0) break;
        *line = std::make_shared<Label>("", Label::Style{.size = 17, .maxWidth = size.width});
        add(*line).setPosition(size.width / 2, y);
        y -= kLine;
    }
    setTouch({.onEnded =
                  [this](const Touch&) {
                      if (m_onTap) m_onTap(*this);
                  },
              .isScale = false});
}

void DepotItemView::onFabaoDataChanged(int64_t uid) {
    if (m_info.item && m_info.item->getUid() == uid) refresh();
}

void DepotItemView::setModel(const Info& info) {
    m_info = info;
    refresh();
}

void DepotItemView::setSelected(bool selected) {
    // Stored as well as shown, because refresh() sets the cell's selection from m_info again.
    m_info.isSelected = selected;
    m_cell->setSelected(selected);
}

void DepotItemView::refresh() {
    const BaseItemModel& item = *m_info.item;
    // Of 5 units with 3 used elsewhere the cell shows 2. If one is left, it shows no number.
    const int64_t free = item.getCount() - m_info.fcount;
    item.showIn(*m_cell, !m_info.aloneMode && free > 1 ? std::optional(free) : std::nullopt);
    m_cell->setSelected(m_info.isSelected);
    refreshCaption();

    // Fragments get a red dot if they can be combined. Fragments of a hero whom the player owns show how many his next
    // star needs, until he has all stars.
    const auto* spall = dynamic_cast<const SpallItemModel*>(&item);
    refreshRedDot(*m_cell, callsForUse(item) || (spall && spall->canUsed()));
    const bool isOwned = spall && spall->isTargetOwned();
    // The label is created when it is first needed and later only hidden, because setModel() can
    // give the same view another item.
    if (isOwned && !m_owned) {
        m_owned = std::make_shared<Label>("", Label::Style{.size = 15, .color = "A7", .outline = 1.7f});
        m_owned->setAnchorPoint({0, 0.5f});
        add(m_owned).setPosition(5, getContentSize().height - 14);
    }
    if (!m_owned) return;
    const int64_t need = spall && spall->isHeroSpall() ? DepotManager::getSpallNeed(item.getId()) : 0;
    m_owned->setVisible(isOwned);
    m_owned->setString(need > 0 ? Serialize::format("depot_MainUI_starNeeds", need)
                                : Serialize::text("depot_MainUI_owned"));
}

void DepotItemView::refreshCaption() {
    if (!m_name) return;
    const Hero* wearer = HeroManager::instance().getHeroByUid(m_info.item->getEquipCardId());
    m_name->setString(wearer ? Serialize::format("depot_wornBy", wearer->getName(), m_cell->getItemName())
                             : m_cell->getItemName());
    m_name->setColorId("Q" + std::to_string(m_cell->getQuality()));
    if (!m_worth) return;
    const Equip* equip = EquipManager::instance().getEquip(m_info.item->getUid());
    const EquipAttributes worth = equip ? equip->getAddAttr() : EquipAttributes();
    // The value is rounded down, so 12.9 appears as +12. An item without attributes gets an empty
    // text, which also removes that of the item shown before.
    m_worth->setRichText(worth.empty() ? ""
                                       : "<A3>" + getAttrName(worth.front().attrId) + " <A0>+" +
                                             Number::formatFloat(std::floor(worth.front().value), 0));
}
