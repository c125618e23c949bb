/*
 * Opens the ranking panel and checks its four tabs, with replies that contain the player, leave
 * him out or are empty. The main subject is the separate row for the player at "own": it comes
 * from the ranking if he is in it, and otherwise from his own data. The second half opens the
 * panel again after the player has joined a legion.
 */
#include "Rank/RankMainPanel.h"

#include "proto/Group.pb.h"
#include "proto/Player.pb.h"
#include "proto/Rank.pb.h"
#include "support/GameTest.h"

TEST_F(GameTest, RankingsShowPlayersOwnRow) {
    push<msg::msgs10200>("id: 1 name: 'me' level: 12");
    // Drops what the login message may have caused, so the next check sees the request of the
    // panel itself.
    while (!nextSent().empty()) {
    }
    auto& panel = scene().openDialog<RankMainPanel>();
    EXPECT_SENT("msgc11600", "start_index: 1 end_index: 10 server_id: 0 type: 1");
    // Two different values of rank_first_key are used because this tab turns the number into a
    // title. The second tab shows the number as it is.
    reply<msg::msgs11600>(
        "type: 1 start_index: 1 rank_list { role_name: 'a' rank_first_key: 270003 }"
        "rank_list { role_name: 'b' rank_first_key: 7 }");
    wait(0.5f);
    const std::string row = "page1.tray.scrollView.updateItem";
    EXPECT_EQ(textOf(panel, row + "1.marquis"), "君主");
    EXPECT_EQ(textOf(panel, row + "2.marquis"), "平民");
    EXPECT_EQ(textOf(panel, "page1.own.RankOfficeItemView.name"), "me");  // the player isn't in the ranking

    tap(panel, "tab2");
    reply<msg::msgs11600>("type: 2 start_index: 1 rank_list { role_name: 'a' rank_first_key: 3 }");
    wait(0.5f);
    EXPECT_EQ(textOf(panel, "page2.tray.scrollView.updateItem1.marquis"), "3");
    // No self_rank is given, so the own row says that the player isn't ranked and leaves the value
    // empty, where a zero would look like a result.
    EXPECT_EQ(textOf(panel, "page2.own.RankOverlordItemView.bg.place"), "未上榜");
    EXPECT_EQ(textOf(panel, "page2.own.RankOverlordItemView.marquis"), "");

    tap(panel, "tab3");
    reply<msg::msgs11600>("type: 3 start_index: 1 self_rank: 1 rank_list { role_id: 1 rank_first_key: 70 }");
    tap(panel, "page3.server2");
    // The same tab now shows another server range. The own row must follow the last reply, 80, and
    // not keep the 70 from the first.
    reply<msg::msgs11600>("type: 3 start_index: 1 self_rank: 1 rank_list { role_id: 1 rank_first_key: 80 }");
    wait(0.5f);
    EXPECT_EQ(textOf(panel, "page3.own.RankLevelItemView.marquis"), "Lv.80");

    tap(panel, "tab4");
    reply<msg::msgs11600>("type: 4 start_index: 1");
    // The player has no legion yet, so this ranking has no own row to show, only the note in its
    // place.
    EXPECT_FALSE(isShown(panel, "page4.own"));
    EXPECT_TRUE(isShown(panel, "page4.weishangbang"));

    // The player isn't in the ranking, but his own row still names his legion. In the ranking of legions, this row
    // shows the legion itself.
    panel.close();
    wait(0.5f);
    reply<msg::msgs12102>("group_info { group_id: 3 group_name: '虎贲' member_list { id: 1 title: 1 } }");
    auto& again = scene().openDialog<RankMainPanel>();
    reply<msg::msgs11600>("type: 1 start_index: 1");
    EXPECT_EQ(textOf(again, "page1.own.RankOfficeItemView.family"), "虎贲");
    tap(again, "tab4");
    reply<msg::msgs11600>("type: 4 start_index: 1");
    EXPECT_EQ(textOf(again, "page4.own.RankFamilyItemView.name"), "虎贲");
}
