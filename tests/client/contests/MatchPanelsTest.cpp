/*
 * Plays both the player and the server for the match screens: a test pushes or answers with
 * protobuf messages written as text, opens a dialog, taps its nodes, and then checks texts,
 * visible nodes and sent requests. What the messages say is kept in the MatchManager singleton, so
 * data may come before or after a dialog opens, and several tests depend on that order. Requests
 * collect in link().sent, and forgetSent() drops those from the opening, so that the next check
 * sees only the effect of a tap. The calls of wait() give animations and delayed closing their
 * time.
 */
#include <google/protobuf/text_format.h>

#include "Elements/Marks.h"
#include "Match/BattleListPanel.h"
#include "Match/BuildRoomPanel.h"
#include "Match/MatchBattleEndPanel.h"
#include "Match/MatchOfficePanel.h"
#include "Match/MatchPanel.h"
#include "Match/MatchTier.h"
#include "RedDot/RedDotManager.h"
#include "Util/NodeUtil.h"
#include "platform/Art.h"
#include "platform/Layout.h"
#include "platform/Widgets.h"
#include "proto/Match.pb.h"
#include "proto/Player.pb.h"
#include "support/GameTest.h"
#include "support/OwnFiles.h"

namespace {

class MatchPanelsTest : public GameTest {
protected:
    void SetUp() override {
        GameTest::SetUp();
        // The player's id is 1, so score_list { id: 1 } and role_list { role_id: 1 } in the
        // messages below mean this player, and other ids mean somebody else.
        push<msg::msgs10200>("id: 1 name: 'me' level: 12 diamond: 500");
        link().sent.clear();
    }
    // Forgets the requests that screens send when they open.
    void forgetSent() { link().sent.clear(); }
    // Puts the result of a match straight into the manager's reports, without a server message.
    // The map id comes from the argument, not from the text, and a second call with the same id
    // replaces the first report. ASSERT_TRUE leaves only this function, so after a text that can't
    // be parsed, the test goes on without the report.
    static void keep(int64_t mapId, const std::string& result) {
        msg::msgmapresult record;
        ASSERT_TRUE(google::protobuf::TextFormat::ParseFromString(result, &record)) << result;
        record.set_map_id(mapId);
        MatchManager::instance().getBattleReports()[mapId] = std::make_shared<const msg::msgmapresult>(record);
    }
};

// The same three fields fit at the top level of a report, for the score after the match, and
// inside score_list, for the score before it. The space at the end lets callers append more fields
// directly.
std::string score(int tier, int star, int points) {
    return "rank_level: " + std::to_string(tier) + " star: " + std::to_string(star) +
           " score: " + std::to_string(points) + " ";
}

}  // namespace

// ---------------------------------------------------------------- the end of a match

// Tiers 3 to 5 have one star of 20 points. The highest tier has any number of stars.
TEST_F(MatchPanelsTest, ScoreAnimationPassesEveryStar) {
    // The seconds have one term for each star that is passed. From tier 3 with 15 points to tier 5
    // with 5, the last 5 points of tier 3 take 0.5, the 20 points of tier 4 take 2, and 5 more
    // take 0.5. Downwards, tier 5 loses its 5 points (0.5), then tier 4 falls from 20 to 10 (1).
    // The last row counts one full star and 5 points, not four stars.
    const struct {
        std::string before, after;
        float seconds;  // duration of the animation, at 10 points per second
        std::string shown, office;
    } kCases[] = {
        {score(3, 0, 15), score(3, 0, 15), 0, "15/20", "乡长Ⅰ"},
        {score(3, 0, 15), score(5, 0, 5), 0.5f + 2 + 0.5f, "5/20", "县尉Ⅰ"},
        {score(5, 0, 5), score(4, 0, 10), 0.5f + 1, "10/20", "县尉Ⅱ"},
        {score(25, 1, 35), score(25, 2, 5), 0.5f + 0.5f, "5/40", "君主"},
        {score(3, 0, 0), score(3, 4, 5), 2 + 0.5f, "5/20", "乡长Ⅰ"},  // more stars than the table allows
    };
    for (const auto& row : kCases) {
        SCOPED_TRACE(row.before + "> " + row.after);
        keep(7, row.after + "score_list { id: 1 " + row.before + "}");
        auto& panel = scene().openDialog<MatchBattleEndPanel>({.mapId = 7});
        // A row of 3 seconds is checked at 2.8, when the info must still be hidden, and at 3.3,
        // when it must be there. Without an animation, std::max keeps the wait from being
        // negative, and only the second check applies.
        wait(std::max(0.f, row.seconds - 0.2f));
        if (row.seconds > 0) {
            EXPECT_FALSE(isShown(panel, "info"));
        }
        wait(0.5f);
        EXPECT_TRUE(isShown(panel, "info"));
        // The client didn't see the beginning of the match, so it can't know which boxes are new.
        EXPECT_FALSE(isShown(panel, "info.boxes"));
        EXPECT_EQ(textOf(panel, "jifen"), row.shown);
        EXPECT_EQ(textOf(panel, "marquis"), row.office);
        // The next pass uses map id 7 again, so this dialog has to be gone before its report is
        // replaced.
        panel.close();
        wait(0.5f);
    }
}

