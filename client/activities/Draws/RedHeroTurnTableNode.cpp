/*
 * Shows a wheel page whose reward boxes are summed up in a single chest, and a dialog that lists
 * them. Both read the same activity: the page through its own activity id, the dialog through the
 * fixed id kRedHeroTable. The page's refreshFacts() derives the chest's look from the states of
 * all boxes, and a tap on the chest opens the dialog by its registered name.
 */
#include <algorithm>

#include "Activity/NewActivityManager.h"
#include "Draws/ActivityHappyTurnDayPanel.h"
#include "Draws/WishPage.h"
#include "Elements/Marks.h"
#include "Figures/Warlord.h"
#include "Item/ItemUtil.h"
#include "Serialize.h"
#include "platform/Label.h"
#include "shared/heroes/HeroTables.h"

// The wheel of the red heroes (魔将召唤), with reward boxes for the number of draws.
class RedHeroTurnTableNode : public WishPage {
public:
    explicit RedHeroTurnTableNode(Args args) : WishPage(args, "MenuScene/NodeUI/RedHeroTurnTable") {}

protected:
    void initNode() override {
        WishPage::initNode();
        need("boxes").onTap([] { g_scene->openDialog("NewActivity.RedHeroRewardPanel"); });
    }
    void refreshFacts() override;
};
REGISTER_VIEW(RedHeroTurnTableNode, "NewActivity.RedHeroTurnTableNode");

void RedHeroTurnTableNode::refreshFacts() {
    constexpr int kQuality = 6;
    WishPage::refreshFacts();
    // When this returns, the hero, the chest and the number of draws keep what they showed before.
    if (!isResting()) return;
    const auto& model = *activity<WishActivity>();
    for (const auto& [item, isPrecious] : model.getPrizes()) {
        if (ItemUtil::getItemCategory(item.id) == ItemType::kHero)
            need<Warlord>("wheel.hero").show(*HeroConfig::find(item.id), 0);
    }
    const std::vector<RewardBox> boxes = model.getRewardList();
    // kClose stands for a reward already taken. all_of is also true for an empty list, so a pool
    // without boxes shows the chest as taken.
    const bool isAllTaken =
        std::ranges::all_of(boxes, [](const RewardBox& box) { return box.state == RewardBox::State::kClose; });
    need<Chest>("boxes.chest")
        .show(kQuality, isAllTaken                    ? Chest::State::Taken
                        : model.hasRewardCanReceive() ? Chest::State::Ready
                                                      : Chest::State::Closed);
    need<Label>("boxes.score").setRichText(Serialize::format("Wish_draws", model.getScore()));
}

// The dialog with the reward boxes of the red heroes' wheel (次数奖励).
class RedHeroRewardPanel : public ActivityHappyTurnDayPanel {
public:
    struct Args {};
    // The dialog is opened without arguments, so the activity's id is set here.
    explicit RedHeroRewardPanel(Args = {})
        : ActivityHappyTurnDayPanel({.activityId = NewActivityType::kRedHeroTable}) {}

protected:
    void initNode() override {
        need<Label>("title").setString(Serialize::text("Wish_boxes"));
        // Without the activity, the label keeps the text of the layout.
        if (const auto* model =
                NewActivityManager::instance().getActivity<WishActivity>(NewActivityType::kRedHeroTable))
            need<Label>("number").setRichText(Serialize::format("Wish_draws", model->getScore()));
        ActivityHappyTurnDayPanel::initNode();
    }
};
REGISTER_DIALOG(RedHeroRewardPanel, "NewActivity.RedHeroRewardPanel");
