/*
 * Rewards the player for the number of days with a recharge, and draws the page for it. The model
 * keeps the paid days and the taken rewards from the server's reply, and everything else, such as
 * the next reward and whether it can be taken, is computed from the sizes of these two sets. The
 * page reads the model anew at each refresh. Its one button either takes the next reward or leads
 * to the recharge dialog. A granted reward is added to the set locally, without waiting for a new
 * full reply.
 */
#include <algorithm>
#include <set>

#include "Activity/ActivityManager.h"
#include "Activity/ActivityPreviewPanel.h"
#include "Gifts/GiftCord.h"
#include "Gifts/GiftPage.h"
#include "Item/ItemNode.h"
#include "Item/ItemRow.h"
#include "Net/Socket.h"
#include "Rewards/RewardShowPanel.h"
#include "Scene.h"
#include "Serialize.h"
#include "Util/Number.h"
#include "platform/Widgets.h"
#include "proto/Activity.pb.h"
#include "proto/Activity1.pb.h"
#include "shared/activities/RechargeTables.h"

// Rewards for each day on which the player recharges (连续充值). The days don't have to follow each other. Some rewards
// include a box.

namespace {

class ActivityContinuePay : public ActivityBase {
public:
    explicit ActivityContinuePay(int id) : ActivityBase(id) {
        listenReply(&ActivityContinuePay::onGetActivityInfoReply);
        listen(&ActivityContinuePay::onGetRewardActivityReply);
        askAfterRecharge();
    }
    std::string getUITypeName(int) const override { return "NewActivity.ContinuePayPanel"; }
    std::optional<bool> getAllObjectState() const override { return isUpdating() && isCanReward(); }
    void onGetActivityInfoRequest(int) override { Socket::instance().send<msg::msgc12029>(ownId()); }
    void onGetRewardActivityRequest() {
        // Rewards are requested strictly in order: the number sent is the next one, not one chosen
        // by the player.
        ActivityManager::instance().onPickupActRewardRequest(getType(), getId(), getCurRewardDay());
    }

    // Returns the reward for the n-th day with a recharge, or null.
    const ContinuousPayConfig* getRow(int number) const {
        const auto& rows = ContinuousPayConfig::rows();
        // The same day can have several rows for different level ranges, so the level decides
        // between them. It is getOriginalLevel() that counts here.
        const auto row = std::ranges::find_if(rows, [&](const ContinuousPayConfig& each) {
            return each.days == number && each.activity_id == getId() &&
                   ActivityUtil::isForLevel(getOriginalLevel(), each.level_limit.first, each.level_limit.second);
        });
        return row == rows.end() ? nullptr : &*row;
    }
    int getMaxPayTime() const {
        // Counts up from 1 and stops at the first gap. Rows for 1, 2, 3 and 5 would give 3.
        int days = 0;
        while (getRow(days + 1)) ++days;
        return days;
    }
    int getTotalPayTime() const { return static_cast<int>(m_paidDays.size()); }
    bool isPaidToday() const { return m_paidDays.contains(m_today); }
    // Works because rewards are taken in order: with 1 and 2 taken, the size is 2 and the next
    // number is 3.
    int getCurRewardDay() const { return static_cast<int>(m_taken.size()) + 1; }  // number of the next reward
    bool isTaken(int number) const { return m_taken.contains(number); }
    // With two rewards taken, three paid days and seven rewards, 3 <= 3 is true. Once the third is
    // taken, 4 <= 3 is false until the next paid day.
    bool isCanReward() const { return getCurRewardDay() <= std::min(getTotalPayTime(), getMaxPayTime()); }

private:
    // The reply contains row ids. Each activity has seven rows, so the number of the reward follows from the id.
    void onGetActivityInfoReply(const msg::msgs12029& reply) {
        constexpr int kDays = 7;
        // Several activities can use this class, so a reply for another id must not overwrite this
        // state.
        if (reply.activity_id() != getId()) return;
        m_today = reply.activity_day();
        m_paidDays = {reply.day().begin(), reply.day().end()};
        m_taken.clear();
        // Row 8 gives 1, row 10 gives 3 and row 14 gives 7. Subtracting 1 before the remainder and
        // adding it afterwards keeps the seventh reward from becoming 0.
        for (const int row : reply.reward_list()) m_taken.insert((Number::toCount(row) - 1) % kDays + 1);
        changed();
    }
    void onGetRewardActivityReply(const msg::msgs12004& reply) {
        if (!isGranted(reply)) return;
        // Has to be read before the insertion, which moves getCurRewardDay() on to the following
        // reward.
        const int number = getCurRewardDay();
        m_taken.insert(number);
        if (const ContinuousPayConfig* row = getRow(number)) {
            // The box has no request of its own. Its items are appended, so that both appear in a
            // single reward display.
            RewardList gains = rewardsOf(row->reward);
            const RewardList box = rewardsOf(row->box);
            gains.insert(gains.end(), box.begin(), box.end());
            g_scene->showReward(gains);
        }
        changed();
    }

