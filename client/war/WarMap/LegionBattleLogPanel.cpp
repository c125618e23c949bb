/*
 * Shows the fight for one city as two columns of troops, attackers and guards. The panel asks the
 * war map for a report when it opens and again when the player taps the refresh button. The answer
 * comes back through the observer callback, which drops reports about other cities, fits the
 * dialog to the longer column and fills both columns with rows.
 */
#include <algorithm>

#include "Dialog.h"
#include "LegionWar/LegionMapManager.h"
#include "Looks/PlayerPictures.h"
#include "NodeView.h"
#include "Report/ReportNodes.h"
#include "Serialize.h"
#include "UI/RankPageListLayer.h"
#include "UI/ShowRows.h"
#include "Util/NodeUtil.h"
#include "platform/Sprite.h"
#include "platform/Widgets.h"

// A row with a troop that takes part in the fight for a city.
class LegionBattleItemView : public NodeView {
public:
    explicit LegionBattleItemView(bool isGuard) : m_isGuard(isGuard) {
        fileName = "LegionScene/NodeUI/LegionBattleItem";
    }
    void setModel(const BattleTroop& troop, int index);

private:
    const bool m_isGuard;
};

void LegionBattleItemView::setModel(const BattleTroop& troop, int index) {
    // A troop counts as fallen only while its state is kBattle: with 0 hp in that state it turns
    // gray, but with 0 hp in another state it gets no mark.
    const bool isFighting = troop.state == LegionTroopState::kBattle, isFallen = isFighting && troop.hp <= 0;
    need<Label>("number").setString(std::to_string(index));
    setPlayerIconNodeImage(need<Sprite>("icon"), troop.icon, troop.name);
    need<Label>("name").setString(troop.name);
    need<Label>("legion").setString(troop.legionName);
    // Guards get the Life bar and attackers the Jade bar, whatever their losses are.
    need<ProgressBar>("bar").setKind(m_isGuard ? ProgressBar::Kind::Life : ProgressBar::Kind::Jade);
    showSoldiers(*this, "hp", "bar", troop.hp, troop.maxHp);
    need("defending").setVisible(troop.state == LegionTroopState::kDefensive);
    auto& state = need<Label>("fighting");
    state.setVisible(isFighting);
    state.setString(Serialize::text(isFallen ? "Report_fallen" : "Report_fighting"));
    state.setColorId(isFallen ? "Gray" : "New11");
    need("icon").setGray(isFallen);
}

// The fight for a city (战况): the troops on both sides. The player updates the list with a button.
class LegionBattleLogPanel : public Dialog, public WarMapObserver {
public:
    struct Args {
        int city = 0;
        FIELDS(city);
    };
    explicit LegionBattleLogPanel(Args args) : m_args(args) { fileName = "LegionScene/NodeUI/LegionBattleLog"; }
    void onGetCityBattleReport(const CityBattle& battle) override;

protected:
    void initNode() override;

private:
    const Args m_args;
};
REGISTER_DIALOG(LegionBattleLogPanel, "Map.LegionBattleLogPanel");

void LegionBattleLogPanel::initNode() {
    need("refresh").onTap([this] {
        // The city is looked up at each tap because the siege can end while the dialog is open. In
        // that case, or if the city isn't found, the player gets a tip and no request goes out.
        const LegionCity* city = legionWar().getCity(m_args.city);
        if (city && city->isFighting())
            legionWar().onGetCityBattleReportRequest(m_args.city);
        else
            g_scene->showTipByKey("Report_siegeOver");
    });
    // Observing comes before the request, so the panel is already registered when the answer
    // arrives.
    observe(legionWar());
    if (m_args.city > 0) legionWar().onGetCityBattleReportRequest(m_args.city);
}

void LegionBattleLogPanel::onGetCityBattleReport(const CityBattle& battle) {
    if (battle.cityId != m_args.city) return;
    constexpr float kAround = 244, kRow = 86;
    // Both columns share one dialog, so the longer one sets the number of rows: 3 attackers and 5
    // guards need 5.
    fitToRows(*m_csNode, kAround, kRow, std::max(battle.attackers.size(), battle.guards.size()));
    // Counts the troops that still have soldiers. Beaten troops keep their row but not their place
    // in the counter: hp of 120, 0 and 30 gives "2" above three rows.
    const auto countLeft = [](const std::vector<BattleTroop>& troops) {
        return std::to_string(std::ranges::count_if(troops, [](const BattleTroop& troop) { return troop.hp > 0; }));
    };
    need<Label>("counter.attacking").setString(countLeft(battle.attackers));
    need<Label>("counter.defending").setString(countLeft(battle.guards));
    showRows<LegionBattleItemView>(need("attackers"), battle.attackers, false);
    showRows<LegionBattleItemView>(need("guards"), battle.guards, true);
}
