/*
 * Shows what a purchase of stamina brings and costs and how many are left today, and sends the
 * request when the player taps buy. The numbers are drawn once on opening and again whenever
 * GamePlayer reports a changed attribute.
 */
#include "Dialog.h"
#include "Player/GamePlayer.h"
#include "Recharge/SystemManager.h"
#include "Serialize.h"
#include "UI/ConfirmPanel.h"
#include "platform/Label.h"

// The dialog in which the player buys stamina (购买军令).
class BuyPowerMain : public Dialog, public PlayerObserver {
public:
    BuyPowerMain() {
        fileName = "MenuScene/NodeUI/BuyVigorTips";
        isQuickExit = true;
    }
    // The arguments are ignored: any changed attribute redraws all labels.
    void onPlayerAttrChanged(PlayerAttr, int64_t, int64_t) override { refresh(); }

protected:
    void initNode() override;

private:
    void refresh();
};
REGISTER_DIALOG(BuyPowerMain, "System.BuyPowerMain");

void BuyPowerMain::initNode() {
    closeOnTap(*this, "cancel");
    closeOnTap(*this, "buy", [] { SystemManager::instance().onBuyPowerRequest(); });
    refresh();
    observe(GamePlayer::instance());
}

void BuyPowerMain::refresh() {
    const SystemManager& system = SystemManager::instance();
    const GamePlayer& player = GamePlayer::instance();
    // The limit at 0 prevents a negative number if more purchases are counted than the maximum
    // allows.
    const int max = SystemManager::getMaxBuyPowerTimes(), left = std::max(max - player.getPowBuyTime(), 0);
    need<Label>("gain").setString("+" + std::to_string(SystemManager::kBuyPowerPerTime));
    need<Label>("power").setString(std::to_string(player.getPower()) + "/" + std::to_string(GamePlayer::kMaxPower));
    // A cost of 0 shows the word for free instead of a number.
    need<Label>("cost").setString(system.getBuyPowerDiamondCost() > 0 ? std::to_string(system.getBuyPowerDiamondCost())
                                                                      : Serialize::text("System_free"));
    need<Label>("times").setString(Serialize::format("System_BuyPowerMain_times", left, max));
}
