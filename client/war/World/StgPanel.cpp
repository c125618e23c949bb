/*
 * Lists the stratagems for one city and lets the player use them with a tap. Each row polls the
 * world map every second, so its pause, count and cross follow the current state without help from
 * the panel. A tap is refused if the stratagem is useless here, leads to an offer to end the pause
 * if one is running, and otherwise uses the stratagem. The panel itself observes the map and the
 * stratagem manager, to close with the map and to show the result of kDongRuoGuanHuo.
 */
#include "Dialog.h"
#include "Item/ItemNodes.h"
#include "Item/ItemUtil.h"
#include "NodeView.h"
#include "Player/GamePlayer.h"
#include "Serialize.h"
#include "Stratagems/PlanShopManager.h"
#include "UI/ShowRows.h"
#include "Util/NodeUtil.h"
#include "Util/TimeText.h"
#include "World/WorldMapManager.h"
#include "platform/DrawnNodes.h"
#include "platform/Label.h"
#include "platform/ScrollView.h"
#include "platform/Sprite.h"

namespace {

// True if the stratagem has an effect in this city. The server checks this again.
bool isUseful(JiCeType plan, const WorldCity& city) {
    using enum JiCeType;
    // One building with an endTime above 0 is enough; a city without buildings gives false.
    const bool isRising = std::ranges::any_of(city.getAllBuild(), [](const auto& e) { return e.second.endTime > 0; });
    switch (plan) {
        case kZhaoBinMaima:
        case kKongChengJi: return city.isMy();
        case kNengGongQiaoJiang:
        case kLuBanZaiShi: return city.isMy() && isRising;
        case kQianDuLing: return city.isMy() && !city.isMyMainCity();
        case kQiMenBaGua: return !city.isMy();
        // Needs an owner, because showWhetherMain() compares the city with the main city of its
        // owner and shows nothing without one.
        case kDongRuoGuanHuo: return !city.isMy() && city.getOwnerId() > 0;
        // A type without a case of its own counts as useful everywhere, so it never gets a cross.
        default: return true;
    }
}

// A stratagem in the list. A cross means that the stratagem has no effect in this city.
class StgView : public NodeView {
public:
    explicit StgView(int city) : m_city(city) { fileName = "LegionScene/NodeUI/JunCeItem"; }
    void setModel(JiCeType plan) {
        m_plan = plan;
        refreshNode();
    }

protected:
    void initNode() override {
        onTap([this] { use(); });
        setTimer(1, [this] { refreshNode(); }, "time", Timer::kForever);
    }
    void refreshNode() override {
        const auto row = PlanShopConfig::find(static_cast<int>(m_plan));
        const WorldCity* city = worldMap().getCity(m_city);
        if (!row) return;
        showItemIcon(need<Sprite>("icon"), row->itemId);
        need<Label>("name").setString(ItemUtil::getName(row->itemId));
        need<Label>("effect").setString(Serialize::text("World_plan" + std::to_string(static_cast<int>(m_plan))));
        need<Label>("count").setString(std::to_string(PlanShopUtil::getPlanNumInDepot(m_plan)));
        const int64_t left = worldMap().getLeftUseCD(m_plan);
        for (const char* part : {"cooling", "time"}) need(part).setVisible(left > 0);
        need<Label>("time").setString(formatTime("M:S", left));
        // If the whole pause were 120 seconds and 30 were left, the ring would show 30 / 120 * 100
        // = 25. Without the casts, the integer division would give 0 for the same numbers.
        need<ProgressRing>("cooling").setPercent(static_cast<float>(left) /
                                                 static_cast<float>(WorldRules::planPause()) * 100);
        // A city that the map doesn't know gives no cross, and use() doesn't refuse it either.
        const bool isUseless = city && !isUseful(m_plan, *city);
        need("cross").setVisible(isUseless);
        need("usable").setVisible(!isUseless);
        need("icon").setGray(isUseless);
    }

private:
    // The check for usefulness comes first, so that nobody is asked to pay for ending the pause of
    // a stratagem that does nothing here. Paying only ends the pause; the player then taps again
    // to use the stratagem.
    void use() const {
        const WorldCity* city = worldMap().getCity(m_city);
        if (city && !isUseful(m_plan, *city)) return g_scene->showTipByKey("World_useless");
        if (const int64_t left = worldMap().getLeftUseCD(m_plan); left > 0) {
            return GamePlayer::instance().costDiamond({
                .cost = PlanFormula::kSkipCdCost(left),
                .okHandler =
                    [plan = m_plan] {
                        // The pause may run out while the question is open, and then no request is
                        // sent. The handler holds a copy of the type instead of the row, so it
                        // doesn't depend on the row still existing.
                        if (worldMap().getLeftUseCD(plan) > 0) PlanShopManager::instance().onClearUseCDRequest(plan);
                    },
                .desc = Serialize::text("World_clearPause"),
            });
        }
        PlanShopUtil::usePlan(m_plan, 1, m_city);
    }

    const int m_city;
    JiCeType m_plan{};
};

}  // namespace

// The stratagems (计策) that the player can use in a city of the world map.
class StgPanel : public Dialog, public WorldMapObserver, public PlanShopObserver {
public:
    struct Args {
        int city = 0;
        FIELDS(city);
    };
    explicit StgPanel(Args args) : m_args(args) {
        fileName = "LegionScene/NodeUI/JunCeUse";
        isQuickExit = true;
    }
    void onExitWorldMap() override { close(); }
    void onUsePlan(const PlanUse& use) override {
        if (static_cast<JiCeType>(use.planId) == JiCeType::kDongRuoGuanHuo) showWhetherMain();
    }

protected:
    void initNode() override {
        observe(worldMap());
        observe(PlanShopManager::instance());
        need<Label>("title").setString(Serialize::text("World_plans"));
        std::vector<JiCeType> plans;
        // Relies on consecutive numbers for the types, with kPlanTypes as the last one, which is
        // included.
        for (int plan = static_cast<int>(JiCeType::kZhaoBinMaima); plan <= kPlanTypes; ++plan) {
            if (plan != static_cast<int>(JiCeType::kXingJunJiaSu)) plans.push_back(static_cast<JiCeType>(plan));
        }
        showRows<StgView>(need("list"), plans, m_args.city);
        fitToList(*m_csNode, need<ScrollView>("list"));
    }

private:
    // For an owner whose mainCity is 7, a panel for city 7 opens the dialog, and one for city 9
    // shows a tip with the names of the city and the owner.
    void showWhetherMain() const {
        const WorldCity* city = worldMap().getCity(m_args.city);
        const WorldRole* owner = city ? worldMap().getRole(city->getOwnerId()) : nullptr;
        if (!owner) return;
        if (owner->mainCity == m_args.city)
            g_scene->openDialog("World.MainCityShowPanel");
        else
            g_scene->showTips(Serialize::format("World_notMain", city->getName(), owner->name));
    }

    const Args m_args;
};
REGISTER_DIALOG(StgPanel, "World.StgPanel");
