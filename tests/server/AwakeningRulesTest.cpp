/*
 * Tests three ways to strengthen heroes: awakening with its stars and stages, fates, and country
 * arrays. Commands create heroes with a certain level and number of stars, then requests are made
 * just below and at a requirement. Most checks compare the reply, the items spent and the hero's
 * fight power before and after a step.
 */
#include <set>

#include "ServerTest.h"
#include "activities/Missions.h"
#include "battle/Fight.h"
#include "heroes/Heroes.h"
#include "items/Items.h"
#include "proto/Awake.pb.h"
#include "proto/CampsHalo.pb.h"
#include "proto/Fatalism.pb.h"
#include "proto/Hero.pb.h"
#include "proto/type2.pb.h"
#include "shared/heroes/HeroAwak.h"

// Awakening, fates and country arrays.

namespace {

constexpr int kLuXun = 10105, kStone = 133, kSand = 134, kAnyPiece = 121;

// Finds the player's hero of a type, who must exist, since the result of the search isn't checked.
// The overload with a msghero calculates fight values, so heroOf(player, heroOf(player, kLuXun))
// first finds the hero and then evaluates him.
const msg::msghero& heroOf(Peer& peer, int typeId) {
    return *std::ranges::find(heroesOf(peer), typeId, &msg::msghero::type_id);
}
std::string cardOf(Peer& peer, int typeId) { return "card_id: " + std::to_string(heroOf(peer, typeId).id()) + " "; }

}  // namespace

TEST_F(ServerTest, AwakeningStarPriceDependsOnChance) {
    // The numbers are the type, the level and the stars. The star needs level 50 and 25 stars, and
    // the next commands miss one of the two conditions at a time.
    command("hero 10105 50 20");
    command("give 133 100");
    command("give 20105 100");
    const std::string card = cardOf(player, kLuXun);
    EXPECT_EQ(ask<msg::msgc12301>(card + "star_id: 1 success_rate: 100"),
              "err_code: 尚未达到条件");  // the hero lacks stars
    command("hero 10105 49 25");
    EXPECT_EQ(ask<msg::msgc12301>(card + "star_id: 1 success_rate: 100"), "err_code: 尚未达到条件");  // needs level 50
    command("hero 10105 50 25");
    const int64_t power = heroOf(player, heroOf(player, kLuXun)).power();
    for (const char* request : {"star_id: 1 success_rate: 79",   // below the lowest chance
                                "star_id: 1 success_rate: 101",  // above 100 %
                                "star_id: 2 success_rate: 100",  // locked
                                "star_id: 6 success_rate: 100",  // belongs to the next stage
                                "star_id: 99 success_rate: 100"})
        EXPECT_EQ(ask<msg::msgc12301>(card + request), "err_code: 尚未达到条件") << request;
    const int64_t stones = countOf(player, kStone);
    EXPECT_EQ(ask<msg::msgc12301>(card + "star_id: 1 success_rate: 100"),
              card + "star_id: 1 star { star_id: 1 star_level: 1 star_lucky: 0 } succ: true");
    EXPECT_EQ(countOf(player, kStone), stones - 8);
    EXPECT_GT(heroOf(player, heroOf(player, kLuXun)).power(), power);
    EXPECT_TRUE(has(ask<msg::msgc12300>(card), "star_list { star_id: 1 star_level: 1 star_lucky: 0 }"));
    EXPECT_EQ(timesDone(player, ProgressType::kAwakeningStarLit), 1);
    // The next level costs 12 stones. An attempt with a chance of 70 % costs 70 % of them, rounded up, even if it
    // fails.
    ask<msg::msgc12301>(card + "star_id: 1 success_rate: 70");
    // 70 % of 12 stones are 8.4, so 9 are taken in addition to the 8 for the first level. The
    // reply isn't checked, because the attempt may fail.
    EXPECT_EQ(countOf(player, kStone), stones - 8 - 9);
}

TEST_F(ServerTest, AwakeningStarSucceedsAfterFourFailures) {
    command("hero 10105 50 25");
    // The first star costs 8 stones and the 80 attempts 9 each, 728 in total, so the stones can't
    // run out.
    giveItems(player, {{kStone, 1000}, {20105, 1000}});
    const std::string card = cardOf(player, kLuXun);
    // Lights the star with certainty. The lambda below changes the first entry of the star list,
    // which has to exist by then.
    ask<msg::msgc12301>(card + "star_id: 1 success_rate: 100");
    // Puts the star back to level 1 with the given number of failures, so that the attempts don't
    // influence each other. The card id is cut from the reply, which leaves the part to compare.
    const auto tryAfter = [&](int failures) {
        changeHero(player, heroOf(player, kLuXun).id(), [failures](msg::msghero& hero) {
            hero.mutable_awake()->mutable_star_list(0)->set_star_level(1);
            hero.mutable_awake()->mutable_star_list(0)->set_star_lucky(failures);
        });
        return ask<msg::msgc12301>(card + "star_id: 1 success_rate: 70").substr(card.size());
    };
    const std::string success = "star_id: 1 star { star_id: 1 star_level: 2 star_lucky: 0 } succ: true",
                      failure = "star_id: 1 star { star_id: 1 star_level: 1 star_lucky: 4 } succ: false";
    // The sets reduce 40 replies to the different ones. After three failures both outcomes must
    // occur; with a chance of 70 % it is extremely unlikely that one is missing. After four
    // failures success is guaranteed.
    std::set<std::string> third, fourth;
    for (int i = 0; i < 40; ++i) {
        third.insert(tryAfter(3));
        fourth.insert(tryAfter(4));
    }
    EXPECT_EQ(third, (std::set{failure, success}));
    EXPECT_EQ(fourth, std::set{success});
}