    int m_today = 0;
    // The first set holds day numbers of the activity, the second one numbers of rewards. Paid
    // days 1, 4 and 6 therefore allow the rewards 1 to 3. As sets they ignore duplicates, which
    // matters because their sizes are used as counts.
    std::set<int> m_paidDays, m_taken;
};
const TimedActivity<ActivityContinuePay> activities({NewActivityType::kContinuePay,
                                                     NewActivityType::kLaborContinuePay});

// A pack with a random item (每日锦匣), and the items that it can contain.
constexpr int kMonthlyPack = 215;  // row of ItemConfig
const RewardList& getRewardPackage() {
    // Built once at the first call and kept until the program ends, so the returned reference
    // stays valid.
    static const RewardList package{{113, 20},     {113, 50},      {151, 20}, {151, 50}, {101, 100000},
                                    {101, 200000}, {101, 1000000}, {121, 10}, {121, 20}, {121, 100}};
    return package;
}

}  // namespace

class ContinuePayPanel : public GiftPage {
public:
    explicit ContinuePayPanel(Args args) : GiftPage(args, "MenuScene/NodeUI/ActivityContinuousPay") {}
    void refresh() override;

protected:
    void initNode() override;

private:
    void showRewards(const ContinuousPayConfig* row);
    void showBox(int number);
};
REGISTER_VIEW(ContinuePayPanel, "NewActivity.ContinuePayPanel");

void ContinuePayPanel::initNode() {
    need<GiftCord>("cord").setClickHandler([this](int number) { showBox(number); });
    need("board.button").onTap([this] {
        auto* model = activity<ActivityContinuePay>();
        // The same test picks the button's text in refresh(), so both have to change together.
        // Without a model the tap leads to the recharge dialog.
        if (model && model->isCanReward())
            model->onGetRewardActivityRequest();
        else
            g_scene->openDialog("System.RechargeMainUI");
    });
}

void ContinuePayPanel::refresh() {
    const auto* model = activity<ActivityContinuePay>();
    if (!model) return;
    const int days = model->getMaxPayTime(), paid = model->getTotalPayTime(), next = model->getCurRewardDay();
    std::vector<GiftCord::Step> steps;
    for (int i = 1; i <= days; ++i) {
        using enum GiftCord::Gift;
        // The order of the tests matters, because a taken reward is also a paid one. With reward 1
        // taken and three paid days, step 1 is Taken, 2 and 3 are Ready and 4 is Tied.
        const GiftCord::Gift gift = model->isTaken(i) ? Taken : i <= paid ? Ready : Tied;
        // getRow(i) can't be null here, because getMaxPayTime() has found each row up to this
        // number. A day without a box is None, whatever its progress.
        steps.push_back({Serialize::format("activity_ActOpen_1_c", i), model->getRow(i)->box.empty() ? None : gift});
    }
    need<GiftCord>("cord").show(std::move(steps), paid);
    need<Label>("paid").setString(Serialize::format("ContinuePay_days", paid));

    // After the player has taken today's reward, the board still shows it until tomorrow.
    const bool isDone = next > days || (next > paid && model->isPaidToday());
    // With seven rewards, three paid days and three taken, next is 4. If today is paid, reward 3
    // stays on the board; otherwise 4 appears with the recharge text. After all seven, next is 8
    // and the board stays at 7.
    const int shown = isDone ? next - 1 : next;
    need<Label>("board.title").setString(Serialize::format("ContinuePay_reward", shown));
    showRewards(model->getRow(shown));
    need("board.taken").setVisible(isDone);
    auto& button = need<Button>("board.button");
    button.setVisible(!isDone);
    button.setString(Serialize::text(model->isCanReward() ? "Gift_take" : "Gift_recharge"));
}

void ContinuePayPanel::showRewards(const ContinuousPayConfig* row) {
    // Without a row the list is empty, so that the cells are still updated.
    const RewardList rewards = row ? rewardsOf(row->reward) : RewardList();
    auto& cells = need<ItemRow>("board.rewards");
    cells.show(rewards);
    for (size_t i = 0; i < rewards.size(); ++i) {
        auto& cell = cells.need("cell" + std::to_string(i + 1));
        const bool isPack = rewards[i].id == kMonthlyPack;
        // For a pack the item's own touch is off, so that the tap goes to the cell and its list of
        // possible items.
        cell.need<ItemNode>("item").setTouchEnable(!isPack);
        // refresh() runs repeatedly, so a handler from an earlier pass is removed before a new one
        // may be set. Otherwise a cell could still open the pack's list for another item.
        cell.removeTouch();
        if (isPack) {
            cell.onTap([] {
                g_scene->openDialog<ActivityPreviewPanel>(
                    {.reward = getRewardPackage(), .filename = "ActivityRewardShow"});
            });
        }
    }
}

void ContinuePayPanel::showBox(int number) {
    const auto* model = activity<ActivityContinuePay>();
    const ContinuousPayConfig* row = model ? model->getRow(number) : nullptr;
    if (!row) return;
    // The dialog only informs about the box. A box that is ready but not taken is also shown as
    // kNotFinish, and its items come with the day's reward through the button on the board.
    g_scene->openDialog<RewardShowPanel>(
        {.title = Serialize::text("ContinuePay_box"),
         .state = model->isTaken(number) ? RewardState::kHasReward : RewardState::kNotFinish,
         .text = Serialize::format("ContinuePay_boxNeeds", number),
         .complex = Serialize::text("ContinuePay_boxNote"),
         .rewards = rewardsOf(row->box)});
}
