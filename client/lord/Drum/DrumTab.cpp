/*
 * Draws the drum page in three parts, hammers, levels and items, and redraws them all whenever
 * DrumManager or the bag reports a change. Tap handlers are set once in initNode(); they open the
 * other drum dialogs or feed an item to the drum. Feeding doesn't touch the page directly: the new
 * state comes back from the server through DrumManager and ends in refresh().
 */
#include <algorithm>
#include <nlohmann/json.hpp>

#include "Bag/DepotManager.h"
#include "Drum/DrumDisplay.h"
#include "Drum/DrumManager.h"
#include "Hero/HeroDisplay.h"
#include "Item/ItemNode.h"
#include "Item/ItemNodes.h"
#include "Lord/LordSteps.h"
#include "Lord/LordTabPage.h"
#include "Scene.h"
#include "Serialize.h"
#include "UI/ViewUtil.h"
#include "Util/NodeUtil.h"
#include "platform/Widgets.h"

// The page 战鼓 of the lord's dialog: the level of the war drum, its hammers, and the items that add spirit.
class DrumTab : public LordTabPage, public DrumObserver, public DepotObserver {
public:
    DrumTab() { fileName = "MenuScene/NodeUI/BattleDrumMain"; }
    void refresh() override;
    std::string getHelp() const override { return Serialize::text("Drum_help"); }

    void onGetHammerList() override { refresh(); }
    void itemUpdate(const RewardList&) override { refresh(); }

protected:
    void initNode() override;
    void initListener() override;

private:
    void showHammers();
    void showLevels();
    void showTokens();
    void feed(int itemId) const;
};
REGISTER_VIEW(DrumTab, "Drum.DrumTab");

void DrumTab::initNode() {
    need("lightcircle").onTap([] { g_scene->openDialog("Drum.BattleDrumLightCirclePanel"); });
    need("rank").onTap([] { g_scene->openDialog("Drum.BattleDrumRankPanel"); });
    need("btnpreview").onTap([] { g_scene->openDialog("Drum.BattleDrumPreviewPanel"); });
    for (int pos = 1; pos <= DrumManager::kPositions; ++pos) {
        // The nodes item1 to item3 carry the same numbers as the positions in the server's hammer
        // list.
        Node& place = need("item" + std::to_string(pos));
        // The picture takes no touches, so a tap on it counts for the whole place.
        place.need<ItemNode>("hammer").setTouchEnable(false);
        // The position is captured by value and becomes Args::pos of the dialog.
        place.onTap([pos] { g_scene->openDialog("Drum.BattleDrumGodHammerPanel", {{"pos", pos}}); });
    }
    for (const auto& row : DrumCostConfig::rows()) {
        // The node is found by main_id, the place on the page, whereas the bag and feed() work
        // with the item's id.
        Node& token = need("tokens.cost" + std::to_string(row.main_id));
        token.need<ItemNode>("item").setTouchEnable(false);
        token.onTap([this, id = row.id] { feed(id); });
        token.setCareful();
        token.countEachClick();
    }
    ViewUtil::blinkView(need("note"), true);
    // Asks for fresh data when the page is built; the reply redraws it through onGetHammerList().
    DrumManager::instance().onGetDrumRequest();
}

void DrumTab::initListener() {
    observe(DrumManager::instance());
    observe(DepotManager::instance());
}

void DrumTab::refresh() {
    showHammers();
    showLevels();
    showTokens();
}

void DrumTab::showHammers() {
    // One value serves all positions. It is false once all are filled, and the dot sits on the add
    // sign, which only empty positions show.
    const bool hasIdle = !DrumManager::instance().getIdleHammers().empty();
    for (int pos = 1; pos <= DrumManager::kPositions; ++pos) {
        Node& place = need("item" + std::to_string(pos));
        const auto hammer = DrumHammerConfig::find(DrumManager::instance().getHammerAt(pos));
        place.need("add").setVisible(!hammer);
        refreshRedDot(place.need("add"), hasIdle);
        place.need("hammer").setVisible(hammer != nullptr);
        auto& name = place.need<Label>("name");
        // The look of an empty position is set first and replaced below if there is a hammer.
        // Without this, a place would keep the old name after its hammer has expired.
        name.setColorId("Gray");
        name.setString(Serialize::text("Drum_hammer"));
        if (!hammer) continue;
        place.need<ItemNode>("hammer").initItem(hammer->item_id);
        showItemName(name, hammer->item_id);
    }
}

