/*
 * Two dialogs that show data of the war tower manager and redraw themselves in onGetInfo when it
 * notifies them. The ranking joins the reward table with the list of ranked lords, and the box
 * dialog supplies its base class with boxes, captions and the request for taking one. Neither
 * keeps a copy of the data: each refresh reads the manager again.
 */
#include "Player/GamePlayer.h"
#include "Rewards/RewardBoxesPanel.h"
#include "Standings/RewardRankPanel.h"
#include "Util/FindIn.h"
#include "WarTower/WarTowerManager.h"
#include "platform/Label.h"

// The ranking and the reward boxes of the war tower.

// The weekly ranking (登塔榜): the best lords with their highest floors and rewards, and the player's own place.
class WarTowerRankPanel : public RewardRankPanel, public WarTowerObserver {
public:
    WarTowerRankPanel() { fileName = "MenuScene/NodeUI/DrumFastRanking"; }
    void onGetInfo() override { refresh(); }

protected:
    void initNode() override {
        // The base class sets up its part first, since refresh fills the dialog through the
        // inherited show.
        RewardRankPanel::initNode();
        observe(WarTowerManager::instance());
        refresh();
    }

private:
    static Place placeOf(int rank, const msg::msgdrumrank* entry);
    void refresh();
};
REGISTER_DIALOG(WarTowerRankPanel, "SingleDaily.WarTowerRankPanel");

// Both lookups may fail. Without an entry, the name and value are empty; a rank outside the reward
// table, such as 0, has no rewards.
RewardRankPanel::Place WarTowerRankPanel::placeOf(int rank, const msg::msgdrumrank* entry) {
    const auto row = TowerPassRewardConfig::find(rank);
    return {.rank = rank,
            .name = entry ? entry->name() : "",
            .value = entry ? Serialize::format("SingleDaily_TowerMain_1_c", entry->value()) : "",
            .rewards = row ? rewardsOf(row->gift) : RewardList()};
}

void WarTowerRankPanel::refresh() {
    const WarTowerManager& tower = WarTowerManager::instance();
    const auto& ranking = tower.getRankList();
    std::vector<Place> places;
    // The table sets the length of the list, not the ranking. With ten rows and three ranked
    // lords, places 4 to 10 still appear with their rewards but without a name.
    for (const auto& row : TowerPassRewardConfig::rows())
        places.push_back(placeOf(row.id, findIn(ranking, row.id, &msg::msgdrumrank::rank)));
    // Searches the same ranking by player id. A player who isn't in it gets rank 0.
    const auto* own = findIn(ranking, GamePlayer::instance().getPlayerID(), &msg::msgdrumrank::roleid);
    Place mine = placeOf(own ? own->rank() : 0, own);
    // Set afterwards because placeOf leaves the name empty for a player without an entry.
    mine.name = GamePlayer::instance().getRoleName();
    show(std::move(places), std::move(mine));
    need<Label>("ceng").setString(Serialize::format("WarTower_swept", tower.getSaoDangDayNum()));
}

// The reward boxes for the number of sweeps this week (每周扫荡).
class WarRewardPanel : public RewardBoxesPanel, public WarTowerObserver {
public:
    struct Args {};
    explicit WarRewardPanel(Args = {}) {}
    void onGetInfo() override { refresh(); }

protected:
    void initNode() override {
        need<Label>("title").setString(Serialize::text("WarTower_weekly"));
        refresh();
    }
    void addManager() override { observe(WarTowerManager::instance()); }
    std::vector<RewardBox> getBoxes() const override { return WarTowerManager::instance().getRewardList(); }
    // The button passes the box id straight to the manager and captures nothing, so the callback
    // doesn't depend on this dialog.
    std::shared_ptr<RewardBoxView> createItemView(const RewardBox& box) override {
        return create<RewardBoxView>(
            RewardBoxView::Args{.box = box, .caption = Serialize::text("WarTower_count"), .take = [](int id) {
                                    WarTowerManager::instance().onGetBoxRewardRequest(id);
                                }});
    }

private:
    // Updates the number of sweeps this week, then leaves the boxes to the inherited onGetTurnBox.
    void refresh() {
        need<Label>("number").setString(
            Serialize::format("WarTower_times", WarTowerManager::instance().getSaoDangWeekNum()));
        onGetTurnBox();
    }
};
REGISTER_DIALOG(WarRewardPanel, "SingleDaily.WarRewardPanel");
