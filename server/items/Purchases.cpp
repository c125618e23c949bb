/*
 * Charges the price of shop purchases, and sells contest goods up to their limit per row and item.
 * The Migration converts saved purchases to the form that Purchases has now.
 */
#include "items/Purchases.h"

#include <string>

#include "Storage.h"
#include "Tables.h"
#include "activities/Missions.h"
#include "items/Items.h"

namespace {

// The purchases were stored by row only.
template <class Row>
void addItems(nlohmann::json& purchases) {
    // A map whose keys aren't strings is stored as a list of pairs. If row 5 sells item 301, {"5":
    // 2} becomes [[[5, 301], 2]]. Ids without a row are dropped.
    nlohmann::json all = nlohmann::json::array();
    for (const auto& [id, times] : purchases.items()) {
        if (const auto row = Row::find(std::stoi(id))) all.push_back({{row->id, row->item_id}, times});
    }
    purchases = all;
}
const Migration purchasesByItem("2027-01-02 purchases by item", [](Migration::States& saved) {
    if (saved.contains("Daily<Universal>")) addItems<ItemShopConfig>(saved["Daily<Universal>"]["kept"]["bought"]);
    if (saved.contains("Weekly<Tournament>"))
        addItems<CompetitionShopConfig>(saved["Weekly<Tournament>"]["kept"]["bought"]);
    if (saved.contains("PeakHonor")) addItems<TopArenaFirstShopConfig>(saved["PeakHonor"]["bought"]);
    if (saved.contains("PeakShop")) {  // its slots contained the purchases
        nlohmann::json& bought = saved["PeakShop"]["bought"];
        for (const nlohmann::json& slot : saved["PeakShop"]["slots"])
            bought[std::to_string(slot.value("config_id", 0))] = slot.value("buy_times", 0);
        addItems<TopArenaCommonShopConfig>(bought);
    }
});

}  // namespace

void payPrice(Peer& peer, int itemId, int64_t count) {
    refuseIf(spend(peer, {{itemId, count}}));
    countMission(peer, ProgressType::kShopping);
}

void sellForContest(Peer& peer, const ContestGoods& row, Purchases& purchases) {
    int& bought = purchases[keyOf(row)];
    // This must come before payPrice(), because a refusal after it would keep the price. With
    // buy_times 2, the third purchase fails; 0 means no limit.
    if (row.buy_times > 0 && bought >= row.buy_times) refuse(ShopError::kSoldOut);
    payPrice(peer, row.price_id, row.price_num);  // already includes the discount
    giveItems(peer, {{row.item_id, row.item_num}});
    ++bought;
}
