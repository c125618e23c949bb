/*
 * Checks the requests that wear, combine, recast and save runes, and the attributes and skills of
 * runes from rewards. The tests put runes of a chosen quality into the bag, send requests written
 * as text and compare the reply, the change of the lord's items and the stored rune. Steps within
 * a test build on each other: a rune taken from one hero is worn by the next, and a recast must be
 * made before it can be saved.
 */
#include <set>

#include "ServerTest.h"
#include "activities/Missions.h"
#include "heroes/Heroes.h"
#include "items/Items.h"
#include "proto/Runestone.pb.h"
#include "proto/Wash.pb.h"
#include "proto/hero2.pb.h"
#include "shared/heroes/HeroTables.h"
#include "shared/heroes/RuneTables.h"

namespace {
constexpr int kInk = 50901;

class RuneRulesTest : public ServerTest {
protected:
    // The type id is 50000 plus the quality, so rune(4) adds an item of type 50004 and returns its
    // uid. Such a rune starts without skills, unlike one from giveItems(); the test of saving a
    // recast relies on that.
    int64_t rune(int quality) {
        msg::msgbagitem item;
        item.set_type_id(50000 + quality);
        return addItem(player, item);
    }
    static std::string number(int64_t value) { return std::to_string(value); }
};
}  // namespace

TEST_F(RuneRulesTest, WornRunesAndClosedSlotsAreRefused) {
    constexpr int64_t kGuan = 7001, kZhang = 7002;
    // The lord's saved data already has a rune in this slot, so the request below is an exchange.
    // Position 1 in a request is index 0 in the list. The old uid must be read before the exchange
    // overwrites it.
    const int64_t old = findHero(player, kGuan)->runestone_id_list(0), next = rune(4);
    const std::string place = " card_id: " + number(kGuan) + " pos: 1";
    ask<msg::msgc10461>("item_uid: " + number(next) + place);
    // The whole list is compared in order, so an additional push fails the test, and so does a
    // push that comes after the reply 10461.
    EXPECT_EQ(received(), (std::vector<std::string>{"msgs10601", "msgs10601", "msgs10407", "msgs10461"}));
    EXPECT_EQ(findHero(player, kGuan)->runestone_id_list(0), next);
    EXPECT_EQ(findItem(player, old)->equip_card_id(), 0);
    EXPECT_EQ(findItem(player, next)->equip_card_id(), kGuan);
    const std::string zhang = " card_id: " + number(kZhang) + " pos: 1";
    // Since the exchange nobody wears the old rune, so only the closed slot can be the reason for
    // the second refusal.
    for (const std::string& request :
         {"item_uid: " + number(next) + " card_id: " + number(kGuan) + " pos: 2",  // a hero already wears the rune
          "item_uid: " + number(old) + zhang})                                     // the slot is closed
        EXPECT_EQ(ask<msg::msgc10461>(request), "err_code: 该符石当前无法使用");
    command("hero 10002 50 10");
    // Exactly as many pieces as the request then takes, so the lord has none left afterwards.
    setItems(pieceOf(10002), 10);
    ask<msg::msgc10465>(zhang);
    EXPECT_EQ(gains(), "金币 -50000, 张飞碎片 -10");
    EXPECT_FALSE(has(ask<msg::msgc10461>("item_uid: " + number(old) + zhang), "err_code"));
    // The uid 0 takes the rune off. The count stays at 2, one for each hero who put on a rune:
    // neither refused requests nor taking off may add to it.
    ask<msg::msgc10461>("item_uid: 0" + place);
    EXPECT_EQ(timesDone(player, ProgressType::kRuneWorn), 2);
    EXPECT_EQ(findHero(player, kGuan)->runestone_id_list(0), 0);
    EXPECT_EQ(findItem(player, next)->equip_card_id(), 0);
}

TEST_F(RuneRulesTest, FiveRunesOfOneQualityAlwaysMakeNextQuality) {
    std::string all;
    for (int i = 0; i < 5; ++i) all += "material_list: " + number(rune(4)) + " ";
    const std::string twice = "material_list: " + number(rune(2));
    // The same uid twice must be refused, or one rune would count as two materials.
    EXPECT_EQ(ask<msg::msgc10462>(twice + " " + twice), "err_code: 该符石当前无法使用");
    // "material_list: " has 15 characters, so the search starts at the first uid and finds the
    // space behind it. This cuts out the first entry, a rune of quality 4, which can't be combined
    // with one of quality 2.
    EXPECT_EQ(ask<msg::msgc10462>(twice + " " + all.substr(0, all.find(' ', 15))), "err_code: 该符石当前无法使用");
    const int64_t before = countOf(player, 50005);
    // The first 24 characters end right behind "200"; the rest of the reply isn't compared here.
    EXPECT_EQ(ask<msg::msgc10462>(all).substr(0, 24), "result: 1 add_value: 200");
    EXPECT_EQ(countOf(player, 50005), before + 1);
    EXPECT_EQ(bagItems(player).rbegin()->second.type_id(), 50005);
    EXPECT_EQ(bagItems(player).rbegin()->second.msgrunestone_info().atr_id_list_size(), 2);
    EXPECT_EQ(ask<msg::msgc10466>(), "err_code: 尚未达到领取条件");  // 200 points aren't enough
    EXPECT_EQ(player.role().info.runnestone_composite_return(), 200);
    // Sets the points directly. At 200 points for five runes of quality 4, it would take 5 such
    // combinations to reach 1000.
    player.role().info.set_runnestone_composite_return(1000);
    EXPECT_EQ(ask<msg::msgc10466>(), "cost_value: 1000");
    EXPECT_EQ(gains(), "虎纹宝匣 +1");
    EXPECT_EQ(player.role().info.runnestone_composite_return(), 0);
}

