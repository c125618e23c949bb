/*
 * Shows the first ten places of the drum ranking and the player's own place in a separate row.
 * initNode() draws what DrumManager already holds and then requests the ranking; onGetRankList()
 * draws it again. A row with a rank can open the reward of its place.
 */
#include "Dialog.h"
#include "Drum/DrumManager.h"
#include "NodeUI.h"
#include "Player/GamePlayer.h"
#include "Serialize.h"
#include "UI/HelpTips.h"
#include "UI/RewardShowPanel.h"
#include "UI/ShowRows.h"
#include "platform/Grounds.h"
#include "platform/Label.h"

// Who has gathered most spirit this week with a drum of the highest level, and what the first ten get for it.
class BattleDrumRankPanel : public Dialog, public DrumObserver {
public:
    BattleDrumRankPanel() { fileName = "MenuScene/NodeUI/BattleDrumRank"; }
    void onGetRankList() override { refresh(); }

protected:
    void initNode() override;

private:
    void refresh();
};
REGISTER_DIALOG(BattleDrumRankPanel, "Drum.BattleDrumRankPanel");

namespace {

// What a place brings: the last row that begins at it or before.
void showReward(int rank) {
    RewardList rewards;
    for (const auto& row : DrumRankConfig::rows()) {
        // The loop doesn't stop at the first match, so the rows must be sorted by their first
        // rank. With rows that begin at 1, 2 and 4, rank 3 ends with the row of 2.
        if (row.rank.front() <= rank) rewards = rewardsOf(row.reward);
    }
    g_scene->openDialog<RewardShowPanel>({.title = Serialize::format("Drum_rankReward", rank),
                                          .text = Serialize::text("Drum_rankPaid"),
                                          .rewards = rewards});
}

struct Place {
    int rank = 0;  // 0: not among them
    std::string name;
    bool isMine = false;
};
class BattleDrumRankColumnItem : public NodeUI {
public:
    BattleDrumRankColumnItem() { fileName = "MenuScene/NodeUI/BattleDrumRankColumn"; }
    void setModel(const Place& place) {
        need<RankRow>("bg").setPlace(place.rank, place.isMine);
        need<Label>("userid").setString(place.name.empty() ? Serialize::text("Drum_vacant") : place.name);
        need<Label>("userid").setColorId(place.isMine ? "G2" : place.name.empty() ? "Gray" : "A0");
        need("reward").setVisible(place.rank > 0);
        // The rank is copied, because `place` needn't exist any more when the button is tapped.
        need("reward").onTap([rank = place.rank] { showReward(rank); });
    }
};

}  // namespace

void BattleDrumRankPanel::initNode() {
    HelpTips::explainOnTap(need("help"), Serialize::text("Drum_rankHelp"));
    Node& row = need("mine").add(create<BattleDrumRankColumnItem>());
    // refresh() finds this row by the path "mine.row", so it must be added and named before the
    // first refresh.
    row.setName("row");
    row.setPlacement({});
    observe(DrumManager::instance());
    refresh();
    DrumManager::instance().onGetRankListRequest();
}

void BattleDrumRankPanel::refresh() {
    constexpr size_t kPlaces = 10;
    const auto& ranking = DrumManager::instance().getRankList();
    std::vector<Place> places;
    for (size_t i = 0; i < kPlaces; ++i) {
        const bool isTaken = i < ranking.size();
        // Missing entries become vacant places that still offer their reward: with three entries,
        // i = 3 gives rank 4 and an empty name.
        places.push_back({isTaken ? ranking[i].rank() : static_cast<int>(i) + 1, isTaken ? ranking[i].name() : ""});
    }
    showRows<BattleDrumRankColumnItem>(need("Scroll"), places);
    const auto* own = DrumManager::instance().getSelfRankData();
    // Without an entry the rank is 0, which hides the reward button.
    need<BattleDrumRankColumnItem>("mine.row")
        .setModel({own ? own->rank() : 0, own ? own->name() : GamePlayer::instance().getRoleName(), true});
}
