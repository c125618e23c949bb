/*
 * Plays whole fights and checks the reports they produce, then checks how a player's heroes,
 * equipment and bonuses get into those fights. Sides come either from lineUp, which builds bare
 * heroes by hand, or from sideOf, heroOf and foe, which build them from a player or a stage. Both
 * kinds go into fight(), and the tests read the resulting message. The tests that compare damage
 * seed the shared random source before each fight, so that two runs differ just in the value under
 * test.
 */
#include <cmath>
#include <set>

#include "ServerTest.h"
#include "battle/Fight.h"
#include "heroes/Heroes.h"
#include "items/Items.h"
#include "items/Pool.h"
#include "legion/Legions.h"
#include "platform/Random.h"
#include "proto/Building.pb.h"
#include "proto/Fight.pb.h"
#include "proto/Hero.pb.h"
#include "proto/Tactics.pb.h"
#include "proto/hero2.pb.h"
#include "proto/type2.pb.h"
#include "shared/battle/BattleUtil.h"
#include "shared/campaigns/StageTables.h"
#include "shared/heroes/EquipTables.h"
#include "shared/heroes/HeroTables.h"
#include "shared/heroes/HeroUtil.h"

namespace {

// Builds a side from hero ids alone. Positions count up from 1 in the given order, and the buffs
// alternate with them: positions 1 and 3 carry 1001, positions 2 and 4 carry 1002. Other fields
// keep their defaults unless a test sets them afterwards. The ids aren't checked for duplicates.
FightSide lineUp(int64_t id, std::initializer_list<int> heroes, int level) {
    FightSide side{.id = id, .name = "lord", .level = level};
    for (const int hero : heroes) {
        const int pos = static_cast<int>(side.heroes.size()) + 1;
        side.heroes.push_back({.heroId = hero, .pos = pos, .level = level, .buffs = {pos % 2 ? 1001 : 1002}});
    }
    return side;
}

}  // namespace

