#pragma once

#include <exception>
#include <nlohmann/json_fwd.hpp>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

// Data whose shape only the server or a designer knows: nested maps and lists. A key that reads as a whole number is
// one, and a map with the keys 1 to n is a list: positions count from 1.
namespace Record {

using Json = nlohmann::json;

// A value by its key or position; null when there is none.
const Json* find(const Json& record, std::string_view key);
Json* find(Json& record, std::string_view key);
// The value under a key, or the other one where there is none of its type. For files that people edit.
template <class T, class Map = Json>
T valueOr(const Map& record, const std::string& key, T otherwise) {
    const auto value = record.find(key);
    try {
        return value == record.end() ? otherwise : value->template get<T>();
    } catch (const std::exception&) {
        return otherwise;
    }
}
// The same for texts; a number counts as one.
std::string textOr(const Json& record, const std::string& key, std::string otherwise = {});
// Null takes the key away. False for what is no record.
bool set(Json& record, std::string_view key, Json value);

// Merges the source into the target, records within records too; other values replace.
void copy(Json& target, const Json& source);

// One line, as chat carries it: {["id"]=5,["name"]="a"} or {1, 2}.
std::string tostring(const Json& record);
// Many lines, as people edit it.
std::string dump(const Json& record);

// Reads what tostring() writes, and the same by hand: {1, 2; name = "a", [7] = {true}}. Data only: whatever would be
// run or looked up is refused, and so is what is too long or nested too deeply.
std::optional<Json> read(std::string_view text);

}  // namespace Record
