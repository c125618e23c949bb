#include "Metadatas/Table.h"

#include <charconv>
#include <nlohmann/json.hpp>
#include <set>

#include "platform/Files.h"
#include "platform/Log.h"

using Json = nlohmann::json;

struct RowReader::Data {
    std::string table;
    Json file;
    const Json* rows = nullptr;
    size_t row = 0;  // from 1
    struct Record {
        const Json* json;
        std::set<std::string> read;
        std::string column;  // the one that is being read
    };
    std::vector<Record> records;  // the row, and the records inside it that are being read
    std::string faults;           // the first ones
    int faultCount = 0;
};

namespace {
constexpr int kToldFaults = 8;

// A number as text is a number.
template <class Number>
bool parse(const std::string& text, Number& value) {
    const auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), value);
    return error == std::errc() && end == text.data() + text.size();
}
}  // namespace

RowReader::RowReader(const std::string& table) : m_data(std::make_unique<Data>()) {
    m_data->table = table;
    const auto text = Files::read("tables/" + table + ".json");
    m_data->file = Files::parse(text.value_or(""));
    if (m_data->file.is_object() && m_data->file.contains("rows") && m_data->file["rows"].is_array())
        m_data->rows = &m_data->file["rows"];
    else
        reportError("table " + table + (text ? " is no JSON object with \"rows\"" : " has no file"));
}

// One report a table: a report takes milliseconds, and a wrong column stands in every row.
RowReader::~RowReader() {
    if (m_data->faultCount == 0) return;
    const int more = m_data->faultCount - kToldFaults;
    reportError("table " + m_data->table + ", " + m_data->faults +
                (more > 0 ? "; and " + std::to_string(more) + " more" : ""));
}

bool RowReader::next() {
    if (!m_data->rows || m_data->row >= m_data->rows->size()) return false;
    m_data->records.assign(1, {&(*m_data->rows)[m_data->row++], {}, {}});
    if (!m_data->records.front().json->is_object()) complain("is no record");
    return true;
}

void RowReader::checkUnreadColumns() {
    Data::Record& record = m_data->records.back();
    if (!record.json->is_object()) return;
    for (const auto& [column, value] : record.json->items()) {
        record.column = column;
        if (!record.read.contains(column)) complain("is a column that nobody reads");
    }
}

void RowReader::complain(const std::string& text) {
    std::string column;
    for (const Data::Record& record : m_data->records) column += (column.empty() ? "" : ".") + record.column;
    complainOf(m_data->row, ", " + column + ": " + text);
}

void RowReader::complainOfDoubleRow(size_t row) { complainOf(row, ": its id stands there twice"); }

void RowReader::complainOf(size_t row, const std::string& text) {
    if (++m_data->faultCount > kToldFaults) return;
    m_data->faults += (m_data->faults.empty() ? "" : "; ") + ("row " + std::to_string(row) + text);
}

const Json* RowReader::enter(const char* column) {
    Data::Record& record = m_data->records.back();
    record.read.insert(column);
    record.column = column;
    const auto cell = record.json->find(column);
    return cell == record.json->end() || cell->is_null() ? nullptr : &*cell;
}

void RowReader::readCell(const Json& cell, int64_t& value) {
    if (cell.is_number_integer())
        value = cell.get<int64_t>();
    else if (cell.is_boolean())
        value = cell.get<bool>();
    else if (!cell.is_string() || !parse(cell.get_ref<const std::string&>(), value))
        complain(cell.dump() + " is no whole number");
}

void RowReader::readCell(const Json& cell, int& value) {
    int64_t wide = value;
    readCell(cell, wide);
    value = static_cast<int>(wide);
    if (value != wide) complain(cell.dump() + " is too large");
}

void RowReader::readCell(const Json& cell, double& value) {
    if (cell.is_number())
        value = cell.get<double>();
    else if (!cell.is_string() || !parse(cell.get_ref<const std::string&>(), value))
        complain(cell.dump() + " is no number");
}

void RowReader::readCell(const Json& cell, float& value) {
    double wide = static_cast<double>(value);
    readCell(cell, wide);
    value = static_cast<float>(wide);
}

void RowReader::readCell(const Json& cell, bool& value) {
    int64_t number = value;
    readCell(cell, number);
    value = number != 0;
}

void RowReader::readCell(const Json& cell, std::string& value) {
    if (cell.is_string())
        value = cell.get<std::string>();
    else if (cell.is_number())
        value = cell.dump();
    else
        complain(cell.dump() + " is no text");
}

void RowReader::readCell(const Json& cell, Json& value) { value = cell; }

bool RowReader::isEmpty(const Json& cell) {
    return cell.empty() || (cell.is_string() && cell.get_ref<const std::string&>().empty());
}

// 0, or a pair that lacks its second value.
bool RowReader::isNoPair(const Json& cell) {
    return cell == 0 || (cell.is_array() && cell.size() == 1 && !cell.front().is_array());
}

bool RowReader::isSingle(const Json& cell, bool ofLists) {
    return !cell.is_array() || (ofLists && !cell.front().is_array());
}

size_t RowReader::size(const Json& cell) { return cell.size(); }
const Json& RowReader::item(const Json& cell, size_t index) { return cell.at(index); }

bool RowReader::hasSize(const Json& cell, size_t size) {
    if (cell.is_array() && cell.size() == size) return true;
    complain(cell.dump() + " should have " + std::to_string(size) + " values");
    return false;
}

std::vector<std::pair<int, const Json*>> RowReader::entries(const Json& cell) {
    std::vector<std::pair<int, const Json*>> list;
    if (isEmpty(cell)) return list;
    if (cell.is_array()) {
        for (const Json& entry : cell) list.emplace_back(static_cast<int>(list.size()) + 1, &entry);
    } else if (cell.is_object()) {
        for (const auto& [key, entry] : cell.items()) {
            int id = 0;
            if (!parse(key, id)) complain("\"" + key + "\" is no id");
            list.emplace_back(id, &entry);
        }
    } else {
        complain(cell.dump() + " is no record");
    }
    return list;
}

bool RowReader::beginRecord(const Json& cell) {
    if (!cell.is_object()) {
        complain(cell.dump() + " is no record");
        return false;
    }
    m_data->records.push_back({&cell, {}, {}});
    return true;
}

void RowReader::endRecord() {
    checkUnreadColumns();
    m_data->records.pop_back();
}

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