TEST_F(ServerTest, ResetReturnsItemsOfAwakeningStages) {
    command("hero 10105 70 25");
    command("give 134 950");
    command("give 20105 350");
    const std::string card = cardOf(player, kLuXun);
    EXPECT_EQ(ask<msg::msgc12302>(card), "err_code: 尚未达到条件");
    // The three stages cost 150, 300 and 500 sand, which is exactly the 950 given above. The reset
    // must return the same amount. The level shows the next stage and stays at 3 after the last
    // one, when the hero counts as awakened.
    for (int stage = 1; stage <= 3; ++stage) {
        command("stars 10105 " + std::to_string(stage));
        const int64_t sand = countOf(player, kSand);
        const msg::msgcardawake now = get<msg::msgs12302, msg::msgc12302>(card).awake();
        EXPECT_EQ(now.level(), std::min(stage + 1, 3));
        EXPECT_EQ(now.awake(), stage == 3);
        EXPECT_EQ(sand - countOf(player, kSand), stage == 1 ? 150 : stage == 2 ? 300 : 500);
    }
    // There is no stage after the third.
    EXPECT_EQ(ask<msg::msgc12302>(card), "err_code: 尚未达到条件");
    const FightHero awakened = heroOf(player, heroOf(player, kLuXun));
    EXPECT_EQ(awakened.skill, 3105);
    const int64_t any = countOf(player, kAnyPiece);
    ask<msg::msgc10416>(card);
    EXPECT_EQ(countOf(player, kSand), 950);
    EXPECT_GT(countOf(player, kAnyPiece), any);
    EXPECT_EQ(awakeOf(heroOf(player, kLuXun).awake()).getAwakeLevel(), 0);
    EXPECT_LT(heroOf(player, heroOf(player, kLuXun)).power(), awakened.power());
}

TEST_F(ServerTest, FateIsRefusedWithoutItsHeroesOrItems) {
    // The fate's first level accepts a hero with 4 stars. The second is refused until he has 5.
    command("hero 10001 30 4");
    command("hero 10002 30 5");
    const auto raise = [this](const std::string& fate) {
        return get<msg::msgs13101, msg::msgc13101>(fate).fatalism().level();
    };
    const std::string request = "fatalism_id: 10001 " + cardOf(player, 10001);
    EXPECT_EQ(raise(request), 1);
    EXPECT_EQ(ask<msg::msgc13101>(request), "err_code: 尚未达到条件");
    command("hero 10001 30 5");
    EXPECT_EQ(raise(request), 2);
    // Refused, because the fate belongs to another hero.
    EXPECT_EQ(ask<msg::msgc13101>("fatalism_id: 10151 " + cardOf(player, 10001)), "err_code: 尚未达到条件");
    // Refused until the hero has the treasure that the fate requires.
    command("hero 10012 30 0");
    // The text with the card id is built once and used before and after the treasure is equipped,
    // so the treasure is the only difference between refusal and success.
    const std::string yueying = cardOf(player, 10012), fan = "fatalism_id: 10014 " + yueying;
    EXPECT_EQ(ask<msg::msgc13101>(fan), "err_code: 尚未达到条件");
    msg::msgbagitem item;
    item.set_type_id(72005);
    item.set_num(1);
    ask<msg::msgc10438>(yueying + "is_equip: true item_id: " + std::to_string(addItem(player, item)));
    EXPECT_EQ(raise(fan), 1);
    // Two levels of the first fate and one of the second. Refused requests aren't counted.
    EXPECT_EQ(timesDone(player, ProgressType::kFateLit), 3);
}

TEST_F(ServerTest, ArrayAchievementsAreActivatedInOrder) {
    command("level 50");
    command("hero 10001 30 0");
    const int64_t power = heroOf(player, heroOf(player, 10001)).power();
    EXPECT_EQ(ask<msg::msgc13601>("id: 1102"), "err_code: 尚未达到条件");  // not the next achievement
    EXPECT_EQ(ask<msg::msgc13601>("id: 1301"), "err_code: 尚未达到条件");  // no hero has awakened
    EXPECT_EQ(ask<msg::msgc13601>("id: 1101"), "id: 1101");
    // An achievement can't be activated twice. The list below confirms that the refused requests
    // left nothing behind.
    EXPECT_EQ(ask<msg::msgc13601>("id: 1101"), "err_code: 尚未达到条件");
    EXPECT_EQ(ask<msg::msgc13600>(), "id: 1101");
    EXPECT_GT(heroOf(player, heroOf(player, 10001)).power(), power);
    EXPECT_EQ(timesDone(player, ProgressType::kCountryArrayLit), 1);
}
