/*
 * Leads a player through the spins, from the price to the prizes. A tap calls ask(), which
 * requests the spins at once or first has the player confirm a price in diamonds. The reply
 * reaches onGetTurnPlay(), which stores the prizes in m_won; play() shows them on the reels spin
 * by spin, calling itself through a timer, and showWon() closes with the total. While m_isPlaying
 * is set, the spin buttons look disabled, ask() does nothing and news is held back, until rest()
 * ends this state.
 */
#include <algorithm>

#include "Activity/ActivityHall.h"
#include "Bag/DepotManager.h"
#include "Draws/ActivityHappyPlay.h"
#include "Draws/ActivityHappyTurnDayPanel.h"
#include "Draws/ActivityHappyTurnNode.h"
#include "Elements/Marks.h"
#include "Item/Balance.h"
#include "Item/ItemNodes.h"
#include "Player/GamePlayer.h"
#include "Rewards/SumRewards.h"
#include "Serialize.h"
#include "Util/NodeUtil.h"
#include "platform/Application.h"
#include "platform/ScrollView.h"
#include "platform/Widgets.h"

// The page of a slot roulette. The player buys one or ten spins, and the reels show the spins one after another, unless
// he skips the animation.
class ActivityHappyTurnTabNode : public ActivityPage,
                                 public HappyPlayObserver,
                                 public DepotObserver,
                                 public PlayerObserver {
public:
    explicit ActivityHappyTurnTabNode(Args args) : ActivityPage(args) {
        fileName = "MenuScene/NodeUI/ActivityHappyTurnTable";
    }

    void onEnter() override;
    void onExit() override;
    void refresh() override;
    void onGetTurnPlay(const RewardList& won) override;
    // The look of the buttons depends on the tickets and diamonds that the player has, so changes
    // in the depot or of the player redraw the page.
    void itemUpdate(const RewardList&) override { refresh(); }
    void onPlayerAttrChanged(PlayerAttr, int64_t, int64_t) override { refresh(); }

protected:
    void initNode() override;

private:
    static constexpr int kMany = 10;
    ActivityHappyPlay* model() const { return activity<ActivityHappyPlay>(); }
    ActivityHappyTurnNode& reel(int number) const {
        return need<ActivityHappyTurnNode>("ItemPanel" + std::to_string(number));
    }
    void ask(int spins);
    void play(size_t spin);  // counts from 0
    void showWon();
    void rest();
    void refreshButton(const char* name, int spins);

    RewardList m_won;  // prizes of the spins that are being shown
    bool m_isPlaying = false;
};
REGISTER_VIEW(ActivityHappyTurnTabNode, "NewActivity.ActivityHappyTurnTabNode");

static constexpr size_t kReels = ActivityHappyPlay::kReels;

void ActivityHappyTurnTabNode::initNode() {
    need("button1").onTap([this] { ask(1); });
    need("button2").onTap([this] { ask(kMany); });
    need("box11").onTap([this] { g_scene->openDialog<ActivityHappyTurnDayPanel>({.activityId = m_args.activityId}); });
    need("line").onTap([this] {
        if (model()) g_scene->openDialog("Activity.ActivityHappyRewardPanel", {{"activityId", m_args.activityId}});
    });
    need("jiahaodi1").onTap([this] { openTab(std::to_string(NewActivityType::kScoreShop)); });
    auto& skip = need<CheckBox>("weigouxuan");
    skip.setHandler([this, &skip](bool isSelected) {
        // Undoes the tap while spins are being shown, because onGetTurnPlay() reads the box just
        // once, when the prizes arrive.
        if (m_isPlaying) skip.setSelected(!isSelected);
    });
    if (!model()) return;
    need<Label>("name").setString(Serialize::text("HappyPlay_name_" + std::to_string(model()->getId())));
    need<Purse>("number1").show({model()->getTickets(1).ticket, 0});
    const auto items = model()->getTurnDatas();
    // The array counts from 0 and the layout from 1, so items[0] goes to "ItemPanel1".
    for (size_t i = 0; i < kReels; ++i) reel(static_cast<int>(i) + 1).setItems(items.at(i));
    need("jiahaodi1").setVisible(model()->getId() == NewActivityType::kLuckyRoulette);
}

void ActivityHappyTurnTabNode::onEnter() {
    ActivityPage::onEnter();
    observe(DepotManager::instance());
    observe(GamePlayer::instance());
    if (model()) observe(model()->spins());
}

// Ten spins take most of a minute. If the player closes the dialog earlier, the prizes are shown at once.
void ActivityHappyTurnTabNode::onExit() {
    if (m_isPlaying) {
        // Stops the show while the page's nodes are still there to be refreshed. m_won keeps its
        // prizes for the sum below.
        rest();
        // The task holds its own copy of the prizes and no pointer to the page, which may be gone
        // when it runs. If another scene has replaced this one by then, it shows nothing.
        Application::instance().post([scene = g_scene, won = sumRewards(m_won)] {
            if (g_scene == scene) scene->showReward(won);
        });
    }
    ActivityPage::onExit();
}

