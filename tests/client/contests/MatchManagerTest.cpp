/*
 * Checks the match manager from the messages it receives to the requests, events and dialogs that
 * follow: tiers and their rewards, war boxes, teams and invitations. The fixture listens both as
 * an event listener and as an observer and writes all it hears into one list, so a test can
 * compare the order of events across both ways. take returns that list and empties it, which is
 * why some tests call it just to drop what the preparation has caused. Sent messages are checked
 * step by step, because many requests go out only after the reply to the one before.
 */
#include "Match/MatchManager.h"

#include "Match/MatchTier.h"
#include "Player/DayEvents.h"
#include "Player/InitData.h"
#include "UI/PopDialogManager.h"
#include "proto/Match.pb.h"
#include "proto/Player.pb.h"
#include "proto/Vip.pb.h"
#include "shared/contests/MatchingConfig.h"
#include "support/GameTest.h"

namespace {

using Lines = std::vector<std::string>;

// Records the events and notifications of the manager.
class MatchTest : public GameTest, public Listener, public MatchObserver {
protected:
    void SetUp() override {
        GameTest::SetUp();
        scene().setName("MenuScene");
        match().addObserver(*this);
        // The inner lambda needs its own copy of the event, because it runs long after the
        // parameter is gone.
        const auto hear = [this](Event<> event) { listen(event, [this, event] { heard.emplace_back(event.name); }); };
        for (const auto event : {rank_level_change, match_daily_reward_changed, match_rank_reward_changed}) hear(event);
        // This event carries a value, the previous highest tier, so it is recorded with it and not
        // by its name.
        listen(rank_level_history_change, [this](int old) { heard.push_back("above " + std::to_string(old)); });
    }
    // The fixture must leave the manager and the events before it is destroyed, because both
    // outlive a single test.
    void TearDown() override {
        match().removeObserver(*this);
        unlistenAll();
        GameTest::TearDown();
    }

    void onMatchRankLvChanged(int old, int now) override {
        heard.push_back(std::to_string(old) + " > " + std::to_string(now));
    }
    void onAddBox(const MatchBox& box) override { tell("+", box); }
    void onRemoveBox(const MatchBox& box) override { tell("-", box); }
    void onUnlockBox(const MatchBox& box) override { tell("counts ", box); }
    void onFinishBoxCD(const MatchBox& box) override { tell("ready ", box); }
    void onOpenBox(const MatchBox& box) override { tell("opened ", box); }
    void tell(const std::string& what, const MatchBox& box) { heard.push_back(what + std::to_string(box.index)); }

    static MatchManager& match() { return MatchManager::instance(); }
    Lines take() { return std::exchange(heard, {}); }
    Lines heard;
};

}  // namespace

TEST_F(MatchTest, NewHighestTierSendsEvent) {
    EXPECT_EQ(match().getMaxRankLvInHistory(), 0);
    EXPECT_EQ(match().getRankName(), "平民");
    // The first value after the login doesn't count as a new tier.
    push<msg::msgs11200>("rank_level: 5 max_rank_level: 8");
    push<msg::msgs11217>("max_rank: 7");  // an older value must not lower the highest tier
    // Neither push of msgs11200 here reports a change of the current tier, although it goes from 5
    // to 27. Such a change is reported after msgs11207, as the next test shows.
    EXPECT_EQ(take(), (Lines{"match_rank_reward_changed"}));
    push<msg::msgs11200>("rank_level: 27 max_rank_level: 27");
    // The previous value is 8 and not 7, so the older value was ignored.
    EXPECT_EQ(take(), (Lines{"above 8", "match_rank_reward_changed"}));
    EXPECT_EQ(match().getMaxRankLvInHistory(), 25);
    EXPECT_EQ(match().getRankName(), "君主");
    EXPECT_EQ(match().getPrivilegeNumBy(&MatchingConfig::automaticbuild), 1);
}

