#include "RescueWar/RescuRewardItemView.h"
#include "RescueWar/RescueBoxManager.h"
#include "Rewards/ActivityHappyTurnDayPanel.h"
#include "Util/Text.h"
#include "platform/Label.h"

// The boxes for soldiers killed in this war.
class RescuRewardPanel : public ActivityHappyTurnDayPanel {
public:
    struct Args {};
    explicit RescuRewardPanel(Args = {}) : ActivityHappyTurnDayPanel({}) {}
    void onGetTurnBox() override {
        need<Label>("number").setString(Text::formatCount(boxes().getBoxRewardScore()));
        ActivityHappyTurnDayPanel::onGetTurnBox();
    }

protected:
    void initNode() override {
        need<Label>("title").setString(Serialize::text("RescueMap_kills"));
        ActivityHappyTurnDayPanel::initNode();
    }
    void addManager() override { observe(boxes().boxes()); }
    std::vector<RewardBox> getBoxes() const override { return boxes().getRewardList(); }
    std::shared_ptr<ActivityHappyTurnDayItemView> createItemView(const RewardBox& box) override {
        return create<RescuRewardItemView>(boxes(), box);
    }

private:
    static RescueBoxManager& boxes() { return RescueBoxManager::instance(); }
};
REGISTER_DIALOG(RescuRewardPanel, "RescueEmperor.RescuRewardPanel");
// From the towers' folder, it is known by another name.
static const Registration<RescuRewardPanel> forTowers(Registry::Kind::Dialog, "SingleDaily.WarWeekRewardPanel");