// Checks what the client's replay requires, in 60 different fights.
TEST_F(ServerTest, FightReportIsConsistent) {
    for (unsigned seed = 1; seed <= 60; ++seed) {
        SCOPED_TRACE(seed);
        randomSource().seed(seed);
        // Both sides have the id 7, and the attacker names hero 10001 twice. The card check below
        // accepts a hero once per side, so the report must contain a single card for him.
        FightSide attacker = lineUp(7, {10001, 10004, 10152, 10001}, 30);
        // The level runs from 20 to 39 (seed 1 gives 21, seed 20 gives 20), so the defender is
        // weaker than the attacker's level 30 in some fights and stronger in others.
        FightSide defender = lineUp(7, {10051, 10001, 10103, 10179}, 20 + static_cast<int>(seed) % 20);
        // The two conditions cover the four combinations of beast and wall: seed 1 has both, seed
        // 2 just the wall, seed 3 just the beast, and seed 6 neither.
        attacker.beastId = seed % 2 ? 100004 : 0;
        defender.wallHp = seed % 3 ? 5000 : 0;
        const msg::MSGReport report = fight(attacker, defender, {.cityId = 3});

        const int64_t ours = report.attack().id(), theirs = report.defence().id();
        EXPECT_NE(ours, theirs);  // the ids differ even if a lord fights against himself
        // The clock counts milliseconds and the report seconds, hence the division. The replay
        // starts at least one full second after the current one.
        EXPECT_GE(report.start_time(), World::instance().now() / 1000 + 1);
        EXPECT_EQ(report.city_id(), 3);

        // The wall and the beast appear in the report as card types beside the heroes. The last
        // constant is a buff, the one that lineUp gives to even positions.
        constexpr int64_t kWall = 1000, kBeast = 100004, kSecondLife = 1002;
        // The loop below replays the report on this map the way a client would: it starts with the
        // numbers on the cards and takes over the remaining soldiers from each target. The owner
        // must be part of the key, because both sides contain hero 10001.
        std::map<std::pair<int64_t, int64_t>, int64_t> men;  // by owner and hero
        std::set<std::pair<int64_t, int64_t>> positions, revived;
        for (const auto* side : {&report.attack(), &report.defence()}) {
            for (const auto& card : side->card_list()) {
                EXPECT_EQ(card.owner_id(), side->id());
                EXPECT_TRUE(men.emplace(std::pair(side->id(), card.card_type()), card.force_num()).second);
                EXPECT_TRUE(positions.emplace(side->id(), card.init_pos()).second);
            }
        }
        EXPECT_TRUE(men.contains({ours, 10001}) && men.contains({theirs, 10001})) << "both lords have this hero";
        // Keeps the starting numbers, since the limits and percentages below refer to them while
        // the other map changes with each hit.
        const auto full = men;
        int64_t last = 0;
        int round = 0;
        for (const auto& part : report.fight()) {
            EXPECT_EQ(part.round(), ++round);
            for (const auto& action : part.action_list()) {
                // The round was already increased above, so the beast may act in rounds 2, 5, 8
                // and so on.
                if (action.card_type() == kBeast) EXPECT_EQ(round % 3, 2) << "the beast acts in every third round";
                if (action.card_type() == kWall) EXPECT_LE(action.effect_list(0).target_size(), 2);
                EXPECT_TRUE(men.contains({action.owner_id(), action.card_type()}));
                // Equal times are allowed, but an action mustn't lie before the previous one. The
                // last time is also needed for the end of the report.
                EXPECT_GE(action.time(), last);
                last = action.time();
                for (const auto& effect : action.effect_list()) {
                    for (const auto& target : effect.target()) {
                        const auto found = men.find({target.target_owner_id(), target.target_card_type()});
                        // This has to stop the test, because the iterator is dereferenced right
                        // below.
                        ASSERT_NE(found, men.end());
                        EXPECT_TRUE(target.has_effect_value_final());
                        const int64_t all = full.at(found->first);
                        EXPECT_LE(target.target_card_force_num(), all);
                        // The wall takes a fifteenth of the starting soldiers, rounded, plus 1,
                        // but no more than are left. A hero who began with 750 loses 750 / 15 + 1
                        // = 51, or 20 if 20 remain.
                        if (action.card_type() == kWall)
                            EXPECT_EQ(target.effect_value(),
                                      std::min(found->second, std::lround(static_cast<double>(all) / 15) + 1));
                        // The hero returns with 30 % of his starting soldiers, so 1000 become 300.
                        // The tolerance allows for rounding by one soldier.
                        if (action.buff_id() == kSecondLife) {
                            EXPECT_TRUE(revived.insert(found->first).second) << "only one additional life";
                            EXPECT_NEAR(static_cast<double>(target.target_card_force_num()),
                                        0.3 * static_cast<double>(all), 1.01);
                        }
                        // Must come after the checks, because the damage of the wall is compared
                        // with the soldiers before the hit.
                        found->second = target.target_card_force_num();
                        // Such an entry changes the soldiers of a further card as a consequence of
                        // the hit. It is applied after the target itself, and at() throws if the
                        // card isn't in the report.
                        for (const auto& anti : target.anti())
                            men.at({anti.target_owner_id(), anti.target_card_type()}) = anti.target_card_force_num();
                    }
                }
            }
        }
        // Two seconds are added to the last action, and 999 makes the division round up to whole
        // seconds: 5001 ms give 7001 ms and thus 8 seconds, 5000 ms give exactly 7.
        EXPECT_EQ(report.end_time(), (last + 2000 + 999) / 1000);
        bool stands[2] = {};
        // Index 0 stands for the attacker and 1 for the defender. The wall and the beast are
        // skipped, because they don't keep a side in the fight once its heroes are gone.
        for (const auto& [who, left] : men) {
            const bool counts = who.second < 100000 && who.second != 1000;
            stands[who.first == theirs] |= counts && left > 0;
        }
        // The defender wins as soon as one of his heroes is left, even if the attacker has some,
        // too. The attacker needs all opposing heroes defeated, and 4 means that nobody is left.
        EXPECT_EQ(report.state(), stands[1] ? 2 : stands[0] ? 1 : 4);
    }
}

