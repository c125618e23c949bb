#include "Metadatas/Table.h"

#include <map>
#include <nlohmann/json.hpp>

#include "platform/Log.h"
#include "platform/TypeName.h"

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

RowReader::RowReader(const std::type_info& row) : FieldReader("table " + typeName(row), true) {
    const std::string file = "tables/" + typeName(row) + ".json";
    const auto text = Files::read(file);
    Json json = Files::parse(text.value_or(""));
    const bool hasRows = json.is_object() && json.contains("rows") && json["rows"].is_array();
    if (!hasRows) reportError(file + (text ? " is no JSON object with \"rows\"" : " is missing"));
    m_rows = std::make_unique<Json>(hasRows ? std::move(json["rows"]) : Json::array());
}

RowReader::~RowReader() = default;

const RowReader::Json* RowReader::next() {
    if (m_next == m_rows->size()) return nullptr;
    setRow(m_next + 1);
    return &(*m_rows)[m_next++];
}
