#include "Registry.h"

#include <algorithm>
#include <map>
#include <nlohmann/json.hpp>
#include <typeindex>

#include "platform/Log.h"

namespace {
std::map<std::string, Registry::Entry, std::less<>>& entries() {
    static std::map<std::string, Registry::Entry, std::less<>> map;
    return map;
}
std::map<std::type_index, const Registry::Entry*>& types() {
    static std::map<std::type_index, const Registry::Entry*> map;
    return map;
}
}  // namespace

void Registry::add(Entry entry) {
    entry.className = entry.path.substr(entry.path.rfind('.') + 1);
    const auto [place, isNew] = entries().emplace(entry.path, std::move(entry));
    if (!isNew) reportError("two classes are registered as " + place->first);
    types()[*place->second.type] = &place->second;
}

const Registry::Entry* Registry::find(std::string_view path) {
    std::string dotted(path);
    std::ranges::replace(dotted, '/', '.');
    const auto entry = entries().find(dotted);
    if (entry != entries().end()) return &entry->second;
    const auto named =
        std::ranges::find_if(entries(), [&](const auto& known) { return known.second.className == dotted; });
    return named == entries().end() ? nullptr : &named->second;
}

const Registry::Entry* Registry::find(const std::type_info& type) {
    const auto entry = types().find(type);
    return entry == types().end() ? nullptr : entry->second;
}

std::vector<const Registry::Entry*> Registry::all(Kind kind) {
    std::vector<const Entry*> list;
    for (const auto& [path, entry] : entries()) {
        if (entry.kind == kind) list.push_back(&entry);
    }
    return list;
}

bool isEmptyArgument(const nlohmann::json& argument) { return argument.is_null(); }
void reportUnreadArgument(std::string_view path) {
    reportError(std::string(path) + " is opened with an argument that it can't read: its Args have no from_json");
}
