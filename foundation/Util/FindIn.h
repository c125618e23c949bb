#pragma once

#include <algorithm>
#include <cstddef>
#include <type_traits>

// What is looked up in maps and lists.

// Null when there is nothing. Of a map of pointers it gives the object itself.
template <class Map, class Key>
auto findIn(Map& map, const Key& key) {
    const auto found = map.find(key);
    using Value = std::remove_reference_t<decltype(found->second)>;
    if constexpr (requires { typename Value::element_type; })
        return found == map.end() ? nullptr : found->second.get();
    else if constexpr (std::is_pointer_v<Value>)
        return found == map.end() ? nullptr : found->second;
    else
        return found == map.end() ? nullptr : &found->second;
}

// A copy.
template <class Map, class Key>
typename Map::mapped_type valueIn(const Map& map, const Key& key, typename Map::mapped_type otherwise = {}) {
    const auto found = map.find(key);
    return found == map.end() ? otherwise : found->second;
}

// The first element of a list whose member, or what a function says of it, has this value; null when none does:
//
//   const FamilyMemberModel* member = findIn(m_members, roleId, &FamilyMemberModel::getId);
template <class List, class Value, class Key>
auto* findIn(List& list, const Value& value, Key key) {
    const auto found = std::ranges::find(list, value, key);
    return found == std::ranges::end(list) ? nullptr : &*found;
}

// What something takes that was done so many times already: the last step holds for all later ones. Null without steps.
template <class List>
auto* stepOf(List& steps, int timesDone) {
    return steps.empty() ? nullptr : &steps[std::min(static_cast<size_t>(timesDone), steps.size() - 1)];
}
