/*
 * Builds the dialog of the celebration, the page of the spending ranking with its full list in a
 * second dialog, and the page of rewards for a total amount. Reward bands come from a config
 * table, while names and amounts come from the activity returned by spending(), which can be null,
 * so the views check it before use. A band asks for the lord at each of its places by rank, and
 * the ranking dialog finds the player by name. Both pages use the same layout and adapt its help
 * and button in initNode().
 */
#include <algorithm>

#include "Elements/Rows.h"
#include "Festivals/ActivityFestivalPanel.h"
#include "Gifts/ActivitykSpendGold.h"
#include "Gifts/GiftPage.h"
#include "Gifts/SumActivity.h"
#include "Gifts/SumItemView.h"
#include "Item/ItemRow.h"
#include "NodeView.h"
#include "Player/GamePlayer.h"
#include "Serialize.h"
#include "UI/HelpTips.h"
#include "UI/ShowRows.h"
#include "Util/FindIn.h"
#include "platform/Art.h"
#include "platform/Widgets.h"
#include "shared/activities/CelebrationTables.h"

// The seven-day celebration (七日庆典) of a lord's first week, with its pages for spending and recharging.

struct ActivitySevenDayCelebrationPanel : ActivityFestivalPanel {
    // The argument is ignored, so the dialog opens with this layout and these activities whatever
    // the caller passes.
    explicit ActivitySevenDayCelebrationPanel(const Args&)
        : ActivityFestivalPanel({.file = "SevenDayCelebration", .activityList = {"66", "70", "67", "71", "72"}}) {}
};
REGISTER_DIALOG(ActivitySevenDayCelebrationPanel, "Activity.ActivitySevenDayCelebrationPanel");

// ---------------------------------------------------------------- spending ranking (消费排行)

namespace {

// Looks the activity up anew at each call and stores no pointer. The result is null when the
// manager has no such activity.
ActivitykSpendGold* spending() {
    return NewActivityManager::instance().getActivity<ActivitykSpendGold>(NewActivityType::kSpendGold);
}

// The reward for some places of the ranking, and the lords who have these places now.
class CelebrationBandView : public NodeView {
public:
    CelebrationBandView() { fileName = "MenuScene/NodeUI/SevenDayCelebrationItem1"; }
    // The number counts the bands and sets the look; the places themselves come from the band.
    void setModel(const CelebrationCostRankConfig& band, int number);
};

void CelebrationBandView::setModel(const CelebrationCostRankConfig& band, int number) {
    constexpr struct {
        Look look;
        const char* flag;
    } kPlaces[] = {{Look::RankFirst, "F4C654/FFE9A6/B77C18"},
                   {Look::RankSecond, "C9CDD2/F6F4EE/868C95"},
                   {Look::RankThird, "CF8A55/F6D3B0/8A4E25"}};
    // Bands after the third reuse the third look. Number 5 is clamped to 3 and picks index 2, and
    // anything below 1 picks index 0, so the index stays inside the table.
    const auto& place = kPlaces[std::clamp(number, 1, 3) - 1];
    need<ThemeBox>("tint").setLook(place.look);
    need<Art>("flag").setTones(place.flag);
    // A band of a single place, with first equal to last, gets a text with one number instead of a
    // range.
    need<Label>("condition")
        .setString(band.first == band.last ? Serialize::format("Celebration_place", band.first)
                                           : Serialize::format("Celebration_places", band.first, band.last));
    need<ItemRow>("rewards").show(rewardsOf(band.reward));
    // Label i + 1 stands for place first + i. In a band from 4 to 10, name1 shows place 4, name7
    // shows place 10, and name8 would be hidden as 4 + 7 is beyond 10. The loop ends at the first
    // label the layout lacks.
    for (int i = 0; auto* name = find<Label>("names.name" + std::to_string(i + 1)); ++i) {
        name->setVisible(band.first + i <= band.last);
        // Searches by rank, not by position in the list. No spender at that rank, or no activity
        // at all, leads to the text for nobody in another colour.
        const auto* spender =
            spending() ? findIn(spending()->getRoleList(), band.first + i, &ActivitykSpendGold::Spender::rank)
                       : nullptr;
        name->setString(spender ? spender->name : Serialize::text("Activity_nobody"));
        name->setColorId(spender ? "A0" : "New3");
    }
}

class SevenDayCelebrationRankItem : public NodeView {
public:
    SevenDayCelebrationRankItem() { fileName = "MenuScene/NodeUI/SevenDayCelebrationRankItem"; }
    void setModel(const ActivitykSpendGold::Spender& spender) {
        need<RankRow>("bg").setPlace(spender.rank);
        need<Label>("familyname").setString(spender.name);
        // The player's own entry is recognised by name, as the spender data used here offers no
        // id.
        need<Label>("familyname").setColorId(spender.name == GamePlayer::instance().getRoleName() ? "A7" : "A0");
        need<Label>("time").setString(Serialize::format("Celebration_spent", spender.value));
    }
};

}  // namespace

