/*
 * Checks the rules by which heroes grow, mostly on Hero objects and without dialogs: attributes
 * from levels, stars, bonuses, items and deputies, the conditions for each step, and what a reset
 * returns. Heroes come from hero(), which also works for heroes the player doesn't own, or from
 * server messages. Most tests read an attribute, make one change and compare the difference with a
 * table row or a worked number, so the basic values of a hero may change without breaking them.
 * Where a hero wears items, the message for the bag is pushed before the one for the hero.
 */
#include "Equip/EquipManager.h"
#include "Hero/HeroDisplay.h"
#include "Skills/PsvSkillSolt.h"
#include "Treasures/FabaoManager.h"
#include "shared/battle/AttrType.h"
#include "shared/heroes/FightPower.h"
#include "support/HeroTest.h"

using namespace AttrType;

namespace {
class HeroGrowthTest : public HeroTest {};
// A check without an error has a null pointer here. EXPECT_STREQ treats null and "" as different,
// so success is turned into "".
const char* errorOf(const HeroCheck& check) { return check.error ? check.error : ""; }
}  // namespace

TEST_F(HeroGrowthTest, FightPowerWeightsEachAttribute) {
    const AttributeMap attrs{{kPhyAttack, 100},
                             {kCritRatio, 0.1},
                             {kBurstBonus, 0.5},
                             {kPhyDamageAddRatio, 0.1},
                             {kBothDamageAddRatio, 0.05},
                             {kAdditionalPhyDamage, 20},
                             {kAdditionalPhyDamageAddRatio, 0.5},
                             {kMagicAttack, 50},
                             {kPhyDefence, 40},
                             {kPhyDamageReduceRatio, 0.1},
                             {kMagicDefence, 30},
                             {kMaxHp, 1000},
                             {kDodge, 0.1},
                             {kPenetrate, 0.1},
                             {kFirst, 50}};
    // Attributes that the map lacks count as 0, so the sum depends on the listed ones alone.
    const auto value = [&attrs](int id) { return attrs.contains(id) ? attrs.at(id) : 0; };
    // The second argument is the factor for the stratagem attack. Before the last factor of 1.1
    // the power is 851.2625. The simpler formula below reaches 740.55, because it uses 1 for that
    // factor and leaves out kBurstBonus.
    EXPECT_NEAR(fightPowerOf(value, 1.5) * 1.1, 936.38875, 1e-9);
    EXPECT_EQ(fightPowerOf([](int) { return 0.0; }), 0);
    // getAttrKeyFightPower() ignores bonuses for the damage of critical hits. Its factor for the stratagem attack is 1.
    EXPECT_NEAR(HeroManager::getAttrKeyFightPower(attrs), (154.9 + 51.65 + 44 + 30 + 460) * 1.1, 1e-9);
}

TEST_F(HeroGrowthTest, LevelsStarsAndQualityAddAttributesFromTables) {
    Hero& guan = hero(kGuanYu);
    EXPECT_FALSE(guan.isGot());
    EXPECT_EQ(guan.getLevel(), 1);
    const HeroConfig& row = guan.getConfig();
    const double factor = guan.getQualityStarConfig()->grow_factor;
    // Level 1 already contains one step of growth, so level n has the basic value plus n steps.
    EXPECT_NEAR(guan.getAttr(kPower), row.power + row.power_growth * factor, 1e-9);
    EXPECT_EQ(guan.getAttr(kAngerValue), row.anger);

    guan.upgradeLevel(11);
    // getBackupAttr() keeps the values from before the upgrade. From level 1 to 11 there are 10
    // steps of growth.
    EXPECT_NEAR(guan.getAttr(kPower) - guan.getBackupAttr().power, 10 * row.power_growth * factor, 1e-9);
    EXPECT_EQ(guan.getBackupAttr().level, 1);

    // The first star adds its bonus. The extra attributes grow with each phase, also if several phases come at once.
    guan.upgradeStar(4);
    // The difference between the stored and the original value is what stars and phases add. It is
    // taken at starLv 4, so that the jump to 6 crosses the first star.
    const double before = guan.getAttribute().getStored(kPower) - guan.getOriginalAttr(kPower);
    guan.upgradeStar(6);
    // starLv counts phases, five to a star: 6 is star 1 with phase 1, and 25 is star 5 with phase
    // 0.
    EXPECT_EQ(guan.getStarLv(), 1);
    EXPECT_EQ(guan.getPhase(), 1);
    // The key of a row is quality * 1000 + starLv, so 7006 is quality 7 with starLv 6. The share
    // of the extra attribute is the difference between the two rows, not the sum of all rows
    // passed.
    const double extra = row.extra_attribute[0] *
                         (QualityStarConfig::find(7006)->extra_ratio - QualityStarConfig::find(7004)->extra_ratio);
    EXPECT_NEAR(guan.getAttribute().getStored(kPower) - guan.getOriginalAttr(kPower) - before,
                extra + StarUpConfig::find(row.up_star[0])->value, 1e-9);
    guan.upgradeStar(25);
    EXPECT_EQ(guan.getStarLv(), 5);
    EXPECT_EQ(guan.getPhase(), 0);
    guan.upgradeQuality(8);
    // The new quality replaces the extra attribute by the one of row 8025. The bonus of the first
    // star must survive this, and must be there once.
    EXPECT_NEAR(
        guan.getAttribute().getStored(kPower) - guan.getOriginalAttr(kPower),
        row.extra_attribute[0] * QualityStarConfig::find(8025)->extra_ratio + StarUpConfig::find(row.up_star[0])->value,
        1e-9);
}

