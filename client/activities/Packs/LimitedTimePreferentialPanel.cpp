/*
 * Shows the current offer in a dialog and on a home-screen button that opens it. Both read the
 * offer afresh through activity() and getOffer() and keep no copy, so a refresh is enough after a
 * change. Notifications from the ActivityManager redraw them, while the SecondTicks update only
 * the countdowns. Besides opening the dialog on a tap, the button queues it in the
 * PopDialogManager, and the flag behind getIsHaveShow() keeps it from popping up again.
 */
#include "Activity/ActivityManager.h"
#include "Base/SecondTick.h"
#include "Dialog.h"
#include "Home/MenuButton.h"
#include "Item/ItemRow.h"
#include "Packs/ActivityLimitedTimePreferential.h"
#include "Sdk/SdkManager.h"
#include "Serialize.h"
#include "Setting.h"
#include "UI/PopDialogManager.h"
#include "Util/TimeText.h"
#include "platform/Sprite.h"
#include "platform/Widgets.h"

// The dialog of the limited-time offers (限时特惠), and its button on the home screen.

namespace {

constexpr const char* kPanel = "Achieve.LimitedTimePreferentialPanel";

// Looked up at each call and can be null, so test the result before using it.
ActivityLimitedTimePreferential* activity() {
    return NewActivityManager::instance().getActivity<ActivityLimitedTimePreferential>(
        NewActivityType::kLimitedTimePreferential);
}
const Achieve* getOffer() { return activity() ? activity()->getOffer() : nullptr; }

class LimitedTimePreferentialPanel : public Dialog, public ActivityManagerObserver {
public:
    LimitedTimePreferentialPanel() { fileName = "MenuScene/NodeUI/LimitedTimePreferential"; }
    void onActivityChanged(int activityId) override {
        if (activityId == NewActivityType::kLimitedTimePreferential) refresh();
    }

protected:
    void initNode() override;

private:
    void refresh();
    void refreshTime();
    SecondTick m_tick{[this] { refreshTime(); }};
};
REGISTER_DIALOG(LimitedTimePreferentialPanel, kPanel);

void LimitedTimePreferentialPanel::initNode() {
    // Both handlers ask for the offer again at the tap, because it can have changed or gone since
    // the last refresh().
    need("buy").onTap([] {
        if (const Achieve* offer = getOffer()) SdkManager::instance().onApplyBillIDRequest(offer->getConfig().key1);
    });
    need("claim").onTap([] {
        if (const Achieve* offer = getOffer()) AchieveManager::instance().onGetRewardRequest(*offer);
    });
    observe(ActivityManager::instance());
    refresh();
}

void LimitedTimePreferentialPanel::refresh() {
    // Id 0 closes the dialog. With another id but no offer the dialog stays open with both buttons
    // hidden, until a later change brings the offer.
    if (!activity() || activity()->getCurentAchieveId() == 0) return close();
    const Achieve* offer = getOffer();
    need("buy").setVisible(offer && !offer->isFinished());
    need("claim").setVisible(offer && offer->isFinished());
    refreshTime();
    if (!offer) return;  // the next offer hasn't arrived yet
    const auto& row = missionRow<PushGiftConfig>(offer->getId());
    need<Sprite>("picture").setTexture(pictureOf("MenuScene/" + row.picture + ".png"));  // can be missing
    need<Button>("buy").setString(std::to_string(row.recharge_price) + Serialize::text("achieve_TimePreferential_3_c"));
    need<ItemRow>("rewards").show(offer->getRewardList());
}

void LimitedTimePreferentialPanel::refreshTime() {
    const int64_t left = activity() ? activity()->getOfferTime() : 0;
    need("clock").setVisible(left > 0);
    need<Label>("clock.time").setString(formatTime("H:M:S", left));
}

// ---------------------------------------------------------------- button

class AchieveTimePreferentialBtn : public MenuButton, public ActivityManagerObserver {
public:
    void onActivityChanged(int activityId) override;
    int64_t getLeftTime() const override {
        const int64_t left = activity() ? activity()->getOfferTime() : 0;
        // Without time left the button reports kStays instead of 0, since a finished offer stays
        // on the button after its countdown.
        return left > 0 ? left : kStays;
    }

protected:
    void initTap() override;
    void addCustomListener() override;
    std::optional<bool> getDefaultVisible() const override { return getOffer() != nullptr; }
    // Returns no value, so that getDefaultVisible() decides whether the button is visible.
    std::optional<bool> getRedDotValue() const override { return {}; }

private:
    void showPanel();
    void refreshTime();
    std::string m_name;  // the caption that the button shows when there is no countdown
    SecondTick m_tick{[this] { refreshTime(); }};
};
REGISTER_VIEW(AchieveTimePreferentialBtn, "Achieve.AchieveTimePreferentialBtn");

void AchieveTimePreferentialBtn::initTap() {
    // Has to be read before the first refreshTime(), which overwrites the caption with the
    // countdown or with m_name.
    m_name = button().need<Label>("caption").getString();
    button().onTap([this] {
        if (!isPlaying() && getOffer() && !isAuditVersion()) g_scene->openDialog(kPanel);
    });
}

void AchieveTimePreferentialBtn::addCustomListener() {
    observe(ActivityManager::instance());
    refreshTime();
    showPanel();
}

void AchieveTimePreferentialBtn::onActivityChanged(int activityId) {
    if (activityId != NewActivityType::kLimitedTimePreferential) return;
    // showPanel() comes last because it tests the button's visibility, which refresh() may just
    // have changed.
    refresh();
    refreshTime();
    showPanel();
}

void AchieveTimePreferentialBtn::showPanel() {
    // A finished offer counts even when its time is over, while an unfinished one counts only
    // until then. getOffer() is tested first, and a non-null offer implies that activity() isn't
    // null in the later terms.
    const auto isNews = [] {
        return getOffer() && (getOffer()->isFinished() || !activity()->isOfferOver()) && !activity()->getIsHaveShow() &&
               !isAuditVersion();
    };
    if (!isNews() || !getCurVisible()) return;
    // The condition is tested again when the queue calls `func`, because the offer can end while
    // the dialog waits. The lambda copies isNews, which captures nothing, so the entry doesn't
    // depend on this button still existing.
    PopDialogManager::instance().addPopDialog({
        .name = kPanel,
        .func = [isNews]() -> Dialog* {
            if (!isNews()) return nullptr;
            // Set here and not when queueing, so that an entry that is never reached doesn't use
            // up the pop-up.
            activity()->setIsHaveShow();
            return g_scene->openDialog(kPanel);
        },
        .scenes = {"MenuScene"},
        .onlyone = true,
        .bCheck = true,
    });
}

void AchieveTimePreferentialBtn::refreshTime() {
    const int64_t left = activity() ? activity()->getOfferTime() : 0;
    button().need<Label>("caption").setString(left > 0 ? formatShortTime(left) : m_name);
}

}  // namespace
