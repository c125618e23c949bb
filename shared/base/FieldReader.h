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

// Reads JSON into structs that list their FIELDS: rows of tables, arguments of dialogs and saved data.
//
//   FieldReader(path).read(json, arguments);
//
// The reader accepts several forms that designers use: a number as text, a single value or pair instead of a list, 0
// for no pairs, "" for an empty list or record, and a list instead of a map with the keys 1, 2, 3 ... A missing field
// keeps its default. A value that can't be read is an error. The destructor reports the errors together.
//
// For a type of another kind, declare a function from_json() next to the type.
class FieldReader {
public:
    using Json = nlohmann::json;
    template <class T>
    static constexpr bool kHasFields = requires(T& record, FieldReader& reader) { record.eachField(reader); };

    // `what` names the data in error reports: "table VigorConfig". With `reportsUnread`, a field of the JSON that the
    // struct doesn't have is an error.
    explicit FieldReader(std::string what, bool reportsUnread = false)
        : m_what(std::move(what)), m_reportsUnread(reportsUnread) {}
    ~FieldReader();
    FieldReader(const FieldReader&) = delete;
    FieldReader& operator=(const FieldReader&) = delete;

    template <class Value>
    void read(const Json& json, Value& value) {
        readValue(json, value);
    }
    // JSON that isn't a record is the value of the first field. For example, [[101, 5]] is enough for a dialog that
    // shows a reward.
    template <class Record>
    void readArguments(const Json& json, Record& record) {
        if (isRecord(json)) return readValue(json, record);
        FirstField first{*this, &json};
        record.eachField(first);
    }
    // Sets the number of the row that is read next, from 1, for error reports.
    void setRow(size_t row) { m_row = row; }
    void reportProblem(const std::string& text);
    bool isValid() const { return m_faultCount == 0; }

    // Called by eachField(). A missing field leaves the value unchanged.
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

    // True for types with their own from_json(). The braces exclude the templates of the JSON library for numbers,
    // texts and lists.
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
    void readValue(const Json& json, Json& value);  // for fields whose type differs from row to row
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
        // A single pair is read as a list of one pair, and a number instead of a list as a list of one number.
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
        std::string_view field;  // the field that is being read
    };
    std::string m_what, m_faults;  // m_faults: texts of the first errors
    size_t m_row = 0;
    int m_faultCount = 0;
    bool m_reportsUnread;
    std::vector<Record> m_records;  // the record that is being read and those that contain it, the outermost first
};
