/*
 * Lists the rewards of a chapter in three rows, with one button to take them. The rows are filled
 * once, from the places that FamilyBossManager has stored during the reward time. Only the button
 * changes later: a tap sends the request, the reply reaches onGetBossReward, and refresh reads the
 * state again.
 */
#include "Elements/Rows.h"
#include "Item/ItemRow.h"
#include "LegionBoss/FamilyBossManager.h"
#include "Serialize.h"
#include "platform/Widgets.h"

namespace {

using Type = FamilyBossRankType;

// The rewards for a chapter: for the legion's place, for the player's own place, and for taking part if the chapter was
// won.
class FamilyBossRewardPanel : public Dialog, public FamilyBossObserver {
public:
    FamilyBossRewardPanel() { fileName = "MenuScene/NodeUI/FamilyBossRewardList"; }
    void onGetBossReward() override { refresh(); }

protected:
    void initNode() override {
        const FamilyBossManager& bosses = FamilyBossManager::instance();
        const FamilyBossRank family = bosses.getRewarRankInfo(Type::kFamily),
                             own = bosses.getRewarRankInfo(Type::kMember);
        // Falls back to the legion's chapter if the player has no place: own {0, 0} and family {2,
        // 3} select chapter 3.
        const FamilyBossChapter* chapter = bosses.getChapter(own.chapterId > 0 ? own.chapterId : family.chapterId);
        show("row1", family.index, rewardOf<LegionBossRankConfig>(family));
        show("row2", own.index, rewardOf<PersonalBossRankConfig>(own));
        // Taking part has no place, so 0 is passed and the place mark is hidden afterwards.
        show("row3", 0, chapter && chapter->isPassed() ? chapter->getRewardList() : RewardList());
        need("row3.bg.place").setVisible(false);
        need("receive").onTap([own] {
            // Asked at each tap, because the reward time may have ended since the last refresh.
            if (FamilyBossManager::instance().haveBossReward())
                FamilyBossManager::instance().onGetBossRewardRequest(own.chapterId);
            else
                g_scene->showTipByKey("FamilyBoss_received");
        });
        observe(FamilyBossManager::instance());
        refresh();
    }

private:
    template <class Row>
    static RewardList rewardOf(const FamilyBossRank& rank) {
        const Row* row = findRankReward<Row>(rank.chapterId, rank.index);
        // Without a table row for the place, the list is empty and show() displays "none".
        return row ? rewardsOf(row->reward) : RewardList();
    }
    void show(const std::string& name, int rank, const RewardList& items) {
        Node& row = need(name);
        row.need<RankRow>("bg").setPlace(rank);
        row.need<ItemRow>("items").show(items);
        row.need("none").setVisible(items.empty());
    }
    void refresh() {
        const bool canReceive = FamilyBossManager::instance().haveBossReward();
        need<Button>("receive").setEnabledLook(canReceive);
        need<Button>("receive").setString(Serialize::text(canReceive ? "FamilyBoss_receive" : "FamilyBoss_received"));
    }
};
REGISTER_DIALOG(FamilyBossRewardPanel, "Family.FamilyBossRewardPanel");

}  // namespace