TEST_F(HeroGrowthTest, GrowthValuesApplyToLaterLevels) {
    Hero& guan = hero(kGuanYu);
    guan.upgradeLevel(40);
    guan.addAttr(kPowerGrowValue, 2);
    // The value counts for every level: 2 * 40 = 80, and 82 one level later. Taking it away must
    // also remove the share of the level gained in between, which is why the end result is 0.
    EXPECT_EQ(guan.getAttr(kPowerGrowValue), 80);
    guan.upgradeLevel(41);
    EXPECT_EQ(guan.getAttr(kPowerGrowValue), 82);
    guan.reduceAttr(kPowerGrowValue, 2);
    EXPECT_EQ(guan.getAttr(kPowerGrowValue), 0);
}

TEST_F(HeroGrowthTest, LevelUpgradeIsLimitedByLordLevelAndExperience) {
    push<msg::msgs10400>(card(kGuanYu, "level: 20"));
    // The hero has level 20, and one call grants at most ten levels. The first level costs 5800.
    // Twice that amount still buys one level, because the next one is dearer. A lord of level 23
    // allows 23 - 20 = 3 levels, however much experience there is.
    const struct {
        int lord;
        int64_t exp;
        const char* error;
        int levels;
    } cases[] = {
        {60, 100000, "", 10},
        {60, 20000, "", 3},
        {60, 11600, "", 1},
        {60, 5800, "", 1},
        {60, 5799, "exp_not_enough", 0},
        {23, 100000, "", 3},
        {20, 100000, "to_level_limit", 0},
    };
    for (const auto& c : cases) {
        SCOPED_TRACE(std::to_string(c.lord) + " " + std::to_string(c.exp));
        setLord(c.lord, c.exp);
        const Hero::LevelCheck check = hero(kGuanYu).canUpgradeTenLevel();
        EXPECT_STREQ(errorOf(check), c.error);
        EXPECT_EQ(check.levels, c.levels);
    }
    // kZhangFei exists as an object but isn't owned, and that is reported before level or
    // experience matter.
    EXPECT_STREQ(errorOf(hero(kZhangFei).canUpgradeTenLevel()), "have_no_hero");
}

