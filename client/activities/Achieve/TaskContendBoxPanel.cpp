/*
 * Shows six slots for war boxes above the missions that pay in them, and a dialog for a single
 * box. The views keep only a slot's index and ask MatchManager for the box each time, so a box
 * that changes or goes away leaves no stale pointer behind. Taps send requests; the observer
 * callbacks and a timer that runs each second then redraw. The missions come from AchieveManager
 * and are copied into their rows.
 */
#include "Achieve/TaskContendBoxPanel.h"

#include <algorithm>
#include <tuple>

#include "Achieve/AchieveItemView.h"
#include "Player/GamePlayer.h"
#include "RedDot/RedDotManager.h"
#include "Serialize.h"
#include "UI/BoxFlight.h"
#include "UI/CostConfirmPanel.h"
#include "UI/RankPageListLayer.h"
#include "UI/ShowRows.h"
#include "Util/TimeText.h"
#include "Vip/VipManager.h"
#include "platform/Label.h"
#include "platform/Marks.h"
#include "platform/Widgets.h"

REGISTER_VIEW(TaskContendBoxPanel, "Achieve.TaskContendBoxPanel");
REGISTER_DIALOG(TaskContendBoxItemInfoPanel, "Achieve.TaskContendBoxItemInfoPanel");

namespace {
constexpr int kSlots = 6;

// Accepts null, for an empty slot. Being locked is not enough: getIfCanOpen has to agree as well.
bool canUnlock(const MatchBox* box) {
    return box && box->getState() == BoxState::kLock && MatchManager::instance().getIfCanOpen();
}
}  // namespace

// ---------------------------------------------------------------- slots

void TaskContendBoxItem::initData() {
    // The box is looked up on the tap, not when the handler is set. A ready one is opened
    // directly, one in another state brings up the dialog, and an empty slot does nothing.
    need("box").onTap([this] {
        const MatchBox* box = MatchManager::instance().getBox(m_index);
        if (box && box->getState() == BoxState::kReceive)
            MatchManager::instance().onOpenBoxRequest(m_index);
        else if (box)
            dialogOwnerOf(*this).openDialog<TaskContendBoxItemInfoPanel>({.index = m_index});
    });
}

// Every part is shown or hidden on each call, because the same nodes serve all states of the slot.
// A locked box shows exactly one of jiesuo and weijiesuo, depending on canUnlock.
void TaskContendBoxItem::refresh() {
    const MatchBox* box = MatchManager::instance().getBox(m_index);
    const bool isReady = box && box->getState() == BoxState::kReceive, isOpening = box && box->isOpening();
    need("box").setVisible(box && !m_isArriving);
    need("weizi").setVisible(!box);
    need("ready").setVisible(isReady);
    need("open").setVisible(isReady);
    need("fastopen").setVisible(isOpening);
    need("countdown").setVisible(isOpening);
    need("jiesuo").setVisible(canUnlock(box));
    need("weijiesuo").setVisible(box && box->getState() == BoxState::kLock && !canUnlock(box));
    // Below this the box is read; an empty slot has had its parts hidden above.
    if (!box) return;
    const WarBoxConfig& row = box->getConfig();
    need<Chest>("box").show(row.quality, isReady ? Chest::State::Ready : Chest::State::Closed);
    need<Label>("fastopen.num").setString(std::to_string(row.cost));
    need<Label>("countdown.time").setString(formatTime("H:M:S", box->getLeftTime()));
    for (const char* state : {"jiesuo.time", "weijiesuo.time"})
        need<Label>(state).setString(formatTime("H小时", row.need_time));
}

// The flag keeps the slot's own box hidden during the flight, even when the timer refreshes the
// slot meanwhile. It is cleared before the last refresh, which would otherwise hide the box again.
void TaskContendBoxItem::addBoxAnim() {
    const MatchBox* box = MatchManager::instance().getBox(m_index);
    if (!box) return;
    m_isArriving = true;
    refresh();
    flyBox(box->getConfig().quality, *this, 0.5f, [this] {
        m_isArriving = false;
        refresh();
    });
}

