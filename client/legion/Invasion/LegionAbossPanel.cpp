/*
 * Shows the activity boss of a legion and turns taps into requests, while the state itself stays
 * with the invasion data. initNode builds the wheel, subscribes to two managers, asks for current
 * data and starts a timer that updates buttons and clock. A draw passes from drawReward to the
 * manager, and its answer arrives in onLegionAbossLuckyDrawReply, which stores the reward's id in
 * m_drawn and runs the light. As long as m_drawn is set, changes don't redraw the dialog.
 * showReward clears it and then catches up with a full refresh.
 */
#include <algorithm>
#include <cmath>
#include <numbers>

#include "Hero/Fighters.h"
#include "Hero/HeroManager.h"
#include "Invasion/LegionAbossManager.h"
#include "Item/ItemNode.h"
#include "Item/ItemNodes.h"
#include "LineUp/TerrBattleHeroPanel.h"
#include "NodeView.h"
#include "Serialize.h"
#include "UI/HelpTips.h"
#include "UI/RunningLight.h"
#include "Util/NodeUtil.h"
#include "Util/Text.h"
#include "Util/TimeText.h"
#include "platform/Art.h"
#include "platform/Widgets.h"
#include "shared/items/ItemIds.h"

namespace {

using Data = LegionAbossData;
LegionAbossManager& manager() { return LegionAbossManager::instance(); }

// The seats, the lights and the landing place all rest on this count. buildDrum divides the circle
// by it, so ten seats stand 36 degrees apart.
constexpr int kSeats = 10;

// A place on the drum, the wheel for draws. It shows a reward and how often the reward can still be drawn.
class LegionAbossSeat : public NodeView {
public:
    LegionAbossSeat() { fileName = "MenuScene/NodeUI/FamilyActiveBossSeat"; }
    // Null hides the seat, and its old content stays untouched underneath. The pointer is read
    // only during the call and not kept, so it may point straight into the reward pool.
    void setModel(const Data::Reward* reward) {
        setVisible(reward != nullptr);
        if (!reward) return;
        const auto& [row, left] = *reward;
        need<ItemNode>("item").initItem(row->item_id);
        need("rare").setVisible(row->if_rare == 1);
        need("gone").setVisible(left <= 0);
        // Both texts get the same three values: the amount that one draw gives, the draws left and
        // the draws there were at first.
        need<Label>("count").setRichText(Serialize::format(left > 0 ? "LegionAboss_seat" : "LegionAboss_seatEmpty",
                                                           Text::formatCount(row->num), left, row->count));
    }
};

// The dialog 南蛮入侵: the leader or vice leader summons the legion's activity boss, and the members fight him and draw
// rewards from the pool.
class LegionAbossPanel : public Dialog, public LegionAbossObserver, public FamilyObserver {
public:
    LegionAbossPanel() { fileName = "MenuScene/NodeUI/FamilyActiveBoss"; }
    // While the light is running, the new state would reveal what the player has drawn.
    void onLegionAbossChange() override {
        if (m_drawn == 0) refresh();
    }
    void onLegionAbossLuckyDrawReply(int rewardId) override;
    // The members' activity points or the player's post may have changed.
    void onMyFamilyChange() override { manager().request(); }
    void onGetFamilyInfoChange(bool hasFamily) override {
        if (!hasFamily) close();
    }

protected:
    void initNode() override;

private:
    void buildDrum();
    void refresh();
    void refreshBoss();
    void refreshHoard();
    void countDown();
    void challenge();
    // Returns the reason why a draw is refused now, or an empty string if it is allowed. countDown
    // uses it for the look of the buttons and drawReward for the tap, so both follow the same
    // conditions.
    static std::string whyNoDraw(bool isPaid);
    void drawReward(bool isPaid);
    void showReward();