TEST_F(MatchPanelsTest, MatchEndShowsBoxesAndRewardsAfterScore) {
    // The order matters: the empty box list comes before the answer that starts the match. So the
    // client knows that the player had no boxes at the beginning, and can tell later which ones
    // are new.
    push<msg::msgs11212>();
    reply<msg::msgs11204>();
    switchScene([] { return create<Scene>(); });  // the player has left the map, because the match is over
    frame();
    keep(7, "state: 1 win_add_score: 30 kill_add_score: 10 is_colleague: true match_type: 2 " + score(3, 0, 5) +
                "score_list { id: 1 rank_level: 3 score: 5 kill: 2 city_num: 9 } reward { "
                "base_reward { id: 101 num: 100 } kill_reward { id: 101 num: 20 } win_reward { id: 112 num: 3 } }");
    auto& panel = scene().openDialog<MatchBattleEndPanel>({.mapId = 7});
    wait(1);
    EXPECT_FALSE(isShown(panel, "info.boxes.box1"));
    EXPECT_TRUE(isShown(panel, "info.boxes.boxtips"));
    push<msg::msgs11212>("box_id_list { id: 1 num: 4 } box_id_list { id: 2 num: 4 }");  // the boxes arrive late
    // Two entries now against none at the beginning make +2. The num of 4 in each entry isn't
    // added up.
    EXPECT_EQ(textOf(panel, "info.boxes.box1.boxnum"), "+2");
    EXPECT_FALSE(isShown(panel, "info.boxes.boxtips"));
    tapAt({10, 10});
    wait(0.5f);
    Dialog* detail = scene().getDialog("MatchBattleDetailPanel");
    ASSERT_NE(detail, nullptr);
    // The base reward and the reward for kills have the same id, 101, so they are shown as one
    // sum: 100 + 20. The 3 below comes from win_reward alone, with id 112.
    EXPECT_EQ(textOf(*detail, "board.allreward2.num"), "120");
    EXPECT_EQ(textOf(*detail, "board.allreward4.num"), "3");
}

TEST_F(MatchPanelsTest, OnlyMatchThatEarnsBoxPromisesOneForLater) {
    std::string slots;  // all are full
    for (int slot = 1; slot <= 6; ++slot) slots += "box_list { box_index: " + std::to_string(slot) + " box_id: 1 } ";
    // The first two rows differ only in start_time: with state 2, a start at 2000 earns no box,
    // but a start at 1000 does. The third row starts at 2000 too, but with state 1 the box is
    // earned all the same. Full slots alone must not bring up the promise.
    const struct {
        std::string result;
        const char* shown;
    } kCases[] = {{"state: 2 start_time: 2000", "坚守一刻钟以上，方可获得宝箱"},
                  {"state: 2 start_time: 1000", "宝箱槽位已满，应得的宝箱零点补入空位"},
                  {"state: 1 start_time: 2000", "宝箱槽位已满，应得的宝箱零点补入空位"}};
    for (const auto& row : kCases) {
        SCOPED_TRACE(row.result);
        // Each pass repeats the whole sequence of box list, start and leaving the map, so that no
        // row depends on what the one before has left.
        push<msg::msgs11212>(slots);
        reply<msg::msgs11204>();
        switchScene([] { return create<Scene>(); });
        frame();
        keep(2100000, row.result + " " + score(3, 0, 5) + "score_list { id: 1 rank_level: 3 score: 5 }");
        auto& panel = scene().openDialog<MatchBattleEndPanel>({.mapId = 2100000});
        wait(1);
        ASSERT_TRUE(isShown(panel, "info.boxes.boxtips"));
        EXPECT_EQ(textOf(panel, "info.boxes.boxtips"), row.shown);
    }
}

