#pragma once

#include "Dialog.h"
#include "Map/GameMap.h"

class WarMap;

// Finds a city of a war by its number or its name, and leads there.
class LegionSearchCityPanel : public Dialog {
public:
    struct Args {
        GameMapType map = GameMapType::kLegionMap;
        FIELDS(map);
    };
    explicit LegionSearchCityPanel(Args args);
    // The cities of exactly this name, then those that share a character with it. Without a text: all.
    static std::vector<int> getCityList(const WarMap& map, const std::string& text);

protected:
    void initNode() override;

private:
    void search();
    void show(const std::string& text);

    const Args m_args;
    std::string m_last;
    std::vector<int> m_found;
};
