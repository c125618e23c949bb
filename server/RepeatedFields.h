#pragma once

#include <algorithm>
#include <cstdint>

// Functions for the repeated fields of messages.

// Like std::erase_if.
template <class List, class Test>
void eraseIf(List& list, Test test) {
    list.erase(std::remove_if(list.begin(), list.end(), test), list.end());
}
template <class List>
void eraseFrom(List& list, int64_t id) {
    eraseIf(list, [id](int64_t entry) { return entry == id; });
}
