#pragma once

#include "Bag/PropChoosePanel.h"

class ItemNode;

// A row of slots that the player fills with items of the bag, for example the items to recycle. The layout calls them
// `slot1`, `slot2` and so on, or as Info::path says. Each slot has a node `add`, which is visible while the slot is
// empty, and the nodes `item` and `remove`, which are visible while it is filled.
//
//   m_slots.init(*m_csNode, 5, {.accepts = [this](const BaseItemModel& item, size_t) { return fits(item); },
//                               .choose = [this](size_t slot) { m_slots.choose(slot, *this); },
//                               .changed = [this] { refresh(); }});
class BagSlots {
public:
    struct Info {
        // Returns true if an item may be put into a slot. Units that are already in slots are excluded automatically.
        std::function<bool(const BaseItemModel& item, size_t slot)> accepts;
        std::function<void(size_t slot)> choose;  // called when the player taps an empty slot
        std::function<void()> changed;
        // Draws a filled slot; only needed if the slots hold something else than bag items, for example heroes.
        std::function<void(ItemNode& cell, int64_t uid)> draw;
        DepotManager::Order order;  // order in which items are offered; null: by quality, the lowest first
        std::string path = "slot";
        bool takesUnits = false;  // true: a slot holds one unit of a stack; false: the whole stack
    };
    void init(Node& holder, size_t count, Info info);

    // Puts an item into a slot; the uid 0 empties the slot.
    void put(size_t slot, int64_t uid);
    void clear(size_t count);  // empties all slots and changes their number
    void clear() { clear(m_uids.size()); }
    void forget(int64_t uid);  // empties the slot that holds this item
    void follow();  // empties slots whose item is gone or no longer accepted; call it when the bag has changed

    size_t size() const { return m_uids.size(); }
    int64_t get(size_t slot) const { return m_uids[slot]; }
    std::vector<int64_t> getUids() const;  // the items in the filled slots
    std::vector<size_t> getSlots(bool isFilled) const;
    bool isFull() const { return getSlots(false).empty(); }

    // Returns the arguments of a dialog that offers the items for a slot. The caller adds what happens after a tap.
    PropChoosePanel::Args offer(size_t slot) const;
    std::vector<int64_t> getFitting(size_t slot) const;  // uids of the items that offer() would show, in the same order
    // Opens a dialog in which the player chooses an item for a slot.
    void choose(size_t slot, Node& view);
    using Filter = std::function<bool(const BaseItemModel&)>;
    // Fills each empty slot with the first item that fits and that the filter accepts. Returns false if no slot was
    // filled.
    bool autoFill(const Filter& isCheap = nullptr);
    bool canAutoFill(const Filter& isCheap = nullptr) const;  // whether autoFill() would fill a slot

private:
    int64_t findFor(size_t slot, const Filter& isCheap) const;
    void show(size_t slot);
    int64_t countIn(const BaseItemModel& item) const { return m_info.takesUnits ? 1 : item.getCount(); }
    Node* m_holder = nullptr;
    std::vector<int64_t> m_uids;
    Info m_info;
};
