/*
 * Checks the sciences of a legion, which strengthen the troops of the player's heroes. Each
 * science has a level that the legion researches and another that the player raises for himself,
 * and the bonus depends on both. enterWithSciences sets them through server messages; the tests
 * then read the bonus from FamilyRatingManager or a hero, and the red dots, tips and requests from
 * the client. One dialog spends the player's own currency and the other the legion's funds. The
 * last test compares the tables themselves.
 */
#include "FamilyTest.h"
#include "Grades/FamilyRatingManager.h"
#include "Hero/HeroManager.h"
#include "Legion/FamilyPanel.h"
#include "Serialize.h"
#include "Unlocks/FunctionNoticeManager.h"
#include "proto/Group1.pb.h"
#include "proto/Hero.pb.h"
#include "proto/Player.pb.h"
#include "shared/legion/ScienceTables.h"
#include "support/OwnFiles.h"

namespace {

using Troops = FamilyScienceTab;
// Attributes: science 101 raises the defence of foot soldiers, and the additional bonus raises the damage of all
// troops.
constexpr int kDefence = 114, kDamage = 115;

class FamilyScienceTest : public FamilyTest {
protected:
    // Sets all sciences to a level for the legion and one for the player. The level of the military office allows 10.
    void enterWithSciences(int research, int own, int title = 1) {
        // The player is the only member in this record, and his title decides whether he may
        // research.
        reply<msg::msgs12102>(
            "group_info { group_id: 3 money: 1000000 member_list { id: 7 title: " + std::to_string(title) + " } }");
        reply<msg::msgs12119>("building_list { type: 4 level: 2 }");
        std::string levels;
        for (const int troops : {1, 2, 3, 4}) {
            // The ids are the troop type times 100 plus 1 or 2, which gives eight sciences from
            // 101 to 402.
            for (const int id : {troops * 100 + 1, troops * 100 + 2}) {
                levels +=
                    "group_technology { id: " + std::to_string(id) + " level: " + std::to_string(research) + " } ";
                levels +=
                    "role_group_technology { id: " + std::to_string(id) + " level: " + std::to_string(own) + " } ";
            }
        }
        reply<msg::msgs12154>(levels);
        forgetSent();
    }
    Node& open(const char* name) {
        Node* dialog = scene().openDialog(std::string("Family.") + name);
        wait(0.5f);
        return *dialog;
    }
    // An attribute that isn't there reads as 0. Tests that care about the difference use count()
    // or empty() instead.
    double attrOf(Troops troops, int attribute) { return ratings().getScienceAttr(troops)[attribute]; }
    FamilyRatingManager& ratings() { return FamilyRatingManager::instance(); }
};

}  // namespace

TEST_F(FamilyScienceTest, ScienceBonusUsesLowerOfLegionAndPlayerLevel) {
    enterWithSciences(3, 10);
    // The legion's 3 is the lower level, and each level gives 0.004, so the bonus is 0.012. The
    // player's 10 levels don't count beyond that.
    EXPECT_DOUBLE_EQ(attrOf(Troops::kBuBing, kDefence), 0.012);
    EXPECT_EQ(ratings().getScienceAttr(Troops::kQiBing).count(kDefence), 0u);
    Node& panel = open("FamilyScienceUpPanel");
    // The player's level comes first, then the legion's.
    EXPECT_EQ(textOf(panel, "list.scrollNode0.level"), "Lv.10/3");
    EXPECT_EQ(textOf(panel, "list.scrollNode0.now"), "+1.20%");
    EXPECT_EQ(textOf(panel, "list.scrollNode0.need"), Serialize::text("family_scienceNeedsResearch"));
    reply<msg::msgs12155>("id: 101 level: 4");  // takes effect immediately
    EXPECT_DOUBLE_EQ(attrOf(Troops::kBuBing, kDefence), 0.016);
    push<msg::msgs12109>("");
    EXPECT_TRUE(ratings().getScienceAttr(Troops::kBuBing).empty());
}

TEST_F(FamilyScienceTest, UnknownTroopTypeHasNoSciences) {
    enterWithSciences(3, 10);
    expectErrors();  // the name of the troop type is missing, too
    // Tab 99 belongs to no troop type. The dialog must still open, with an empty list.
    Node* panel = scene().openDialog("FamilyRating.FamilyScienceUpPanel", {{"tab", 99}});
    wait(0.5f);
    EXPECT_EQ(panel->find("list.scrollNode0"), nullptr);
}

