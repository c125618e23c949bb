#pragma once

#include <algorithm>
#include <cstddef>
#include <stdexcept>
#include <type_traits>

#include "platform/TypeName.h"

// Functions that search maps and lists.

// Returns a pointer to the value, or null if the key doesn't exist. If the values are pointers themselves, returns the
// pointer from the map.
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

// Returns a copy of the value, or `otherwise` if the key doesn't exist.
template <class Map, class Key>
typename Map::mapped_type valueIn(const Map& map, const Key& key, typename Map::mapped_type otherwise = {}) {
    const auto found = map.find(key);
    return found == map.end() ? otherwise : found->second;
}

// Returns the first element whose member or function `key` has this value, or null:
//
//   const FamilyMemberModel* member = findIn(m_members, roleId, &FamilyMemberModel::getId);
//
// For the rows of a table, this is a pointer that throws an exception if a missing row is used, like that of find().
template <class List, class Value, class Key>
auto findIn(List& list, const Value& value, Key key) {
    const auto found = std::ranges::find(list, value, key);
    auto* element = found == std::ranges::end(list) ? nullptr : &*found;
    using Element = std::remove_pointer_t<decltype(element)>;
    if constexpr (requires { typename Element::FoundRow; })
        return typename Element::FoundRow(element);
    else
        return element;
}

// Returns the object of a pointer, or throws an exception if the pointer is null. Use it where a missing object would
// be a fault of the program or of its data, and for ids in the arguments of a dialog:
//
//   const Mission& mission = mustExist(findIn(line.table(), id, &Mission::id));
template <class T>
T& mustExist(T* object) {
    if (!object) throw std::out_of_range("there is no such " + typeName(typeid(T)));
    return *object;
}

// For prices and limits that depend on how often something has been done: returns the step for the next time. The last
// step also counts for all later times. Returns null if there are no steps.
template <class List>
auto* stepOf(List& steps, int timesDone) {
    return steps.empty() ? nullptr : &steps[std::min(static_cast<size_t>(timesDone), steps.size() - 1)];
}
