/*
 * Tests the report of a city's fights: which fights are picked and in what order, and what the
 * panel and its details show. Reports are written as protobuf text by fight(), then either parsed
 * and given to getFights() directly or sent as a reply to the open panel. The details don't come
 * from the report but are summed up from the troops in the war.
 */
#include <google/protobuf/text_format.h>

#include "RescueWar/RescueReport.h"
#include "proto/RescueMap.pb.h"
#include "support/RescueTest.h"

namespace {

class RescueReportTest : public RescueTest {
protected:
    // Builds one fight between two players, whose groups follow from their ids: 200 and 201 are
    // both in g2. The kills are the attacker's winning streak; the defender's is 0.
    static std::string fight(int id, int attacker, int defender, int kills) {
        const auto side = [](int player, int count) {
            return "{ role_info { id: " + std::to_string(player) + " name: 'p" + std::to_string(player) +
                   "' } group_name: 'g" + std::to_string(player / 100) + "' troop { id: " + std::to_string(player) +
                   " comb_kill: " + std::to_string(count) + " card_list { hp: 50 } } }";
        };
        return "fight_list { report_id: " + std::to_string(id) + " attack_troop " + side(attacker, kills) +
               " defend_troop " + side(defender, 0) + " } ";
    }
};

}  // namespace

// The player is lord 100. In `order`, "+" marks the first of his own fights, and "*" marks the first fight with the
// longest winning streak. A fight that is both has only the "+".
TEST_F(RescueReportTest, OwnFightAndLongestStreakComeFirst) {
    // The two marked fights stand before the rest, and of these two the later one is in front: 3
    // before 1 in the second case, 2 before 1 in the last. With equal streaks the first fight
    // counts, so in the third case fight 3 gets no mark.
    const struct {
        std::string fights, order;
    } cases[] = {
        {"", ""},
        {fight(1, 200, 300, 9) + fight(2, 200, 300, 1) + fight(3, 300, 100, 2), "3+ 1* 2 "},
        {fight(1, 200, 300, 1) + fight(2, 100, 300, 9) + fight(3, 200, 300, 9), "2+ 1 3 "},
        {fight(1, 100, 300, 1) + fight(2, 200, 300, 4) + fight(3, 200, 100, 0), "2* 1+ 3 "},
    };
    for (const auto& c : cases) {
        msg::msgs14022 report;
        ASSERT_TRUE(google::protobuf::TextFormat::ParseFromString(c.fights, &report));
        std::string order;
        for (const RescueFight& fight : getFights(report))
            order += std::to_string(fight.reportId) + (fight.isOur ? "+ " : fight.isBest ? "* " : " ");
        EXPECT_EQ(order, c.order);
    }
}

TEST_F(RescueReportTest, ReportListsFightsAndRequestsReplay) {
    Dialog& panel = *scene().openDialog("RescueEmperor.RescueReportPanel", {{"city", 7}});
    wait(1);
    // Skips the other requests that opening the panel has sent.
    while (nextSent() != "msgc14022 {city_id: 7}") {
    }
    reply<msg::msgs14022>("err_code: 14022 city_id: 7");
    EXPECT_FALSE(tips().empty());
    // A late reply for another city must not fill the panel of city 7.
    reply<msg::msgs14022>("city_id: 6 attack_count: 9 " + fight(1, 200, 300, 1));  // the report of another city
    EXPECT_FALSE(panel.find("list.updateItem1"));
    reply<msg::msgs14022>("city_id: 7 attack_count: 3 defend_count: 1 " + fight(1, 200, 300, 1) +
                          fight(2, 100, 300, 0) + fight(3, 201, 300, 0));
    wait(1);
    EXPECT_EQ(textOf(panel, "attack.count"), "3支部队");
    EXPECT_TRUE(isShown(panel, "list.updateItem1.mine"));
    EXPECT_EQ(textOf(panel, "list.updateItem2.attackerWon.kills"), "连斩 1");
    EXPECT_FALSE(isShown(panel, "list.updateItem2.defenderWon"));
    // Fight 3 is neither the player's own nor the first with the longest streak, so it gets no
    // row. Fight 2 is the player's and comes first, which is why the replay below asks for report
    // 2.
    EXPECT_FALSE(panel.find("list.updateItem3"));
    tap(panel, "list.updateItem1.replay");
    EXPECT_SENT("msgc14030", "report_id: 2");
}

// Three formations attack the main city, and one of them is already beaten. The guards of the city count for its
// legion.
TEST_F(RescueReportTest, DetailsCountTroopsInCityThatHaveSoldiers) {
    push<msg::msgs14001>(
        "update_troop_list { id: 41 role_id: 200 city_id: 1 card_list { id: 1 pos: 1 hp: 300 } } "
        "update_troop_list { id: 42 role_id: 200 city_id: 1 card_list { id: 2 pos: 1 hp: 50 } } "
        "update_troop_list { id: 43 city_id: 1 card_list { id: 3 pos: 1 hp: 70 } } "
        "update_troop_list { id: 44 role_id: 200 city_id: 1 card_list { id: 4 pos: 1 hp: 0 } }");
    // Attackers are 41 and 42 with 300 + 50 = 350 soldiers; 44 has none left and isn't counted.
    // Guards are 43 with 70 and 31, which the war already holds with the other 300 of the 370.
    push<msg::msgs14002>(
        "city_list { city_id: 1 group_id: 7 level: 1 state: 1 guard_troop_list: 31 "
        "guard_troop_list: 43 attack_troop_list: 41 attack_troop_list: 42 attack_troop_list: 44 }");
    Dialog& panel = *scene().openDialog("RescueEmperor.RescueReportPanel", {{"city", 1}});
    reply<msg::msgs14022>("city_id: 1 attack_count: 2 defend_count: 2");
    wait(1);
    const struct {
        const char *button, *legion, *squads, *soldiers;
    } cases[] = {{"attack.details", "江东", "2队", "兵力 350"}, {"defence.details", "桃园", "2队", "兵力 370"}};
    for (const auto& c : cases) {
        tap(panel, c.button);
        wait(1);
        Dialog& queues = needDialog("RescueQueueDetailsPanel");
        EXPECT_EQ(textOf(queues, "list.updateItem1.name"), c.legion);
        EXPECT_EQ(textOf(queues, "list.updateItem1.squads"), c.squads);
        EXPECT_EQ(textOf(queues, "list.updateItem1.soldiers"), c.soldiers);
        // The troops of a legion are summed up in one row, so there is no second one.
        EXPECT_FALSE(queues.find("list.updateItem2"));
        // Closes the details before the next pass, so that needDialog() finds the newly opened
        // ones.
        tap(queues, "close");
        wait(1);
    }
}