TEST_F(MatchPanelsTest, MatchReportsAreRequestedWhenPanelOpens) {
    auto& panel = scene().openDialog<BattleListPanel>();
    EXPECT_SENT("msgc11214", "");
    EXPECT_FALSE(isShown(panel, "players"));
    // The reply has the older match first and the player last. The panel shows it the other way
    // round: the match with start_time 200 is selected at first, with 'me' in the first row, and
    // the older match is the second item on the left.
    reply<msg::msgs11214>(
        "result_list { map_id: 1 start_time: 100 score_list { id: 8 name: 'old' } } "
        "result_list { map_id: 2 start_time: 200 score_list { id: 9 name: 'other' } "
        "score_list { id: 1 name: 'me' } }");
    wait(0.5f);
    EXPECT_EQ(textOf(panel, "players.ScrollViewRight.updateItem1.name"), "me");
    tap(panel, "ScrollViewLeft.updateItem2.bg");
    wait(0.5f);
    EXPECT_EQ(textOf(panel, "players.ScrollViewRight.updateItem1.name"), "old");
}

// ---------------------------------------------------------------- into a match

TEST_F(MatchPanelsTest, MatchStartsOnlyInAreaOfOwnTier) {
    push<msg::msgs11200>("rank_level: 9 season_num: 3 season_end_time: 1800000000");
    auto& panel = scene().openDialog<MatchPanel>();
    forgetSent();
    EXPECT_EQ(textOf(panel, "area.from.text"), "郡丞Ⅰ起");
    // This area lies below the one for tier 9, so the client itself refuses the start with a tip,
    // and no request goes out.
    tap(panel, "area.left");
    tap(panel, "danren");
    EXPECT_EQ(tips(), (std::vector<std::string>{"你的官职不符合当前战区要求"}));
    EXPECT_NOTHING_SENT();
    // The second step down reaches the lowest area, where the arrow disappears.
    tap(panel, "area.left");
    EXPECT_FALSE(isShown(panel, "area.left"));
    // The panel is still open and must take over the new tier: the lowest area is now the player's
    // own, so the button that was refused before sends its request.
    push<msg::msgs11200>("rank_level: 2");
    EXPECT_EQ(textOf(panel, "area.from.text"), "乡长Ⅱ起");
    tap(panel, "danren");
    EXPECT_SENT("msgc11201", "relation_type: 0");
    reply<msg::msgs11201>("err_code: 11201");
    tap(panel, "tongmeng");  // a new request is possible, although the server has refused the last one
    EXPECT_SENT("msgc11200", "");
    // This button asks for the player's current state first. Only the answer sets off the request
    // for the match, so msgc11201 can't be expected before this push.
    push<msg::msgs11200>("rank_level: 2");
    EXPECT_SENT("msgc11201", "relation_type: 3");
}

TEST_F(MatchPanelsTest, DoubleClickOnSingleMatchOnlyLeavesTeam) {
    // The player is a member of a room that belongs to player 2, so the button has to take him out
    // of it before he can play alone.
    push<msg::msgs11200>(
        "rank_level: 2 room { room_id: 9 owner_id: 2 role_list { role_id: 1 } role_list { role_id: 2 } }");
    auto& panel = scene().openDialog<MatchPanel>();
    forgetSent();
    tap(panel, "danren");
    EXPECT_SENT("msgc11206", "target_id: 1");
    // Target and source are both 1, which means that the player has left by himself. With another
    // source, he was removed by somebody.
    reply<msg::msgs11206>("target_id: 1 source_id: 1");
    EXPECT_FALSE(MatchManager::instance().isInRoom());
    // The second click of a double click must have no effect, or it would start a match right
    // after leaving the team. A separate tap later does start it.
    clickAgain();
    EXPECT_NOTHING_SENT();
    tap(panel, "danren");
    EXPECT_SENT("msgc11201", "relation_type: 0");
}

