#include <algorithm>

#include "Item/ItemNode.h"
#include "Legion/FamilyDialog.h"
#include "LegionWar/LegionMapManager.h"
#include "Metadatas/ArgConfig.h"
#include "Player/GamePlayer.h"
#include "Util/TimeText.h"
#include "platform/Layout.h"
#include "platform/ScrollView.h"

// The list of all legion strategies with their prices (军团计策). After the player has entered the map of the legion
// war, the dialog also shows the legion's silk bags.
class FamilyPlanPanel : public FamilyDialog, public WarMapObserver {
public:
    FamilyPlanPanel() {
        fileName = "MenuScene/NodeUI/FamilyPlan";
        isQuickExit = true;
    }
    void onGetJinNangInfo() override { refreshSilkBagNum(); }
    void onGetLegionMapInfo() override { refreshSilkBagNum(); }
    void onLegionExitMapAfter() override { refreshSilkBagNum(); }

protected:
    void initNode() override;
    void refresh(const FamilyModel&) override { refreshSilkBagNum(); }

private:
    void refreshSilkBagNum();
    void refreshSilkBagTime();

    // m_max: the maximum number of silk bags. m_supply: the seconds between two deliveries, and the number of bags in
    // each.
    const int m_max = static_cast<int>(ArgConfig::getNumber("legion_war_silkbag_initial_max", 1));
    const std::pair<int, int> m_supply = ArgConfig::getPairs("legion_war_silkbag_add").at(0);
};
REGISTER_DIALOG(FamilyPlanPanel, "Family.FamilyPlanPanel");

void FamilyPlanPanel::initNode() {
    constexpr int kColumns = 2;
    need<Label>("stock.refill.tips")
        .setString(Serialize::format("legion_war_silkbag_add", m_supply.first, m_supply.second));
    auto& list = need<ScrollView>("goods.list");
    for (const LegionWarPlanConfig& row : LegionWarPlanConfig::rows()) {
        const auto card = Layout::load("MenuScene/NodeUI/FamilyPlanItem");
        const auto uses = row.max_time > 0 ? std::optional<int64_t>(row.max_time) : std::nullopt;
        card->need<ItemNode>("item").initItem(row.id, uses);
        card->need<Label>("name").setString(row.name);
        card->need<Label>("effect").setString(row.getEffect());
        card->need<Label>("cost").setString(Serialize::format("FamilyPlan_cost", row.cost));
        list.pushNode(card, card->getContentSize(), kColumns);
    }
    setTimer(1, [this] { refreshSilkBagTime(); }, "time", Timer::kForever);
    observe<WarMap>(legionWar());
    refreshSilkBagNum();
}

void FamilyPlanPanel::refreshSilkBagNum() {
    constexpr float kTop = 62, kTopInWar = 130, kSide = 18, kBottom = 16;
    const LegionGroup* legion = legionWar().getMyLegion();
    need("stock").setVisible(legion != nullptr);
    need("goods").setPlacement({.left = kSide, .right = kSide, .top = legion ? kTopInWar : kTop, .bottom = kBottom});
    if (!legion) return;
    const int shown = std::min(legion->getSilkBagNum(), m_max);
    need<Label>("stock.num").setString(std::to_string(shown) + "/" + std::to_string(m_max));
    need<ProgressBar>("stock.bar").setPercent(100.f * static_cast<float>(shown) / static_cast<float>(m_max));
    need("stock.refill").setVisible(shown < m_max);
    refreshSilkBagTime();
}

// New silk bags arrive at fixed intervals, counted from the time when the map of the war opens.
void FamilyPlanPanel::refreshSilkBagTime() {
    const int64_t interval = m_supply.first;
    const int64_t elapsed = (serverTime() - legionWar().getStartTime()) % interval;
    const int64_t left = interval - (elapsed < 0 ? elapsed + interval : elapsed);
    need<Label>("stock.refill.time").setString(formatTime("H:M:S", left));
}