// Compares the complete text of each side, so a field that is added, lost or changed makes the
// test fail, not just a wrong value.
TEST_F(ServerTest, FightReportDescribesBothSides) {
    // The strengths of 50 and 0.1 decide the winner in advance. The share reduces 1000 soldiers to
    // the 750 in the expected text. The other hero leaves out level, phase and stars, which the
    // report shows as 1, 1 and 0.
    const FightHero strong{.heroId = 10001,
                           .pos = 2,
                           .level = 28,
                           .star = 6,
                           .quality = 7,
                           .forceType = 3,
                           .forceLv = 4,
                           .hp = 1000,
                           .share = 0.75,
                           .strength = 50};
    const FightHero weak{.heroId = 10179, .pos = 5, .quality = 4, .forceType = 1, .hp = 90, .strength = 0.1};
    const FightSide own{.id = 7,
                        .name = "Liu",
                        .level = 30,
                        .icon = 10004,
                        .heroes = {strong},
                        .drumLevel = 12,
                        .armyId = 5,
                        .notes = {{"group_name", "Shu"}}};
    const FightSide others{.id = 8, .name = "Cao", .level = 3, .icon = 10051, .heroes = {weak}};
    // Takes the side by value, so that clearing fields doesn't change the report. The cleared
    // values aren't part of the expected texts.
    const auto shown = [](msg::msgfightplayer side) {
        side.clear_speed();
        side.clear_force_num_result();
        for (auto& card : *side.mutable_card_list()) card.clear_init_anger();
        return side.ShortDebugString();
    };
    // The card ids continue from the attacker to the defender, so this card has 1 and the one
    // below has 2. The text stops before the remaining entries, which depend on the result and are
    // appended in the comparison.
    const std::string ofLiu =
        "id: 7 level: 30 name: \"Liu\" icon: 10004 force_num_init: 750 card_list { card_type: 10001 level: 28 "
        "force_num: 750 card_id: 1 owner_id: 7 init_pos: 2 star_level: 6 quality: 7 force_type: 3 force_type_level: 4 "
        "fight_card_type: 0 } object_id: 5 reserve_key: \"group_name\" ";
    const std::string ofCao =
        "id: 8 level: 3 name: \"Cao\" icon: 10051 force_num_init: 90 card_list { card_type: 10179 level: 1 "
        "force_num: 90 card_id: 2 owner_id: 8 init_pos: 5 star_level: 0 quality: 4 force_type: 1 force_type_level: 1 "
        "fight_card_type: 0 } object_id: 0 ";
    const msg::MSGReport won = fight(own, others, {.gain = 4});
    // The text format prints a repeated field as a block, so both keys stand before both values.
    // They belong together by index: "group_name" with "Shu" and "uprankid" with "4". The defender
    // below gets the same gain with a minus sign.
    EXPECT_EQ(shown(won.attack()), ofLiu +
                                       "reserve_key: \"uprankid\" reserve_value: \"Shu\" reserve_value: \"4\" "
                                       "drum_data { level: 12 }");
    EXPECT_EQ(shown(won.defence()), ofCao + "reserve_key: \"uprankid\" reserve_value: \"-4\" drum_data { level: 0 }");
    // Now the weak lord attacks. He has no notes of his own, so a key in his list could only come
    // from the change of ranks.
    const msg::MSGReport lost = fight(others, own, {.gain = 4});
    EXPECT_EQ(lost.state(), 2);
    EXPECT_EQ(lost.attack().reserve_key_size(), 0) << "the ranks change only if the attacker wins";
}

TEST_F(ServerTest, FightReportCanBeRequestedAgain) {
    const msg::MSGReport report = fight(lineUp(1, {10001}, 30), lineUp(2, {10179}, 1));
    EXPECT_EQ(report.state(), 1);
    // The answer must contain the very same report that fight() returned, found by nothing but its
    // id.
    EXPECT_EQ(ask<msg::msgc10302>("report_id: " + std::to_string(report.id())),
              "err_code: 0 report { " + report.ShortDebugString() + " }");
    // An unknown id is answered with the text that the report has expired, and without a report.
    EXPECT_EQ(ask<msg::msgc10302>("report_id: 123456789"), "err_code: 战报已经过期");
}

TEST_F(ServerTest, FightsContainOnlyOwnedHeroes) {
    const msg::msghero& hero = heroesOf(player)[0];
    google::protobuf::RepeatedField<int64_t> cards;
    // Puts the real hero between an empty slot and an id that the lord doesn't own.
    for (const int64_t uid : {int64_t{0}, hero.id(), int64_t{123456789}}) cards.Add(uid);
    const FightSide ours = sideOf(player, cards), theirs = sideOf(lords().back());
    ASSERT_EQ(ours.heroes.size(), 1u);  // the lord owns only one of the three
    EXPECT_EQ(ours.heroes[0].heroId, hero.type_id());
    // The position comes from the slot in the request, not from the number of heroes accepted so
    // far. The hero stands in the second slot, and the empty first one still counts.
    EXPECT_EQ(ours.heroes[0].pos, 2);
    EXPECT_EQ(ours.id, player.role().id);
    ASSERT_FALSE(theirs.heroes.empty());
    double worth = 0;
    for (const FightHero& one : theirs.heroes) worth += static_cast<double>(one.power()) * one.strength;
    // Sums up the power of the heroes, each scaled by his strength, and compares the sum with the
    // power of the lord. A deviation of 10 % is allowed.
    EXPECT_NEAR(worth / static_cast<double>(lords().back().power), 1, 0.1) << "the lord fights with his whole power";
    EXPECT_GT(fight(ours, theirs).fight_size(), 0);
}