TEST_F(HeroGrowthTest, BonusIsReplacedUnlessSourceOnlyAdds) {
    Hero& guan = hero(kGuanYu);
    const double power = guan.getAttr(kPower);
    // The three sources share this map through a reference, so a test step changes it and calls
    // update(). It is declared before them and therefore outlives them.
    AttributeMap given;
    const auto give = [&given](const Hero&) { return given; };
    const HeroSource legion({.give = give}), kingWay({.give = give, .onlyAdds = true}),
        treasure({.give = give, .isPersonal = true});
    const auto powerWith = [&](const HeroSource& source, const AttributeMap& attrs) {
        given = attrs;
        heroes().update(source);
        return guan.getAttr(kPower) - power;
    };
    EXPECT_NEAR(powerWith(legion, {{kPower, 10}}), 10, 1e-9);
    // The new 15 takes the place of the earlier 10; if the two were added, the result would be 25.
    EXPECT_NEAR(powerWith(legion, {{kPower, 15}, {kIntelligence, 10}}), 15, 1e-9);
    EXPECT_NEAR(powerWith(legion, {}), 0, 1e-9);
    EXPECT_NEAR(powerWith(kingWay, {{kPower, 10}}), 10, 1e-9);
    // A source with onlyAdds keeps what it once gave, even when it now returns nothing.
    EXPECT_NEAR(powerWith(kingWay, {}), 10, 1e-9);
    // HeroManager::update() applies personal sources only to heroes that the player owns.
    EXPECT_NEAR(powerWith(treasure, {{kPower, 5}}), 10, 1e-9);
}

TEST_F(HeroGrowthTest, TroopBonusAppliesOnlyToLedTroopType) {
    Hero& guan = hero(kGuanYu);
    int taught = 0;
    // The bonus is the id of the troop type times `taught`, so the result shows which type was
    // used: 3 * 10 = 30 for archers and 2 * 10 = 20 for cavalry.
    const HeroSource academy(
        {.give = [&taught](const Hero& one) { return AttributeMap{{kPower, one.getCurSoilder()->getId() * taught}}; },
         .isForTroops = true});
    const auto fromAcademy = [&](int type) {
        guan.setCurSoilder(type);
        // An update with 0 first removes the bonus left by the previous call. Otherwise `without`
        // would already contain it.
        taught = 0;
        heroes().update(academy);
        const double without = guan.getAttr(kPower);
        taught = 10;
        heroes().update(academy);
        return guan.getAttr(kPower) - without;
    };
    EXPECT_NEAR(fromAcademy(SoilderType::kArcher), 30, 1e-9);
    EXPECT_NEAR(fromAcademy(SoilderType::kCavalry), 20, 1e-9);
    // With type 0 the hero leads no troops and gets nothing.
    EXPECT_EQ(fromAcademy(0), 0);
}

TEST_F(HeroGrowthTest, MasterBonusDependsOnAllThreePieces) {
    std::string bag;
    // The bonus for strengthening follows the weakest of the three pieces: 8 for pieces 1 to 3,
    // and 11 for pieces 4 to 6.
    const int strengths[] = {10, 8, 9, 12, 15, 11};
    // The first piece has 20 washed stars, the second one 25.
    const auto washed = [](int uid) -> std::string {
        const std::string twenty = " wash_attribute { index: 1 wash_id: 30 } wash_attribute { index: 2 wash_id: 30 }";
        return uid == 1 ? twenty : uid == 2 ? twenty + " wash_attribute { index: 3 wash_id: 25 }" : "";
    };
    for (int i = 0; i < 6; ++i)
        bag += "bag_item_list { id: " + std::to_string(i + 1) +
               " type_id: 30001 num: 1 strength_level: " + std::to_string(strengths[i]) + washed(i + 1) + " } ";
    push<msg::msgs10600>(bag);
    Hero& guan = hero(kGuanYu);
    const auto wearing = [&](int lord, std::array<int64_t, 3> uids) {
        // The slots are emptied before the lord's level changes, so that the pieces are put on,
        // and their bonuses worked out, under the new level.
        guan.setEquip({});
        setLord(lord);
        guan.setEquip(uids);
        // The first value shows the bonus for washing, the second the one for strengthening. The
        // pieces themselves don't change either of them.
        return std::pair(guan.getAttr(kPhyDamageReduceRatio), guan.getAttribute().getStored(kMagicAttack));
    };
    const double magic = wearing(30, {}).second;
    const auto all = wearing(30, {1, 2, 3});
    EXPECT_EQ(all.first, 0.05);  // the bonus for 45 washed stars
    EXPECT_EQ(all.second - magic, ReinforcementImpactConfig::findBand(8)->Attribute2.second);
    // Pieces 1 and 2 already hold all 20 + 25 = 45 washed stars, so the bonus for washing stays.
    EXPECT_EQ(wearing(30, {1, 2, 0}), std::pair(0.05, magic));  // an empty slot ends only the bonus for strengthening
    // Both bonuses need a lord of level 30.
    EXPECT_EQ(wearing(29, {1, 2, 3}), std::pair(0.0, magic));
    // The next check makes sense only while the table has no band for 11.
    ASSERT_EQ(ReinforcementImpactConfig::findBand(11), nullptr);
    // There is no bonus for strengthening 11, and the one for 10 isn't used instead.
    EXPECT_EQ(wearing(30, {4, 5, 6}), std::pair(0.0, magic));
    EXPECT_EQ(AffinationImpactConfig::findBand(29), nullptr);
    EXPECT_EQ(AffinationImpactConfig::findBand(120)->id, 5);
    guan.setEquip({99, 0, 0});  // this piece isn't in the bag
    // An unknown id leaves the slot empty, so no hero refers to a piece that can't be found.
    EXPECT_EQ(guan.getEquipUid(1), 0);
}

