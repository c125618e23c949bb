/*
 * Shows the altar's goods on cards and offers to replace them. initNode makes the cards and fills
 * them once, then observes the building and the VIP manager, whose notifications lead back to
 * refresh. Taps on a card or on the refresh button change nothing here: they send a request
 * through the building, and its reply updates the slots and notifies the panel.
 */
#include "Altar/TerrAltarPanel.h"

#include "Buildings/TerrBuildManager.h"
#include "Item/ItemNodes.h"
#include "Item/ItemUtil.h"
#include "Serialize.h"
#include "UI/ConfirmPanel.h"
#include "Util/FindIn.h"
#include "Vip/PrivilegeManager.h"
#include "platform/Label.h"
#include "platform/Sprite.h"
#include "platform/Widgets.h"

REGISTER_DIALOG(TerrAltarPanel, "Territory.TerrAltarPanel");

// The altar must already exist when the dialog is created. The panel holds a reference to it, and
// the cast throws std::bad_cast if the building of this type has another class.
TerrAltarPanel::TerrAltarPanel(Args)
    : m_build(dynamic_cast<TerrBuildingJiTan&>(
          mustExist(TerrBuildManager::instance().getBuildByType(TerrBuildType::kJiTan)))) {
    fileName = "MenuScene/NodeUI/TerrAltar";
}

void TerrAltarPanel::initNode() {
    // Slot ids are expected to run from 1 without gaps. The loop ends at the first number for
    // which the layout has no node, so later slots get no card.
    for (int slot = 1; slot <= m_build.getAltarItemCount(); ++slot) {
        Node* place = find("slot" + std::to_string(slot));
        if (!place) break;
        auto& card = m_cards[slot] = create<TerrAltarItemView>();
        card->setBuyHandler([this, slot] { m_build.requestBuy(slot); });
        place->addChild(card);
        card->setPlacement({});
    }
    if (m_build.hasProduction()) {
        const auto yield = m_build.getProduction();
        showItemIcon(need<Sprite>("production.icon"), yield.itemId);
        need<Label>("production.text")
            .setString("+" + std::to_string(yield.count) + Serialize::text(kTerrBuildProductIntervalDesc));
    }
    need("refresh").onTap([this] { askRefresh(); });
    need("vip").onTap([this] { openDialog("Vip.VipPanel"); });
    refresh();
    observe(m_build);
    observe(VipManager::instance());
}

void TerrAltarPanel::refresh() {
    for (const auto& [slot, card] : m_cards) card->setGoods(m_build.getGoods(slot));
    refreshResetButton();
}

void TerrAltarPanel::refreshResetButton() {
    // With 3 refreshes allowed and 1 used, 2 are left.
    const int left = static_cast<int>(PrivilegeManager::instance().getPrivilegeNumBy(Privilege::kAltarRefreshTimes)) -
                     m_build.getDataTimes();
    // A player with all membership cards can't get more refreshes, so the link to the cards is hidden.
    const bool isFull = VipManager::instance().isFullMember(), isShown = !isFull || left > 0;
    need("vip").setVisible(!isFull);
    need("viptips").setVisible(!isFull);
    // A full member with no refresh left sees the production in place of the button. Others keep
    // the button at 0, with the disabled look and another text, next to the link to the cards.
    need("refresh").setVisible(isShown);
    need("production").setVisible(!isShown && m_build.hasProduction());
    auto& button = need<Button>("refresh");
    button.setEnabledLook(left > 0);
    button.setString(left > 0 ? Serialize::format("Altar_refresh", left) : Serialize::text("Altar_refreshNone"));
}

void TerrAltarPanel::askRefresh() {
    if (!PrivilegeManager::instance().isPrivilegeNumEnough(Privilege::kAltarRefreshTimes, m_build.getDataTimes(), true))
        return;
    const auto refresh = [this] { m_build.onRefreshAltarRequest(); };
    // The question is asked only if limited goods of high quality would be lost. Otherwise the
    // request goes out at once.
    if (!m_build.hasDiscountLeft()) return refresh();
    openDialog<ConfirmPanel>({.text = Serialize::text("Altar_askRefresh"), .okHandler = refresh});
}