TEST_F(FamilyScienceTest, DamageBonusDependsOnLowestScience) {
    const auto layer = [this] { return ratings().getScienceData()->getScienceAddLevel(); };
    enterWithSciences(5, 5);
    // Level 5 in all sciences gives the first layer and level 10 the second.
    EXPECT_EQ(layer(), 1);
    EXPECT_DOUBLE_EQ(attrOf(Troops::kCheBing, kDamage), 0.05);
    enterWithSciences(10, 10);
    EXPECT_EQ(layer(), 2);
    // One science at level 4 is enough to lose both layers, whatever the others have.
    reply<msg::msgs12154>("role_group_technology { id: 402 level: 4 }");
    EXPECT_EQ(layer(), 0);
    EXPECT_DOUBLE_EQ(attrOf(Troops::kCheBing, kDamage), 0);
    enterWithSciences(25, 30);
    EXPECT_EQ(layer(), 4);
    // The next layer equals the current one, so 4 is the last.
    EXPECT_EQ(ratings().getScienceData()->getScienceNextAddLevel(), 4);
    EXPECT_DOUBLE_EQ(attrOf(Troops::kCheBing, kDamage), 0.1);
}

TEST_F(FamilyScienceTest, HeroGetsScienceBonusOfHisTroopType) {
    push<msg::msgs10400>("hero_list { id: 70 type_id: 10001 }");
    Hero& hero = *HeroManager::instance().getHeroByUid(70);
    // Soldiers of type 1 are the foot soldiers, whose defence science 101 raises. Five levels of
    // 0.004 give the 0.02 below.
    hero.setCurSoilder(1);
    const double before = hero.getAttr(kDefence);
    enterWithSciences(5, 5);
    EXPECT_DOUBLE_EQ(hero.getAttr(kDefence), before + 0.02);
    push<msg::msgs12109>("");
    EXPECT_DOUBLE_EQ(hero.getAttr(kDefence), before);
}

TEST_F(FamilyScienceTest, ScienceIsMarkedWhenPlayerCanRaiseAndPayIt) {
    enterWithSciences(2, 1);
    // The player's level 1 is below the legion's 2, so just the currency is missing.
    EXPECT_FALSE(FeatureUpgrade::isAvailable(FunctionOpenId::kSciences));
    push<msg::msgs10201>("type: 16 value: 5000");
    EXPECT_TRUE(FeatureUpgrade::isAvailable(FunctionOpenId::kSciences));
    // Both levels are 2 now. The player has caught up with the legion, so the mark goes out
    // although he has spent nothing.
    enterWithSciences(2, 2);
    EXPECT_FALSE(FeatureUpgrade::isAvailable(FunctionOpenId::kSciences));
}

// The red dot and the button for research use the same conditions.
TEST_F(FamilyScienceTest, ResearchRedDotDependsOnPostFundsAndMilitaryOffice) {
    // Title 4 may research and title 5 may not. The military office allows level 10, so a science
    // at 9 can rise once more, while one at 10 or higher can't.
    const struct {
        int research, title;
        bool isLit;
    } kCases[] = {{1, 1, true},   {1, 4, true},   {1, 5, false}, {9, 1, true},
                  {10, 1, false}, {25, 1, false}, {99, 1, false}};
    for (const auto& [research, title, isLit] : kCases) {
        SCOPED_TRACE(std::to_string(research) + " " + std::to_string(title));
        enterWithSciences(research, 0, title);
        EXPECT_EQ(ratings().scienceResearchRed(Troops::kBuBing), isLit);
    }
    enterWithSciences(9, 0);
    // At level 9 the fixture's 1000000 is exactly the price, as the dot is lit with it and goes
    // out when a single coin is missing.
    families().changeFamily([](FamilyModel& family) { family.costFunds(1); });
    EXPECT_FALSE(ratings().scienceResearchRed(Troops::kBuBing));
}

TEST_F(FamilyScienceTest, RefusedResearchCostsNoFunds) {
    enterWithSciences(1, 0);
    Node& panel = open("FamilyScienceResearchPanel");
    tap(panel, "list.scrollNode0.ok");
    EXPECT_SENT("msgc12155", "id: 101");
    expectErrors();
    reply<msg::msgs12155>("err_code: 12205");
    // The refusal brings an error code only, so neither the funds nor the level may have changed
    // after the tap.
    EXPECT_EQ(family().getFunds(), 1000000);
    EXPECT_EQ(textOf(panel, "list.scrollNode0.now"), "当前等级上限:1");
    wait(2);
    tap(panel, "list.scrollNode0.ok");
    reply<msg::msgs12155>("id: 101 level: 2");
    // No message carries the new funds. The client itself takes off the price of 200000 when the
    // success arrives.
    EXPECT_EQ(family().getFunds(), 800000);
    EXPECT_EQ(textOf(panel, "list.scrollNode0.now"), "当前等级上限:2");
}

