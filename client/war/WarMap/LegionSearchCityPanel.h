#pragma once

#include <map>
#include <string>
#include <vector>

#include "Dialog.h"
#include "shared/war/GameMap.h"

// The dialog for finding a city by its number or name. A tap on a result moves the map to the city.
class LegionSearchCityPanel : public Dialog {
public:
    struct Args {
        GameMapType map = GameMapType::kLegionMap;
        FIELDS(map);
    };
    explicit LegionSearchCityPanel(Args args);
    using Names = std::map<int, std::string>;  // names by city number

protected:
    void initNode() override;
    virtual Names getNames(bool byNumber) const;  // cities that can be found

private:
    static bool isNumber(const std::string& text);
    // Returns the cities with exactly this name, then the cities that have a character in common with it. A number
    // finds only the city with this number. An empty text returns all cities.
    static std::vector<int> getCityList(const Names& names, const std::string& text);
    void search();
    void show(const std::string& text);

    const Args m_args;
    std::string m_last;
    std::vector<int> m_found;
};
