#include "Metadatas/Table.h"

#include <map>
#include <nlohmann/json.hpp>

#include "platform/Log.h"

namespace {
std::map<std::string, std::function<size_t()>>& loaders() {
    static std::map<std::string, std::function<size_t()>> tables;
    return tables;
}
}  // namespace

void Tables::add(const char* name, std::function<size_t()> load) { loaders()[name] = std::move(load); }

std::vector<std::string> Tables::names() {
    std::vector<std::string> all;
    for (const auto& [name, load] : loaders()) all.push_back(name);
    return all;
}

size_t Tables::load(const std::string& name) {
    const auto table = loaders().find(name);
    return table == loaders().end() ? 0 : table->second();
}

void Tables::eachRow(const std::string& name, const std::function<void(const nlohmann::json&)>& read) {
    const auto text = Files::read("tables/" + name + ".json");
    const nlohmann::json file = Files::parse(text.value_or(""));
    const auto rows = file.is_object() ? file.find("rows") : file.end();
    if (rows == file.end() || !rows->is_array())
        return reportError("table " + name + (text ? " is no JSON object with \"rows\"" : " has no file"));
    for (const nlohmann::json& row : *rows) read(row);
}
