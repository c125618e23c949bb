/*
 * Feeds mission lists, progress updates and claim replies into AchieveManager and checks the
 * missions, points and notifications that result. The watcher turns each callback into a short
 * word in one string, so a single comparison covers both the content and the order of
 * notifications. Reading the string with take empties it, which separates the steps of a test. The
 * mission types share one list message and differ in its type number and in the extra block that
 * carries their points or boxes.
 */
#include "Missions/AchieveManager.h"

#include "Player/GamePlayer.h"
#include "UI/ViewUtil.h"
#include "Util/Text.h"
#include "proto/Achievement.pb.h"
#include "proto/LegionMap.pb.h"
#include "proto/Player.pb.h"
#include "support/GameTest.h"

namespace {

using Type = AchieveType;

struct Watcher final : AchieveObserver {
    void onRefreshAchieve(Type type) override { add("list", type); }
    // Keeps only the first id and needs a list that isn't empty, because front is undefined on an
    // empty vector.
    void onAchieveChanged(Type type, const std::vector<int>& ids) override { add("changed", type, ids.front()); }
    void onRemoveAchieve(Type type, int id) override { add("gone", type, id); }
    void onGetAchieveReward(Type type, int id) override { add("claimed", type, id); }
    void onChapterOpen(int head) override { add("chapter", Type::kMainLine, head); }
    void add(const std::string& what, Type type, int id = 0) {
        // An id of 0 leaves out the slash. A changed mission 103 of type 1 becomes "changed 1/103
        // ", a refreshed list of type 1 becomes "list 1 ".
        seen += what + " " + std::to_string(static_cast<int>(type)) + (id > 0 ? "/" + std::to_string(id) : "") + " ";
    }
    std::string take() { return std::exchange(seen, {}); }
    std::string seen;
};

class AchieveManagerTest : public GameTest {
protected:
    void SetUp() override {
        GameTest::SetUp();
        missions().addObserver(watcher);
    }
    void TearDown() override {
        // The watcher is a member of the fixture, so it must leave the manager before it is
        // destroyed.
        missions().removeObserver(watcher);
        GameTest::TearDown();
    }
    AchieveManager& missions() { return AchieveManager::instance(); }
    void list(const std::string& fields) { push<msg::msgs11900>("achievement { " + fields + " }"); }
    static std::string idsOf(const std::vector<Achieve>& achieves) {
        std::string ids;
        for (const Achieve& achieve : achieves) ids += std::to_string(achieve.getId()) + " ";
        return ids;
    }
    Watcher watcher;
};

}  // namespace

TEST_F(AchieveManagerTest, MainLineContinuesWithNextMissionAndChapter) {
    // Mission 1 is the chapter itself and 101 to 103 are its steps. The entry in complete_list
    // moves 103 ahead of the others, although all of them have the same state.
    list(
        "type: 1 progress_list { id: 1 state: 2 } progress_list { id: 101 state: 2 } progress_list { id: 102 state: 2 "
        "} "
        "progress_list { id: 103 state: 2 } complete_list: 103");
    EXPECT_EQ(watcher.take(), "chapter 1/1 list 1 ");
    EXPECT_EQ(idsOf(missions().getMainSubAchieve(1)), "103 101 102 ");
    EXPECT_EQ(missions().getCurMainSubAchieve()->getId(), 103);
    // Mission 999 isn't in the list, so the update for it is dropped and only 103 is announced.
    push<msg::msgs11901>("progress_list { type: 1 id: 103 state: 3 } progress_list { type: 1 id: 999 state: 3 }");
    EXPECT_EQ(watcher.take(), "changed 1/103 ");
    EXPECT_EQ(missions().getCurMainSubAchieve()->getId(), 101);
    // The ids in reward_list override the states in progress_list. The second list is the same, so it doesn't announce
    // the chapter again.
    for (int i = 0; i < 2; ++i)
        list("type: 1 progress_list { id: 1 state: 1 } reward_list: 1 progress_list { id: 2 state: 2 }");
    EXPECT_EQ(watcher.take(), "chapter 1/2 list 1 list 1 ");
    EXPECT_EQ(missions().getCurMainSubAchieve()->getId(), 2);
    // An empty list removes the chapter instead of keeping the last one.
    list("type: 1");
    EXPECT_EQ(missions().getCurMainAchieve(), nullptr);
}

