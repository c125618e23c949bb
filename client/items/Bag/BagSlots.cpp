/*
 * Keeps the uids of what the player has put into a row of slots, with 0 for an empty slot, and
 * keeps the nodes of the slots in step with them. The remove buttons, choose() and autoFill()
 * change a slot through put(), which stores the uid, draws the slot and reports the change. The
 * dialog and the automatic filling both get their candidates from offer(). init() must come first,
 * because it supplies the holder node and the callbacks.
 */
#include "Bag/BagSlots.h"

#include <algorithm>

#include "Item/ItemNode.h"

void BagSlots::init(Node& holder, size_t count, Info info) {
    m_holder = &holder;
    m_info = std::move(info);
    for (size_t slot = 0; slot < count; ++slot) {
        Node& node = holder.need(m_info.path + std::to_string(slot + 1));
        // The handlers keep a pointer to this object, so it must stay at its address for as long
        // as the buttons can be tapped.
        node.need("add").onTap([this, slot] { m_info.choose(slot); });
        node.need("remove").onTap([this, slot] { put(slot, 0); });
    }
    // Sets the list without drawing, so the nodes keep the look of the layout until put() or
    // clear() draws them.
    m_uids.assign(count, 0);
}

void BagSlots::show(size_t slot) {
    Node& node = m_holder->need(m_info.path + std::to_string(slot + 1));
    const int64_t uid = m_uids[slot];
    for (const char* child : {"item", "remove"}) node.need(child).setVisible(uid != 0);
    node.need("add").setVisible(uid == 0);
    auto& cell = node.need<ItemNode>("item");
    // With its own draw function the uid needn't belong to a bag item, so the bag isn't asked.
    if (uid != 0 && m_info.draw) return m_info.draw(cell, uid);
    const auto item = DepotManager::instance().getItemByUid(uid);
    if (!item) return;
    item->showIn(cell, countIn(*item) > 1 ? std::optional(countIn(*item)) : std::nullopt);
    cell.hideMark();  // the button that empties the slot covers the place of the corner mark
}

void BagSlots::put(size_t slot, int64_t uid) {
    m_uids[slot] = uid;
    show(slot);
    if (m_info.changed) m_info.changed();
}

void BagSlots::clear(size_t count) {
    m_uids.assign(count, 0);
    for (size_t slot = 0; slot < count; ++slot) show(slot);
    if (m_info.changed) m_info.changed();
}

void BagSlots::forget(int64_t uid) {
    const auto found = std::ranges::find(m_uids, uid);
    // Without the test for 0, forgetting the uid 0 would "find" the first empty slot and report a
    // change.
    if (uid != 0 && found != m_uids.end()) put(static_cast<size_t>(found - m_uids.begin()), 0);
}

void BagSlots::follow() {
    if (m_info.draw) return;  // the slots hold no bag items
    for (const size_t slot : getSlots(true)) {
        const auto item = DepotManager::instance().getItemByUid(m_uids[slot]);
        // Writes the uid directly instead of calling put(), so that `changed` runs once at the end
        // and not for each emptied slot.
        if (!item || !m_info.accepts(*item, slot)) m_uids[slot] = 0;
        show(slot);
    }
    // Called even without a change in the slots, because the bag may now contain more items for them.
    if (m_info.changed) m_info.changed();
}

std::vector<int64_t> BagSlots::getUids() const {
    std::vector<int64_t> uids;
    for (const size_t slot : getSlots(true)) uids.push_back(m_uids[slot]);
    return uids;
}

std::vector<size_t> BagSlots::getSlots(bool isFilled) const {
    std::vector<size_t> slots;
    for (size_t slot = 0; slot < m_uids.size(); ++slot) {
        if ((m_uids[slot] != 0) == isFilled) slots.push_back(slot);
    }
    return slots;
}

PropChoosePanel::Args BagSlots::offer(size_t slot) const {
    // Adds up what the slots already hold, so that it isn't offered again. If units are taken one
    // by one, two slots with the same stack reserve 2 units of it; otherwise a slot reserves the
    // full count.
    std::map<int64_t, int64_t> reserved;
    for (const int64_t uid : m_uids) {
        if (const auto item = DepotManager::instance().getItemByUid(uid))
            reserved[PropChoosePanel::keyOf(*item)] += countIn(*item);
    }
    return {.checkHandler = [this, slot](const BaseItemModel& item) { return m_info.accepts(item, slot); },
            .reserved = std::move(reserved),
            .compare = m_info.order,
            .spaceX = 6};
}

void BagSlots::choose(size_t slot, Node& view) {
    PropChoosePanel::Args args = offer(slot);
    args.selectHandler = [this, slot](const BaseItemModel& item, int, bool) {
        put(slot, item.getUid());
        return PropChoosePanel::Answer{.closes = true};
    };
    dialogOwnerOf(view).openDialog<PropChoosePanel>(std::move(args));
}

std::vector<int64_t> BagSlots::getFitting(size_t slot) const {
    std::vector<int64_t> uids;
    for (const auto& choice : PropChoosePanel::getItemList(offer(slot))) uids.push_back(choice.item->getUid());
    return uids;
}

int64_t BagSlots::findFor(size_t slot, const Filter& isCheap) const {
    const std::vector<int64_t> uids = getFitting(slot);
    const auto found = std::ranges::find_if(
        uids, [&isCheap](int64_t uid) { return !isCheap || isCheap(*DepotManager::instance().getItemByUid(uid)); });
    return found == uids.end() ? 0 : *found;
}

bool BagSlots::canAutoFill(const Filter& isCheap) const {
    return std::ranges::any_of(getSlots(false), [&](size_t slot) { return findFor(slot, isCheap) != 0; });
}

bool BagSlots::autoFill(const Filter& isCheap) {
    bool isAnyFound = false;
    // The list of empty slots is made once, but findFor() computes the candidates anew for each
    // slot, so that a unit just placed counts as reserved. With takesUnits, a stack of 2 can fill
    // two of three empty slots and the third stays empty.
    for (const size_t slot : getSlots(false)) {
        const int64_t uid = findFor(slot, isCheap);
        if (uid == 0) continue;
        put(slot, uid);
        isAnyFound = true;
    }
    return isAnyFound;
}
