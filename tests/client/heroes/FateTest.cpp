/*
 * Checks when a fate can be raised, how its texts read, and how the fate tab and its details
 * dialog react. Game state comes in as protobuf text through own(), push() and reply(), and fate()
 * then looks the fate up again, so each check sees the state set just before it. The first two
 * tests stay with the model, while the last two open HeroPanel, tap through it and compare texts,
 * tips and sent messages.
 */
#include <nlohmann/json.hpp>

#include "Fates/FateInfo.h"
#include "Hero/HeroPanel.h"
#include "RedDot/RedDotManager.h"
#include "Util/NodeUtil.h"
#include "proto/Building.pb.h"
#include "proto/Fatalism.pb.h"
#include "support/HeroTest.h"

namespace {

using Strings = std::vector<std::string>;

class FateTest : public HeroTest {
protected:
    // Ids of fates that require another hero (kBrothers), a weapon and cavalry (kBlade), or a treasure (kFan). The
    // other two are ids of heroes.
    static constexpr int kBrothers = 10001, kBlade = 10013, kFan = 10014, kGuanXing = 10016, kYueying = 10012;

    void SetUp() override {
        HeroTest::SetUp();
        setLord(60);
    }
    // Returns a copy made at the time of the call, so call it again after own() or push(). The
    // lookup is dereferenced directly, so fateId must belong to heroId.
    HeroFate fate(int fateId, int heroId = kGuanYu) { return *heroes().getFateInfo().getFate(heroId, fateId); }
    // Builds the part of a card that sets a fate's level. The trailing space lets further fields
    // follow, as in at(10001, 3) + "starLv: 15".
    static std::string at(int fateId, int level) {
        return "fatalism_list { id: " + std::to_string(fateId) + " level: " + std::to_string(level) + " } ";
    }
};

}  // namespace

TEST_F(FateTest, FateLevelRequiresStarsOfAllItsHeroes) {
    own(card(kGuanYu));
    EXPECT_FALSE(fate(kBrothers).canUpgrade());  // 张飞 is missing
    own(card(kGuanYu) + card(kZhangFei));
    EXPECT_TRUE(fate(kBrothers).canUpgrade());
    EXPECT_EQ(fate(kBrothers).getNeedText(), "拥有关羽，拥有张飞");
    struct Case {
        int level, guan, zhang;
        bool isMet;
    };
    // Each level asks for five more starLv from both heroes. At level 1, 5 and 4 fail while 5 and
    // 5 pass; level 3 needs 15 from each, and level 5 needs 25.
    for (const Case& c : {Case{1, 5, 4, false}, Case{1, 5, 5, true}, Case{3, 15, 14, false}, Case{5, 25, 25, true},
                          Case{6, 25, 25, false}}) {  // level 6 is the last one
        own(card(kGuanYu, at(kBrothers, c.level) + "starLv: " + std::to_string(c.guan)) +
            card(kZhangFei, "starLv: " + std::to_string(c.zhang)));
        EXPECT_EQ(fate(kBrothers).canUpgrade(), c.isMet) << c.level;
    }
    own(card(kGuanYu, at(kBrothers, 3)));
    // The text counts five starLv as one star, so 3星 stands for the 15 that level 3 needs above.
    EXPECT_EQ(fate(kBrothers).getNeedText(), "关羽达到3星，张飞达到3星");
    EXPECT_EQ(fate(kBrothers).getDescByLevel(1), "初始宿命：计策攻击提升66");
    EXPECT_EQ(fate(kBrothers).getDescByLevel(3), "二星宿命：计策攻击提升213");
    EXPECT_EQ(fate(10003).getDescByLevel(2), "一星宿命：伤害减免提升2.00%");
}

