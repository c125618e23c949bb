#include "Activity/ActivityHall.h"
#include "Merchants/ActivityShop.h"
#include "platform/Label.h"
#include "platform/ScrollView.h"

// The page of the score shop (积分商店).
class ScoreShopTabNode : public ActivityPage {
public:
    explicit ScoreShopTabNode(Args args) : ActivityPage(args) { fileName = "MenuScene/NodeUI/ActivityHappyShop"; }

    void refresh() override;

private:
    std::map<int, std::shared_ptr<TerrAltarItemView>> m_cards;  // by the place in the shop
};
REGISTER_VIEW(ScoreShopTabNode, "NewActivity.ScoreShopTabNode");

void ScoreShopTabNode::refresh() {
    const auto* shop = activity<ActivityScoreShop>();
    if (!shop) return;
    need<Label>("act_title").setString(shop->getName());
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