void ActivityHappyTurnTabNode::refresh() {
    constexpr int kQuality = 6;
    if (!model()) {
        for (const char* button : {"button1", "button2"}) need<Button>(button).setEnabledLook(false);
        return;
    }
    const bool isReady = model()->isCanReward();
    const RewardBox* next = model()->getNextBox();
    need<Label>("box11.text")
        .setString(next ? Serialize::format("HappyPlay_goal", model()->playCount(), next->times)
                        : Serialize::format("HappyPlay_today", model()->playCount()));
    // A box that can be opened comes first. Without one, a next box means that more spins are
    // needed, and no next box means that all are taken.
    need<Chest>("box11.chest")
        .show(kQuality, isReady ? Chest::State::Ready
                        : next  ? Chest::State::Closed
                                : Chest::State::Taken);
    refreshRedDot(need("box11"), isReady);
    auto& notices = need<ScrollView>("scrollView");
    notices.need<Label>("scrollNode0").setRichText(model()->getMsgStr());
    fitToItem(notices);
    refreshButton("button1", 1);
    refreshButton("button2", kMany);
}

void ActivityHappyTurnTabNode::refreshButton(const char* name, int spins) {
    auto& button = need<Button>(name);
    button.setString(Serialize::format("HappyPlay_spin", spins));
    const RewardItem price = model()->getTickets(spins).toPay();
    showPrice(button, price);
    // ask() tests the first two conditions again when the button is tapped.
    button.setEnabledLook(!m_isPlaying && !isOver() && isPayable(price));
}

// ---------------------------------------------------------------- spins

void ActivityHappyTurnTabNode::ask(int spins) {
    if (m_isPlaying || refuseOver()) return;
    const TicketCost cost = model()->getTickets(spins);
    // With enough tickets there is nothing to confirm.
    if (cost.missing() == 0) return model()->onGetTurnPlayRequest(spins);
    const int64_t price = cost.toPay().count;
    CostConfirmPanel::Args question = cost.question("Draw_buy_" + std::to_string(model()->getId()));
    // The key contains the roulette's id and the price, so a different price gives a different
    // key.
    question.notips = "ActivityHappyPlay" + std::to_string(model()->getId()) + std::to_string(price);
    question.check = makeOfferCheck();
    question.okHandler = [this, spins, price] {
        // The diamonds are checked at the moment of consent, against the same price that the
        // question was made for.
        if (GamePlayer::instance().checkDiamond(price)) model()->onGetTurnPlayRequest(spins);
    };
    g_scene->openDialog<CostConfirmPanel>(std::move(question));
}

void ActivityHappyTurnTabNode::onGetTurnPlay(const RewardList& won) {
    m_won = won;
    // Must be set before refresh(), which uses it to disable the buttons.
    m_isPlaying = true;
    holdNews(true);
    refresh();
    if (need<CheckBox>("weigouxuan").isSelected())
        showWon();
    else
        play(0);
}

void ActivityHappyTurnTabNode::play(size_t spin) {
    constexpr float kPause = 0.5f;
    // Ten spins bring 30 prizes: play(9) needs 30 and still runs, play(10) would need 33 and goes
    // on to the total. Prizes that don't fill a whole spin aren't shown on the reels but count in
    // the total.
    if (m_won.size() < (spin + 1) * kReels) {
        Application::instance().input().clicks().surprise();
        return showWon();
    }
    RewardList items(m_won.begin() + static_cast<int>(spin * kReels),
                     m_won.begin() + static_cast<int>((spin + 1) * kReels));
    const auto isFirst = [&items](const RewardItem& item) {
        return item.id == items.front().id && item.count == items.front().count;
    };
    // Decided before the loop below, which changes the counts that are compared here.
    const bool isTriple = std::ranges::all_of(items, isFirst);
    const int times = isTriple ? static_cast<int>(kReels) : 1;
    for (size_t i = 0; i < kReels; ++i) {
        // For a triple the reels show a third of each count, and the mark shows the factor. Three
        // prizes of 30 appear as 10 each with a mark for 3. `items` is a copy, so the total from
        // m_won still has 90.
        items[i].count /= times;
        const int number = static_cast<int>(i) + 1;
        reel(number).start(number, items[i], [this, number, times, spin] {
            // The reel with the highest number stops last, so its end is the end of the spin. The
            // marks appear on all three reels together.
            if (number < static_cast<int>(kReels)) return;
            for (int each = 1; each <= number; ++each) reel(each).refreshTimes(times);
            // The name lets rest() cancel the next spin during the pause.
            setTimer(kPause, [this, spin] { play(spin + 1); }, "spin");
        });
    }
}

void ActivityHappyTurnTabNode::showWon() {
    rest();
    g_scene->showReward(sumRewards(m_won));
}

// Used at the normal end and when the page is left early. The flag is cleared before refresh(), so
// that the buttons become usable again.
void ActivityHappyTurnTabNode::rest() {
    m_isPlaying = false;
    removeTimer("spin");
    holdNews(false);
    refresh();
}
