#include <google/protobuf/text_format.h>

#include "RescueWar/RescueReport.h"
#include "proto/RescueMap.pb.h"
#include "support/RescueTest.h"

namespace {

class RescueReportTest : public RescueTest {
protected:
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

// The player is 100; "+" marks his own fight, "*" the longest row of victories.
TEST_F(RescueReportTest, TwoFightsComeFirst) {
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

TEST_F(RescueReportTest, ACitysFightsAreListedAndWatched) {
    Dialog& panel = *scene().openDialog("RescueEmperor.RescueReportPanel", {{"map", 3}, {"city", 7}});
    wait(1);
    while (nextSent() != "msgc14022 {city_id: 7}") {
    }
    reply<msg::msgs14022>("err_code: 14022 city_id: 7");
    EXPECT_FALSE(tips().empty());
    reply<msg::msgs14022>("city_id: 6 attack_count: 9 " + fight(1, 200, 300, 1));  // another city's
    EXPECT_FALSE(panel.find("list.updateItem1"));
    reply<msg::msgs14022>("city_id: 7 attack_count: 3 defend_count: 1 " + fight(1, 200, 300, 1) +
                          fight(2, 100, 300, 0) + fight(3, 201, 300, 0));
    wait(1);
    EXPECT_EQ(textOf(panel, "attack.count"), "3支部队");
    EXPECT_TRUE(isShown(panel, "list.updateItem1.mine"));
    EXPECT_FALSE(panel.find("list.updateItem3"));
    tap(panel, "attack.details");
    wait(1);
    Dialog& queues = *scene().getDialog("RescueQueueDetailsPanel");
    EXPECT_EQ(textOf(queues, "list.updateItem1.squads"), "1队");
    EXPECT_EQ(textOf(queues, "list.updateItem2.soldiers"), "兵力 100");
    tap(queues, "close");
    wait(1);
    tap(panel, "list.updateItem1.replay");
    EXPECT_SENT("msgc14030", "report_id: 2");
}
