/*
 * Keeps the classes that can be created by path in one sorted map. Static Registration objects
 * fill it through add(), and find() looks up a path exactly and then by class name alone. fileOf()
 * goes the other way, from a living node to the source file of its class.
 */
#include "Registry.h"

#include <algorithm>
#include <map>
#include <nlohmann/json.hpp>

#include "platform/Log.h"
#include "platform/TypeName.h"

namespace {
std::map<std::string, Registry::Entry, std::less<>>& entries() {
    static std::map<std::string, Registry::Entry, std::less<>> map;
    return map;
}
}  // namespace

void Registry::add(Entry entry) {
    entry.className = nameOf(entry.path);
    // emplace() leaves an existing entry alone, so of two classes with the same path the first one
    // stays and the second is only reported.
    const auto [place, isNew] = entries().emplace(entry.path, std::move(entry));
    if (!isNew) reportError("two classes are registered as " + place->first);
}

const Registry::Entry* Registry::find(std::string_view path) {
    std::string dotted(path);
    std::ranges::replace(dotted, '/', '.');
    if (const auto entry = entries().find(dotted); entry != entries().end()) return &entry->second;
    const std::string className = nameOf(path);
    // Reached for a bare name or a wrong folder. If several classes share the name, the one whose
    // path sorts first is returned.
    const auto named =
        std::ranges::find_if(entries(), [&](const auto& known) { return known.second.className == className; });
    return named == entries().end() ? nullptr : &named->second;
}

std::string Registry::nameOf(const std::type_info& type) { return typeName(type); }

std::vector<const Registry::Entry*> Registry::all(Kind kind) {
    std::vector<const Entry*> list;
    for (const auto& [path, entry] : entries()) {
        if (entry.kind == kind) list.push_back(&entry);
    }
    return list;
}

std::string Registry::fileOf(const Node& node) {
    for (const Node* around = &node; around; around = around->getParent()) {
        // typeid gives the class of the object itself, so a node of an unregistered class leads on
        // to its parent.
        const Entry* entry = find(nameOf(typeid(*around)));
        if (!entry) continue;
        // The path can begin with the folder of another checkout, because the compiler's cache is shared. So everything
        // before the path within the repository is cut off.
        const std::string_view file = entry->file;
        for (const std::string_view floor : {"/client/", "/widgets/", "/foundation/", "/tests/"}) {
            // The last occurrence counts, and + 1 drops the slash: "/home/client/client/Bag.cpp"
            // becomes "client/Bag.cpp".
            if (const size_t root = file.rfind(floor); root != std::string_view::npos)
                return std::string(file.substr(root + 1));
        }
        return std::string(file);
    }
    return {};
}

// An empty object counts as no argument, so opening a class with {} gives its defaults and no
// report.
bool isEmptyArgument(const nlohmann::json& argument) {
    return argument.is_null() || argument == nlohmann::json::object();
}
void reportUnreadArgument(std::string_view path) {
    reportError(std::string(path) + " is opened with an argument that it can't read: its Args name no FIELDS");
}
