#include "RescueWar/RescuRewardItemView.h"
#include "RescueWar/RescueBoxManager.h"
#include "Rewards/RewardBoxesPanel.h"
#include "Util/Text.h"
#include "platform/Label.h"

// The boxes that the player gets for killed soldiers in this war.
class RescuRewardPanel : public RewardBoxesPanel {
public:
    struct Args {};
    explicit RescuRewardPanel(Args = {}) {}
    void onGetTurnBox() override {
        need<Label>("number").setString(Text::formatCount(boxes().getBoxRewardScore()));
        RewardBoxesPanel::onGetTurnBox();
    }

protected:
    void initNode() override {
        need<Label>("title").setString(Serialize::text("RescueMap_kills"));
        RewardBoxesPanel::initNode();
    }
    void addManager() override { observe(boxes().boxes()); }
    std::vector<RewardBox> getBoxes() const override { return boxes().getRewardList(); }
    std::shared_ptr<RewardBoxView> createItemView(const RewardBox& box) override {
        return create<RescuRewardItemView>(boxes(), box);
    }

private:
    static RescueBoxManager& boxes() { return RescueBoxManager::instance(); }
};
REGISTER_DIALOG(RescuRewardPanel, "RescueEmperor.RescuRewardPanel");
// A second name for the same dialog. No other screen uses this name.
static const Registration<RescuRewardPanel> forTowers(Registry::Kind::Dialog, "SingleDaily.WarWeekRewardPanel");