class SevenDayCelebrationRankPanel : public Dialog, public ActivityManagerObserver {
public:
    SevenDayCelebrationRankPanel() { fileName = "MenuScene/NodeUI/SevenDayCelebrationRank"; }
    // The id is ignored, so a change of any activity redraws the list.
    void onActivityChanged(int) override { refresh(); }

protected:
    void initNode() override {
        observe(ActivityManager::instance());
        refresh();
    }

private:
    void refresh() {
        // An absent activity gives an empty list, which also removes rows that were shown before.
        showRows<SevenDayCelebrationRankItem>(
            need("tray.scrollView"),
            spending() ? spending()->getRoleList() : std::vector<ActivitykSpendGold::Spender>());
        Node& holder = need("own");
        // Comes before the null check, so that the old row vanishes with the activity and repeated
        // refreshes don't pile up rows.
        holder.removeAllChildren();
        if (!spending()) return;
        const std::string& name = GamePlayer::instance().getRoleName();
        // Null if the player isn't in the list.
        const auto* listed = findIn(spending()->getRoleList(), name, &ActivitykSpendGold::Spender::name);
        auto& row = holder.add(create<SevenDayCelebrationRankItem>());
        row.setPlacement({});
        // 0 stands for no place. The row is still built, with the player's name and own
        // consumption.
        const int place = listed ? listed->rank : 0;
        // The amount comes from getMyConsumption() and not from the list, so it is known even for
        // a player without a place.
        row.setModel({place, name, spending()->getMyConsumption()});
        // Must follow setModel(), which calls setPlace() without the flag and would undo this
        // call.
        row.need<RankRow>("bg").setPlace(place, true);
    }
};
REGISTER_DIALOG(SevenDayCelebrationRankPanel, "NewActivity.SevenDayCelebrationRankPanel");

class ActivitySpendGoldNode : public GiftPage {
public:
    explicit ActivitySpendGoldNode(Args args) : GiftPage(args, "MenuScene/NodeUI/SevenDayCelebrationNode") {}
    void refresh() override;

protected:
    void initNode() override;
};
REGISTER_VIEW(ActivitySpendGoldNode, "NewActivity.ActivitySpendGoldNode");

void ActivitySpendGoldNode::initNode() {
    HelpTips::explainOnTap(need("help"), Serialize::text("activity_spend_gold_help_tips"));
    need<Button>("own.button").setString(Serialize::text("Celebration_ranking"));
    // Opens the dialog by the name it was registered under above; the two strings must match.
    need("own.button").onTap([] { g_scene->openDialog("NewActivity.SevenDayCelebrationRankPanel"); });
}

void ActivitySpendGoldNode::refresh() {
    const auto* model = activity<ActivitykSpendGold>();
    if (!model) return;
    need<Label>("own.number").setRichText(Serialize::format("Activity_spent", model->getMyConsumption()));
    // The bands come from the table, so they appear even when nobody has spent yet.
    showRows<CelebrationBandView>(need("scrollView"), CelebrationCostRankConfig::rows());
}

// ---------------------------------------------------------------- rewards for a total amount

class ActivitySumNode : public GiftPage {
public:
    explicit ActivitySumNode(Args args) : GiftPage(args, "MenuScene/NodeUI/SevenDayCelebrationNode") {}
    void refresh() override;

protected:
    void initNode() override {
        // The layout is shared with ActivitySpendGoldNode. This page has no help text, and its
        // button leads to recharging instead of the ranking.
        need("help").setVisible(false);
        need<Button>("own.button").setString(Serialize::text("Activity_recharge"));
        need("own.button").onTap([] { g_scene->openDialog("System.RechargeMainUI"); });
    }
};
REGISTER_VIEW(ActivitySumNode, "NewActivity.ActivitySumNode");

void ActivitySumNode::refresh() {
    const auto* model = activity<SumActivity>();
    if (!model) return;
    // One page serves two activities. The id tells whether the total is gold spent or an amount
    // paid, and so which text is used.
    const bool isSpent = model->getId() == NewActivityType::kCumulative;
    need<Label>("own.number")
        .setRichText(Serialize::format(isSpent ? "Activity_spent" : "Celebration_paid", model->getMyConsumption()));
    // The id goes along to the rows, because the turn data alone is shared by both kinds of
    // activity.
    showRows<SumItemView>(need("scrollView"), model->getTurnDatas(), model->getId());
}
