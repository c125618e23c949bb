/*
 * Shows the war boxes in their slots and the missions that pay them, and lets the player unlock,
 * hurry or open a box. The views keep slot numbers and ask MatchManager for the box at each redraw
 * or tap. Taps send requests to the managers, whose observer calls then redraw the page. Because a
 * box's state depends on the server time, the page and the dialog also redraw on a repeating
 * timer. The dialog handles boxes that are not ready yet, and asks for confirmation before it
 * spends diamonds.
 */
#include <algorithm>
#include <optional>
#include <tuple>
#include <vector>

#include "Dialog.h"
#include "Elements/Marks.h"
#include "Match/MatchManager.h"
#include "Missions/AchieveItemView.h"
#include "Missions/AchieveManager.h"
#include "NodeUI.h"
#include "NodeView.h"
#include "Player/GamePlayer.h"
#include "Questions/CostConfirmPanel.h"
#include "RedDot/RedDotManager.h"
#include "Rewards/BoxFlight.h"
#include "Serialize.h"
#include "UI/ShowRows.h"
#include "Util/NodeUtil.h"
#include "Util/TimeText.h"
#include "Vip/VipManager.h"
#include "platform/Audio.h"
#include "platform/Label.h"
#include "platform/Widgets.h"

// A slot for a war box: empty, locked, counting down or ready.
class TaskContendBoxItem : public NodeView {
public:
    explicit TaskContendBoxItem(int index) : m_index(index) { fileName = "MenuScene/NodeUI/TaskContendBoxItem"; }
    void refresh();
    void addBoxAnim();  // a new box flies in

protected:
    void initNode() override;

private:
    const int m_index;
    // True while the box is still in flight. refresh() then hides the "box" node, so a redraw by
    // the page's timer can't show it too early.
    bool m_isArriving = false;
};

// A mission (政绩) that pays a war box.
class TaskContendBoxTaskItem : public NodeView {
public:
    TaskContendBoxTaskItem() { fileName = "MenuScene/NodeUI/TaskContendBoxTask"; }
    void setModel(const Achieve& achieve);

protected:
    void initNode() override;

private:
    // A copy of the mission. It is empty until setModel(), and the tap handlers dereference it, so
    // a row needs its model before it can be tapped.
    std::optional<Achieve> m_achieve;
};

// The page 政绩 of the missions. Its missions pay war boxes, which can be opened after a countdown.
class TaskContendBoxPanel : public NodeUI, public AchieveObserver, public MatchObserver {
public:
    TaskContendBoxPanel() { fileName = "MenuScene/NodeUI/TaskContendBox"; }
    void onEnter() override;
    void onRefreshAchieve(AchieveType type) override;
    void onAchieveChanged(AchieveType type, const std::vector<int>&) override { onRefreshAchieve(type); }
    void onGetAchieveReward(AchieveType type, int) override { onRefreshAchieve(type); }
    void getBoxInfo() override { refresh(); }
    void onAddBox(const MatchBox& box) override;
    void onOpenBox(const MatchBox&) override { refresh(); }
    // Unlocking leaves the box in its slot, as does the end of a countdown, so the missions
    // needn't be redrawn. Opening a box does redraw them.
    void onUnlockBox(const MatchBox&) override { refreshBoxes(); }
    void onFinishBoxCD(const MatchBox&) override { refreshBoxes(); }

protected:
    void initNode() override;

private:
    void refresh() {
        refreshBoxes();
        onRefreshAchieve(AchieveType::kZhengJi);  // rewards can only be taken while a slot is free
    }
    void refreshBoxes();

    // Slot n is at position n - 1. initNode() fills the list, which has to happen before
    // onAddBox() indexes it.
    std::vector<TaskContendBoxItem*> m_slots;
};

