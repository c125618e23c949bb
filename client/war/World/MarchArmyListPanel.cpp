/*
 * Lists the player's marches with their route, heroes and arrival time, and lets him speed them
 * up. The panel rebuilds the rows when a march is added, changed or removed. Between these events
 * each row counts down on its own, with a timer that reads the row's copy of the march.
 */
#include "Dialog.h"
#include "Hero/HeroManager.h"
#include "Looks/LookPictures.h"
#include "NodeView.h"
#include "Player/SecondsUntil.h"
#include "Serialize.h"
#include "UI/ShowRows.h"
#include "Util/TimeText.h"
#include "WarMap/CityPicture.h"
#include "World/MarchCards.h"
#include "World/WorldMapManager.h"
#include "platform/Art.h"
#include "platform/Widgets.h"
#include "shared/heroes/HeroUtil.h"
#include "shared/lord/AppearanceTables.h"

namespace {

// A march with its start, its target, its heroes and the remaining time.
class MarchArmyItemView : public NodeView {
public:
    MarchArmyItemView() { fileName = "GameScene/NodeUI/WorldMarchItem"; }
    void setModel(const MarchArmy& army) {
        // The row needs its own copy, since the timer and the button use the march long after this
        // call.
        m_army = army;
        refreshNode();
    }

protected:
    void initNode() override {
        need("accelerate").onTap([this] { speedUp(); });
        setTimer(1, [this] { refreshTime(); }, "time", Timer::kForever);
    }
    void refreshNode() override;

private:
    void refreshTime() {
        if (m_army) need<Label>("time").setString(formatTime("H:M:S", secondsUntil(m_army->endTime)));
    }
    // The limit is checked against the row's copy, which is renewed when the panel hears of a
    // change to the march.
    void speedUp() const {
        if (!m_army) return;
        if (m_army->speedUpTime >= WorldRules::kMaxSpeedUpTime)
            g_scene->showTipByKey("World_fastest");
        else
            PlanShopUtil::usePlan(JiCeType::kXingJunJiaSu, 1, m_army->id);
    }

    // Empty until setModel() has run. The timer can fire before that, so each method that reads
    // the march checks for it first.
    std::optional<MarchArmy> m_army;
};

void MarchArmyItemView::refreshNode() {
    if (!m_army) return;
    // Both ends of the route have nodes of the same structure, "from.city" and "from.plate" or
    // "to.city" and "to.plate". If a city is not found, its nodes are left as they are.
    for (const auto& [name, id] : {std::pair("from", m_army->fromCity), std::pair("to", m_army->toCity)}) {
        const WorldCity* town = worldMap().getCity(id);
        if (!town) continue;
        const WorldRole* owner = worldMap().getRole(town->getOwnerId());
        need<CityPicture>(std::string(name) + ".city")
            .showArt(getCityPicture(kDefaultSkin, town->getLevel(), owner ? owner->getTones() : ""));
        need<CityPlate>(std::string(name) + ".plate").show(owner, town->getName(), town->isMy());
    }
    for (int pos = 1; pos <= WorldRules::kTroops; ++pos) {
        // Positions count from 1 and may have gaps. A place without a hero gets empty texts, so
        // that nothing remains from a march shown here earlier.
        const auto troop = m_army->troops.find(pos);
        const Hero* hero =
            troop == m_army->troops.end() ? nullptr : HeroManager::instance().getHero(troop->second.heroId);
        auto& name = need<Label>("hero" + std::to_string(pos));
        name.setString(hero ? hero->getName() : "");
        if (hero) name.setColor(HeroUtil::QualityColor(hero->getQuality()));
        need<Label>("amount" + std::to_string(pos)).setString(hero ? std::to_string(troop->second.hp) : "");
    }
    // A march without heroes carries only reserve soldiers and borrows the first hero's labels for
    // them. This must come after the loop, which would otherwise clear them again.
    if (m_army->troops.empty()) {
        need<Label>("hero1").setString(Serialize::text("World_reserve"));
        need<Label>("amount1").setString(std::to_string(m_army->reserve));
    }
    // Each speed-up used takes one from the limit. At 0 the button looks disabled, and speedUp()
    // checks the limit itself and answers with a tip.
    const int left = WorldRules::kMaxSpeedUpTime - m_army->speedUpTime;
    need<Button>("accelerate").setString(Serialize::format("World_faster", left, WorldRules::kMaxSpeedUpTime));
    need<Button>("accelerate").setEnabledLook(left > 0);
    // Shows the time at once. Otherwise the label would wait for the next tick of the timer.
    refreshTime();
}

}  // namespace

// The player's marches (行军队列).
class MarchArmyListPanel : public Dialog, public WorldMapObserver {
public:
    MarchArmyListPanel() { fileName = "GameScene/NodeUI/WorldMarchList"; }
    void onAddMarchArmy(const MarchArmy&) override { refresh(); }
    void onUpdateMarchArmy(const MarchArmy&) override { refresh(); }
    void onRemoveMarchArmy(int64_t) override { refresh(); }
    void onExitWorldMap() override { close(); }

protected:
    void initNode() override {
        observe(worldMap());
        refresh();
    }

private:
    void refresh() {
        // The map also knows marches of other lords, so the list is asked for by the player's id.
        const auto own = worldMap().getMarchArmyList(GamePlayer::instance().getPlayerID());
        need("empty").setVisible(own.empty());
        fitMarches(*m_csNode, own.size(), isOpen());
        showRows<MarchArmyItemView>(need("ScrollView"), own);
    }
};
REGISTER_DIALOG(MarchArmyListPanel, "World.MarchArmyListPanel");