TEST_F(HeroGrowthTest, WornItemsAreNotListedAsFree) {
    push<msg::msgs10600>("bag_item_list { id: 1 type_id: 30001 num: 1 } bag_item_list { id: 5 type_id: 71001 num: 1 }");
    push<msg::msgs10400>(card(kGuanYu));
    Hero& guan = hero(kGuanYu);
    const auto inTheBag = [] {
        return std::pair(EquipManager::instance().getEquipItemList().size(),
                         FabaoManager::instance().getAllUnequippedFabaoItemList().size());
    };
    guan.equipFabao(FabaoPos::kFirst, 5);
    // Read after the treasure and before the equipment, so that the difference below belongs to
    // the equipment alone.
    const double attack = guan.getAttribute().getStored(kPhyAttack);
    guan.setEquip({1, 0, 0});
    EXPECT_EQ(inTheBag(), std::pair(0ul, 0ul));
    // A copy of the hero doesn't change who wears the items.
    Hero::create({.heroId = kZhangFei})->setHeroInfo(guan.getInfo());
    EXPECT_EQ(EquipManager::instance().getEquip(1)->getHeroUid(), uidOf(kGuanYu));

    // The piece changes while it is worn. The hero must take over the new strength without putting
    // it on again.
    push<msg::msgs10601>("bag_item_list { id: 1 type_id: 30001 num: 1 strength_level: 2 equip_card_id: " +
                         std::to_string(uidOf(kGuanYu)) + " }");
    EXPECT_NEAR(guan.getAttribute().getStored(kPhyAttack) - attack, 165, 1e-9);
    guan.setEquip({});
    guan.equipFabao(FabaoPos::kFirst, 0);
    EXPECT_EQ(inTheBag(), std::pair(1ul, 1ul));
}

TEST_F(HeroGrowthTest, TreasureLevelUpdatesAttributesOfWearer) {
    // The text ends inside the item on purpose: each message below adds the data of the treasure
    // and the closing bracket.
    const std::string worn =
        "bag_item_list { id: 5 type_id: 71001 num: 1 equip_card_id: " + std::to_string(uidOf(kGuanYu));
    push<msg::msgs10600>(worn + " msg_magic_weapon_info { level: 1 refine_level: 1 star: 2 } }");
    push<msg::msgs10400>(card(kGuanYu));
    Hero& guan = hero(kGuanYu);
    const auto life = [&guan] { return guan.getAttribute().getStored(kMaxHp); };
    // The item already names its wearer, but the hero gets the treasure only with the message
    // msgs10407, so this is his life without it.
    const double bare = life();
    const int64_t power = guan.getFightPower();
    push<msg::msgs10407>(card(kGuanYu, "magic_weapon_id: 5"));
    // The first number depends on the level of the treasure. The second stays the same below,
    // where only the level rises.
    EXPECT_NEAR(life() - bare, 242.74 + 412.58, 1e-9);
    EXPECT_GT(guan.getFightPower(), power);
    push<msg::msgs10601>(worn + " msg_magic_weapon_info { level: 2 refine_level: 1 star: 2 } }");
    EXPECT_NEAR(life() - bare, 284.98 + 412.58, 1e-9);
    // The strongest power has to follow a change that reaches the hero through an item.
    EXPECT_EQ(heroes().getStrongestPower(), guan.getFightPower());
    guan.equipFabao(FabaoPos::kFirst, 0);
    EXPECT_NEAR(life(), bare, 1e-9);
    EXPECT_EQ(guan.getFightPower(), power);
}

