/*
 * Checks that a new highest tier is reported with the previous one: the first value after the
 * start and a repeated 8 are silent, a jump to 27 reports 8, and the manager then gives 25 as the
 * highest tier.
 */
#include "Match/MatchManager.h"

#include "EventDispatcher.h"
#include "proto/Match.pb.h"
#include "support/GameTest.h"

TEST_F(GameTest, AHigherTierThanEverIsNews) {
    struct : Listener {
        std::vector<int> heard;
    } player;
    player.listen(rank_level_history_change, [&](int old) { player.heard.push_back(old); });
    const MatchManager& match = MatchManager::instance();
    EXPECT_EQ(match.getMaxRankLvInHistory(), 0);
    push<msg::msgs11200>("rank_level: 5 max_rank_level: 8");  // what he brings along is none
    push<msg::msgs11200>("rank_level: 7 max_rank_level: 8");
    EXPECT_TRUE(player.heard.empty());
    push<msg::msgs11200>("rank_level: 27 max_rank_level: 27");
    EXPECT_EQ(player.heard, std::vector<int>{8});
    EXPECT_EQ(match.getMaxRankLvInHistory(), 25);
    EXPECT_EQ(match.getRankName(), "君主");
}
