/*
 * Checks how activated achievements give souls to a country, how souls decide the stage of its
 * array, and how the weakest country limits the resonance level of all four. GameArrayData
 * computes this from a set of achievement ids, while ArrayManager holds the player's set, which
 * server replies replace or extend. The later tests follow this set into the attributes of heroes,
 * the offers for activation and the dialogs with their red dots.
 */
#include <nlohmann/json.hpp>
#include <ranges>

#include "CountryArrays/ArrayManager.h"
#include "RedDot/RedDotManager.h"
#include "Util/FindIn.h"
#include "Util/NodeUtil.h"
#include "platform/Label.h"
#include "proto/CampsHalo.pb.h"
#include "support/HeroTest.h"

using namespace AttrType;

namespace {

using Strings = std::vector<std::string>;

class CountryArrayTest : public HeroTest {
protected:
    ArrayManager& arrays() { return ArrayManager::instance(); }
    // Returns achievements of a country that together give exactly this number of souls.
    static std::set<int> withSouls(int country, int souls) {
        std::set<int> ids;
        // Goes from the last row to the first and takes each row that still fits into the
        // remaining souls, so the sum can't exceed the wanted number. `souls` is the rest that is
        // left to fill.
        for (const auto& row : GameArrayData::Achievement::rows() | std::views::reverse) {
            if (row.country != country || row.deployment_soul > souls) continue;
            ids.insert(row.id);
            souls -= row.deployment_soul;
        }
        return ids;
    }
};

}  // namespace

TEST_F(CountryArrayTest, SoulsDecideStagesAndResonanceLevel) {
    // The unknown id 4711 adds nothing: 1101 and 1102 alone give the 30 souls.
    EXPECT_EQ(GameArrayData({1101, 1102, 4711}).getSoulNum(1), 30);
    EXPECT_TRUE(GameArrayData().getArrayAttr(1).empty());

    std::set<int> all;
    // Country 2 gets fewer souls than the others. Its 1000 reach stage 1, but the resonance needs
    // 1500 in each country for level 2, so it stays at 1 for everyone.
    for (int country = 1; country <= 4; ++country) all.merge(withSouls(country, country == 2 ? 1000 : 2500));
    const GameArrayData data(all);
    EXPECT_EQ(data.getArrayStage(2), 1);
    EXPECT_EQ(data.getArrayStage(1), 2);
    EXPECT_EQ(data.getAddLevel(), 1);
    EXPECT_EQ(data.getNextAddLevel(), 2);
    // The two stages raise different attributes by 0.1. The resonance adds 0.03 to the first of them.
    EXPECT_NEAR(valueIn(data.getArrayAttr(1), kMaxHpRatio), 0.1 + 0.03, 1e-9);
    EXPECT_NEAR(valueIn(data.getArrayAttr(1), kBothDamageAddRatio), 0.1, 1e-9);
    EXPECT_EQ(valueIn(data.getArrayAttr(2), kBothDamageAddRatio), 0);

    // With all achievements in the tables, a lord reaches the highest stages and the highest resonance.
    for (const auto& row : GameArrayData::Achievement::rows()) all.insert(row.id);
    const GameArrayData complete(all);
    EXPECT_EQ(complete.getAddLevel(), 5);
    // At the highest level, the next level is the same one, so callers don't get a level without a
    // table row.
    EXPECT_EQ(complete.getNextAddLevel(), 5);
    for (int country = 1; country <= 4; ++country) {
        EXPECT_EQ(complete.getArrayStage(country), 5);
        EXPECT_EQ(complete.getDes(country), GameArrayData::getMaxDes(country));
        EXPECT_LE(complete.getDes(country).size(), 5u);
        EXPECT_EQ(complete.getDataByType(country, 1)->id, country * 1000 + 129);
    }
}

TEST_F(CountryArrayTest, ResonanceDialogMarksCountryWithTooFewSouls) {
    for (const auto& [souls, level, text] : {std::tuple(490, "0级", "490/500"), std::tuple(500, "1级", "500/1500")}) {
        SCOPED_TRACE(souls);
        std::string reached;
        for (int country = 1; country <= 4; ++country) {
            // Only country 3 varies. With 490 souls it alone keeps the resonance at level 0,
            // although the other three have 500.
            for (const int id : withSouls(country, country == 3 ? souls : 500))
                reached += "id: " + std::to_string(id) + " ";
        }
        reply<msg::msgs13600>(reached);
        const Dialog& panel = *scene().openDialog("Awake.CountryArrayResonatePanel");
        EXPECT_EQ(textOf(panel, "level"), level);
        EXPECT_EQ(panel.need<Label>("wu.num").getShownText(), text);
        EXPECT_EQ(panel.need("wu.icon").getOpacity(), 90);
        // An icon is dimmed to 90 while its country lacks souls for the next level. With 490 in
        // wu, shu already has its 500 and is bright. Once level 1 is reached, the target rises to
        // 1500 and both are dimmed.
        EXPECT_EQ(panel.need("shu.icon").getOpacity(), souls < 500 ? 255 : 90);
        scene().closeAllDialog();
    }
}