TEST_F(ServerTest, StarsRaiseSoldiersInFights) {
    const auto menOf = [](int star) {
        FightSide side = lineUp(1, {10001}, 30);
        side.heroes[0].star = star;
        // Reads the soldiers at the start, so the course of the fight doesn't matter.
        return fight(side, lineUp(2, {10179}, 1)).attack().force_num_init();
    };
    EXPECT_GT(menOf(10), menOf(0));
}

TEST_F(ServerTest, EachStageHasEnemies) {
    // One number identifies both the kind of stage and the stage: the three tables begin after
    // 1000, 2000 and 3000, so stage 5 of the second table is 2005. The three ids listed here have
    // no table in this test.
    std::vector<int> ids{4001, 4002, 4003};
    for (const StageConfig& stage : StageConfig::rows()) ids.push_back(1000 + stage.id);
    for (const StageEliteConfig& stage : StageEliteConfig::rows()) ids.push_back(2000 + stage.id);
    for (const ChallengeStageStageConfig& stage : ChallengeStageStageConfig::rows()) ids.push_back(3000 + stage.id);
    for (const int id : ids) {
        const FightSide side = foe(player, id);
        EXPECT_FALSE(side.heroes.empty()) << id;
        for (const FightHero& hero : side.heroes) EXPECT_NE(HeroConfig::find(hero.heroId), nullptr) << id;
    }
    // Relies on the last row having the highest id, so that the number after it has no row of its
    // own.
    const int last = 1000 + StageConfig::rows().back().id;
    EXPECT_EQ(foe(player, last + 1).name, foe(player, last).name) << "a new stage has the army of the stage before it";
}

// The bonus of a star is added once, not once per level.
TEST_F(ServerTest, StarGrowthIsAddedOnlyOnceInFights) {
    const HeroConfig& row = *HeroConfig::find(10001);
    const StarUpConfig& third = *StarUpConfig::find(row.up_star[2]);
    // The test makes sense only for a value that grows with the level, because only such a value
    // could be multiplied by mistake.
    ASSERT_TRUE(AttrType::isGrowthValue(third.attri_id));
    const int64_t uid = heroesOf(player)[0].id();
    const auto growthAt = [&](int star) {
        changeHero(player, uid, [star](msg::msghero& hero) { hero.set_starlv(star); });
        return heroOf(player, *findHero(player, uid)).values.getStored(third.attri_id);
    };
    // The step from 14 to 15 stars brings in the third entry of the list, which has index 2. Both
    // values are taken from the same hero, so everything else cancels out.
    EXPECT_NEAR(growthAt(15) - growthAt(14), third.value, 1e-9);
}

// The line-up may have been saved before the hero became a deputy.
TEST_F(ServerTest, DeputiesAreLeftOutOfFights) {
    google::protobuf::RepeatedField<int64_t> cards;
    for (const msg::msghero& hero : heroesOf(player)) cards.Add(hero.id());
    const int64_t deputy = cards[1], leader = cards[0];
    // Makes sure that he counts as an independent hero first. Otherwise the two sizes could
    // already be equal before he becomes a deputy.
    changeHero(player, deputy, [](msg::msghero& hero) { hero.clear_primary(); });
    const size_t all = sideOf(player, cards).heroes.size();
    changeHero(player, deputy, [leader](msg::msghero& hero) { hero.set_primary(leader); });
    EXPECT_EQ(sideOf(player, cards).heroes.size(), all - 1);
}

