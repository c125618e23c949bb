/*
 * Checks how AttributeHelper keeps a fighter's attributes and computes combat results from them.
 * Values are stored raw: setAttr, addAttr and reduceAttr change them and carry base stats over
 * into attack and defence, while ratios and limits take effect when getAttr reads a value. Damage,
 * dodge and critical hits are tested on top of this, and the last test makes sure that unknown ids
 * change nothing.
 */
#include "shared/battle/AttributeHelper.h"

#include "support/GameTest.h"

using namespace AttrType;

TEST(AttributeHelperTest, BaseStatsRaiseAttackAndDefence) {
    AttributeHelper attr;
    attr.setAttr(kPowerGrowValue, 5);
    attr.setAttr(kPower, 10);
    EXPECT_EQ(attr.getAttr(kPower), 15);
    EXPECT_EQ(attr.getStored(kPhyAttack), 15 * AttributeHelper::kPowerToAttackRatio);

    attr.addAttr(kPhyAttack, 100);
    attr.addAttr(kPower, 2);
    // Power is now 5 + 10 + 2 = 17. The direct 100 is kept apart from the share derived from
    // power, so it survives later changes of power.
    EXPECT_EQ(attr.getStored(kPhyAttack), 17 * AttributeHelper::kPowerToAttackRatio + 100);
    attr.reduceAttr(kPower, 2);
    attr.reduceAttr(kPowerGrowValue, 5);
    EXPECT_EQ(attr.getStored(kPhyAttack), 10 * AttributeHelper::kPowerToAttackRatio + 100);
    attr.setAttr(kPower, 10);  // setAttr() also removes the direct bonus on kPhyAttack
    EXPECT_EQ(attr.getStored(kPhyAttack), 10 * AttributeHelper::kPowerToAttackRatio);

    attr.addAttr(kIntelligence, 3);
    EXPECT_EQ(attr.getAttr(kMagicAttack), 3 * AttributeHelper::kIntelligenceToAttackRatio);
    EXPECT_EQ(attr.getAttr(kMagicDefence), 3 * AttributeHelper::kIntelligenceToDefenceRatio);
}

TEST(AttributeHelperTest, RatiosAndCapsApplyOnlyWhenAttributeIsRead) {
    AttributeHelper attr;
    attr.setAllAttr({{kMaxHp, 1000}, {kMaxHpRatio, 0.2}, {kDodge, 0.75}, {kCritRatio, 1.5}, {19, 4}});
    attr.setAllAttr({{kPhyAttack, 100}, {kPhyAttAddRatio, 0.1}, {kBothAttAddRatio, 0.2}});
    EXPECT_DOUBLE_EQ(attr.getAttr(kMaxHp), 1200);
    // The two ratios are added before multiplying: 100 * (1 + 0.1 + 0.2) = 130, not 100 * 1.1 *
    // 1.2 = 132.
    EXPECT_DOUBLE_EQ(attr.getAttr(kPhyAttack), 130);
    EXPECT_EQ(attr.getAttr(kDodge), 0.6);
    EXPECT_EQ(attr.getAllAttr().at(kDodge), 0.75);
    EXPECT_EQ(attr.getAttr(kCritRatio), 1);
    EXPECT_EQ(attr.getAttr(19), 0);

    EXPECT_EQ(attr.addAttr(kHp, 1200), 1000);  // no more than the stored maximum
    // The result is the new value, 1000 - 1500 = -500; it isn't cut off at zero here.
    EXPECT_EQ(attr.reduceAttr(kHp, 1500), -500);
}

TEST(AttributeHelperTest, DamageIsAtLeastTenthOfAttack) {
    AttributeHelper attack, defence;
    attack.setAllAttr({{kPhyAttack, 100}, {kMagicAttack, 100}});
    defence.setAllAttr({{kPhyDefence, 150}, {kMagicDefence, 40}});
    EXPECT_DOUBLE_EQ(attack.caculatePhyDamage(defence), 10);
    EXPECT_DOUBLE_EQ(attack.caculateMagicDamage(defence), 60);
    defence.addAttr(kBothDamageReduceRatio, 2);
    // The reduction has a floor as well: a ratio of 2 still leaves a tenth, so 10 becomes 1 and 60
    // becomes 6.
    EXPECT_DOUBLE_EQ(attack.caculatePhyDamage(defence), 1);
    EXPECT_DOUBLE_EQ(attack.caculateMagicDamage(defence), 6);
}

TEST(AttributeHelperTest, SkillIsBlockedUntilAllBlockingEffectsEnd) {
    AttributeHelper attr;
    EXPECT_TRUE(attr.IsCanCastSkill());
    attr.addAttr(kIsCanCastSkill, 1);
    attr.addAttr(kIsCanCastSkill, 1);
    attr.reduceAttr(kIsCanCastSkill, 1);
    EXPECT_FALSE(attr.IsCanCastSkill());
    attr.reduceAttr(kIsCanCastSkill, 1);
    EXPECT_TRUE(attr.IsCanCastSkill());
}

TEST(AttributeHelperTest, DodgeChanceIsCapped) {
    AttributeHelper attr;
    const auto count = [&attr] {
        int dodged = 0;
        for (int i = 0; i < 20000; ++i) dodged += attr.checkDodge();
        return dodged;
    };
    EXPECT_EQ(count(), 0);
    attr.setAttr(kDodge, 5);
    // The stored 5 counts as 0.6, so 20000 * 0.6 = 12000 dodges are expected. The tolerance of 600
    // is more than eight standard deviations, so chance alone practically never fails the test.
    EXPECT_NEAR(count(), 12000, 600);
    attr.setAttr(kCritRatio, 1);
    for (int i = 0; i < 1000; ++i) ASSERT_TRUE(attr.checkCrit());
}

TEST_F(GameTest, UnknownAttributeIsLoggedAndIgnored) {
    auto& errors = expectErrors();
    AttributeHelper attr;
    attr.addAttr(19, 5);
    attr.setAttr(311, 5);
    ASSERT_EQ(errors.size(), 2u);
    EXPECT_NE(errors[0].find("have not the attrId:19"), std::string::npos);
    EXPECT_EQ(attr.getAllAttr(), AttributeHelper().getAllAttr());
}
