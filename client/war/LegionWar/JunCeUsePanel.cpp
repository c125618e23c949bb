/*
 * Lists the legion strategies for one city and lets the player use them or pay diamonds to end a
 * cooldown. JunCeUsePanel creates the list of JunCeView entries, which remember the city's id and
 * the strategy's type and look both objects up again for each refresh or tap. checkUse() serves
 * the display as well as the tap, so the cross on an entry and the refusal of its use follow the
 * same rules. Confirmed actions are sent as requests through legionWar().
 */
#include <algorithm>

#include "Dialog.h"
#include "Item/ItemNodes.h"
#include "LegionWar/LegionMapManager.h"
#include "NodeView.h"
#include "Player/GamePlayer.h"
#include "Serialize.h"
#include "UI/ConfirmPanel.h"
#include "UI/ShowRows.h"
#include "Util/FindIn.h"
#include "Util/TimeText.h"
#include "platform/DrawnNodes.h"
#include "platform/Label.h"
#include "platform/Sprite.h"

namespace {

// True if a hero in one of the player's formations is tired (厌战).
bool hasWearyFormation() {
    // Positions count from 1. A position without a formation gives null and is skipped.
    for (int pos = 1; pos <= legionWar().getMaxBianDuiCount(); ++pos) {
        const LegionBianDui* formation = legionWar().getBianDui(pos);
        if (formation && std::ranges::any_of(formation->getCardList(), [](const LegionCard& card) {
                return legionWar().getDebuffCount(card.getHeroId()) > 0;
            }))
            return true;
    }
    return false;
}

// Returns whether the player can use the legion strategy on this city now, or why not. The conditions after
// isCanUseOnCity() are checked in the same order as on the server.
LegionStrategy::Answer checkUse(const LegionStrategy& plan, const LegionCity& city) {
    using enum LegionStrategyType;
    const LegionStrategyType type = plan.getId();
    // This answer takes precedence: if it refuses, its own reason is shown and the conditions
    // below aren't tested.
    const LegionStrategy::Answer answer = plan.isCanUseOnCity(city);
    if (!answer.ok) return answer;
    // holds means that the effect is already active. For kQuanJunChuJi and kPoFu the whole legion
    // counts, for kHuanBing only this city, and for other types it is false.
    const bool isForLegion = type == kQuanJunChuJi || type == kPoFu;
    const bool holds =
        isForLegion ? legionWar().isJunceEffectInLegion(type) : type == kHuanBing && plan.isUsedOnCity(city.getId());
    const LegionGroup* legion = legionWar().getMyLegion();
    // The first condition that is true gives the text. If the effect is active and there are too
    // few silk bags as well, the player reads "13097" and not "13090". A player without a legion
    // is treated like one with too few bags.
    const char* reason = holds                                                 ? "13097"
                         : type == kYiGuZuoQi && !hasWearyFormation()          ? "13098"
                         : !legion || legion->getSilkBagNum() < plan.getCost() ? "13090"
                                                                               : nullptr;
    return reason ? LegionStrategy::Answer{false, Serialize::text(reason)} : answer;
}

}  // namespace

// An entry in the list of legion strategies, with the strategy's effect and price.
class JunCeView : public NodeView, public WarMapObserver {
public:
    explicit JunCeView(int cityId) : m_cityId(cityId) { fileName = "LegionScene/NodeUI/JunCeItem"; }
    // Stores only the type, so the entry doesn't depend on how long the object behind plan lives.
    void setModel(const LegionStrategy* plan) {
        m_type = plan->getId();
        refreshNode();
    }
    void onEnter() override {
        observe(legionWar());
        NodeView::onEnter();
    }
    void onLegionJunCeChanged(LegionStrategyType, int) override { refreshNode(); }

protected:
    void initNode() override {
        onTap([this] { use(); });
        // Refreshes the whole entry and not just the countdown, because the end of a cooldown can
        // also change the cross and the colors.
        setTimer(1, [this] { refreshNode(); }, "time", Timer::kForever);
    }
    void refreshNode() override;

private:
    void use() const;
    const int m_cityId;
    LegionStrategyType m_type{};
};

