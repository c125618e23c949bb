/*
 * The start time of each card, kept by card id in the queue model, is what the remaining days are
 * worked out from. Server messages arrive in setCurNum(), which stores start times and card
 * states; a card model reads its own start back through getCurNum(). The page draws the cards from
 * these models and passes a tap to requestPickUp(), which either starts a purchase or takes the
 * day's reward.
 */
#include <algorithm>

#include "Activity/ActivityBaseUI.h"
#include "Player/GamePlayer.h"
#include "Sdk/SdkManager.h"
#include "Serialize.h"
#include "Util/FindIn.h"
#include "Util/TimeText.h"
#include "platform/Widgets.h"
#include "proto/Activity.pb.h"
#include "shared/activities/QueueTables.h"

// The monthly cards (会员卡). The player buys a card and can then take diamonds each day. The card's button buys the
// card or takes today's diamonds.

namespace {

class ActMonthlyCardModel : public ActivityRowModel<MonthlyCardConfig> {
public:
    using ActivityRowModel::ActivityRowModel;
    const MonthlyCardConfig& getConfig() const { return m_row; }
    bool isReached() const override { return getLeftDays() > 0; }
    bool requestPickUp() override;
    // Remaining days including today, by the calendar of the server.
    int64_t getLeftDays() const;
    // The remaining days for the screen, in periods of 24 hours since the card began.
    int64_t getShownDays() const { return std::max<int64_t>(m_row.days - getFormatDtime(now() - start()).days, 0); }

private:
    static int64_t now() { return serverTime(); }
    // 0 stands for a card with no known start, and getLeftDays() turns it into no days left.
    int64_t start() const { return getQueue().getCurNum(getId()).value_or(0); }
};

int64_t ActMonthlyCardModel::getLeftDays() const {
    // In seconds. The start time of a new card can be a little ahead of the client's clock.
    constexpr int64_t kClockError = 300;
    if (start() <= 0 || start() > now() + kClockError) return 0;
    // The day of purchase counts in full, so a card of 30 days has 30 left on that day. The upper
    // limit is needed when the start lies just ahead of the clock and across midnight: the
    // difference is then -1, and 31 is cut back to 30.
    return std::clamp<int64_t>(m_row.days - (serverDay(now()) - serverDay(start())), 0, m_row.days);
}

bool ActMonthlyCardModel::requestPickUp() {
    // A locked card has nothing to take, so the request becomes a purchase of the card's product.
    // True is returned as soon as the purchase has been asked for, not when it is complete.
    if (!isLocked()) return ActivityRowModel::requestPickUp();
    SdkManager::instance().onApplyBillIDRequest(m_row.product);
    return true;
}

class ActMonthlyCardQueueModel : public ActivityQueueBaseModel {
public:
    using ActivityQueueBaseModel::ActivityQueueBaseModel;
    void initRows() override { addRows<ActMonthlyCardModel, MonthlyCardConfig>(); }
    void setCurNum(const ActivityInfo& info) override;
    std::optional<int64_t> getCurNum(int card) const override;  // start time of the card
    std::optional<bool> getAllObjectState() const override { return getStateOrMore(); }
    std::string getUITypeName(int) const override { return "Activity.ActivityMonthlyCardUI"; }

private:
    std::map<int, int64_t> m_starts;  // by card id
};
const QueueActivity<ActMonthlyCardQueueModel> monthlyCard("MonthlyCard");

void ActMonthlyCardQueueModel::setCurNum(const ActivityInfo& info) {
    // This message reports one bought card, so it sets a single start time and leaves the other
    // cards alone. The list handled below replaces everything.
    if (const auto* bought = info.as<msg::msgs12024>()) m_starts[bought->type_id()] = bought->start_time();
    const auto* reply = info.as<msg::msgs12023>();
    if (!reply) return;
    m_starts.clear();
    // All cards are locked again before the list is read; otherwise a card marked as completed
    // earlier would keep that state when the new list no longer says so.
    for (const auto& [id, card] : getAllObjects()) card->setState(ActObjectState::kLocked);
    for (const msg::msgrebate& entry : reply->activity_list()) {
        m_starts[entry.id()] = entry.start_time();
        ActivityBaseModel* card = getObject(entry.id());
        // An entry without a matching card still leaves its start time in the map; just the state
        // is skipped.
        if (card && entry.is_reward()) card->setState(ActObjectState::kCompleted);
    }
}

std::optional<int64_t> ActMonthlyCardQueueModel::getCurNum(int card) const {
    // An id below 1 reads the first card, so 0 gives the same result as 1.
    return valueIn(m_starts, std::max(card, 1));
}

}  // namespace

