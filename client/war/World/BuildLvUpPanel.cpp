#include "Elements/Rows.h"
#include "Match/MatchManager.h"
#include "Player/SecondsUntil.h"
#include "Serialize.h"
#include "Stratagems/PlanShopUtil.h"
#include "Util/TimeText.h"
#include "World/CityUI.h"
#include "World/WorldCityDialog.h"
#include "platform/Art.h"
#include "platform/Widgets.h"
#include "shared/contests/MatchingConfig.h"

// The dialog for upgrading a building. Upgrading the governor's mansion raises the level of the city.
class BuildLvUpPanel : public WorldCityDialog {
public:
    explicit BuildLvUpPanel(Args args) : WorldCityDialog(args) { fileName = "GameScene/NodeUI/WorldBuildLvUp"; }

protected:
    void initNode() override;
    void refresh() override;

private:
    static constexpr int kAutoTimes = 20;
    void raise();
    void refreshYield(const MapBuildingConfig& now, const MapBuildingConfig* next);
};
REGISTER_DIALOG(BuildLvUpPanel, "World.BuildLvUpPanel");

void BuildLvUpPanel::initNode() {
    const bool isTown = m_args.pos == kMainBuild;
    need("citylevelup").setVisible(isTown);
    need("bulidinglevelup").setVisible(!isTown);
    for (const char* button : {"citylevelup.levelupbutton", "bulidinglevelup.batchlevelupbutton"})
        need(button).onTap([this] { raise(); });
    // The automatic upgrade depends on the highest tier (官职) that the lord has ever reached in the ranked matches.
    auto& goesOn = need<CheckBox>("auto");
    goesOn.setVisible(MatchManager::instance().getPrivilegeNumBy(&MatchingConfig::automaticbuild) > 0);
    goesOn.setHandler([this](bool isOn) { worldMap().onAutoUpgradeRequest(m_args.city, isOn ? kAutoTimes : 0); });
    WorldCityDialog::initNode();
    if (!city()) return;
    setTimer(1, [this] { refresh(); }, "time", Timer::kForever);
}

void BuildLvUpPanel::refresh() {
    const WorldBuild* build = city()->getBuild(m_args.pos);
    const auto now = build ? build->getConfig() : nullptr;
    if (!now) return;
    const auto next = build->getNext();
    need<Label>("title").setString(now->name);
    need<Label>("levelText").setString(Serialize::format("World_level", build->level));
    need("jiantou").setVisible(next != nullptr);
    need("nextLevel").setVisible(next != nullptr);
    need<Label>("nextLevel").setString(std::to_string(build->level + 1));
    need<Art>("picture").setArt({.name = pictureOf(*build), .scale = 1.5f});
    refreshYield(*now, next);
    need<CheckBox>("auto").setSelected(city()->isAutoUpgrade());
    need("needs").setVisible(next != nullptr);
    need("full").setVisible(!next);
    const bool isRising = build->endTime > 0;
    for (const char* button : {"citylevelup.levelupbutton", "bulidinglevelup.batchlevelupbutton"}) {
        need(button).setVisible(next != nullptr);
        need<Button>(button).setString(Serialize::text(isRising ? "World_building" : "World_upgrade"));
        need<Button>(button).setEnabledLook(city()->isCanUpgrade(*build));
    }
    if (!next) return;
    need("needs.level").setVisible(m_args.pos != kMainBuild);
    need<Fact>("needs.level")
        .show(Serialize::format("World_levelOf", build->level + 1), build->level < city()->getLevel());
    need<Fact>("needs.copper").show(std::to_string(next->cost), worldMap().getCopper() >= next->cost);
    need<Fact>("needs.time").setValue(formatTime("H:M:S", isRising ? secondsUntil(build->endTime) : next->time));
}

void BuildLvUpPanel::refreshYield(const MapBuildingConfig& now, const MapBuildingConfig* next) {
    const auto show = [&](const char* name, int MapBuildingConfig::* column) {
        need(name).setVisible(now.*column > 0);
        need<Label>(std::string(name) + ".value")
            .setRichText(std::to_string(now.*column) +
                         (next ? "  <A7>+" + std::to_string(next->*column - now.*column) : std::string()));
    };
    show("soldiers", &MapBuildingConfig::soldiers);
    show("food", &MapBuildingConfig::food);
    show("copper", &MapBuildingConfig::copper);
}

void BuildLvUpPanel::raise() {
    const WorldBuild* build = city() ? city()->getBuild(m_args.pos) : nullptr;
    const auto next = build ? build->getNext() : nullptr;
    if (!next || build->endTime > 0) return;
    if (m_args.pos != kMainBuild && build->level >= city()->getLevel()) return g_scene->showTipByKey("11154");
    if (PlanShopUtil::needUsePlan(JiCeType::kCaiYuanGunGun, next->cost)) return;
    worldMap().onUpgradeBuildRequest(m_args.city, m_args.pos);
}
