/*
 * Shows one selected title with its reward, and below it the conditions for the lord's next title.
 * The two parts are refreshed separately: the arrows change m_selected and redraw just the title,
 * while news from NobilityManager redraws both. The page keeps no copy of the lord's state but
 * reads it from the manager at each refresh. Requests go out through the manager, and their
 * replies come back through the observer methods.
 */
#include <algorithm>

#include "Elements/Marks.h"
#include "Elements/Rows.h"
#include "Home/LordRise.h"
#include "Lord/LordTabPage.h"
#include "Nobility/NobilityManager.h"
#include "Nobility/NobilityNode.h"
#include "Rewards/RewardShowPanel.h"
#include "Scene.h"
#include "Serialize.h"
#include "UI/ShowRows.h"
#include "Util/NodeUtil.h"
#include "platform/Label.h"
#include "platform/Layout.h"
#include "platform/Widgets.h"

// A condition for the next title.
class NobilityAchieveItem : public NodeUI {
public:
    NobilityAchieveItem() { fileName = "MenuScene/NodeUI/KingWayNobilityItem"; }
    void setModel(const Achieve& condition);
};

void NobilityAchieveItem::setModel(const Achieve& condition) {
    const bool isMet = NobilityManager::isFinish(condition);
    auto& row = need<Fact>("row");
    row.need<Label>("caption").setRichText(Serialize::format("Nobility_condition", condition.getConfig().des,
                                                             isMet ? "New7" : "R0", condition.getProgress(),
                                                             condition.getMaxProgress()));
    row.show(isMet ? Serialize::text("Nobility_met") : "", isMet);
    // Captures the config and not the condition, because the list that refreshAchieve() passes to
    // showRows() is a temporary. The config must outlive this item.
    row.need("go").onTap([this, &way = condition.getConfig()] { MissionLink(way).go(*this); });
}

// The page "titles" (爵位) of the lord dialog: the conditions for the next title, and a view in which the player can
// look at all titles.
class NobilityView : public LordTabPage, public NobilityObserver {
public:
    NobilityView() { fileName = "MenuScene/NodeUI/KingWayNobility"; }
    void refresh() override;
    std::string getHelp() const override { return Serialize::text("hero_nobility_tips"); }
    void onNobilityAchieveChange() override { refresh(); }
    void onNobilityUpgradeReply() override;
    void onNobilityRewardReply(int) override { refresh(); }

protected:
    void initNode() override;
    void initListener() override { observe(NobilityManager::instance()); }

private:
    // Dereferences without a test: m_selected must be a title in the table. It starts at 1, and
    // select() stores no title that it cannot find.
    const NobilityTitleConfig& getSelected() const { return *NobilityTitleConfig::find(m_selected); }
    void refreshNobilityInfo();
    void refreshAchieve();
    void select(int title);
    // A lord without a title has 0, which is not in the table, so he sees title 1.
    void selectOwn() { select(std::max(NobilityManager::instance().getNobility(), 1)); }
    void openReward();
    static void rise();

    int m_selected = 1;
};
REGISTER_VIEW(NobilityView, "Nobility.NobilityView");

void NobilityView::initNode() {
    need("jiantou1").onTap([this] { select(m_selected - 1); });
    need("jiantou2").onTap([this] { select(m_selected + 1); });
    need("box2").onTap([this] { openReward(); });
    need("button").onTap([] { g_scene->openDialog("Nobility.NobilityPrivilegePanel"); });
    need("upgrade").onTap([] { rise(); });
    selectOwn();
    // The page shows what is already known, and the replies then bring it up to date through
    // refresh().
    NobilityManager::instance().onAllRequest();
}

void NobilityView::select(int title) {
    // A step past either end, such as from title 1 to 0, leaves the selection as it is.
    if (!NobilityTitleConfig::find(title)) return;
    m_selected = title;
    refreshNobilityInfo();
}

void NobilityView::refresh() {
    refreshNobilityInfo();
    refreshAchieve();
}