// The tables lack the first science of the foot soldiers.
class MissingScienceTest : public FamilyScienceTest {
protected:
    // GoogleTest runs the constructor before SetUp, so the table is already changed when the
    // fixture is set up. Renaming the id to 999 makes the row for 101 unfindable.
    MissingScienceTest() { m_files.replace("tables/TechnologyUpgradeConfig.json", R"("id": 101,)", R"("id": 999,)"); }

private:
    OwnFiles m_files;
};

TEST_F(MissingScienceTest, OtherSciencesAreShown) {
    expectErrors();  // they name the missing row
    enterWithSciences(3, 1);
    Node& panel = open("FamilyScienceUpPanel");
    // Foot soldiers have two sciences. Without 101, science 102 moves up into the first row, and
    // no empty row stays behind.
    EXPECT_EQ(textOf(panel, "list.scrollNode0.level"), "Lv.1/3");
    EXPECT_EQ(panel.find("list.scrollNode1"), nullptr);
    EXPECT_TRUE(ratings().scienceHaveReward()) << "other sciences can be researched";
}

// The mark on a science's picture and the button use the same conditions.
TEST_F(FamilyScienceTest, UnaffordableScienceIsGreyAndShowsTip) {
    // Checks all signs of a refusal together: a grey button, no mark on the picture, a tip with
    // the reason and no request. The button has to react to the tap despite its looks.
    const auto expectRefused = [this](Node& panel, const char* reason) {
        const std::string row = "list.scrollNode0.";
        EXPECT_FALSE(panel.need<Button>(row + "ok").looksEnabled());
        EXPECT_FALSE(isShown(panel, row + "item.up"));
        forgetSent();
        tap(panel, row + "ok");
        EXPECT_EQ(tips(), std::vector<std::string>{reason});
        EXPECT_NOTHING_SENT();
        wait(3);
    };
    enterWithSciences(2, 1);
    Node& own = open("FamilyScienceUpPanel");
    expectRefused(own, "贡献币不足");
    push<msg::msgs10201>("type: 16 value: 5000");
    // The dialog was open when the currency arrived and has to follow the push.
    EXPECT_TRUE(own.need<Button>("list.scrollNode0.ok").looksEnabled());
    scene().closeAllDialog();
    Node& research = open("FamilyScienceResearchPanel");
    EXPECT_TRUE(research.need<Button>("list.scrollNode0.ok").looksEnabled());
    // This leaves 1 of the 1000000, so the funds are the only obstacle.
    families().changeFamily([](FamilyModel& family) { family.costFunds(999'999); });
    expectRefused(research, "军团资金不足");
}

TEST_F(FamilyScienceTest, ResearchWithoutPermissionShowsTip) {
    // Two obstacles meet here: level 10 is the most that the office allows, and title 5 may not
    // research. The row names the office, the tip the missing right.
    enterWithSciences(10, 0, 5);
    Node& panel = open("FamilyScienceResearchPanel");
    EXPECT_EQ(textOf(panel, "list.scrollNode0.need"), "军机处3级");
    forgetSent();
    tap(panel, "list.scrollNode0.ok");
    EXPECT_EQ(tips(), std::vector{Serialize::text("family_scienceNoPower")});
    EXPECT_NOTHING_SENT();
    push<msg::msgs12109>("");
    wait(0.5f);
    // A dialog about the legion must close when the player leaves it.
    EXPECT_EQ(scene().getDialog("FamilyScienceResearchPanel"), nullptr);
}

// Views and heroes need each of these rows.
TEST_F(FamilyScienceTest, EachScienceHasRowsForAllLevels) {
    for (const Troops troops : kFamilyScienceTabs) {
        for (const int id : GameScienceData::getScienceIds(troops)) {
            SCOPED_TRACE(id);
            ASSERT_NE(TechnologyResearchConfig::find(id), nullptr);
            const auto own = TechnologyUpgradeConfig::find(id);
            // This has to be an ASSERT, as the next lines dereference the row.
            ASSERT_NE(own, nullptr);
            // The three lists run in parallel, so a shorter one would leave a level without its
            // value.
            EXPECT_EQ(own->attribute.size(), own->upgrade_cost.size());
            EXPECT_EQ(own->level.size(), own->upgrade_cost.size());
        }
    }
}