TEST_F(MatchTest, NewTierRequestsRewards) {
    push<msg::msgs11200>("rank_level: 5 star_level: 1 score: 3");
    take();
    // The tier stays 5, so only the score changes and no event follows. The boxes are requested
    // after a match in any case.
    push<msg::msgs11207>("map_result { map_id: 1 rank_level: 5 star: 0 score: 9 }");
    EXPECT_EQ(match().getScore(), 9);
    EXPECT_EQ(take(), Lines());
    EXPECT_SENT("msgc11212", "");
    push<msg::msgs11207>("map_result { map_id: 2 rank_level: 4 }");
    // The observers hear of the change before the event is sent.
    EXPECT_EQ(take(), (Lines{"5 > 4", "rank_level_change"}));
    // Losing a tier does not lower the highest tier of the season.
    EXPECT_EQ(match().getCurSeasonMaxRankLv(), 5);
    EXPECT_SENT("msgc11212", "");
    EXPECT_SENT("msgc11217", "");
}

TEST_F(MatchTest, RewardsOfTiersAreRequestedAtLogin) {
    EventDispatcher::instance().dispatcher(init_data_finish);
    std::string all;
    while (!link().sent.empty()) all += nextSent() + " ";
    EXPECT_NE(all.find("msgc11217"), std::string::npos) << all;
    push<msg::msgs11200>("rank_level: 2 max_rank_level: 3");
    push<msg::msgs11217>("is_reward: true reward_rank_list: 1 max_rank: 3");
    EXPECT_TRUE(match().isGotDailyReward());
    // Tier 1 has been reached, but its reward is taken; 3 is reached and still open; 4 is above
    // the highest tier.
    EXPECT_EQ((std::vector{match().canPickUpLevelReward(1), match().canPickUpLevelReward(3),
                           match().canPickUpLevelReward(4)}),
              (std::vector{false, true, false}));
    EventDispatcher::instance().dispatcher(day_passed);
    EXPECT_SENT("msgc11217", "");
    // The request at the change of day runs in the background and must not block the player's
    // taps.
    EXPECT_FALSE(scene().isTouchLocked());
    // Without is_reward the daily reward counts as not yet taken, which prepares the two replies
    // below.
    push<msg::msgs11217>("reward_rank_list: 1");
    take();
    reply<msg::msgs11215>("err_code: 11215");
    EXPECT_FALSE(match().isGotDailyReward());
    reply<msg::msgs11215>();
    reply<msg::msgs11216>("rank_level: 3");
    EXPECT_TRUE(match().isGotDailyReward());
    EXPECT_FALSE(match().canPickUpLevelReward(3));
    // Each successful reply causes one event, and the refused one causes none.
    EXPECT_EQ(take(), (Lines{"match_daily_reward_changed", "match_rank_reward_changed"}));
}

// ---------------------------------------------------------------- war boxes

namespace {
// Builds one slot in both lists of the message. Without an end time the box is not counting down,
// and id 0 stands for an empty slot.
std::string box(int slot, int id, int64_t end = 0) {
    return "box_list { box_index: " + std::to_string(slot) + " box_id: " + std::to_string(id) +
           (end ? " state: 1 end_time: " + std::to_string(end) : "") + " } box_id_list { id: " + std::to_string(slot) +
           " num: " + std::to_string(id) + " } ";
}
}  // namespace

