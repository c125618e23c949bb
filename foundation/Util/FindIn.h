#pragma once

#include <type_traits>

// What a map holds under a key.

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
