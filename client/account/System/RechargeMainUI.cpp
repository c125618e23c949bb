/*
 * Fills a scrolling grid with the diamond packs of ShopConfig, cheapest first. Tapping a price
 * hands the pack's id to SdkManager, and the vip button replaces this dialog with the membership
 * dialog.
 */
#include "System/RechargeMainUI.h"

#include <algorithm>

#include "Sdk/SdkManager.h"
#include "Sdk/ShopConfig.h"
#include "Serialize.h"
#include "Util/Number.h"
#include "platform/Art.h"
#include "platform/Layout.h"
#include "platform/ScrollView.h"
#include "platform/Widgets.h"

REGISTER_DIALOG(RechargeMainUI, "System.RechargeMainUI");

void RechargeMainUI::initNode() {
    constexpr int kColumns = 4, kHoards = 8;  // the dearer, the larger
    need("vip").onTap([this] {
        g_scene->openDialog("Vip.VipMainPanel");
        close();
    });
    auto& list = need<ScrollView>("scrollView");
    int place = 0;
    std::vector<ShopConfig> packs;
    std::ranges::copy_if(ShopConfig::rows(), std::back_inserter(packs),
                         [](const ShopConfig& row) { return row.type == ShopConfig::kDiamonds; });
    std::ranges::sort(packs, {}, &ShopConfig::price);
    for (const ShopConfig& row : packs) {
        const auto cell = Layout::load("MenuScene/NodeUI/RechargeItem");
        // The pictures run from hoard-1 to hoard-8. The ninth pack gets min(8 + 1, 8) = 8, so it
        // and later packs share the last picture.
        place = std::min(place + 1, kHoards);
        Node& hoard = cell->need("hoard");
        hoard.add(std::make_shared<Art>("hoard-" + std::to_string(place)))
            .setPosition(hoard.getContentSize().width / 2, 0);
        cell->need<Label>("name").setString(row.name);
        cell->need<Button>("price").setString(
            Serialize::format("System_RechargeMainUI_price", Number::formatFloat(row.price, 2)));
        // The id is captured by value because `packs` is gone by the time the player taps.
        cell->need("price").onTap([id = row.id] { SdkManager::instance().onApplyBillIDRequest(id); });
        list.pushNode(cell, cell->getContentSize(), kColumns);
    }
}
