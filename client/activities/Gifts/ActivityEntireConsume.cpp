/*
 * Compares what the whole server has spent with the threshold of each reward, and lets the player
 * claim a reached reward once. The model stores the two totals and the ids already taken;
 * getGift() derives a reward's state from them whenever it is asked, so no state can go stale. The
 * info reply replaces all of these, and a granted claim adds one id. The page draws a cord with
 * one step per reward and a board with the details of a single one, which is the player's choice
 * or else the model's default.
 */
#include <algorithm>
#include <set>

#include "Activity/ActivityManager.h"
#include "Elements/Rows.h"
#include "Gifts/GiftCord.h"
#include "Gifts/GiftPage.h"
#include "Item/ItemRow.h"
#include "Net/Socket.h"
#include "Scene.h"
#include "Serialize.h"
#include "UI/HelpTips.h"
#include "Util/Text.h"
#include "platform/Widgets.h"
#include "proto/Activity.pb.h"
#include "proto/Activity1.pb.h"
#include "shared/activities/RechargeTables.h"

// Rewards for the diamonds that all lords of the server spend together (全服消费).

namespace {

class ActivityEntireConsume : public ActivityBase {
public:
    explicit ActivityEntireConsume(int id) : ActivityBase(id) {
        listenReply(&ActivityEntireConsume::onGetActivityInfoReply);
        listen(&ActivityEntireConsume::onGetRewardActivityReply);
    }
    std::string getUITypeName(int) const override { return "NewActivity.EntireConsumePanel"; }
    std::optional<bool> getAllObjectState() const override {
        return isUpdating() && std::ranges::any_of(SeverConsumptionConfig::rows(), [this](const auto& row) {
                   return getGift(row) == GiftCord::Gift::Ready;
               });
    }
    void onGetActivityInfoRequest(int) override { Socket::instance().send<msg::msgc12030>(ownId()); }
    void onGetRewardActivityRequest(int box) {
        ActivityManager::instance().onPickupActRewardRequest(getType(), getId(), box);
    }

    int64_t getTotalConsumption() const { return m_all; }
    int64_t getSelfConsumption() const { return m_own; }
    GiftCord::Gift getGift(const SeverConsumptionConfig& row) const {
        using enum GiftCord::Gift;
        // Taken is tested first, because a taken reward has also passed its threshold and would
        // otherwise look ready again. With 5000 spent in all and thresholds of 1000 (taken), 5000
        // and 10000, the states are Taken, Ready and Tied; an exact match counts as reached.
        return m_taken.contains(row.id) ? Taken : row.money <= m_all ? Ready : Tied;
    }
    // Returns the first reward that can be taken, otherwise the next one, otherwise the last one.
    int getDefaultItem() const {
        const auto& rows = SeverConsumptionConfig::rows();
        // The states form the outer loop so that a ready reward wins over a tied one wherever they
        // stand in the table. Taken, Ready, Tied gives the second row; Taken, Taken, Tied gives
        // the third; if all are taken, the last row is returned.
        for (const GiftCord::Gift state : {GiftCord::Gift::Ready, GiftCord::Gift::Tied}) {
            for (const SeverConsumptionConfig& row : rows) {
                if (getGift(row) == state) return row.id;
            }
        }
        return rows.empty() ? 0 : rows.back().id;
    }

private:
    void onGetActivityInfoReply(const msg::msgs12030& reply) {
        if (reply.activity_id() != getId()) return;
        m_own = reply.personal_consumption();
        m_all = reply.all_consumption();
        // Replaces the whole set, so an id that is absent from this reply counts as not taken.
        m_taken = {reply.reward_list().begin(), reply.reward_list().end()};
        changed();
    }
    void onGetRewardActivityReply(const msg::msgs12004& reply) {
        // The claim went out through ActivityManager, so its reply is filtered here: one that
        // isGranted() turns down, or whose id has no row, changes nothing.
        if (!isGranted(reply)) return;
        const auto row = SeverConsumptionConfig::find(reply.id());
        if (!row) return;
        m_taken.insert(row->id);
        g_scene->showReward(rewardsOf(row->reward));
        changed();
    }

