/*
 * Converts single JSON values and keeps the books for the templates in the header, which choose
 * the overload for each type. A record is read between beginRecord() and endRecord(). In between,
 * eachField() looks up each field with enter() and reads its value, which may open a nested
 * record. The stack m_records follows this nesting, so that reportProblem() can name the place. An
 * unreadable value doesn't stop the reading: its error goes to m_faults, and the destructor makes
 * one report.
 */
#include "FieldReader.h"

#include <algorithm>
#include <charconv>
#include <nlohmann/json.hpp>

#include "platform/Log.h"

namespace {
constexpr int kToldFaults = 8;

// Returns false if the text isn't a number of this type.
template <class Number>
bool parse(const std::string& text, Number& value) {
    // from_chars() also succeeds if it stops early, so the end must be checked, too: "12a" and
    // "1.5" are no whole numbers.
    const auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), value);
    return error == std::errc() && end == text.data() + text.size();
}
}  // namespace

// Reports the errors together, because a wrong column causes an error in every row.
FieldReader::~FieldReader() {
    if (m_faultCount == 0) return;
    const int more = m_faultCount - kToldFaults;
    reportError(m_what + ", " + m_faults + (more > 0 ? "; and " + std::to_string(more) + " more" : ""));
}

void FieldReader::reportProblem(const std::string& text) {
    // Counting goes on after the eighth error, because the final report needs the total: 10 errors
    // end in "and 2 more".
    if (++m_faultCount > kToldFaults) return;
    std::string place = m_row > 0 ? "row " + std::to_string(m_row) : "", separator = place.empty() ? "" : ", ";
    // The first field follows the row after a comma, deeper ones follow a dot: "row 7,
    // outer.inner".
    for (const Record& record : m_records) place += std::exchange(separator, ".") + std::string(record.field);
    m_faults += (m_faults.empty() ? "" : "; ") + place + ": " + text;
}

void FieldReader::complainOf(const Json& json, const char* text) { reportProblem(json.dump() + " " + text); }

const FieldReader::Json* FieldReader::enter(const char* name) {
    Record& record = m_records.back();
    record.field = name;
    const auto field = record.json->find(name);
    if (field == record.json->end()) return nullptr;
    // A field that is null counts as read, too, so endRecord() doesn't call it unknown.
    record.read.push_back(name);
    return &*field;
}

bool FieldReader::beginRecord(const Json& json) {
    // null, "", [] and {} leave the struct as it is without an error, whereas 0 is reported below.
    if (isEmpty(json)) return false;
    if (!json.is_object()) {
        complainOf(json, "is no record");
        return false;
    }
    m_records.push_back({&json, {}, {}});
    return true;
}

void FieldReader::endRecord() {
    Record& record = m_records.back();
    // `read` has only fields that were found, so a smaller size means that some are left: 4 read
    // of 5 start the search.
    if (m_reportsUnread && record.read.size() < record.json->size()) {
        for (const auto& [name, value] : record.json->items()) {
            record.field = name;
            if (std::ranges::count(record.read, record.field) == 0) reportProblem("is an unknown field");
        }
    }
    m_records.pop_back();
}

void FieldReader::readValue(const Json& json, int64_t& value) {
    if (json.is_number_integer())
        value = json.get<int64_t>();
    else if (json.is_boolean())
        value = json.get<bool>();
    else if (!json.is_string() || !parse(json.get_ref<const std::string&>(), value))
        complainOf(json, "is no whole number");
}

void FieldReader::readValue(const Json& json, int& value) {
    int64_t wide = value;
    readValue(json, wide);
    value = static_cast<int>(wide);
    // The comparison finds numbers that the cast changed: 3000000000 becomes -1294967296.
    if (value != wide) complainOf(json, "is too large");
}

void FieldReader::readValue(const Json& json, double& value) {
    if (json.is_number())
        value = json.get<double>();
    else if (!json.is_string() || !parse(json.get_ref<const std::string&>(), value))
        complainOf(json, "is no number");
}

void FieldReader::readValue(const Json& json, float& value) {
    double wide = static_cast<double>(value);
    readValue(json, wide);
    value = static_cast<float>(wide);
}

void FieldReader::readValue(const Json& json, bool& value) {
    int64_t number = value;
    readValue(json, number);
    value = number != 0;
}

void FieldReader::readValue(const Json& json, std::string& value) {
    if (json.is_string())
        value = json.get<std::string>();
    else if (json.is_number())
        value = json.dump();
    else
        complainOf(json, "is no text");
}

void FieldReader::readValue(const Json& json, Json& value) { value = json; }

bool FieldReader::isNull(const Json& json) { return json.is_null(); }
bool FieldReader::isRecord(const Json& json) { return json.is_object(); }
// json.empty() is false for any text, even one without characters, so texts need their own check.
bool FieldReader::isEmpty(const Json& json) {
    return json.empty() || (json.is_string() && json.get_ref<const std::string&>().empty());
}

// True for 0 and for a list with only one value, which both mean "no pair".
bool FieldReader::isNoPair(const Json& json) {
    return json == 0 || (json.is_array() && json.size() == 1 && !json.front().is_structured());
}

// [101, 5] is a single pair, [[101, 5]] a list of pairs. With ofPairs, a list must have an entry
// for front(), so isEmpty() has to be ruled out first.
bool FieldReader::isSingle(const Json& json, bool ofPairs) {
    return !json.is_array() || (ofPairs && !json.front().is_structured());
}

size_t FieldReader::size(const Json& json) { return json.size(); }
const FieldReader::Json& FieldReader::item(const Json& json, size_t index) { return json.at(index); }

// Must come before item(), whose at() throws if the index is out of range.
bool FieldReader::hasSize(const Json& json, size_t size) {
    if (json.is_array() && json.size() == size) return true;
    reportProblem(json.dump() + " should have " + std::to_string(size) + " values");
    return false;
}

std::vector<std::pair<std::string, const FieldReader::Json*>> FieldReader::entries(const Json& json) {
    std::vector<std::pair<std::string, const Json*>> list;
    if (isEmpty(json)) return list;
    if (json.is_array()) {
        for (const Json& entry : json) list.emplace_back(std::to_string(list.size() + 1), &entry);
    } else if (json.is_object()) {
        for (const auto& [name, entry] : json.items()) list.emplace_back(name, &entry);
    } else {
        complainOf(json, "is no record");
    }
    return list;
}

// After a report, the map reader still stores the entry under the returned key.
int64_t FieldReader::idOf(const std::string& name) {
    int64_t id = 0;
    if (!parse(name, id)) reportProblem("\"" + name + "\" is no id");
    return id;
}
