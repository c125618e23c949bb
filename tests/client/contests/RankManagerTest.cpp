/*
 * Checks how the rank manager loads rankings in pages, assigns replies to requests and finds the
 * player's own row. The fixture registers as an observer and writes each notification into one
 * string, told, so a test can compare the number, kind and order of notifications at once. The
 * manager is a singleton shared by all tests here.
 */
#include "Rank/RankManager.h"

#include "support/GameTest.h"

namespace {

class RankTest : public GameTest, public RankObserver {
protected:
    void SetUp() override {
        GameTest::SetUp();
        ranks().addObserver(*this);
    }
    // The singleton outlives the fixture, so the observer must be removed before the fixture is
    // destroyed. Otherwise the next notification would reach a dead object.
    void TearDown() override {
        ranks().removeObserver(*this);
        GameTest::TearDown();
    }
    // Records the size of the whole board and not of the last page, so an empty page after seven
    // rows adds another "7 ".
    void onGetRankInfo(const RankBoard& board) override { told += std::to_string(board.rows.size()) + " "; }
    void onGetRankListInfo(const msg::msgs11600& reply) override {
        told += "list of " + std::to_string(reply.rank_list_size()) + " ";
    }
    static RankManager& ranks() { return RankManager::instance(); }
    // All rows have the role id 5, which lets the tests tell a row of the page from an own row
    // with the id 8.
    static std::string places(int count) {
        std::string all;
        for (int i = 0; i < count; ++i) all += " rank_list { role_id: 5 }";
        return all;
    }
    std::string told;
};

}  // namespace

TEST_F(RankTest, RankingIsLoadedPageByPage) {
    const auto ask = [] { ranks().onGetRankInfoRequest(RankType::Level, true); };
    ask();
    ask();  // ignored, because the first request has no reply yet
    EXPECT_SENT("msgc11600", "start_index: 1 end_index: 10 server_id: 0 type: 3");
    // Ten rows were requested but seven came. The next request starts after the rows received, at
    // 7 + 1 = 8, and not after the requested range.
    reply<msg::msgs11600>("type: 3 start_index: 1 self_rank: 3" + places(7));
    EXPECT_EQ(ranks().getBoard(RankType::Level, true).selfRow->role_id(), 5);
    ask();
    EXPECT_SENT("msgc11600", "start_index: 8 end_index: 17 server_id: 0 type: 3");
    // An empty page marks the end of the ranking. Observers are still told, but further calls send
    // nothing until clearInfo drops the board.
    reply<msg::msgs11600>("type: 3 start_index: 8 self_rank: 3");
    ask();
    EXPECT_NOTHING_SENT();
    EXPECT_EQ(told, "7 7 ");
    ranks().clearInfo();
    ask();
    EXPECT_SENT("msgc11600", "start_index: 1 end_index: 10 server_id: 0 type: 3");
}

TEST_F(RankTest, RepliesReachTheRequestingView) {
    ranks().onGetRankListRequest(true);
    ranks().onGetRankInfoRequest(RankType::Overlord, true);
    // The replies arrive in the reverse order of the requests. The type in the reply decides which
    // callback gets it, and the third reply finds no open request and is dropped.
    reply<msg::msgs11600>("type: 2 start_index: 1" + places(2));
    reply<msg::msgs11600>("type: 1 start_index: 1" + places(3));
    reply<msg::msgs11600>("type: 1 start_index: 1" + places(3));  // a reply without a request
    EXPECT_EQ(told, "2 list of 3 ");
}

TEST_F(RankTest, OwnRowIsRequestedWhenNotOnFirstPage) {
    ranks().onGetRankInfoRequest(RankType::Level, true);
    nextSent();
    // Place 37 isn't among the rows 1 to 10, so the manager asks for that single row. Its reply
    // sets selfRow but must not be added to the board, which keeps ten rows.
    reply<msg::msgs11600>("type: 3 start_index: 1 self_rank: 37" + places(10));
    EXPECT_SENT("msgc11600", "start_index: 37 end_index: 37 server_id: 0 type: 3");
    reply<msg::msgs11600>("type: 3 start_index: 37 self_rank: 37 rank_list { role_id: 8 }");
    EXPECT_EQ(ranks().getBoard(RankType::Level, true).selfRow->role_id(), 8);
    EXPECT_EQ(ranks().getBoard(RankType::Level, true).rows.size(), 10u);
    ranks().onGetRankInfoRequest(RankType::Level, true);
    nextSent();
    // The second page covers the places 11 to 20 and reports place 36 instead of 37. The stored
    // own row is outdated, and the new place isn't on the page either, so it is requested again.
    reply<msg::msgs11600>("type: 3 start_index: 11 self_rank: 36" + places(10));
    EXPECT_SENT("msgc11600", "start_index: 36 end_index: 36 server_id: 0 type: 3");  // the player has overtaken a lord
}
