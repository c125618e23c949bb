/*
 * Flattens a value into one string of bytes and hashes this string at the end. For a struct,
 * eachField() calls the object back with each field, and add() descends into nested structs, lists
 * and optionals until only plain values are left. The hashes are comparable only within one run of
 * the program, because std::hash promises no more.
 */
#pragma once

#include <google/protobuf/message.h>

#include <cstdint>
#include <functional>
#include <nlohmann/json.hpp>
#include <optional>
#include <string>
#include <tuple>
#include <type_traits>

// A hash of all FIELDS of a struct. States.h compares hashes to find changed data, because that is much faster than
// writing it as JSON.
class Fingerprint {
public:
    template <class Value>
    static size_t of(const Value& value) {
        Fingerprint all;
        all.add(value);
        return std::hash<std::string>()(all.m_bytes);
    }
    template <class Value>
    void operator()(const char*, const Value& value) {
        add(value);
    }

private:
    template <class Value>
    void add(const Value& value) {
        // The order of the cases matters: JSON values and strings also have begin(), so they must
        // be handled before the containers.
        if constexpr (requires(Value& record) { record.eachField(*this); }) {
            const_cast<Value&>(value).eachField(*this);  // NOLINT: which only reads
        } else if constexpr (std::is_base_of_v<google::protobuf::Message, Value>) {
            addSize(value.ByteSizeLong());
            value.AppendPartialToString(&m_bytes);
        } else if constexpr (std::is_same_v<Value, nlohmann::json>) {
            add(value.dump());
        } else if constexpr (std::is_same_v<Value, std::string>) {
            // Without the size, the neighbours "ab", "c" and "a", "bc" would give the same bytes.
            addSize(value.size());
            m_bytes += value;
        } else if constexpr (std::is_constructible_v<Value, std::nullopt_t>) {
            // This flag keeps an empty optional followed by 5 apart from 5 followed by an empty
            // one.
            addSize(value.has_value());
            if (value) add(*value);
        } else if constexpr (requires { value.begin(); }) {
            addSize(static_cast<size_t>(value.size()));
            for (const auto& entry : value) add(entry);
        } else if constexpr (requires { std::tuple_size<Value>::value; }) {
            // Pairs and tuples need no size, because their type fixes the number of parts. The
            // entries of a map also come here.
            std::apply([this](const auto&... part) { (this->add(part), ...); }, value);
        } else if constexpr (std::is_arithmetic_v<Value> || std::is_enum_v<Value>) {
            m_bytes.append(reinterpret_cast<const char*>(&value), sizeof value);
        } else {
            add(nlohmann::json(value));  // the type has a to_json()
        }
    }
    void addSize(size_t size) { m_bytes.append(reinterpret_cast<const char*>(&size), sizeof size); }

    std::string m_bytes;
};
