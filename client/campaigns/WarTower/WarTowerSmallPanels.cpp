/*
 * Three dialogs that open from the main page of the war tower: the result of a sweep, the record
 * with the lowest fight power on a floor, and the offer of the pack. They hold hardly any data
 * themselves and send their actions through warTower(), apart from the purchase, which goes to
 * SdkManager. The record and pack dialogs observe the manager and redraw after each change, while
 * the sweep result shows the fixed rewards that it was opened with.
 */
#include "Elements/Rows.h"
#include "Item/ItemNode.h"
#include "Item/ItemRow.h"
#include "LineUp/ArenaHeroView.h"
#include "Looks/PlayerPictures.h"
#include "Recharge/SystemManager.h"
#include "RiverTower/TowerEmbattleHeroPanel.h"
#include "Sdk/SdkManager.h"
#include "Serialize.h"
#include "WarTower/WarTowerManager.h"
#include "platform/Sprite.h"
#include "platform/Widgets.h"
#include "shared/account/ShopConfig.h"
#include "shared/heroes/HeroUtil.h"

// The small dialogs of the war tower.

// The rewards of a sweep (扫荡结果), with buttons to sweep the floor again.
class WarTowerSaoDangRewardPanel : public Dialog {
public:
    struct Args {
        // The field names match the keys that WarTowerMainPanel passes when it opens this dialog.
        int lv = 1;  // the floor
        RewardList reward;
        FIELDS(lv, reward);
    };
    explicit WarTowerSaoDangRewardPanel(Args args) : m_args(std::move(args)) {
        fileName = "MenuScene/NodeUI/DrumTowerSweepSettlement";
    }

protected:
    void initNode() override;

private:
    const Args m_args;
};
REGISTER_DIALOG(WarTowerSaoDangRewardPanel, "SingleDaily.WarTowerSaoDangRewardPanel");

void WarTowerSaoDangRewardPanel::initNode() {
    const RewardList& rewards = m_args.reward;
    // Only the first reward has a place in this dialog. An empty list hides the item, and
    // rewards[0] isn't touched.
    need("item1").setVisible(!rewards.empty());
    if (!rewards.empty()) {
        need<ItemNode>("item1").initItem(rewards[0].id, rewards[0].count);
        need<ItemNode>("item1").showName();
    }
    closeWith("confirmButton");
    if (!WarTowerManager::hasCoupons(5)) need<Button>("sweep").setKind(Button::Kind::Secondary);
    for (const auto& [button, count] : {std::pair("reset", 1), std::pair("sweep", 5)}) {
        need(button).onTap([this, count] {
            // The manager opens its question about the cost on the scene and not on this dialog,
            // so closing right afterwards doesn't depend on the answer. The next result arrives as
            // a new dialog through the main panel.
            warTower().checkSaoDangBuy(count, m_args.lv);
            close();
        });
    }
}

// The line-up that passed a floor with the lowest fight power (最低战力通关). Players who have passed the floor can try
// to win with even less.
class WarTwoerMinPowerPanel : public Dialog, public WarTowerObserver {
public:
    struct Args {
        int lv = 1;  // the floor
        FIELDS(lv);
    };
    explicit WarTwoerMinPowerPanel(Args args) : m_floor(args.lv) { fileName = "MenuScene/NodeUI/DrumTowerMinPower"; }
    void onGetInfo() override { refresh(); }

protected:
    void initNode() override;

private:
    void refresh();
    void challenge();
    const int m_floor;
};
REGISTER_DIALOG(WarTwoerMinPowerPanel, "SingleDaily.WarTwoerMinPowerPanel");

void WarTwoerMinPowerPanel::initNode() {
    need<Label>("floor").setString(Serialize::format("SingleDaily_TowerMain_1_c", m_floor));
    for (int place = 1; place <= kLineUpSize; ++place) {
        Node& team = need("team" + std::to_string(place));
        auto& card = team.add(create<ArenaHeroView>());
        // refresh() finds the view under this name, so the cards must be created and named before
        // its first call.
        card.setName("card");
        card.setPlacement({});
    }
    need("confirmButton").onTap([this] { challenge(); });
    refresh();
    observe(warTower());
}

