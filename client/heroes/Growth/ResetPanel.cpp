/*
 * Shows what resetting a hero returns and costs, and sends the request for it. refresh() draws the
 * cost, or the refusal from isCanReset(), when the dialog is set up and when the manager calls
 * onClearHeroResetTime(). confirm() repeats that check and then finds the way to pay: nothing, a
 * reset item from the bag, or diamonds through GamePlayer. The dialog stays open until
 * onHeroReset() arrives for its hero.
 */
#include "Growth/ResetPanel.h"

#include "Bag/DepotManager.h"
#include "Item/ItemNodes.h"
#include "Player/GamePlayer.h"
#include "Serialize.h"
#include "UI/HelpTips.h"
#include "Util/FindIn.h"
#include "platform/Label.h"
#include "platform/ScrollView.h"
#include "platform/Sprite.h"
#include "platform/Widgets.h"

REGISTER_DIALOG(ResetPanel, "Hero.ResetPanel");

ResetPanel::ResetPanel(Args args) : m_args(args) { fileName = "GameScene/NodeUI/HeroReset"; }

void ResetPanel::initNode() {
    const Hero* hero = HeroManager::instance().getHero(m_args.heroId);
    // refresh() uses the hero without a null check, so a missing hero must leave before it, and
    // before observe(), which lets the manager trigger further refreshes.
    if (!hero) return addOpenCallBack([this] { close(); });
    resetScoolItemNode(need<ScrollView>("item.heroList"), hero->getTotalTrainCostList(), false, 14, 4);
    need("confirm").onTap([this] { confirm(); });
    HelpTips::explainOnTap(need("help"), Serialize::text("hero_reset_help"));
    refresh();
    observe(HeroManager::instance());
}

// Shows the price, or the reason why the hero can't be reset.
void ResetPanel::refresh() {
    const int price = HeroManager::instance().getHeroResetCost();
    const int64_t cards = DepotManager::instance().getItemCount(HeroUtil::kHeroResetItem);
    need("free").setVisible(price <= 0);
    for (const char* child : {"icon", "price"}) need(child).setVisible(price > 0);
    // One reset item covers the whole price, so with 3 in the bag the label reads "1/3". Without
    // such an item it shows the price itself.
    need<Label>("price").setString(cards > 0 ? "1/" + std::to_string(cards) : std::to_string(price));
    if (cards > 0 && price > 0) showItemIcon(need<Sprite>("icon"), HeroUtil::kHeroResetItem);

    const HeroCheck check = HeroManager::instance().getHero(m_args.heroId)->isCanReset();
    if (!check) {  // the reason replaces the price
        for (const char* child : {"icon", "price"}) need(child).setVisible(false);
        auto& why = need<Label>("free");
        why.setVisible(true);
        why.setString(Serialize::text(check.error));
        why.setColorId("R0");
    }
    need<Button>("confirm").setEnabledLook(bool(check));
}

void ResetPanel::confirm() {
    const Hero& hero = mustExist(HeroManager::instance().getHero(m_args.heroId));
    // The state may have changed since refresh() drew the button, so the check is repeated and a
    // refusal is reported with its reason.
    if (const HeroCheck check = hero.isCanReset(); !check) return g_scene->handleErrorCode(check.error);
    const int price = HeroManager::instance().getHeroResetCost();
    const auto reset = [heroId = m_args.heroId] { HeroManager::instance().onResetHeroRequest(heroId); };
    // A free reset comes first, then the item, and diamonds last. The request names just the hero,
    // not the way of paying.
    if (price <= 0 || DepotManager::instance().getItemCount(HeroUtil::kHeroResetItem) > 0) return reset();
    GamePlayer::instance().costDiamond({
        .cost = price,
        .okHandler = reset,
        .title = Serialize::text("Reset_title"),
        .desc = Serialize::text("Reset_title"),
        // The price may have changed at the start of a new week.
        .check =
            [this, price] {
                // Suppose that the price was 100 when the purchase was offered and is 0 now:
                // confirm() starts over and sends the free reset at once, and the old offer gets
                // false.
                const bool isSame = HeroManager::instance().getHeroResetCost() == price;
                if (!isSame) confirm();
                return isSame;
            },
    });
}

void ResetPanel::onHeroReset(int heroId) {
    // The id is compared so that the reset of another hero leaves this dialog open.
    if (heroId == m_args.heroId) close();
}