// The dialog of a war box. Its buttons start the countdown, skip it for diamonds, or show the memberships.
class TaskContendBoxItemInfoPanel : public Dialog, public MatchObserver {
public:
    struct Args {
        int index = 0;  // slot of the box
    };
    explicit TaskContendBoxItemInfoPanel(Args args) : m_args(args) {
        fileName = "MenuScene/NodeUI/TaskContendBoxItemInfo";
    }
    void onFinishBoxCD(const MatchBox&) override { refresh(); }

protected:
    void initNode() override;

private:
    void refresh();
    void finish();
    const Args m_args;
};
REGISTER_VIEW(TaskContendBoxPanel, "Achieve.TaskContendBoxPanel");
REGISTER_DIALOG(TaskContendBoxItemInfoPanel, "Achieve.TaskContendBoxItemInfoPanel");

namespace {
// Accepts null for an empty slot. A locked box alone isn't enough: getIfCanOpen() must agree as
// well, and that answer is the same for all slots.
bool canUnlock(const MatchBox* box) {
    return box && box->getState() == BoxState::kLock && MatchManager::instance().getIfCanOpen();
}
}  // namespace

// ---------------------------------------------------------------- slots

void TaskContendBoxItem::initNode() {
    // These parts share one handler, so the state at the moment of the tap decides, not the part
    // that was hit. A ready box is opened without the dialog, any other box brings the dialog up,
    // and an empty slot does nothing.
    for (const char* part : {"box", "open", "fastopen", "jiesuo", "weijiesuo"}) {
        need(part).onTap([this] {
            const MatchBox* box = MatchManager::instance().getBox(m_index);
            if (box && box->getState() == BoxState::kReceive)
                MatchManager::instance().onOpenBoxRequest(m_index);
            else if (box)
                dialogOwnerOf(*this).openDialog<TaskContendBoxItemInfoPanel>({.index = m_index});
        });
    }
}

void TaskContendBoxItem::refresh() {
    const MatchBox* box = MatchManager::instance().getBox(m_index);
    const bool isReady = box && box->getState() == BoxState::kReceive, isOpening = box && box->isOpening();
    // Visibility is set for an empty slot too, so what the last box showed disappears. A locked
    // box shows either jiesuo or weijiesuo, depending on canUnlock().
    need("box").setVisible(box && !m_isArriving);
    need("weizi").setVisible(!box);
    need("ready").setVisible(isReady);
    need("open").setVisible(isReady);
    need("gold").setVisible(isReady);
    need("blue").setVisible(isOpening);
    need("jade").setVisible(canUnlock(box));
    need("fastopen").setVisible(isOpening);
    need("countdown").setVisible(isOpening);
    need("jiesuo").setVisible(canUnlock(box));
    need("weijiesuo").setVisible(box && box->getState() == BoxState::kLock && !canUnlock(box));
    // The rest reads the box and its config row, which an empty slot doesn't have.
    if (!box) return;
    const WarBoxConfig& row = box->getConfig();
    need<Chest>("box").show(row.quality, isReady ? Chest::State::Ready : Chest::State::Closed);
    need<Label>("fastopen.num").setString(std::to_string(row.cost));
    need<Label>("countdown.time").setString(formatTime("H:M:S", box->getLeftTime()));
    for (const char* state : {"jiesuo.time", "weijiesuo.time"})
        need<Label>(state).setString(formatTime("H小时", row.need_time));
}

void TaskContendBoxItem::addBoxAnim() {
    const MatchBox* box = MatchManager::instance().getBox(m_index);
    if (!box) return;
    Audio::playEffect("GetItem.mp3");
    // Has to be set before refresh(), or the box would already stand in the slot while it flies
    // there.
    m_isArriving = true;
    refresh();
    // The end of the flight clears the flag and redraws. refresh() looks the box up again, so a
    // box that has gone in the meantime isn't shown.
    flyBox(box->getConfig().quality, *this, 0.5f, [this] {
        m_isArriving = false;
        refresh();
    });
}

// ---------------------------------------------------------------- missions

void TaskContendBoxTaskItem::initNode() {
    // Both buttons lead to the same place. setModel() shows one of them at most, depending on
    // whether the mission has a guider.
    for (const char* button : {"goto", "wenhao"})
        need(button).onTap([this] { MissionLink(m_achieve->getConfig()).go(*this); });
}