TEST_F(MatchTest, WarBoxesCountDownAndCanBeOpened) {
    push<msg::msgs11212>(box(1, 2) + box(2, 3, kNow + 2) + box(3, 0) + box(4, 4, kNow - 5));
    // Slot 3 is empty, so no box is reported for it. The end time of box 4 has already passed,
    // which makes it ready at once.
    EXPECT_EQ(take(), (Lines{"+1", "+2", "+4"}));
    EXPECT_EQ(match().getBox(4)->getState(), BoxState::kReceive);
    EXPECT_FALSE(match().getIfCanOpen());  // without a membership card, only one box can count down at a time
    // The red dot comes from box 4, which is ready, although no further countdown can be started.
    EXPECT_TRUE(match().hasBoxRed());
    wait(2.1f);
    EXPECT_EQ(take(), (Lines{"ready 2"}));
    EXPECT_TRUE(match().getIfCanOpen());
    reply<msg::msgs11213>("box_index: 1 end_time: " + std::to_string(kNow + 60));
    // The 2.1 seconds of the wait have passed since kNow: 57.9 seconds are left, shown as 58.
    EXPECT_EQ(match().getBox(1)->getLeftTime(), 58);
    reply<msg::msgs11218>("box_index: 1 err_code: 3");
    reply<msg::msgs11218>("box_index: 1");
    reply<msg::msgs11211>("box_index: 1");
    // The reply with the error leaves no trace. When a box is opened, its removal is reported
    // before the opening.
    EXPECT_EQ(take(), (Lines{"counts 1", "ready 1", "-1", "opened 1"}));
    // While no countdown can be started, only a box that is ready causes a red dot.
    push<msg::msgs11212>(box(2, 3, kNow + 90));
    EXPECT_EQ(take(), (Lines{"-4"}));
    EXPECT_FALSE(match().hasBoxRed());
    // With the first membership card, two boxes can count down at a time.
    push<msg::msgs11700>("vip_list { id: 1 start_time: " + std::to_string(kNow) +
                         " end_time: " + std::to_string(kNow + 900) + " }");
    push<msg::msgs11212>(box(1, 2) + box(2, 3, kNow + 90));
    EXPECT_TRUE(match().getIfCanOpen());
    // Two boxes are counting now, which uses up both places.
    push<msg::msgs11212>(box(1, 2) + box(2, 3, kNow + 90) + box(3, 3, kNow + 90));
    EXPECT_FALSE(match().getIfCanOpen());
}

TEST_F(MatchTest, InstantOpeningSendsNextStepAfterReply) {
    push<msg::msgs11212>(box(1, 2));
    match().onOpenBoxAtOnceRequest(1);
    EXPECT_NOTHING_SENT();  // not enough diamonds
    push<msg::msgs10200>("diamond: 500");
    // This request comes from the new player data and has nothing to do with the box. It is taken
    // out here so that the next check finds the right message.
    EXPECT_SENT("msgc12109", "");
    match().onOpenBoxAtOnceRequest(1);
    EXPECT_SENT("msgc11213", "box_index: 1");
    // An error ends the chain, and a new call starts again with the first step. Without errors,
    // each reply sends the next request: start the countdown, finish it, open the box.
    reply<msg::msgs11213>("box_index: 1 err_code: 11213");
    EXPECT_NOTHING_SENT();
    match().onOpenBoxAtOnceRequest(1);
    EXPECT_SENT("msgc11213", "box_index: 1");
    reply<msg::msgs11213>("box_index: 1 end_time: " + std::to_string(kNow + 60));
    EXPECT_SENT("msgc11218", "box_index: 1");
    reply<msg::msgs11218>("box_index: 1");
    EXPECT_SENT("msgc11211", "box_index: 1");
}

TEST_F(MatchTest, MatchEndShowsOnlyBoxesFromMatch) {
    push<msg::msgs11212>(box(1, 2));  // the boxes that the player has before the match
    reply<msg::msgs11204>();
    EXPECT_TRUE(match().getNewBoxQualityList().empty());
    push<msg::msgs11212>(box(1, 2) + box(3, 4));  // from a mission, not from the match
    push<msg::msgs11207>("map_result { map_id: 9 }");
    push<msg::msgs11212>(box(1, 2) + box(2, 4) + box(3, 4));
    push<msg::msgs11212>(box(1, 3) + box(2, 4) + box(3, 4));
    push<msg::msgs11212>(box(1, 3) + box(2, 4) + box(3, 4));  // the same list again must not change the new boxes
    // The keys are qualities, the values numbers of boxes. Slot 1 changed from 2 to 3 and slot 2
    // was filled with a 4. The 4 in slot 3 was there before the result arrived, otherwise the
    // count for 4 would be 2.
    EXPECT_EQ(match().getNewBoxQualityList(), (std::map<int, int>{{3, 1}, {4, 1}}));
    match().showBattleEndReward();
    // Nothing is shown until the display is enabled, and the new boxes are kept for that moment.
    EXPECT_EQ(scene().getTopDialog(), nullptr);
    match().setEnableShowReward(true);
    match().showBattleEndReward();
    EXPECT_NE(scene().getDialog("DepotBoxEffect"), nullptr);
    EXPECT_TRUE(match().getNewBoxQualityList().empty());
    wait(1);
    // The dialog closes at once, because there is no bag to which the box can fly.
    EXPECT_EQ(scene().getTopDialog(), nullptr);
}

