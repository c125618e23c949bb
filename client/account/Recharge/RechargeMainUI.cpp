/*
 * Shows the packs on sale and the state of the next rebate. Both are drawn from SystemManager by
 * refresh(), which runs when the dialog is set up and again after each onBuyShopItem(), so the
 * dialog keeps no copy of the numbers. A tap on a price goes through buy() to SdkManager. The view
 * changes only when SystemManager has stored the server's reply and notifies its observers.
 */
#include "Recharge/RechargeMainUI.h"

#include <algorithm>

#include "Elements/Marks.h"
#include "NodeView.h"
#include "Sdk/SdkManager.h"
#include "Serialize.h"
#include "UI/ConfirmPanel.h"
#include "UI/HelpTips.h"
#include "UI/ShowRows.h"
#include "UI/ViewUtil.h"
#include "Util/Number.h"
#include "platform/Art.h"
#include "platform/Widgets.h"
#include "shared/account/ShopConfig.h"

REGISTER_DIALOG(RechargeMainUI, "System.RechargeMainUI");

namespace {

// Reads the reward at the moment of the tap, so a rebate that became ready after the row was drawn
// still leads to the confirmation. Without a ready rebate the request goes out at once.
void buy(int productId) {
    const DiamondBuyReward reward = SystemManager::instance().getCurDiamondBuyReward();
    if (!reward.isReady()) return SdkManager::instance().onApplyBillIDRequest(productId);
    g_scene->openDialog<ConfirmPanel>(
        {.richText = Serialize::format("System_RechargeMainUI_useRebate", reward.multiple),
         .okHandler = [productId] { SdkManager::instance().onApplyBillIDRequest(productId); },
         .okBtnTxt = Serialize::text("System_RechargeMainUI_recharge"),
         .title = Serialize::format("System_RechargeMainUI_rebate", reward.multiple),
         .fileName = "MenuScene/NodeUI/RechargeTips"});
}

class RechargeItem : public NodeView {
public:
    RechargeItem() { fileName = "MenuScene/NodeUI/RechargeItem"; }

    void setModel(const ShopItem& item, int place) {
        constexpr int kHoards = 8;  // there are eight pictures; more expensive packs show more ingots
        const ShopConfig& row = *item.row;
        need<Label>("name").setString(row.name);
        need<Art>("hoard").setArt({"hoard-" + std::to_string(std::min(place, kHoards))});
        need<Label>("tips").setString(Serialize::format("System_RechargeMainUI_bonus", item.bonus));
        need<Button>("price").setString(
            Serialize::format("System_RechargeMainUI_price", Number::formatFloat(row.price, 2)));
        // The handler copies the id, because `item` belongs to the list that refresh() gets by
        // value and the tap comes long after that.
        need("price").onTap([id = row.id] { buy(id); });
        showMarks(item);
    }

private:
    void showMarks(const ShopItem& item) {
        // The count can be negative: with a doubleCount of 1 and three purchases it is -2. Hence
        // the test for more than 0.
        const bool isDouble = item.remainDoubleCount > 0;
        need("triple").setVisible(item.isTriple);
        need("double").setVisible(isDouble);
        if (isDouble)
            need<TextBadge>("double").setString(
                Serialize::format("System_RechargeMainUI_double", item.remainDoubleCount));
        const int cycle = item.row->tripleCount;
        // The round is shown only while no rebate is left and this purchase isn't the triple one
        // itself. `cycle > 0` also protects the division for the bar below.
        const bool isInCycle =
            !item.isTriple && cycle > 0 && SystemManager::instance().getCurDiamondBuyReward().multiple == 0;
        need("cycle").setVisible(isInCycle);
        if (!isInCycle) return;
        // Two purchases in a round of five give 40 percent and the text "2/5".
        need<ProgressBar>("cycle.bar").setPercent(100.f * static_cast<float>(item.cycle) / static_cast<float>(cycle));
        need<Label>("cycle.times").setString(std::to_string(item.cycle) + "/" + std::to_string(cycle));
    }
};

}  // namespace

void RechargeMainUI::initNode() {
    need("vip").onTap([this] {
        g_scene->openDialog("Vip.VipMainPanel");
        close();
    });
    refresh();
    observe(SystemManager::instance());
}

void RechargeMainUI::refresh() {
    refreshDiamondBuyReward();
    showRows<RechargeItem>(need("scrollView"), SystemManager::instance().getShopItemList());
}

void RechargeMainUI::refreshDiamondBuyReward() {
    // With a multiple of 2, a target of 100 and a progress of 60, the tip gets 40 and 2, the label
    // reads "60 / 100" and the bar stands at 60. At 100 the rebate is ready: the label disappears,
    // the bar is full, and tip and medal blink.
    const DiamondBuyReward reward = SystemManager::instance().getCurDiamondBuyReward();
    const bool isReady = reward.isReady(), isOver = reward.multiple == 0;
    // Once the rebates are used up, packs with a tripleCount replace the tip, the help and the bar
    // with the node for triples.
    const bool hasOnlyTriples = isOver && SystemManager::instance().hasHighPhaseBuyReward();
    need("rebate.triples").setVisible(hasOnlyTriples);
    for (const char* name : {"rebate.tip", "rebate.help", "rebate.bar"}) need(name).setVisible(!hasOnlyTriples);
    std::string tip = Serialize::text("System_RechargeMainUI_most");
    if (isReady)
        tip = Serialize::format("System_RechargeMainUI_ready", reward.multiple);
    else if (!isOver)
        tip = Serialize::format("System_RechargeMainUI_until", reward.target - reward.progress, reward.multiple);
    need<Label>("rebate.tip").setRichText(tip);
    ViewUtil::blinkView(need("rebate.tip"), isReady);
    need("rebate.medal").setVisible(!isOver);
    need<TextBadge>("rebate.medal").setString(Serialize::format("System_RechargeMainUI_times", reward.multiple));
    ViewUtil::blinkView(need("rebate.medal"), isReady);
    need("rebate.progress").setVisible(!isReady && !hasOnlyTriples);
    need<Label>("rebate.progress")
        .setString(isOver ? "MAX" : std::to_string(reward.progress) + " / " + std::to_string(reward.target));
    // Without a rebate left the target is 0, so `isOver` must be tested before the division.
    need<ProgressBar>("rebate.bar")
        .setPercent(isOver || isReady ? 100
                                      : 100 * static_cast<float>(reward.progress) / static_cast<float>(reward.target));
    HelpTips::explainOnTap(need("rebate.help"),
                           isOver ? Serialize::text("System_RechargeMainUI_helpMost")
                                  : Serialize::format("System_RechargeMainUI_help", reward.multiple, reward.multiple));
}
