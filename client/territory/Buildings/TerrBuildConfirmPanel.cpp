/*
 * Shows one of the questions about build queues and passes the answer to the handlers in Args.
 * initNode() selects the part of the layout for the mode, and refreshTime() fills it again
 * whenever the building reports its time. For kImmFinish, the price calculated there is the one
 * that confirm() charges, and the dialog closes by itself once the rest of the upgrade is free.
 * The handlers run after close(), so they can open further dialogs.
 */
#include "Buildings/TerrBuildConfirmPanel.h"

#include "Buildings/TerrBuildManager.h"
#include "Player/GamePlayer.h"
#include "Serialize.h"
#include "Util/TimeText.h"
#include "Vip/PrivilegeManager.h"
#include "platform/Widgets.h"

REGISTER_DIALOG(TerrBuildConfirmPanel, "Territory.TerrBuildConfirmPanel");

TerrBuildConfirmPanel::TerrBuildConfirmPanel(Args args) : m_args(std::move(args)) {
    fileName = "MenuScene/NodeUI/Building3";
}

void TerrBuildConfirmPanel::initNode() {
    // m_build stays null if the question isn't about a certain building; the times are then
    // neither observed nor shown.
    m_build = TerrBuildManager::instance().getBuildBy(m_args.buildId);
    // The layout needs a node for each mode, from \"mode\" plus the number of kImmFinish to that
    // of kQueueFull. All but one are hidden, and m_panel must be set before the child nodes below
    // are looked up.
    for (int mode = static_cast<int>(TerrAccelerateMode::kImmFinish);
         mode <= static_cast<int>(TerrAccelerateMode::kQueueFull); ++mode) {
        Node& panel = need("mode" + std::to_string(mode));
        panel.setVisible(mode == static_cast<int>(m_args.mode));
        if (panel.isVisible()) m_panel = &panel;
    }
    if (m_args.mode == TerrAccelerateMode::kImmFinish) {
        if (m_build)
            m_panel->need<Label>("title").setString(Serialize::format("Territory_speedUp_title", m_build->getName()));
        m_panel->need("xzk").onTap([this] { openDialog("Vip.VipPanel"); });
        refreshVip();
    }
    refreshTime();

    m_panel->need("button1").onTap([this] {
        if (isClosing()) return;
        // The handler is copied, so that the call doesn't depend on the dialog's members after
        // close().
        const auto cancel = m_args.cancelHandler;
        close();
        if (cancel) cancel();
    });
    m_panel->need("button2").onTap([this] { confirm(); });
}

void TerrBuildConfirmPanel::onEnter() {
    observe(VipManager::instance());
    if (!m_build) return;
    // The building is observed before its state is updated, so that a change reported by the
    // update also reaches this dialog.
    observe(*m_build);
    m_build->updateState();
}

void TerrBuildConfirmPanel::refreshVip() {
    for (const char* child : {"xzk", "vip"}) m_panel->need(child).setVisible(!VipManager::instance().isFullMember());
}

void TerrBuildConfirmPanel::refreshTime() {
    if (!m_build) return;
    const int64_t left = m_build->getLeftTime();
    const auto clock = [](int64_t seconds) { return formatTime("H:M:S", seconds); };
    if (m_args.mode == TerrAccelerateMode::kQueueFull) {
        m_panel->need<Label>("text").setString(
            Serialize::format("Territory_queue_fullAsk", m_build->getName(), clock(left)));
    } else if (m_args.mode == TerrAccelerateMode::kImmFinish) {
        const int64_t freeTime = PrivilegeManager::instance().getPrivilegeNumBy(Privilege::kBuildTime);
        // With 1000 seconds left, 300 free and a total of 2000, the player pays for 700 seconds
        // and the bar shows 50 percent. A total of 0 counts as done.
        const int64_t toBuy = std::max<int64_t>(0, left - freeTime), total = m_build->getUpgradeTime();
        m_price = m_build->getAccerlateCost(left);
        m_panel->need<Label>("button2.price").setString(std::to_string(m_price));
        m_panel->need<Label>("text").setString(
            Serialize::format("Territory_speedUp_time", clock(toBuy), clock(freeTime)));
        m_panel->need<Label>("time").setString(Serialize::format("Territory_leftTime", clock(left)));
        const float done = total > 0 ? static_cast<float>(total - left) / static_cast<float>(total) : 1;
        m_panel->need<ProgressBar>("jindubg.jindu").setPercent(std::clamp(done, 0.f, 1.f) * 100);
    }
}

void TerrBuildConfirmPanel::updateTime(int64_t) {
    if (isClosing()) return;
    // m_build can be used without a check, because onEnter() observes a building only if there is
    // one. In the free time there is nothing left to buy.
    if (m_args.mode == TerrAccelerateMode::kImmFinish && m_build->isInFreeTime()) {
        g_scene->showTipByKey("Territory_freeNow");
        return close();
    }
    refreshTime();
}

void TerrBuildConfirmPanel::onGetVipInfo() {
    // A change of the VIP status can change the free time, and with it the price.
    if (m_args.mode != TerrAccelerateMode::kImmFinish) return;
    refreshVip();
    refreshTime();
}

void TerrBuildConfirmPanel::confirm() {
    if (isClosing()) return;
    // The handler may open this dialog again, so it has to be closed first.
    const auto finish = [this](TerrAccelerateSkipMode mode) {
        const auto ok = m_args.okHandler;
        close();
        if (ok) ok(mode);
    };
    // The other modes cost nothing here, so the answer goes straight to the handler.
    if (m_args.mode != TerrAccelerateMode::kImmFinish || !m_args.okHandler)
        return finish(TerrAccelerateSkipMode::kNone);
    // With a price, kNoTips makes TerrBuild send its request twice; at price 0, kNone sends it
    // once.
    const auto mode = m_price > 0 ? TerrAccelerateSkipMode::kNoTips : TerrAccelerateSkipMode::kNone;
    // The payment may be confirmed after this dialog is gone. `finish` holds a plain `this`, so it
    // may run only while the weak pointer can still be locked.
    const std::weak_ptr<Node> self = weak_from_this();
    GamePlayer::instance().costDiamond({
        .cost = m_price,
        .okHandler =
            [self, finish, mode] {
                // the dialog closes when the rest of the upgrade becomes free
                const auto alive = self.lock();
                if (alive && alive->isRunning()) finish(mode);
            },
        .desc = Serialize::text("Territory_finishNow"),
    });
}
