/*
 * Shows the two daily offers and sends the player's choice to the server. The panel keeps no state
 * of its own: refresh() draws everything from the data in TowerManager. A tap on a claim button
 * goes through claim(), which sends a request, and the manager stores the reply and notifies its
 * observers, which brings control back to refresh().
 */
#include "Dialog.h"
#include "Item/ItemRow.h"
#include "Player/GamePlayer.h"
#include "RiverTower/TowerManager.h"
#include "Serialize.h"
#include "platform/Theme.h"
#include "platform/Widgets.h"

// The daily reward of the river tower (每日奖励). It depends on how many floors the player had passed by the end of
// yesterday. He takes either the free reward or a larger one for diamonds.
class TowerDayRewardPanel : public Dialog, public TowerObserver {
public:
    TowerDayRewardPanel() { fileName = "MenuScene/NodeUI/TowerReward"; }

    void onGetDayReward() override { refresh(); }
    void onGetTowerInfo() override { refresh(); }

protected:
    void initNode() override;

private:
    void refresh();
    static void claim(SingleTowerDayRewardState kind);
};
REGISTER_DIALOG(TowerDayRewardPanel, "SingleDaily.TowerDayRewardPanel");

void TowerDayRewardPanel::initNode() {
    // The number of the enum value is part of the node's name, here and in refresh(), so the
    // values must keep matching the layout.
    for (const auto kind : {SingleTowerDayRewardState::kFreeReward, SingleTowerDayRewardState::kMoneyReward})
        need("offers.offer" + std::to_string(static_cast<int>(kind)) + ".claim").onTap([kind] { claim(kind); });
    refresh();
    observe(TowerManager::instance());
}

void TowerDayRewardPanel::refresh() {
    const GameTowerData& tower = TowerManager::instance().getTowerData();
    const DayRewardConfig* day = tower.getDayReward();
    need("empty").setVisible(!day);
    need("offers").setVisible(day);
    // Without a reward row only the "empty" node is visible, and the code below would read through
    // a null pointer.
    if (!day) return;
    need<Label>("offers.floor").setString(Serialize::format("SingleDaily_DayReward_1", tower.getYesterdayLevel()));
    const auto show = [&](SingleTowerDayRewardState kind, const RewardList& rewards) {
        Node& offer = need("offers.offer" + std::to_string(static_cast<int>(kind)));
        offer.need<ItemRow>("rewards").show(rewards);
        // The offer that was taken swaps its button for the "taken" mark. The other offer keeps
        // its button, which looks disabled once isCanReward() is false.
        offer.need("claim").setVisible(tower.getIsReceiver() != kind);
        offer.need<Button>("claim").setEnabledLook(tower.isCanReward());
        offer.need("taken").setVisible(tower.getIsReceiver() == kind);
    };
    show(SingleTowerDayRewardState::kFreeReward, rewardsOf(day->reward));
    show(SingleTowerDayRewardState::kMoneyReward, rewardsOf(day->moneyreward));
    need<Button>("offers.offer2.claim").setPrice(Theme::drawing("ingot"), std::to_string(day->money));
}

void TowerDayRewardPanel::claim(SingleTowerDayRewardState kind) {
    const GameTowerData& tower = TowerManager::instance().getTowerData();
    if (!tower.isCanReward()) return g_scene->showTipByKey("SingleDaily_DayReward_2");
    if (kind == SingleTowerDayRewardState::kFreeReward) return TowerManager::instance().onGetDayRewardRequest(kind);
    // The request goes out from okHandler, not from here. `check` fetches the tower data anew, so
    // it sees a change that happened after the test above.
    GamePlayer::instance().costDiamond({.cost = tower.getDayReward()->money,
                                        .okHandler = [kind] { TowerManager::instance().onGetDayRewardRequest(kind); },
                                        .desc = Serialize::text("SingleDaily_DayReward_3"),
                                        .check = [] { return TowerManager::instance().getTowerData().isCanReward(); }});
}
