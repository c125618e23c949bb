#include "Tools/LegionEditScene.h"
#include "WarMap/LegionSearchCityPanel.h"

// Finds a city of the cell editor's map: by its name when it has a land, by its number in any case.
class LegionEditSearchCityPanel : public LegionSearchCityPanel {
public:
    using LegionSearchCityPanel::LegionSearchCityPanel;

protected:
    Names getNames(bool byNumber) const override {
        Names names;
        const LegionEditScene* scene = LegionEditScene::running();
        if (!scene) return names;
        for (const WarCityRow* city : scene->getCitys()) {
            if (byNumber || scene->getCeils().getCitys().contains(city->id)) names[city->id] = city->city_name;
        }
        return names;
    }
};
REGISTER_DIALOG(LegionEditSearchCityPanel, "Map.LegionEditSearchCityPanel");
