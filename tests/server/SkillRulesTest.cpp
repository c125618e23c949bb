/*
 * Plays the rules for the skills of heroes through requests: opening slots, learning from books,
 * moving skills to another hero and resetting slots. The helpers build a request from ids and
 * return the reply as text, while prices and slots are read from the player's data, so both the
 * answer and its effect are checked. Developer commands bring a hero into the state that a rule
 * asks for. The steps of a test build on each other, because slots, items and prices carry over
 * from one request to the next.
 */
#include "ServerTest.h"
#include "activities/Missions.h"
#include "heroes/Heroes.h"
#include "items/Items.h"
#include "platform/Random.h"
#include "proto/Bag.pb.h"
#include "proto/Hero.pb.h"
#include "proto/hero2.pb.h"

namespace {

constexpr int kLowForce = 60035, kHighMind = 60038, kHighGuard = 60012, kIncense = 9021, kScroll = 130, kAnyPiece = 121;
// Requests know the two heroes by these ids. Commands and pieceOf() take 10001 and 10002 for the
// same two.
constexpr int64_t kGuan = 7001, kZhang = 7002;

class SkillRulesTest : public ServerTest {
protected:
    static std::string number(int64_t value) { return std::to_string(value); }
    // A lockPos above 0 is the position of a slot whose skill must stay; with 0 the field is left
    // out of the request.
    std::string learn(int bookId, int lockPos = 0) {
        return ask<msg::msgc10418>("card_id: " + number(kGuan) + " item_type_id: " + number(bookId) +
                                   (lockPos > 0 ? " lock_pos: " + number(lockPos) : ""));
    }
    std::string open(int64_t hero, int pos) {
        return ask<msg::msgc10419>("card_id: " + number(hero) + " skill_pos: " + number(pos));
    }
    std::string transfer(int64_t from, int64_t to) {
        return ask<msg::msgc10423>("source_cardID: " + number(from) + " target_cardID: " + number(to));
    }
    // Returns the hero's open slots with their skills, for example "1:60012 2:0".
    std::string slotsOf(int64_t uid) {
        // The hero must belong to the player, because the result is dereferenced without a check.
        const msg::msghero& hero = *findHero(player, uid);
        std::string slots;
        // The two lists run in parallel: entry i of one belongs to entry i of the other, and skill
        // 0 is an empty slot. The order is that of opening, so "1:60012 3:60038 2:0" is possible.
        for (int i = 0; i < hero.pos_size(); ++i)
            slots += (i ? " " : "") + number(hero.pos(i)) + ":" + number(hero.skill_id_list(i));
        return slots;
    }
};

}  // namespace

TEST_F(SkillRulesTest, SkillSlotCostsFragmentsAndRequiresLevel) {
    EXPECT_EQ(open(kGuan, 1), "err_code: 现在无法解锁这个技能槽");  // the slot is already open
    EXPECT_EQ(open(kGuan, 2), "err_code: 现在无法解锁这个技能槽");  // the hero's level is too low
    EXPECT_EQ(open(kGuan, 9), "err_code: 现在无法解锁这个技能槽");
    // Level 19 is refused in spite of the 12, and level 20 is enough with 0, so slot 2 depends on
    // the first number and not on the second.
    command("hero 10001 19 12");
    EXPECT_EQ(open(kGuan, 2), "err_code: 现在无法解锁这个技能槽");
    command("hero 10001 20 0");
    const int64_t pieces = countOf(player, pieceOf(10001)), gold = countOf(player, Item::gold);
    EXPECT_EQ(open(kGuan, 2), "card_id: 7001 skill_pos: 2");
    EXPECT_EQ(std::ranges::count(received(), "msgs10407"), 1) << "the client gets the changed hero";
    EXPECT_EQ(countOf(player, pieceOf(10001)), pieces - 10);
    EXPECT_EQ(countOf(player, Item::gold), gold - 20000);
    EXPECT_EQ(slotsOf(kGuan), "1:60012 2:0");
    // With 4 the slot itself is refused. With 5 this check passes and the price is looked at,
    // which is why the error changes.
    command("hero 10001 30 4");
    EXPECT_EQ(open(kGuan, 3), "err_code: 现在无法解锁这个技能槽");  // the hero needs a whole star
    command("hero 10001 30 5");
    EXPECT_EQ(open(kGuan, 3), "err_code: 物品不足");  // the player lacks the 15 fragments
}

