/*
 * Lists tactics items by quality and leads from each one to its details. A tab passes its quality
 * to showItems(), which picks and sorts the rows of the config table and makes one
 * HeroTacticsItemView per id. Nothing here depends on what the player owns.
 */
#include <algorithm>

#include "Dialog.h"
#include "Hero/HeroPanel.h"
#include "Item/ItemNode.h"
#include "Item/ItemUtil.h"
#include "NodeUI.h"
#include "UI/ShowRows.h"
#include "Util/NodeUtil.h"
#include "shared/heroes/HeroUtil.h"

// The dialog "战法一览": the tactics items of the game, with a tab for each quality from blue to orange. Of each item,
// it shows the version with one star.
class HeroTacticsAllPanel : public Dialog {
public:
    HeroTacticsAllPanel() { fileName = "GameScene/NodeUI/HeroTacticsAll"; }

protected:
    void initNode() override;
    void initListener() override {
        // HeroTacticsDetailsPanel sends this event once the expedition panel is open, so the list
        // below it closes too.
        listen(tactics_goto_get, [this] { close(); });
    }

private:
    void showItems(int quality);
};
REGISTER_DIALOG(HeroTacticsAllPanel, "HeroTactics.HeroTacticsAllPanel");

class HeroTacticsItemView : public NodeUI {
public:
    HeroTacticsItemView() { fileName = "GameScene/NodeUI/HeroTacticsIcon"; }
    void setModel(int cardId);
};

void HeroTacticsAllPanel::initNode() {
    constexpr int kQualities[] = {Quality::kBlue, Quality::kPurple, Quality::kOrange};
    // Tab names follow the order of kQualities: tep1 is blue, tep2 purple, tep3 orange. The
    // handler copies quality, because it runs long after the loop has ended.
    for (int tab = 1; const int quality : kQualities) {
        const std::string name = "tep" + std::to_string(tab++);
        addTabButton(name, need(name), [this, quality] {
            showItems(quality);
            return true;
        });
    }
    selectTabButton("tep1");
}

void HeroTacticsAllPanel::showItems(int quality) {
    std::vector<int> cards;
    for (const TacticsConfig& row : TacticsConfig::rows()) {
        // The table has a row for each number of stars, so without the test of star an item would
        // appear several times.
        if (row.star == 1 && row.quality == quality) cards.push_back(row.id);
    }
    std::ranges::sort(cards);
    need<ScrollView>("scrollView").scrollToTop();
    showRows<HeroTacticsItemView>(need("scrollView"), cards);
}

void HeroTacticsItemView::setModel(int cardId) {
    auto& item = need<ItemNode>("item");
    item.initItem(cardId);
    // Turns off the icon's own touch, as the tap on the whole view opens the details.
    item.setTouchEnable(false);
    // Among the three tabs, just the orange items are above purple and get the ornament.
    showOrnament(ItemUtil::getQuality(cardId) > Quality::kPurple, item, "Itemnb");
    onTap([cardId] { g_scene->openDialog("HeroTactics.HeroTacticsDetailsPanel", {{"id", cardId}}); });
}
