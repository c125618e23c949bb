/*
 * Checks that PlayerFile keeps the values of several players in one record, apart by player ID,
 * and still reads a record in which a player's entry is a bare value instead of an object.
 */
#include "Player/PlayerFile.h"

#include "Player/GamePlayer.h"
#include "platform/Files.h"
#include "support/GameTest.h"

TEST_F(GameTest, PlayerFileSeparatesPlayersOfOneDevice) {
    constexpr PlayerFile kFile{"Notes"};
    const std::vector<int> heroes{10031, 10013};
    GamePlayer::instance().setPlayerID(7);
    EXPECT_TRUE(kFile.get("isOpen", true));
    // Reading a default must not create the file.
    EXPECT_FALSE(Files::exists("Notes"));
    kFile.set("isOpen", false);
    kFile.set("heroes", heroes);
    kFile.setSeen("box", 100);

    GamePlayer::instance().setPlayerID(8);
    EXPECT_TRUE(kFile.get("isOpen", true));
    EXPECT_FALSE(kFile.isSeen("box", 100));
    kFile.set("heroes", std::vector{1});

    GamePlayer::instance().setPlayerID(7);
    EXPECT_FALSE(kFile.get("isOpen", true));
    EXPECT_EQ(kFile.get("heroes", std::vector<int>{}), heroes);
    EXPECT_TRUE(kFile.isSeen("box", 100));
    EXPECT_FALSE(kFile.isSeen("box", 200));
}

TEST_F(GameTest, PlayerFileReturnsValueOfOlderVersionForEachKey) {
    constexpr PlayerFile kFile{"Notes"};
    GamePlayer::instance().setPlayerID(7);
    Files::saveRecord("Notes", {{"7", 5}, {"8", {{"speed", 2}}}});
    // The bare 5 answers for a key whose default is a number. For "name" the type doesn't fit, so
    // the default returns.
    EXPECT_EQ(kFile.get("speed", 1), 5);
    EXPECT_EQ(kFile.get("name", std::string("none")), "none");
    // Writing turns the bare value into an object and leaves player 8 alone.
    kFile.set("speed", 3);
    EXPECT_EQ(Files::loadRecord("Notes"), nlohmann::json({{"7", {{"speed", 3}}}, {"8", {{"speed", 2}}}}));
}
