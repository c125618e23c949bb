/*
 * Shows the refining degree of a treasure beside the next one, and sends the request to refine it.
 * The table row for the item and its present degree gives the costs and the progress needed;
 * drawing and tapping each look it up anew. The check box "zidong" affects both: it puts a diamond
 * price on the button and lets missing stones pass if there are enough diamonds. The bar remembers
 * which treasure and degree it showed last, to choose between a jump and a movement.
 */
#include "Treasures/FabaoCultivateJingLianView.h"

#include <algorithm>

#include "Elements/Backgrounds.h"
#include "Item/Balance.h"
#include "Metadatas/ArgConfig.h"
#include "Serialize.h"
#include "Store/GeneralStorePanel.h"
#include "UI/ConfirmPanel.h"
#include "platform/Audio.h"
#include "platform/Label.h"
#include "platform/Layout.h"
#include "platform/Widgets.h"
#include "shared/items/ItemIds.h"
#include "shared/items/StoreTypes.h"

namespace {

bool isRefined(const Fabao& fabao) {
    return fabao.getJinglianDegree() >= FabaoUtil::getFabaoMaxRefineDegree(fabao.getItemId());
}

int64_t getStonePrice() { return static_cast<int64_t>(ArgConfig::getNumber("one_refinery_price")); }
int64_t getMissing(const RewardItem& stones) {
    // Never negative: with 10 stones needed, 4 in stock give 6 missing, and 12 in stock give 0.
    return std::max<int64_t>(0, stones.count - DepotManager::instance().getItemOrResCount(stones.id));
}

void openStore() { g_scene->openDialog<GeneralStorePanel>({.storeType = static_cast<int>(StoreType::kFabao)}); }

// Asks whether each refining may buy its missing stones with diamonds.
class FabaoJinglianAutoBuyMaterialHintPanel : public ConfirmPanel {
public:
    explicit FabaoJinglianAutoBuyMaterialHintPanel(Args args) : ConfirmPanel(std::move(args)) {
        // Replaces any text from the caller, while the other arguments, such as the handler for
        // the confirmation, pass through.
        m_args.text = Serialize::format("fabao_autoBuy_ask", getStonePrice());
    }
};
REGISTER_DIALOG(FabaoJinglianAutoBuyMaterialHintPanel, "Fabao.FabaoJinglianAutoBuyMaterialHintPanel");

}  // namespace

void FabaoCultivateJingLianView::initNode() {
    need("jinglianbutton").onTap([this] { refine(); });
    need("buy").onTap(openStore);
    need<CheckBox>("zidong").setHandler([this](bool isOn) {
        // askToBuy takes the mark away again at once, so the refresh that follows still draws the
        // page without a diamond price.
        if (isOn) askToBuy();
        refresh();
    });
}

void FabaoCultivateJingLianView::onEnter() {
    FabaoTabNode::onEnter();
    observe(FabaoManager::instance());
    observe(DepotManager::instance());
}

FabaoTabNode::Figure FabaoCultivateJingLianView::setFabao(const Fabao& fabao) {
    const int itemId = fabao.getItemId(), degree = fabao.getJinglianDegree();
    // Both columns use the treasure's present star level, so they differ by degree alone.
    const auto textsOf = [&fabao](int at) {
        return getAttrTexts(FabaoUtil::getJinglianAttributeList(fabao.getItemId(), at, fabao.getStarLevel()));
    };
    const bool isLast = isRefined(fabao);
    const auto now = textsOf(degree);
    need<Shine>("ground").setQuality(ItemUtil::getQuality(itemId));
    need<Label>("before.strengthen").setString("+" + std::to_string(degree));
    showAttributeLines(need("before"), now);
    need<Label>("after.strengthen")
        .setString(isLast ? Serialize::text("equip_AscendNode_2_c") : "+" + std::to_string(degree + 1));
    showAttributeLines(need("after"), isLast ? std::vector<AttrText>() : textsOf(degree + 1));
    for (const char* cost : {"money", "item1"}) need(cost).setVisible(!isLast);
    need<Button>("jinglianbutton").setEnabledLook(!isLast);
    // The row of the present degree describes the way to the next one. There is none at the last
    // degree, and everything that reads the row must allow for null.
    const auto row = isLast ? nullptr : MagicWeaponRefineConfig::of(itemId, degree);
    showProgress(fabao, row ? row->progress : 0);
    if (row) {
        // The order in the table matters: stones come first, gold second. The method refine reads
        // them the same way.
        need<Cost>("item1").show(row->cost.at(0));
        need<Cost>("money").show(row->cost.at(1));
    }
    const bool buys = row && need<CheckBox>("zidong").isSelected();
    // With 6 stones missing at a price of 20, the button shows 120 diamonds. The price is 0 if the
    // box is off, nothing is missing or there is no row.
    showPrice(need<Button>("jinglianbutton"),
              {ItemId::kDiamond, buys ? getMissing(row->cost.at(0)) * getStonePrice() : 0});
    return {degree, now.size()};
}

