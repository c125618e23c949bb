/*
 * Lists the exhibited prizes of one slot roulette in rows of five. They are read once, when the
 * nodes are set up, so an open dialog doesn't follow later changes.
 */
#include "Activity/NewActivityManager.h"
#include "Dialog.h"
#include "Draws/ActivityHappyPlay.h"
#include "Item/ItemNodes.h"
#include "Item/ItemRow.h"
#include "Util/NodeUtil.h"
#include "platform/ScrollView.h"

// Shows the best prizes of a slot roulette (珍宝预览).
class ActivityHappyRewardPanel : public Dialog {
public:
    struct Args {
        int activityId = NewActivityType::kLuckyRoulette;
        FIELDS(activityId);
    };
    explicit ActivityHappyRewardPanel(Args args) : m_args(args) { fileName = "MenuScene/NodeUI/ActivityHappyReward"; }

protected:
    void initNode() override {
        constexpr int kColumns = 5;
        // Set before the null check, so that the button closes the dialog even if the activity has
        // ended.
        need("button").onTap([this] { close(); });
        const auto* roulette = NewActivityManager::instance().getActivity<ActivityHappyPlay>(m_args.activityId);
        if (!roulette) return;
        auto& list = need<ScrollView>("ScrollView");
        resetScoolItemNode(list, roulette->getZhenBaoList(), false, 20, kColumns);
        fitToList(*m_csNode, list);
    }

private:
    const Args m_args;
};
REGISTER_DIALOG(ActivityHappyRewardPanel, "Activity.ActivityHappyRewardPanel");