// ---------------------------------------------------------------- teams

namespace {
std::string role(int id, bool isReady = false) {
    return "role_list { role_id: " + std::to_string(id) + " role_name: 'n" + std::to_string(id) + "'" +
           (isReady ? " is_ready: true" : "") + " } ";
}
}  // namespace

// For a single player, each reply leads straight to the next request: create the room, get ready,
// start the match.
TEST_F(MatchTest, SingleMatchStartsWithoutFurtherTaps) {
    match().onApplyTeamMatchRequest(MatchRelationType::kSingle);
    EXPECT_SENT("msgc11201", "relation_type: 0");
    reply<msg::msgs11201>("relation_type: 0");
    EXPECT_SENT("msgc11203", "is_ready: true");
    reply<msg::msgs11203>("relation_type: 0");
    EXPECT_SENT("msgc11204", "");
}

TEST_F(MatchTest, TeamMembersKeepTheirSeats) {
    push<msg::msgs10200>("id: 1");
    EXPECT_SENT("msgc12109", "");
    match().onApplyTeamMatchRequest(MatchRelationType::kJun);
    // The friends are requested first, and the team is created only after their list has arrived.
    EXPECT_SENT("msgc11200", "");
    push<msg::msgs11200>(
        "friend_info_list { friend_id: 5 online: true match_type: 2 } friend_info_list { friend_id: 4 online: true } "
        "friend_info_list { friend_id: 1 } friend_info_list { friend_id: 6 in_map: true } "
        "friend_info_list { friend_id: 7 online: true }");
    EXPECT_SENT("msgc11201", "relation_type: 1");
    const auto ids = [](const auto& people) {
        std::vector<int64_t> all;
        for (const auto& one : people) all.push_back(one.id);
        return all;
    };
    push<msg::msgs11208>("room { " + role(2) + "}");  // a team without the player
    EXPECT_FALSE(match().getRoom());
    push<msg::msgs11208>("room { room_id: 9 relation_type: 1 owner_id: 1 master: 1 " + role(1) + role(2) + role(3) +
                         "}");
    // Friends who can join come before those who are in a match or have another match type.
    EXPECT_EQ(ids(match().getCanInviteList(InviteType::kFriend)), (std::vector<int64_t>{7, 4, 6, 5}));
    reply<msg::msgs11209>("friend_id_list: 4");
    EXPECT_EQ(match().getInviteLeftTime(4), 10);
    push<msg::msgs11208>("room { room_id: 9 owner_id: 3 master: 3 " + role(4) + role(3, true) + role(1, true) + "}");
    // The message names 4, 3 and 1, but 1 and 3 keep their order and the newcomer 4 comes last.
    // Player 2 is gone, yet his name can still be looked up.
    EXPECT_EQ(ids(match().getRoom()->getRoleList()), (std::vector<int64_t>{1, 3, 4}));
    EXPECT_EQ(match().getRoom()->getMasterId(), 3);
    EXPECT_EQ(match().getRoom()->getRoleRemoved(2)->name, "n2");
    // Only 4 is not ready, and that is enough to hold back the team.
    EXPECT_FALSE(match().getRoom()->isReady());
    reply<msg::msgs11206>("target_id: 3 source_id: 3");  // the leader leaves the team
    EXPECT_FALSE(match().isInRoom());
    // The end of the team also ends the countdown of the invitation.
    EXPECT_EQ(match().getInviteLeftTime(4), 0);
}

