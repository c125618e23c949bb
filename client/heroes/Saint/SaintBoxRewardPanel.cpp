/*
 * Lists the reward boxes of the saint levels and lets the player claim them. refresh() sorts the
 * boxes by state and queues their ids in m_waiting; addRow() then takes one id at a time and
 * creates the row or reuses the one in m_rows. A row stores only the id of its box and reads the
 * state from SaintInfo, so it must be refreshed after a change. A claim goes out through
 * HeroManager, whose notification makes the panel build the list again.
 */
#include <algorithm>
#include <deque>
#include <map>

#include "Dialog.h"
#include "Elements/Marks.h"
#include "Hero/HeroManager.h"
#include "Item/ItemRow.h"
#include "NodeView.h"
#include "Serialize.h"
#include "platform/Label.h"
#include "platform/ScrollView.h"
#include "platform/Widgets.h"

// A row with the reward box of one saint level.
class RewardItemView : public NodeView {
public:
    struct Args {
        int boxId = 1;
    };
    explicit RewardItemView(const Args& args);
    void refresh();

protected:
    void initNode() override;

private:
    const int m_boxId;
};

// The dialog "武圣宝箱". Boxes that can be claimed come first, claimed boxes last.
class SaintBoxRewardPanel : public Dialog, public HeroObserver {
public:
    SaintBoxRewardPanel();
    void onPickupSaintLevReward() override { refresh(); }

protected:
    void initNode() override;

private:
    void refresh();
    void addRow();
    std::map<int, std::shared_ptr<RewardItemView>> m_rows;  // by box id
    std::deque<int> m_waiting;                              // boxes whose rows haven't been added yet
};
REGISTER_DIALOG(SaintBoxRewardPanel, "Hero.SaintBoxRewardPanel");
REGISTER_VIEW(RewardItemView, "Hero.RewardItemView");

namespace {
// The id must belong to a box in SaintInfo, because the result of the search is dereferenced
// directly. The panel takes its ids from this same list.
const SaintInfo::Box& boxOf(int id) {
    const auto& boxes = HeroManager::instance().getSaintInfo().getReachRewardList();
    return *std::ranges::find(boxes, id, &SaintInfo::Box::id);
}
}  // namespace

RewardItemView::RewardItemView(const Args& args) : m_boxId(args.boxId) {
    fileName = "GameScene/NodeUI/WuShengRewardList";
}

void RewardItemView::initNode() {
    const SaintInfo::Box& box = boxOf(m_boxId);
    need<ItemRow>("items").show(box.reward);
    need<Label>("level").setString(Serialize::format("Hero_saintLevel", box.level));
    need("button").onTap([id = m_boxId] {
        // The state is read at the tap and not when the row is built, because the box may have
        // changed in between.
        if (boxOf(id).state == SaintBoxState::kOpen)
            HeroManager::instance().onPickupSaintLevRewardRequest(id);
        else
            g_scene->showTipByKey("Activity_notReached");
    });
    refresh();
}

void RewardItemView::refresh() {
    const SaintBoxState state = boxOf(m_boxId).state;
    // A claimed box shows the "yilingqu" mark in place of the button. A locked box keeps the
    // button with a disabled look, and a tap on it shows the tip from initNode().
    need("button").setVisible(state != SaintBoxState::kClose);
    need<Button>("button").setEnabledLook(state != SaintBoxState::kLock);
    need("yilingqu").setVisible(state == SaintBoxState::kClose);
    need<Label>("level").setColorId(state == SaintBoxState::kOpen ? "A2" : "New3");
    need<Chest>("chest").setState(state == SaintBoxState::kOpen    ? Chest::State::Ready
                                  : state == SaintBoxState::kClose ? Chest::State::Taken
                                                                   : Chest::State::Closed);
}

SaintBoxRewardPanel::SaintBoxRewardPanel() {
    fileName = "GameScene/NodeUI/WuShengReward";
    isQuickExit = true;
}

void SaintBoxRewardPanel::initNode() {
    need("closebg").onTap([this] { close(); });
    refresh();
    observe(HeroManager::instance());
}

void SaintBoxRewardPanel::refresh() {
    std::vector<std::pair<int, int>> order;
    for (const SaintInfo::Box& box : HeroManager::instance().getSaintInfo().getReachRewardList())
        order.emplace_back(-static_cast<int>(box.state), box.id);
    std::ranges::sort(order);
    // A new refresh can come while rows are still being added. Without this, the ids left over
    // would be queued a second time.
    m_waiting.clear();
    for (const auto& [state, id] : order) m_waiting.push_back(id);
    // m_rows still owns the rows after they leave the list, so addRow() can put them back.
    need<ScrollView>("scrollView").clear(false);
    addRow();
}

// Adds the next row and starts a timer for the one after it, so that the rows appear one by one.
void SaintBoxRewardPanel::addRow() {
    if (m_waiting.empty()) return;
    const int id = m_waiting.front();
    m_waiting.pop_front();
    // For a new id, the map creates a null entry. Since row is a reference, the assignment below
    // stores the new view in m_rows.
    auto& row = m_rows[id];
    if (!row)
        row = create<RewardItemView>(RewardItemView::Args{id});
    else
        row->refresh();
    need<ScrollView>("scrollView").pushNode(row);
    // The first row appears at once and the others follow at this interval, so ten boxes are
    // complete after about 0.27 seconds.
    setTimer(0.03f, [this] { addRow(); }, "rows");
}
