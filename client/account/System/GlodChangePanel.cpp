/*
 * Shows the gold of one exchange and the price of the next, and sends the exchange on tap.
 * SystemManager may not know the price yet; the dialog then asks for it and shows "…" until the
 * reply calls refresh().
 */
#include "System/GlodChangePanel.h"

#include "Depot/ItemIds.h"
#include "Depot/ItemUtil.h"
#include "Player/GamePlayer.h"
#include "Serialize.h"
#include "platform/Label.h"
#include "proto/Shop.pb.h"

REGISTER_DIALOG(GlodChangePanel, "System.GlodChangePanel");

void GlodChangePanel::initNode() {
    need<Label>("gain").setString(ItemUtil::formatItemCount(SystemManager::instance().getCurCoinHilt()));
    need("exchange").onTap([] {
        const auto cost = SystemManager::instance().getGoldChangeCost();
        // The price also becomes unknown when the server's day changes while the dialog is open,
        // so the tap asks again.
        if (!cost) return SystemManager::instance().onGetGlodChangeInfoRequest();
        if (GamePlayer::instance().checkDiamond(*cost)) SystemManager::instance().onUseGlodChangeRequest();
    });
    refresh();
    observe(SystemManager::instance());
    if (!SystemManager::instance().getGoldChangeCost()) SystemManager::instance().onGetGlodChangeInfoRequest();
}

void GlodChangePanel::refresh() {
    const auto cost = SystemManager::instance().getGoldChangeCost();
    need<Label>("cost").setString(!cost       ? "…"
                                  : *cost > 0 ? std::to_string(*cost)
                                              : Serialize::text("System_GlodChangePanel_free"));
}

void GlodChangePanel::onUseGlodChange(const msg::msgs11314& reply) {
    int64_t gained = 0;
    // A reply can list several gains: 100 and 200 are shown as one reward of 300.
    for (const int coin : reply.add_coin()) gained += coin;
    g_scene->showReward({{ItemId::kGold, gained}});
    refresh();
}
