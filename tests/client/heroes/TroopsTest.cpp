/*
 * Checks the rules behind troop types and learnable skills directly on the model, without a page.
 * The tests describe heroes with own(), deliver changes as server messages and read the derived
 * values from the troops, skills and costs. References to a hero or troop are kept across these
 * messages, so the messages must update the existing objects. Some checks compare with a value
 * read earlier, which makes the order of steps important.
 */
#include "Buildings/TerrBuildManager.h"
#include "Serialize.h"
#include "Skills/HeroPsvSkill.h"
#include "Skills/PsvSkillSolt.h"
#include "Troops/GameArmsCost.h"
#include "proto/Building.pb.h"
#include "proto/hero2.pb.h"
#include "shared/heroes/ArmTables.h"
#include "shared/heroes/PsvSkillTables.h"
#include "support/HeroTest.h"

using namespace AttrType;

namespace {

class TroopsTest : public HeroTest {
protected:
    // The same number is the id of the skill and of the book in the bag that teaches it.
    static constexpr int kBook = 60001;

    void setBarracks(int type, int level) {
        const int ids[] = {2, 3, 20, 21};
        push<msg::msgs11500>("building_list { id: " + std::to_string(ids[type - 1]) +
                             " type: 2 index: " + std::to_string(type) + " level: " + std::to_string(level) + " }");
    }
};

}  // namespace

TEST_F(TroopsTest, TroopTypeIsUnlockedByItsOwnBarracks) {
    own(card(kGuanYu, "force_type: 3 force_type_list { type: 3 level: 9 point_list: [7, 8] }"));
    const Soilder& archers = hero(kGuanYu).getSoilder(SoilderType::kArcher);
    for (int type = SoilderType::kShield; type <= SoilderType::kSapperCar; ++type) {
        const Soilder& troop = hero(kGuanYu).getSoilder(type);
        // Level 1 is enough to unlock a type. The loop also leaves all four barracks at level 1,
        // the starting point for the bonus below.
        setBarracks(type, 1);
        EXPECT_TRUE(troop.isUnlock()) << type;
        EXPECT_EQ(troop.getAssociatedBuild()->getConfigId(), troop.getConfig().build_id);
    }
    EXPECT_EQ(archers.getCouldUpgradeMaxPhase(), 9);
    EXPECT_EQ(archers.getUpPhaseBarrackLevel(), 10);
    // The bonus of the barracks is shown beside the training points. The hero gets it only for the troop type that he
    // leads.
    const double before = hero(kGuanYu).getAttr(kChiefValue), others = hero(kGuanYu).getAttr(kPower);
    setBarracks(SoilderType::kArcher, 11);
    setBarracks(SoilderType::kCavalry, 11);
    // The barracks' bonus is 11 at level 11, and the hero gains 10 compared with level 1. The 8 in
    // the next check is the second training point.
    EXPECT_EQ(archers.getAttr(kChiefValue), 11);
    EXPECT_EQ(archers.getAttr(kIntelligence), 8);
    EXPECT_EQ(hero(kGuanYu).getAttr(kChiefValue), before + 10);
    EXPECT_EQ(hero(kGuanYu).getAttr(kPower), others);
    EXPECT_EQ(archers.getCouldUpgradeMaxPhase(), 10);
}

TEST_F(TroopsTest, MultiTrainingIsLimitedByMissingPointsAndItems) {
    struct Case {
        const char* points;
        int gold, books, times;
    };
    // A training costs 1500 gold and two books, so 10500 gold allow 7 and nine books allow 4. The
    // smallest limit counts, but the result is at least 1, even without gold or missing points.
    const Case cases[] = {
        {"[1, 1, 1, 1]", 1000000, 100, 10},    // at most ten trainings with one tap
        {"[15, 15, 15, 2]", 1000000, 100, 3},  // three points are missing for the next phase
        {"[1, 1, 1, 1]", 1500 * 7, 100, 7},   {"[1, 1, 1, 1]", 1000000, 9, 4}, {"[1, 1, 1, 1]", 0, 0, 1},
        {"[15, 15, 15, 5]", 1000000, 100, 1},
    };
    for (const Case& c : cases) {
        push<msg::msgs10200>("id: 1 level: 30 gold: " + std::to_string(c.gold));
        setItems(112, c.books);
        own(card(kGuanYu, std::string("force_type_list { type: 1 level: 1 point_list: ") + c.points + " }"));
        EXPECT_EQ(hero(kGuanYu).getSoilder(1).getMultiTrainTime(), c.times) << c.points << c.gold << " " << c.books;
    }
    // These checks rely on the last case. Its points reach the limits of phase 1, but more phases
    // follow, so the troop isn't full.
    EXPECT_TRUE(hero(kGuanYu).getSoilder(1).isToMaxAttrPoint());
    EXPECT_FALSE(hero(kGuanYu).getSoilder(1).isFull());
}

