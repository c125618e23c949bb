/*
 * Runs a draw on a prize wheel from the tap on a button to the panel with the prizes.
 * startPrizeDraw() checks the limit and may ask about the cost, sendDraw() sends the request and
 * goes from Resting to Asking, and onActivityPrizeDraw() goes to Landing while the light runs to
 * the won places. showPrizes() returns to Resting and opens the reward panel, whose button leads
 * back to startPrizeDraw(). A draw that is refused, times out or is left also ends in rest(),
 * which resets the timer, the light and the running flag together.
 */
#include "Draws/ActivityPrizeDrawUI.h"

#include "Draws/ActivityPrizeDrawRewardPanel.h"
#include "Draws/PrizeWheel.h"
#include "Elements/Rows.h"
#include "Item/Balance.h"
#include "Item/ItemNodes.h"
#include "Item/ItemUtil.h"
#include "Net/Socket.h"
#include "Serialize.h"
#include "Store/GeneralStorePanel.h"
#include "UI/HelpTips.h"
#include "UI/RunningLight.h"
#include "Util/NodeUtil.h"
#include "platform/Widgets.h"

REGISTER_VIEW(ActivityPrizeDrawUI, "NewActivity.ActivityPrizeDrawUI");

namespace {
constexpr int kNoDrawsLeft = 11510, kKeyStore = 3;
// Name of the timer that limits the wait for a reply, needed to remove it again.
constexpr const char* kPatience = "patience";

const char* nameOf(bool isMulti) { return isMulti ? "button2" : "button1"; }
}  // namespace

ActivityPrizeDrawUI::ActivityPrizeDrawUI(Args args) : ActivityPage(args) {
    const auto* model = activity<WheelActivity>();
    // The page can be created without the activity's object; it then uses the default layout.
    fileName = model ? model->getCSFileName(args.tab) : DrawInfoConfig::kLayout;
}

void ActivityPrizeDrawUI::initNode() {
    for (const bool isMulti : {false, true}) need(nameOf(isMulti)).onTap([this, isMulti] { startPrizeDraw(isMulti); });
    auto& skip = need<CheckBox>("weigouxuan");
    skip.setHandler([this, &skip](bool isSelected) {
        // Undoes a tap during a draw, because the box is read twice: when the request may start
        // the light, and when the reply decides whether the light must land.
        if (m_state != State::Resting) skip.setSelected(!isSelected);
    });
    if (Node* gift = find("gift"))
        gift->onTap([] { g_scene->openDialog<GeneralStorePanel>({.storeType = kKeyStore}); });
    const auto* model = activity<WheelActivity>();
    if (!model) return;
    if (auto* title = find<Label>("act_title")) title->setString(model->getName());
    if (auto* time = find<Label>("time")) time->setString(model->getPeriod());
    need<Purse>("purse").show({getMoney(), 0});
    need<PrizeWheel>("wheel").show(model->getPrizes());
    HelpTips::explainOnTap(need("help"), model->getHelpTips());
}

void ActivityPrizeDrawUI::onEnter() {
    ActivityPage::onEnter();
    observe(DepotManager::instance());
    observe(GamePlayer::instance());
    // If the connection is lost or the activity ends, the page stops waiting for the result of the draw.
    listen(connect_lost, [this] {
        // In Landing the result is already known, so the animation goes on.
        if (m_state == State::Asking) rest();
    });
    listen(activity_state_changed, [this] {
        if (m_state == State::Asking && !activity()) rest();
    });
    if (auto* model = activity<WheelActivity>()) observe(model->draws());
}

void ActivityPrizeDrawUI::onExit() {
    if (m_state != State::Resting) rest();
    ActivityPage::onExit();
}

// ---------------------------------------------------------------- costs and remaining draws

void ActivityPrizeDrawUI::refresh() {
    // The code below dereferences the activity, so the refresh must stop here if it is over.
    if (isOver()) {
        for (const bool isMulti : {false, true}) need<Button>(nameOf(isMulti)).setEnabledLook(false);
        return;
    }
    refreshFacts();
    refreshButton(false);
    refreshButton(true);
}

void ActivityPrizeDrawUI::refreshFacts() {
    // Needs an ActivityPrizeDraw, so a page for another kind of wheel has to override this
    // function.
    const auto& model = *activity<ActivityPrizeDraw>();
    const DrawInfoConfig& info = model.getInfo();
    need<Fact>("eatnum").setValue(std::to_string(model.getUsedKeyItemNum()));
    auto& first = need<Fact>("shengyunum");
    if (!info.useResource && info.sourceCostNum == 0) {  // each draw costs a ticket
        first.need<Label>("caption").setString(ItemUtil::getName(info.keyItemId));
        first.setValue(std::to_string(DepotManager::instance().getItemCount(info.keyItemId)));
        need<Label>("huodongnum.caption").setString(Serialize::text("Draw_ticketCost"));
        return need<Fact>("huodongnum").setValue(std::to_string(info.price));
    }
    // Wheels with useResource show the free draws that are left. The others show how much of the
    // source item must be spent and how many keys that brings.
    if (info.useResource) {
        const int free = model.getLeftFreeTimes();
        first.setValue(std::to_string(free));
        first.setValueColor(free > 0 ? "A7" : "New11");
    } else {
        first.need<Label>("caption").setString(
            Serialize::format("Draw_source", info.sourceCostNum, ItemUtil::getName(info.sourceItemId)));
        first.setValue(Serialize::format("Draw_gain", info.sourceGainNum));
    }
    need<Label>("huodongnum.caption").setString(Serialize::text(info.useResource ? "Draw_today" : "Draw_gained"));
    need<Fact>("huodongnum").setValue(model.getCurKeyItemNumDescr());
}