TEST_F(MatchTest, RefusedInvitationShowsTip) {
    push<msg::msgs10200>("id: 1");
    push<msg::msgs11205>("relation_type: 1 friend_room_info { owner_id: 2 " + role(2) + "}");
    tap(needDialog("InviteMatchPopPanel"), "ok");
    while (!link().sent.empty()) nextSent();
    reply<msg::msgs11202>("friend_id: 2 agree: true");
    EXPECT_SENT("msgc11200", "");  // requests the team and the friends who can be invited
    push<msg::msgs11200>(
        "friend_info_list { friend_id: 4 friend_name: '张翼德' online: true } "
        "room { room_id: 9 relation_type: 1 owner_id: 2 " +
        role(2) + role(1) + "}");
    EXPECT_NE(scene().getDialog("BuildRoomPanel"), nullptr);
    // The second refusal comes after 20 seconds, when the countdown of 10 seconds is long over. It
    // must still cause a tip.
    for (const float thinks : {1.f, 20.f}) {
        reply<msg::msgs11209>("friend_id_list: 4");
        wait(thinks);
        push<msg::msgs11202>("friend_id: 4 agree: false");
        EXPECT_EQ(tips(), std::vector<std::string>{"张翼德谢绝了邀请"});
        EXPECT_EQ(match().getInviteLeftTime(4), 0);
        wait(5);
    }
    // 张翼德 has invited the player, too, and the player refuses this invitation.
    reply<msg::msgs11209>("friend_id_list: 4");
    // The reply to the player's own refusal looks just like a refusal by the friend. The manager
    // must tell them apart: no tip appears, and the countdown of the invitation to him goes on.
    match().onReponseTeamMatchRequest(4, false);
    reply<msg::msgs11202>("friend_id: 4 agree: false");
    EXPECT_EQ(tips(), std::vector<std::string>{});
    EXPECT_EQ(match().getInviteLeftTime(4), 10);
}

TEST_F(MatchTest, InvitationOpensOnlyWhileValid) {
    const std::string invitation = "relation_type: 3 friend_room_info { owner_id: 2 " + role(2) + "}";
    push<msg::msgs11205>(invitation);
    Dialog* panel = scene().getDialog("InviteMatchPopPanel");
    ASSERT_NE(panel, nullptr);
    EXPECT_EQ(textOf(*panel, "text"), "同盟组队");
    // A repeated invitation must not bring up a second dialog after the first is answered.
    push<msg::msgs11205>(invitation);
    tap(*panel, "ok");
    EXPECT_SENT("msgc11202", "friend_id: 2 agree: true");
    // Longer than an unanswered dialog waits before it refuses by itself, as the last part with n3
    // shows.
    wait(12);  // the client must not send a refusal meanwhile
    EXPECT_NOTHING_SENT();
    reply<msg::msgs11202>("err_code: 11202");
    wait(0.5f);
    EXPECT_EQ(scene().getTopDialog(), nullptr);

    // Another dialog keeps the invitations waiting. When it closes after 32 seconds, the first is
    // too old and is skipped, while the second is only 4 seconds old and opens.
    auto& other = scene().openDialog<Dialog>();
    push<msg::msgs11205>(invitation);
    wait(28);
    push<msg::msgs11205>("relation_type: 1 friend_room_info { owner_id: 3 " + role(3) + "}");
    wait(4);
    other.close();
    wait(0.5f);
    panel = scene().getDialog("InviteMatchPopPanel");
    ASSERT_NE(panel, nullptr);
    EXPECT_EQ(textOf(*panel, "name"), "n3");
    // Without an answer the dialog refuses and closes by itself.
    wait(10.5f);
    EXPECT_SENT("msgc11202", "friend_id: 3 agree: false");
    EXPECT_EQ(scene().getTopDialog(), nullptr);

    scene().setName("BattleTestSceneView");
    push<msg::msgs11205>(invitation);
    EXPECT_EQ(scene().getTopDialog(), nullptr) << "during a fight";
    scene().setName("MenuScene");
    // An invitation that arrives during a fight is not lost. It waits until dialogs can be shown
    // again.
    PopDialogManager::showSoon();
    wait(0.5f);
    EXPECT_NE(scene().getDialog("InviteMatchPopPanel"), nullptr);
}
