/*
 * Shows packs that AchieveManager keeps as missions: one in state kUpdating is on sale, a finished
 * one can be claimed. GiftMainPanel makes a GiftDayTabNode for a page, which turns the result of
 * getPacks into rows of GiftDayTabItemView. Dialog and page observe the manager separately, the
 * dialog for the dots on its tabs and the page for its rows, and both read everything anew at each
 * notice. Purchases go through SdkManager; claims and the daily box go through AchieveManager.
 */
#include <algorithm>

#include "Bag/OwnedNote.h"
#include "Dialog.h"
#include "Elements/Backgrounds.h"
#include "Item/ItemRow.h"
#include "Missions/AchieveManager.h"
#include "NodeUI.h"
#include "NodeView.h"
#include "RedDot/RedDotManager.h"
#include "Sdk/SdkManager.h"
#include "Serialize.h"
#include "UI/ShowRows.h"
#include "Util/NodeUtil.h"
#include "platform/Art.h"
#include "platform/Widgets.h"

// The dialog of gift packs for money (礼包), with a page for daily packs and a page for weekly packs. Weekly packs can
// only be bought in their order.

namespace {

constexpr const char *kDayPage = "day", *kWeekPage = "week";  // names of the pages

// Adds to a mission what depends on its place in the list and can't be told from the mission
// alone.
struct GiftPack {
    Achieve achieve;
    bool isLocked = false;  // the previous pack must be bought first
    bool isFirst = false;
};

std::vector<GiftPack> getPacks(AchieveType type) {
    std::vector<GiftPack> packs;
    bool isOnSale = false;
    for (const Achieve& achieve : AchieveManager::instance().getAchieveWithSort(type)) {
        // The flag is read before this pack updates it, so the first weekly pack on sale stays
        // open and everything after it is locked. Finished, on sale, on sale gives open, open,
        // locked. Daily packs are never locked.
        packs.push_back({.achieve = achieve, .isLocked = type == AchieveType::kWeekGift && isOnSale});
        isOnSale |= achieve.getState() == AchieveState::kUpdating;
    }
    // front() needs an element, so an empty list is left alone.
    if (!packs.empty()) packs.front().isFirst = true;
    return packs;
}

// True when something waits to be taken: a finished pack or, for the daily type only, the box. The
// dot at the entrance and the dots on the tabs share this check, so they agree.
bool hasGift(AchieveType type) {
    const AchieveManager& gifts = AchieveManager::instance();
    return gifts.hasAchieveFinish(type) || (type == AchieveType::kDayGift && gifts.isHaveGiftDayBox());
}
const RedDot doorDot({
    .node = "sceneUI.huodong.gift",
    .events = {activity_gift_state_changed},
    .check = [] { return hasGift(AchieveType::kDayGift) || hasGift(AchieveType::kWeekGift); },
});

// ---------------------------------------------------------------- pack

class GiftDayTabItemView : public NodeView {
public:
    GiftDayTabItemView() { fileName = "MenuScene/NodeUI/GiftMainDay"; }
    void setModel(const GiftPack& pack);

private:
    // Each type has its own table, so an id must be looked up by type. Whatever isn't weekly is
    // read as a daily pack.
    static int priceOf(const Achieve& achieve) {
        return achieve.getType() == AchieveType::kWeekGift ? missionRow<WeekGiftConfig>(achieve.getId()).recharge_price
                                                           : missionRow<DayGiftConfig>(achieve.getId()).recharge_price;
    }
    void showBundle(const Achieve& achieve, int price);
};

void GiftDayTabItemView::setModel(const GiftPack& pack) {
    const Achieve& achieve = pack.achieve;
    const int price = priceOf(achieve);
    const bool isOnSale = achieve.getState() == AchieveState::kUpdating,
               isWeekly = achieve.getType() == AchieveType::kWeekGift;
    showBundle(achieve, price);
    need<Label>("name").setString(achieve.getName());
    RewardList rewards = achieve.getRewardList();
    // The first row takes at most two rewards and the second takes the rest: five become 2 and 3,
    // one becomes 1 and 0. Without the minimum the iterator would pass the end of a list with a
    // single reward.
    const auto half = std::min<ptrdiff_t>(std::ssize(rewards), 2);
    need<ItemRow>("items1").show({rewards.begin(), rewards.begin() + half});
    need<ItemRow>("items2").show({rewards.begin() + half, rewards.end()});
    // At most one weekly pack is on sale and not locked, so this light marks the next one to buy.
    // Daily packs are lit only when they can be claimed.
    need("light").setVisible(achieve.isFinished() || (isWeekly && isOnSale && !pack.isLocked));
    // getPacks also flags packs after the one on sale that are no longer for sale themselves, and
    // those get no lock.
    need("lock").setVisible(pack.isLocked && isOnSale);
    need("cord").setVisible(isWeekly && !pack.isFirst);
    need("buy").setVisible(isOnSale && !pack.isLocked);
    need<Button>("buy").setString(Serialize::format("System_RechargeMainUI_price", price));
    // Both handlers capture copies, because pack is a reference that need not live until the tap.
    need("buy").onTap([id = achieve.getConfig().key1] { SdkManager::instance().onApplyBillIDRequest(id); });
    need("claim").setVisible(achieve.isFinished());
    need("claim").onTap([achieve] { AchieveManager::instance().onGetRewardRequest(achieve); });
    need("claimed").setVisible(achieve.isClaimed());
    std::string note;
    for (const RewardItem& reward : rewards) {
        // Keeps the first warning found and skips the remaining rewards. A claimed pack gets an
        // empty note.
        if (note.empty() && !achieve.isClaimed()) note = getOwnedWarning(reward.id);
    }
    showOwned(need("pieces"), note);
}

// More expensive packs have a more precious look.
void GiftDayTabItemView::showBundle(const Achieve& achieve, int price) {
    constexpr int kFine = 60, kFinest = 100;
    // A price of 59 gives quality 4, 60 and 99 give 5, and 100 gives 6. The same number colours
    // the stage, the bundle and the name.
    const int quality = price < kFine ? 4 : price < kFinest ? 5 : 6;
    const std::string tones = "quality" + std::to_string(quality);
    need<Shine>("stage").setQuality(quality);
    need("rays").setVisible(achieve.isFinished());
    need<Art>("bundle").setArt({achieve.isClaimed() ? "bundle-open" : "bundle", tones});
    need<Label>("name").setColorId("Q" + std::to_string(quality));
}

// ---------------------------------------------------------------- page of daily or weekly packs

class GiftDayTabNode : public NodeUI, public AchieveObserver {
public:
    struct Args {
        AchieveType type = AchieveType::kDayGift;
    };
    explicit GiftDayTabNode(Args args) : m_type(args.type) { fileName = "MenuScene/NodeUI/GiftMainBg"; }
    // The type is ignored in these notices, so changes of other missions redraw the page too;
    // refresh reads the state of its own type anyway.
    void onRefreshAchieve(AchieveType) override { refresh(); }
    void onAchieveChanged(AchieveType, const std::vector<int>&) override { refresh(); }
    void onGetAchieveReward(AchieveType, int) override { refresh(); }
    void onGetGiftDayBox() override { refresh(); }

protected:
    void initNode() override;
    void initListener() override;

private:
    void refresh();
    const AchieveType m_type;
};

void GiftDayTabNode::initNode() {
    const bool isDaily = m_type == AchieveType::kDayGift;
    need<Label>("title").setString(Serialize::text(isDaily ? "achieve_Gift_day" : "achieve_Gift_week"));
    need<Field>("head").setArt(isDaily ? "head-packs-day" : "head-packs-week");
    need("box").setVisible(isDaily);
    need("box.take").onTap([] {
        // refresh gives the button only a disabled look, so the tap itself must tell whether the
        // box is still there.
        if (AchieveManager::instance().isHaveGiftDayBox())
            AchieveManager::instance().onGetGiftDayBoxRequest();
        else
            g_scene->showTipByKey("achieve_GiftTab_2_c");
    });
}

void GiftDayTabNode::initListener() {
    observe(AchieveManager::instance());
    // Fills the page for the first time, as no notice need arrive after subscribing.
    refresh();
}

void GiftDayTabNode::refresh() {
    // The box's nodes are updated on the weekly page as well, where initNode has hidden them.
    const bool hasBox = AchieveManager::instance().isHaveGiftDayBox();
    need("box.rays").setVisible(hasBox);
    need<Art>("box.bundle").setArt({hasBox ? "bundle" : "bundle-open", "quality5", 0.62f});
    need<Button>("box.take").setEnabledLook(hasBox);
    need<Button>("box.take").setString(Serialize::text(hasBox ? "achieve_Gift_take" : "achieve_Gift_taken"));
    const auto packs = getPacks(m_type);
    need("hint").setVisible(std::ranges::any_of(packs, &GiftPack::isLocked));
    need("empty").setVisible(packs.empty());
    showRows<GiftDayTabItemView>(need("packs"), packs);
}

// ---------------------------------------------------------------- dialog

class GiftMainPanel : public Dialog, public AchieveObserver {
public:
    GiftMainPanel() { fileName = "MenuScene/NodeUI/GiftMain"; }
    void onRefreshAchieve(AchieveType) override { refreshDots(); }
    void onAchieveChanged(AchieveType, const std::vector<int>&) override { refreshDots(); }
    void onGetAchieveReward(AchieveType, int) override { refreshDots(); }
    void onGetGiftDayBox() override { refreshDots(); }

protected:
    void initNode() override;
    std::shared_ptr<Node> createTabNode(const std::string& name) override {
        // Any name other than kDayPage gives the weekly page, so a third page would need its own
        // case here.
        const auto page = create<GiftDayTabNode>(
            GiftDayTabNode::Args{name == kDayPage ? AchieveType::kDayGift : AchieveType::kWeekGift});
        page->setName(name);
        return page;
    }

private:
    void refreshDots();
};
REGISTER_DIALOG(GiftMainPanel, "Achieve.GiftMainPanel");

void GiftMainPanel::initNode() {
    // The parent and both buttons must be in place before selectTabButton, which opens the first
    // page.
    m_tabNodeParent = &need("page");
    addTabButton(kDayPage, need("tep1"), [this] { return openTabNode(kDayPage) != nullptr; });
    addTabButton(kWeekPage, need("tep2"), [this] { return openTabNode(kWeekPage) != nullptr; });
    selectTabButton(kDayPage);
    observe(AchieveManager::instance());
    refreshDots();
}

// Both tabs are checked whichever page is open, so the player also sees what waits on the other
// one.
void GiftMainPanel::refreshDots() {
    refreshRedDot(need("tep1"), hasGift(AchieveType::kDayGift));
    refreshRedDot(need("tep2"), hasGift(AchieveType::kWeekGift));
}

}  // namespace
