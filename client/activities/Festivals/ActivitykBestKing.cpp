/*
 * Fetches the leaders of three rankings and shows them side by side on one page. updateInfo()
 * sends a request per ranking; a valid reply is stored under its activity id and reported through
 * changed(), and the page reads the entries with getLeader(). A ranking without an entry is shown
 * as having no leader. The page counts its columns from 1 and turns each number into a ranking id
 * by adding it to kSpendGold, so the ids have to be consecutive.
 */
#include <map>

#include "Activity/ActivityManager.h"
#include "Gifts/GiftPage.h"
#include "Looks/PlayerPictures.h"
#include "Match/MatchTier.h"
#include "Rewards/RewardShowPanel.h"
#include "Scene.h"
#include "Serialize.h"
#include "UI/HelpTips.h"
#include "Util/FindIn.h"
#include "platform/Art.h"
#include "platform/Sprite.h"
#include "platform/Widgets.h"
#include "proto/Activity1.pb.h"
#include "shared/activities/CelebrationTables.h"

// The leaders (群英榜) of three rankings in the seven-day celebration: by saint level (武圣), by match tier (官职), and
// by the number of heroes who are at least orange.

namespace {

using namespace NewActivityType;
// Both ends count, hence the + 1: a last id that is two above the first gives three rankings.
constexpr int kRankings = kBestKing3 - kBestKing + 1;

class ActivitykBestKing : public ActivityBase {
public:
    struct Leader {
        std::string name;
        int icon = 0, value = 0;
    };
    // Without this registration the replies would not reach the handler below, and the map would
    // stay empty.
    explicit ActivitykBestKing(int id) : ActivityBase(id) { listen(&ActivitykBestKing::onGetActivityInfoReply); }

    std::string getName(int) const override { return Serialize::text("Celebration_leaders"); }
    std::string getUITypeName(int) const override { return "NewActivity.ActivityBestKingNode"; }
    // The server lists each ranking as an activity of its own.
    void onGetActivityInfoRequest(int ranking) override {
        ActivityManager::instance().onGetActivityHighestInfoRequest(ranking);
    }
    // Asks for the whole range, because one page shows the three rankings together.
    void updateInfo() override {
        for (int ranking = kBestKing; ranking <= kBestKing3; ++ranking) onGetActivityInfoRequest(ranking);
    }
    // Points into m_leaders, which keeps ownership. A later reply for the same ranking overwrites
    // the entry, so use the pointer at once and don't store it.
    const Leader* getLeader(int ranking) const { return findIn(m_leaders, ranking); }  // null if no leader is known

private:
    // The server sends an error if nobody leads yet. ActivityManager shows the other errors to the player.
    void onGetActivityInfoReply(const msg::msgs12051& reply) {
        const int ranking = reply.activity_id();
        // The second-week page sends the same kind of request with ids of its own, so ids outside
        // the range are dropped here. An error leaves an entry that is already known as it was.
        if (reply.err_code() != 0 || ranking < kBestKing || ranking > kBestKing3) return;
        // A new reply replaces the whole entry, so name, picture and value always belong together.
        m_leaders[ranking] = {reply.name(), reply.icon(), reply.value()};
        changed();
    }
    std::map<int, Leader> m_leaders;  // by the activity id of the ranking
};
const TimedActivity<ActivitykBestKing> rankings({kBestKing, kBestKing + 1, kBestKing3}, true);

}  // namespace

class ActivityBestKingNode : public GiftPage {
public:
    explicit ActivityBestKingNode(Args args) : GiftPage(args, "MenuScene/NodeUI/SevenDayCelebrationNode3") {}
    void refresh() override;

protected:
    void initNode() override;

private:
    // Joins the key from both parts: number 2 with "gift" gives Celebration_gift2.
    static std::string textOf(int number, const char* what) {
        return Serialize::text("Celebration_" + std::string(what) + std::to_string(number));
    }
    static std::string valueOf(int number, int value);
};
REGISTER_VIEW(ActivityBestKingNode, "NewActivity.ActivityBestKingNode");

void ActivityBestKingNode::initNode() {
    HelpTips::explainOnTap(need("help"), Serialize::text("activity_bestking_tips"));
    for (int i = 1; i <= kRankings; ++i) {
        // The number is captured by value, since the tap comes long after the loop has ended.
        need("player" + std::to_string(i) + ".button").onTap([i] {
            // The table is keyed by activity id. This fits as long as kBestKing directly follows
            // kSpendGold, so that i = 1 gives the first ranking. Without a row the tap does
            // nothing.
            const auto row = CelebrationFirstPlayerConfig::find(kSpendGold + i);
            if (!row) return;
            g_scene->openDialog<RewardShowPanel>({.title = textOf(i, "gift"),
                                                  .text = Serialize::text("Celebration_giftNote"),
                                                  .rewards = rewardsOf(row->reward)});
        });
    }
}

std::string ActivityBestKingNode::valueOf(int number, int value) {
    // The second ranking is by match tier, so its value is turned into the name of the tier. The
    // others put the number into a text: number 1 with value 80 formats Celebration_value1 with
    // 80.
    constexpr int kOffice = 2;
    return number == kOffice ? MatchTier::nameOf(value)
                             : Serialize::format("Celebration_value" + std::to_string(number), value);
}

void ActivityBestKingNode::refresh() {
    const auto* model = activity<ActivitykBestKing>();
    if (!model) return;
    const std::string nobody = Serialize::text("Activity_nobody");
    for (int i = 1; i <= kRankings; ++i) {
        const Node& player = need("player" + std::to_string(i));
        // Uses the same offset as the gift button, so that column i shows the leader and the
        // reward of one ranking.
        const ActivitykBestKing::Leader* leader = model->getLeader(kSpendGold + i);
        player.need<Label>("title").setString(textOf(i, "ranking"));
        player.need<Button>("button").setString(textOf(i, "gift"));
        player.need<Label>("shangbang").setString(textOf(i, "on") + (leader ? valueOf(i, leader->value) : nobody));
        player.need<Label>("name").setString(leader ? leader->name : nobody);
        // The picture and the placeholder exclude each other. Both are set at each refresh, so a
        // column switches over once its reply has arrived.
        player.need("icon").setVisible(leader);
        player.need("nobody").setVisible(!leader);
        // The guard is needed because the picture number is read from the leader. The old texture
        // may stay otherwise, as the sprite is hidden.
        if (leader) player.need<Sprite>("icon").setTexture(Art::texture(getPlayerFigure(leader->icon)));
    }
}
