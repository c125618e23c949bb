/*
 * Finds cities by number or name and lists them as rows that lead to the map. The button and the
 * return key of the text field both call search(), which checks the input and passes it to show().
 * There the names are collected anew, getCityList() picks the matching numbers, and the rows are
 * built from them. The dialog opens with an empty search, which lists all cities.
 */
#include "WarMap/LegionSearchCityPanel.h"

#include <algorithm>

#include "NodeView.h"
#include "Serialize.h"
#include "UI/RankPageListLayer.h"
#include "UI/ShowRows.h"
#include "Util/Text.h"
#include "WarMap/GameMapManager.h"
#include "WarMap/MapScene.h"
#include "WarMap/WarMap.h"
#include "platform/Widgets.h"
#include "shared/war/CityConfig.h"

REGISTER_DIALOG(LegionSearchCityPanel, "Map.LegionSearchCityPanel");

namespace {

class CityRow : public NodeView {
public:
    CityRow() { fileName = "GameScene/NodeUI/SearchCityItem"; }
    void setModel(const std::pair<int, std::string>& found, int index) {
        const auto& [city, name] = found;
        need<Label>("number").setString(std::to_string(city));
        need<Label>("cityname").setString(name);
        need("bg").setVisible(index % 2 == 1);
        // The handler copies the number, because `found` is just a reference to a row's data.
        // Closing the panel comes last, since the panel contains this row.
        need("goto").onTap([city] {
            if (MapScene* scene = MapScene::running()) scene->focuseCity(city);
            g_scene->showTipByKey("world_SearchCity_3");
            if (auto* panel = g_scene->getDialog<LegionSearchCityPanel>()) panel->close();
        });
    }
};

}  // namespace

LegionSearchCityPanel::LegionSearchCityPanel(Args args) : m_args(args) { fileName = "GameScene/NodeUI/SearchCity"; }

void LegionSearchCityPanel::initNode() {
    need("search").onTap([this] { search(); });
    need<TextInput>("editor").setReturnHandler([this] { search(); });
    show("");
}

void LegionSearchCityPanel::search() {
    const std::string text = need<TextInput>("editor").getString();
    // An empty text is accepted after a search with text, because it brings back the full list. It
    // then becomes the last text itself, so a second empty search gives the hint.
    if (m_last.empty() && text.empty()) {
        g_scene->showTipByKey("world_SearchCity_1");
        return;
    }
    m_last = text;
    show(text);
    // There is no success tip for the return to the full list. If nothing was found, show() has
    // already made the "destip" node visible.
    if (!text.empty() && !m_found.empty()) g_scene->showTipByKey("world_SearchCity_2");
}

void LegionSearchCityPanel::show(const std::string& text) {
    const Names names = getNames(isNumber(text));
    m_found = getCityList(names, text);
    need("destip").setVisible(m_found.empty());
    std::vector<std::pair<int, std::string>> rows;
    // at() can't fail here, since the numbers were picked from the same names.
    for (const int city : m_found) rows.emplace_back(city, names.at(city));
    showRows<CityRow>(need("scrollView"), std::move(rows));
}

LegionSearchCityPanel::Names LegionSearchCityPanel::getNames(bool /*byNumber*/) const {
    Names names;
    // For this map the names come from the configuration table, so no war map is needed. The other
    // types list the cities of their war map.
    if (m_args.map == GameMapType::kEmperorMap) {
        for (const CityConfig& row : CityConfig::rows()) names[row.id] = row.name;
    } else {
        for (const auto& [id, city] : warMap(m_args.map).getAllCitys()) names[id] = city->getName();
    }
    return names;
}

// Accepts nothing but digits after trimming: "12" is a number, while "-5" and an empty text are
// not.
bool LegionSearchCityPanel::isNumber(const std::string& typed) {
    const std::string text = Text::trimAllSpace(typed);
    return !text.empty() && text.find_first_not_of("0123456789") == std::string::npos;
}

std::vector<int> LegionSearchCityPanel::getCityList(const Names& names, const std::string& typed) {
    const std::string text = Text::trimAllSpace(typed);
    if (isNumber(text)) {
        constexpr size_t kLongest = 9;
        const size_t first = text.find_first_not_of('0');
        // Leading zeros are skipped, so "007" finds city 7, and zeros alone find nothing. The
        // limit of nine digits keeps the value at 999999999 or less, which fits into an int.
        // Without it, std::stoi would throw an exception on a longer number.
        if (first == std::string::npos || text.size() - first > kLongest) return {};
        const int id = std::stoi(text.substr(first));
        return names.contains(id) ? std::vector<int>{id} : std::vector<int>();
    }
    // Two lists keep exact matches in front, each in the order of the city numbers. For the text
    // "cab" and the cities 1 "abc", 2 "cab" and 3 "xyz", the result is 2, 1. An empty text puts
    // every city into the first list.
    std::vector<int> exact, loose;
    for (const auto& [id, name] : names) {
        if (text.empty() || name == text) {
            exact.push_back(id);
            continue;
        }
        // One common character is enough. The loop stops at the first one, so that a city isn't
        // listed twice.
        for (int i = 1; i <= Text::utf8Len(text); ++i) {
            if (name.find(Text::getChar(text, i)) == std::string::npos) continue;
            loose.push_back(id);
            break;
        }
    }
    exact.insert(exact.end(), loose.begin(), loose.end());
    return exact;
}
