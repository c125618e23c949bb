#pragma once

#include <exception>
#include <nlohmann/json_fwd.hpp>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

// Functions for data whose structure isn't known in advance: nested maps and lists. Positions in lists count from 1.
namespace Record {

using Json = nlohmann::json;

// Returns the value with this key or at this position, or null.
const Json* find(const Json& record, std::string_view key);
Json* find(Json& record, std::string_view key);
// Returns the value with this key, or `otherwise` if it is missing or can't be converted to T. For data that may be
// wrong, such as edited files and records from other players.
template <class T, class Map = Json>
T valueOr(const Map& record, const std::string& key, T otherwise) {
    const auto value = record.find(key);
    try {
        return value == record.end() ? otherwise : value->template get<T>();
    } catch (const std::exception&) {
        return otherwise;
    }
}
// Like valueOr(), for texts. Numbers are converted to text.
std::string textOr(const Json& record, const std::string& key, std::string otherwise = {});
// Sets a value; null removes the key. Returns false if `record` is neither a map nor a list.
bool set(Json& record, std::string_view key, Json value);

// Copies the values to `target`. If a record exists in both, its values are copied one by one, so other values in the
// target stay.
void copy(Json& target, const Json& source);

// Writes the data in one line, as in chat messages: {["id"]=5,["name"]="a"} or {1, 2}.
std::string tostring(const Json& record);
// Writes the data in several lines.
std::string dump(const Json& record);

// Reads the format of tostring(), also if a person has written it: {1, 2; name = "a", [7] = {true}}. A map with the
// keys 1 to n becomes a list. Returns nothing if the text contains anything but data, is too long, is nested too deeply
// or isn't valid UTF-8, also after an escape such as "\255".
std::optional<Json> read(std::string_view text);

}  // namespace Record
