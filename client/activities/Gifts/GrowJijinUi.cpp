/*
 * Sells the packages of the fund and hands out their rewards, with AchieveManager as the source of
 * their state. The queue model turns news about these missions into a change of the activity,
 * which updates its red dot. The page keeps an order of ids and reads the missions again at each
 * refresh, and each row shows the control that fits its mission's state. Buying goes through
 * SdkManager and claiming through AchieveManager.
 */
#include <algorithm>

#include "Activity/ActivityHall.h"
#include "Item/ItemRow.h"
#include "Missions/AchieveManager.h"
#include "NodeView.h"
#include "Sdk/SdkManager.h"
#include "Serialize.h"
#include "UI/ShowRows.h"
#include "platform/Widgets.h"

// The growth fund (成长基金), a list of packages that the player can buy. Each package is a mission: buying it finishes
// the mission, and then he can take its rewards.

namespace {

constexpr AchieveType kGift = AchieveType::kGrowGift;

class ActGrowJijinQueueModel : public ActivityQueueBaseModel, public AchieveObserver {
public:
    // Registers for as long as the model lives; the destructor must remove it again, or the
    // manager would keep a reference to a destroyed observer.
    explicit ActGrowJijinQueueModel(int id) : ActivityQueueBaseModel(id) {
        AchieveManager::instance().addObserver(*this);
    }
    ~ActGrowJijinQueueModel() override { AchieveManager::instance().removeObserver(*this); }
    std::string getUITypeName(int) const override { return "Activity.GrowJijinUi"; }
    std::optional<bool> getAllObjectState() const override {
        return isUpdating() && AchieveManager::instance().hasAchieveFinish(kGift);
    }
    void onRefreshAchieve(AchieveType type) override { refreshDot(type); }
    void onAchieveChanged(AchieveType type, const std::vector<int>&) override { refreshDot(type); }
    void onGetAchieveReward(AchieveType type, int) override { refreshDot(type); }

private:
    // AchieveManager reports all types of missions, and the others don't affect this activity.
    void refreshDot(AchieveType type) {
        if (type == kGift) changed();
    }
};
const QueueActivity<ActGrowJijinQueueModel> growJijin("GrowJijin");

}  // namespace

class GrowJijinUiItemView : public NodeView {
public:
    GrowJijinUiItemView() { fileName = "MenuScene/NodeUI/ActivityGrowItem"; }
    void setModel(const Achieve& gift);

protected:
    void initNode() override;

private:
    int m_id = 0;
};

// Remembers the id for the tap handlers, which are set once in initNode(). Of the three controls,
// "button" buys an unfinished package, "button1" takes the rewards of a finished one, and
// "yilingqu" marks a claimed one.
void GrowJijinUiItemView::setModel(const Achieve& gift) {
    m_id = gift.getId();
    need<Label>("condition").setString(gift.getName());
    need<ItemRow>("rewards").show(gift.getRewardList());
    // The id must have a row in GrowGiftConfig, which holds the price here and the key for the
    // purchase below.
    need<Button>("button").setString(
        Serialize::format("Vip_price", std::to_string(missionRow<GrowGiftConfig>(m_id).recharge_price)));
    need("button").setVisible(gift.getState() == AchieveState::kUpdating);
    need("button1").setVisible(gift.isFinished());
    need("yilingqu").setVisible(gift.isClaimed());
}

void GrowJijinUiItemView::initNode() {
    need("button").onTap(
        [this] { SdkManager::instance().onApplyBillIDRequest(missionRow<GrowGiftConfig>(m_id).key1); });
    need("button1").onTap([this] {
        // Gets the mission by its id at the tap instead of keeping the object from setModel(). If
        // it no longer exists, nothing is requested.
        if (const Achieve* gift = AchieveManager::instance().getAchieve(kGift, m_id))
            AchieveManager::instance().onGetRewardRequest(*gift);
    });
}

class GrowJijinUi : public ActivityPage, public AchieveObserver {
public:
    explicit GrowJijinUi(Args args) : ActivityPage(args) { fileName = "MenuScene/NodeUI/ActivityBg"; }
    void onEnter() override;
    void refresh() override;
    void onRefreshAchieve(AchieveType type) override {
        if (type == kGift) sort();
        refresh();
    }
    // Refreshes without sorting, unlike the two other callbacks, so a purchase changes the row's
    // buttons but not its position.
    void onAchieveChanged(AchieveType, const std::vector<int>&) override { refresh(); }
    void onGetAchieveReward(AchieveType type, int) override {
        if (type == kGift) sort();
        refresh();
    }

private:
    void sort();
    // Ids in the order of the list. A package doesn't move when it is bought, so that the player can take its rewards
    // in the same place.
    std::vector<int> m_order;
};
REGISTER_VIEW(GrowJijinUi, "Activity.GrowJijinUi");

void GrowJijinUi::onEnter() {
    // refresh() shows only the ids in m_order, so the order must be filled before the page is.
    sort();
    ActivityPage::onEnter();
    observe(AchieveManager::instance());
    if (const ActivityBase* model = activity()) need<Label>("act_title").setString(model->getName());
    for (const char* name : {"bg1", "timer"}) need(name).setVisible(false);
}

void GrowJijinUi::sort() {
    std::vector<Achieve> gifts = AchieveManager::instance().getAchieveWithSort(kGift);
    // Orders by the value of the state. The sort is stable, so packages with the same state keep
    // the order that getAchieveWithSort() gave them.
    std::ranges::stable_sort(gifts, {}, &Achieve::getState);
    m_order.clear();
    for (const Achieve& gift : gifts) m_order.push_back(gift.getId());
}

// Follows m_order, but takes the current state of each mission from the manager. Ids without a
// mission are skipped, and a new mission doesn't appear until the next sort().
void GrowJijinUi::refresh() {
    std::vector<Achieve> gifts;
    for (const int id : m_order) {
        if (const Achieve* gift = AchieveManager::instance().getAchieve(kGift, id)) gifts.push_back(*gift);
    }
    showRows<GrowJijinUiItemView>(need("scrollView"), gifts);
}
