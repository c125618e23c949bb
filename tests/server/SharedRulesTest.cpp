/*
 * Checks the boundaries of table lookups and rule functions by calling them directly, without a
 * server or a player, so a failure points to a shared table or rule and not to the handling of a
 * request. The inputs are chosen in neighbouring pairs, one on either side of a step. Tests that
 * loop over cases print the inputs with each assertion, so the failing row can be read from the
 * output. A change to the tables needs a change to the numbers expected here.
 */
#include <gtest/gtest.h>

#include "shared/account/CoinConfig.h"
#include "shared/activities/ActivityUtil.h"
#include "shared/activities/RechargeTables.h"
#include "shared/campaigns/TeamCampaignConfig.h"
#include "shared/contests/PeakContestTables.h"
#include "shared/legion/LegionBossTables.h"
#include "shared/legion/LegionWorth.h"
#include "shared/war/StrategyRules.h"

// The limits in rules that client and server share. The expected values are those of the tables.

TEST(SharedRulesTest, GoldPerExchangeRisesWithFirstLevelOfEachRange) {
    // Steps lie between 45 and 46 and between 50 and 51, so a lookup that is off by one fails at
    // one of these four levels. Level 101 checks a row much further up.
    const std::pair<int, int> cases[] = {{1, 20'000},  {45, 20'000}, {46, 22'000},
                                         {50, 22'000}, {51, 25'000}, {101, 75'000}};
    for (const auto& [level, gold] : cases) EXPECT_EQ(CoinConfig::coinAt(level), gold) << level;
}

TEST(SharedRulesTest, LevelRangesIncludeBothEnds) {
    // The type of the list is deduced from the first case, so only that one has to name std::pair.
    // Level 0 counts as inside the range 10 to 20, so such a caller is never filtered out here.
    for (const auto& [level, isIn] : {std::pair(9, false), {10, true}, {20, true}, {21, false}, {0, true}})
        EXPECT_EQ(ActivityUtil::isForLevel(level, 10, 20), isIn) << level;
    EXPECT_TRUE(ActivityUtil::isForLevel(5, 0, 0)) << "a row without a range is for everybody";
}

TEST(SharedRulesTest, RewardForSinglePaymentDependsOnEarlierPayments) {
    // For the same first number, 327 still selects row 3 and 328 selects row 10. If no row fits,
    // as for 8 and 0, the result is null, so callers must check it before they read a row.
    EXPECT_EQ(LimitRechargeConfig::of(3, 327)->id, 3);
    EXPECT_EQ(LimitRechargeConfig::of(3, 328)->id, 10);
    EXPECT_EQ(LimitRechargeConfig::of(8, 0), nullptr);
}

TEST(SharedRulesTest, RoomsHaveTwoOrThreePlaces) {
    EXPECT_EQ(placesIn(TeamType::kWarTeam, 1), 2);
    EXPECT_EQ(placesIn(TeamType::kWarTeam, 8), 3);
    EXPECT_EQ(placesIn(TeamType::kTowerTeam, 8), 2);
    EXPECT_EQ(placesIn(TeamType::kWarTowerTeam, 8), 2);
}

TEST(SharedRulesTest, BestRanksOfPeakArenaHideLineUps) {
    // Hiding depends on both numbers: at rank 3 line-ups 2 and 3 are hidden, at rank 4 line-up 2
    // is visible again, and at rank 21 even line-up 3 is.
    const std::tuple<int, int, bool> cases[] = {{1, 1, false}, {3, 2, true},  {3, 3, true},  {4, 2, false},
                                                {4, 3, true},  {20, 3, true}, {21, 3, false}};
    for (const auto& [rank, lineUp, isHidden] : cases)
        EXPECT_EQ(TopArenaRankingConfig::isHidden(rank, lineUp), isHidden) << rank << " " << lineUp;
}

TEST(SharedRulesTest, LegionBossRewardsAllPlacesOfRange) {
    // Turns a missing row into the id 0, so that a place without a reward can stand in the list of
    // cases like any other.
    const auto idOf = [](int chapter, int rank) {
        const auto* row = findRankReward<PersonalBossRankConfig>(chapter, rank);
        return row ? row->id : 0;
    };
    // In chapter 3, ranks 4 and 5 share row 4 and rank 6 starts row 5. The last range is open:
    // rank 9999 gets the same row as 51. Rank 0 and chapter 7 have no row.
    const std::tuple<int, int, int> cases[] = {{1, 0, 0},  {1, 1, 1},  {3, 4, 4},    {3, 5, 4},   {3, 6, 5},
                                               {1, 50, 7}, {1, 51, 8}, {1, 9999, 8}, {4, 1, 101}, {7, 1, 0}};
    for (const auto& [chapter, rank, id] : cases) EXPECT_EQ(idOf(chapter, rank), id) << chapter << " " << rank;
}

TEST(SharedRulesTest, LegionHasMorePlacesAtHigherLevelsUpToLastLevel) {
    // Level 7 gives the same 40 places as level 6, so a level above the table keeps the value of
    // the last row.
    for (const auto& [level, places] : {std::pair(1, 30), {2, 32}, {6, 40}, {7, 40}})
        EXPECT_EQ(LegionWorth::maxMembersAt(level), places) << level;
}

TEST(SharedRulesTest, LegionStrategyNeedsSuitableCity) {
    using enum LegionStrategyType;
    // A case names only the fields that matter, in the order of their declaration, and the others
    // keep their defaults. An empty reason means that the strategy is allowed. Some rows fix which
    // reason wins: a neutral city that is fighting gives "wrongCity" for kTuCheng, although
    // fighting alone would be allowed. For kKongChengJi, either isOwn or isUsed is enough.
    const struct {
        LegionStrategyType strategy;
        StrategyTarget city;
        std::string reason;
    } cases[] = {
        {kTuCheng, {.isOwn = true}, "fighting"},
        {kTuCheng, {.isFighting = true}, ""},
        {kTuCheng, {.isNeutral = true, .isFighting = true}, "wrongCity"},
        {kQiangXi, {.isOwn = true, .ownNear = 1}, "notOurs"},
        {kQiangXi, {.isProtected = true, .ownNear = 1}, "protected"},
        {kQiangXi, {.ownNear = 0}, "near"},
        {kQiangXi, {.ownNear = 1}, ""},
        {kKongChengJi, {.isOwn = true, .isFighting = true}, "peace"},
        {kKongChengJi, {.isOwn = true, .isProtected = true}, "protected"},
        {kKongChengJi, {}, "wrongCity"},
        {kKongChengJi, {.isOwn = true}, ""},
        {kKongChengJi, {.isUsed = true}, ""},
        {kPoZhen, {.isOwn = true, .othersBeside = 2}, "wrongCity"},
        {kPoZhen, {.isImprisoned = true, .othersBeside = 2}, "wrongCity"},
        {kPoZhen, {.isOwn = true, .isImprisoned = true, .othersBeside = 1}, "surrounded"},
        {kPoZhen, {.isOwn = true, .isImprisoned = true, .othersBeside = 2}, ""},
        {kBaGua, {.isOwn = true}, "wrongCity"},
        {kBaGua, {.othersBeside = 1}, ""},
        {kBaGua, {.othersBeside = 2}, "notSurrounded"},
        {kHuanBing, {}, "ours"},
        {kHuanBing, {.isOwn = true}, ""},
    };
    for (const auto& [strategy, city, reason] : cases) {
        // Null means that nothing forbids the strategy, and it is compared as an empty text.
        // Otherwise the result is a key such as "legion_junce_near", of which the cases hold only
        // the last part.
        const char* refusal = getStrategyRefusal(city, strategy);
        EXPECT_EQ(refusal ? refusal : "", reason.empty() ? "" : "legion_junce_" + reason)
            << static_cast<int>(strategy) << " " << reason;
    }
}
