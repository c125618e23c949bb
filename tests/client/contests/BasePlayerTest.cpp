/*
 * Checks that a BasePlayer takes its data from message types that name the same facts differently.
 * Plain structs with getters in the style of protobuf messages serve as input.
 */
#include "Arena/BasePlayer.h"

#include <gtest/gtest.h>

namespace {

struct Card {
    int64_t card_id() const { return 900; }
    int64_t card_type() const { return 10051; }
    int star() const { return 5; }
    int level() const { return 60; }
    bool awake() const { return true; }
};

// The fields that Member and Row have in common.
struct Record {
    std::vector<Card> cards;
    std::string name() const { return "刘备"; }
    int icon() const { return 2; }
    int title() const { return 3; }
    int effect() const { return 4; }
    int level() const { return 50; }
    int64_t power() const { return 123456; }
    int64_t group_id() const { return 8; }
    std::string group_name() const { return "汉"; }
    const std::vector<Card>& card_list() const { return cards; }
};
struct Member : Record {
    int64_t role_id() const { return 7; }
    int64_t id() const { return 1; }  // id of the entry, not of the player
    int rank_id() const { return 12; }
    int rank_level() const { return 6; }
};
struct Row : Record {
    int64_t id() const { return 8; }
    int rank() const { return 5; }
};

}  // namespace

TEST(BasePlayerTest, CanBeCreatedFromMembersAndRankingRows) {
    // The inner braces fill Record and its vector. Member offers both role_id() 7 and id() 1, and
    // the player's id must be the 7.
    BasePlayer player(Member{{{Card(), Card()}}});
    EXPECT_EQ(player.getId(), 7);
    EXPECT_EQ(player.getRankIndex(), 12);
    EXPECT_EQ(player.getRank(), 6);
    ASSERT_EQ(player.getCardList().size(), 2u);
    EXPECT_EQ(player.getCardList()[0].heroId, 10051);

    // Row has no role_id(), so id() gives the player's id here. Its empty card list must replace
    // the two cards from before.
    player.updateInfo(Row());
    EXPECT_EQ(player.getId(), 8);
    EXPECT_EQ(player.getRank(), 5);
    EXPECT_TRUE(player.getCardList().empty());
}
