#include "Unlocks/FunctionMainPanel.h"

#include <algorithm>
#include <map>

#include "Bag/DepotManager.h"
#include "Hero/HeroManager.h"
#include "Item/ItemRow.h"
#include "NodeView.h"
#include "RedDot/RedDotManager.h"
#include "Saint/SaintStrongNode.h"
#include "UI/ShowRows.h"
#include "UI/ViewUtil.h"
#include "Util/NodeUtil.h"
#include "platform/Label.h"
#include "platform/Sprite.h"

REGISTER_DIALOG(FunctionMainPanel, "Function.FunctionMainPanel");

namespace {

// A feature in the list: when it opens, its reward, and a button that leads to it or takes the reward.
class FunctionNoticeItem : public NodeView {
public:
    FunctionNoticeItem() { fileName = "MenuScene/NodeUI/FunctionItem"; }

    void setModel(const FunctionNoticeConfig* row) {
        const FunctionNoticeManager& notices = FunctionNoticeManager::instance();
        m_row = row;
        const bool isOpen = notices.checkOpen(row->id), pays = notices.canGetReward(*row);
        showFunctionIcon(need<Sprite>("icon"), *row);
        need("icon").setGray(!isOpen);
        need<Label>("name").setString(row->name);
        need<Label>("tips").setString(notices.getOpenTips(row->id));
        need<Label>("tips").setColorId(isOpen ? "G2" : "New8");
        need<ItemRow>("rewards").show(notices.isRewarded(row->id) ? RewardList() : rewardsOf(row->reward));
        need("claim").setVisible(pays);
        need("go").setVisible(isOpen && !pays);
        refreshRedDot(need("go"), FeatureUpgrade::isAvailable(row->id));
    }

protected:
    void initNode() override {
        need("claim").onTap([this] { FunctionNoticeManager::instance().onGetRewardRequest(m_row->id); });
        need("go").onTap([this] { ViewUtil::jumpToPanel(m_row->panel.name, m_row->panel.arg); });
    }

private:
    const FunctionNoticeConfig* m_row = nullptr;
};

bool hasReward() {
    return std::ranges::any_of(FunctionNoticeConfig::rows(), [](const FunctionNoticeConfig& row) {
        return FunctionNoticeManager::instance().canGetReward(row);
    });
}
const RedDot powerDot({.node = "sceneUI.player_info.zhanli",
                       .events = {player_attr_changed, function_reward_changed},
                       .check = hasReward});
const RedDot noticesDot({.node = "FunctionMainPanel.tab2",
                         .events = {player_attr_changed, function_reward_changed, saint_change, bag_changed},
                         .check = [] { return hasReward() || FeatureUpgrade::largest(); }});

}  // namespace

void FunctionMainPanel::initNode() {
    Node& strongest = m_csNode->add(create<SaintStrongNode>());
    Node& features = need("notices");
    const auto show = [&strongest, &features](bool isStrongest) {
        strongest.setVisible(isStrongest);
        features.setVisible(!isStrongest);
        return true;
    };
    addTabButton("tab1", need("tab1"), [show] { return show(true); });
    addTabButton("tab2", need("tab2"), [show] { return show(false); });
    selectTabButton(m_args.tab == 2 ? "tab2" : "tab1");
    observe(GamePlayer::instance());
    observe(FunctionNoticeManager::instance());
    // saint_change is sent when the heroes' fight power is updated, for example after the lord has been strengthened.
    listen(saint_change, &FunctionMainPanel::refreshNotices);
    refreshNotices();
}

// Order: features whose reward can be taken, features that can strengthen the lord or his heroes now (in the order of
// the table's column `order`), closed features, and then the other open ones.
void FunctionMainPanel::refreshNotices() {
    const FunctionNoticeManager& notices = FunctionNoticeManager::instance();
    constexpr int kGrows = 2;
    const auto groupOf = [this, &notices](const FunctionNoticeConfig& row) {
        if (notices.canGetReward(row)) return row.id == m_args.notice ? 0 : 1;
        if (FeatureUpgrade::isAvailable(row.id)) return kGrows;
        return notices.checkOpen(row.id) ? 4 : 3;
    };
    std::vector<const FunctionNoticeConfig*> rows;
    std::map<const FunctionNoticeConfig*, int> groups;  // calculated once per feature, not for each comparison
    for (const FunctionNoticeConfig& row : FunctionNoticeConfig::rows()) {
        rows.push_back(&row);
        groups[&row] = groupOf(row);
    }
    std::ranges::stable_sort(rows, {}, [&groups](const FunctionNoticeConfig* row) {
        const int group = groups.at(row);
        return std::tuple(group, group == kGrows ? row->order : 0, row->open_condition, row->open_level);
    });
    showRows<FunctionNoticeItem>(need("notices.list"), rows);
}
