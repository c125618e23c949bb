/*
 * A count of taken rewards and one flag for today make up the whole sign-in state, and the model
 * class holds both. The info reply sets them. A tap on the current day's cell sends the claim, and
 * its reply moves the count forward, works out the gains from the client's tables and shows them.
 * The page keeps no state of its own: refresh() reads the model and redraws the day cells and the
 * row of boxes, which both rely on the order of the rows in the box table.
 */
#include <algorithm>
#include <map>

#include "Elements/Marks.h"
#include "Gifts/GiftPage.h"
#include "Item/ItemNode.h"
#include "Net/Socket.h"
#include "Rewards/CommonBox.h"
#include "Scene.h"
#include "Serialize.h"
#include "Util/FindIn.h"
#include "Vip/VipManager.h"
#include "platform/Label.h"
#include "proto/Activity.pb.h"
#include "shared/activities/RechargeTables.h"

// The daily sign-in (每日签到). Each day, the player takes the next of thirty rewards. On some days he also gets a box.

namespace {

class ActivityDailySignIn : public ActivityBase {
public:
    explicit ActivityDailySignIn(int id) : ActivityBase(id) {
        listenReply(&ActivityDailySignIn::onGetActivityInfoReply);
        listenReply(&ActivityDailySignIn::onRewardSignInReply);
    }
    std::string getUITypeName(int) const override { return "NewActivity.DailySignTabNode"; }
    // Asks about m_days + 1 because that is the one day isCanReward() can accept.
    std::optional<bool> getAllObjectState() const override { return isUpdating() && isCanReward(m_days + 1); }
    void onGetActivityInfoRequest(int) override { Socket::instance().send<msg::msgc12025>(ownId()); }
    void onRewardSignInRequest() { Socket::instance().sendAndLock<msg::msgc12026>(ownId()); }

    int getRewardDays() const { return m_days; }
    // Rewards are taken strictly in order, so the count alone tells which are gone: with m_days at
    // 4, days 1 to 4 are taken and day 5 is not.
    bool hasReward(int day) const { return day <= m_days; }
    // The table lookup stops the sequence at its end: when m_days has reached the last row, the
    // next day has no row and nothing can be taken, even if the flag is set.
    bool isCanReward(int day) const { return m_isOpen && day == m_days + 1 && DaySignConfig::find(day); }

private:
    void onGetActivityInfoReply(const msg::msgs12025& reply) {
        // Just the length of the list matters here; its entries are not read.
        m_days = reply.reward_list_size();
        m_isOpen = reply.have_reward();
        changed();
    }
    void onRewardSignInReply(const msg::msgs12026& reply);

    int m_days = 0;         // number of sign-ins in the current round of thirty days
    bool m_isOpen = false;  // today's reward can still be taken
};
const TimedActivity<ActivityDailySignIn> signIn({NewActivityType::kSignInDaily});

// True if the player has one of the membership cards that double the reward of this day.
bool isVipDouble(const DaySignConfig& day) {
    const std::set<int> cards = VipManager::instance().getMemberState();
    // An empty list of levels gives false, so such a day pays the plain amount.
    return std::ranges::any_of(day.if_double, [&](int level) { return cards.contains(level); });
}

void ActivityDailySignIn::onRewardSignInReply(const msg::msgs12026&) {
    m_isOpen = false;
    // The count goes up before the lookups below, because both the day's row and the box are found
    // by the new value. If it went up later, the player would be shown the gains of the day
    // before.
    ++m_days;
    // Keyed by item id, so that the same item from the day and from a box becomes one entry. For
    // example, 100 of an item doubled to 200, plus 50 of it from the box, is shown as 250.
    std::map<int, int64_t> gains;
    if (const auto row = DaySignConfig::find(m_days))
        gains[row->reward.first] += row->reward.second * (isVipDouble(*row) ? 2 : 1);
    // Box contents are added as they stand; the doubling applies to the day's own reward.
    for (const CumulativeSignConfig& box : CumulativeSignConfig::rows()) {
        for (const auto& [id, count] : box.reward) {
            if (box.days == m_days) gains[id] += count;
        }
    }
    RewardList list;
    for (const auto& [id, count] : gains) list.emplace_back(id, count);
    g_scene->showReward(list);
    changed();
}

}  // namespace