void JunCeView::refreshNode() {
    const LegionStrategy* plan = legionWar().getJunCe(m_type);
    const LegionCity* city = legionWar().getCity(m_cityId);
    if (!plan || !city) return;
    showItemIcon(need<Sprite>("icon"), static_cast<int>(m_type));
    need<Label>("name").setString(plan->getName());
    need("count").setVisible(plan->getUseMaxTime() > 0);
    need<Label>("count").setString(std::to_string(plan->getCount()) + "/" + std::to_string(plan->getUseMaxTime()));
    const int64_t left = plan->getLeftUseCDTime();
    for (const char* part : {"cooling", "time"}) need(part).setVisible(plan->getUseCDTime() > 0 && left > 0);
    need<Label>("time").setString(formatTime("H:M:S", left));
    // The ring shows the share of the cooldown that is left: 30 of 120 seconds give 25. max()
    // prevents a division by zero for strategies without a cooldown.
    need<ProgressRing>("cooling").setPercent(static_cast<float>(left) /
                                             static_cast<float>(std::max(plan->getUseCDTime(), 1)) * 100);
    // An entry isn't crossed out during its cooldown, since a tap can still offer to end it.
    const bool isUseless = left == 0 && !checkUse(*plan, *city).ok;
    need("cross").setVisible(isUseless);
    need("icon").setGray(isUseless);
    need("usable").setVisible(!isUseless);
    need<Label>("name").setColorId(isUseless ? "Gray" : "A0");
    need<Label>("effect").setString(plan->getEffect());
    need<Label>("effect").setColorId(isUseless ? "Gray" : "New3");
    // A count of 0 keeps the color R0 even if the entry is crossed out, so the cause stays
    // visible. The price below works in the same way.
    need<Label>("count").setColorId(plan->getCount() == 0 ? "R0" : isUseless ? "Gray" : "A2");
    const LegionGroup* legion = legionWar().getMyLegion();
    const bool isPayable = legion && legion->getSilkBagNum() >= plan->getCost();
    need<Label>("cost").setString(Serialize::format("LegionPlans_bags", plan->getCost()));
    need<Label>("cost").setColorId(!isPayable ? "R0" : isUseless ? "Gray" : "A5");
}

void JunCeView::use() const {
    const LegionStrategy* plan = legionWar().getJunCe(m_type);
    const LegionCity* city = legionWar().getCity(m_cityId);
    if (!plan || !city) return;
    // With a count of 0, ending the cooldown would gain nothing, so that case goes on to the
    // normal checks.
    if (plan->getLeftUseCDTime() > 0 && plan->getCount() > 0) {
        const auto clear = [type = m_type] {
            // The cooldown may run out while the player is being asked. Then no request is sent.
            if (legionWar().getJunCe(type)->getLeftUseCDTime() > 0) legionWar().onClearJunceUseCDRequest(type);
        };
        return GamePlayer::instance().costDiamond(
            {.cost = plan->getClearCDCost(), .okHandler = clear, .desc = Serialize::text("LegionPlans_clear")});
    }
    // The situation can change while the confirmation dialog is open, so this is checked twice.
    const auto isRefused = [type = m_type, id = m_cityId] {
        // Looks both objects up again by their ids instead of using plan and city from above,
        // because those pointers may be outdated when the player confirms.
        const LegionStrategy::Answer answer =
            checkUse(mustExist(legionWar().getJunCe(type)), mustExist(legionWar().getCity(id)));
        if (!answer.ok) g_scene->showTips(answer.reason);
        return !answer.ok;
    };
    if (isRefused()) return;
    // The handler holds copies of the ids and of isRefused but not this, so it still works if the
    // entry has been removed by then.
    g_scene->openDialog<ConfirmPanel>(
        {.text = Serialize::text("LegionPlans_ask"), .okHandler = [type = m_type, id = m_cityId, isRefused] {
             if (!isRefused()) legionWar().onUseLegionJunCeRequest(id, type);
         }});
}

// The dialog for using a legion strategy (军策) in a city.
class JunCeUsePanel : public Dialog, public WarMapObserver {
public:
    struct Args {
        int city = 0;
        FIELDS(city);
    };
    explicit JunCeUsePanel(Args args) : m_args(args) {
        fileName = "LegionScene/NodeUI/JunCeUse";
        isQuickExit = true;
    }

protected:
    void initNode() override {
        // checkUse() needs a city, so no entries are created for an unknown one.
        if (legionWar().getCity(m_args.city))
            showRows<JunCeView>(need("list"), legionWar().getJunCeList(), m_args.city);
        observe<WarMap>(legionWar());
        // Sets the number of bags once at the start; later changes arrive as notifications.
        onGetJinNangInfo();
    }
    void onGetJinNangInfo() override {
        const LegionGroup* legion = legionWar().getMyLegion();
        need<Label>("bags").setString(Serialize::format("LegionPlans_bags", legion ? legion->getSilkBagNum() : 0));
    }

private:
    Args m_args;
};
REGISTER_DIALOG(JunCeUsePanel, "Map.JunCeUsePanel");