TEST_F(SkillRulesTest, LearningCostsBookAndPriceOfLock) {
    const int64_t books = countOf(player, kLowForce), diamonds = countOf(player, Item::diamond);
    EXPECT_EQ(learn(kLowForce, 1), "err_code: 现在无法研习这本技能书");  // the only open slot is locked
    EXPECT_EQ(learn(kLowForce), "card_id: 7001 skill_pos: 1");
    // The whole list is compared, so the order counts: the changed hero reaches the client before
    // the reply. This must be checked before the next request, which clears the list.
    EXPECT_EQ(received(), (std::vector<std::string>{"msgs10601", "msgs10407", "msgs10418"}));
    EXPECT_EQ(countOf(player, kLowForce), books - 1);
    EXPECT_EQ(slotsOf(kGuan), "1:60035");
    const int64_t score = get<msg::msgs10444, msg::msgc10444>().score();
    EXPECT_TRUE(score >= 5 && score <= 12) << score;                  // the new skill replaced an advanced one
    EXPECT_EQ(learn(kLowForce), "err_code: 现在无法研习这本技能书");  // he has already learned this skill
    EXPECT_EQ(learn(kHighGuard), "err_code: 物品不足");

    command("hero 10001 45 12");
    open(kGuan, 2);
    EXPECT_EQ(learn(kHighMind, 1), "card_id: 7001 skill_pos: 2");
    EXPECT_EQ(countOf(player, Item::diamond), diamonds - 300);
    // One kIncense pays for the lock instead of 300 diamonds, so the diamonds stay at the value
    // after the first locked lesson.
    giveItems(player, {{kIncense, 1}, {kHighGuard, 1}});
    EXPECT_EQ(learn(kHighGuard, 1), "card_id: 7001 skill_pos: 2");
    EXPECT_EQ(countOf(player, kIncense), 0);
    // Only the three lessons that succeeded are counted, not the three that were refused.
    EXPECT_EQ(timesDone(player, ProgressType::kSkillLearned), 3);
    EXPECT_EQ(countOf(player, Item::diamond), diamonds - 300);
}

TEST_F(SkillRulesTest, NewSkillFillsEmptySlotFirst) {
    command("hero 10001 45 12");
    open(kGuan, 2);
    // If the slot were drawn at random from the two open ones, a single lesson would still hit
    // slot 2 half the time, but eight in a row only once in 256 runs.
    for (int i = 0; i < 8; ++i) {
        giveItems(player, {{kLowForce, 1}});
        EXPECT_EQ(learn(kLowForce), "card_id: 7001 skill_pos: 2");
        // Index 1 is the slot at position 2. Emptying it prepares the next round, which would
        // otherwise be refused because the hero knows the skill already.
        findHero(player, kGuan)->set_skill_id_list(1, 0);
    }
}

TEST_F(SkillRulesTest, FullSkillScoreGivesBookOfChoice) {
    constexpr int kBox = 9106, kPeerless = 60118;
    giveItems(player, {{kHighMind, 200}, {kHighGuard, 200}});
    // The books alternate because a known skill is refused, and the only open slot makes each
    // lesson replace the skill before it. At the lowest score of 5 points, 200 lessons give 1000
    // points, so the limit of the loop is just enough.
    int lessons = 0;  // each time a new skill replaces an advanced one
    while (countOf(player, kBox) == 0 && lessons < 200) learn(++lessons % 2 == 0 ? kHighGuard : kHighMind);
    // A lesson gives at most 12 points, so the box may come after 84 lessons (1008 points) at the
    // earliest, not after 83 (996).
    EXPECT_GE(lessons * 12, 1000);
    // From 999 points, a lesson of 12 leaves 11 at most. The extra parentheses keep the comma
    // between the template arguments from splitting the macro's arguments.
    EXPECT_LT((get<msg::msgs10444, msg::msgc10444>().score()), 12);  // the remaining points count for the next book
    ask<msg::msgc10603>("num: 1 type_id: 60118 id: " + std::to_string(uidOf(player, kBox)));
    EXPECT_EQ(countOf(player, kPeerless), 1);
    EXPECT_EQ(learn(kPeerless), "card_id: 7001 skill_pos: 1");
    giveItems(player, {{kPeerless, 1}});
    EXPECT_EQ(ask<msg::msgc10418>("card_id: 7002 item_type_id: 60118"), "err_code: 现在无法研习这本技能书")
        << "only one hero can have this skill";
}

