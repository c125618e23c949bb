/*
 * Shows the goods of the score shop as a tab page, one row for each place. Page and rows hold no
 * pointer to the shop but look it up each time, and do without it once the activity is gone. A tap
 * goes to requestBuy, which makes all further checks.
 */
#include "Activity/ActivityHall.h"
#include "Merchants/ActivityShop.h"
#include "UI/ShowRows.h"
#include "platform/Label.h"

namespace {

ActivityScoreShop* getScoreShop() {
    return NewActivityManager::instance().getActivity<ActivityScoreShop>(NewActivityType::kScoreShop);
}

class ScoreShopItemView : public TerrAltarItemView {
public:
    ScoreShopItemView() : TerrAltarItemView("MenuScene/NodeUI/ActivityHappyShopItem") {}
    void setModel(int place) {
        if (const auto* shop = getScoreShop()) setGoods(shop->getGoods(place));
        // The handler captures only the place, so it works on the goods that are there at the time
        // of the tap.
        setBuyHandler([place] {
            if (auto* shop = getScoreShop()) shop->requestBuy(place);
        });
    }
};

}  // namespace

// The page of the score shop (积分商店).
class ScoreShopTabNode : public ActivityPage {
public:
    explicit ScoreShopTabNode(Args args) : ActivityPage(args) { fileName = "MenuScene/NodeUI/ActivityHappyShop"; }

    void refresh() override {
        const auto* shop = getScoreShop();
        // Without the shop, the page keeps what it showed last.
        if (!shop) return;
        need<Label>("act_title").setString(shop->getName());
        showRows<ScoreShopItemView>(need("scrollView"), shop->getPlaces());
    }

private:
    // When the wheel (珍宝转盘) ends, the server no longer sells its tickets.
    void onGetActivityOrder() override {
        // The reply clears the slots before it fills them, so goods missing from the new list also
        // leave the page.
        if (auto* shop = getScoreShop()) shop->updateInfo();
    }
};
REGISTER_VIEW(ScoreShopTabNode, "NewActivity.ScoreShopTabNode");