TEST_F(TroopsTest, AwakeningBonusAppliesOnlyToLedTroopType) {
    own(card(kGuanYu,
             "force_type: 1 force_type_list { type: 1 level: 10 awake_level: 1 } "
             "force_type_list { type: 2 level: 10 awake_level: 2 }"));
    Hero& guan = hero(kGuanYu);
    const double power = guan.getAttr(kPower);
    const std::string uid = "card_id: " + std::to_string(uidOf(kGuanYu));
    reply<msg::msgs10443>(uid + " force_type: 1 awake_force_index: 2");
    EXPECT_EQ(guan.getAttr(kPower), power + 20);
    EXPECT_EQ(guan.getCurentAwakeSoilder()->getArm()->id, 1002);
    EXPECT_EQ(guan.getRecruitCost(), 5);
    reply<msg::msgs10443>(uid + " force_type: 2");  // the hero doesn't lead this troop type
    EXPECT_EQ(guan.getAttr(kPower), power + 20);
    EXPECT_EQ(guan.getAwakeSoilder(2).getPhase(), 3);
    // Type 3 isn't awakened, so the recruit cost falls from 5 to 1.
    reply<msg::msgs10413>(uid + " type: 3");
    EXPECT_EQ(guan.getRecruitCost(), 1);
    // `item_return` of a level includes the earlier levels. Item 266 is returned for both troop types.
    EXPECT_EQ(guan.getRebornReturn().at(266), 600 + 900);

    const auto last = AwakeSoilser::getAwakeSkillDesc(1110), first = AwakeSoilser::getAwakeSkillDesc(1101);
    EXPECT_EQ(std::pair(first.active, first.lines.size()), std::pair(1, size_t(4)));
    EXPECT_EQ(last.active, 4);
    EXPECT_NE(first.lines[1].find(Serialize::format("Awake_AwakeSoilser_2", 4)), std::string::npos) << first.lines[1];
}

TEST_F(TroopsTest, LearningErrorNamesFirstUnmetCondition) {
    const auto reasonOf = [this](int heroId) {
        const HeroCheck check = heroes().getPsvSkill(kBook)->isCanEquiped(hero(heroId));
        return std::string(check.error ? Serialize::text(check.error) : "");
    };
    const std::string learned = "pos: 1 skill_id_list: 60001";
    // 张飞 has only slots 5 and 6, which aren't enough to learn the skill. He has no book either, so
    // the slot is checked before the book.
    own(card(kGuanYu, learned) + card(kZhangFei, "pos: [5, 6] skill_id_list: [0, 0]") +
        card(kZhaoYun, "pos: 1 skill_id_list: 0") + card(kCaoCao, "pos: 1 skill_id_list: 60002"));
    EXPECT_EQ(reasonOf(kGuanYu), "已学会该技能");
    EXPECT_EQ(reasonOf(kZhangFei), "请先解锁技能槽");
    EXPECT_EQ(reasonOf(kZhaoYun), "技能书数量不足");
    setItems(kBook, 1);
    EXPECT_EQ(reasonOf(kZhaoYun), "");
    HeroPsvSkill& book = *heroes().getPsvSkill(kBook);
    // 关羽 already counts as a learner, so made-up hero ids fill the remaining places. Removing his
    // skill below frees one place again.
    for (int other = 1; book.getHeroCount() < book.getMaxCanEquipNum(); ++other) book.addHero(other);
    EXPECT_EQ(reasonOf(kZhaoYun), "该技能学习数量已达上限");
    hero(kGuanYu).getSoltByPos(1)->removePsvSkill();
    EXPECT_EQ(reasonOf(kZhaoYun), "");
    // 曹操 has no empty slot, but a filled one is enough as long as it isn't locked.
    EXPECT_EQ(reasonOf(kCaoCao), "");
    hero(kCaoCao).getSoltByPos(1)->lock();
    EXPECT_EQ(reasonOf(kCaoCao), "唯一开启的技能槽已被锁定，解除锁定后才能学习");
    own(card(kCaoCao, "pos: [1, 5] skill_id_list: [60002, 0]"));  // slot 5 is empty
    hero(kCaoCao).getSoltByPos(1)->lock();
    EXPECT_EQ(reasonOf(kCaoCao), "");
}

TEST_F(TroopsTest, PackagePriceStopsRisingAtLastTablePrice) {
    GameArmsCost package(*ArmPackageConfig::find(1));
    // This is the price before setBuyCount(). With a count of 9 it is six times as high.
    EXPECT_EQ(package.getCostMoney(), 600);
    package.setBuyCount(9);
    EXPECT_EQ(package.getCostMoney(), 3600);
}
