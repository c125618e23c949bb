/*
 * Checks the route search on the war map, the time and food of a march, the lists of reachable
 * cities and the reasons for refusing a strategy. SetUp loads a war; the tests then change it with
 * pushed messages in protobuf text form and query it again. Each query reads the current state of
 * war(), so the order of load(), push and use() decides what an expectation sees.
 */
#include <cmath>

#include "Metadatas/ArgConfig.h"
#include "proto/LegionMap.pb.h"
#include "support/WarTest.h"

// The ways of marches on the war map. Each test begins before the decisive phase, in which marches with soldiers take
// half the time.

namespace {

class MapPathTest : public WarTest {
protected:
    // Has to be passed to load(), because load() without arguments puts the war into the decisive
    // phase.
    static constexpr int64_t kFightBegan = -600;
    void SetUp() override {
        WarTest::SetUp();
        load("", kFightBegan);
    }
    // A legion strategy affects a city for a minute.
    void use(LegionStrategyType type, int cityId, int legionId = 7) {
        // Every entry has id 1, yet the cost test expects the factors 0.6 and 1.2 together, so
        // effects with the same id stay in force side by side.
        push<msg::msgs13027>("update_entry_list { id: 1 type: " + std::to_string(static_cast<int>(type)) +
                             " group_id: " + std::to_string(legionId) + " city_id: " + std::to_string(cityId) +
                             " hold_endtime: " + std::to_string(now() + 60) + " }");
    }
    // A missing path becomes an empty list, while a march from a city to itself gives a list with
    // that one city.
    static std::vector<int> way(int from, int to) {
        const auto path = MapPath::getPath(war(), from, to, LegionTransType::kHp);
        return path ? path->getCitys() : std::vector<int>();
    }
};

using Ids = std::vector<int>;

}  // namespace

TEST_F(MapPathTest, MarchLeadsOnlyThroughOwnCities) {
    EXPECT_EQ(way(2, 6), (Ids{2, 1, 3, 6}));
    EXPECT_EQ(way(2, 5), (Ids{2, 5}));
    EXPECT_EQ(way(1, 1), Ids{1});
    EXPECT_EQ(way(1, 7), Ids{});  // city 7 is behind an enemy's city
    EXPECT_EQ(way(1, 999), Ids{});
    use(LegionStrategyType::kQiangXi, 7);
    // The strategy on city 7 opens a way through city 5, which isn't ours.
    EXPECT_EQ(way(1, 7), (Ids{1, 2, 5, 7}));
}

TEST_F(MapPathTest, MarchCostsDependOnDistanceAndStrategies) {
    const double own = ArgConfig::getNumber("legion_war_owner_city_distance"),
                 enemy = ArgConfig::getNumber("legion_war_enemy_city_distance"),
                 time = ArgConfig::getNumber("legion_war_march_time_coefficient"),
                 food = ArgConfig::getNumber("legion_war_march_food_coefficient");
    const auto costs = [](LegionTransType type) {
        const auto path = MapPath::getPath(war(), 2, 6, type);
        return std::pair(static_cast<double>(path->getCostTime()), static_cast<double>(path->getCostFood(1000)));
    };
    // The way is 2, 1, 3, 6: two steps into own cities and a last one into an enemy's.
    const double distance = 2 * own + enemy;
    EXPECT_EQ(costs(LegionTransType::kHp), std::pair(distance * time, distance * 1000 * food));
    // Taken before any strategy is used, to show below that neither strategies nor the decisive
    // phase change the costs of minerals.
    const auto ore = costs(LegionTransType::kMineral);
    use(LegionStrategyType::kQuanJunChuJi, 1);
    use(LegionStrategyType::kPoFu, 1);
    EXPECT_DOUBLE_EQ(costs(LegionTransType::kHp).first, distance * time * 0.6);
    EXPECT_DOUBLE_EQ(costs(LegionTransType::kHp).second, distance * 600 * food);
    EXPECT_EQ(costs(LegionTransType::kMineral), ore);
    use(LegionStrategyType::kHuanBing, 6, 8);
    // The legion's 0.6 and the enemy's 1.2 on the destination multiply to 0.72, and the time is
    // rounded up.
    EXPECT_DOUBLE_EQ(costs(LegionTransType::kHp).first, std::ceil(distance * time * 0.6 * 1.2));
    // Loading also drops the strategies: the expected time is half of the full one, without 0.6 or
    // 1.2.
    load();  // the decisive phase
    EXPECT_EQ(costs(LegionTransType::kHp).first, distance * time / 2);
    EXPECT_EQ(costs(LegionTransType::kMineral), ore);
}

