/*
 * Lists the expedition's achievement rewards and lets the player collect them. The panel takes its
 * boxes from ExpeditionManager and makes one row view per box; a row sends its pickup request to
 * the same manager. The manager's notifications then lead back to onGetTurnBox, so the rows hold
 * no progress of their own.
 */
#include "Expedition/ExpeditionManager.h"
#include "Rewards/RewardBoxesPanel.h"
#include "platform/Label.h"

// A row in the list of achievements: a reward for a number of defeated guards and bosses.
class ExpeditionAchieveView : public RewardBoxView {
public:
    ExpeditionAchieveView(const RewardBox& box, std::function<void()> goBack)
        : RewardBoxView(Args{.box = box}), m_goBack(std::move(goBack)) {
        fileName = "MenuScene/NodeUI/RuinsAchievementItem";
    }
    void refresh(const RewardBox& box) override {
        RewardBoxView::refresh(box);
        // The two buttons depend on separate states, so a box that is neither opening nor locked
        // shows neither of them.
        need("button").setVisible(isOpening());
        need("gotobtn").setVisible(isLocked());
    }

protected:
    void initNode() override {
        RewardBoxView::initNode();
        need("gotobtn").onTap(m_goBack);
    }
    void onPickUpBtnClick() override { ExpeditionManager::instance().onPickupAchieveRewardRequest(getBox().id); }
    std::string captionText() const override { return {}; }
    std::string needText() const override {
        const int killed = ExpeditionManager::instance().getNpcKilledCount();
        // The goal is passed twice, before and after the count: with a goal of 10 and 4 defeated,
        // the arguments are 10, 4, 10.
        return Serialize::format("Expedition_goal", getBox().times, killed, getBox().times);
    }

private:
    const std::function<void()> m_goBack;  // returns to the map
};

class ExpeditionAchievePanel : public RewardBoxesPanel, public ExpeditionObserver {
public:
    struct Args {};
    explicit ExpeditionAchievePanel(Args = {}) { fileName = "MenuScene/NodeUI/RuinsAchievement"; }
    void onGetExpeditionInfo() override { onGetTurnBox(); }
    void onPickupAchieveReward() override { onGetTurnBox(); }

protected:
    void addManager() override { observe(ExpeditionManager::instance()); }
    std::vector<RewardBox> getBoxes() const override { return ExpeditionManager::instance().getAchieveList(); }
    std::shared_ptr<RewardBoxView> createItemView(const RewardBox& box) override {
        // Closing this panel is what a row's gotobtn does, so the row needs to know nothing about
        // the panel.
        return create<ExpeditionAchieveView>(box, [this] { close(); });
    }
};
REGISTER_DIALOG(ExpeditionAchievePanel, "Expedition.ExpeditionAchievePanel");