// Infantry is strong against archers, archers against cavalry, and cavalry against infantry. Chariots are strong
// against chariots. Awakened troops deal more damage or take less.
TEST_F(ServerTest, TroopTypeAdvantageChangesDamage) {
    const auto damage = [](int own, int other, const std::vector<int>& ownArm, const std::vector<int>& otherArm) {
        // Both fights of a comparison need the same random numbers. With equal levels and men, and
        // a single round, the quotient then shows the factor of the troop types.
        randomSource().seed(5);
        FightSide attacker = lineUp(1, {10001}, 30), defender = lineUp(2, {10179}, 30);
        attacker.heroes[0].forceType = own;
        attacker.heroes[0].arm = ownArm;
        attacker.heroes[0].men = defender.heroes[0].men = 1000;
        defender.heroes[0].forceType = other;
        defender.heroes[0].arm = otherArm;
        return static_cast<double>(damageOf(fight(attacker, defender, {.rounds = 1})));
    };
    // One awakened skill works against some countries and its counterpart against the others. The
    // country of the defending hero decides which of them must raise the damage and which must
    // have no effect.
    const int country = HeroConfig::find(10179)->country;
    const int ofTheirs = country <= Country::kWeiGuo ? 1102 : 1002,
              ofOthers = country <= Country::kWeiGuo ? 1002 : 1102;
    // The factors refer to a fight of type 1 against type 1. The matching skill raises 1.15 to
    // 1.25. Skill 1007 reduces the damage of type 2 to 1.15 * 0.8 = 0.92, but does nothing against
    // type 3.
    const struct {
        int own, other;
        std::vector<int> ownArm, otherArm;
        double factor;
    } cases[] = {
        {1, 3, {}, {}, 1.15},           {3, 2, {}, {}, 1.15},
        {2, 1, {}, {}, 1.15},           {3, 1, {}, {}, 1},
        {4, 4, {}, {}, 1.15},           {4, 1, {}, {}, 1},
        {1, 3, {ofTheirs}, {}, 1.25},   {1, 3, {ofOthers}, {}, 1.15},
        {2, 1, {}, {1007}, 1.15 * 0.8}, {3, 1, {}, {1007}, 1},
    };
    const double even = damage(1, 1, {}, {});
    // Damage is a whole number. With 100 or less, a single soldier would already be 1 % and use up
    // the tolerance below.
    ASSERT_GT(even, 100);
    for (const auto& [own, other, ownArm, otherArm, factor] : cases) {
        EXPECT_NEAR(damage(own, other, ownArm, otherArm) / even, factor, 0.01) << own << " against " << other;
        // The fight is repeated without awakened skills, because the function knows only the two
        // types. The limit of 1.1 lies between the factors 1 and 1.15.
        EXPECT_EQ(isKeZhi(own, other), damage(own, other, {}, {}) > even * 1.1)
            << "the replay marks the advantage of " << own << " against " << other;
    }
}

// The drum level counts only between lords, not against the enemies of a campaign.
TEST_F(ServerTest, HigherDrumLevelRaisesDamage) {
    const auto damage = [](int64_t other, int own, int others) {
        randomSource().seed(5);
        FightSide attacker = lineUp(1, {10001}, 30), defender = lineUp(other, {10179}, 30);
        attacker.heroes[0].men = defender.heroes[0].men = 1000;
        attacker.drumLevel = own;
        defender.drumLevel = others;
        return static_cast<double>(damageOf(fight(attacker, defender, {.rounds = 1})));
    };
    const double even = damage(2, 20, 20);
    EXPECT_NEAR(damage(2, 20, 0) / even, 1.1, 0.01);
    // A lower level is no disadvantage: 0 against 20 deals as much as 20 against 20. Only the lord
    // with the higher level gains, 10 % in the case above.
    EXPECT_NEAR(damage(2, 0, 20) / even, 1, 0.01);
    // The id 0 marks an opponent who isn't a lord.
    EXPECT_NEAR(damage(0, 20, 0) / even, 1, 0.01);
}

TEST_F(ServerTest, ChariotsTakeLessDamageFromArrows) {
    EXPECT_DOUBLE_EQ(arrowsTakenBy({.forceType = 1}), 1);
    EXPECT_DOUBLE_EQ(arrowsTakenBy({.forceType = 4}), 0.85);
    // The two awakened skills together take off another tenth, and the factors are multiplied:
    // 0.85 * 0.9 = 0.765.
    EXPECT_DOUBLE_EQ(arrowsTakenBy({.forceType = 4, .arm = {4001, 4002}}), 0.85 * 0.9);
}

TEST_F(ServerTest, AwakenedTroopFightsWithItsSkill) {
    // The numbers after the hero are the troop type, its phase and the awakening. The hero must be
    // looked up after the command to see the change.
    command("troop 10001 1 10 4");
    const msg::msghero& hero = *findHero(player, heroesOf(player)[0].id());
    EXPECT_EQ(heroOf(player, hero).arm, (std::vector<int>{1103, 1104}));
}