void ActivityPrizeDrawUI::refreshButton(bool isMulti) {
    const RewardItem cost = getCost(isMulti);
    auto& button = need<Button>(nameOf(isMulti));
    const bool isFree = cost.count == 0;
    button.setString(buttonText(drawsOf(typeOf(isMulti)), isFree));
    showPrice(button, cost);
    button.setEnabledLook(getCost(false).count == 0 || canDraw(isMulti));
    refreshRedDot(button, isFree);
}

bool ActivityPrizeDrawUI::canDraw(bool isMulti) const {
    const auto* model = activity<WheelActivity>();
    return model && model->checkHasLeftTimes(drawsOf(typeOf(isMulti))) && isPayable(getCost(isMulti));
}

std::string ActivityPrizeDrawUI::buttonText(int draws, bool isFree) const {
    return Serialize::format(isFree ? "Draw_free" : "Draw_times", draws);
}

std::string ActivityPrizeDrawUI::againText(int draws) const {
    return Serialize::format(activity<ActivityPrizeDraw>()->getInfo().useResource ? "Draw_again" : "Draw_use", draws);
}

// ---------------------------------------------------------------- drawing

CostConfirmPanel::Args ActivityPrizeDrawUI::getQuestion(bool isMulti) const {
    const auto& model = *activity<ActivityPrizeDraw>();
    const int draws = drawsOf(typeOf(isMulti));
    if (!model.getInfo().asksFirst) return {};
    // The key differs by activity and number of draws: five draws on activity 7 give
    // "Activity7shuaxin5".
    return {.desc = Serialize::format("Draw_question", draws),
            .notips = "Activity" + std::to_string(model.getId()) + "shuaxin" + std::to_string(draws)};
}

bool ActivityPrizeDrawUI::startPrizeDraw(bool isMulti) {
    if (m_state != State::Resting || refuseOver()) return false;
    if (!activity<WheelActivity>()->checkHasLeftTimes(drawsOf(typeOf(isMulti)))) {
        g_scene->handleErrorCode(kNoDrawsLeft);
        return false;
    }
    const RewardItem cost = getCost(isMulti);
    CostConfirmPanel::Args question = cost.count > 0 ? getQuestion(isMulti) : CostConfirmPanel::Args();
    if (question.desc.empty()) return sendDraw(isMulti);
    question.cost = cost.count;
    question.costId = cost.id;
    question.check = makeOfferCheck();
    // The player may answer much later, so sendDraw() checks the state, the activity and the money
    // again.
    question.okHandler = [this, isMulti] { sendDraw(isMulti); };
    g_scene->openDialog<CostConfirmPanel>(std::move(question));
    // True here means that the question was opened; no request has been sent yet.
    return true;
}

bool ActivityPrizeDrawUI::sendDraw(bool isMulti) {
    constexpr float kLongest = 560;
    auto* model = activity<WheelActivity>();
    if (m_state != State::Resting || !model || !model->isUpdating()) return false;
    if (const RewardItem cost = getCost(isMulti); cost.count > 0 && !canPay({cost}, "Draw_lacks")) return false;
    m_isMulti = isMulti;
    // The state must be set before the request goes out, as the handlers for the reply and for
    // connect_lost do nothing in other states.
    m_state = State::Asking;
    setIsRunning(true);
    if (!need<CheckBox>("weigouxuan").isSelected()) need<PrizeWheel>("wheel").light().start();
    setTimer(
        kLongest,
        [this] {
            rest();
            g_scene->showTipByKey("act_tip_network_bad");
        },
        kPatience);
    model->onActivityPrizeDrawRequest(typeOf(isMulti));
    // Without a connection no reply will come, so the page gives up at once and does not wait for
    // the timer.
    if (!Socket::instance().isConnected()) rest();
    return true;
}

void ActivityPrizeDrawUI::onActivityPrizeDraw(int, const PrizeDraw* draw) {
    // Drops late replies, such as one that arrives after the timer has ended the wait, and null
    // draws caused by another wheel's request.
    if (m_state != State::Asking) return;
    if (!draw) return rest();
    // The reply is here, so the timer must not end the draw while the light is landing.
    removeTimer(kPatience);
    m_state = State::Landing;
    refresh();
    if (need<CheckBox>("weigouxuan").isSelected()) return showPrizes(draw->prizes);
    // Copies the prizes, since `draw` points to a local variable of the model's reply handler,
    // which may be gone when the light has landed.
    need<PrizeWheel>("wheel").light().land(draw->places, [this, prizes = draw->prizes] { showPrizes(prizes); });
}

void ActivityPrizeDrawUI::rest() {
    m_state = State::Resting;
    removeTimer(kPatience);
    need<PrizeWheel>("wheel").light().stop();
    setIsRunning(false);
    refresh();
}

void ActivityPrizeDrawUI::showPrizes(const RewardList& prizes) {
    // Must come before the panel opens: its button calls startPrizeDraw(), which refuses unless
    // the page is Resting.
    rest();
    if (prizes.empty()) return;
    if (!activity<WheelActivity>()) return g_scene->showReward(prizes);  // the activity has ended during the draw
    // Offers a single draw if the player has too few keys for several, or not enough draws left today.
    const bool isMulti = m_isMulti && canDraw(true);
    g_scene->openDialog<ActivityPrizeDrawRewardPanel>(
        {.itemList = prizes,
         .againText = againText(drawsOf(typeOf(isMulti))),
         .againCost = getCost(isMulti),
         .canAgain = canDraw(isMulti),
         .again = [page = std::weak_ptr(shared_from_this()), this, isMulti] {
             // The pointer from lock() lives until the call returns, so the page cannot be
             // destroyed in the middle of it. If the page is already gone, the result is false and
             // the panel stays open.
             return page.lock() && startPrizeDraw(isMulti);
         }});
}
