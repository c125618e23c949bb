/*
 * Keeps an editable copy of one cell table in memory, sorted by city id, and writes it back as a
 * whole. selectCity() chooses the city that add() fills, and ownerOf() prevents a cell from
 * getting a second owner. The file doesn't change before save().
 */
#include "Tools/EditedCeils.h"

#include <fmt/ranges.h>

#include <fmt/format.h>
#include <algorithm>
#include <array>
#include <cmath>
#include <nlohmann/json.hpp>

#include "platform/Files.h"
#include "shared/war/RescueTables.h"

namespace {

// The tables contain the numbers of these colours, from 1.
constexpr std::array kPalette{"FFFFFF", "FFE600", "2FB344", "2F6BFF", "E5252A", "E02FD0", "000000",
                              "FF8A00", "8C8C8C", "7A4A1E", "00C2C7", "B6F000", "6A2FE0", "FF9EC4",
                              "0B6E4F", "8A0F2E", "9AD0FF", "C9A227", "14285A", "5C6B1E", "FFC9A3"};
constexpr int kColors = kPalette.size();

template <class Row>
std::map<int, CityCeils> copyOf(const std::vector<Row>& rows) {
    std::map<int, CityCeils> citys;
    // If an id occurs twice, the later row wins.
    for (const Row& row : rows) citys[row.id] = row;
    return citys;
}

}  // namespace

EditedCeils::EditedCeils(GameMapType map) {
    const bool isRescue = map == GameMapType::kRescueMap;
    m_file = isRescue ? "tables/RescueCeilsConfig.json" : "tables/CeilsConfig.json";
    m_citys = isRescue ? copyOf(RescueCeilsConfig::rows()) : copyOf(CeilsConfig::rows());
}

// Cells are diamonds, 250 wide and 150 high, and the two sums number their diagonal rows. The
// point (300, 450) gives right 1.2 and up 3, so 1.8 and 4.2 become 1 and 4, and the key is 1004.
// The difference is negative in part of the map. There floor() keeps -0.5 apart from 0.5, which a
// plain cast would merge.
int EditedCeils::keyAt(Vec point) {
    constexpr float kWidth = 250, kHeight = 150;
    constexpr int kRow = 1000;
    const float right = point.x / kWidth, up = point.y / kHeight;
    return static_cast<int>(std::floor(up - right)) * kRow + static_cast<int>(std::floor(up + right));
}

std::string EditedCeils::tonesOf(const CityCeils& city) {
    return city.color >= 1 && city.color <= kColors ? kPalette[static_cast<size_t>(city.color - 1)] : "";
}

void EditedCeils::selectCity(int id) {
    m_city = id;
    const auto [city, isNew] = m_citys.try_emplace(id);
    if (isNew) {
        city->second.id = id;
        // Continues from the colour of the city selected before: 1 gives 2, and the last one, 21,
        // gives 1 again.
        city->second.color = m_color % kColors + 1;
    }
    m_color = city->second.color;
}

CityCeils* EditedCeils::ownerOf(int key) {
    const auto owner = std::ranges::find_if(
        m_citys, [key](const auto& city) { return std::ranges::count(city.second.ceilList, key) > 0; });
    return owner == m_citys.end() ? nullptr : &owner->second;
}

bool EditedCeils::add(int key) {
    // The selected city counts as an owner too, so a cell can't enter its list twice.
    if (m_city == 0 || ownerOf(key)) return false;
    m_citys[m_city].ceilList.push_back(key);
    return true;
}

bool EditedCeils::remove(int key) {
    CityCeils* owner = m_city == 0 ? nullptr : ownerOf(key);
    if (owner) std::erase(owner->ceilList, key);
    return owner != nullptr;
}

std::string EditedCeils::getFile() const { return Files::find(m_file); }

// Writes one row per line, like the other tables.
bool EditedCeils::save() const {
    const std::string file = getFile();
    if (file.empty()) return false;
    // The file is replaced completely, so the flag has to be read from the old content first.
    const bool isSample = Files::parse(Files::read(m_file).value_or("")).value("sample", false);
    std::vector<std::string> rows;
    for (const auto& [id, city] : m_citys)
        rows.push_back(fmt::format(R"({{"id": {}, "ceilList": [{}], "color": {}}})", id, fmt::join(city.ceilList, ", "),
                                   city.color));
    return Files::replace(
        file, fmt::format("{{{}\"rows\": [\n{}\n]}}\n", isSample ? "\"sample\": true, " : "", fmt::join(rows, ",\n")));
}
