/*
 * Checks the game's configuration tables against each other, so that an id in one table leads to
 * an existing row in another and a derived key finds its row. The helpers expectRows, expectItems
 * and expectAttr report each missing target with the name of the row that refers to it. The first
 * three tests walk through the tables, the others compare texts, recommended points and portraits
 * with the rules of the code. Failed EXPECT checks let a loop go on, while ASSERT stands where the
 * next lines use the row they looked up.
 */
#include "shared/heroes/HeroTables.h"

#include <fmt/format.h>

#include "Hero/Hero.h"
#include "Item/ItemUtil.h"
#include "platform/TypeName.h"
#include "shared/battle/AttrInfo.h"
#include "shared/battle/AttributeHelper.h"
#include "shared/battle/SkillConfig.h"
#include "shared/heroes/ArmTables.h"
#include "shared/heroes/HeroAwak.h"
#include "shared/heroes/HeroUtil.h"
#include "shared/heroes/PsvSkillTables.h"
#include "shared/territory/TerrTables.h"
#include "support/GameTest.h"
#include "support/OwnFiles.h"

namespace {

// The template argument selects the table to search and has to be given, since it can't be
// deduced. An empty list passes, so callers that need entries check the size themselves.
template <class Row>
void expectRows(const std::vector<int>& ids, const std::string& where) {
    for (const int id : ids)
        EXPECT_NE(Row::find(id), nullptr) << where << " names " << typeName(typeid(Row)) << " " << id;
}
// Just the ids are checked. Callers with a single id pass a count of 1 to form the pair.
void expectItems(const ItemPairs& items, const std::string& where) {
    for (const auto& [id, count] : items) EXPECT_NE(ItemConfig::find(id), nullptr) << where << " names item " << id;
}
void expectAttr(int id, const std::string& where) {
    EXPECT_TRUE(AttributeHelper::isAttr(id) && AttrInfo::find(id)) << where << " names attribute " << id;
}

}  // namespace