TEST_F(HeroGrowthTest, InvalidGrowthRepliesAreIgnoredOrLimited) {
    push<msg::msgs10400>(card(kGuanYu, "level: 20 quality: 7 starLv: 5"));
    const Hero& guan = hero(kGuanYu);
    const int64_t power = guan.getFightPower();
    // The first reply names the hero but contains no new value, the second has a quality of 9.
    // Neither may change his power.
    reply<msg::msgs10401>(card(kGuanYu, "", "card"));
    reply<msg::msgs10403>(card(kGuanYu, "quality: 9", "card"));
    EXPECT_EQ(guan.getFightPower(), power);
    // starLv 99 is cut down to the highest star instead of being dropped, so the star becomes 5
    // and the power still rises.
    reply<msg::msgs10402>(card(kGuanYu, "starLv: 99", "card"));
    EXPECT_EQ(guan.getStarLv(), 5);
    EXPECT_GT(guan.getFightPower(), power);
}

TEST_F(HeroGrowthTest, DeputyStrengthensOnlyHisPrimaryHero) {
    setLord(60);
    // With starLv 15 both primary heroes have their two deputy positions open.
    push<msg::msgs10400>(card(kGuanYu, "level: 30 starLv: 15") + card(kZhangFei, "level: 30 starLv: 15") +
                         card(kGuanPing, "level: 20") + card(kCaoCao, "level: 20 quality: 4"));
    Hero &guan = hero(kGuanYu), &zhang = hero(kZhangFei), &ping = hero(kGuanPing);
    const double power = guan.getAttr(kPower);
    guan.setDeputy({kGuanPing, 0});
    EXPECT_EQ(ping.getPrimaryHero(), kGuanYu);
    EXPECT_TRUE(ping.isDeputy());
    // A deputy passes on 30% of his original value if he is recommended for the primary hero,
    // otherwise 10%.
    const double rate = guan.isRecommended(kGuanPing) ? 0.3 : 0.1;
    EXPECT_NEAR(guan.getAttr(kPower) - power, ping.getOriginalAttr(kPower) * rate, 1e-9);
    ping.upgradeLevel(25);
    // The deputy has grown after he was placed, and his primary hero must receive the higher share
    // at once.
    EXPECT_NEAR(guan.getAttr(kPower) - power, ping.getOriginalAttr(kPower) * rate, 1e-9);

    guan.setDeputy({0, kGuanPing});  // 关平 moves to the other position of the same hero
    EXPECT_EQ(ping.getPrimaryHero(), kGuanYu);
    zhang.setDeputy({kGuanPing, kCaoCao});  // 关平 now serves another hero
    // A hero serves in one position. Placing him elsewhere has to clear the old one, together with
    // its bonus.
    EXPECT_EQ(guan.getDeputyCount(), 0);
    EXPECT_NEAR(guan.getAttr(kPower), power, 1e-9);
    EXPECT_EQ(ping.getPrimaryHero(), kZhangFei);
    EXPECT_EQ(zhang.getLegionName(), "《张飞军团》");
    EXPECT_EQ(ping.getLegionName(), "《张飞军团》");
    // The reset of a deputy removes him from his primary hero, and the reset of a primary hero
    // sets his deputies free.
    ping.reset();
    EXPECT_FALSE(zhang.hasDeputy(kGuanPing));
    zhang.reset();
    EXPECT_EQ(hero(kCaoCao).getPrimaryHero(), 0);
    for (const auto& [id, one] : heroes().getAllHero()) one->check();
}

