/*
 * Offers a number of stratagems either from the bag or for diamonds. Both ways end in
 * PlanShopManager::onUsePlanRequest(), which differs only in its `useGold` flag. The dialog closes
 * after sending and doesn't wait for the reply.
 */
#include "Stratagems/UsePlanPanel.h"

#include "Item/ItemUtil.h"
#include "Player/GamePlayer.h"
#include "Serialize.h"
#include "Stratagems/PlanShopManager.h"
#include "Stratagems/PlanShopPanel.h"
#include "platform/Widgets.h"

REGISTER_DIALOG(UsePlanPanel, "PlanShop.UsePlanPanel");

void UsePlanPanel::initNode() {
    const auto row = PlanShopConfig::find(static_cast<int>(m_args.plan));
    if (!row) return;
    const int64_t held = PlanShopUtil::getPlanNumInDepot(m_args.plan);
    need<Label>("name").setString(ItemUtil::getName(row->itemId));
    need<Label>("desc_txt").setString(ItemUtil::getComment(row->itemId));
    need<Label>("surplus").setString(Serialize::format("PlanShop_held", held));
    need<Button>("study_btn")
        .setPrice(Theme::drawing("ingot"), Serialize::format("PlanShop_price", row->gold * m_args.num));
    // With none held, the button leads to the studies and stays enabled. With 2 held and 3 wanted
    // it looks disabled, and use() answers a tap with a tip.
    need<Button>("use_btn").setString(held == 0         ? Serialize::text("PlanShop_goStudy")
                                      : m_args.num == 1 ? Serialize::text("PlanShop_use")
                                                        : Serialize::format("PlanShop_useMany", m_args.num));
    need<Button>("use_btn").setEnabledLook(held == 0 || held >= m_args.num);
    need("cancel_btn").onTap([this] { close(); });
    need("study_btn").onTap([this] { pay(); });
    need("use_btn").onTap([this] { use(); });
    observe(WorldMapManager::instance());
}

void UsePlanPanel::onRemoveMarchArmy(int64_t armyId) {
    // The plan is compared as well, because for other stratagems `argId` can be a city whose
    // number equals the army's.
    if (m_args.plan == JiCeType::kXingJunJiaSu && armyId == m_args.argId) close();
}

void UsePlanPanel::pay() {
    const auto row = PlanShopConfig::find(static_cast<int>(m_args.plan));
    // If checkDiamond() refuses, the dialog stays open and nothing is sent.
    if (!row || !GamePlayer::instance().checkDiamond(row->gold * m_args.num)) return;
    PlanShopManager::instance().onUsePlanRequest(m_args.plan, m_args.num, true, m_args.argId);
    close();
}

void UsePlanPanel::use() {
    // Counted again, since the bag can have changed after initNode() set the labels.
    const int64_t held = PlanShopUtil::getPlanNumInDepot(m_args.plan);
    if (held >= m_args.num)
        PlanShopManager::instance().onUsePlanRequest(m_args.plan, m_args.num, false, m_args.argId);
    else if (held > 0)
        g_scene->showTipByKey("plan_not_enough");
    else
        g_scene->openDialog<PlanShopPanel>();
    close();
}