TEST_F(CountryArrayTest, ArrayStrengthensAllHeroesOfItsCountry) {
    own(card(kGuanYu) + card(kCaoCao));
    const double shu = hero(kGuanYu).getAttr(kPower), wei = hero(kCaoCao).getAttr(kPower);
    const double other = hero(kZhangFei).getAttr(kPower);  // the player doesn't own this hero
    reply<msg::msgs13600>("id: 1101 id: 1102");
    EXPECT_NEAR(hero(kGuanYu).getAttr(kPower), shu + 8, 1e-9);
    EXPECT_NEAR(hero(kZhangFei).getAttr(kPower), other + 8, 1e-9);
    EXPECT_NEAR(hero(kCaoCao).getAttr(kPower), wei, 1e-9);
    // An empty list replaces the old one, so the bonus disappears again.
    reply<msg::msgs13600>();
    EXPECT_NEAR(hero(kGuanYu).getAttr(kPower), shu, 1e-9);
}

TEST_F(CountryArrayTest, ArrayActivationIsOfferedOnlyForReachedAchievements) {
    setLord(40);
    // Level 29 is one below the requirement of 1101, and the completed awakening doesn't count yet
    // at lord level 40.
    own(card(kGuanYu, "level: 29 starLv: 25 awake { level: 2 }"));
    reply<msg::msgs13600>("id: 1201 id: 1203");
    EXPECT_EQ(arrays().getSoulItemList(1).size(), 2u);  // achievements with awakening require a higher lord level
    EXPECT_FALSE(arrays().hasArrayActivation(1));       // 1101 needs a hero of level 30, and 1202 needs three heroes
    EXPECT_FALSE(arrays().hasArrayActivation());
    own(card(kGuanYu, "level: 30"));
    EXPECT_TRUE(arrays().hasArrayActivation(1));
    EXPECT_FALSE(arrays().hasArrayActivation(2));
    setLord(49);
    // The hero is back at level 29, so only the achievement for awakening could be offered. Lord
    // level 49 is still too low for it, and 50 is enough.
    own(card(kGuanYu, "level: 29 awake { level: 2 }"));
    EXPECT_FALSE(arrays().hasArrayActivation(1));
    setLord(50);
    own(card(kGuanYu, "level: 29 awake { level: 2 }"));
    EXPECT_TRUE(arrays().hasArrayActivation(1));
}

TEST_F(CountryArrayTest, ActivatedAchievementIsShownOnlyAfterReply) {
    // The red dots must be registered before the panel is opened, since the test looks for one on
    // `troop1`.
    RedDotManager::instance().initRedDots();
    setLord(40);
    own(card(kGuanYu, "level: 30") + card(kCaoCao));
    Dialog& panel = *scene().openDialog("CountryArrayPanel");
    EXPECT_SENT("msgc13600", "");
    wait(1);
    const std::string row = "soul.updateItem1.";
    EXPECT_EQ(textOf(panel, row + "num2"), "1名蜀将达到30级(1/1)");
    EXPECT_TRUE(hasRedDot(panel.need("troop1")));
    EXPECT_TRUE(isShown(panel, "soul.updateItem2.button2"));
    tap(panel, row + "button1");
    EXPECT_SENT("msgc13601", "id: 1101");
    // A reply with an error code leaves the row unchanged, and the same achievement can be tapped
    // again.
    reply<msg::msgs13601>("id: 1101 err_code: 11501");
    EXPECT_EQ(textOf(panel, row + "num2"), "1名蜀将达到30级(1/1)");
    wait(2);
    tap(panel, row + "button1");
    reply<msg::msgs13601>("id: 1101");
    // The next achievement of the same kind takes over the row, now with level 35 as its goal.
    EXPECT_EQ(textOf(panel, row + "num2"), "1名蜀将达到35级(0/1)");
    EXPECT_EQ(textOf(panel, "sky.num"), "阵魂： 0");  // the new souls are still flying to the counter
    // Changing the country during the flight must not carry the souls over to country 2. Back at
    // country 1, the counter ends at 10.
    tap(panel, "troop2");
    EXPECT_EQ(textOf(panel, "sky.num"), "阵魂： 0");
    tap(panel, "troop1");
    wait(1.5f);
    EXPECT_EQ(textOf(panel, "sky.num"), "阵魂： 10");
    EXPECT_FALSE(hasRedDot(panel.need("troop1")));
    tap(panel, "troop2");
    EXPECT_EQ(textOf(panel, "sky.name"), "白\n虎\n阵");
    // Country 2 has no souls, so its first stage has no star and the text names the 1000 souls
    // that it needs.
    EXPECT_FALSE(isShown(panel, "sky.value.value1.star"));
    EXPECT_EQ(textOf(panel, "sky.value.value1.text"), "1.全体魏将兵力加成+10%  （阵魂1000激活）");
}
