#include "Tools/LegionEditScene.h"
#include "WarMap/LegionSearchCityPanel.h"

// The search dialog of the cell editor. It finds all cities by number, but by name only those that EditedCeils
// contains.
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
