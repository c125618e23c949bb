/*
 * Puts seven heroes through random sequences of changes and checks that the totals they keep up to
 * date don't drift from their state. step() makes one random change and returns its description.
 * compare() then builds a second hero from each hero's info and compares attributes and fight
 * power. The bonuses from outside a hero are in m_bonuses, which both the running heroes and the
 * fresh ones read through the handlers that SetUp() installs. The seed and all steps so far go
 * into the trace, so a failure shows how it was reached.
 */
#include "Awake/FateInfo.h"
#include "Equip/EquipManager.h"
#include "Hero/FightPower.h"
#include "Hero/GameFetter.h"
#include "Hero/PsvSkillSolt.h"
#include "support/HeroTest.h"

using namespace AttrType;

namespace {

// Players do all of this in any order for months, and what a hero is worth must still be the sum of what he has. After
// each step he is compared with one who is built afresh from the same state.
class HeroAttrTest : public HeroTest {
protected:
    void SetUp() override {
        HeroTest::SetUp();
        setLord(80);
        std::string bag, all;
        // The twelve pieces have the ids 1 to 12, the range from which step() draws. The strength
        // is i % 11, so piece 10 has level 10, piece 11 starts again at 0 and piece 12 has 1.
        for (int i = 1; i <= 12; ++i)
            bag += "bag_item_list { id: " + std::to_string(i) + " type_id: " + (i % 2 ? "30001" : "30002") +
                   " num: 1 strength_level: " + std::to_string(i % 11) + " } ";
        bag += "bag_item_list { id: 50 type_id: 50001 num: 1 msgrunestone_info { atr_id_list: 1 skill_list: 60013 } } ";
        push<msg::msgs10600>(bag);
        for (const int id : kAll) all += card(id, "level: 30 starLv: 7");
        push<msg::msgs10400>(all);
        push<msg::msgs10420>();

        // Every source gives something that changes, growth for each level too.
        for (const AttrSource source : kSources) {
            // The handler captures the source by value but reads m_bonuses only when it is asked.
            // A step can therefore replace the map, and the handler gives the new bonuses without
            // being installed again.
            heroes().sources().attrs[source] = [this, source](const Hero& asked) -> std::optional<AttributeMap> {
                AttributeMap attrs = m_bonuses[source];
                // This makes the bonus differ from hero to hero. A hero at refinement level 3 gets
                // 3 more power than the map says, so a change of refinement changes his bonus too.
                if (source == AttrSource::kRefine) attrs[kPower] += asked.getRefine().level;
                return attrs;
            };
        }
    }

    // Each assertion here is fatal but leaves only this method, so the caller has to ask for
    // HasFatalFailure().
    void compare() {
        for (const int id : kAll) {
            const Hero& one = hero(id);
            // The second hero gets nothing but the id and the info. Whatever the running hero
            // still has from an earlier state shows up as a difference.
            const auto fresh = Hero::create({.heroId = id});
            fresh->setHeroInfo(one.getInfo());
            SCOPED_TRACE(one.getName());
            const AttributeMap now = one.getAttribute().getAllAttr(), wanted = fresh->getAttribute().getAllAttr();
            // Adding and taking back fractions in another order leaves tiny rounding differences,
            // so the attributes are compared with a tolerance. The fight power has to be equal.
            for (const auto& [attrId, value] : wanted) ASSERT_NEAR(now.at(attrId), value, 1e-6) << getAttrName(attrId);
            ASSERT_EQ(one.getFightPower(), fresh->getFightPower());
            one.check();
        }
    }

    int any(int low, int high) { return randomBetween(low, high); }
    AttributeMap anyAttrs() {
        static constexpr int kIds[] = {kPower, kIntelligence, kMaxHp, kPhyAttack, kDfsGrowValue, kPowerGrowValue};
        AttributeMap attrs;
        for (const int id : kIds) {
            // An id that isn't drawn is missing from the map, so replacing a source's old map can
            // take an attribute away as well as change it. Tenths have no exact binary form, which
            // brings rounding into the sums.
            if (any(0, 1)) attrs[id] = any(1, 50) * 0.1;
        }
        return attrs;
    }

