/*
 * Checks how heroes wear tactics, how these gain stars and slots are strengthened, and what they
 * add to a hero's values. Requests name items and heroes by unique id, so the tests look these up
 * by type before building a request. Costs are checked by comparing the bag before and after, and
 * the steps build on each other: what is worn or spent early decides the later replies.
 */
#include "ServerTest.h"
#include "activities/Missions.h"
#include "battle/Fight.h"
#include "heroes/Heroes.h"
#include "items/Items.h"
#include "proto/Hero.pb.h"
#include "proto/Tactics.pb.h"
#include "proto/type2.pb.h"

TEST_F(ServerTest, TacticsRequestsCheckSlotsAndTakePrices) {
    constexpr int kSpear = 201301, kSabre = 202301, kInsight = 337;
    command("hero 10001 60 0");
    // The type 10001 is the same for each copy of this hero; requests need the id of the one the
    // lord owns.
    const int64_t uid = std::ranges::find(heroesOf(player), 10001, &msg::msghero::type_id)->id();
    const std::string hero = "card_id: " + std::to_string(uid);
    command("give 201301 3");
    command("give 202301 1");
    const int64_t spear = uidOf(player, kSpear), sabre = uidOf(player, kSabre);
    const auto wear = [&](int64_t card, int pos) {
        return ask<msg::msgc14801>("item_uid: " + std::to_string(card) + " " + hero + " pos: " + std::to_string(pos));
    };
    EXPECT_EQ(wear(spear, 5), "err_code: 无法佩戴此战法");  // the fifth slot opens at hero level 65
    EXPECT_FALSE(has(wear(spear, 1), "err_code"));
    // Three were given and one is worn, so worn items are not counted in the bag.
    EXPECT_EQ(countOf(player, kSpear), 2);
    // A hero cannot wear two tactics of one kind, even in different slots.
    EXPECT_EQ(wear(uidOf(player, kSpear), 2), "err_code: 无法佩戴此战法");
    EXPECT_FALSE(has(wear(sabre, 2), "err_code"));
    EXPECT_EQ(timesDone(player, ProgressType::kTacticsWorn), 2);

    // A star costs another item of the same kind, and insight (演武心得).
    const int64_t insight = countOf(player, kInsight);
    command("give 337 10");
    EXPECT_FALSE(has(ask<msg::msgc14803>("item_id: " + std::to_string(spear)), "err_code"));
    // The item keeps its unique id and stays on the hero; only its type moves to the next star.
    EXPECT_EQ(findItem(player, spear)->type_id(), kSpear + 1);
    EXPECT_EQ(countOf(player, kSpear), 1);
    EXPECT_EQ(countOf(player, kInsight), insight);
    // Only one spear of the first star is left, so there is no second one to pay with.
    EXPECT_EQ(ask<msg::msgc14803>("item_id: " + std::to_string(uidOf(player, kSpear))), "err_code: 该战法无法升星");
    constexpr int kRaid = 16002;  // this item has no third star
    for (const char* gift : {"give 16002 1", "give 16001 3", "give 1002 10"}) command(gift);
    EXPECT_EQ(ask<msg::msgc14803>("item_id: " + std::to_string(uidOf(player, kRaid))), "err_code: 该战法无法升星");
    EXPECT_EQ(ask<msg::msgc14804>(hero), "err_code: 无法继续强化");  // strengthening opens together with the last slot
    command("hero 10001 65 0");
    command("give 337 20");
    // Each request strengthens one slot, the lowest that is behind: first 1 0, then 1 1 0.
    // Together they use up the 20 just given.
    EXPECT_TRUE(has(ask<msg::msgc14804>(hero), "pos_level: 1 pos_level: 0"));
    EXPECT_TRUE(has(ask<msg::msgc14804>(hero), "pos_level: 1 pos_level: 1 pos_level: 0"));
    EXPECT_EQ(countOf(player, kInsight), insight);

    ask<msg::msgc10416>(hero);
    // The 20 spent on strengthening come back, but not the 10 spent on the star.
    EXPECT_EQ(countOf(player, kInsight), insight + 20);
    EXPECT_EQ(findItem(player, spear)->equip_card_id(), 0);
    EXPECT_EQ(countOf(player, kSabre), 1);  // taken off, but not given a second time
}

TEST_F(ServerTest, HeroesNeedBlueQualityToWearTactics) {
    constexpr int kMaLiang = 10032, kMiFang = 10036;  // blue and green
    command("give 201301 1");
    // One item is enough because the hero who is refused comes first and leaves it in the bag.
    for (const auto& [heroId, canWear] : {std::pair(kMiFang, false), std::pair(kMaLiang, true)}) {
        command("hero " + std::to_string(heroId) + " 60 0");
        const int64_t hero = std::ranges::find(heroesOf(player), heroId, &msg::msghero::type_id)->id();
        const std::string reply = ask<msg::msgc14801>("item_uid: " + std::to_string(uidOf(player, 201301)) +
                                                      " card_id: " + std::to_string(hero) + " pos: 1");
        EXPECT_EQ(has(reply, "err_code"), !canWear) << heroId;
    }
}

TEST_F(ServerTest, TwoTacticsOfOneQualityStrengthenHeroesInFights) {
    constexpr int kGuan = 10001, kZhang = 10002;
    command("hero 10001 60 0");
    const auto attr = [this](int heroId, int type) {
        return heroOf(player, *std::ranges::find(heroesOf(player), heroId, &msg::msghero::type_id))
            .values.getAttr(type);
    };
    // Values before anything is worn, to measure the gain against.
    const double force = attr(kGuan, AttrType::kPower), soldiers = attr(kZhang, AttrType::kMaxHp);
    std::string wear;
    // The four items are sent in one list, whose order gives the slots.
    for (const int card : {201301, 202301, 203401, 204401}) {
        giveItems(player, {{card, 1}});
        wear += "item_uid_list: " + std::to_string(uidOf(player, card)) + " ";
    }
    const std::string guan = "card_id: " + std::to_string(heroesOf(player)[0].id());
    ask<msg::msgc14802>(wear + guan);
    EXPECT_DOUBLE_EQ(attr(kGuan, AttrType::kPower), force + 5 + 8)
        << "5 from an item, and 8 from two items of quality 3";
    EXPECT_GE(attr(kZhang, AttrType::kMaxHp), soldiers + 40) << "the other two items strengthen the whole country";
    // The list replaces everything the hero wears. With a single item sent, the second slot must
    // be empty again.
    const std::string one = "item_uid_list: " + std::to_string(uidOf(player, 201301)) + " ";
    EXPECT_TRUE(has(ask<msg::msgc14802>(one + guan), one + "item_uid_list: 0"));
}