// Mission 404 can be done in the current match. Mission 604 needs another match, so the next mission is shown instead.
TEST_F(AchieveManagerTest, MainLineSkipsMissionThatNeedsAnotherMatch) {
    // The map_id gives the player a current match, which both lists below depend on.
    push<msg::msgs10200>("id: 1 map_id: 7");
    list(
        "type: 1 progress_list { id: 4 state: 2 } progress_list { id: 404 state: 2 } progress_list { id: 405 state: 2 "
        "}");
    EXPECT_EQ(missions().getCurMainSubAchieve()->getId(), 404);
    list(
        "type: 1 progress_list { id: 6 state: 2 } progress_list { id: 604 state: 2 } progress_list { id: 605 state: 2 "
        "}");
    EXPECT_EQ(missions().getCurMainSubAchieve()->getId(), 605);
}

TEST_F(AchieveManagerTest, EveryMainLineMissionOpensScreen) {
    // Without a minimum size, an empty table would pass the loop unnoticed.
    EXPECT_GE(RoleMissionConfig::rows().size(), 20u);
    for (const RoleMissionConfig& row : RoleMissionConfig::rows()) {
        SCOPED_TRACE(row.name);
        // The type check has to come first, because nlohmann::json throws when a value that isn't
        // an object is indexed by a key.
        EXPECT_TRUE(row.panel.is_object() && ViewUtil::canJump(row.panel["name"]));
        EXPECT_LE(row.reward.size(), 5u);  // the panel has room for five rewards
        // A row with front_id 0 starts a chapter and needs a title of exactly four characters; the
        // steps have none. The length counts characters, not bytes, which matters for Chinese
        // text.
        EXPECT_EQ(Text::utf8Len(row.des_title), row.front_id > 0 ? 0 : 4);
        EXPECT_TRUE(row.front_id == 0 || RoleMissionConfig::find(row.front_id));
    }
}

TEST_F(AchieveManagerTest, MissionsOfOtherManagersAreIgnored) {
    // Neither a list nor a claim reply of these types may reach the observers.
    for (const int type : {3, 4, 11, 14}) {
        list("type: " + std::to_string(type) + " progress_list { id: 1 state: 1 }");
        reply<msg::msgs11902>("id: 1 type: " + std::to_string(type));
    }
    EXPECT_EQ(watcher.take(), "");
}

// The reply contains only the error code.
TEST_F(AchieveManagerTest, RefusedClaimShowsTip) {
    // Type and id are unset here, so the manager must stop at the error before it looks for a
    // mission.
    reply<msg::msgs11902>("err_code: 10712");
    EXPECT_EQ(watcher.take(), "");
    EXPECT_EQ(tips().size(), 1u);
}

// The client ignores a daily gift pack if mission_list doesn't contain it.
TEST_F(AchieveManagerTest, ListReplacesAllMissionsOfItsType) {
    list(
        "type: 15 progress_list { id: 101 state: 2 } progress_list { id: 201 state: 2 } progress_list { id: 301 } "
        "recharge_arg { mission_list: 101 mission_list: 201 }");
    EXPECT_TRUE(missions().isHaveGiftDayBox());
    EXPECT_EQ(idsOf(missions().getAchieveWithSort(Type::kDayGift)), "101 201 ");
    // Mission 101 is missing from the second list and disappears, so lists replace and don't
    // merge. The day_reward field makes the daily box count as taken.
    list("type: 15 progress_list { id: 201 state: 1 } recharge_arg { mission_list: 201 day_reward: 1 }");
    EXPECT_FALSE(missions().isHaveGiftDayBox());
    EXPECT_EQ(idsOf(missions().getAchieveWithSort(Type::kDayGift)), "201 ");
    watcher.take();
    reply<msg::msgs11902>("type: 15 id: 201");
    // The removal is announced before the claim, so an observer that handles the claim already
    // sees the shorter list.
    EXPECT_EQ(watcher.take(), "gone 15/201 claimed 15/201 ");  // the next pack takes its place
}

TEST_F(AchieveManagerTest, ClaimedMeritMissionIsReplacedByNextOfChain) {
    constexpr const char* kList =
        "type: 7 gongxun_arg { gongxun: 5 } progress_list { id: 10001 state: 3 } progress_list { id: 10002 state: 1 } "
        "progress_list { id: 11005 state: 1 } progress_list { id: 99999 state: 1 } ";
    list(kList);
    // Mission 10001 is already claimed and gives way to 10002. Mission 99999 has the same type but
    // is kept out of this selection.
    EXPECT_EQ(idsOf(missions().getCurGongXunAchieveWithSort()), "10002 11005 ");
    missions().onGetRewardRequest(*missions().getAchieve(Type::kGongXun, 10002));
    EXPECT_SENT("msgc11902", "type: 7 id: 10002");
    reply<msg::msgs11902>("type: 7 id: 10002 gongxun: 10");
    // The reply carries the new total. Adding it to the 5 points from the list would give 15.
    EXPECT_EQ(missions().getGongXun(), 10);
    EXPECT_SENT("msgc11900", "type: 7");  // because the list doesn't contain the next mission yet
    // The reward_list overrides state 1 of mission 10002 in kList, so the chain moves on to 10003.
    list(std::string(kList) + "reward_list: 10002 progress_list { id: 10003 state: 2 }");
    EXPECT_EQ(idsOf(missions().getCurGongXunAchieveWithSort()), "10003 11005 ");
    // The last mission of a chain stays until the next list.
    reply<msg::msgs11902>("type: 7 id: 11005 gongxun: 20");
    EXPECT_EQ(idsOf(missions().getCurGongXunAchieveWithSort()), "10003 11005 ");
    // No mission follows 11005, so the client has no reason to ask for a new list.
    EXPECT_NOTHING_SENT();
    list("type: 7 progress_list { id: 11005 state: 3 }");
    EXPECT_EQ(idsOf(missions().getCurGongXunAchieveWithSort()), "");
}

