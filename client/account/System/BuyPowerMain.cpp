/*
 * Shows the price of the next stamina purchase, how many purchases are left and the current
 * stamina, and sends the purchase request on tap. The tap itself changes no label; a changed
 * player attribute redraws all three through refresh().
 */
#include "Dialog.h"
#include "Player/GamePlayer.h"
#include "Serialize.h"
#include "System/SystemManager.h"
#include "System/VigorConfig.h"
#include "platform/Label.h"

// Buying stamina.
class BuyPowerMain : public Dialog, public PlayerObserver {
public:
    BuyPowerMain() { fileName = "MenuScene/NodeUI/BuyPowerMain"; }
    void onPlayerAttrChanged(PlayerAttr, int64_t, int64_t) override { refresh(); }

protected:
    void initNode() override;

private:
    void refresh();
};
REGISTER_DIALOG(BuyPowerMain, "System.BuyPowerMain");

void BuyPowerMain::initNode() {
    need("buy").onTap([] {
        const auto& prices = VigorConfig::rows();
        const size_t bought = static_cast<size_t>(GamePlayer::instance().getPowBuyTime());
        // The bounds check comes first, so no row is read once every purchase of the table is
        // used.
        if (bought < prices.size() && GamePlayer::instance().checkDiamond(prices[bought].diamond))
            SystemManager::instance().onBuyPowerRequest();
    });
    refresh();
    observe(GamePlayer::instance());
}

void BuyPowerMain::refresh() {
    const auto& prices = VigorConfig::rows();
    const int most = static_cast<int>(prices.size()), bought = std::min(GamePlayer::instance().getPowBuyTime(), most);
    // With 3 rows and 3 purchases made, min(3, 2) keeps the last row's price on display. An empty
    // table gives 0 without reading a row.
    const int next = prices.empty() ? 0 : prices[static_cast<size_t>(std::min(bought, most - 1))].diamond;
    need<Label>("cost").setString(std::to_string(next));
    need<Label>("times").setString(Serialize::format("System_BuyPowerMain_times", most - bought, most));
    need<Label>("power").setString(std::to_string(GamePlayer::instance().getPower()) + "/" +
                                   std::to_string(GamePlayer::kMaxPower));
}