    // Borrowed pointers to nodes that hang on the drum. Their order is that of the reward pool, so
    // index i shows reward i.
    std::vector<LegionAbossSeat*> m_seats;
    // Null until buildDrum has run; the drum holds the node.
    RunningLight* m_light = nullptr;
    int m_drawn = 0;  // id of the reward while the light is still running; 0: none
};
// FamilyAffairsNode opens the dialog by this name, so the two strings must stay equal.
REGISTER_DIALOG(LegionAbossPanel, "LegionAboss.LegionAbossPanel");

// The wheel must be built first: refreshHoard fills the seats in m_seats, and the answer to a draw
// uses m_light.
void LegionAbossPanel::initNode() {
    buildDrum();
    need<Label>("hours").setString(Data::getOpenTimeTips());
    need("zhuanpan.button1").onTap([this] { drawReward(false); });
    need("zhuanpan.button2").onTap([this] { drawReward(true); });
    need("look").onTap([] { g_scene->openDialog("LegionAboss.LegionAbossRewardsPanel"); });
    need("zhuanpan.cishu").onTap([] { g_scene->openDialog("LegionAboss.LegionAbossLuckyDrawTimesPanel"); });
    // While the light is running, the records would reveal what the player has drawn.
    need("zhuanpan.jilu").onTap([this] {
        if (m_drawn == 0) g_scene->openDialog("LegionAboss.LegionAbossRecordPanel");
    });
    HelpTips::explainOnTap(need("help"), Serialize::text("legion_aboss_tips"));
    showPrice(need<Button>("zhuanpan.button2"), {ItemId::kDiamond, Data::getConfig().yuanbao_cost});
    // If the player closes the dialog while the light is running, he still sees what he has drawn.
    addCloseCallback([this](Dialog&) { showReward(); });
    observe(manager());
    observe(FamilyManager::instance());
    manager().request();
    // The times for draws begin and end by the clock, without a notice from the manager, so the
    // buttons and the clock are worked out again at each tick.
    setTimer(1, [this] { countDown(); }, "countdown", Timer::kForever);
    // Fills the dialog with the data at hand, so that it doesn't stay blank until the manager
    // reports a change.
    refresh();
}

void LegionAbossPanel::buildDrum() {
    constexpr float kRing = 157, kCell = 62, kCellUp = 6;
    Node& drum = need("zhuanpan.drum");
    const auto seatAt = [](int i) {
        // Sine for x and cosine for y put seat 0 at (0, 157) rather than at (157, 0). Seat 1, at
        // 36 degrees, comes to about (92, 127), and seat 5 lies opposite seat 0 at (0, -157).
        const float angle = 2 * std::numbers::pi_v<float> * static_cast<float>(i) / kSeats;
        return Vec{std::sin(angle), std::cos(angle)} * kRing;
    };
    // Each light consists of a trail on the drum and a frame around the cell. The lights are added first, so they are
    // below the cells.
    std::vector<std::shared_ptr<Node>> lights;
    for (int i = 0; i < kSeats; ++i) {
        const auto light = lights.emplace_back(std::make_shared<Node>());
        // Turns the trail by the same step as seatAt, but in degrees: light 3 is turned by 108.
        light->add(std::make_shared<Art>("drum-light")).setRotation(360.f * static_cast<float>(i) / kSeats);
        auto& frame = light->add(std::make_shared<ThemeBox>(Look::SelectedFrame, Size{kCell, kCell}));
        frame.setAnchorPoint({0.5f, 0.5f});
        frame.setPosition(seatAt(i) + Vec{0, kCellUp});
        drum.addChild(light);
    }
    for (int i = 0; i < kSeats; ++i) {
        auto& seat = drum.add(create<LegionAbossSeat>());
        // The names count from 1, as does the place passed to land(), while m_seats counts from 0.
        seat.setName("pot" + std::to_string(i + 1));
        seat.setAnchorPoint({0.5f, 0.5f});
        seat.setPosition(seatAt(i));
        m_seats.push_back(&seat);
    }
    // The running light takes over the list, but the drum has the same nodes as children, so they
    // are shared between the two.
    m_light = &drum.add(std::make_shared<RunningLight>(std::move(lights)));
}

// ---------------------------------------------------------------- current state

void LegionAbossPanel::refresh() {
    refreshBoss();
    refreshHoard();
    // Called here as well as by the timer, so that the buttons and the clock follow new data at
    // once and not only at the next tick.
    countDown();
}

void LegionAbossPanel::refreshBoss() {
    const int active = invasion().getCurActive(), needed = invasion().getMaxActive();
    need<Label>("opens").setString(
        Serialize::format("LegionAboss_opens", invasion().getLeftOpenNum(), invasion().getMaxOpenNum()));
    need<Label>("active.value").setString(Serialize::format("LegionAboss_active", active, needed));
    // The members may collect more points than an opening needs, so the bar stops at 100. With 450
    // points of 300 the quotient gives 150 and the bar shows 100, while the label still shows both
    // numbers.
    need<ProgressBar>("active.bar")
        .setPercent(std::min(100.f, 100 * static_cast<float>(active) / static_cast<float>(needed)));

    auto& button = need<Button>("tiaozhan");
    const bool isOpen = invasion().getIsOpen();
    button.setString(
        isOpen ? Serialize::format("LegionAboss_challenge", invasion().getMyLeftPlayNum(), invasion().getMyMaxPlayNum())
               : Serialize::text("LegionAboss_open"));
    // One button serves for summoning the boss and for fighting him. Its action is set again at
    // each refresh together with its text, so that both follow the same isOpen.
    if (isOpen)
        onTapIf(button, [] { return manager().getChallengeRefusal(); }, [this] { challenge(); });
    else
        onTapIf(button, [] { return manager().getOpenRefusal(); }, [] { manager().onLegionAbossOpenRequest(); });
    // Must come after the tap action is set, because the red dot depends on the look that the
    // button has by then.
    refreshRedDot(button, button.looksEnabled());
}

void LegionAbossPanel::refreshHoard() {
    need<Label>("level").setString(Serialize::format("LegionAboss_hoard", invasion().getRewardPoolLv()));
    need<Label>("progress")
        .setRichText(Serialize::format("LegionAboss_progress", invasion().getAllPeople(),
                                       Text::formatCount(invasion().getAllDamage())));
    const int left = invasion().getRewardLeftNum();
    need<Label>("left").setRichText(
        Serialize::format(left > 0 ? "LegionAboss_left" : "LegionAboss_leftNone", left, invasion().getRewardAllNum()));
    const auto& hoard = invasion().getRewardPool();
    // Rewards are matched to seats by their index, and the light finds its landing place by the
    // same index. With 7 rewards, the last three seats get null and disappear.
    for (size_t i = 0; i < m_seats.size(); ++i) m_seats[i]->setModel(i < hoard.size() ? &hoard[i] : nullptr);
    auto& free = need<Button>("zhuanpan.button1");
    free.setString(Serialize::format("LegionAboss_free", invasion().getLeftFreeNum()));
    free.setKind(manager().isFreeDrawRedDot() ? Button::Kind::Primary : Button::Kind::Secondary);
    refreshRedDot(free, manager().isFreeDrawRedDot());
}

void LegionAbossPanel::countDown() {
    // Only the look changes here. drawReward checks again at the tap and can tell the player the
    // reason. For paid draws whyNoDraw looks at the time alone, so an empty pool is taken into
    // account separately for the second button.
    need<Button>("zhuanpan.button1").setEnabledLook(whyNoDraw(false).empty());
    need<Button>("zhuanpan.button2").setEnabledLook(whyNoDraw(true).empty() && invasion().getRewardLeftNum() > 0);
    // Seconds until each kind of draw begins; negative once it has begun.
    const int64_t toFree = Data::getCanFreeLuckyDrawTime().from - serverTime();
    const int64_t toPaid = Data::getCanMoneyLuckyDrawTime().from - serverTime();
    // The clock runs first towards the free draws and then towards the paid ones, and disappears
    // when these have begun. With toFree at 600 and toPaid at 4200, it shows 600 seconds. After
    // 601 seconds toFree is -1, so it shows toPaid, now 3599.
    const bool isCounting = invasion().getIsOpen() && toPaid >= 0;
    need("clock").setVisible(isCounting);
    need<Label>("clock.time")
        .setRichText(Serialize::format(toFree >= 0 ? "LegionAboss_toFree" : "LegionAboss_toPaid",
                                       formatTime("H:M:S", toFree >= 0 ? toFree : toPaid)));
}

// ---------------------------------------------------------------- the fight

void LegionAbossPanel::challenge() {
    // Heroes already used against the boss are left out. The list is made when the dialog for the
    // lineup opens and moved into it.
    auto fresh = getFighterIds([](const Hero& hero) { return !invasion().isHeroUsed(hero.getUid()); });
    g_scene->openDialog<TerrBattleHeroPanel>({
        .targetType = TerrBattleTarget::kLegionAboss,
        .heroList = std::move(fresh),
        .battleHandler =
            [](const LineUp& lineUp) {
                manager().onLegionAbossChallengeRequest(lineUp);
                return true;
            },
    });
}

// ---------------------------------------------------------------- draws

std::string LegionAbossPanel::whyNoDraw(bool isPaid) {
    if (isPaid) return Data::isAtMoneyLuckyDrawTime() ? std::string() : Data::getMoneyLuckyDrawTimeTips();
    // The order of the checks decides which reason the player reads: first the time, then his own
    // free draws, then the pool. Outside the time he is told about the time, even if he has no
    // free draws left.
    if (!Data::isAtFreeLuckyDrawTime()) return Data::getFreeLuckyDrawTimeTips();
    if (invasion().getLeftFreeNum() <= 0) return Serialize::text("LegionAboss_noFree");
    return invasion().getRewardLeftNum() > 0 ? std::string() : Serialize::text("LegionAboss_hoardEmpty");
}

void LegionAbossPanel::drawReward(bool isPaid) {
    // While the light is still running for the last draw, further taps do nothing, so m_drawn
    // isn't overwritten.
    if (m_drawn > 0) return;
    if (const std::string why = whyNoDraw(isPaid); !why.empty()) return void(g_scene->showTips(why));
    // Diamonds matter only for paid draws, and only after the time has been checked, so a player
    // who comes at the wrong time learns that first.
    if (isPaid && !GamePlayer::instance().checkDiamond(Data::getConfig().yuanbao_cost)) return;
    manager().onLegionAbossLuckyDrawRequest(isPaid);
}

void LegionAbossPanel::onLegionAbossLuckyDrawReply(int rewardId) {
    const auto& hoard = invasion().getRewardPool();
    const auto place = std::ranges::find(hoard, rewardId, [](const Data::Reward& one) { return one.row->id; });
    // Must be set before showReward, which takes the id from here, and before the light starts,
    // because from now on it holds back refreshes and further draws.
    m_drawn = rewardId;
    // The light is skipped if the player has ticked the box, or if the reward isn't in the pool
    // and there is no seat to land on.
    if (need<CheckBox>("zhuanpan.weigouxuan").isSelected() || place == hoard.end()) return showReward();
    m_light->start(kSeats);
    // The place counts from 1: a reward at index 3 gives 4, the seat named pot4.
    m_light->land({static_cast<int>(place - hoard.begin()) + 1}, [this] { showReward(); });
}

// Called when the light stops or the animation is skipped, and when the dialog closes.
void LegionAbossPanel::showReward() {
    // Reads the id and sets it to 0 in one step, so each draw is shown once. If the light has
    // already stopped when the dialog closes, the second call looks up 0 and shows nothing. The id
    // must be cleared before refresh, so that later changes are shown again.
    if (const auto row = LegionActiveItemConfig::find(std::exchange(m_drawn, 0)))
        g_scene->showReward({{row->item_id, row->num}});
    refresh();
}

}  // namespace