TEST_F(HeroGrowthTest, DeputyConditionsReturnTheirErrors) {
    setLord(60);
    // starLv 14 is one phase below the third star, which opens the second position.
    push<msg::msgs10400>(card(kGuanYu, "quality: 5 starLv: 14") + card(kZhangFei, "quality: 5") +
                         card(kLiuBei, "quality: 6") + card(kZhaoYun, "quality: 4") + card(kCaoCao, "quality: 4") +
                         card(kLuBu, "quality: 8") + card(kGuanPing, "quality: 4"));
    Hero& guan = hero(kGuanYu);
    EXPECT_STREQ(errorOf(guan.isUnlockAtDeputyPos(1)), "");
    EXPECT_STREQ(errorOf(guan.isUnlockAtDeputyPos(2)), "deputy_pos2_lock");
    guan.upgradeStar(15);
    EXPECT_STREQ(errorOf(guan.isUnlockAtDeputyPos(2)), "");
    EXPECT_STREQ(errorOf(hero(kLuBu).isUnlockAtDeputyPos(1)), "deputy_pos1_lock");

    hero(kZhaoYun).setState(HeroState::kInMarch);
    hero(kZhangFei).setDeputy({kCaoCao, 0});
    // The hero classes ask this function whether a hero is in a stage line-up. The test answers
    // yes for kGuanPing alone.
    heroes().answers().isInEmbattle = [](int heroId) { return heroId == kGuanPing; };
    // Each hero fails for one prepared reason. kGuanYu is asked about himself and counts as a
    // primary hero. kLiuBei has quality 6, above the 5 of kGuanYu.
    const std::pair<int, const char*> cases[] = {
        {kGuanYu, "have_be_primary"},     {kHuangZhong, "have_no_hero"}, {kZhaoYun, "in_march"},
        {kGuanPing, "in_stage_embattle"}, {kCaoCao, "have_be_deputy"},   {kZhangFei, "have_be_primary"},
        {kLiuBei, "quality_more_big"},
    };
    for (const auto& [id, error] : cases) EXPECT_STREQ(errorOf(guan.isCanAddDeputy(id)), error) << id;
    hero(kZhangFei).setDeputy({});
    // He has lost his deputy, and an equal quality of 5 is allowed.
    EXPECT_STREQ(errorOf(guan.isCanAddDeputy(kZhangFei)), "");
    // If no position is open, the error names the second one.
    EXPECT_STREQ(errorOf(hero(kLuBu).isCanAddDeputy(kZhangFei)), "deputy_pos2_lock");
    EXPECT_STREQ(errorOf(hero(kCaoCao).isUnlockAtDeputyPos(1)), "deputy_pos1_lock");
    guan.setDeputy({kCaoCao, 0});
    // Being a deputy is reported before the missing star.
    EXPECT_STREQ(errorOf(hero(kCaoCao).isUnlockAtDeputyPos(1)), "have_be_deputy");
}

TEST_F(HeroGrowthTest, HeroResetReturnsSpentItems) {
    setLord(60);
    push<msg::msgs10600>("bag_item_list { id: 1 type_id: 30001 num: 1 }");
    push<msg::msgs10400>(card(kLuBu,
                              "quality: 8 level: 3 starLv: 6 equips_pos: 1 equips_id: 1 magic_weapon_id: 5 "
                              "force_type: 1 force_type_list { type: 1 level: 2 point_list: 55 } "
                              "pos: 2 skill_id_list: 60035") +
                         card(kZhaoYun, "quality: 6 starLv: 6") + card(kGuanPing));
    // Adds one column over the rows for starLv 1 to 6, which are the steps that the hero has paid
    // for.
    const auto sum = [](int quality, auto column) {
        int64_t all = 0;
        for (int star = 1; star <= 6; ++star) all += (*QualityStarConfig::find(quality * 1000 + star)).*column;
        return all;
    };
    // The troop type has level 2 and 55 points: 50 filled the first level and 5 belong to the
    // second. For item 101 this gives 75000 + 100000 + 7500 = 182500, and for item 112 it gives
    // 100 + 100 + 15 = 215.
    const std::map<int, int64_t> wanted{{105, 850},
                                        {113, sum(8, &QualityStarConfig::stone_cost)},
                                        {kLuBu + 10000, sum(8, &QualityStarConfig::debris_cost)},
                                        {101, 50 * 1500 + 100000 + 5 * 1500},
                                        {112, 50 * 2 + 100 + 5 * 3}};
    EXPECT_EQ(hero(kLuBu).getRebornReturn(), wanted);
    {
        // While this object exists, its items are part of the return: 850 + 50 = 900 for a known
        // item, and a new entry for 999.
        const RebornReturn runes([](const Hero&) { return std::map<int, int64_t>{{105, 50}, {999, 1}}; });
        EXPECT_EQ(hero(kLuBu).getRebornReturn().at(105), 900);
        EXPECT_EQ(hero(kLuBu).getRebornReturn().at(999), 1);
    }
    // At quality 6 the fragments come back as item 121, each worth exchange_count pieces.
    EXPECT_EQ(hero(kZhaoYun).getRebornReturn().at(121),
              sum(6, &QualityStarConfig::debris_cost) * UniversalConfig::find(12106)->exchange_count);
    EXPECT_TRUE(hero(kGuanPing).getTotalTrainCostList().empty());

    Hero& bu = hero(kLuBu);
    bu.getSoltByPos(2)->lock();
    bu.reset();
    EXPECT_EQ(std::tuple(bu.getLevel(), bu.getTotalPhase(), bu.getSoilder(1).getPhase()), std::tuple(1, 0, 1));
    // Hero::reset() leaves equipment and treasure on the hero; it is ResetPanel that refuses a
    // hero who wears equipment.
    EXPECT_EQ(std::tuple(bu.getEquipUid(1), bu.getFabaoUid()), std::tuple(1, 5));
    // The skill stays in its slot, but the lock on it is gone.
    EXPECT_EQ(bu.getSoltByPos(2)->getPsvSkillId(), 60035);
    EXPECT_EQ(bu.getPsvSlotLock(), 0);
    EXPECT_EQ(bu.getCurSoilder()->getId(), SoilderType::kShield);
}