TEST_F(MapPathTest, ReachableCitiesAreListed) {
    const auto around = [](int from, std::optional<LegionBuildType> type = {}) {
        return MapPath::getMapAroundCity(war(), from, type);
    };
    EXPECT_EQ(around(1), (Ids{2, 3, 4, 5, 6, 9, 153}));
    EXPECT_EQ(around(3, LegionBuildType::kWarehouse), Ids{2});
    EXPECT_EQ(around(6), Ids{});
    use(LegionStrategyType::kKongChengJi, 6, 8);
    use(LegionStrategyType::kQiangXi, 40);
    use(LegionStrategyType::kQiangXi, 41, 8);
    // City 6 drops out through the enemy's strategy. City 40 is added by our own, but city 41
    // isn't, since legion 8 used the strategy there.
    EXPECT_EQ(around(1), (Ids{2, 3, 4, 5, 9, 40, 153}));
    EXPECT_EQ(MapPath::getAroundCityList(war(), 1, 0), Ids{1});
    EXPECT_EQ(MapPath::getAroundCityList(war(), 1, 1), (Ids{1, 153, 2, 3, 4}));
    // The last argument is the number of steps. Cities are listed by distance, the start first,
    // and 153 stands before 2, so the list isn't sorted by id.
    EXPECT_EQ(MapPath::getAroundCityList(war(), 1, 2), (Ids{1, 153, 2, 3, 4, 5, 6, 9}));
}

TEST_F(MapPathTest, RefusedStrategyNamesReason) {
    const std::string counts = [] {
        std::string all;
        for (const LegionWarPlanConfig& row : LegionWarPlanConfig::rows())
            all += "junce_list { type: " + std::to_string(row.id) + " count: 1 } ";
        return "geren { group_id: 7 max_count: 3 " + all + "}";
    }();
    load("", -3600);  // late enough for every strategy
    push<msg::msgs13023>(counts);
    use(LegionStrategyType::kBaGua, 3, 8);
    // City 5 is fighting and can be chosen for kTuCheng. City 12 is fighting too, but belongs to
    // no legion.
    push<msg::msgs13002>(
        "city_list { city_id: 5 group_id: 8 state: 1 level: 1 } city_list { city_id: 12 group_id: 0 state: 1 }");
    const struct {
        LegionStrategyType type;
        int city;
        const char* reason;
    } cases[] = {
        {LegionStrategyType::kTuCheng, 5, ""},
        {LegionStrategyType::kTuCheng, 6, "城池发生战斗时才可使用"},
        {LegionStrategyType::kTuCheng, 12, "该城池无法使用该计策"},  // neutral
        {LegionStrategyType::kQiangXi, 1, "该计策只能使用在非我方城池中"},
        {LegionStrategyType::kQiangXi, 7, ""},
        {LegionStrategyType::kQiangXi, 72, "该城池周围3个单位距离内有己方的城池才可以使用"},
        {LegionStrategyType::kKongChengJi, 1, ""},
        {LegionStrategyType::kKongChengJi, 6, "该城池无法使用该计策"},
        {LegionStrategyType::kPoZhen, 3, ""},  // the neighbours 5, 6 and 9 aren't ours
        {LegionStrategyType::kPoZhen, 1, "该城池无法使用该计策"},
        {LegionStrategyType::kBaGua, 6, "该城池不处于被包圍状态"},
        {LegionStrategyType::kBaGua, 3, "该城池无法使用该计策"},
        {LegionStrategyType::kPoFu, 6, "该计策只能使用在我方城池中"},
    };
    for (const auto& one : cases) {
        SCOPED_TRACE(std::to_string(static_cast<int>(one.type)) + " on " + std::to_string(one.city));
        const LegionStrategy::Answer answer = war().getJunCe(one.type)->isCanUseOnCity(*war().getCity(one.city));
        EXPECT_EQ(answer.reason, one.reason);
        // An empty reason in the table means that the strategy is allowed.
        EXPECT_EQ(answer.ok, answer.reason.empty());
    }
    // The strategy 奇门八卦 (kBaGua) can be used on an enemy's city that is surrounded by cities of the player's
    // legion.
    push<msg::msgs13002>("city_list { city_id: 4 group_id: 7 } city_list { city_id: 11 group_id: 7 }");
    // City 6 was refused above as not surrounded; taking cities 4 and 11 closes the ring.
    EXPECT_TRUE(war().getJunCe(LegionStrategyType::kBaGua)->isCanUseOnCity(*war().getCity(6)).ok);
    GamePlayer::instance().setPlayerID(101);  // an ordinary member
    EXPECT_EQ(war().getJunCe(LegionStrategyType::kTuCheng)->isCanUseOnCity(*war().getCity(1)).reason, "权限不足");
}