void TaskContendBoxTaskItem::setModel(const Achieve& achieve) {
    m_achieve = achieve;
    need<Label>("title").setString(achieve.getName());
    need<Label>("title").setColorId("Q" + std::to_string(missionRow<BoxMissionConfig>(achieve.getId()).quality));
    // With a progress of 3 out of 5 the description ends in " (3/5)".
    need<Label>("desc").setString(achieve.getConfig().des + " (" + std::to_string(achieve.getProgress()) + "/" +
                                  std::to_string(achieve.getMaxProgress()) + ")");
    const bool isRunning = achieve.getState() == AchieveState::kUpdating;
    need("goto").setVisible(isRunning && achieve.hasGuider());
    need("wenhao").setVisible(isRunning && !achieve.hasGuider());
    need("lingqu").setVisible(achieve.isFinished());
    // The first function is asked for an objection: an empty string while a slot is free,
    // otherwise the text that the boxes are full. The second requests the reward, which needs a
    // slot for its box.
    onTapIf(
        need<Button>("lingqu"),
        [] { return MatchManager::instance().hasBoxSlot() ? std::string() : Serialize::text("achieve_box_full"); },
        [this] { AchieveManager::instance().onGetRewardRequest(*m_achieve); });
    need("yilingqu").setVisible(achieve.isClaimed());
}

// ---------------------------------------------------------------- the page

void TaskContendBoxPanel::initNode() {
    // Counts from 1, as MatchBox::index does. The number is also part of the node's name, "box1"
    // for the first slot.
    for (int index = 1; index <= MatchManager::kBoxSlots; ++index) {
        m_slots.push_back(&need("boxList").add(create<TaskContendBoxItem>(index)));
        m_slots.back()->setName("box" + std::to_string(index));
    }
}

void TaskContendBoxPanel::onEnter() {
    NodeUI::onEnter();
    observe(AchieveManager::instance());
    observe(MatchManager::instance());
    refresh();
    // Countdowns move on without any event from the manager, so the slots are redrawn again and
    // again. The missions don't depend on the clock and are left out.
    setTimer(1, [this] { refreshBoxes(); }, "clock", Timer::kForever);
}

void TaskContendBoxPanel::onAddBox(const MatchBox& box) {
    // The range check protects the access below, where slot 1 becomes element 0. While the page is
    // hidden there is no animation; refresh() in onEnter() shows the box later.
    if (isShown() && box.index >= 1 && box.index <= MatchManager::kBoxSlots)
        m_slots[static_cast<size_t>(box.index) - 1]->addBoxAnim();
}

void TaskContendBoxPanel::refreshBoxes() {
    for (TaskContendBoxItem* slot : m_slots) slot->refresh();
}

void TaskContendBoxPanel::onRefreshAchieve(AchieveType type) {
    // The observer calls pass on changes of other mission types too, which this page doesn't list.
    if (type != AchieveType::kZhengJi) return;
    std::vector<Achieve> missions = AchieveManager::instance().getAchieveWithSort(type);
    // Sorts by state in the order of the enum. Quality and id are negated to put high values
    // first: within one state quality 4 comes before 3, and at equal quality id 12 comes before
    // 11.
    std::ranges::sort(missions, {}, [](const Achieve& achieve) {
        return std::tuple(achieve.getState(), -missionRow<BoxMissionConfig>(achieve.getId()).quality, -achieve.getId());
    });
    showRows<TaskContendBoxTaskItem>(need("scrollView1"), missions);
}

// ---------------------------------------------------------------- the dialog of a war box

