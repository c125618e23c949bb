/*
 * Lists a hero's fates in a tab of HeroPanel and decides when a fate earns a red dot. FateTabNode
 * fetches the fates of m_heroId on each refresh and passes them to FateInfoListItem rows, which it
 * keeps and refills. The red dot of the tab, the upgrade hint for the strongest heroes and the
 * mark on a row's button all rest on HeroFate::invitesUpgrade(), so they agree with each other.
 */
#include <algorithm>
#include <nlohmann/json.hpp>

#include "Fates/FateHeroView.h"
#include "Fates/FateInfo.h"
#include "Hero/HeroPanel.h"
#include "Hero/HeroSteps.h"
#include "Hero/HeroTabPage.h"
#include "NodeView.h"
#include "RedDot/RedDotManager.h"
#include "Serialize.h"
#include "UI/ViewUtil.h"
#include "Unlocks/FunctionNoticeManager.h"
#include "Util/NodeUtil.h"
#include "platform/ScrollView.h"
#include "platform/Widgets.h"

static bool hasStep(const Hero& hero) {
    HeroManager& heroes = HeroManager::instance();
    return heroes.isFateFuncOpen() &&
           std::ranges::any_of(heroes.getFateInfo().getFateByHero(hero.getId()), &HeroFate::invitesUpgrade);
}
static const RedDot tabDot({
    .node = "HeroPanel.teb5",
    .events = {hero_panel_changed},
    .check =
        [] {
            const Hero* hero = HeroPanel::getShownHero();
            return hero && hasStep(*hero);
        },
});
static const FeatureUpgrade fateStep(FunctionOpenId::kFate, [] { return HeroSteps::isAnyStrongest(hasStep); });

// A fate with the icons of its conditions. The button opens FateInfoPanel.
class FateInfoListItem : public NodeView {
public:
    FateInfoListItem() { fileName = "MenuScene/NodeUI/HeroFatalismItem"; }
    void setModel(const HeroFate& fate);
};

// Rows are refilled with other fates, so both outcomes of each state are set here.
void FateInfoListItem::setModel(const HeroFate& fate) {
    constexpr float kRoom = 330;  // width beside the button
    const bool isActive = fate.getLevel() > 0, isReady = fate.invitesUpgrade();
    need<Label>("name").setString(fate.getName());
    need<Label>("name").setColorId(isActive ? "A2" : "New3");
    need<Label>("state").setString(fate.getDescByLevel(fate.getLevel()));
    need("invalid").setVisible(!isActive);
    FateHeroView::showAll(need("conds"), fate);
    // Comes after showAll(), because the width to shrink depends on the icons just placed.
    ViewUtil::shrinkToWidth(need("conds"), kRoom);
    auto& button = need<Button>("chakan");
    button.setString(Serialize::text(!isReady ? "Fate_look" : isActive ? "Fate_canRaise" : "Fate_canActivate"));
    button.setKind(isReady ? Button::Kind::Primary : Button::Kind::Quiet);
    refreshRedDot(button, isReady);
    showOrnament(isReady, button, "Ready");
    // The ids are copied because `fate` lives in a local vector of show() that is gone by the time
    // of a tap.
    button.onTap([heroId = fate.getHeroId(), fateId = fate.getId()] {
        g_scene->openDialog("FateInfoPanel", {{"hero", heroId}, {"fate", fateId}});
    });
}

// The tab of HeroPanel with the fates of a hero (宿命).
class FateTabNode : public HeroTabPage {
public:
    FateTabNode() { fileName = "MenuScene/NodeUI/HeroFatalismMain"; }
    void setModel(int heroId) override;
    void onValuesChanged(int heroId) override;

protected:
    void show(const Hero&) override;

private:
    std::vector<HeroFate> fates() const { return HeroManager::instance().getFateInfo().getFateByHero(m_heroId); }
};
REGISTER_VIEW(FateTabNode, "Awake.FateTabNode");

void FateTabNode::setModel(int heroId) {
    // m_heroId still holds the previous hero here, so showing the same hero again keeps the scroll
    // position.
    if (heroId != m_heroId) need<ScrollView>("scrollView").scrollToTop();
    HeroTabPage::setModel(heroId);
}

// The changed hero needn't be the shown one: a condition can name another hero whose growth alters
// these rows.
void FateTabNode::onValuesChanged(int heroId) {
    if (std::ranges::any_of(fates(), [heroId](const HeroFate& fate) { return fate.dependsOn(heroId); })) refresh();
}

void FateTabNode::show(const Hero&) {
    auto& list = need<ScrollView>("scrollView");
    const std::vector<HeroFate> shown = fates();
    while (list.getItems().size() > shown.size()) list.removeNode(*list.getItems().back());
    for (size_t i = 0; i < shown.size(); ++i) {
        // i reaches the size only when a row is missing: going from 3 fates to 5 adds rows at i =
        // 3 and i = 4.
        if (i == list.getItems().size()) list.pushNode(create<FateInfoListItem>());
        static_cast<FateInfoListItem&>(*list.getItems()[i]).setModel(shown[i]);
    }
}