    int64_t m_own = 0, m_all = 0;
    std::set<int> m_taken;
};
const TimedActivity<ActivityEntireConsume> consumption({NewActivityType::kEntireConsume});

}  // namespace

class EntireConsumePanel : public GiftPage {
public:
    explicit EntireConsumePanel(Args args) : GiftPage(args, "MenuScene/NodeUI/ActivityLabourPays") {}
    void refresh() override;

protected:
    void initNode() override;

private:
    void showBox(int box);
    int m_box = 0;     // the reward that is shown
    int m_chosen = 0;  // selected by the player; 0 if he has selected none or has taken the selected one
};
REGISTER_VIEW(EntireConsumePanel, "NewActivity.EntireConsumePanel");

void EntireConsumePanel::initNode() {
    HelpTips::explainOnTap(need("help"), Serialize::text("activity_entireconsume_help_tips"));
    need<GiftCord>("cord").setClickHandler([this](int number) {
        // The cord reports a position that counts from 1, while m_chosen holds a row id. Number 3
        // stands for the row at index 2, whatever its id; this works because refresh() adds the
        // steps in row order.
        m_chosen = SeverConsumptionConfig::rows().at(static_cast<size_t>(number) - 1).id;
        showBox(m_chosen);
    });
    need("board.button").onTap([this] {
        auto* model = activity<ActivityEntireConsume>();
        // Reads m_box at the time of the tap, so this one handler serves whichever reward the
        // board shows.
        const auto row = SeverConsumptionConfig::find(m_box);
        if (!model || !row) return;
        if (model->getGift(*row) == GiftCord::Gift::Ready)
            model->onGetRewardActivityRequest(m_box);
        else
            g_scene->showTips(Serialize::format("EntireConsume_opensAt", row->money));
    });
}

void EntireConsumePanel::refresh() {
    const auto* model = activity<ActivityEntireConsume>();
    if (!model) return;
    std::vector<GiftCord::Step> steps;
    int reached = 0;
    for (const SeverConsumptionConfig& row : SeverConsumptionConfig::rows()) {
        steps.push_back({Text::formatCount(row.money), model->getGift(row)});
        // Counts passed thresholds whether or not their rewards are taken: with 6000 spent and
        // thresholds of 1000, 5000 and 10000, the result is 2.
        reached += row.money <= model->getTotalConsumption() ? 1 : 0;
    }
    need<GiftCord>("cord").show(std::move(steps), reached);
    need<Fact>("all").setValue(Serialize::fill("%d", model->getTotalConsumption()));
    need<Fact>("own").setValue(Serialize::fill("%d", model->getSelfConsumption()));
    const auto chosen = SeverConsumptionConfig::find(m_chosen);
    // Has to come before showBox(): once the chosen reward is taken, the choice is dropped and the
    // board moves on to the default. A taken reward that the player taps is therefore shown until
    // the next refresh.
    if (chosen && model->getGift(*chosen) == GiftCord::Gift::Taken) m_chosen = 0;
    showBox(m_chosen > 0 ? m_chosen : model->getDefaultItem());
}

void EntireConsumePanel::showBox(int box) {
    const auto* model = activity<ActivityEntireConsume>();
    const auto row = SeverConsumptionConfig::find(box);
    // Without a row, the board and m_box both stay as they are, so the button still matches what
    // is shown. This also covers the 0 that getDefaultItem() returns for an empty table.
    if (!model || !row) return;
    m_box = box;
    const GiftCord::Gift state = model->getGift(*row);
    need<Label>("board.title").setString(Serialize::format("EntireConsume_reward", Text::formatCount(row->money)));
    need<ItemRow>("board.rewards").show(rewardsOf(row->reward));
    need("board.taken").setVisible(state == GiftCord::Gift::Taken);
    auto& button = need<Button>("board.button");
    button.setVisible(state != GiftCord::Gift::Taken);
    // The button must still accept taps while it looks disabled, because its handler answers them
    // with a tip that names the needed amount.
    button.setEnabledLook(state == GiftCord::Gift::Ready);
    button.setString(Serialize::text(state == GiftCord::Gift::Ready ? "EntireConsume_take" : "EntireConsume_later"));
}