TEST_F(ServerTest, BeastSkillDependsOnLevelAndStars) {
    const auto roar = [](int level, int star) {
        randomSource().seed(5);
        FightSide attacker = lineUp(1, {10001}, 30), defender = lineUp(2, {10179}, 30);
        attacker.beastId = 100004;
        attacker.beastLevel = level;
        attacker.beastStar = star;
        attacker.heroes[0].men = defender.heroes[0].men = 1000;
        std::pair<int64_t, int64_t> done;  // skill and damage
        // The beast acts in the second round for the first time, so two rounds contain one action
        // of it. Without any, the result would stay 0 for both values.
        const msg::MSGReport report = fight(attacker, defender, {.rounds = 2});
        for (const auto& round : report.fight()) {
            for (const auto& action : round.action_list()) {
                if (action.card_type() == 100004)
                    done = {action.skill_id(), action.effect_list(0).target(0).effect_value()};
            }
        }
        return done;
    };
    // The stars select the skill: 5040 without stars, and three more with three stars. The level
    // changes the damage instead.
    EXPECT_EQ(roar(1, 0).first, 5040);
    EXPECT_EQ(roar(1, 3).first, 5043);
    EXPECT_GT(roar(30, 0).second, roar(1, 0).second);
    EXPECT_GT(roar(30, 5).second, roar(30, 0).second);
}

// Everything that raises a hero's attributes in the client must also raise them in a fight on the server.
TEST_F(ServerTest, EveryHeroImprovementCountsInFights) {
    // Several cases below send real requests. If one were refused for lack of level or supplies,
    // the attributes would stay the same and the case would fail.
    command("level 60");
    command("post 1");
    command("give 101 100000000");
    command("give 102 1000000");
    command("give 113 1000");
    const int64_t uid = heroesOf(player)[0].id();
    const std::string id = std::to_string(uid);
    const auto change = [&](auto set) { changeHero(player, uid, set); };
    // Looks the hero up at each call and changes his first piece, so it can be used only while he
    // wears one.
    const auto changePiece = [&](auto set) { changeItem(player, findHero(player, uid)->equips_id(0), set); };
    // The cases run in this order on the same hero, and later ones build on earlier ones. The
    // piece is improved before it is taken off, the treasure gets its type before its level, and
    // the deputy must be assigned before his own level and stars can count.
    const std::pair<const char*, std::function<void()>> cases[] = {
        {"level", [&] { change([](msg::msghero& hero) { hero.set_level(60); }); }},
        {"stars", [&] { change([](msg::msghero& hero) { hero.set_starlv(hero.starlv() + 5); }); }},
        {"quality", [&] { change([](msg::msghero& hero) { hero.set_quality(8); }); }},
        {"points", [&] { ask<msg::msgc10408>("card_id: " + id + " point_list: [5, 5, 5, 5]"); }},
        {"strengthening", [&] { changePiece([](msg::msgbagitem& item) { item.set_strength_level(9); }); }},
        {"level of a piece", [&] { changePiece([](msg::msgbagitem& item) { item.set_level(9); }); }},
        {"washing",
         [&] {
             changePiece([](msg::msgbagitem& item) {
                 auto& washed = *item.add_wash_attribute();
                 washed.set_index(4);
                 washed.set_wash_id(FoundationAttributeConfig::rows().front().id);
             });
         }},
        {"equipment", [&] { ask<msg::msgc10404>("id: " + id + " pos: 1 equip_id: 0"); }},
        {"treasure",
         [&] {
             const int64_t treasure = findHero(player, uid)->magic_weapon_id();
             changeItem(player, treasure, [](msg::msgbagitem& item) { item.set_type_id(71001); });
         }},
        {"level of the treasure",
         [&] {
             changeItem(player, findHero(player, uid)->magic_weapon_id(),
                        [](msg::msgbagitem& item) { item.mutable_msg_magic_weapon_info()->set_level(20); });
         }},
        {"refining of the treasure",
         [&] {
             changeItem(player, findHero(player, uid)->magic_weapon_id(),
                        [](msg::msgbagitem& item) { item.mutable_msg_magic_weapon_info()->set_refine_level(9); });
         }},
        {"stars of the treasure",
         [&] {
             changeItem(player, findHero(player, uid)->magic_weapon_id(),
                        [](msg::msgbagitem& item) { item.mutable_msg_magic_weapon_info()->set_star(4); });
         }},
        {"deputy", [&] { ask<msg::msgc10405>("id: " + id + " pos: 1 card_id: 7012"); }},
        {"level of his deputy", [&] { changeHero(player, 7012, [](msg::msghero& hero) { hero.set_level(60); }); }},
        {"stars of his deputy", [&] { changeHero(player, 7012, [](msg::msghero& hero) { hero.set_starlv(20); }); }},
        {"fate",
         [&] {
             change([](msg::msghero& hero) {
                 auto& fate = *hero.add_fatalism_list();
                 fate.set_id(10001);
                 fate.set_level(1);
             });
         }},
        {"training", [&] { ask<msg::msgc10411>("card_id: " + id + " type: 1 card_time: 8"); }},
        {"phase of his troops", [&] { command("troop 10001 1 3 0"); }},
        {"another troop type", [&] { ask<msg::msgc10413>("card_id: " + id + " type: 2"); }},
        {"awakened troops", [&] { command("troop 10001 2 10 4"); }},
        {"passive skill", [&] { change([](msg::msghero& hero) { hero.set_skill_id_list(0, 60002); }); }},
        {"refinement", [&] { change([](msg::msghero& hero) { hero.mutable_refinemen_info()->set_level(1); }); }},
        {"refinement of others",
         [&] {
             // Leaves out the hero under test, so a difference shows that the refinement of the
             // others reaches him, too.
             for (const msg::msghero& other : heroesOf(player)) {
                 if (other.id() != uid)
                     changeHero(player, other.id(),
                                [](msg::msghero& hero) { hero.mutable_refinemen_info()->set_level(6); });
             }
         }},
        {"tactics",
         [&] {
             command("give 201301 1");
             // The uid exists only after the item was given, so the request has to be put together
             // here.
             const std::string card = "item_uid: " + std::to_string(uidOf(player, 201301));
             change([](msg::msghero& hero) { hero.set_level(60); });
             ask<msg::msgc14801>(card + " card_id: " + id + " pos: 1");
         }},
        {"saint level", [&] { ask<msg::msgc10421>("up_saint_level: 1"); }},
        {"research", [&] { ask<msg::msgc11525>("tech_id: 10102"); }},
        {"renown", [&] { setAttrs(player, {{PlayerAttr::mingwang_level, 2}}); }},
        {"military rank", [&] { legionOf(player)->members.at(player.role().id).military = 1; }},
    };
    for (const auto& [name, grow] : cases) {
        // Taken right before each change, so a case is measured on its own although the changes
        // add up. The check asks for a difference, not an increase, because taking off a piece is
        // one of the cases.
        const AttributeMap before = heroOf(player, *findHero(player, uid)).values.getAllAttr();
        grow();
        EXPECT_NE(heroOf(player, *findHero(player, uid)).values.getAllAttr(), before) << name;
    }
}