// ---------------------------------------------------------------- missions

void TaskContendBoxTaskItem::initData() {
    // A reward needs a free slot. Only entries with a positive id count as boxes: with five the
    // request goes out, with six the player gets a tip instead.
    need("lingqu").onTap([this] {
        if (std::ranges::count_if(MatchManager::instance().getAllBox(),
                                  [](const MatchBox& box) { return box.id > 0; }) < kSlots)
            AchieveManager::instance().onGetRewardRequest(*m_achieve);
        else
            g_scene->showTips(Serialize::text("achieve_box_full"));
    });
    // Both buttons do the same; setModel shows one or the other by whether the mission has a
    // guider.
    for (const char* button : {"goto", "wenhao"}) need(button).onTap([this] { goToAchieve(*this, *m_achieve); });
}

// Has to run before a button is tapped, since the handlers dereference m_achieve.
void TaskContendBoxTaskItem::setModel(const Achieve& achieve) {
    m_achieve = achieve;
    need<Label>("title").setString(achieve.getName());
    // The quality picks the colour, so quality 3 gives "Q3". A mission without a row has the
    // default quality 1.
    need<Label>("title").setColorId("Q" + std::to_string(missionRow<BoxMissionConfig>(achieve.getId()).quality));
    need<Label>("desc").setString(achieve.getConfig().des + " (" + std::to_string(achieve.getProgress()) + "/" +
                                  std::to_string(achieve.getMaxProgress()) + ")");
    const bool isRunning = achieve.getState() == AchieveState::kUpdating;
    need("goto").setVisible(isRunning && achieve.hasGuider());
    need("wenhao").setVisible(isRunning && !achieve.hasGuider());
    need("lingqu").setVisible(achieve.isFinished());
    need("yilingqu").setVisible(achieve.isClaimed());
}

// ---------------------------------------------------------------- the page

void TaskContendBoxPanel::initNode() {
    // Slots count from 1 and the vector from 0, so slot 1 is m_slots[0]. The pointers are to
    // children of boxList.
    for (int index = 1; index <= kSlots; ++index) {
        m_slots.push_back(&need("boxList").add(create<TaskContendBoxItem>(index)));
        m_slots.back()->setName("box" + std::to_string(index));
    }
}

void TaskContendBoxPanel::onEnter() {
    NodeUI::onEnter();
    observe(AchieveManager::instance());
    observe(MatchManager::instance());
    refreshBoxes();
    onRefreshAchieve(AchieveType::kZhengJi);
    // The countdowns change without any event, so the slots are redrawn each second.
    setTimer(
        1, [this] { refreshBoxes(); }, "clock", Timer::kForever);
}

// The range check guards the vector: index 6 is the last, at m_slots[5]. On a hidden page nothing
// flies; the refresh in onEnter shows the box later.
void TaskContendBoxPanel::onAddBox(const MatchBox& box) {
    if (isShown() && box.index >= 1 && box.index <= kSlots) m_slots[static_cast<size_t>(box.index) - 1]->addBoxAnim();
}

void TaskContendBoxPanel::refreshBoxes() {
    for (TaskContendBoxItem* slot : m_slots) slot->refresh();
}

void TaskContendBoxPanel::onRefreshAchieve(AchieveType type) {
    // The manager reports changes of other mission types as well, which do not touch this page.
    if (type != AchieveType::kZhengJi) return;
    std::vector<Achieve> missions = AchieveManager::instance().getAchieveWithSort(type);
    // Orders by state first, then the higher quality, then the higher id; the minus signs turn the
    // ascending sort round. Within a state, quality 3 with id 5 goes before quality 2 with id 9,
    // as -3 is less than -2.
    std::ranges::sort(missions, {}, [](const Achieve& achieve) {
        return std::tuple(achieve.getState(), -missionRow<BoxMissionConfig>(achieve.getId()).quality, -achieve.getId());
    });
    showRows<TaskContendBoxTaskItem>(need("scrollView1"), missions);
}

