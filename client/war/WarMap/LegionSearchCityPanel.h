#pragma once

#include <map>
#include <string>
#include <vector>

#include "Dialog.h"
#include "WarMap/GameMap.h"

// Finds a city of a map by its number or its name, and leads there.
class LegionSearchCityPanel : public Dialog {
public:
    struct Args {
        GameMapType map = GameMapType::kLegionMap;
        FIELDS(map);
    };
    explicit LegionSearchCityPanel(Args args);
    using Names = std::map<int, std::string>;  // by the cities' numbers

protected:
    void initNode() override;
    virtual Names getNames(bool byNumber) const;  // of the cities that can be found

private:
    static bool isNumber(const std::string& text);
    // The cities of exactly this name, then those that share a character with it. Without a text: all.
    static std::vector<int> getCityList(const Names& names, const std::string& text);
    void search();
    void show(const std::string& text);

    const Args m_args;
    std::string m_last;
    std::vector<int> m_found;
};
