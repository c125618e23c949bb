/*
 * Shows the rewards of the decree pass as a list of levels, each with a free half and a paid half.
 * The page draws the offer and creates one item per level; each item asks the pass what is
 * reached, taken or ready, and draws its two halves from that. A tap on a half either sends the
 * request for its reward or shows a tip with the reason why it can't be taken. Items keep only
 * their level and read everything else from the pass again when they need it.
 */
#include <ranges>

#include "Decree/DecreePage.h"
#include "Item/ItemNode.h"
#include "Item/ItemNodes.h"
#include "Item/ItemUtil.h"
#include "NodeView.h"
#include "Registry.h"
#include "Scene.h"
#include "Sdk/SdkManager.h"
#include "Serialize.h"
#include "UI/ShowRows.h"
#include "Util/NodeUtil.h"
#include "platform/Art.h"
#include "platform/Widgets.h"
#include "shared/account/ShopConfig.h"
#include "shared/activities/DecreeTables.h"

namespace {

using Track = ActivitykDecreeTask::Track;

// A level of the decree pass: the free reward above the cord, and the reward of the paid track (尊享) below.
class ActivityDecreeRewardItem : public NodeView {
public:
    ActivityDecreeRewardItem() { fileName = "MenuScene/NodeUI/DecreeRewardItem"; }
    void setModel(int level);

protected:
    void initNode() override;

private:
    // These are the names of the two halves in the layout, so both halves can share the code that
    // fills them.
    static const char* nameOf(Track track) { return track == Track::kFree ? "free" : "bought"; }
    void refreshHalf(const ActivitykDecreeTask& pass, Track track) const;
    void take(Track track) const;

    int m_level = 1;
};

void ActivityDecreeRewardItem::setModel(int level) {
    m_level = level;
    const ActivitykDecreeTask* pass = DecreePage::pass();
    if (!pass) return;
    const int now = pass->getDecreeStage();
    // With level 5 as the current one, level 4 shows cord and knot, level 5 shows the cord without
    // the knot and has its own tag, and level 6 shows neither and has the dimmed tag.
    need("cord").setVisible(level <= now);
    need("knot").setVisible(level < now);
    need<Art>("tag").setArt({level == now ? "decree-tag-now" : level < now ? "decree-tag" : "decree-tag-off"});
    auto& label = need<Label>("level");
    label.setString(Serialize::format("Decree_level", level));
    label.setColorId(level <= now ? "paleGold" : "New3");
    for (const Track track : {Track::kFree, Track::kBought}) refreshHalf(*pass, track);
}

// Draws one half. The element names below are relative to that half, because both halves contain
// the same ones.
void ActivityDecreeRewardItem::refreshHalf(const ActivitykDecreeTask& pass, Track track) const {
    const Node& half = need(nameOf(track));
    const int id = ActivitykDecreeTask::rewardOf(track, m_level);
    const auto row = DecreeRewardConfig::find(id);
    // A reward without a row becomes an empty list, which hides both the layout for one item and
    // the layout for two.
    const ItemPairs reward = row ? row->reward : ItemPairs();
    const bool canTake = pass.canReceive(track, m_level), isTaken = pass.isDecreeRewardReceive(id);
    const auto show = [&](const std::string& cell, const std::pair<int, int>& item) {
        auto& node = half.need<ItemNode>(cell);
        node.initItem(item.first, item.second);
        node.setTouchEnable(!canTake);  // a tap on a reward that can be taken doesn't open its tooltip
    };
    half.need("one").setVisible(reward.size() == 1);
    half.need("two").setVisible(reward.size() > 1);
    if (reward.size() == 1) {
        show("one.item", reward[0]);
        // Only the layout for a single item has a name.
        auto& name = half.need<Label>("one.name");
        if (track == Track::kBought)
            showItemName(name, reward[0].first);
        else
            name.setString(ItemUtil::getName(reward[0].first));
    }
    // Shows at most two items: a reward of three would leave out the third.
    for (size_t i = 0; i < 2 && reward.size() > 1; ++i) show("two.item" + std::to_string(i + 1), reward[i]);
    half.need("light").setVisible(canTake);
    // The shade depends on the level alone, so a reached level of the paid track isn't shaded even
    // before the purchase.
    half.need("shade").setVisible(m_level > pass.getDecreeStage());
    half.need("taken").setVisible(isTaken);
    refreshRedDot(half.need("light"), canTake);
}

void ActivityDecreeRewardItem::initNode() {
    // The handler reads m_level when the tap comes, so it follows a later setModel and needs to be
    // set only once.
    for (const Track track : {Track::kFree, Track::kBought}) need(nameOf(track)).onTap([=, this] { take(track); });
}

// Checks the state again at the tap, because the pass may have changed or ended since the item was
// drawn.
void ActivityDecreeRewardItem::take(Track track) const {
    ActivitykDecreeTask* pass = DecreePage::pass();
    if (!pass) return;
    const int reward = ActivitykDecreeTask::rewardOf(track, m_level);
    if (pass->canReceive(track, m_level)) return pass->onGetDecreeRewardRequest(reward);
    // The order matters: a reward already taken is named first, then the missing purchase, and
    // what remains is a level not reached yet. A player without the purchase who taps a paid
    // reward of a high level is therefore told about the purchase.
    const char* reason = pass->isDecreeRewardReceive(reward)             ? "Decree_taken"
                         : track == Track::kBought && !pass->hasBought() ? "Decree_notBought"
                                                                         : "Activity_notReached";
    g_scene->showTipByKey(reason);
}

}  // namespace

// The page with the rewards of all levels. The player can also buy the paid track here.
class ActivityDecreeRewardNode : public DecreePage {
public:
    ActivityDecreeRewardNode() { fileName = "MenuScene/NodeUI/DecreeReward"; }

protected:
    void initNode() override {
        DecreePage::initNode();
        need("buy").onTap([] { SdkManager::instance().onApplyBillIDRequest(ActivitykDecreeTask::getProduct()); });
    }
    void show(const ActivitykDecreeTask& pass) override;
};
REGISTER_VIEW(ActivityDecreeRewardNode, "NewActivity.ActivityDecreeRewardNode");

void ActivityDecreeRewardNode::show(const ActivitykDecreeTask& pass) {
    DecreePage::show(pass);
    // Without a row for the product, the offer shows a price of 0.
    const auto product = ShopConfig::find(ActivitykDecreeTask::getProduct());
    need("buy").setVisible(!pass.hasBought());
    need("locked").setVisible(!pass.hasBought());
    need<Label>("offer").setRichText(pass.hasBought()
                                         ? Serialize::text("Decree_bought")
                                         : Serialize::format("Decree_offer", product ? product->price : 0));
    // Number of levels to keep visible before the current one when the list opens.
    constexpr int kBefore = 3;
    // The end of iota is exclusive, hence the + 1: with 30 levels the list runs from 1 to 30.
    showRows<ActivityDecreeRewardItem>(need("levels"), std::views::iota(1, pass.getMaxStage() + 1))
        .openAt(pass.getDecreeStage(), kBefore);
}