// ---------------------------------------------------------------- a box from near

void TaskContendBoxItemInfoPanel::initNode() {
    m_csNode->need("button1").onTap([this] {
        // Asked again on the tap, as the button's look may be up to a second old.
        if (!canUnlock(MatchManager::instance().getBox(m_args.index))) return;
        MatchManager::instance().onUnlockBoxRequest(m_args.index);
        close();
    });
    m_csNode->need("button2").onTap([this] { finish(); });
    m_csNode->need("button3").onTap([] { g_scene->openDialog("Vip.VipPanel"); });
}

void TaskContendBoxItemInfoPanel::onEnter() {
    Dialog::onEnter();
    observe(MatchManager::instance());
    refresh();
    setTimer(
        1, [this] { refresh(); }, "clock", Timer::kForever);
}

void TaskContendBoxItemInfoPanel::refresh() {
    const MatchBox* box = MatchManager::instance().getBox(m_args.index);
    // Without a box the dialog keeps what it last showed.
    if (!box) return;
    const WarBoxConfig& row = box->getConfig();
    const bool isFree = MatchManager::instance().getIfCanOpen(), isOpening = box->isOpening();
    const bool isMember = VipManager::instance().getMaxMemberLevel() > 0;
    m_csNode->need<Label>("title").setString(row.name);
    m_csNode->need<Label>("text").setRichText(row.desc);
    m_csNode->need<Chest>("box").show(row.quality, Chest::State::Closed);
    m_csNode->need("jindutiao").setVisible(isOpening);
    m_csNode->need<Label>("jindutiao.num").setString(formatTime("H:M:S", box->getLeftTime()));
    // The bar shows the complement of getProgress: a value of 0.25 fills it to 75 percent.
    m_csNode->need<ProgressBar>("jindutiao.jindu").setPercent((1 - box->getProgress()) * 100);
    m_csNode->need<Button>("button1").setEnabledLook(canUnlock(box));
    // These three depend on getIfCanOpen being false. A player without membership then gets
    // button3, and text1 unless this box is opening; a member gets text2 under the same condition.
    m_csNode->need("button3").setVisible(!isFree && !isMember);
    m_csNode->need("text1").setVisible(!isFree && !isMember && !isOpening);
    m_csNode->need("text2").setVisible(!isFree && isMember && !isOpening);
    m_csNode->need<Button>("button2").setPrice(Theme::placeholder("ingot"), std::to_string(row.cost));
}

// The cost is read once and captured, so the amount confirmed is also the one compared with the
// player's diamonds. Too few bring a tip, and the dialog closes either way.
void TaskContendBoxItemInfoPanel::finish() {
    const MatchBox* box = MatchManager::instance().getBox(m_args.index);
    if (!box) return;
    const int cost = box->getConfig().cost;
    openDialog<CostConfirmPanel>({.cost = cost,
                                  .desc = Serialize::text("achieve_box_now"),
                                  .okHandler =
                                      [this, cost] {
                                          if (GamePlayer::instance().isEnoughDiamond(cost))
                                              MatchManager::instance().onFinishBoxCDRequest(m_args.index);
                                          else
                                              g_scene->showTips(Serialize::text("achieve_noDiamond"));
                                          close();
                                      },
                                  .check =
                                      [index = m_args.index, id = box->id] {
                                          // Captures the index and the id by value and looks the
                                          // box up anew. The slot may hold another box by then, or
                                          // the countdown may have ended, and in both cases there
                                          // is nothing left to pay for.
                                          const MatchBox* now = MatchManager::instance().getBox(index);
                                          return now && now->id == id && now->getState() != BoxState::kReceive;
                                      }});
}