void WarTwoerMinPowerPanel::refresh() {
    const auto* record = warTower().getOtherMinPower(m_floor);
    need("record").setVisible(record != nullptr);
    for (int place = 1; place <= kLineUpSize; ++place) {
        // Places count from 1 and card_list() from 0. With three cards in the record, places 1 to
        // 3 are filled and the rest are hidden; without a record all are hidden.
        const bool isTaken = record && place <= record->card_list_size();
        need("team" + std::to_string(place)).setVisible(isTaken);
        if (!isTaken) continue;
        const auto& hero = record->card_list(place - 1);
        need<ArenaHeroView>("team" + std::to_string(place) + ".card")
            .setModel({.id = hero.cardid(), .star = hero.star() * HeroUtil::kPhases, .heroId = hero.cardid()});
    }
    // Set before the early return below, because the button must match the player's progress even
    // if the floor has no record.
    need<Button>("confirmButton").setEnabledLook(warTower().getCurentLv() >= m_floor);
    if (!record) return;
    setPlayerIconNodeImage(need<Sprite>("record.icon"), record->icon(), record->name());
    need<Label>("record.name").setString(record->name());
    need<Label>("record.power").setString(Serialize::format("WarTower_minPower", record->power()));
}

void WarTwoerMinPowerPanel::challenge() {
    if (warTower().getCurentLv() < m_floor) return g_scene->showTipByKey("WarTower_minFirst");
    // The handler holds a copy of the floor instead of a pointer to this dialog, so it doesn't
    // depend on the dialog still being open.
    openDialog<TowerEmbattleHeroPanel>({
        .targetStr = Serialize::format("SingleDaily_MinPower_1_c", m_floor),
        .okStr = Serialize::text("WarTower_fight"),
        .wantsLeast = true,
        .saveHeroCallBack =
            [floor = m_floor](const LineUp& lineUp) {
                warTower().onGetOneFigthRequest(WarTowerManager::Challenge::kRecord, floor, lineUp);
            },
    });
}

// The pack of the war tower (冲塔特权): its daily reward, the higher limits, the remaining days, and the button to buy
// it.
class WarTowerVipBuyPanel : public Dialog, public WarTowerObserver {
public:
    WarTowerVipBuyPanel() { fileName = "MenuScene/NodeUI/DrumTowerHelp"; }
    void onGetInfo() override;

protected:
    void initNode() override;

private:
    void refresh();
    bool m_hasPaid = false;
};
REGISTER_DIALOG(WarTowerVipBuyPanel, "SingleDaily.WarTowerVipBuyPanel");

void WarTowerVipBuyPanel::initNode() {
    need("activation").onTap([] { SdkManager::instance().onApplyBillIDRequest(WarTowerManager::kVipId); });
    need("receive").onTap([] { warTower().onGetVipRewardRequest(); });
    listen(after_recharge, [this](const ShopConfig* product) {
        // Notes a purchase that the manager's data doesn't show yet. A null product counts as the
        // pack, since it can't be ruled out; the flag has no effect until isVip() becomes true.
        m_hasPaid = !warTower().isVip() && (!product || product->id == WarTowerManager::kVipId);
    });
    observe(warTower());
    refresh();
}

void WarTowerVipBuyPanel::onGetInfo() {
    // The order of the conditions matters: isVip() comes first, so the flag survives a
    // notification that arrives before the pack is active. The exchange then clears it, and the
    // tip appears once per purchase.
    if (warTower().isVip() && std::exchange(m_hasPaid, false)) g_scene->showTipByKey("WarTower_bought");
    refresh();
}

void WarTowerVipBuyPanel::refresh() {
    const bool isVip = warTower().isVip(), hasReward = warTower().isHaveVipReward();
    // The same two rows from which WarTowerManager::getLimits() chooses, so the comparison shows
    // the limits that really apply.
    const auto &without = *PlayerKindConfig::find(1), &with = *PlayerKindConfig::find(2);
    need<Label>("days").setString(Serialize::format("WarTower_days", warTower().getVipLeftDay()));
    need("VIPbg.notactive").setVisible(!isVip);
    need("VIPbg.activated").setVisible(isVip);
    need<ItemRow>("VIPbg.rewards").show(WarTowerManager::getVipReward());
    need<Growth>("floors").show(std::to_string(without.progress_max), std::to_string(with.progress_max));
    need<Growth>("helps").show(std::to_string(without.assistant), std::to_string(with.assistant));
    const auto product = ShopConfig::find(WarTowerManager::kVipId);
    need<Button>("activation").setString(Serialize::format("WarTower_activate", product ? product->price : 0));
    // One of the three is visible: activation without the pack, receive while the reward of the
    // day waits, and received after it was taken. This holds because isHaveVipReward() is true
    // only with an active pack.
    need("activation").setVisible(!isVip);
    need("receive").setVisible(hasReward);
    need("received").setVisible(isVip && !hasReward);
}