TEST_F(AchieveManagerTest, MeritBoxCanBeTakenOnceWithEnoughPoints) {
    // Boxes 1 and 2 are taken and 120 points aren't enough for box 3, while the 150 points below
    // are.
    list("type: 7 gongxun_arg { gongxun: 120 reward_box_id: 1 reward_box_id: 2 }");
    EXPECT_EQ(missions().getMaxGongXun(), 200);
    EXPECT_FALSE(missions().canGongXunReward());
    list("type: 7 gongxun_arg { gongxun: 150 reward_box_id: 1 reward_box_id: 2 }");
    EXPECT_TRUE(missions().canGongXunReward());
    // The refusal names the box too, so the error has to be checked before the box is marked as
    // taken.
    reply<msg::msgs11908>("err_code: 10712 box_id: 3");
    EXPECT_TRUE(missions().isCanRewardGongXunBox(3));
    reply<msg::msgs11908>("box_id: 3");
    EXPECT_FALSE(missions().canGongXunReward());
    // This stays false after boxes 1 to 3 and turns true only once box 4 is taken as well.
    EXPECT_FALSE(missions().hasGongXunBoxReward());
    reply<msg::msgs11908>("box_id: 4");
    EXPECT_TRUE(missions().hasGongXunBoxReward());
}

TEST_F(AchieveManagerTest, PrestigeBoxesAreReplacedInNewWar) {
    list("type: 10 role_arg { weiwang: 60 box_info { id: 1011 is_get: true } box_info { id: 1012 } }");
    // Box 1011 is missing here but stays known as taken: boxes of the same war are merged. The id
    // 2011 below belongs to another war and clears the old boxes.
    list("type: 10 role_arg { weiwang: 60 box_info { id: 1012 is_get: true } }");
    EXPECT_EQ(missions().getWeiWangBoxList(), (std::map<int, bool>{{1011, true}, {1012, true}}));
    reply<msg::msgs11910>("role_arg { weiwang: 70 box_info { id: 2011 } }");
    EXPECT_EQ(missions().getWeiWangBoxList(), (std::map<int, bool>{{2011, false}}));
    EXPECT_EQ(missions().getGongXun(Type::kWeiWang), 70);
}

TEST_F(AchieveManagerTest, LegionWarMissionsEndWhenTheirTimeIsOver) {
    constexpr const char* kList =
        "type: 9 progress_list { id: 10101 state: 2 } progress_list { id: 10102 state: 2 } "
        "progress_list { id: 10103 state: 2 } "
        "group_arg { map_mission_list: 10101 map_mission_list: 10102 map_mission_list: 10103 }";
    list(kList);
    EXPECT_EQ(missions().getTxdsCurIndex(), 0);  // without a legion war
    EXPECT_FALSE(missions().getJtdsIsEnd());
    // The war began 1300 seconds ago, so the limit of 1200 is over and the one of 1500 is not.
    // That makes the second mission current.
    const int64_t start = GamePlayer::instance().getServerTime() - 1300;
    reply<msg::msgs13000>("map { id: 55 map_type: 1 map_level: 1 fight_time: " + std::to_string(start) + " }");
    list(kList);
    EXPECT_EQ(missions().getTxdsCurIndex(), 10102);  // the time limits are 1200, 1500 and 1800 seconds
    watcher.take();
    // Now 1505 seconds have passed, just beyond the second limit. The switch comes from the clock
    // alone, without a message from the server, and makes the client request a new list.
    wait(205);
    EXPECT_EQ(missions().getTxdsCurIndex(), 10103);
    EXPECT_EQ(watcher.take(), "list 9 ");
    EXPECT_SENT("msgc11900", "type: 9");
    // At 1805 seconds the last limit is over too, and no mission can follow.
    wait(300);
    EXPECT_TRUE(missions().getJtdsIsEnd());
    EXPECT_EQ(watcher.take(), "list 9 ");
}