TEST_F(SkillRulesTest, SkillTransferKeepsSlotsAndPriceRises) {
    for (const char* hero : {"hero 10001 45 12", "hero 10002 45 12"}) command(hero);
    giveItems(player, {{pieceOf(10001), 100}, {pieceOf(10002), 100}});
    // Slot 3 is opened before slot 2, so the list of this hero runs 1, 3, 2. Slot 2 has no
    // counterpart in the other hero and must stay empty after the transfer.
    open(kZhang, 3);
    open(kZhang, 2);
    open(kGuan, 3);
    learn(kHighMind, 1);  // into the third slot
    ASSERT_EQ(slotsOf(kGuan), "1:60012 3:60038");
    EXPECT_EQ(transfer(kGuan, 7005), "err_code: 目标武将的技能槽尚未解锁");
    // Counted after the lesson, so that the price of its lock isn't mistaken for a price of the
    // transfers.
    const int64_t scrolls = countOf(player, kScroll), diamonds = countOf(player, Item::diamond);
    transfer(kGuan, kZhang);
    EXPECT_EQ(received(), (std::vector<std::string>{"msgs10407", "msgs10423"}));
    for (const char* hero : {"hero_list { id: 7001 ", "hero_list { id: 7002 "}) EXPECT_TRUE(has(player.texts[0], hero));
    EXPECT_EQ(slotsOf(kZhang), "1:60012 3:60038 2:0");
    EXPECT_EQ(slotsOf(kGuan), "1:0 3:0");
    EXPECT_EQ(countOf(player, kScroll), scrolls);  // the first transfer of a week is free
    // The source has no skills left, which is refused with the same text as a target without the
    // needed slots.
    EXPECT_EQ(transfer(kGuan, kZhang), "err_code: 目标武将的技能槽尚未解锁");
    bool isGuans = false;
    // Each call moves the skills to the other hero. The direction has to alternate, because a hero
    // without skills has nothing to give.
    const auto back = [&] {
        isGuans = !isGuans;
        return isGuans ? transfer(kZhang, kGuan) : transfer(kGuan, kZhang);
    };
    // After the free transfer each one costs a scroll, and diamonds are charged only when none is
    // left. The fourth transfer is reached with one free, two for scrolls and one for diamonds, so
    // another number of scrolls at the start would change both the 600 and the count of 4.
    for (int64_t i = 0; i < scrolls; ++i) back();
    EXPECT_EQ(countOf(player, kScroll), 0);
    EXPECT_EQ(countOf(player, Item::diamond), diamonds);
    back();
    EXPECT_EQ(countOf(player, Item::diamond), diamonds - 600);  // price of the fourth transfer in this week
    ask<msg::msgc10400>();
    EXPECT_TRUE(has(player.texts.back(), "skill_move_times: 4"));
}

TEST_F(SkillRulesTest, SlotResetReturnsPriceOfEmptySlots) {
    // The only open slot of this hero holds a skill, and only empty slots are reset.
    EXPECT_EQ(ask<msg::msgc10437>("card_id: 7001"), "err_code: 没有可以重置的技能槽");
    const int64_t any = countOf(player, kAnyPiece), diamonds = countOf(player, Item::diamond);
    EXPECT_EQ(ask<msg::msgc10437>("card_id: 7002"),
              "card_id: 7002 reward_list { id: 101 num: 10000 } reward_list { id: 112 num: 10 }");
    EXPECT_EQ(slotsOf(kZhang), "");
    command("hero 10002 45 12");
    giveItems(player, {{pieceOf(10002), 10}});
    open(kZhang, 2);
    ask<msg::msgc10437>("card_id: 7002");
    EXPECT_EQ(countOf(player, kAnyPiece), any + 80);  // each of the ten fragments returns eight universal ones
    EXPECT_EQ(countOf(player, Item::diamond), diamonds - 100);  // the second reset isn't free
    command("hero 10002 80 12");
    giveItems(player, {{pieceOf(10002), 100}});
    // The reset has closed slot 1 too, so it must be bought again. The three slots then return
    // 60000 gold, of which slot 1 accounts for 10000 and slot 2 for 20000. The 10 and 15 fragments
    // of slots 2 and 3 return 25 * 8 = 200 universal ones.
    for (const int pos : {1, 2, 3}) open(kZhang, pos);
    EXPECT_EQ(ask<msg::msgc10437>("card_id: 7002"),
              "card_id: 7002 reward_list { id: 101 num: 60000 } reward_list { id: 112 num: 10 } "
              "reward_list { id: 121 num: 200 }");
}
