/*
 * Holds what the recycling pages have in common: slots that each contain a hero, an item or
 * nothing. setSlot() is the one place here that changes a slot, and it updates the stored content
 * and the nodes together. refresh() empties the slots and then lets the derived page update the
 * rest through refreshInner().
 */
#include "Depot/RecycleBaseNode.h"

#include "Bag/ItemNode.h"
#include "Serialize.h"
#include "UI/ViewUtil.h"
#include "platform/Label.h"

void RecycleBaseNode::initNode() {
    // Slots count from 0 in m_slots but from 1 in node names: index 0 is "slot1".
    for (size_t i = 0; i < m_slots.size(); ++i)
        need("slot" + std::to_string(i + 1) + ".remove").onTap([this, i] { setSlot(i, {}); });
}

void RecycleBaseNode::initListener() {
    observe(DepotManager::instance());
    observe(HeroManager::instance());
    ViewUtil::blinkView(need("desc"), true);
    refresh();
}

void RecycleBaseNode::refresh() {
    for (size_t i = 0; i < m_slots.size(); ++i) setSlot(i, {});
    refreshInner();
}

void RecycleBaseNode::setSlot(size_t i, Slot content) {
    m_slots[i] = content;
    const std::string slot = "slot" + std::to_string(i + 1);
    for (const char* child : {".item", ".remove"}) need(slot + child).setVisible(!content.isEmpty());
    need(slot + ".add").setVisible(content.isEmpty());
    auto& cell = need<ItemNode>(slot + ".item");
    if (const Hero* hero = HeroManager::instance().getHero(content.heroId)) cell.initItem(*hero);
    // The count is shown from 2 upwards; a single item gets no number.
    if (const auto item = DepotManager::instance().getItemByUid(content.uid))
        cell.initItem(*item, item->getCount() > 1 ? std::optional(item->getCount()) : std::nullopt);
}

void RecycleBaseNode::showTexts(const std::string& texts, std::function<void()> jump) {
    const std::string tab = std::to_string(static_cast<int>(m_tab));
    need<Label>("desc").setString(Serialize::text(texts + "_desc_" + tab));
    // A tab without a jump text has no jump button. For tab number 2 and "recycle_sell" the key is
    // "recycle_sell_jump_2".
    const std::string* label = Serialize::find(texts + "_jump_" + tab);
    Node& button = need("jump");
    button.setVisible(label != nullptr);
    if (label) need<Label>("jump.text").setString(*label);
    button.onTap(std::move(jump));
}