// When the progress of the shown treasure changes, the bar moves to the new value. If the treasure has reached the next
// degree, the bar starts again from the left.
void FabaoCultivateJingLianView::showProgress(const Fabao& fabao, int full) {
    const int progress = fabao.getJinglianProgress();
    need<Label>("lucky.completionnumber").setString(std::to_string(progress) + "/" + std::to_string(full));
    // A full value of 0 stands for a treasure without a next step: the bar is then full, and the
    // division by zero is avoided. Otherwise 30 of 120 gives 25.
    const float percent = full > 0 ? 100 * static_cast<float>(progress) / static_cast<float>(full) : 100;
    auto& bar = need<ProgressBar>("lucky.completionbar");
    // For another treasure the bar jumps to its value, so runTo has no way to go. With the same
    // treasure and degree it moves on from where it stands.
    if (fabao.getUid() != m_barUid)
        bar.setPercent(percent);
    else if (fabao.getJinglianDegree() != m_barDegree)
        bar.setPercent(0);
    bar.runTo(percent);
    // Stored only after the comparisons above, which need the values of the last drawing.
    m_barUid = fabao.getUid();
    m_barDegree = fabao.getJinglianDegree();
}

// The check box stays off until the player has confirmed the question.
void FabaoCultivateJingLianView::askToBuy() {
    auto& mark = need<CheckBox>("zidong");
    mark.setSelected(false);
    // Closing the question without confirming leaves the box off. The handler keeps a reference to
    // the check box, so that node must still exist when the player confirms.
    m_panel.openDialog<FabaoJinglianAutoBuyMaterialHintPanel>({.okHandler = [this, &mark] {
        mark.setSelected(true);
        refresh();
    }});
}

// Returns true if the player has enough refining stones, or if automatic buying (自动购买) is on and he has enough
// diamonds for the missing ones. Otherwise opens the shop or the recharge dialog.
bool FabaoCultivateJingLianView::checkStones(const RewardItem& stones) {
    const int64_t missing = getMissing(stones);
    if (missing == 0) return true;
    if (!need<CheckBox>("zidong").isSelected()) {
        openStore();
        return false;
    }
    // Having exactly the needed amount is enough. Nothing is bought here; the method only decides
    // whether refining may go ahead.
    if (GamePlayer::instance().getDiamond() >= missing * getStonePrice()) return true;
    g_scene->openDialog("System.RechargeMainUI");
    return false;
}

void FabaoCultivateJingLianView::refine() {
    const Fabao* fabao = getFabao();
    const auto row = fabao ? MagicWeaponRefineConfig::of(fabao->getItemId(), fabao->getJinglianDegree()) : nullptr;
    // Without a treasure the row is null too, so testing the row first also protects the access to
    // *fabao.
    if (!row || !canGrow(isRefined(*fabao), "fabao_refine_top", row->need_level)) return;
    const RewardItem stones = row->cost.at(0), gold = row->cost.at(1);
    // Gold is tested first, so a lack of it ends the tap before checkStones can open the shop or
    // the recharge dialog.
    if (!canPay({gold}) || !checkStones(stones)) return;
    // The sound accompanies the request, not its result.
    Audio::playEffect("Recruit_Change.mp3");
    FabaoManager::instance().onRefineFabaoRequest(fabao->getUid(), 1);
}

void FabaoCultivateJingLianView::onFabaoRefineSuccessful(int64_t uid, int progress) {
    // The answer can arrive after the player has left the page or chosen another treasure; then
    // there is no animation and no message.
    if (!isShown() || uid != m_panel.getChosenUid()) return;
    Layout::play(*this, "leap");
    tell(Serialize::format("fabao_refine_done", progress));
}
