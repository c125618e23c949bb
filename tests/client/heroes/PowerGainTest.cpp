/*
 * Measures a hero's fight power before and after a real step and compares the difference with the
 * value predicted for that step. The steps run in sequence on one hero, so each case starts from
 * what the previous one left behind.
 */
#include "Hero/PowerGain.h"

#include "support/HeroTest.h"

using namespace AttrType;

// PowerGain predicts the change of fight power correctly and doesn't change the hero.
TEST_F(HeroTest, PredictedPowerGainMatchesRealGain) {
    setLord(80);
    own(card(kGuanYu, "level: 70 quality: 7") + card(kLiuBei, "level: 60"));
    // The ids 1, 2 and 3 are the ones the steps below pass to updateTactics and equipFabao.
    push<msg::msgs10600>(
        "bag_item_list { id: 1 type_id: 201401 num: 1 } bag_item_list { id: 2 type_id: 202401 num: 1 } "
        "bag_item_list { id: 3 type_id: 71001 num: 1 msg_magic_weapon_info { level: 5 } }");
    Hero& guanYu = hero(kGuanYu);
    const AttributeMap gift{{kPower, 30}, {kDfsGrowValue, 0.5}, {kMaxHpRatio, 0.045}}, other{{kMaxHp, 500}};
    const struct {
        const char* what;
        std::function<void(Hero&)> step;
    } cases[] = {
        {"levels", [](Hero& him) { him.upgradeLevel(80); }},
        {"a treasure", [](Hero& him) { him.equipFabao(FabaoPos::kFirst, 3); }},
        {"tactics items whose suit strengthens his country", [](Hero& him) { him.updateTactics({.items = {1, 2}}); }},
        {"tactics items without a suit", [](Hero& him) { him.updateTactics({.items = {1}}); }},
        {"a bonus for all heroes", [&gift](Hero& him) { him.addAttrs(gift); }},
    };
    for (const auto& c : cases) {
        SCOPED_TRACE(c.what);
        const double before = guanYu.updateFightPower(), gain = PowerGain::of(guanYu, c.step);
        EXPECT_EQ(guanYu.updateFightPower(), before);
        c.step(guanYu);
        EXPECT_NEAR(guanYu.updateFightPower() - before, gain, 1e-3);
        // A step without effect would have gain 0 on both sides and match, so a visible change is
        // required.
        EXPECT_GT(std::abs(gain), 1);
    }
    // The last case left gift on the hero, so it can be taken away here while other is added.
    const double before = guanYu.updateFightPower(), gain = PowerGain::of(guanYu, gift, other);
    guanYu.reduceAttrs(gift);
    guanYu.addAttrs(other);
    EXPECT_NEAR(guanYu.updateFightPower() - before, gain, 0.1);
}
