#pragma once

#include "Bag/PropChoosePanel.h"

class ItemNode;

// Slots that the player fills from the bag, called `slot1` and so on in the layout. Each has an `add`, which shows
// while it is empty, and an `item` and a `remove`, which show while something lies in it.
//
//   m_slots.init(*m_csNode, 5, {.accepts = [this](const BaseItemModel& item, size_t) { return fits(item); },
//                               .choose = [this](size_t slot) { m_slots.choose(slot, *this); },
//                               .changed = [this] { refresh(); }});
class BagSlots {
public:
    struct Info {
        // What may be put into a slot, beside what lies in the others.
        std::function<bool(const BaseItemModel& item, size_t slot)> accepts;
        std::function<void(size_t slot)> choose;  // a tap on an empty slot
        std::function<void()> changed;
        std::function<void(ItemNode& cell, int64_t uid)> draw;  // where it isn't an item of the bag
        DepotManager::Order order;                              // of what is offered; the bag's if absent
        std::string path = "slot";
        bool takesUnits = false;  // a slot holds one of a stack, not the whole
    };
    void init(Node& holder, size_t count, Info info);

    // Puts an item into a slot, 0 for none; what lay there goes back.
    void put(size_t slot, int64_t uid);
    void clear(size_t count);  // with so many slots from now on
    void clear() { clear(m_uids.size()); }
    void forget(int64_t uid);  // it has left the bag
    void follow();             // the bag has changed: what is gone, or fits no more, leaves its slot

    size_t size() const { return m_uids.size(); }
    int64_t get(size_t slot) const { return m_uids[slot]; }
    std::vector<int64_t> getUids() const;  // without the empty slots
    std::vector<size_t> getSlots(bool isFilled) const;
    bool isFull() const { return getSlots(false).empty(); }

    // What can be chosen for a slot; the caller adds what a tap does.
    PropChoosePanel::Args offer(size_t slot) const;
    std::vector<int64_t> getFitting(size_t slot) const;  // the same as uids, in their order
    // Lets the player choose one thing for a slot.
    void choose(size_t slot, Node& view);
    using Filter = std::function<bool(const BaseItemModel&)>;
    // Fills the empty slots with the first that fits each; false when nothing does.
    bool autoFill(const Filter& isCheap = nullptr);
    bool canAutoFill(const Filter& isCheap = nullptr) const;  // whether that would find something

private:
    int64_t findFor(size_t slot, const Filter& isCheap) const;
    void show(size_t slot);
    int64_t countIn(const BaseItemModel& item) const { return m_info.takesUnits ? 1 : item.getCount(); }
    Node* m_holder = nullptr;
    std::vector<int64_t> m_uids;
    Info m_info;
};
