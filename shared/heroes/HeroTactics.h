#pragma once

#include <array>
#include <cstddef>
#include <cstdint>

// The tactics items (战法) that a hero wears, and the levels of their slots. Slots count from 1.
struct HeroTactics {
    static constexpr int kSlots = 5;
    std::array<int64_t, kSlots> items{};  // uids; 0: empty slot
    std::array<int, kSlots> levels{};

    int64_t getItemUid(int pos) const { return items.at(static_cast<size_t>(pos - 1)); }
    int getPosLv(int pos) const { return levels.at(static_cast<size_t>(pos - 1)); }
    void updateWear(int pos, int64_t uid) {
        if (pos >= 1 && pos <= kSlots) items[static_cast<size_t>(pos - 1)] = uid;
    }
    // If the list is too short, the remaining slots become empty or get level 0.
    template <class List>
    void updateOneKeyWear(const List& uids) {
        fill(items, uids);
    }
    template <class List>
    void updateAllPosLv(const List& list) {
        fill(levels, list);
    }
    friend bool operator==(const HeroTactics&, const HeroTactics&) = default;

private:
    template <class Array, class List>
    static void fill(Array& array, const List& list) {
        array = {};
        size_t i = 0;
        for (const auto& value : list) {
            if (i < array.size()) array[i++] = static_cast<typename Array::value_type>(value);
        }
    }
};
