/*
 * Tests the effects of buffs on three troops without a fight around them. put() builds a
 * configuration row, creates the buff for the first troop and applies it at once; the tests then
 * call enterAttack() for each turn or hitted() for a hit and read the attributes. The second troop
 * is the attacker or healer, and all three are linked as hitters for the chains.
 */
#include "Skill/BuffBase.h"

#include <gtest/gtest.h>

#include <algorithm>

using namespace AttrType;

namespace {

class BuffBaseTest : public testing::Test {
protected:
    void SetUp() override {
        for (BuffCarrier& carrier : troops)
            carrier.getAttribute().setAllAttr({{kHp, 1000}, {kMaxHp, 2000}, {kPhyAttack, 1000}});
    }
    std::shared_ptr<BuffBase> put(BuffKind kind, int rounds, double percent = 0, int isBuff = 0) {
        // Each row is allocated separately, so references to earlier rows stay valid when the
        // vector grows.
        BuffConfig& row = *rows.emplace_back(std::make_unique<BuffConfig>());
        row.id = static_cast<int>(kind);
        row.type = kind;
        row.last_round_num = rounds;
        row.percent = percent;
        row.is_buff = isBuff;
        const auto buff = BuffBase::create(row, {.receiver = first,
                                                 .attacker = &troops[1].getAttribute(),
                                                 .totalDamage = 10,
                                                 .hitters = {&troops[0], &troops[1], &troops[2]}});
        buff->work();
        return buff;
    }
    double get(int attrId, size_t of = 0) { return troops[of].getAttribute().getAttr(attrId); }

    std::vector<std::unique_ptr<BuffConfig>> rows;
    BuffCarrier troops[3];
    BuffCarrier& first = troops[0];
};

}  // namespace

TEST_F(BuffBaseTest, StunAndSilenceLastForTheirTurnsAndAddUp) {
    put(BuffKind::kDizziness, 2);
    put(BuffKind::kSilence, 4);
    put(BuffKind::kDizziness, 1);  // the same buff again extends the first one
    // The attribute counts blocking buffs: one for the stun, one for the silence. The repeated
    // stun adds its turn to the first (2 + 1 = 3) instead of counting again.
    EXPECT_EQ(get(kIsCanCastSkill), 2);
    first.enterAttack();
    first.enterAttack();
    EXPECT_EQ(get(kIsCanCastSkill), 2);
    first.enterAttack();
    EXPECT_EQ(get(kIsCanCastSkill), 1);
    EXPECT_EQ(get(kIsCanCommonAttack), 0);
    first.enterAttack();
    EXPECT_EQ(get(kIsCanCastSkill), 0);
    EXPECT_TRUE(first.getBuffs().empty());
}

TEST_F(BuffBaseTest, StoppedBuffIsRevertedOnce) {
    const auto armour = put(BuffKind::kBardArmor, 9, 0.3, 1);
    const auto wound = put(BuffKind::kSunderArmor, 9, 0.1);
    put(BuffKind::kDragonScales, 9, 0.5, 2);  // neither a helpful nor a harmful buff
    // 0.3 from the armour minus 0.1 from the wound.
    EXPECT_DOUBLE_EQ(get(kPhyDamageReduceRatio), 0.2);
    put(BuffKind::kPurificate, 0);
    EXPECT_DOUBLE_EQ(get(kPhyDamageReduceRatio), 0.3);
    // The wound was already removed by the purification. Reverting it again would raise the value
    // to 0.4.
    wound->stop();
    put(BuffKind::kToDisperse, 0);
    first.removeBuff(armour->getId());
    EXPECT_DOUBLE_EQ(get(kPhyDamageReduceRatio), 0);
    EXPECT_EQ(first.getBuffs().size(), 1u);
}

TEST_F(BuffBaseTest, BuffsBurnHealAndReduceAnger) {
    troops[1].getAttribute().setAttr(kPhyAttack, 2000);  // the healer; a burning troop uses its own attack
    put(BuffKind::kCalcination, 2, 0.1);
    first.enterAttack();
    first.enterAttack();
    first.enterAttack();
    // Burning takes 1000 * 0.1 = 100 in each of two turns; the third turn comes after its end.
    EXPECT_EQ(get(kHp), 800);
    troops[1].getAttribute().setAttr(kHpAddRatio, 0.5);
    put(BuffKind::kTreatment, 0, 0.2);
    // 2000 * 0.2 = 400 from the healer's attack, times 1.5 for the healer's ratio, gives 600.
    EXPECT_EQ(get(kHp), 1400);
    put(BuffKind::kWeakenAnger, 0, -0.2);
    EXPECT_EQ(get(kAngerValue), -2);
}

TEST_F(BuffBaseTest, ChainedTroopsShareDamage) {
    struct Case {
        BuffKind kind;
        double own, others;
    };
    for (const Case& c : {Case{BuffKind::kSpiritChain, 100, 100}, Case{BuffKind::kIronChain, 300, 300}}) {
        const auto chain = put(c.kind, 1);
        // The damage of the previous case is still stored and has to be cleared.
        for (BuffCarrier& carrier : troops) {
            carrier.getAttribute().setAttr(kPhyDamageValue, 0);
            carrier.getAttribute().setAttr(kMagicDamageValue, 0);
        }
        first.getAttribute().setAttr(kPhyDamageValue, 300);
        first.getAttribute().setAttr(kMagicDamageValue, 600);
        first.hitted();
        // The spirit chain divides the damage by three, 300 to 100 and 600 to 200. The iron chain
        // passes on the full amount and leaves the first troop's own damage as it is.
        EXPECT_EQ(get(kMagicDamageValue, 1), 2 * c.others);
        EXPECT_EQ(get(kPhyDamageValue), c.own);
        EXPECT_EQ(get(kPhyDamageValue, 1), c.others);
        EXPECT_EQ(get(kPhyDamageValue, 2), c.others);
        // A dead troop leaves the chain, so the next hit must not change its damage.
        first.troopsDead(troops[2]);
        first.hitted();
        EXPECT_EQ(get(kPhyDamageValue, 2), c.others);
        // Otherwise both chains would act on the hits of the next case.
        chain->stop();
    }
}
