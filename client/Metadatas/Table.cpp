/*
 * Keeps the parts of ColumnReader that need the full JSON type, so that Table.h gets by with a
 * forward declaration. The templates there choose a readCell() by the type of the value and reach
 * into cells through the helpers here.
 */
#include "Metadatas/Table.h"

#include <nlohmann/json.hpp>

struct ColumnReader::Data {
    std::string table;
    nlohmann::json rows;
    size_t row = 0;
};
ColumnReader::ColumnReader(std::string table) : m_data(std::make_unique<Data>()) { m_data->table = std::move(table); }
// A unique_ptr can only delete a complete type, so the destructor must stand below the definition
// of Data.
ColumnReader::~ColumnReader() = default;
bool ColumnReader::nextRow() { return false; }
const nlohmann::json* ColumnReader::find(const char*) { return nullptr; }
void ColumnReader::readCell(const nlohmann::json&, int&) {}
void ColumnReader::readCell(const nlohmann::json&, int64_t&) {}
void ColumnReader::readCell(const nlohmann::json&, double&) {}
void ColumnReader::readCell(const nlohmann::json&, float&) {}
void ColumnReader::readCell(const nlohmann::json&, bool&) {}
void ColumnReader::readCell(const nlohmann::json&, std::string&) {}
void ColumnReader::readCell(const nlohmann::json& cell, nlohmann::json& value) { value = cell; }
bool ColumnReader::isEmpty(const nlohmann::json& cell) { return cell.empty(); }
bool ColumnReader::isSingle(const nlohmann::json&, bool) { return false; }
size_t ColumnReader::size(const nlohmann::json& cell) { return cell.size(); }
// at() throws if the index is outside the array, so callers compare with size() or hasSize()
// first.
const nlohmann::json& ColumnReader::item(const nlohmann::json& cell, size_t index) { return cell.at(index); }
bool ColumnReader::hasSize(const nlohmann::json& cell, size_t size) { return cell.size() == size; }
void ColumnReader::complain(const char*) {}
