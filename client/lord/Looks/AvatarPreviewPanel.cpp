/*
 * Shows one look, given by kind and id, and lets the player put it on or pay for it. refresh() and
 * wear() both fetch the look anew through getLook, so that they work with its state and price at
 * that moment. Changes of the player's attributes or skins redraw the dialog, so that the result
 * of wear() can reach the screen.
 */
#include <algorithm>

#include "Bag/DepotManager.h"
#include "Dialog.h"
#include "Item/ItemNode.h"
#include "Item/ItemUtil.h"
#include "Looks/LookPictures.h"
#include "Looks/LordLook.h"
#include "Serialize.h"
#include "platform/Label.h"
#include "platform/Widgets.h"
#include "shared/items/ItemIds.h"
#include "shared/lord/PlayerAttr.h"

// A large preview of a look, with its price and a button to use or buy it. No screen opens this dialog.
class AvatarPreviewPanel : public Dialog, public PlayerObserver {
public:
    struct Args {
        PlayerEffectType type = PlayerEffectType::icon;
        int id = 1;
        FIELDS(type, id);
    };
    explicit AvatarPreviewPanel(Args args) : m_args(args) { fileName = "MenuScene/NodeUI/RoleChange"; }
    void onPlayerAttrChanged(PlayerAttr, int64_t, int64_t) override { refresh(); }
    void onModifyGamePlayerSkin(PlayerEffectType, int) override { refresh(); }

protected:
    void initNode() override;

private:
    LordLook getLook() const;
    void refresh();
    void wear() const;

    const Args m_args;
};
REGISTER_DIALOG(AvatarPreviewPanel, "Player.AvatarPreviewPanel");

LordLook AvatarPreviewPanel::getLook() const {
    const std::vector<LordLook> looks = looksOf(m_args.type);
    const auto look = std::ranges::find(looks, m_args.id, &LordLook::id);
    // An id that isn't in the list falls back to the first look, so the list must not be empty.
    // The look is returned as a copy, because `looks` ends with this method.
    return look == looks.end() ? looks.front() : *look;
}

void AvatarPreviewPanel::initNode() {
    need("xingxiang").onTap([this] { wear(); });
    refresh();
    observe(GamePlayer::instance());
}

void AvatarPreviewPanel::refresh() {
    const LordLook look = getLook();
    const auto [itemId, cost] = look.price;
    // An empty endTime means that the player doesn't own the look, and a count of 0 that it isn't
    // for sale.
    const bool isForSale = !look.endTime && cost > 0;
    need<Label>("title").setString(Serialize::text("Role_look" + std::to_string(static_cast<int>(look.kind))));
    showLook(need("touxiang"), look.kind, look.id);
    need<Label>("name").setString(look.row->name);
    need<Label>("name").setColorId("Q" + std::to_string(look.row->quality));
    need<Label>("text1").setString(look.row->unlock_des);
    need<Label>("timetext1").setString(Serialize::format("Look_lasts", look.lasts));
    need("money").setVisible(isForSale && !look.isWorn);
    if (isForSale) need<ItemNode>("money.yuanbao").initItem(itemId, cost);
    need("xingxiang").setVisible(!look.isWorn);
    need<Button>("xingxiang")
        .setString(Serialize::text(isForSale && itemId == ItemId::kDiamond ? "Look_purchase" : "Look_change"));
    need("use").setVisible(look.isWorn);
}

// Uses the look, or buys it if the player can pay the price. The server deducts the price.
void AvatarPreviewPanel::wear() const {
    const LordLook look = getLook();
    const auto [itemId, cost] = look.price;
    // Both tests are skipped for a look that he owns. Otherwise the player object checks diamonds,
    // and other items are counted in the depot: with a price of 5 and 3 in the depot, a tip
    // appears and look.wear() isn't reached.
    if (!look.endTime && itemId == ItemId::kDiamond && !GamePlayer::instance().checkDiamond(cost)) return;
    if (!look.endTime && itemId != ItemId::kDiamond && DepotManager::instance().getItemCount(itemId) < cost)
        return void(g_scene->showTips(Serialize::format("Look_lacks", ItemUtil::getName(itemId))));
    look.wear();
}
