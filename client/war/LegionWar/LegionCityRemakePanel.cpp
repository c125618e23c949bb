/*
 * Offers six building types for a city without a building, previews the chosen one and requests
 * its construction. A tap on a tile stores its index in m_chosen and calls refresh(), which
 * redraws whatever depends on the choice. The base class calls the same refresh() when the city,
 * the troops or the stores change, so the price display keeps up.
 */
#include <array>

#include "Legion/FamilyManager.h"
#include "LegionWar/LegionCityDialog.h"
#include "Serialize.h"
#include "UI/ConfirmPanel.h"
#include "WarMap/CityPicture.h"
#include "platform/Art.h"
#include "platform/Theme.h"
#include "shared/legion/FamilyPowerConfig.h"

// The dialog for constructing one of six buildings in a city that has none (城池改造). The price is paid in ore.
class LegionCityRemakePanel : public LegionCityDialog {
public:
    struct Args {
        int city = 0;
        FIELDS(city);
    };
    explicit LegionCityRemakePanel(Args args) : LegionCityDialog(args.city) {
        fileName = "LegionScene/NodeUI/LegionCityRemake";
    }

protected:
    void initNode() override;
    void refresh() override;

private:
    // The order decides which tile shows which type: index 0 belongs to the node "type1", index 5
    // to "type6".
    static constexpr std::array kTypes{LegionBuildType::kBarracks,   LegionBuildType::kWarehouse,
                                       LegionBuildType::kArrowTower, LegionBuildType::kBoltTower,
                                       LegionBuildType::kFarmland,   LegionBuildType::kMarket};
    // Each type in kTypes needs a table row for level 1, because the pointer is dereferenced at
    // once.
    static const LegionChangeLevelConfig& firstLevel(LegionBuildType type) {
        return *LegionChangeLevelConfig::of(type, 1);
    }
    static std::string getTones() { return legionWar().getLegionColor(legionWar().getMyLegionId()); }
    void build();
    static constexpr float kSmall = 0.62f, kLarge = 1.6f;
    size_t m_chosen = 0;
};
REGISTER_DIALOG(LegionCityRemakePanel, "Map.LegionCityRemakePanel");

void LegionCityRemakePanel::initNode() {
    for (size_t i = 0; i < kTypes.size(); ++i) {
        Node& tile = need("type" + std::to_string(i + 1));
        tile.need<CityPicture>("picture").show(firstLevel(kTypes[i]).picture1, getTones(), kSmall);
        tile.need<Label>("name").setString(firstLevel(kTypes[i]).change_name);
        tile.onTap([this, i] {
            m_chosen = i;
            refresh();
        });
    }
    for (int man = 1; man <= 6; ++man) need<Art>("man" + std::to_string(man)).setTones(getTones());
    need("build").onTap([this] { build(); });
    // Also works without a city, because refresh() reads just the table, the legion's colour and
    // its ore.
    refresh();
}

void LegionCityRemakePanel::refresh() {
    for (size_t i = 0; i < kTypes.size(); ++i)
        need("type" + std::to_string(i + 1) + ".chosen").setVisible(i == m_chosen);
    const LegionChangeLevelConfig& row = firstLevel(kTypes[m_chosen]);
    need<CityPicture>("large").show(row.picture2, getTones(), kLarge);
    need<Label>("name").setString(row.change_name);
    need<Label>("desc").setString(row.change_dec);
    showOre("cost", "build", row.change_cost);
}

void LegionCityRemakePanel::build() {
    const LegionBuildType type = kTypes[m_chosen];
    // Keeps the type by value, so the check and the request still mean the building the player was
    // asked about, whatever m_chosen is by then.
    const auto isAffordable = [type] {
        return legionWar().getRes(LegionMapResType::kOre) >= firstLevel(type).change_cost;
    };
    if (!FamilyManager::instance().checkMySelfTitlePower(FamilyPower::kLegionWarChangeCity))
        return void(g_scene->showTips(
            Serialize::format("Map_CityRemake_1", LegionWarPowerConfig::find("legion_war_change_city")->getPosts())));
    if (!isAffordable()) return g_scene->showTipByKey("LegionWorks_noOre");
    openDialog<ConfirmPanel>({
        .text = Serialize::text("LegionWorks_askBuild"),
        .okHandler =
            [this, type, isAffordable] {
                // Checked a second time, because the ore can be spent while the question is open.
                if (!isAffordable()) return g_scene->showTipByKey("LegionWorks_noOre");
                legionWar().onRebuildCityRequest(m_cityId, type);
                close();
            },
    });
}
