/*
 * Runs the war shop with its personal and its shared tab. A tab sets m_type, from which
 * refreshShop builds the rows and brings purse, score and time up to date. Each row keeps only its
 * slot and looks up goods, price and remaining purchases in the shop's data whenever it is drawn
 * or tapped. A purchase is checked here and then sent as a request; the rows themselves don't
 * change the stock.
 */
#include "BarracksShop/FamilyWarShopPanel.h"

#include "BarracksShop/BarracksSoreAwardPanel.h"
#include "Elements/Marks.h"
#include "Item/Balance.h"
#include "Item/ItemNode.h"
#include "Item/ItemNodes.h"
#include "Item/ItemUtil.h"
#include "LegionWar/LegionMapManager.h"
#include "Player/SecondsUntil.h"
#include "Store/StoreItemView.h"
#include "UI/HelpTips.h"
#include "UI/RankPageListLayer.h"
#include "UI/ShowRows.h"
#include "Util/TimeText.h"

REGISTER_DIALOG(FamilyWarShopPanel, "FamilyRating.FamilyWarShopPanel");

namespace {
const GameWarShopData& shop() { return legionWar().getGameWarShopData(); }
}  // namespace

// ---------------------------------------------------------------- an item

void FamilyWarShopItemView::initNode() {
    need("unlock.buybutton").onTap([this] { requestBuy(); });
}

void FamilyWarShopItemView::setModel(const WarShopSlot& slot) {
    // Stored before anything is drawn, since requestBuy reads it on a later tap.
    m_slot = slot;
    const auto row = shop().getGoods(slot.type, slot.solt);
    if (!row) return;
    const int left = shop().getLeftBuyTimes(slot.type, slot.solt);
    Node& goods = need("unlock");
    goods.need<ItemNode>("item").initItem(row->item_id, row->item_num);
    showItemName(goods.need<Label>("name"), row->item_id);
    showDiscount(goods, row->discount);
    goods.need<Label>("num").setString(Serialize::format("WarShop_limit", left, row->limit_time));
    auto& price = goods.need<Price>("price");
    price.show({row->cost_type, shop().getBuyPrice(slot.type, slot.solt)});
    auto& buy = goods.need<Button>("buybutton");
    // The button and the sold-out mark exclude each other: the one needs left above 0, the other
    // left equal to 0.
    buy.setVisible(left > 0);
    // A post that doesn't permit the purchase is passed to the price display, and requestBuy
    // checks it again.
    price.setButton(buy, shop().isPostAllowed(slot.type, slot.solt, FamilyManager::instance().getMySelfTitle()));
    goods.need("purchased").setVisible(left == 0);
}

// The checks run from the goods to the player: the slot must have goods, some must be left, the
// player must be able to pay, and his post must allow it. The first that fails ends the attempt,
// so a sold-out item is reported as such even to one who couldn't pay.
void FamilyWarShopItemView::requestBuy() const {
    const auto [type, solt] = m_slot;
    const auto tell = [](const std::string& text) { g_scene->showTips(text); };
    const auto goods = shop().getGoods(type, solt);
    if (!goods) return;
    if (shop().getLeftBuyTimes(type, solt) == 0) return tell(Serialize::text("WarShop_soldOut"));
    if (!canPay({{goods->cost_type, shop().getBuyPrice(type, solt)}})) return;
    if (!shop().isPostAllowed(type, solt, FamilyManager::instance().getMySelfTitle()))
        return tell(Serialize::text("WarShop_post"));
    // The request names the city, so without one (0) nothing is sent.
    if (m_cityId > 0) legionWar().onWarShopBuyRequest(goods->item_id, solt, type, m_cityId);
}

// ---------------------------------------------------------------- the shop

void FamilyWarShopPanel::initNode() {
    using enum FamilyWarShopType;
    HelpTips::explainOnTap(need("wenhao"), Serialize::text("family_warlordShop_2"));
    need("tex.box").onTap([] {
        // Shop and score are read at the tap, not when the panel is built, so the dialog starts
        // with current values.
        g_scene->openDialog<BarracksSoreAwardPanel>(
            {.storeNumber = shop().getWarShopId(), .myScore = shop().getWarShareShopIntegral()});
    });
    addTabButton("personal", need("tep1"), [this] { return tabClick(kPersonal); });
    addTabButton("share", need("tep2"), [this] { return tabClick(kShare); });
    selectTabButton("personal");
    setTimer(1, [this] { refreshTime(); }, "time", Timer::kForever);
    observe<WarMap>(legionWar());
    observe(GamePlayer::instance());
}

bool FamilyWarShopPanel::tabClick(FamilyWarShopType type) {
    // Must come before refreshShop, which chooses goods by m_type.
    m_type = type;
    refreshShop();
    // Only a change of tab scrolls up; refreshShop itself makes no such call.
    need<ScrollView>("scrollView").scrollToTop();
    return true;
}

void FamilyWarShopPanel::refreshShop() {
    std::vector<WarShopSlot> slots;
    // Places count from 1 up to and including the maximum, and those without goods are skipped:
    // with a maximum of 4 and nothing at 3, the rows are 1, 2 and 4.
    for (int solt = 1; solt <= shop().getMaxSolt(m_type); ++solt) {
        if (shop().getGoods(m_type, solt)) slots.push_back({m_type, solt});
    }
    showRows<FamilyWarShopItemView>(need("scrollView"), std::move(slots), m_args.cityId);
    refreshPurse();
    refreshScore();
    refreshTime();
}

void FamilyWarShopPanel::refreshPurse() {
    auto& funds = need<Purse>("currency");
    funds.setVisible(isShareShown());
    funds.show({kFamilyFunds, 0});
}

void FamilyWarShopPanel::refreshScore() {
    need<Label>("kind").setString(Serialize::text(isShareShown() ? "WarShop_share" : "WarShop_personal"));
    Node& area = need("tex");
    area.setVisible(isShareShown());
    const int score = shop().getWarShareShopIntegral(), next = GameWarShopData::getScore(score);
    area.need<Label>("num").setString(std::to_string(score) + "/" + std::to_string(next));
    // With 30 points and the next step at 120, the text is 30/120 and the bar stands at 25. A next
    // step of 0 gives an empty bar instead of a division by zero.
    area.need<ProgressBar>("bar").setPercent(next > 0 ? 100.f * static_cast<float>(score) / static_cast<float>(next)
                                                      : 0);
    // A reward that waits comes first: the chest is Ready even if others have been collected
    // already.
    area.need<Chest>("box").setState(shop().hasReward()            ? Chest::State::Ready
                                     : shop().hasRewardCompleted() ? Chest::State::Taken
                                                                   : Chest::State::Closed);
}

// Called every second by the timer from initNode, and by refreshShop so that the text is right at
// once.
void FamilyWarShopPanel::refreshTime() {
    need<Label>("time").setString(
        Serialize::format("family_WarlordShop_1", formatTime("H:M:S", secondsUntil(shop().getOverTime()))));
}
