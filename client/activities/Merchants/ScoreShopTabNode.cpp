#include "Activity/ActivityHall.h"
#include "Merchants/ActivityShop.h"
#include "platform/Label.h"
#include "platform/ScrollView.h"

// The page of the score shop.
class ScoreShopTabNode : public ActivityPage, public ActivityShopObserver {
public:
    explicit ScoreShopTabNode(Args args) : ActivityPage(args) { fileName = "MenuScene/NodeUI/ActivityHappyShop"; }

    void onEnter() override {
        ActivityPage::onEnter();
        auto* shop = activity<ActivityScoreShop>();
        if (!shop) return;
        observe(shop->shop());
        need<Label>("act_title").setString(shop->getName());
        refresh();
    }
    void onGetActShopInfo(int) override { refresh(); }
    void refresh() override;

private:
    std::map<int, std::shared_ptr<TerrAltarItemView>> m_cards;  // by place
};
REGISTER_VIEW(ScoreShopTabNode, "NewActivity.ScoreShopTabNode");

void ScoreShopTabNode::refresh() {
    const auto* shop = activity<ActivityScoreShop>();
    if (!shop) return;
    auto& list = need<ScrollView>("scrollView");
    for (const int place : shop->getPlaces()) {
        auto& card = m_cards[place];
        if (!card) {
            card = create<TerrAltarItemView>("MenuScene/NodeUI/ActivityHappyShopItem");
            card->setBuyHandler([this, place] {
                if (auto* model = activity<ActivityScoreShop>()) model->requestBuy(place);
            });
            list.pushNode(card, card->getContentSize(), list.getColumns());
        }
        card->setGoods(shop->getGoods(place));
    }
}
