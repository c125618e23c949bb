/*
 * Checks that a new name replaces the old one wherever the server shows the lord to others. A test
 * first brings him into a war, an arena or a team under one name, then renames him and reads the
 * same view again, usually through a second player.
 */
#include "Commands.h"
#include "ServerTest.h"
#include "Util/ServerDate.h"
#include "items/Items.h"
#include "proto/DailyCopy.pb.h"
#include "proto/Hero.pb.h"
#include "proto/KingWarSignUp.pb.h"
#include "proto/LegionMap.pb.h"
#include "proto/Map.pb.h"
#include "proto/Match.pb.h"
#include "proto/RescueMap.pb.h"
#include "proto/SuperCompete.pb.h"

// A player renames his lord while another member of his legion sees him in a war, in a contest or in a team.

namespace {

// Both lords get the same level, heroes and post, so that both can take part in the wars.
class RenameTest : public ServerTest {
protected:
    RenameTest() {
        giveItems(player, {{Item::diamond, 100000}});
        rename("Xuande");
        for (Player* one : {&player, &witness}) {
            Command::run(*one, "level 60");
            Command::run(*one, "heroes 60 5");
            Command::run(*one, "post 5");
        }
    }
    void rename(const std::string& name) {
        // ASSERT_EQ leaves only this function when it fails, so the calling test goes on.
        ASSERT_EQ(ask<msg::msgc10210>("name: '" + name + "'"), "name: \"" + name + "\"");
        EXPECT_EQ(gains(), "元宝 -200");
        witness.hasReceived("");
        pass(1);
    }
    // Searches the text for both names, so neither may be a part of the other.
    static void expectName(const std::string& name, const std::string& old, const std::string& text) {
        EXPECT_TRUE(has(text, name));
        EXPECT_FALSE(has(text, old));
    }
    // Initialised before the body of the constructor runs, which already uses it.
    Player& witness = meet("赵子龙", 60);
};

}  // namespace

TEST_F(RenameTest, WarsOfLegionsShowNewNameAtOnce) {
    command("war 1 4");
    // The witness opens the map before the renaming, so he can be told about the change without
    // asking again.
    askAs<msg::msgc13000>(witness);
    rename("Zhaolie");
    EXPECT_TRUE(witness.hasReceived("Zhaolie")) << "he may be looking at the map";
    expectName("Zhaolie", "Xuande", askAs<msg::msgc13000>(witness));
    command("war 3 4");
    askAs<msg::msgc14000>(witness);
    rename("Xuande");
    EXPECT_TRUE(witness.hasReceived("Xuande"));
    expectName("Xuande", "Zhaolie", askAs<msg::msgc14000>(witness));
}

TEST_F(RenameTest, EmperorWarShowsNewName) {
    command("war 2 2");
    for (Player* one : {&player, &witness}) Command::run(*one, "lead 1");
    rename("Zhaolie");
    expectName("Zhaolie", "Xuande", askAs<msg::msgc13520>(witness));
    command("war 2 4");
    askAs<msg::msgc13528>(witness);
    rename("Xuande");
    expectName("Xuande", "Zhaolie", askAs<msg::msgc11100>(witness));
}

TEST_F(RenameTest, PeakArenaShowsNewNameOfYesterdaysFirst) {
    command("peak_place 1");
    // The first place now belongs to yesterday. The renaming comes after that, so the ranking must
    // not keep the name from the day of the fight.
    pass(kDaySeconds);
    rename("Zhaolie");
    EXPECT_EQ((getAs<msg::msgs13200, msg::msgc13200>(witness).previous_day_frist_role()), "Zhaolie");
}

TEST_F(RenameTest, TeamsAndCallsForHelpShowNewName) {
    // The team, the entry in the second list and the call for help are all created under the old
    // name.
    ask<msg::msgc12501>("copy_id: 1 copy_level: 1");
    ask<msg::msgc11201>("relation_type: 1");
    ask<msg::msgc10427>("type: 2");
    rename("Zhaolie");
    expectName("Zhaolie", "Xuande", ask<msg::msgc12516>());
    expectName("Zhaolie", "Xuande", ask<msg::msgc11200>());
    expectName("Zhaolie", "Xuande", askAs<msg::msgc10432>(witness));
}