// ---------------------------------------------------------------- page

class ActivityMonthlyCardUI : public ActivityBaseUI {
public:
    explicit ActivityMonthlyCardUI(Args args) : ActivityBaseUI(args, "MenuScene/NodeUI/ActivityCard") {}
    void refresh() override;
    void onPickupActReward(int activityId, int rowId) override;

protected:
    void initNode() override;

private:
    Node* nodeOf(int card) const { return find("cards.card" + std::to_string(card)); }
    static void show(Node& node, const ActMonthlyCardModel& card);
};
REGISTER_VIEW(ActivityMonthlyCardUI, "Activity.ActivityMonthlyCardUI");

void ActivityMonthlyCardUI::initNode() {
    // The layout decides how many cards get a handler: ids count up from 1, and the first missing
    // node ends the loop, so the numbering must have no gap.
    for (int id = 1; const Node* node = nodeOf(id); ++id) {
        node->need("button").onTap([this, id] {
            const auto* model = activity<ActMonthlyCardQueueModel>();
            if (ActivityBaseModel* card = model ? model->getObject(id) : nullptr) card->requestPickUp();
        });
    }
}

void ActivityMonthlyCardUI::refresh() {
    ActivityBaseUI::refresh();
    const auto* model = activity<ActMonthlyCardQueueModel>();
    if (!model) return;
    for (const auto& [id, card] : model->getAllObjects()) {
        // The cast holds because initRows() fills this queue with ActMonthlyCardModel rows. A card
        // without a node in the layout is skipped.
        if (Node* node = nodeOf(id)) show(*node, static_cast<const ActMonthlyCardModel&>(*card));
    }
}

void ActivityMonthlyCardUI::show(Node& node, const ActMonthlyCardModel& card) {
    const MonthlyCardConfig& config = card.getConfig();
    // Three looks follow from the card's state: a locked card has a button with the price, a
    // running one has a button to take the diamonds, and a completed one has the text in place of
    // the button.
    const bool isRunning = !card.isLocked();
    node.need<Label>("condition").setString(config.desc);
    node.need<Label>("cardtext").setString(config.context);
    node.need("rays").setVisible(isRunning);
    node.need("tianshu").setVisible(isRunning);
    node.need<Label>("tianshu").setRichText(Serialize::format("Activity_daysLeft", card.getShownDays()));
    auto& button = node.need<Button>("button");
    button.setVisible(!card.isCompleted());
    button.setKind(isRunning ? Button::Kind::Primary : Button::Kind::Secondary);
    button.setString(isRunning ? Serialize::text("activity_MonthlyCard_1")
                               : Serialize::format("Vip_price", std::to_string(config.price)));
    node.need("pickuptext").setVisible(card.isCompleted());
}

void ActivityMonthlyCardUI::onPickupActReward(int activityId, int rowId) {
    const auto* model = activity<ActMonthlyCardQueueModel>();
    // A pick-up in another activity gives null here; without the test of the id, its row number
    // could match one of the cards and show the wrong reward.
    const ActivityBaseModel* card = model && activityId == m_args.activityId ? model->getObject(rowId) : nullptr;
    if (!card) return;
    g_scene->showReward(card->getRewardList());
    refresh();
}