TEST_F(ServerTest, BondStrengthensHeroesInSameLineUp) {
    google::protobuf::RepeatedField<int64_t> cards;
    cards.Add(7001);  // 关羽
    const double alone = sideOf(player, cards).heroes[0].values.getAttr(AttrType::kBothAttAddRatio);
    cards.Add(7008);  // 诸葛亮
    EXPECT_GT(sideOf(player, cards).heroes[0].values.getAttr(AttrType::kBothAttAddRatio), alone);
    // This bond of 吕布 needs two heroes of gold or pink quality.
    for (const int quality : {Quality::kRed, Quality::kYellow}) {
        // Built by hand, because the quality of the second hero has to vary. The bonus is added by
        // a direct call, without the steps of sideOf. It is 0 with a partner of kRed and 0.15 with
        // one of kYellow.
        FightSide side{.heroes = {{.heroId = 10151, .pos = 1, .quality = Quality::kGold},
                                  {.heroId = 10001, .pos = 2, .quality = quality}}};
        addTeamBonuses(player, side);
        EXPECT_EQ(side.heroes[0].values.getStored(AttrType::kBothAttAddRatio), quality == Quality::kRed ? 0 : 0.15);
    }
}

// The weakest of the three pieces decides.
TEST_F(ServerTest, EquipmentBonusRequiresLordLevelAndAllPieces) {
    const int64_t uid = heroesOf(player)[0].id();
    // The two lists belong together by index, so both have to be cleared, and both are extended
    // together below.
    changeHero(player, uid, [](msg::msghero& hero) {
        hero.clear_equips_pos();
        hero.clear_equips_id();
    });
    // The difference between the levels 29 and 30 isolates the bonus from the attack of the pieces
    // themselves, which is contained in both values.
    const auto attackAt = [&](int level) {
        command("level " + std::to_string(level));
        return heroOf(player, *findHero(player, uid)).values.getStored(AttrType::kPhyAttack);
    };
    int pos = 0;
    // The piece with the lowest strength, 3, stands in the middle, so a result based on the first,
    // last or strongest piece would be noticed. The missing bonus is checked with none, one and
    // two pieces.
    for (const auto& [type, strength] : {std::pair(32001, 9), {30002, 3}, {38001, 10}}) {
        EXPECT_EQ(attackAt(30) - attackAt(29), 0) << "a piece is missing";
        giveItems(player, {{type, 1}});
        const int64_t piece = uidOf(player, type);
        changeItem(player, piece, [strength](msg::msgbagitem& item) { item.set_strength_level(strength); });
        changeHero(player, uid, [&](msg::msghero& hero) {
            hero.add_equips_pos(++pos);
            hero.add_equips_id(piece);
        });
    }
    EXPECT_NEAR(attackAt(30) - attackAt(29), 80, 1e-9);
}

