/*
 * Draws one build queue as a padlock, an idle strip or a strip with a running upgrade, and decides
 * what a tap does in each state. refresh() derives the state anew from the queue; server records
 * and timers lead back to it, while updateTime() only moves the countdown and the bar.
 * TerrBuildQueueStrips recognises locked queues by the content size that fit() sets, so both must
 * keep using the same constants.
 */
#include "Buildings/TerrBuildQueueView.h"

#include "Buildings/TerrBuildQueueUnlockPanel.h"
#include "Dialog.h"
#include "Home/MenuScene.h"
#include "Serialize.h"
#include "Util/NodeUtil.h"
#include "Util/TimeText.h"
#include "Vip/PrivilegeManager.h"
#include "platform/Widgets.h"

REGISTER_VIEW(TerrBuildQueueView, "Territory.TerrBuildQueueView");

namespace {
constexpr Size kStrip{128, 40}, kPadlock{40, 40};
constexpr float kGap = 4;
}  // namespace

void TerrBuildQueueView::init() {
    View::init();
    Node& layout = loadLayout("MenuScene/NodeUI/Building2");
    setContentSize(layout.getContentSize());
    layout.setPlacement({.left = 0, .bottom = 0});
    layout.need("bg2").onTap([this] { onTouch(); });
}

void TerrBuildQueueView::onEnter() {
    observe(m_queue);
    observe(TerrBuildManager::instance());
    // Clears both flags so that a map move or notice whose callback never came can't leave the
    // view ignoring taps.
    m_isBlocking = m_doingAction = false;
    refresh();
}

void TerrBuildQueueView::refresh() {
    m_queue.updateState();  // the rental period may have ended
    const TerrBuild* build = m_queue.getUpgradingBuild();
    // A running upgrade outweighs the lock: if the rental period ends meanwhile, the strip still
    // shows the building and onTouch() can still speed it up.
    const bool isLocked = m_queue.isLocked() && !build;
    const bool isIdle = !isLocked && !build;
    fit(isLocked);
    need("mode1").setVisible(isLocked);
    need("mode2").setVisible(isIdle);
    need("mode3").setVisible(build != nullptr);
    showOrnament(isIdle, need("mode2"), "KongXian1");
    showOrnament(build != nullptr, need("mode3"), "Building");
    if (!build) return;
    need<Label>("mode3.name").setString(build->getName());
    showFree(build->isInFreeTime());
    updateTime(build->getLeftTime(), build->getProgress());
}

void TerrBuildQueueView::fit(bool isLocked) {
    m_csNode->setContentSize(isLocked ? kPadlock : kStrip);
    setContentSize(m_csNode->getContentSize());
}

// Places the padlocks first, from left to right, because they decide where the strips start. The
// strips then go upwards in reverse order, so the first child ends on top. With one padlock and
// two strips, the padlock is at 0, the last strip at 40 + 4 = 44 and the first at 88.
void TerrBuildQueueStrips::onChildChanged() {
    const auto put = [](Node& strip, float left, float bottom) {
        const Vec anchor = strip.getAnchorPoint();
        const Size size = strip.getContentSize();
        strip.setPosition(left + anchor.x * size.width, bottom + anchor.y * size.height);
    };
    const auto& strips = getChildren();
    float left = 0, bottom = 0;
    for (const auto& strip : strips) {
        if (strip->getContentSize() != kPadlock) continue;
        put(*strip, left, 0);
        left += kPadlock.width + kGap;
        bottom = kPadlock.height + kGap;
    }
    for (auto strip = strips.rbegin(); strip != strips.rend(); ++strip) {
        if ((*strip)->getContentSize() == kPadlock) continue;
        put(**strip, 0, bottom);
        bottom += kStrip.height + kGap;
    }
}

void TerrBuildQueueView::refreshSoon(float time) {
    setTimer(time, [this] { refresh(); }, "refresh");
}

void TerrBuildQueueView::showFree(bool isFree) {
    need("mode3.free").setVisible(isFree);
    need("mode3.time").setVisible(!isFree);
}

void TerrBuildQueueView::updateTime(int64_t leftTime, float shareLeft) {
    // With no time left the old text stays. If the building still counts as upgrading a second
    // later, refresh() calls this method again and the wait repeats.
    if (leftTime <= 0) return refreshSoon(1);
    need<Label>("mode3.time").setString(formatTime("H:M:S", leftTime));
    // The share is what remains, so 0.25 fills the bar to 75 percent.
    need<ProgressBar>("mode3.jindutiao").setPercent(100 - 100 * shareLeft);
}

void TerrBuildQueueView::updateBuildQueue(const TerrBuildQueue& queue) {
    if (&queue == &m_queue) refresh();
}

// ---------------------------------------------------------------- taps

void TerrBuildQueueView::onTouch() {
    if (TerrBuild* build = m_queue.getUpgradingBuild()) return speedUp(*build);
    if (!m_queue.isLocked()) return upgradeNext();
    if (m_queue.isVipBuildQueue())
        PrivilegeManager::instance().hasPrivilege(Privilege::kBuildQueueUnlock, true);
    else
        g_scene->openDialog<TerrBuildQueueUnlockPanel>({.queueId = m_queue.getId()});
}

void TerrBuildQueueView::speedUp(TerrBuild& build) {
    // Drops further taps until `unblock` has run.
    if (std::exchange(m_isBlocking, true)) return;
    const std::weak_ptr<Node> self = weak_from_this();
    const auto unblock = [self] {
        if (const auto view = self.lock()) static_cast<TerrBuildQueueView&>(*view).m_isBlocking = false;
    };
    if (build.isInFreeTime()) {
        MenuScene::focuse(build.getConfigId(), [&build, unblock] {
            unblock();
            // The upgrade may have ended while the map was moving, so the state is checked again
            // before the request.
            if (!build.isUpgrading()) return;
            build.requestAccerlate(TerrAccelerateSkipMode::kInFreeTime);
        });
        return;
    }
    MenuScene::focuse(build.getConfigId(), build.requestAccerlate(*g_scene, true), unblock);
}

void TerrBuildQueueView::upgradeNext() {
    const int64_t left = m_queue.getLeftTime();
    const std::string rental =
        left > 0 ? Serialize::format("Territory_leftTime", secondToDayText(static_cast<double>(left))) : "";
    if (!rental.empty()) showRentalTime(rental);
    TerrBuild* build = TerrBuildManager::instance().getRecommendUpgradeBuild();
    if (!build) {
        g_scene->showTipByKey("Territory_queue_nothing");
        return;
    }
    Dialog* panel = build->request(TerrBuildRequestMode::kUpgrade);
    if (panel) panel->setVisible(false);
    if (panel && !rental.empty()) g_scene->showTips(rental);  // the dialog covers the notice next to the queue
    MenuScene::focuse(build->getConfigId(), panel);
}

void TerrBuildQueueView::showRentalTime(const std::string& text) {
    // The last step of the sequence clears the flag, about 0.5 + 1.25 + 2.5 = 4.25 seconds later.
    // Until then, further taps don't restart the notice.
    if (std::exchange(m_doingAction, true)) return;
    Node& notice = need("mode2.bg");
    need<Label>("mode2.bg.info").setString(text);
    notice.setVisible(true);
    notice.runAction(sequence(fadeTo(0, 0), fadeIn(0.5f), delay(1.25f), fadeOut(2.5f), hide(),
                              call([this] { m_doingAction = false; })));
}
