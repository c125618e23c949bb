/*
 * Checks that heroes which are updated piece by piece end up with the same attributes as heroes
 * built in one go. SetUp() gives seven heroes a stock of items, step() makes one random change and
 * returns its description, and compare() rebuilds each hero from its own data and compares the
 * two. The test repeats this from a known seed and collects the descriptions, so a failure shows
 * the whole path that led to it.
 */
#include "Equip/EquipManager.h"
#include "Fates/FateInfo.h"
#include "Hero/GameFetter.h"
#include "Skills/PsvSkillSolt.h"
#include "shared/battle/AttrInfo.h"
#include "shared/heroes/FightPower.h"
#include "support/HeroTest.h"

using namespace AttrType;

namespace {

// Changes heroes at random. After each change, every hero must have the same attributes as a new hero that is created
// from the same data.
class HeroAttrTest : public HeroTest {
protected:
    void SetUp() override {
        HeroTest::SetUp();
        setLord(80);
        // Item 50 is the rune that the skills step puts on slot 1 or takes off.
        std::string bag = "bag_item_list { id: 50 type_id: 50001 num: 1 msgrunestone_info { skill_list: 60118 } } ",
                    all;
        // These items get the ids 61 and up, which the tactics step wears by position as 60 + pos.
        for (int type = 1; type <= HeroTactics::kSlots; ++type)
            bag += "bag_item_list { id: " + std::to_string(60 + type) +
                   " num: 1 type_id: " + std::to_string(200401 + 1000 * type) + " } ";
        for (const int id : kAll) {
            for (int piece = 1; piece <= 8; ++piece) bag += item(id, piece);
            all += card(id, "level: 30 starLv: 7");
        }
        push<msg::msgs10600>(bag);
        push<msg::msgs10400>(all);
        push<msg::msgs10420>();
    }

    // Returns the uid of one of a hero's items. Items 1 to 6 are equipment, two for each position; 7 and 8 are
    // treasures.
    static int64_t thingOf(int heroId, int number) { return heroId * 10 + number; }
    // Describes an item with a newly drawn level on each call, so pushing the same number again
    // acts as a strengthening. A wearer of 0 means that no hero has it on.
    static std::string item(int heroId, int number, int64_t wearer = 0) {
        const std::string level = std::to_string(any(0, 10));
        return "bag_item_list { id: " + std::to_string(thingOf(heroId, number)) +
               " num: 1 equip_card_id: " + std::to_string(wearer) +
               (number <= 6 ? " type_id: 30001 strength_level: " + level + " level: " + level +
                                  " wash_attribute { index: 1 wash_id: " + std::to_string(any(1, 20)) + " }"
                            : " type_id: 71001 msg_magic_weapon_info { level: " + level + " }") +
               " } ";
    }

    void compare() {
        for (const int id : kAll) {
            const Hero& one = hero(id);
            // The new hero knows only what getInfo() returns, so each change made in step() has to
            // be reflected there as well.
            const auto fresh = Hero::create({.heroId = id});
            fresh->setHeroInfo(one.getInfo());
            SCOPED_TRACE(one.getName());
            const AttributeMap now = one.getAttribute().getAllAttr(), wanted = fresh->getAttribute().getAllAttr();
            // The tolerance allows for rounding, as the two heroes can add up their doubles in a
            // different order. The fight power below must match exactly.
            for (const auto& [attrId, value] : wanted) ASSERT_NEAR(now.at(attrId), value, 1e-6) << getAttrName(attrId);
            ASSERT_EQ(one.getFightPower(), fresh->getFightPower());
            one.check();
        }
    }

    static int any(int low, int high) { return randomBetween(low, high); }
    // Each attribute is included with a chance of one half and a value from 0.1 to 5.0. The map
    // can be empty, which tests that a source's earlier bonuses are taken away again.
    static AttributeMap anyAttrs() {
        static constexpr int kIds[] = {kPower, kIntelligence, kMaxHp, kPhyAttack, kDfsGrowValue, kPowerGrowValue};
        AttributeMap attrs;
        for (const int id : kIds) {
            if (any(0, 1)) attrs[id] = any(1, 50) * 0.1;
        }
        return attrs;
    }

