#include "Serialize.h"
#include "Stratagems/PlanShopUtil.h"
#include "World/WorldCityDialog.h"
#include "platform/Label.h"
#include "platform/Widgets.h"

namespace {

constexpr std::pair<const char*, BuildType> kChoices[] = {{"dessss", BuildType::kDwelling},
                                                          {"croplandmostbutton", BuildType::kFarmland},
                                                          {"shopmostbutton", BuildType::kMarket}};

constexpr int kFirstLowest = kBuild10 - 1;  // the two plots nearest to the bottom of the screen

int yieldOf(const MapBuildingConfig& row) { return row.soldiers + row.food + row.copper; }

}  // namespace

// The choice of a building for an empty plot. The city stays visible behind the dialog.
class BuildCreatePanel : public WorldCityDialog {
public:
    explicit BuildCreatePanel(Args args) : WorldCityDialog(args) {
        fileName = "GameScene/NodeUI/WorldBuildCreate";
        maskOpacity = 0;
        isQuickExit = true;
    }

protected:
    void initNode() override {
        for (const auto& [name, type] : kChoices) {
            const auto row = MapBuildingConfig::of(type, 1);
            Node& choice = need(name);
            choice.need<Label>("name").setString(row->name);
            choice.need<Label>("price").setString(std::to_string(row->cost));
            choice.need<Label>("yield").setString(
                Serialize::format("World_yield" + std::to_string(static_cast<int>(type)), yieldOf(*row)));
            choice.onTap([this, type] { build(type); });
            choice.setCareful();
        }
        // The choices are usually at the bottom of the screen, where they would cover these plots.
        if (m_args.pos >= kFirstLowest) need("bg").getParent()->setPlacement({.shift = {0, -60}});
        WorldCityDialog::initNode();
    }
    void refresh() override {
        if (city()->getBuild(m_args.pos)) close();  // the plot now has a building
    }

private:
    void build(BuildType type) {
        if (PlanShopUtil::needUsePlan(JiCeType::kCaiYuanGunGun, MapBuildingConfig::of(type, 1)->cost)) return;
        worldMap().onCreateBuildRequest(m_args.city, m_args.pos, type);
    }
};
REGISTER_DIALOG(BuildCreatePanel, "World.BuildCreatePanel");