TEST_F(MatchPanelsTest, LeaderCanStartOnlyWhenAllAreReady) {
    // Sends the complete room again with each call. The first two arguments are extra fields for
    // the player and for the other member, and an empty string leaves that member not ready.
    const auto room = [this](const std::string& own, const std::string& other, int owner = 1) {
        push<msg::msgs11208>("room { room_id: 9 match_type: 2 relation_type: 1 master: 1 owner_id: " +
                             std::to_string(owner) + " role_list { role_id: 1 role_name: 'me' " + own +
                             "} role_list { role_id: 2 role_name: '<A1>b' " + other + "} }");
    };
    auto& panel = scene().openDialog<BuildRoomPanel>();  // opens before the data of the room arrives
    forgetSent();
    // Even the leader has to be ready himself first. Until then his button only reports that,
    // although the other member is waiting.
    room("", "is_ready: true");
    EXPECT_EQ(panel.need<Button>("start").getString(), "准备");
    tap(panel, "start");
    EXPECT_SENT("msgc11203", "is_ready: true");
    room("is_ready: true", "");
    tap(panel, "start");
    EXPECT_NOTHING_SENT();
    EXPECT_EQ(tips(), (std::vector<std::string>{"还有队员没有准备"}));
    room("is_ready: true", "is_ready: true");
    tap(panel, "start");
    EXPECT_SENT("msgc11204", "");
    // Now player 2 is the leader. For an ordinary member who is ready, the same button takes the
    // readiness back instead of starting the match.
    room("is_ready: true", "is_ready: true", 2);
    EXPECT_EQ(panel.need<Button>("start").getString(), "取消准备");
    tap(panel, "start");
    EXPECT_SENT("msgc11203", "is_ready: false");
    wait(2);
    reply<msg::msgs11206>("target_id: 1 source_id: 2");
    // The name contains "<A1>", which must appear as plain text in the tip, so the expected text
    // has it escaped.
    EXPECT_EQ(tips(), (std::vector<std::string>{Label::escape("<A1>b") + "将您请出了队伍"}));
    wait(0.5f);
    EXPECT_EQ(scene().getTopDialog(), nullptr);
    EXPECT_FALSE(MatchManager::instance().isInRoom());
}

// Only the leader has the button for this invitation, and it needs tier 4.
TEST_F(MatchPanelsTest, EmptyListRecommendsInvitingEverybodyOnlyIfPossible) {
    const std::string room = "room { room_id: 9 role_list { role_id: 1 } role_list { role_id: 2 } owner_id: ";
    // Each row changes one thing against the one before: first the tier from 3 to 4, then the
    // owner from 1 to 2. The panel stays open during the loop, so the note has to appear and also
    // vanish again.
    const std::pair<std::string, bool> cases[] = {{"rank_level: 3 " + room + "1 }", false},
                                                  {"rank_level: 4 " + room + "1 }", true},
                                                  {"rank_level: 4 " + room + "2 }", false}};
    push<msg::msgs11200>(cases[0].first);
    auto& panel = scene().openDialog<BuildRoomPanel>();
    for (const auto& [info, isPossible] : cases) {
        push<msg::msgs11200>(info);
        wait(0.5f);
        EXPECT_TRUE(isShown(panel, "empty.text"));
        EXPECT_EQ(isShown(panel, "empty.note"), isPossible) << info;
    }
}

TEST_F(MatchPanelsTest, TeamDialogClosesWhenTeamIsGoneAfterRelogin) {
    push<msg::msgs11208>("room { room_id: 9 owner_id: 1 role_list { role_id: 1 } }");
    scene().openDialog<BuildRoomPanel>();
    // The state with the same room leaves the dialog open. Only the one without a room, below,
    // closes it.
    push<msg::msgs11200>("room { room_id: 9 owner_id: 1 role_list { role_id: 1 } }");
    wait(0.5f);
    EXPECT_NE(scene().getTopDialog(), nullptr);
    push<msg::msgs11200>();
    wait(0.5f);
    EXPECT_EQ(scene().getTopDialog(), nullptr);
}

// ---------------------------------------------------------------- tiers and their rewards