TEST_F(ServerTest, FightReportContainsTroopTypeAndPhase) {
    command("troop 10001 2 5 0");
    google::protobuf::RepeatedField<int64_t> cards;
    cards.Add(7001);
    const msg::MSGFightCardResult card = fight(sideOf(player, cards), lineUp(0, {10179}, 5)).attack().card_list(0);
    EXPECT_EQ(card.force_type(), 2);
    EXPECT_EQ(card.force_type_level(), 5);
}

// Fights against a boss end after some rounds. In the expedition, the next fight begins with the soldiers that are
// left.
TEST_F(ServerTest, NextFightBeginsWithRemainingSoldiers) {
    FightSide attacker = lineUp(1, {10001, 10004}, 30), boss = lineUp(0, {10179}, 30);
    // Gives the boss enough soldiers to survive six rounds. Ending that way counts as a defeat of
    // the attacker, although the boss has lost soldiers.
    boss.heroes[0].men = 50;
    const msg::MSGReport report = fight(attacker, boss, {.rounds = 6});
    EXPECT_EQ(report.fight_size(), 6);
    EXPECT_EQ(report.state(), 2);
    EXPECT_LT(report.defence().force_num_result(), report.defence().force_num_init());

    double left = 0;
    // Contains the remaining part of each hero's maximum by hero id. With the maximum it leads
    // back to the soldiers in the report, and as the new share it sets the start of the next
    // fight.
    const std::map<int, double> shares = sharesLeft(report, attacker);
    ASSERT_EQ(shares.size(), 2u);
    for (FightHero& hero : attacker.heroes) {
        hero.share = shares.at(hero.heroId);
        left += hero.share * static_cast<double>(hero.maxSoldiers());
    }
    EXPECT_NEAR(left, static_cast<double>(report.attack().force_num_result()), 1);
    // The tolerance is larger than above, because the soldiers of two heroes are rounded again.
    EXPECT_NEAR(static_cast<double>(fight(attacker, boss).attack().force_num_init()), left, 2);
    attacker.heroes[0].share = 0;  // a defeated hero doesn't take part
    EXPECT_EQ(fight(attacker, boss).attack().card_list_size(), 1);
}

TEST_F(ServerTest, LearnedSkillsAreUsedInFights) {
    FightSide attacker = lineUp(1, {10001}, 30), defender = lineUp(2, {10179}, 30);
    // Makes the defender last long enough for several casts.
    defender.heroes[0].men = 20;
    attacker.heroes[0].skills = {1004};
    const msg::MSGReport report = fight(attacker, defender);
    std::map<int64_t, int> cast;  // 1 is the ordinary attack
    for (const auto& round : report.fight()) {
        // Adds 1 for actions of this hero and 0 for those of the opponent, whose skills must not
        // be counted.
        for (const auto& action : round.action_list()) cast[action.skill_id()] += action.card_type() == 10001;
    }
    EXPECT_GT(cast[1001], 0);
    EXPECT_GT(cast[1004], 0);
    // With three casts of one skill and two of the other, at least ten ordinary attacks are
    // needed.
    EXPECT_GE(cast[1], 2 * (cast[1001] + cast[1004])) << "each skill costs the anger of two attacks";
}