void TaskContendBoxItemInfoPanel::initNode() {
    need("button1").onTap([this] {
        // Checked again at the tap, since the box or the other slots may have changed after the
        // button was last drawn. On refusal the dialog stays open.
        if (!canUnlock(MatchManager::instance().getBox(m_args.index))) return g_scene->showTipByKey("achieve_box_busy");
        MatchManager::instance().onUnlockBoxRequest(m_args.index);
        close();
    });
    need("button2").onTap([this] { finish(); });
    need("button3").onTap([] { g_scene->openDialog("Vip.VipPanel"); });
    observe(MatchManager::instance());
    refresh();
    setTimer(1, [this] { refresh(); }, "clock", Timer::kForever);
}

void TaskContendBoxItemInfoPanel::refresh() {
    const MatchBox* box = MatchManager::instance().getBox(m_args.index);
    // With the slot empty the dialog keeps what it showed last.
    if (!box) return;
    const WarBoxConfig& row = box->getConfig();
    const bool isReady = box->getState() == BoxState::kReceive, isOpening = box->isOpening();
    // True if the box is ready or could be unlocked now. The membership hints below are only for
    // the other case, when the player has to wait: button3 and text1 for those without a
    // membership, text2 for members.
    const bool isFree = isReady || MatchManager::instance().getIfCanOpen();
    const bool isMember = VipManager::instance().getMaxMemberLevel() > 0;
    need<Label>("title").setString(row.name);
    need<Label>("text").setRichText(row.desc);
    need<Chest>("box").show(row.quality, Chest::State::Closed);
    need("jindutiao").setVisible(isOpening);
    need<Label>("jindutiao.num").setString(formatTime("H:M:S", box->getLeftTime()));
    // getProgress() is the part that remains, while the bar shows the part that is done: 0.25 left
    // gives 75 percent.
    need<ProgressBar>("jindutiao.jindu").setPercent((1 - box->getProgress()) * 100);
    need<Button>("button1").setEnabledLook(canUnlock(box));
    need<Button>("button1").setKind(canUnlock(box) ? Button::Kind::Primary : Button::Kind::Secondary);
    need<Button>("button2").setKind(isReady ? Button::Kind::Primary : Button::Kind::Secondary);
    need("button3").setVisible(!isFree && !isMember);
    need("text1").setVisible(!isFree && !isMember && !isOpening);
    need("text2").setVisible(!isFree && isMember && !isOpening);
    // The button has two roles, which finish() tells apart by the same state: it opens a ready
    // box, and otherwise offers to end the wait for the row's cost.
    need<Button>("button2").setString(Serialize::text(isReady ? "achieve_box_open" : "achieve_box_atOnce"));
    need<Button>("button2").setPrice(isReady ? nullptr : Theme::drawing("ingot"), std::to_string(row.cost));
}

// A box that isn't ready, locked or counting down, goes through the confirmation; a ready one is
// opened at no cost.
void TaskContendBoxItemInfoPanel::finish() {
    const MatchBox* box = MatchManager::instance().getBox(m_args.index);
    if (!box) return;
    if (box->getState() == BoxState::kReceive) {  // the countdown has ended while the dialog was open
        MatchManager::instance().onOpenBoxRequest(m_args.index);
        return close();
    }
    // The handlers below run later, so they capture the cost, slot and id instead of the pointer,
    // as the slot may hold another box by then.
    const int cost = box->getConfig().cost;
    openDialog<CostConfirmPanel>({
        .cost = cost,
        .desc = Serialize::text("achieve_box_now"),
        .okHandler =
            [this, cost] {
                // The balance is compared at confirmation, not when the question is put. Either
                // way this dialog closes afterwards.
                if (GamePlayer::instance().isEnoughDiamond(cost))
                    MatchManager::instance().onFinishBoxCDRequest(m_args.index);
                else
                    g_scene->showTipByKey("achieve_noDiamond");
                close();
            },
        .check =
            [index = m_args.index, id = box->id] {
                const MatchBox* now = MatchManager::instance().getBox(index);
                // The offer holds only while the slot has a box with the same config id that still
                // isn't ready. If the countdown ends during the question, this turns false, as
                // there is nothing left to pay for.
                return now && now->id == id && now->getState() != BoxState::kReceive;
            },
    });
}
