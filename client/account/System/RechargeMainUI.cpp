#include "System/RechargeMainUI.h"

#include "Sdk/SdkManager.h"
#include "Sdk/ShopConfig.h"
#include "Serialize.h"
#include "Util/Number.h"
#include "platform/Layout.h"
#include "platform/ScrollView.h"
#include "platform/Widgets.h"

REGISTER_DIALOG(RechargeMainUI, "System.RechargeMainUI");

void RechargeMainUI::initNode() {
    constexpr int kColumns = 4;
    auto& list = m_csNode->need<ScrollView>("scrollView");
    for (const ShopConfig& row : ShopConfig::rows()) {
        const auto cell = Layout::load("MenuScene/NodeUI/RechargeItem");
        cell->need<Label>("name").setString(row.name);
        cell->need<Button>("price").setString(
            Serialize::format("System_RechargeMainUI_price", Number::formatFloat(row.price, 2)));
        cell->need("price").onTap([id = row.id] { SdkManager::instance().onApplyBillIDRequest(id); });
        list.pushNode(cell, cell->getContentSize(), kColumns);
    }
}