TEST_F(GameTest, HeroTablesReferToExistingRows) {
    for (const HeroConfig& hero : HeroConfig::rows()) {
        const std::string& name = hero.name;
        expectRows<StarUpConfig>(hero.up_star, name);
        // These references are checked for the city wall too; the rules after the country check
        // apply to real heroes.
        expectRows<HeroConfig>(hero.legion, name);
        expectRows<FatalismNewConfig>(hero.fatalism, name);
        expectRows<PassiveSkillTakeConfig>(hero.recommend_skill, name);
        for (const int id : hero.fetter) EXPECT_TRUE(FetterConfig::find(id) || RedFetterConfig::find(id)) << name;
        if (hero.country == 0) continue;  // the city wall
        EXPECT_EQ(hero.up_star.size(), 5u) << name;
        EXPECT_FALSE(hero.legion.empty()) << name << " has no recommended deputies";
        // Equal quality is allowed: a deputy of quality 5 fits a hero of quality 5, one of quality
        // 6 doesn't.
        for (const int id : hero.legion) EXPECT_LE(HeroConfig::find(id)->quality, hero.quality) << name << " " << id;
        EXPECT_EQ(hero.extra_attribute.size(), 4u) << name;
        // A hero's id is also an item id, and his piece is a second item.
        expectItems({{hero.id, 1}, {HeroUtil::pieceOf(hero.id), 1}}, name);
    }
    // The server can send any of these qualities and stars.
    for (int quality = Quality::kWhite; quality <= Quality::kGold; ++quality) {
        // The keys are put together from numbers: quality 5 with 24 stars is row 5024, and its
        // third skill slot is row 503. Each combination needs its own row, and runes need the
        // first slot.
        for (int star = 0; star <= 25; ++star) expectRows<QualityStarConfig>({quality * 1000 + star}, "a hero");
        for (int solt = 1; solt <= 6; ++solt) expectRows<PassiveSoltConfig>({quality * 100 + solt}, "a hero");
        expectRows<RuneSoltConfig>({quality * 100 + 1}, "a hero");
    }
    for (int level = 1; level <= 100; ++level) expectRows<HeroLevelExpConfig>({level}, "a hero");
    for (int type = 1; type <= 4; ++type) {
        for (int phase = 1; phase <= HeroUtil::kSoilderMaxPhase; ++phase)
            expectRows<ArmConfig>({type * 1000 + phase}, "");
    }
    for (const ArmConfig& troop : ArmConfig::rows()) {
        // 0 stands for no new feature; other values are ids in StarUpConfig.
        for (const int feature : troop.arms_change)
            EXPECT_TRUE(feature == 0 || StarUpConfig::find(feature)) << troop.id;
        expectItems(troop.train_cost, troop.arms_name);
        expectItems(troop.progress_cost, troop.arms_name);
        EXPECT_EQ(troop.arms_progress.size(), 4u);
    }
    for (const StarUpConfig& row : StarUpConfig::rows()) {
        expectAttr(row.attri_id, row.name);
        const double amount = row.value + row.value2;
        // A text that ends in % shows a fraction: 0.05 + 0.01 must read "+6%". Other texts show
        // the plain sum. The g format drops trailing zeros and rounds to six digits, so small
        // floating-point errors don't reach the comparison.
        const std::string promise =
            row.desc.ends_with('%') ? fmt::format("+{:g}%", 100 * amount) : fmt::format("+{:g}", amount);
        EXPECT_TRUE(row.desc.ends_with(promise)) << row.desc;
    }
    for (const FetterConfig& row : FetterConfig::rows()) {
        expectAttr(row.attr_id, row.name);
        expectRows<HeroConfig>(row.heros, row.name);
    }
    for (const PassiveSkillTakeConfig& row : PassiveSkillTakeConfig::rows()) {
        // The two lists run in parallel, with one amount for each attribute.
        EXPECT_EQ(row.arg.size(), row.num.size());
        for (const int id : row.arg) expectAttr(id, "a skill");
        EXPECT_TRUE(ItemUtil::isPassiveSkill(row.id));
        expectItems({{row.id, 1}}, "a skill");
    }
    for (const FatalismNewConfig& row : FatalismNewConfig::rows()) {
        expectAttr(row.attr_id, row.name);
        expectRows<ConditionNewConfig>(row.condition_set, row.name);
        expectRows<HeroConfig>(row.card_set, row.name);
    }
    // The fates of a hero with a physical skill must not raise his stratagem attack.
    for (const HeroConfig& hero : HeroConfig::rows()) {
        // A hero may have no skill row, in which case the rule doesn't apply to him.
        const auto skill = SkillConfig::find(hero.skill_id);
        for (const int id : hero.fatalism) {
            const FatalismNewConfig& fate = *FatalismNewConfig::find(id);
            constexpr int kOfOld = 10001;  // 荆州重任, the only fate that breaks this rule
            if (skill && skill->herooo == DamageType::kPhyDamage && id != kOfOld)
                EXPECT_NE(fate.attr_id, AttrType::kMagicAttack) << hero.name << fate.name;
        }
    }
    // The meaning of type_id depends on the type: a hero, a kind of troop or an item. A kind of
    // troop is checked through its first phase, so 2 becomes row 2001.
    for (const ConditionNewConfig& row : ConditionNewConfig::rows()) {
        if (row.type == FateCondType::kHero) expectRows<HeroConfig>({row.type_id}, "a fate");
        if (row.type == FateCondType::kSoilder) expectRows<ArmConfig>({row.type_id * 1000 + 1}, "a fate");
        if (row.type == FateCondType::kEquip || row.type == FateCondType::kFabao)
            expectItems({{row.type_id, 1}}, "a fate");
    }
    for (const SaintBoxConfig& row : SaintBoxConfig::rows()) expectItems(row.reward, "a saint box");
    EXPECT_NE(SaintLevelConfig::find(0), nullptr);
}

