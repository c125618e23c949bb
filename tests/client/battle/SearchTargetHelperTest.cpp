/*
 * Checks which fighters a target rule selects, without a real battle. Fighter and Ranks offer just
 * the members that the generic search needs, so positions, hit points and power can be set freely.
 * The local search() turns a position into coordinates and the found fighters back into positions,
 * which the tests compare. The order of the result counts, except for a random draw among more
 * than three.
 */
#include "shared/battle/SearchTargetHelper.h"

#include <gtest/gtest.h>

#include <map>
#include <memory>

#include "support/GameTest.h"

namespace {

// Positions 1 to 3 form the front row and 4 to 6 the back row. The sides face each other across x
// = 0: position 5 is in lane 2 and has x = 2 for an enemy, but -2 on the own side.
struct Fighter {
    int position = 0;
    bool isEnemy = false, lives = true;
    double hp = 100, power = 10;

    bool isAlive() const { return lives; }
    int getX() const { return ((position - 1) / 3 + 1) * (isEnemy ? 1 : -1); }
    int getY() const { return (position - 1) % 3 + 1; }
    // Any other attribute is answered with the power.
    double getAttr(int id) const { return id == AttrType::kHp ? hp : power; }
};

// Index 0 is the attacker's side and index 1 the enemy's. The map is sorted by position, so
// fighters are visited in this order, however they were added.
struct Ranks {
    std::map<int, std::shared_ptr<Fighter>> sides[2];
    const auto& getAllTroops(bool isEnemy) const { return sides[isEnemy]; }
    Fighter& add(bool isEnemy, int position) {
        return *(sides[isEnemy][position] = std::make_shared<Fighter>(Fighter{position, isEnemy}));
    }
};

// Returns the positions that a rule selects for an attacker at this position.
std::vector<int> search(TargetSearchType rule, int position, const Ranks& field) {
    // He serves only for the coordinates and isn't added to the field.
    const Fighter caster{position};
    std::vector<int> found;
    for (const auto& fighter : SearchTargetHelper::search(rule, caster.getX(), caster.getY(), field))
        found.push_back(fighter->position);
    return found;
}

}  // namespace

TEST(SearchTargetHelper, RulesSelectTargetsByPosition) {
    using enum TargetSearchType;
    struct Case {
        TargetSearchType rule;
        int caster;
        std::vector<int> living, dead, found;
    };
    // Distance is the sum of rows and lanes: from position 1, enemy 2 is 2 + 1 = 3 away and enemy
    // 4 is 3 + 0 = 3. If the own lane is empty, the vertical rule turns to another one. With fewer
    // than three living enemies, the random rule takes them all.
    const std::vector<Case> cases{
        {kOtherSideSingle, 1, {2, 4}, {}, {4}},      // as near as position 2, but in the attacker's lane
        {kOtherSideSingle, 2, {1, 3, 5}, {2}, {5}},  // as near as 1 and 3, but in the attacker's lane
        {kOtherSideSingle, 2, {1, 3}, {}, {3}},      // both are equally near; lane 3 is preferred to lane 1
        {kOtherSideSingle, 5, {2, 5}, {}, {2}},         {kOtherSideSingle, 5, {}, {2}, {}},
        {kOtherSideAll, 1, {1, 3, 6}, {2}, {1, 3, 6}},  {kOtherSideFrontRow, 1, {4, 6}, {1, 2}, {4, 6}},
        {kOtherSideBackRow, 1, {4, 6}, {1, 2}, {4, 6}}, {kOtherSideFrontRow, 1, {1, 3, 5}, {}, {1, 3}},
        {kOtherSideBackRow, 1, {1, 3, 5}, {}, {5}},     {kOtherSideVertical, 2, {1, 4, 3}, {2}, {3}},
        {kOtherSideVertical, 1, {1, 4, 3}, {}, {1, 4}}, {kOtherSideRandomThree, 1, {6, 2}, {1}, {2, 6}},
    };
    for (const Case& c : cases) {
        Ranks field;
        for (const int position : c.living) field.add(true, position);
        for (const int position : c.dead) field.add(true, position).lives = false;
        EXPECT_EQ(search(c.rule, c.caster, field), c.found)
            << "rule " << static_cast<int>(c.rule) << " for position " << c.caster;
    }
}

TEST(SearchTargetHelper, RulesSelectTargetsByHitPointsAndPower) {
    using enum TargetSearchType;
    Ranks field;
    for (const bool isEnemy : {false, true}) {
        for (int position = 1; position <= 4; ++position) field.add(isEnemy, position);
    }
    for (const int strong : {2, 4}) field.sides[false].at(strong)->power = 20;
    field.sides[false].at(1)->hp = 16777215;
    field.sides[false].at(3)->lives = false;
    field.sides[true].at(3)->hp = 30;
    field.sides[true].at(4)->hp = 300;
    // Equal values go to the lower position: 2 and 4 are equally strong. The dead fighter 3 is
    // left out, except when the attacker selects himself.
    const std::pair<TargetSearchType, std::vector<int>> cases[] = {
        {kSelfSideMaxPower, {2}}, {kSelfSideMinHp, {2}},     {kSelfSideMaxHp, {1}},  {kOtherSideMinHp, {3}},
        {kOtherSideMaxHp, {4}},   {kOtherSideMinPower, {1}}, {kSelfSideMyself, {3}}, {kSelfSideAll, {1, 2, 4}},
    };
    for (const auto& [rule, found] : cases)
        EXPECT_EQ(search(rule, 3, field), found) << "rule " << static_cast<int>(rule);

    auto drawn = search(kOtherSideRandomThree, 1, field);
    // unique() finds only neighbouring duplicates, so the draw must be sorted first. It returns
    // the surplus elements; none means three different targets.
    std::ranges::sort(drawn);
    EXPECT_EQ(std::ranges::unique(drawn).size(), 0u);
    EXPECT_EQ(drawn.size(), 3u);
}

TEST_F(GameTest, UnknownTargetRuleIsLogged) {
    auto& errors = expectErrors();
    Ranks field;
    // A living enemy stands ready, so the empty result comes from the unknown rule and not from a
    // lack of targets.
    field.add(true, 1);
    EXPECT_TRUE(search(static_cast<TargetSearchType>(24), 1, field).empty());
    EXPECT_EQ(errors.size(), 1u);
}