    std::string step() {
        Hero& one = hero(randomOf(kAll));
        const std::string name = one.getName();
        switch (any(1, 15)) {
            case 1: one.upgradeLevel(any(1, 100)); return name + " level";
            case 2: one.upgradeStar(any(0, 25)); return name + " star";
            case 3: one.upgradeQuality(any(1, 8)); return name + " quality";
            case 4: one.setEquip({any(0, 12), any(0, 12), any(0, 12)}); return name + " equipment";
            // Two case numbers lead here, so deputies are drawn twice as often as the other
            // changes. Nothing keeps the hero himself, or the same deputy twice, out of the draw.
            case 5:
            case 6: one.setDeputy({randomOf(kAll), any(0, 1) ? randomOf(kAll) : 0}); return name + " deputies";
            case 7: one.updateAttrPoint({any(0, 9), any(0, 9), any(0, 9), any(0, 9)}); return name + " points";
            case 8: one.setCurSoilder(any(0, 4)); return name + " troop";
            case 9: one.updateSoilderAttrPoint(any(1, 4), {any(0, 9), any(0, 9), 0, 1}); return name + " training";
            case 10: {
                const int type = any(1, 4);
                // The troop is upgraded only below phase 10. At 10 the step changes nothing, but
                // it is still recorded and compared.
                if (one.getSoilder(type).getPhase() < 10) one.upgradeSolider(type);
                return name + " phase";
            }
            case 11:
                // The second skill id is put together from two draws: 3 and 2 give 60000 + 30 + 2
                // = 60032.
                one.updatePsvSolt({{1, 60011 + any(0, 2)}, {any(2, 6), 60000 + any(1, 8) * 10 + any(1, 3)}},
                                  {{1, any(0, 1) * 50}});
                return name + " skills";
            case 12: one.updateRefine({any(0, 5), {}}); return name + " refinement";
            case 13: one.reset(); return name + " reset";
            case 14: {  // the same piece, stronger
                const int uid = any(1, 12);
                std::string worn;
                // If several heroes wear the piece, the last one in kAll is named in the message,
                // because each find overwrites the one before.
                for (const int id : kAll) {
                    for (int pos = 1; pos <= 3; ++pos) {
                        if (hero(id).getEquipUid(pos) == uid) worn = " equip_card_id: " + std::to_string(uidOf(id));
                    }
                }
                push<msg::msgs10601>("bag_item_list { id: " + std::to_string(uid) + " type_id: 30001 num: 1 " +
                                     "strength_level: " + std::to_string(any(0, 10)) + worn + " }");
                for (const int id : kAll) hero(id).updateEquip();  // in this test several may wear the same
                return "strengthening";
            }
            default: {
                const AttrSource source = randomOf(kSources);
                // The map has to be replaced before updateSource(), because the handlers read it
                // from m_bonuses.
                m_bonuses[source] = anyAttrs();
                heroes().updateSource(source);
                return "source " + std::to_string(static_cast<int>(source));
            }
        }
    }

    static constexpr int kAll[] = {kGuanYu, kZhangFei, kLiuBei, kZhaoYun, kHuangZhong, kCaoCao, kLuBu};
    // Without those that never take back what they gave.
    static constexpr AttrSource kSources[] = {AttrSource::kTaixueyuan,   AttrSource::kRating,     AttrSource::kScience,
                                              AttrSource::kArray,        AttrSource::kMingWang,   AttrSource::kDrum,
                                              AttrSource::kNobility,     AttrSource::kRefine,     AttrSource::kTactics,
                                              AttrSource::kArmyTactical, AttrSource::kInscription};
    // What each source gives at the moment. A source that hasn't been drawn yet gives an empty
    // map.
    std::map<AttrSource, AttributeMap> m_bonuses;
};

}  // namespace

TEST_F(HeroAttrTest, AfterAnyOrderOfGainsAndLossesAHeroIsTheSumOfWhatHeHas) {
    const auto seed = randomBetween(1u, 1000000u);
    // A start of 500 gives the runs 500 to 504. The heroes aren't reset in between, so a later run
    // starts from the state that the run before left.
    for (unsigned run = seed; run < seed + 5; ++run) {
        randomSource().seed(run);
        std::string steps = "seed " + std::to_string(run);
        for (int i = 0; i < 120; ++i) {
            // The step is added before the comparison, so the last line of a failure's trace is
            // the change that caused it.
            steps += "\n" + step();
            SCOPED_TRACE(steps);
            compare();
            if (HasFatalFailure()) return;
        }
    }
}