void DrumTab::showLevels() {
    const DrumManager& drum = DrumManager::instance();
    const DrumConfig& now = drum.getNowDrumConfig();
    const auto next = drum.getNextDrumConfig();
    const int halo = drumHaloOf(now.id);
    need("rays").setVisible(halo > 0);
    // A halo above 0 comes from a row of the table, so find() can be dereferenced; 0 takes the
    // general caption.
    need<Label>("lightcircle.caption")
        .setString(halo > 0 ? DrumHaloConfig::find(halo)->halo_name : Serialize::text("Drum_halo"));
    showDrum(need("drum"), now);

    for (const char* child : {"steps.next", "steps.arrow"}) need(child).setVisible(next != nullptr);
    need("maxtxt").setVisible(!next);
    showLordStep(need("steps.now"), drumNameOf(now), getAttrTexts(now.attribute));
    if (next) showLordStep(need("steps.next"), drumNameOf(*next), getAttrTexts(next->attribute));
    const int64_t spirit = drum.getFightingValue();
    // The spirit of the current row is what the next level takes: 300 of 1200 shows "300/1200" and
    // fills the bar to 25 percent. At the top that field is -1, so neither the text nor the bar
    // may use it.
    need<Label>("value").setString(next ? Serialize::fill("%d/%d", spirit, now.spirit)
                                        : Serialize::fill("%d/∞", spirit));
    need<ProgressBar>("exp").setPercent(next ? 100.f * static_cast<float>(spirit) / static_cast<float>(now.spirit)
                                             : 100);
}

// Highlights the first item that the player has, if using it is worthwhile. Spirit that isn't enough for the next level
// is lost on Monday. At the highest level, all spirit counts for the ranking.
void DrumTab::showTokens() {
    const DrumManager& drum = DrumManager::instance();
    // canReachNextLevel() is false at the highest level, which therefore needs its own condition.
    const bool pays = drum.canReachNextLevel() || !drum.getNextDrumConfig();
    int next = 0;
    for (const auto& row : DrumCostConfig::rows()) {
        Node& token = need("tokens.cost" + std::to_string(row.main_id));
        const int64_t count = DepotManager::instance().getItemCount(row.id);
        // Keeps the first match in table order; 0 means that none is found yet. With counts of 0,
        // 3 and 5 the looks are disabled, primary and secondary, or disabled, secondary and
        // secondary if using items doesn't pay.
        if (pays && next == 0 && count > 0) next = row.id;
        const bool isNext = row.id == next;
        token.need<ItemNode>("item").initItem(row.id, count);
        token.need<ThemeBox>("face").setLook(isNext      ? Look::ButtonPrimary
                                             : count > 0 ? Look::ButtonSecondary
                                                         : Look::ButtonDisabled);
        // The name is read from the item node, so initItem() has to run before.
        token.need<Label>("name").setString(token.need<ItemNode>("item").getItemName());
        token.need<Label>("name").setColorId(isNext ? "lit" : count > 0 ? "paperInk" : "text2");
    }
}

void DrumTab::feed(int itemId) const {
    constexpr int64_t kMany = 100;
    const auto token = DepotManager::instance().getItem(itemId);
    if (!token) return g_scene->showTipByKey("Look_noItem");
    // With the box selected, 250 items give 100 and 30 give 30; otherwise one is used.
    const int64_t count = need<CheckBox>("select").isSelected() ? std::min(kMany, token->getCount()) : 1;
    // DrumManager observes the bag too and requests the drum again in its useItem().
    DepotManager::instance().useItem(token->getUid(), count);
}
