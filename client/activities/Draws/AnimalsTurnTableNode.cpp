/*
 * Hooks up the taps of a wheel page once in initNode(), then redraws the page from the activity's
 * model in refreshFacts(), which hands the beast, the ranks and the boxes to one helper each. The
 * page keeps no data of its own: each tap and each redraw asks model() again, so it works with the
 * latest reply of the server. Ranks and box positions count from 1, while the model's vectors
 * count from 0. Blessings and opened boxes go out as requests through the model, and draws go
 * through the base class once the player's level is high enough.
 */
#include "Beasts/GodBeastManager.h"
#include "Draws/WishPage.h"
#include "Elements/Marks.h"
#include "Looks/PlayerPictures.h"
#include "Metadatas/ArgConfig.h"
#include "Rewards/RewardShowPanel.h"
#include "Serialize.h"
#include "platform/Sprite.h"
#include "platform/ThemePictures.h"
#include "platform/Widgets.h"

// The wishing wheel of the beasts (神兽祈愿). Below the wheel are the lord's luck and its reward boxes. Beside the
// wheel are the ranking by devotion and the rare prizes that lords have won.
class AnimalsTurnTableNode : public WishPage {
public:
    explicit AnimalsTurnTableNode(Args args) : WishPage(args, "MenuScene/NodeUI/AnimalsTurnTable") {}
    bool startPrizeDraw(bool isMulti) override;

protected:
    void initNode() override;
    void refreshFacts() override;

private:
    ActivitykAnimalTable* model() const { return activity<ActivitykAnimalTable>(); }
    static std::string rankNode(int rank) { return "rank" + std::to_string(rank); }
    void refreshBeast();
    void refreshRank(int rank);
    void refreshBox(const RewardBox& box, int max);
    void showBox(int position) const;
};
REGISTER_VIEW(AnimalsTurnTableNode, "NewActivity.AnimalsTurnTableNode");

static constexpr int kRanks = 3;
static constexpr int kFirstQuality = 3;  // the quality of a box is this plus its number

void AnimalsTurnTableNode::initNode() {
    WishPage::initNode();
    for (int rank = 1; rank <= kRanks; ++rank) {
        // The rank is captured by value because the loop variable is gone when the tap comes. A
        // rank that nobody holds passes this check too; onBlessingRequest() then shows a tip
        // instead of sending.
        need(rankNode(rank) + ".bless").onTap([this, rank] {
            if (model() && model()->getBlessTimes() > 0) model()->onBlessingRequest(rank);
        });
        need(rankNode(rank)).onTap([this, rank] {
            // The ranking can have fewer entries than the page has rows. With two lords, a tap on
            // row 3 ends here, as 3 > 2.
            if (!model() || rank > static_cast<int>(model()->getRanking().size())) return;
            const int64_t id = model()->getRanking()[static_cast<size_t>(rank) - 1].id;
            g_scene->openDialog("Player.RoleInfoPanel", {{"id", id}});
        });
    }
    need("wheel.hub").onTap([this] {
        if (model())
            g_scene->openDialog("GodBeast.MythicalAnimalsDetailsPanel", {{"id", model()->getLuckBestReward()}});
    });
    // The layout decides how many boxes there are. The search ends at the first number without a
    // node, so the names must run from box1 without a gap.
    for (int i = 1; Node* box = find("box" + std::to_string(i)); ++i) box->onTap([this, i] { showBox(i); });
}

bool AnimalsTurnTableNode::startPrizeDraw(bool isMulti) {
    const int level = static_cast<int>(ArgConfig::getNumber("mythical_campaign_refresh_open_level"));
    // The required level itself is enough. Below it, the base class isn't called, so no draw
    // starts, and the tip names the level.
    if (GamePlayer::instance().getLevel() >= level) return WishPage::startPrizeDraw(isMulti);
    g_scene->showTips(Serialize::format("Wish_level", level));
    return false;
}

void AnimalsTurnTableNode::refreshFacts() {
    WishPage::refreshFacts();
    if (!isResting()) return;
    refreshBeast();
    for (int rank = 1; rank <= kRanks; ++rank) refreshRank(rank);
    need<Label>("devotion").setRichText(Serialize::format("Wish_myDevotion", model()->getDevoutNum()));
    need<Label>("blessing").setRichText(Serialize::format("Wish_myBlessing", model()->getBlessNum()));
    need<Label>("blessTimes").setRichText(Serialize::format("Wish_canBless", model()->getBlessTimes()));

    const std::vector<RewardBox> boxes = model()->getRewardList();
    // The last box sets the full length of the bar, so the list must be sorted by rising `times`.
    // Without boxes, 1 stands in to avoid a division by zero.
    const int max = boxes.empty() ? 1 : boxes.back().times, luck = model()->getScore();
    need<Label>("luck").setRichText(Serialize::format("Wish_luck", luck));
    need<ProgressBar>("luckBar").setPercent(100 * static_cast<float>(luck) / static_cast<float>(max));
    for (const RewardBox& box : boxes) refreshBox(box, max);
}

