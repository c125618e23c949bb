/*
 * Turns a value into JSON by recursion on its type, with the branch chosen at compile time. For a
 * struct with FIELDS, writeFields() passes a FieldWriter to eachField(), which calls it back with
 * the name and value of each field, and this calls writeFields() again. The first branch that fits
 * wins, so their order matters.
 */
#pragma once

#include <cstdint>
#include <nlohmann/json.hpp>
#include <optional>
#include <string>
#include <tuple>
#include <type_traits>
#include <utility>

#include "Fields.h"

// Writes structs that list their FIELDS as JSON. FieldReader can read the result.
//
//   Files::saveRecord("lord", writeFields(lord));
//
// For a type of another kind, declare a function to_json() next to the type.
template <class Value>
nlohmann::json writeFields(const Value& value);

class FieldWriter {
public:
    nlohmann::json record = nlohmann::json::object();

    template <class Value>
    void operator()(const char* name, const Value& value) {
        record[name] = writeFields(value);
    }
};

template <class Value>
nlohmann::json writeFields(const Value& value) {
    if constexpr (requires(Value& record, FieldWriter& writer) { record.eachField(writer); }) {
        FieldWriter writer;
        const_cast<Value&>(value).eachField(writer);  // NOLINT: eachField() changes nothing here
        // std::move is needed because a member of a local variable isn't moved automatically on
        // return.
        return std::move(writer.record);
    } else if constexpr (std::is_same_v<Value, nlohmann::json> || std::is_constructible_v<std::string, Value>) {
        // Texts must be caught before the branch for lists, because std::string has begin(), too,
        // and would become a list of characters.
        return value;
    } else if constexpr (std::is_enum_v<Value>) {
        return static_cast<int64_t>(value);
    } else if constexpr (std::is_constructible_v<Value, std::nullopt_t>) {
        return value ? writeFields(*value) : nlohmann::json();
    } else if constexpr (requires(typename Value::mapped_type*) { static_cast<int64_t>(value.begin()->first); }) {
        nlohmann::json map = nlohmann::json::object();
        // JSON allows only texts as names, so the key 3 becomes "3".
        for (const auto& [id, entry] : value) map[std::to_string(static_cast<int64_t>(id))] = writeFields(entry);
        return map;
    } else if constexpr (requires(typename Value::mapped_type*, std::string name) { name = value.begin()->first; }) {
        // Numeric keys must be handled before this, because a std::string can also be assigned a
        // number, as a single character.
        nlohmann::json map = nlohmann::json::object();
        for (const auto& [name, entry] : value) map[name] = writeFields(entry);
        return map;
    } else if constexpr (requires { value.begin(); }) {
        nlohmann::json list = nlohmann::json::array();
        for (const auto& entry : value) list.push_back(writeFields(entry));
        return list;
    } else if constexpr (requires { std::tuple_size<Value>::value; }) {
        // pair(3, 12) becomes [3, 12].
        return std::apply([](const auto&... part) { return nlohmann::json::array({writeFields(part)...}); }, value);
    } else {
        return value;
    }
}
