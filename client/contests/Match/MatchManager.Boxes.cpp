/*
 * Keeps the list of war boxes in step with the server and tells observers which boxes came, went
 * or finished. One timer serves the countdowns, and m_countingSlots remembers which slots were
 * counting at the last check. Opening a box at once is a chain of requests, in which m_atOnce
 * carries the slot from one reply to the next. Ids of boxes won in a match gather in m_newBoxIds
 * until showBattleEndReward() uses them up.
 */
#include <algorithm>
#include <utility>

#include "Match/MatchManager.h"
#include "Net/Socket.h"
#include "Player/GamePlayer.h"
#include "Scene.h"
#include "UI/PopDialogManager.h"
#include "Util/FindIn.h"
#include "Vip/VipManager.h"
#include "WarBoxes/DepotBoxEffect.h"
#include "platform/Application.h"
#include "proto/Match.pb.h"
#include "shared/account/VipConfig.h"

// The part of MatchManager that handles war boxes.

void MatchManager::listenToBoxes() {
    listen(&MatchManager::onGetBoxInfoReply);
    // This handler and the next check isRefused() themselves, because they have to clear m_atOnce
    // after a refusal too.
    listen(&MatchManager::onUnlockBoxReply);
    listen(&MatchManager::onFinishBoxCDReply);
    listenReply(&MatchManager::onOpenBoxReply);
}

const MatchBox* MatchManager::getBox(int index) const { return findIn(m_boxes, index, &MatchBox::index); }

bool MatchManager::getIfCanOpen() const {
    const int level = VipManager::instance().getMaxMemberLevel();
    const auto member = VipConfig::find(level);
    // The limit on simultaneous countdowns is 1 without a member level, open_box_num if the level
    // has a row, and 2 if it has none. With a limit of 2, one opening and one locked box give
    // true, but two opening boxes give false.
    const int max = level <= 0 ? 1 : member ? member->open_box_num : 2;
    const auto count = [this](BoxState state) { return std::ranges::count(m_boxes, state, &MatchBox::getState); };
    return count(BoxState::kOpening) < max && count(BoxState::kLock) > 0;
}

bool MatchManager::hasBoxRed() const {
    return getIfCanOpen() || std::ranges::count(m_boxes, BoxState::kReceive, &MatchBox::getState) > 0;
}

void MatchManager::onGetBoxInfoRequest() { Socket::instance().send(msg::msgc11212()); }
void MatchManager::onGetBoxInfoReply(const msg::msgs11212& reply) {
    // Boxes in the first list after the start of the client don't count as new.
    if (std::exchange(m_hasBoxInfo, true) && m_collectsNewBoxes) {
        // Here id() is the slot and num() the box id. getBox() still reads the old list, as
        // m_boxes is replaced further down. If slot 2 held box 301, another 301 there is skipped,
        // while 302 counts as new.
        for (const msg::msgitemreward& told : reply.box_id_list()) {
            const MatchBox* old = getBox(told.id());
            if (told.num() > 0 && (!old || old->id != told.num())) m_newBoxIds.push_back(told.num());
        }
    }
    std::vector<MatchBox> boxes;
    for (const msg::msgbox& told : reply.box_list()) {
        if (told.box_id() > 0)
            boxes.push_back({.index = told.box_index(),
                             .id = told.box_id(),
                             .isLocked = told.state() == static_cast<int>(BoxState::kLock),
                             .endTime = told.end_time()});
    }
    // From here on, m_boxes is the new list and boxes the old one, so observers already see the
    // new state when they are notified.
    boxes.swap(m_boxes);
    const auto isIn = [](const std::vector<MatchBox>& list, const MatchBox& box) {
        return std::ranges::any_of(list,
                                   [&](const MatchBox& one) { return one.index == box.index && one.id == box.id; });
    };
    // Slot and id must both match. A box that replaces another in its slot is therefore reported
    // as a removal first and as an addition afterwards.
    for (const MatchBox& old : boxes) {
        if (!isIn(m_boxes, old)) notifyObservers(&MatchObserver::onRemoveBox, old);
    }
    // Loops over a copy, so the loop stays valid even if an observer causes a change to m_boxes.
    for (const MatchBox& box : std::vector(m_boxes)) {
        if (!isIn(boxes, box)) notifyObservers(&MatchObserver::onAddBox, box);
    }
    countBoxes();
    notifyObservers(&MatchObserver::getBoxInfo);
    EventDispatcher::instance().dispatcher(match_boxes_changed);
}

// Starts or stops the timer. All boxes with a countdown share the same timer.
void MatchManager::countBoxes() {
    std::set<int> counting;
    for (const MatchBox& box : m_boxes) {
        if (box.isOpening()) counting.insert(box.index);
    }
    // After the swap, counting holds the previous slots. The timer is set only on the change from
    // no countdown to some, so a second box joins the running timer without restarting its second.
    counting.swap(m_countingSlots);
    constexpr const char* kTimer = "MatchManager.boxes";
    Timer& timer = Application::instance().getTimer();
    if (m_countingSlots.empty())
        timer.removeTimer(kTimer);
    else if (counting.empty())
        timer.setTimer(1, [] { instance().tickBoxes(); }, kTimer, Timer::kForever);
}