TEST_F(GameTest, TroopAndBookTablesReferToExistingRows) {
    // A failed ASSERT leaves just this lambda, so the calling loop goes on with the next row. The
    // index of the barracks must equal the troop type.
    const auto expectBarracks = [](int id, int type, const std::string& where) {
        const auto row = TerrBuildTypeConfig::find(id);
        ASSERT_NE(row, nullptr) << where;
        EXPECT_EQ(std::pair(row->build_type, row->index), std::pair(TerrBuildType::kBingYing, type)) << where;
    };
    // Dividing by 1000 gives the troop type back: 3005 belongs to type 3.
    for (const ArmConfig& troop : ArmConfig::rows()) expectBarracks(troop.build_id, troop.id / 1000, troop.arms_name);
    // One counter replaces three nested loops; 44 is 4 types times 11 levels. Key 100 gives
    // country 3, type 2 and level 1, which is row 3201.
    for (int key = 0; key < 4 * 4 * 11; ++key) {  // all countries, troop types and levels
        const int country = key / 44 + 1, type = key / 11 % 4 + 1, level = key % 11;
        const auto row = ArmAwakePromoteConfig::find(country * 1000 + type * 100 + level);
        ASSERT_NE(row, nullptr) << key;
        EXPECT_EQ(std::tuple(row->country, row->arm_type, row->level), std::tuple(country, type, level));
        EXPECT_EQ(row->unlock_arm.size(), level > 0 ? 2u : 0u) << row->id;
        // The cost is the price of the next level, so it must be empty at the highest level and
        // filled at all lower ones.
        EXPECT_EQ(row->lock_cost.empty(), level == HeroUtil::kSoilderAwakeMaxPhase) << row->id;
        expectRows<ArmDetailsConfig>(row->unlock_arm, row->arms_name);
        expectItems(row->lock_cost, row->arms_name);
        expectItems(row->item_return, row->arms_name);
        expectBarracks(row->unlock_condition.first, type, row->arms_name);
        for (const auto& [id, value] : row->num) expectAttr(id, row->arms_name);
    }
    for (const ArmDetailsConfig& arm : ArmDetailsConfig::rows()) {
        EXPECT_EQ(arm.awake_level, arm.id % 100);
        // Levels of one troop have consecutive ids. The row after this one must exist until the
        // highest level is reached.
        if (arm.awake_level < HeroUtil::kSoilderAwakeMaxPhase) expectRows<ArmDetailsConfig>({arm.id + 1}, arm.arm_name);
    }
    for (const ArmPackageConfig& row : ArmPackageConfig::rows())
        expectItems({{row.item_id, 1}, {row.cost_id, 1}}, "a package");
    for (const PassiveSkillConfig& book : PassiveSkillConfig::rows())
        expectRows<PassiveSkillTakeConfig>({book.id}, "a book");
    EXPECT_NE(ResetSkillConfig::find(1), nullptr);
}

TEST_F(GameTest, AwakeningStarsHaveAllTheirLevels) {
    for (const HeroConfig& hero : HeroConfig::rows()) {
        const HeroAwak& rules = HeroAwak::of(hero.id);
        for (int stage = 1; stage <= AwakdValue::ParagraphLimit; ++stage) {
            const auto row = rules.getParagraphInfor(stage);
            // Works in both directions: a hero who can awaken needs a row for each stage, and one
            // who can't must have none. The latter are skipped on the next line.
            ASSERT_EQ(row != nullptr, hero.is_awaken) << hero.name << stage;
            if (!row) continue;
            expectItems(row->need_item, hero.name);
            expectItems(row->awake_reback_item, hero.name);
            EXPECT_EQ(row->perfect.size(), row->perfect_arg.size());
            for (const auto& [id, value] : rules.getParagraphData(stage)) expectAttr(id, hero.name);
            for (const int star : row->paragraph_array) {
                expectRows<ParagraphConfig>({star}, hero.name);
                // The number of levels depends on the star, so it is asked for each one. A gap in
                // between would fail here, not just a missing last level.
                for (int level = 1; level <= HeroAwak::getStarMaxLevel(star); ++level) {
                    const auto step = rules.getStarInfo(star, level);
                    ASSERT_NE(step, nullptr) << hero.name << " " << star << " " << level;
                    EXPECT_LE(step->need_item.size(), 2u);
                    expectItems(step->need_item, hero.name);
                    expectItems(step->reback_item, hero.name);
                }
            }
        }
        if (hero.is_awaken) expectRows<SkillConfig>({hero.awaken_skill_id}, hero.name);
    }
}

