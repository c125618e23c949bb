/*
 * Checks the lords and legions of the world against each other, and the cards that a player can
 * ask for. Names must be unique, a lord's legion must exist, and a legion's leader must belong to
 * it.
 */
#include "People.h"

#include <set>

#include "StandinTest.h"
#include "Tables.h"
#include "proto/Friend.pb.h"

TEST_F(StandinTest, EveryLordHasANameALegionAndACard) {
    std::set<std::string> names;
    for (const Lord& lord : lords()) {
        // insert() tells in its second value whether the name was new, so a duplicate fails here
        // under its own name.
        EXPECT_TRUE(names.insert(lord.name).second) << lord.name;
        ASSERT_NE(findLegion(lord.legion), nullptr) << lord.name;
        const std::string card = ask<msg::msgc10907>("role_id: " + std::to_string(lord.id));
        EXPECT_NE(card.find("hero_list"), std::string::npos) << lord.name;
        EXPECT_NE(card.find("group_id: " + std::to_string(lord.legion)), std::string::npos) << lord.name;
    }
    EXPECT_EQ(names.size(), 60u);
    EXPECT_EQ(legions().size(), 27u);
    for (const Legion& legion : legions()) EXPECT_EQ(findLord(legion.leader)->legion, legion.id) << legion.name;
}

TEST_F(StandinTest, ThePlayerHasACardToo) {
    const std::string own = std::to_string(player.role().id);
    const std::string card = ask<msg::msgc10907>("role_id: " + own);
    // Found at place 0 means that the card begins with the player's own id, not just that it holds
    // it somewhere.
    EXPECT_EQ(card.find("friend_detail { id: " + own), 0u) << card;
    EXPECT_EQ(card.find("role_group { group_id"), std::string::npos);  // he has no legion yet
    EXPECT_EQ(ask<msg::msgc10907>("role_id: 61"), "err_code: 10901");
}