void MatchManager::tickBoxes() {
    notifyObservers(&MatchObserver::updateTime);
    // Copied first, because countBoxes() replaces the set. If it was {1, 3} and is now {3}, the
    // box in slot 1 is reported as finished.
    const std::set<int> before = m_countingSlots;
    countBoxes();
    for (const int index : before) {
        if (!m_countingSlots.contains(index)) notifyBox(index, &MatchObserver::onFinishBoxCD);
    }
}

void MatchManager::notifyBox(int index, void (MatchObserver::*notice)(const MatchBox&)) {
    const MatchBox* box = getBox(index);
    if (!box) return;
    // Observers get a copy, which stays valid even if the list changes while they run.
    notifyObservers(notice, MatchBox(*box));
    EventDispatcher::instance().dispatcher(match_boxes_changed);
}

// ---------------------------------------------------------------- opening a box

void MatchManager::onUnlockBoxRequest(int index) {
    Socket::instance().sendAndLock<msg::msgc11213>([&](auto& request) { request.set_box_index(index); });
}
void MatchManager::onFinishBoxCDRequest(int index) {
    Socket::instance().sendAndLock<msg::msgc11218>([&](auto& request) { request.set_box_index(index); });
}
void MatchManager::onOpenBoxRequest(int index) {
    Socket::instance().sendAndLock<msg::msgc11211>([&](auto& request) { request.set_box_index(index); });
}

void MatchManager::onOpenBoxAtOnceRequest(int index) {
    const MatchBox* box = getBox(index);
    if (!box) return;
    // A box that is ready needs no payment, so it skips the diamond check and the chain. Otherwise
    // the chain is unlock, finish, open, or just finish and open.
    if (box->getState() == BoxState::kReceive) return onOpenBoxRequest(index);
    if (!GamePlayer::instance().checkDiamond(box->getConfig().cost)) return;
    m_atOnce = index;
    // If no other countdown can start, the player can still pay for opening the locked box.
    if (box->isLocked && getIfCanOpen())
        onUnlockBoxRequest(index);
    else
        onFinishBoxCDRequest(index);
}

void MatchManager::onUnlockBoxReply(const msg::msgs11213& reply) {
    // Clears m_atOnce before the refusal check, so that a refused request can't continue the chain
    // at a later reply.
    const bool isAtOnce = std::exchange(m_atOnce, 0) == reply.box_index();
    if (isRefused(reply)) return;
    setEndTime(reply.box_index(), reply.end_time());
    notifyBox(reply.box_index(), &MatchObserver::onUnlockBox);
    if (!isAtOnce) return;
    // Set again, because onFinishBoxCDReply() needs it to know that it should open the box.
    m_atOnce = reply.box_index();
    onFinishBoxCDRequest(m_atOnce);
}

void MatchManager::onFinishBoxCDReply(const msg::msgs11218& reply) {
    const bool isAtOnce = std::exchange(m_atOnce, 0) == reply.box_index();
    if (isRefused(reply)) return;
    setEndTime(reply.box_index(), serverTime());
    notifyBox(reply.box_index(), &MatchObserver::onFinishBoxCD);
    if (isAtOnce) onOpenBoxRequest(reply.box_index());
}

void MatchManager::setEndTime(int index, int64_t endTime) {
    const auto box = std::ranges::find(m_boxes, index, &MatchBox::index);
    if (box == m_boxes.end()) return;
    // Also needed after a finish reply, since a locked box can be paid for without an unlock
    // before it.
    box->isLocked = false;
    box->endTime = endTime;
    countBoxes();
}

void MatchManager::onOpenBoxReply(const msg::msgs11211& reply) {
    g_scene->showReward(rewardsOf(reply.reward_list()));
    const auto found = std::ranges::find(m_boxes, reply.box_index(), &MatchBox::index);
    if (found == m_boxes.end()) return;
    // Copied before erase(), which invalidates the iterator. The observers below get this copy
    // when the list no longer contains the box.
    const MatchBox box = *found;
    m_boxes.erase(found);
    countBoxes();
    notifyObservers(&MatchObserver::onRemoveBox, box);
    notifyObservers(&MatchObserver::onOpenBox, box);
    EventDispatcher::instance().dispatcher(match_boxes_changed);
}

// ---------------------------------------------------------------- new boxes after a match

std::map<int, int> MatchManager::getNewBoxQualityList() const {
    std::map<int, int> counts;
    // A temporary box with just the id is enough to look up the quality. Boxes of qualities 1, 3
    // and 3 give {1: 1, 3: 2}.
    for (const int id : m_newBoxIds) ++counts[MatchBox{.id = id}.getConfig().quality];
    return counts;
}

void MatchManager::showBattleEndReward() {
    // The flag is used up by the first call, so further calls do nothing until it is set again.
    if (!std::exchange(m_isEnableShowReward, false)) return;
    const std::map<int, int> won = getNewBoxQualityList();
    m_newBoxIds.clear();
    m_collectsNewBoxes = false;
    if (won.empty()) return;
    PopDialogManager::instance().addPopDialog({
        .func = [level = won.rbegin()->first]() -> Dialog* {
            return &g_scene->openDialog<DepotBoxEffect>({.level = level});
        },
        .level = DialogLevel::kThrLevel,
    });
}
