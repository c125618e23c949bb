#include "Serialize.h"

#include <map>

const std::string* Serialize::find(std::string_view) { return nullptr; }
const std::string* Serialize::find(int code) { return find(std::to_string(code)); }
const std::string& Serialize::text(std::string_view key) {
    static std::map<std::string, std::string, std::less<>> keys;
    return keys.emplace(key, key).first->second;
}
std::string Serialize::reportUnfit(std::string_view key, std::string_view) { return text(key); }