TEST_F(HeroGrowthTest, AttributePointsBeginAboveLevel50) {
    push<msg::msgs10400>(card(kGuanYu, "level: 60 point_list: 3 point_list: 2 point_list: 1"));
    Hero& guan = hero(kGuanYu);
    // Level 60 gives 10 * 4 = 40 points, and 3 + 2 + 1 = 6 of them are used.
    EXPECT_EQ(guan.getLeftAttrPointCount(), 34);
    const double power = guan.getAttr(kPower);
    // The test adds a point in the client. The values from the server replace it.
    guan.addAttrPoint(kPower);
    EXPECT_EQ(guan.getLeftAttrPointCount(), 33);
    guan.updateAttrPoint({4, 2, 1, 0});
    // The hero had 3 points in power. The local point and the server's 4 are the same point, so
    // power rises by 1 and not by 2.
    EXPECT_NEAR(guan.getAttr(kPower), power + 1, 1e-9);
    guan.reset();
    EXPECT_EQ(guan.getAttrPointCount(), 0);
}

TEST_F(HeroGrowthTest, SkillSlotsHandleOpeningLockingAndReplacing) {
    setLord(60);
    push<msg::msgs10400>(card(kGuanYu,
                              "level: 35 starLv: 14 pos: 1 pos: 2 pos: 3 pos: 9 "
                              "skill_id_list: 60035 skill_id_list: 60036 skill_id_list: 0 skill_id_list: 60037") +
                         card(kZhangFei));
    const auto& reported = expectErrors();
    Hero& guan = hero(kGuanYu);
    // Of two skills of the same type only the better one counts. Its bonus grows with the hero's level.
    const double power = guan.getAttr(kPower);
    guan.updatePsvSolt({{2, 0}}, {});
    // Skill 60036 gives 1.0 per level and 60035 gives 0.5. Without the better one the weaker one
    // counts, so at level 35 the loss is 0.5 * 35 = 17.5.
    EXPECT_NEAR(power - guan.getAttr(kPower), (1.0 - 0.5) * 35, 1e-9);
    guan.updatePsvSolt({{2, 60036}}, {});

    // If two skills change places, the hero still has both.
    guan.updatePsvSolt({{1, 60036}, {2, 60035}}, {});
    EXPECT_TRUE(heroes().getPsvSkill(60035)->isHeroEquiped(guan.getUid()));
    EXPECT_TRUE(heroes().getPsvSkill(60036)->isHeroEquiped(guan.getUid()));
    guan.updatePsvSolt({{1, 60035}, {2, 60036}}, {});

    // The lock ends when the locked skill is replaced.
    guan.getSoltByPos(3)->lock();
    EXPECT_EQ(guan.getPsvSlotLock(), 0);  // the slot contains no skill
    guan.getSoltByPos(2)->lock();
    const auto other = guan.getSoltByPos(1)->hasLuckyLock();
    // Seen from slot 1, the lock is not here but in another slot of the hero.
    EXPECT_TRUE(!other.isHere && other.isAnywhere);
    guan.updatePsvSolt({{2, 60037}}, {});
    EXPECT_EQ(guan.getPsvSlotLock(), 0);
    EXPECT_EQ(heroes().getPsvSkill(60037)->getHeroCount(), 1);
    EXPECT_EQ(heroes().getPsvSkill(60036)->getHeroCount(), 0);
    guan.updatePsvSolt({{2, 4711}}, {});  // this skill doesn't exist
    // The slot stays open and becomes empty, so the skill that was there before doesn't remain
    // either.
    EXPECT_TRUE(guan.getSoltByPos(2)->isUnlock() && guan.getSoltByPos(2)->isEmpty());

    // Closes open slots without a skill. Slot 1 holds one and stays open, slot 3 is closed.
    guan.resetEmptyPsvSlot();
    EXPECT_TRUE(guan.getSoltByPos(1)->isUnlock());
    EXPECT_FALSE(guan.getSoltByPos(3)->isUnlock());
    EXPECT_EQ(*guan.getSoltByPos(4)->getLockReason(), "武将40级解锁");
    guan.upgradeLevel(40);
    EXPECT_EQ(guan.getSoltByPos(4)->getLockReason(), std::nullopt);
    // starLv 9 is still star 1, so the condition for stars blocks the slot although the level is
    // high enough.
    guan.upgradeStar(9);
    EXPECT_EQ(*guan.getSoltByPos(4)->getLockReason(), "武将二星解锁");

    // Opening a slot costs fragments of the hero, unless the table contains two other items.
    EXPECT_EQ(guan.getSoltByPos(2)->getUnlockCost().front().id, kGuanYu + 10000);
    EXPECT_EQ(guan.getSoltByPos(5)->getUnlockCost().front().id, 101);
    // The unknown skill 4711 has added no error of its own.
    EXPECT_EQ(reported.size(), 1u);  // for slot 9 in the hero's data
}

