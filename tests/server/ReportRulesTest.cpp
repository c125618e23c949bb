/*
 * Creates fights with and without the player and checks which lists show them. Fights come from
 * the arena command or straight from fight(), and the replies are compared with the reports that
 * the server keeps in fightReports().
 */
#include "ServerTest.h"
#include "battle/Fight.h"
#include "proto/Competitive.pb.h"
#include "proto/Fight.pb.h"

// The lists contain only the player's own fights. With the id of a report, he can read any fight.
TEST_F(ServerTest, FightsAreListedOnlyForParticipants) {
    command("arena_fights 3");
    // The reports are ordered by id, so the last key is the newest fight and the three arena
    // fights have the ids from last - 2 to last.
    const int64_t last = fightReports().rbegin()->first;
    const std::string arena = ask<msg::msgc12210>("start_index: 1 end_index: 100");
    for (int64_t id = last - 2; id <= last; ++id) EXPECT_TRUE(has(arena, "{ id: " + std::to_string(id) + " ")) << id;
    EXPECT_TRUE(has(ask<msg::msgc10301>(), "{ id: " + std::to_string(last) + " "));

    const int64_t stage = fight({.id = player.role().id, .heroes = {{.heroId = 10001, .pos = 1}}},
                                {.id = 8, .heroes = {{.heroId = 10051, .pos = 1}}}, {.type = 2})
                              .id();
    // The space at the end matters: without it, id 12 would also be found in 123.
    const std::string ofStage = "report_list { id: " + std::to_string(stage) + " ";
    EXPECT_TRUE(has(ask<msg::msgc10301>(), ofStage));
    EXPECT_FALSE(has(ask<msg::msgc12210>("start_index: 1 end_index: 100"), ofStage)) << "this list is for the arena";

    // Neither 7 nor 8 is the player, so this fight may be read by its id but not listed.
    const int64_t others = fight({.id = 7, .heroes = {{.heroId = 10001, .pos = 1}}},
                                 {.id = 8, .heroes = {{.heroId = 10051, .pos = 1}}}, {.type = 3})
                               .id();
    EXPECT_FALSE(has(ask<msg::msgc10301>(), "report_list { id: " + std::to_string(others) + " "));
    const std::string summary = ask<msg::msgc10304>("report_id: " + std::to_string(others));
    EXPECT_TRUE(has(summary, "report_list { id: " + std::to_string(others) + " "));
    // The summary leaves out the course of the fight.
    EXPECT_FALSE(has(summary, "action_list"));
    const auto shown = get<msg::msgs10304, msg::msgc10304>("report_id: " + std::to_string(others)).report_list();
    // The summary must agree with the stored report. Its number of rounds is the number of fight
    // entries there.
    const msg::MSGReport& whole = fightReports().at(others);
    EXPECT_EQ(std::tuple(shown.attack().id(), shown.defence().id(), shown.type()), std::tuple(7, 8, 3));
    EXPECT_EQ(std::tuple(shown.state(), shown.end_time(), shown.roundcount()),
              std::tuple(whole.state(), whole.end_time(), whole.fight_size()));
    EXPECT_EQ(ask<msg::msgc10304>("report_id: 999999"), "err_code: 战报已经过期");
}
