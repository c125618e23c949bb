/*
 * Shows one stratagem with its price and the number held, and sends the request to use it when the
 * button is tapped. The tap looks up the row and counts the stock again instead of keeping what
 * initNode() found, because both can differ by then from what the dialog showed.
 */
#include "PlanShop/UsePlanPanel.h"

#include <nlohmann/json.hpp>

#include "Bag/ItemNode.h"
#include "Depot/DepotManager.h"
#include "Depot/ItemUtil.h"
#include "PlanShop/PlanShopManager.h"
#include "Player/GamePlayer.h"
#include "Serialize.h"
#include "platform/Widgets.h"

REGISTER_DIALOG(UsePlanPanel, "PlanShop.UsePlanPanel");

void from_json(const nlohmann::json& json, UsePlanPanel::Args& args) {
    args.plan = json.value("plan", args.plan);
    args.num = json.value("num", args.num);
}

void UsePlanPanel::initNode() {
    const PlanShopConfig* row = PlanShopConfig::find(static_cast<int>(m_args.plan));
    if (!row) return;
    const int64_t owned = DepotManager::instance().getItemOrResCount(row->itemId);
    const auto show = [this](const char* label, const std::string& text) {
        m_csNode->need<Label>(label).setString(text);
    };
    m_csNode->need<ItemNode>("item").initItem(row->itemId);
    show("name", ItemUtil::getName(row->itemId));
    show("comment", ItemUtil::getComment(row->itemId));
    // The price covers the whole number: with gold 20 and num 3 it shows 60.
    show("gold", Serialize::format("PlanShop_UsePlanPanel_price", row->gold * m_args.num));
    show("num", Serialize::format("PlanShop_UsePlanPanel_left", owned));
    m_csNode->need<Button>("use").setString(
        Serialize::text(owned >= m_args.num ? "PlanShop_UsePlanPanel_use" : "PlanShop_UsePlanPanel_buy"));
    m_csNode->need("use").onTap([this] { use(); });
}

void UsePlanPanel::use() {
    const PlanShopConfig* row = PlanShopConfig::find(static_cast<int>(m_args.plan));
    if (!row) return;
    const bool isBought = !DepotManager::instance().isItemOrResEnough(row->itemId, m_args.num);
    // Diamonds matter only if the stock is too small. If the check fails, the dialog stays open
    // and nothing is sent.
    if (isBought && !GamePlayer::instance().checkDiamond(row->gold * m_args.num)) return;
    PlanShopManager::instance().onUsePlanRequest(m_args.plan, m_args.num, isBought);
    close();
}