TEST_F(FateTest, FateConditionsIncludeEquipmentAndTroops) {
    // `more` goes into the weapon, item 5, while the treasure, item 6, stays at star 1 throughout.
    const auto bag = [](const char* more) {
        return std::string("bag_item_list { id: 5 type_id: 30001 num: 1 ") + more +
               " } bag_item_list { id: 6 type_id: 72005 num: 1 msg_magic_weapon_info { star: 1 } }";
    };
    const std::string troops = at(kBlade, 1) + "force_type_list { type: 2 level: 2 } ";
    push<msg::msgs10600>(bag("strength_level: 1"));
    own(card(kGuanXing, troops + "starLv: 5 force_type: 2"));
    EXPECT_FALSE(fate(kBlade, kGuanXing).canUpgrade());
    own(card(kGuanXing, troops + "starLv: 5 force_type: 2 equips_pos: 1 equips_id: 5"));
    EXPECT_FALSE(fate(kBlade, kGuanXing).canUpgrade());
    push<msg::msgs10600>(bag("strength_level: 2"));
    own(card(kGuanXing, troops + "starLv: 5 force_type: 2 equips_pos: 1 equips_id: 5"));
    EXPECT_FALSE(fate(kBlade, kGuanXing).canUpgrade());  // the barracks for cavalry are missing
    push<msg::msgs11500>("building_list { id: 3 type: 2 index: 2 level: 5 }");
    EXPECT_TRUE(fate(kBlade, kGuanXing).invitesUpgrade());
    // If the hero leads another troop type, the fate can be raised, but the game doesn't recommend it.
    own(card(kGuanXing, troops + "starLv: 5 force_type: 1 equips_pos: 1 equips_id: 5"));
    EXPECT_FALSE(fate(kBlade, kGuanXing).invitesUpgrade());
    EXPECT_TRUE(fate(kBlade, kGuanXing).canUpgrade());

    own(card(kYueying, at(kFan, 1) + "starLv: 5 magic_weapon_id: 6"));
    EXPECT_TRUE(fate(kFan, kYueying).canUpgrade());
    // The hero now has the 10 starLv for level 2, but the treasure is still at star 1, and one
    // unmet condition blocks the fate.
    own(card(kYueying, at(kFan, 2) + "starLv: 10 magic_weapon_id: 6"));
    EXPECT_FALSE(fate(kFan, kYueying).canUpgrade());
    EXPECT_EQ(fate(kFan, kYueying).getNeedText(), "黄月英达到2星，卧龙扇星级达到2星");
}

TEST_F(FateTest, FateCanBeActivatedFromItsDetails) {
    RedDotManager::instance().initRedDots();
    own(card(kGuanYu) + card(kZhangFei));
    auto& panel = scene().openDialog<HeroPanel>({.heroId = kGuanYu, .tab = "fate"});
    wait(1);
    // Drops what was sent while the panel opened, so that the checks below see the messages of the
    // taps alone.
    clearSent();
    EXPECT_TRUE(hasRedDot(panel.need("teb5")));
    const std::string row = "FateTabNode.scrollView.scrollNode0.";
    EXPECT_TRUE(isShown(panel, row + "invalid"));
    tap(panel, row + "chakan");
    Dialog& dialog = needDialog("FateInfoPanel");
    tap(dialog, "jihuobutton");
    EXPECT_SENT("msgc13101", "fatalism_id: 10001 card_id: " + std::to_string(uidOf(kGuanYu)));
    reply<msg::msgs13101>("card_id: " + std::to_string(uidOf(kGuanYu)) + " fatalism { id: 10001 level: 1 }");
    EXPECT_EQ(tips(), (Strings{"激活成功"}));
    EXPECT_EQ(textOf(panel, row + "state"), "初始宿命：计策攻击提升66");
    wait(2);
    // The next level needs more stars, so this tap must end in a tip without a request to the
    // server.
    tap(dialog, "jihuobutton");
    EXPECT_EQ(tips(), (Strings{"条件不足"}));
    EXPECT_NOTHING_SENT();
    // At the highest level the button is hidden.
    reply<msg::msgs13101>("card_id: " + std::to_string(uidOf(kGuanYu)) + " fatalism { id: 10001 level: 6 }");
    EXPECT_FALSE(isShown(dialog, "jihuobutton"));
    EXPECT_EQ(textOf(dialog, "updesc"), "宿命已达最高等级");
}

TEST_F(FateTest, ButtonOpensFateOfShownHeroAfterPaging) {
    own(card(kGuanYu) + card(kZhangFei));
    auto& panel = scene().openDialog<HeroPanel>({.heroId = kGuanYu, .tab = "fate"});
    wait(1);
    tap(panel, "you");
    const std::string row = "FateTabNode.scrollView.scrollNode0.";
    EXPECT_EQ(textOf(panel, row + "name"), fate(10004, kZhangFei).getName());
    tap(panel, row + "chakan");
    // The panel was opened with kGuanYu, so this fails if the button still uses the hero from the
    // opening arguments.
    EXPECT_EQ(textOf(needDialog("FateInfoPanel"), "title"), fate(10004, kZhangFei).getName());
}
