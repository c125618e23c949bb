/*
 * Checks that a new name reaches both a map that is already open and one that is asked for
 * afterwards. The fixture gives player and witness the same level, heroes and post. The test then
 * goes through two wars, renaming the lord in each while the witness looks on.
 */
#include "Commands.h"
#include "StandinTest.h"
#include "items/Items.h"
#include "proto/LegionMap.pb.h"
#include "proto/RescueMap.pb.h"

// A player renames his lord while another member of his legion sees him in a war.

namespace {

class RenameTest : public StandinTest {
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
    // ASSERT_EQ leaves the function it stands in, which a void method allows and a constructor
    // doesn't.
    void rename(const std::string& name) {
        ASSERT_EQ(ask<msg::msgc10210>("name: '" + name + "'"), "name: \"" + name + "\"");
        witness.hasReceived("");
        // The witness is told of the new name within this second, so the tests can look for it
        // right after rename().
        pass(1);
    }
    static void expectName(const std::string& name, const std::string& old, const std::string& text) {
        EXPECT_TRUE(has(text, name)) << text;
        EXPECT_FALSE(has(text, old)) << text;
    }
    // Met before the constructor's body runs, so the commands there can already be given to both.
    Player& witness = meet("赵子龙", 60);
};

}  // namespace

TEST_F(RenameTest, WarsOfLegionsShowNewNameAtOnce) {
    command("war 1 4");
    // The witness opens the map before the change, which makes him someone who has to be told of
    // it.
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