TEST_F(GameTest, HeroTextsAndPicturesMatchQualityAndStars) {
    EXPECT_EQ(HeroUtil::QualityText(Quality::kYellow), "金");
    EXPECT_EQ(HeroUtil::QualityColor(Quality::kYellow), (Color{255, 180, 0}));
    // The names of the constants don't match the shown words: kYellow reads 金 and kGold reads 粉.
    // Go by the constant when you change a text.
    EXPECT_EQ(HeroUtil::QualityText(Quality::kGold), "粉");
    EXPECT_EQ(HeroUtil::QualityBgFile(Quality::kGreen), "MenuScene/heroqulitybg1.png");
    EXPECT_EQ(HeroUtil::QualityFrameFile(Quality::kGold), "MenuScene/heroqulity7.png");
    // Phase 0 adds no text, so a hero without stars reads 零星 alone.
    EXPECT_EQ(HeroUtil::StarName(0) + HeroUtil::PhaseName(0), "零星");
    EXPECT_EQ(HeroUtil::StarName(3) + HeroUtil::PhaseName(2), "三星二阶");
    // Troop types that a player can't train have an empty name or icon path instead of a
    // placeholder.
    EXPECT_EQ(HeroUtil::SoilderTypeName(SoilderType::kWallSoilder), "");
    EXPECT_EQ(HeroUtil::SoilderIcon(SoilderType::kGodMonster), "");
    EXPECT_EQ(HeroUtil::SoilderIcon(SoilderType::kArcher), "Icons/Skill/1003.png");
}

// The recommended points must raise the attack that the hero's skill uses.
TEST_F(GameTest, RecommendedPointsMatchAttackOfSkill) {
    for (const RecommendedValuesConfig& row : RecommendedValuesConfig::rows()) {
        const SkillConfig& skill = *SkillConfig::find(HeroConfig::find(row.id)->skill_id);
        // Exactly one of the two stats may be recommended. A magic skill needs Intelligence above
        // 0 and power at 0; for other skills it is the reverse.
        const bool isMagic = skill.herooo == DamageType::kMagicDamage;
        EXPECT_GT(isMagic ? row.Intelligence : row.power, 0) << HeroConfig::find(row.id)->name;
        EXPECT_EQ(isMagic ? row.power : row.Intelligence, 0) << HeroConfig::find(row.id)->name;
    }
}

TEST_F(GameTest, OnlyHeroesWithoutDrawingShowCommonPortrait) {
    constexpr int kWall = 1000, kGuanYu = 10001;
    OwnFiles files;
    files.write("images/Hero/10031.png", "");
    // Gives the wall an icon number that has no drawing. The pattern can't cross a closing brace,
    // so it stays inside this hero's entry. The group is written as $01 because $1 followed by
    // 9999 could be read as group 19.
    files.replace("tables/HeroConfig.json", R"(("hero_id": 1000, [^}]*"icon": )\d+)", "$019999");
    EXPECT_EQ(Hero::create({.heroId = kGuanYu})->getIcon(), "Hero/10001.png");
    // The wall falls back to the common portrait, while 关羽 above keeps his own picture although
    // the common one exists as well.
    EXPECT_EQ(Hero::create({.heroId = kWall})->getIcon(), "Hero/10031.png");
}