void AnimalsTurnTableNode::refreshBeast() {
    constexpr float kSize = 0.65f;
    const int id = model()->getLuckBestReward();
    GodBeastManager::instance().createEffectCharacter(need("wheel.animal"), id, kSize);
    const GameBeast* beast = GodBeastManager::instance().getBeast(id);
    std::string name;
    if (beast) {
        // Puts each character on a line of its own, so that the name reads from top to bottom:
        // "AB" becomes "A\nB\n", and the last line break is then removed. The name stays empty for
        // an unknown beast, and pop_back() on an empty string would be undefined.
        for (const std::string_view character : charactersOf(beast->getName())) name.append(character).append("\n");
    }
    if (!name.empty()) name.pop_back();
    need<Label>("beastName").setString(name);
}

void AnimalsTurnTableNode::refreshRank(int rank) {
    const auto& ranking = model()->getRanking();
    Node& row = need(rankNode(rank));
    const bool isTaken = rank <= static_cast<int>(ranking.size());
    // A free place uses a default WishRank, so the text and the bars below need no case of their
    // own and no values of an earlier lord remain.
    const WishRank role = isTaken ? ranking[static_cast<size_t>(rank) - 1] : WishRank();
    row.need("icon").setVisible(isTaken);
    if (isTaken) setPlayerIconNodeImage(row.need<Sprite>("icon"), role.icon, role.name);
    auto& name = row.need<Label>("name");
    name.setString(isTaken ? role.name : Serialize::text("Wish_free"));
    name.setColorId(isTaken ? "A0" : "Gray");
    row.need<Label>("value").setRichText(Serialize::format("Wish_devotion", role.devotion));
    row.need<ProgressBar>("devotionBar").setPercent(role.devotionShare);
    row.need<ProgressBar>("blessingBar").setPercent(role.blessingShare);
    row.need<Button>("bless").setEnabledLook(isTaken && model()->getBlessTimes() > 0);
}

// Places the box at the position on the bar where the luck is enough to open it.
void AnimalsTurnTableNode::refreshBox(const RewardBox& box, int max) {
    constexpr float kLeft = 22, kLength = 372, kInset = 14;
    // The node is found by the box's id, but its tap passes the number in its name to showBox() as
    // a position in the list. Both mean the same box as long as the ids run from 1 in list order.
    Node* holder = find("box" + std::to_string(box.id));
    if (!holder) return;
    // With max = 200, a box for 100 luck is centred at 22 + 372 / 2 = 208. The last box would be
    // at 394, the very end of the bar, and is moved back by kInset to 380.
    const float place = kLeft + kLength * static_cast<float>(box.times) / static_cast<float>(max);
    const float middle = box.times == max ? place - kInset : place;
    holder->setPlacement({.left = middle - holder->getContentSize().width / 2, .bottom = 8, .shift = {}});
    // kClose means that the reward has been taken, whereas kOpen means that it waits to be taken.
    // A box in another state still lacks luck and is drawn closed.
    const bool isClosed = box.state == RewardBox::State::kClose;
    holder->need<Chest>("chest").show(kFirstQuality + box.id, isClosed ? Chest::State::Taken
                                                              : box.state == RewardBox::State::kOpen
                                                                  ? Chest::State::Ready
                                                                  : Chest::State::Closed);
    holder->need<Label>("times").setString(std::to_string(box.times));
    holder->need<Label>("times").setColorId(isClosed ? "Gray" : "A0");
}

void AnimalsTurnTableNode::showBox(int position) const {
    const std::vector<RewardBox> boxes = model() ? model()->getRewardList() : std::vector<RewardBox>();
    // The layout may have more box nodes than the model has boxes; a tap on a surplus one does
    // nothing. The same happens without a model, as the list is then empty.
    if (position > static_cast<int>(boxes.size())) return;
    const RewardBox& box = boxes[static_cast<size_t>(position) - 1];
    const RewardState state = box.state == RewardBox::State::kClose  ? RewardState::kHasReward
                              : box.state == RewardBox::State::kOpen ? RewardState::kCanReward
                                                                     : RewardState::kNotFinish;
    // The dialog can outlive the page, so the handler holds a weak pointer and uses `this` after
    // lock() has succeeded. The id is copied because `box` refers to a local vector that ends with
    // this method.
    g_scene->openDialog<RewardShowPanel>({
        .title = Serialize::text("Wish_box"),
        .state = state,
        .text = Serialize::format("Wish_luckLacks", box.times),
        .rewards = box.reward,
        .handler =
            [page = std::weak_ptr(shared_from_this()), this, id = box.id] {
                if (page.lock() && model()) model()->onGetTurnBoxRequest(id);
            },
        .quality = kFirstQuality + box.id,
    });
}