void NobilityView::refreshNobilityInfo() {
    const NobilityTitleConfig& title = getSelected();
    showNobility(need("container"), title);
    need<Label>("name").setString(title.name);
    showPrivileges(*this, title, "A5", "New17");
    const RewardState reward = NobilityManager::instance().getNobRewardState(title.id);
    const bool waits = reward == RewardState::kCanReward, isTaken = reward == RewardState::kHasReward;
    need<Chest>("box2").setState(waits ? Chest::State::Ready : isTaken ? Chest::State::Taken : Chest::State::Closed);
    need("glow").setVisible(waits);
    refreshRedDot(need("box2"), waits);
    need("jiantou1").setVisible(title.id > 1);
    // Titles run from 1 without gaps, so the number of rows is also the last id.
    need("jiantou2").setVisible(title.id < NobilityManager::getMaxNobility());
    // The arrows get a red dot if a reward waits in their direction. With title 5, rewards 1 and 3
    // taken and title 3 selected, title 2 marks the left arrow, and 4 and 5 mark the right one.
    bool isBelow = false, isAbove = false;
    for (const NobilityTitleConfig& other : NobilityTitleConfig::rows()) {
        if (NobilityManager::instance().getNobRewardState(other.id) != RewardState::kCanReward) continue;
        isBelow |= other.id < title.id;
        isAbove |= other.id > title.id;
    }
    refreshRedDot(need("jiantou1"), isBelow);
    refreshRedDot(need("jiantou2"), isAbove);
}

void NobilityView::refreshAchieve() {
    const NobilityManager& nobility = NobilityManager::instance();
    const bool isMax = nobility.isMaxNobility();
    showRows<NobilityAchieveItem>(need("scrollView"), nobility.getCurAchieves());
    need("upgrade").setVisible(!isMax);
    // rise() tests the conditions again and answers a tap with a tip if they are not met.
    need<Button>("upgrade").setEnabledLook(nobility.isFinishAllAchieves());
    // In both cases there is no way to go on by conditions: at the top no title follows, and
    // without a title getCurAchieves() is empty. The label fills the gap.
    need("state").setVisible(isMax || nobility.getNobility() == 0);
    need<Label>("state").setString(Serialize::text(isMax ? "Nobility_summit" : "Nobility_first"));
    need<Label>("title1").setString(Serialize::text(isMax ? "Nobility_highest" : "Nobility_conditions"));
}

void NobilityView::openReward() {
    const NobilityTitleConfig& title = getSelected();
    const RewardState state = NobilityManager::instance().getNobRewardState(title.id);
    // An unreached title still opens the panel, so the player can see the reward in advance.
    if (state == RewardState::kHasReward) return;
    g_scene->openDialog<RewardShowPanel>({
        .title = Serialize::text("Nobility_reward"),
        .state = state,
        .text = Serialize::format("Nobility_rewardAt", title.name),
        .rewards = rewardsOf(title.reward),
        .handler = [id = title.id] { NobilityManager::instance().onNobilityRewardRequest(id); },
    });
}

void NobilityView::rise() {
    if (NobilityManager::instance().isFinishAllAchieves())
        return NobilityManager::instance().onNobilityUpgradeRequest();
    g_scene->showTipByKey("Nobility_notMet");
}

void NobilityView::onNobilityUpgradeReply() {
    // Moves the page to the new title. The manager has already dropped the old conditions, so
    // refreshAchieve() shows an empty list until the new ones arrive and call refresh().
    selectOwn();
    refreshAchieve();
    auto seal = Layout::load("MenuScene/NodeUI/KingWayNobilityNode");
    constexpr Size kSeal{220, 242};
    seal->setContentSize(kSeal);
    // Must come before showNobility(), which paints the seal to the content size of the icon.
    seal->need("icon").setContentSize(kSeal);
    showNobility(*seal, getSelected());
    seal->setAnchorPoint({0.5f, 0});
    LordRise::show(seal, getSelected().name, "LordPanel.page.NobilityView.container");
}