class DailySignTabNode : public GiftPage {
public:
    explicit DailySignTabNode(Args args) : GiftPage(args, "MenuScene/NodeUI/ActivitySign") {}
    void refresh() override;

protected:
    void initNode() override;

private:
    // Null if the layout has no cell for the day; both callers check this and skip the day.
    Node* cellOf(int day) const { return find("days.day" + std::to_string(day)); }
    void refreshDay(Node& cell, const DaySignConfig& day, const ActivityDailySignIn& model) const;
    void showBox(int index, RewardState state);
};
REGISTER_VIEW(DailySignTabNode, "NewActivity.DailySignTabNode");

void DailySignTabNode::initNode() {
    std::vector<int64_t> days;
    for (const CumulativeSignConfig& box : CumulativeSignConfig::rows()) days.push_back(box.days);
    // The boxes go in by row order. refresh() passes the taken flags in the same order, and
    // showBox() turns an index back into a row by it.
    need<CommonBox>("boxes").setBoxes(std::move(days));
    need<CommonBox>("boxes").setClickHandler([this](int index, RewardState state) { showBox(index, state); });
    for (const DaySignConfig& day : DaySignConfig::rows()) {
        Node* cell = cellOf(day.id);
        if (!cell) continue;
        cell->need<ItemNode>("item").initItem(day.reward.first, day.reward.second);
        cell->need<Label>("number").setString(std::to_string(day.id));
        // An entry of 0 doesn't count as a card, so a list of zeros shows no mark.
        cell->need("double").setVisible(std::ranges::any_of(day.if_double, [](int level) { return level > 0; }));
        cell->onTap([this, id = day.id] {
            auto* model = activity<ActivityDailySignIn>();
            // The model is looked up and asked again at the time of the tap, so a tap on a past or
            // later day sends nothing.
            if (model && model->isCanReward(id)) model->onRewardSignInRequest();
        });
    }
}

void DailySignTabNode::refresh() {
    const auto* model = activity<ActivityDailySignIn>();
    if (!model) return;
    std::vector<bool> taken;
    for (const CumulativeSignConfig& box : CumulativeSignConfig::rows()) taken.push_back(model->hasReward(box.days));
    need<CommonBox>("boxes").setValue(model->getRewardDays(), taken);
    for (const DaySignConfig& day : DaySignConfig::rows()) {
        if (Node* cell = cellOf(day.id)) refreshDay(*cell, day, *model);
    }
}

void DailySignTabNode::refreshDay(Node& cell, const DaySignConfig& day, const ActivityDailySignIn& model) const {
    // The two can't both be true, since one needs day <= m_days and the other day == m_days + 1.
    // If both are false, the day is still to come or today's reward can't be taken now.
    const bool isTaken = model.hasReward(day.id), isToday = model.isCanReward(day.id);
    for (const char* name : {"cord", "knot", "taken"}) cell.need(name).setVisible(isTaken);
    for (const char* name : {"light", "call"}) cell.need(name).setVisible(isToday);
    auto& item = cell.need<ItemNode>("item");
    item.setSelected(isToday);
    item.setTouchEnable(!isToday);  // a tap on today's reward signs in and doesn't open its tooltip
    cell.need<Label>("number").setColorId(isTaken ? "New3" : isToday ? "A2" : "A0");
    const auto box = findIn(CumulativeSignConfig::rows(), day.id, &CumulativeSignConfig::days);
    auto& chest = cell.need<Chest>("box");
    chest.setVisible(box);
    // getQuality() gets the box's id here but the index of the box in showBox(), so the ids in the
    // table have to count up from 1 in row order.
    if (box)
        chest.show(need<CommonBox>("boxes").getQuality(box->id), isTaken ? Chest::State::Taken : Chest::State::Closed);
}

// The boxes can't be taken here, because the player gets them with the reward of the day.
void DailySignTabNode::showBox(int index, RewardState state) {
    // The index counts from 1, so box 1 is row 0. An index of 0 would wrap round to a huge number
    // and be refused by at().
    const CumulativeSignConfig& box = CumulativeSignConfig::rows().at(static_cast<size_t>(index) - 1);
    const bool isTaken = state == RewardState::kHasReward;
    g_scene->openDialog<RewardShowPanel>({.title = Serialize::text("Sign_title"),
                                          .state = isTaken ? state : RewardState::kNotFinish,
                                          .text = Serialize::format("Sign_box", box.days),
                                          .rewards = rewardsOf(box.reward),
                                          .quality = need<CommonBox>("boxes").getQuality(index)});
}