TEST_F(HeroGrowthTest, AwakeningIsIgnoredForHeroesWithoutStages) {
    Hero &guan = hero(kGuanYu), &ping = hero(kGuanPing);
    EXPECT_EQ(guan.getAwakeLevel(), 0);
    guan.updateAwakeInfo({.level = 2, .awake = false});
    // Stage 2 has begun but isn't finished, so the last finished stage counts: 2 - 1 = 1.
    EXPECT_EQ(guan.getAwakeLevel(), 1);
    EXPECT_EQ(guan.getSkillId(), guan.getConfig().skill_id);
    guan.updateAwakeInfo({.level = 3, .awake = true});
    EXPECT_EQ(guan.getAwakeLevel(), 3);
    EXPECT_EQ(guan.getSkillId(), guan.getAwakenSkillId());
    ping.updateAwakeInfo({.level = 3, .awake = true});
    EXPECT_EQ(ping.getAwakeLevel(), 0);
}

TEST_F(HeroGrowthTest, AttributeTextsUseWholeNumbersOrPercentages) {
    const auto text = [](int id, double amount, bool isExact = false) {
        const AttrText attr = getAttrStr(id, amount, isExact);
        return attr.name + attr.value;
    };
    EXPECT_EQ(text(kPower, 120), "武力+120");
    // The fraction is cut off, not rounded.
    EXPECT_EQ(text(kPower, 26.75), "武力+26");
    // In binary 0.29 * 100 is slightly less than 29, so simply cutting it off would show 28%.
    EXPECT_EQ(text(kBothDamageAddRatio, 0.29), "伤害加成+29%");
    EXPECT_EQ(text(kBothDamageAddRatio, 0.125, true), "伤害加成+12.50%");
    const auto anchor = create<Node>();
    createAttrEffect(anchor.get(), 3, 31, 5);
    EXPECT_EQ(anchor->getChildren().size(), 5u);
    createAttrEffect(anchor.get(), 2);
    // A second call replaces the earlier effect. If it added to it, there would be 5 + 2 = 7
    // children.
    EXPECT_EQ(anchor->getChildren().size(), 2u);
}