    std::string step() {
        Hero& one = hero(randomOf(kAll));
        const int id = one.getId(), troop = any(1, 4);
        const std::string name = one.getName();
        // Equipment and deputies have two numbers each and so come up twice as often. The number
        // 21 goes to the default branch.
        switch (any(1, 21)) {
            case 1: one.upgradeLevel(any(1, 100)); return name + " level";
            case 2: one.upgradeStar(any(0, 25)); return name + " star";
            case 3: one.upgradeQuality(any(1, 8)); return name + " quality";
            case 4:
            case 5: {
                std::array<int64_t, 3> worn{};
                // The two items for a position are pos and pos + 3, so position 2 takes item 2 or
                // 5. One time in four the position is left empty.
                for (int pos = 1; pos <= 3; ++pos)
                    worn[size_t(pos - 1)] = any(0, 3) ? thingOf(id, pos + 3 * any(0, 1)) : 0;
                one.setEquip(worn);
                return name + " equipment";
            }
            case 6: one.equipFabao(FabaoPos::kFirst, any(0, 2) ? thingOf(id, any(7, 8)) : 0); return name + " treasure";
            case 7: {
                const int pos = any(1, 4);
                // Position 4 stands for the treasure, which has its own getter.
                const int64_t worn = pos == 4 ? one.getFabaoUid() : one.getEquipUid(pos);
                // The last digit of a uid from thingOf() is the item's number: 100135 % 10 = 5.
                // The item is sent again under the same uid with the hero as its wearer, so the
                // hero must notice the change without being equipped anew.
                if (worn > 0) push<msg::msgs10601>(item(id, static_cast<int>(worn % 10), one.getUid()));
                return name + " strengthening";
            }
            case 8:
            // Nothing keeps the draw from picking the hero itself or the same deputy twice. A 0
            // leaves the second place empty.
            case 9: one.setDeputy({randomOf(kAll), any(0, 1) ? randomOf(kAll) : 0}); return name + " deputies";
            case 10: one.updateAttrPoint({any(0, 9), any(0, 9), any(0, 9), any(0, 9)}); return name + " points";
            case 11: one.setCurSoilder(any(0, 4)); return name + " troop";
            case 12: one.updateSoilderAttrPoint(troop, {any(0, 9), any(0, 9), 0, 1}); return name + " training";
            case 13:
                // The phase is raised only below its maximum, while the awakened phase is set in
                // either case.
                if (one.getSoilder(troop).getPhase() < HeroUtil::kSoilderMaxPhase) one.upgradeSolider(troop);
                one.upgradeAwakeSolider(troop, 1);
                return name + " phase";
            case 14:
                // Slot 1 gets one of the skills 60035 to 60037 and one slot from 2 to 6 a skill
                // from 60007 to 60046. The second list sets the rune of slot 1 to item 50 or to
                // none.
                one.updatePsvSolt({{1, 60035 + any(0, 2)}, {any(2, 6), 60007 + any(0, 39)}}, {{1, any(0, 1) * 50}});
                return name + " skills";
            case 15: one.updateRefine({any(0, 5), {}}); return name + " refinement";
            case 16: one.updateAwakeInfo({.level = any(1, 3), .awake = any(0, 1) == 1}); return name + " awakening";
            case 17:
                // Fate levels are kept in FateInfo and not in the hero, so updatePersonal() has to
                // follow for the hero to take them in.
                for (const int fate : one.getConfig().fatalism) heroes().getFateInfo().updateFate(id, fate, any(0, 6));
                one.updatePersonal();
                return name + " fates";
            case 18: one.reset(); return name + " reset";
            // Giving a hero its own data again must not count anything twice.
            case 19: one.setHeroInfo(one.getInfo()); return name + " card";
            case 20: {
                HeroTactics tactics;
                for (int pos = 1; pos <= HeroTactics::kSlots; ++pos) {
                    tactics.updateWear(pos, any(0, 2) ? 60 + pos : 0);
                    tactics.levels[size_t(pos - 1)] = any(0, 9);
                }
                one.updateTactics(tactics);
                return name + " tactics";
            }
            default: {
                const size_t source = size_t(any(0, 2));
                // The new bonuses must be stored before update(), because the source reads
                // m_bonuses when it is asked. This step concerns all heroes, not just the one
                // drawn above.
                m_bonuses[source] = anyAttrs();
                heroes().update(m_sources[source]);
                return "source " + std::to_string(source);
            }
        }
    }

    static constexpr int kAll[] = {kGuanYu, kZhangFei, kLiuBei, kZhaoYun, kHuangZhong, kCaoCao, kLuBu};

    // The bonuses that `m_sources` give. None of these sources has `onlyAdds`, because a hero would then keep bonuses
    // that a new hero doesn't get.
    std::array<AttributeMap, 3> m_bonuses;
    // One source for each kind: general, for troops and personal. Their lambdas read m_bonuses,
    // which is declared first so that it is built before them and destroyed after them.
    const HeroSource m_sources[3] = {
        HeroSource({.give = [this](const Hero&) { return m_bonuses[0]; }}),
        HeroSource({.give = [this](const Hero&) { return m_bonuses[1]; }, .isForTroops = true}),
        HeroSource({.give = [this](const Hero&) { return m_bonuses[2]; }, .isPersonal = true}),
    };
    // This source and the two below derive their bonus from the hero's own state, so refinement,
    // awakening and troop changes show up in the attributes. A refinement level of 3, for example,
    // adds 3 to kPower.
    const HeroSource m_refinement{
        {.give = [](const Hero& one) { return AttributeMap{{kPower, one.getRefine().level}}; }, .isPersonal = true}};
    const HeroSource m_awakening{
        {.give = [](const Hero& one) { return AttributeMap{{kDfs, one.getAwakeLevel()}}; }, .isPersonal = true}};
    const HeroSource m_awakenTroop{
        {.give =
             [](const Hero& one) { return AttributeMap{{kChiefGrowValue, one.getCurentAwakeSoilder()->getPhase()}}; },
         .isForTroops = true}};
};

}  // namespace

TEST_F(HeroAttrTest, AttributesMatchNewHeroAfterRandomChanges) {
    const auto seed = randomBetween(1u, 1000000u);
    // Five runs use consecutive seeds, so a start of 17 covers 17 to 21. To repeat a failed run,
    // set `seed` to the number at the top of its trace.
    for (unsigned run = seed; run < seed + 5; ++run) {
        randomSource().seed(run);
        std::string steps = "seed " + std::to_string(run);
        for (int i = 0; i < 120; ++i) {
            steps += "\n" + step();
            SCOPED_TRACE(steps);
            compare();
            // A failed ASSERT leaves only compare(), so without this check the loop would go on
            // and report the same difference after each later step.
            if (HasFatalFailure()) return;
        }
    }
}