TEST_F(MatchPanelsTest, RewardsOfTierCanBeCollectedOnce) {
    push<msg::msgs11200>("rank_level: 2 max_rank_level: 4");
    auto& salary = scene().openDialog<MatchOfficeBoxPanel>({.level = 2, .isSalary = true});
    tap(salary, "right");
    EXPECT_FALSE(isShown(salary, "button"));  // the salaries of other tiers are only shown
    // This second tap changes nothing: the name is still that of tier 3, one above the player's
    // own. That is why a single tap to the left is enough to get back to tier 2 and its button.
    tap(salary, "right");
    EXPECT_EQ(textOf(salary, "marquis"), "乡长Ⅰ");
    tap(salary, "left");
    tap(salary, "button");
    EXPECT_SENT("msgc11215", "");
    reply<msg::msgs11215>();
    wait(0.5f);
    EXPECT_EQ(scene().getDialog("MatchOfficeBoxPanel"), nullptr);
    auto& paid = scene().openDialog<MatchOfficeBoxPanel>({.level = 2, .isSalary = true});
    EXPECT_EQ(paid.need<Button>("button").getString(), "已领取");
    // is_reward tells whether the salary has already been collected, so false makes the button
    // available again, even in a dialog that is already open.
    push<msg::msgs11217>("is_reward: false");  // after midnight
    EXPECT_EQ(paid.need<Button>("button").getString(), "领取");

    // The highest tier ever reached decides here, not the present one: 4 is allowed with
    // max_rank_level 4, although the player is at 2 now. Tier 5, at the end, shows its condition
    // instead.
    auto& lost = scene().openDialog<MatchOfficeBoxPanel>({.level = 4});  // a tier that the player had earlier
    tap(lost, "button");
    EXPECT_SENT("msgc11216", "rank_level: 4");
    reply<msg::msgs11216>("rank_level: 4");
    wait(0.5f);
    auto& taken = scene().openDialog<MatchOfficeBoxPanel>({.level = 4});
    EXPECT_EQ(taken.need<Button>("button").getString(), "已领取");
    tap(taken, "button");
    EXPECT_NOTHING_SENT();
    auto& ahead = scene().openDialog<MatchOfficeBoxPanel>({.level = 5});
    EXPECT_EQ(textOf(ahead, "condition"), "官职达到县尉Ⅰ可领取");
}

TEST_F(MatchPanelsTest, OfficeTabHasRedDotWhileSalaryIsAvailable) {
    RedDotManager::instance().initRedDots();
    push<msg::msgs11200>("rank_level: 2 max_rank_level: 2");
    // The salary is collected and so are the rewards of tiers 1 and 2, up to the highest tier
    // reached. Nothing is left that could cause a red dot.
    push<msg::msgs11217>("is_reward: true reward_rank_list: [1, 2]");
    const auto& panel = scene().openDialog<MatchOfficePanel>();
    wait(0.5f);
    EXPECT_FALSE(hasRedDot(panel.need("tep1")));
    push<msg::msgs11217>("is_reward: false");  // after midnight
    wait(0.1f);
    EXPECT_TRUE(hasRedDot(panel.need("tep1")));
    reply<msg::msgs11215>();
    wait(0.1f);
    EXPECT_FALSE(hasRedDot(panel.need("tep1")));
}

// All tiers of an area have the same drawing.
TEST_F(MatchPanelsTest, BadgeShowsFinalPictureOfItsTier) {
    OwnFiles files;
    // A picture of a single red pixel in the plain text format P3, enough to have a texture that
    // differs from the drawing.
    files.write("images/Common/dw/dw3.png", "P3 1 1 1  1 0 0\n");
    // The picture is the first child of the badge. The cast to a reference throws if that child
    // isn't an Art, so a changed layout fails here and not in the comparisons.
    const auto textureOf = [](const Node& badge) {
        return dynamic_cast<const Art&>(*badge.getChildren().front()).getTexture();
    };
    const auto card = Layout::load("MenuScene/NodeUI/MatchTierCard");
    const Node& badge = card->need("marquisicon");
    MatchTier::show(*card, 4);
    const auto drawing = textureOf(badge);
    MatchTier::land(*card, 3);
    EXPECT_NE(textureOf(badge), drawing);
    // land() adds the falling badge as the last child of the card. It must have the same texture
    // as the badge below it, or the picture would change at the moment of landing.
    EXPECT_EQ(textureOf(*card->getChildren().back()), textureOf(badge)) << "the falling badge looks different";
}
