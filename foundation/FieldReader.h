#pragma once

#include <array>
#include <cstddef>
#include <cstdint>
#include <exception>
#include <map>
#include <nlohmann/json_fwd.hpp>
#include <optional>
#include <set>
#include <string>
#include <string_view>
#include <tuple>
#include <type_traits>
#include <utility>
#include <vector>

#include "Fields.h"

// Reads structs that name their FIELDS from JSON: the rows of tables, the arguments of dialogs, what was saved.
//
//   FieldReader(path).read(json, arguments);
//
// It forgives the forms that designers use: a number as text, one pair in place of a list of pairs, 0 for no pairs, ""
// for an empty list or record, a list for a map by position; an absent field keeps its default. Anything else is
// reported, once, when the reader ends.
//
// A type of another kind joins by a from_json() beside it.
class FieldReader {
public:
    using Json = nlohmann::json;
    template <class T>
    static constexpr bool kHasFields = requires(T& record, FieldReader& reader) { record.eachField(reader); };

    // What is read, for the reports: "table VigorConfig". Fields that nobody reads are mistakes in some of it.
    explicit FieldReader(std::string what, bool reportsUnread = false)
        : m_what(std::move(what)), m_reportsUnread(reportsUnread) {}
    ~FieldReader();
    FieldReader(const FieldReader&) = delete;
    FieldReader& operator=(const FieldReader&) = delete;

    template <class Value>
    void read(const Json& json, Value& value) {
        readValue(json, value);
    }
    // What is no record is the first field alone: [[101, 5]] for a dialog that shows a reward.
    template <class Record>
    void readArguments(const Json& json, Record& record) {
        if (isRecord(json)) return readValue(json, record);
        FirstField first{*this, &json};
        record.eachField(first);
    }
    // The one that is read next, from 1, where there are many.
    void setRow(size_t row) { m_row = row; }
    void reportProblem(const std::string& text);
    bool isValid() const { return m_faultCount == 0; }

    // For eachField(). An absent field leaves the value as it is.
    template <class Value>
    void operator()(const char* name, Value& value) {
        constexpr bool kMayBeNull = std::is_constructible_v<Value, std::nullopt_t>;
        const Json* json = enter(name);
        if (json && (kMayBeNull || !isNull(*json))) readValue(*json, value);
    }

private:
    struct FirstField {
        FieldReader& reader;
        const Json* json;
        template <class Value>
        void operator()(const char*, Value& value) {
            if (json) reader.readValue(*std::exchange(json, nullptr), value);
        }
    };

    // The braces leave out the JSON library's own templates for numbers, texts and lists.
    template <class T>
    static constexpr bool kReadsItself =
        !kHasFields<T> && requires(const Json& json, T& value) { from_json({json}, value); };
    template <class T>
    struct IsPair : std::false_type {};
    template <class A, class B>
    struct IsPair<std::pair<A, B>> : std::true_type {};
    template <class... T>
    struct IsPair<std::tuple<T...>> : std::true_type {};
    template <class T>
    static constexpr bool kIsPair = IsPair<T>::value || kReadsItself<T>;

    void readValue(const Json& json, int& value);
    void readValue(const Json& json, int64_t& value);
    void readValue(const Json& json, double& value);
    void readValue(const Json& json, float& value);
    void readValue(const Json& json, bool& value);
    void readValue(const Json& json, std::string& value);
    void readValue(const Json& json, Json& value);  // of many shapes
    template <class N>
        requires std::is_enum_v<N> || std::is_integral_v<N>
    void readValue(const Json& json, N& value) {
        auto number = static_cast<int64_t>(value);
        readValue(json, number);
        value = static_cast<N>(number);
        if (static_cast<int64_t>(value) != number) complainOf(json, "is too large");
    }
    template <class A, class B>
    void readValue(const Json& json, std::pair<A, B>& value) {
        if (!hasSize(json, 2)) return;
        readValue(item(json, 0), value.first);
        readValue(item(json, 1), value.second);
    }
    template <class... T>
    void readValue(const Json& json, std::tuple<T...>& value) {
        if (!hasSize(json, sizeof...(T))) return;
        size_t i = 0;
        std::apply([&](T&... part) { (readValue(item(json, i++), part), ...); }, value);
    }
    template <class T>
    void readValue(const Json& json, std::optional<T>& value) {
        value.reset();
        if (!isNull(json)) readValue(json, value.emplace());
    }
    template <class T>
    void readValue(const Json& json, std::vector<T>& value) {
        value.clear();
        if (isEmpty(json) || (kIsPair<T> && isNoPair(json))) return;
        // One pair is a list of one pair; numbers where lists are wanted are lists of one number.
        const bool isOne = isSingle(json, kIsPair<T>);
        for (size_t i = 0; i < (isOne ? 1 : size(json)); ++i) {
            T entry{};
            readValue(isOne ? json : item(json, i), entry);
            value.push_back(std::move(entry));
        }
    }
    template <class T>
    void readValue(const Json& json, std::set<T>& value) {
        std::vector<T> list;
        readValue(json, list);
        value = {list.begin(), list.end()};
    }
    template <class T, size_t kSize>
    void readValue(const Json& json, std::array<T, kSize>& value) {
        if (!hasSize(json, kSize)) return;
        for (size_t i = 0; i < kSize; ++i) readValue(item(json, i), value[i]);
    }
    template <class Key, class T>
    void readValue(const Json& json, std::map<Key, T>& value) {
        value.clear();
        if constexpr (std::is_same_v<Key, std::string>) {
            for (const auto& [name, entry] : entries(json)) readValue(*entry, value[name]);
        } else if constexpr (std::is_integral_v<Key> || std::is_enum_v<Key>) {
            for (const auto& [name, entry] : entries(json)) readValue(*entry, value[static_cast<Key>(idOf(name))]);
        } else {
            std::vector<std::pair<Key, T>> list;
            readValue(json, list);
            value = {list.begin(), list.end()};
        }
    }
    template <class Record>
        requires kHasFields<Record>
    void readValue(const Json& json, Record& record) {
        if (!beginRecord(json)) return;
        record.eachField(*this);
        endRecord();
    }
    template <class T>
        requires kReadsItself<T>
    void readValue(const Json& json, T& value) {
        try {
            from_json(json, value);
        } catch (const std::exception& e) {
            reportProblem(e.what());
        }
    }

    const Json* enter(const char* name);
    bool beginRecord(const Json& json);
    void endRecord();
    static bool isNull(const Json& json);
    static bool isRecord(const Json& json);
    static bool isEmpty(const Json& json);
    static bool isNoPair(const Json& json);
    static bool isSingle(const Json& json, bool ofPairs);
    static size_t size(const Json& json);
    static const Json& item(const Json& json, size_t index);
    std::vector<std::pair<std::string, const Json*>> entries(const Json& json);
    int64_t idOf(const std::string& name);
    bool hasSize(const Json& json, size_t size);
    void complainOf(const Json& json, const char* text);

    struct Record {
        const Json* json;
        std::vector<std::string_view> read;
        std::string_view field;  // the one that is being read
    };
    std::string m_what, m_faults;  // the first ones
    size_t m_row = 0;
    int m_faultCount = 0;
    bool m_reportsUnread;
    std::vector<Record> m_records;  // the record, and those inside it that are being read
};