TEST_F(RuneRulesTest, FailedRunesReturnInk) {
    std::string reply = "result: 1";
    // The loop ends at the first failure. 50 successes in a row have a chance of 0.4 to the power
    // of 50, so the limit is practically never reached. gains() covers only the last request,
    // hence two runes and not those of earlier tries.
    for (int i = 0; i < 50 && has(reply, "result: 1"); ++i)  // two runes have a chance of 40 %
        reply = ask<msg::msgc10462>("material_list: " + number(rune(4)) + " material_list: " + number(rune(4)));
    EXPECT_EQ(gains(), "破军符 -2, 符墨 +20");
}

TEST_F(RuneRulesTest, RuneFromRewardHasAttributesAndSkills) {
    giveItems(player, {{50003, 1}});
    const auto& given = findItem(player, uidOf(player, 50003))->msgrunestone_info();
    EXPECT_GT(given.atr_id_list_size(), 0);
    EXPECT_GT(given.skill_list_size(), 0);
    // Skills and attributes are random, so 30 runes give a repeated one many chances to show up.
    // The loop checks the whole bag: no attribute twice and no two skills of the same type in a
    // rune.
    giveItems(player, {{50006, 30}});
    for (const auto& [uid, item] : bagItems(player)) {
        const auto& attributes = item.msgrunestone_info().atr_id_list();
        EXPECT_EQ(std::set(attributes.begin(), attributes.end()).size(), static_cast<size_t>(attributes.size()));
        std::set<int> kinds;
        for (const auto skill : item.msgrunestone_info().skill_list())
            EXPECT_TRUE(kinds.insert(PassiveSkillTakeConfig::find(skill)->type).second);
    }
}

TEST_F(RuneRulesTest, RareItemGuaranteesRareSkillsInRecastRune) {
    constexpr int kRareItem = 50902;
    const std::string request = " is_use_specialitem: 1 item_uid: ", best = request + number(rune(4));
    setItems(kRareItem, 0);
    EXPECT_EQ(ask<msg::msgc10463>(best), "err_code: 物品不足");
    // The refusal must come before anything is paid, so neither gold nor ink may be missing.
    EXPECT_EQ(gains(), "");
    // One more than the 8 recasts need. The ninth is still there for the rune of quality 3 at the
    // end, so that request doesn't spare it merely because none is left.
    setItems(kRareItem, 9);
    setItems(kInk, 200);
    for (int i = 0; i < 8; ++i) {
        const auto info = get<msg::msgs10463, msg::msgc10463>(best).item_preview().msgrunestone_info();
        EXPECT_EQ(gains(), "金币 -40000, 符墨 -16, 朱砂 -1");
        EXPECT_GT(info.skill_list_size(), 0);
        for (const auto id : info.skill_list()) {
            const RuneSkillConfig& skill = *RuneSkillConfig::find(id);
            EXPECT_TRUE(skill.isRare || skill.quality == 1) << id << ": the lowest quality has no rare skills";
        }
    }
    ask<msg::msgc10463>(request + number(rune(3)));
    // The price grows with the quality, by 10000 gold and 4 ink each: 40000 and 16 for quality 4,
    // 30000 and 12 for quality 3.
    EXPECT_EQ(gains(), "金币 -30000, 符墨 -12") << "no rare item exists for this rune";
}

TEST_F(RuneRulesTest, RecastRuneChangesOnlyWhenSaved) {
    const int64_t uid = rune(4), ink = countOf(player, kInk);
    const std::string name = "item_uid: " + number(uid);
    // Without an earlier recast there is nothing to save. Afterwards, the recast costs its ink at
    // once, but the rune keeps its old skills until the second request 10464.
    EXPECT_EQ(ask<msg::msgc10464>(name), "err_code: 该符石当前无法使用");
    ask<msg::msgc10463>(name);
    EXPECT_EQ(countOf(player, kInk), ink - 16);
    EXPECT_EQ(findItem(player, uid)->msgrunestone_info().skill_list_size(), 0);
    EXPECT_EQ(ask<msg::msgc10464>(name), name);
    EXPECT_GT(findItem(player, uid)->msgrunestone_info().skill_list_size(), 0);
}
