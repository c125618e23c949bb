/*
 * Checks the daily quests and the crusades of a lord. Quests are listed with message 10500,
 * started with 10501 and refreshed with 10503; crusades are listed with 10505, sent out with
 * 10506, refreshed with 10507 and finished all at once with 10508. Both share 10502, which
 * finishes one for diamonds, and 10504, which takes the reward, and there "type: 1" means a
 * crusade. Free refreshes and crusade cards come back with time, so the tests move the clock with
 * pass() and compare prices on both sides of a limit.
 */
#include <fmt/format.h>

#include "ServerTest.h"
#include "Util/ServerDate.h"
#include "activities/Missions.h"
#include "battle/Fight.h"
#include "heroes/Heroes.h"
#include "items/Items.h"
#include "proto/Quest.pb.h"
#include "shared/activities/QuestTables.h"
#include "shared/activities/QuestTypes.h"

namespace {

// The id of the first record in a list.
std::string firstId(const std::string& list) {
    // "id: 17 state: 1" gives "17": the search skips the four characters of "id: " and stops at
    // the next space. The list must have a record.
    const size_t at = list.find("id: ") + 4;
    return list.substr(at, list.find(' ', at) - at);
}

// Returns the heroes who are strong enough for a crusade.
std::vector<int> fitFor(Peer& peer, const CrusadeConfig& row) {
    // The heroes keep the order of heroesOf(). There may be fewer of them than the crusade needs,
    // so callers read them with at(), which throws in that case.
    std::vector<int> heroes;
    for (const msg::msghero& hero : heroesOf(peer)) {
        if (heroOf(peer, hero).values.getAttr(row.attribute) >= row.value)
            heroes.push_back(static_cast<int>(hero.type_id()));
    }
    return heroes;
}

}  // namespace

TEST_F(ServerTest, QuestsRunOneAtATimeAndPayOnce) {
    const std::string id = firstId(ask<msg::msgc10500>());
    EXPECT_TRUE(has(ask<msg::msgc10504>("id: " + id), "err_code: 尚未达到领取条件"));
    EXPECT_EQ(ask<msg::msgc10501>("id: " + id), "");
    // The new list must arrive before the answer to the request.
    EXPECT_EQ(received(), (std::vector<std::string>{"msgs10500", "msgs10501"}));
    EXPECT_TRUE(has(ask<msg::msgc10501>("id: " + id), "err_code: 内政尚未完成"));
    EXPECT_TRUE(has(ask<msg::msgc10503>(), "err_code: 内政尚未完成"));
    pass(1000);
    EXPECT_TRUE(has(ask<msg::msgc10500>(), "state: 3"));
    ask<msg::msgc10503>();
    // The first refresh is free, so nothing is gained or lost.
    EXPECT_EQ(gains(), "");
    ask<msg::msgc10503>();
    EXPECT_EQ(gains(), "元宝 -11") << "the next free refresh is an hour later";
    EXPECT_EQ(firstId(ask<msg::msgc10500>()), id);  // a refresh keeps a quest whose reward isn't taken
    EXPECT_TRUE(has(ask<msg::msgc10504>("id: " + id), "item"));
    EXPECT_TRUE(has(gains(), "兵法书 +"));  // each quest brings skill books
    EXPECT_TRUE(has(ask<msg::msgc10504>("id: " + id), "err_code: 尚未达到领取条件"));
    const auto quests = get<msg::msgs10500, msg::msgc10500>();
    EXPECT_EQ(quests.achievecount(), 1);
    EXPECT_EQ(quests.refreshtime(), now());
    EXPECT_EQ(quests.refreshsecondinterval(), kRefreshDailyAchieveCD);
    const auto& next = *std::ranges::find(quests.dailyquests(), static_cast<int>(DailyAchieveState::kNotStart),
                                          &msg::msgdailyquest::state);
    ask<msg::msgc10501>("id: " + std::to_string(next.id()));
    // A minute of the work is done by then, so a quest of 600 seconds costs the price of 540.
    pass(60);
    ask<msg::msgc10502>("id: " + std::to_string(next.id()));
    EXPECT_EQ(gains(), fmt::format("元宝 -{}", questPrice(next.totalsecond() - 60))) << "for the remaining time";
    EXPECT_EQ((get<msg::msgs10500, msg::msgc10500>().achievecount()), 2);
}

TEST_F(ServerTest, TenQuestsCanBeStartedEachDay) {
    setItems(Item::diamond, 1000);
    std::string id;
    // Leaves the whole text "id: ..." of the started quest in id, where the loop below uses it to
    // finish the quest and take the reward.
    const auto startNext = [&] {
        ask<msg::msgc10503>();  // replaces the quests whose rewards were taken
        const auto quests = get<msg::msgs10500, msg::msgc10500>();
        const auto next = std::ranges::find(quests.dailyquests(), static_cast<int>(DailyAchieveState::kNotStart),
                                            &msg::msgdailyquest::state);
        id = "id: " + std::to_string(next->id());
        return ask<msg::msgc10501>(id);
    };
    for (int started = 0; started < 10; ++started) {
        EXPECT_EQ(startNext(), "");
        ask<msg::msgc10502>(id);  // finishes it for diamonds
        EXPECT_TRUE(has(ask<msg::msgc10504>(id), "item"));
    }
    // The refused eleventh start must not be counted, so both counters below stay at 10.
    EXPECT_EQ(startNext(), "err_code: 今日次数已用完");
    EXPECT_EQ((get<msg::msgs10500, msg::msgc10500>().achievecount()), 10);
    EXPECT_EQ(timesDone(player, ProgressType::kQuestDone), 10);
    pass(86400);
    EXPECT_EQ(startNext(), "");
}

TEST_F(ServerTest, QuestOverMidnightDoesNotMakeCountNegative) {
    // Moves the clock to 30 seconds before midnight: at 23:00:00 that is 3,570 seconds ahead.
    pass(static_cast<double>(serverMidnight(now()) + 86400 - now() - 30));
    EXPECT_EQ(ask<msg::msgc10501>("id: " + firstId(ask<msg::msgc10500>())), "");
    // It's now 30 seconds after midnight. The quest started yesterday still runs, but the count of
    // the new day must be 0.
    pass(60);
    const auto quests = get<msg::msgs10500, msg::msgc10500>();
    EXPECT_TRUE(std::ranges::any_of(quests.dailyquests(), [](const auto& quest) {
        return quest.state() == static_cast<int>(DailyAchieveState::kUpdating);
    }));
    EXPECT_EQ(quests.achievecount(), 0);
}

TEST_F(ServerTest, RefreshIsRefusedWhileAllRewardsAreUnclaimed) {
    command("heroes 60 25");  // so that the heroes chosen below are strong enough
    // The iterator moves on across all crusades, so each one gets heroes who aren't away yet.
    auto hero = heroesOf(player).begin();
    const auto offer = get<msg::msgs10505, msg::msgc10505>();
    // Taken before the first crusade leaves. The loop lets a minute pass after each one, so a card
    // time that started anew would show.
    const int64_t nextCard = now() + 1800;
    const std::string first = " heroid_list: " + std::to_string(hero->type_id());
    for (const auto& crusade : offer.crusade_list()) {
        const std::string id = "id: " + std::to_string(crusade.id());
        // The first list has the proper heroes. The second has the very first hero in place of the
        // first of them, and he is away from the second crusade on.
        std::string who, withFirst = first;
        for (int i = 0; i < CrusadeConfig::find(crusade.id())->heronum; ++i, ++hero) {
            const std::string one = " heroid_list: " + std::to_string(hero->type_id());
            who += one;
            if (i > 0) withFirst += one;
        }
        // For the first crusade both lists are the same and nobody is away yet, so there is
        // nothing to refuse.
        if (who != withFirst)
            EXPECT_EQ(ask<msg::msgc10506>(id + withFirst), "err_code: 尚未达到条件") << "one hero is away";
        const auto sent = get<msg::msgs10506, msg::msgc10506>(id + who);
        EXPECT_EQ(sent.crusade_info().id(), crusade.id()) << who;
        EXPECT_EQ(sent.resume_time(), nextCard) << "another crusade must not delay the next card";
        pass(60);
    }
    EXPECT_EQ(ask<msg::msgc10507>(), "err_code: 尚未达到条件");
    pass(86400);
    const int64_t diamonds = countOf(player, Item::diamond);
    // The reason changes once the crusades are done. The refusal must not cost diamonds, which the
    // next check proves.
    EXPECT_EQ(ask<msg::msgc10507>(), "err_code: 请先领取讨伐奖励")
        << "all crusades are done, but their rewards aren't taken";
    EXPECT_EQ(countOf(player, Item::diamond), diamonds);
    const auto quests = get<msg::msgs10500, msg::msgc10500>();
    for (const auto& quest : quests.dailyquests()) {
        EXPECT_EQ(ask<msg::msgc10501>("id: " + std::to_string(quest.id())), "");
        // One quest runs at a time, so each must end before the next can start. The extra second
        // puts the clock past its end.
        pass(quest.totalsecond() + 1);
    }
    EXPECT_EQ(ask<msg::msgc10503>(), "err_code: 尚未达到条件");
    EXPECT_EQ(countOf(player, Item::diamond), diamonds);
}

TEST_F(ServerTest, OfferedCrusadesSuitHeroesOfLord) {
    command("level 60");
    command("heroes 40 8");
    for (int i = 0; i < 20; ++i) {
        const auto offer = get<msg::msgs10507, msg::msgc10507>();
        // The first refresh is free, and each of the other 19 costs 50 diamonds.
        EXPECT_EQ(gains(), i == 0 ? "" : "元宝 -50");
        for (const auto& crusade : offer.crusade_list()) {
            const CrusadeConfig& row = *CrusadeConfig::find(crusade.id());
            EXPECT_GE(std::ssize(fitFor(player, row)), row.heronum) << row.desc;
        }
    }
    // No time passes in the loop, so the next free refresh is still two hours after the first one,
    // whatever was paid since.
    EXPECT_EQ((get<msg::msgs10505, msg::msgc10505>().reflesh_time()), now() + 7200);
    pass(7199);
    ask<msg::msgc10507>();
    EXPECT_EQ(gains(), "元宝 -50");
    pass(1);
    ask<msg::msgc10507>();
    EXPECT_EQ(gains(), "") << "a refresh for diamonds must not delay the next free one";
}

TEST_F(ServerTest, AllAtOnceFinishesBestCrusadesOnOffer) {
    command("level 60");
    command("heroes 100 25");
    const auto offer = [&] { return get<msg::msgs10505, msg::msgc10505>().crusade_list(); };
    using Items = std::map<int64_t, int64_t>;
    // Uses all cards. Returns the price and the rewards.
    const auto finish = [&] {
        Items items;
        const auto rewards = get<msg::msgs10508, msg::msgc10508>().item();
        // The numbers of equal items are added up, so the comparison doesn't depend on how the
        // rewards are split or ordered.
        for (const auto& item : rewards) items[item.id()] += item.num();
        // The price comes first in the list of changes: "元宝 -100, 兵法书 +3" gives "元宝 -100".
        return std::pair(gains().substr(0, gains().find(',')), items);
    };
    // The rewards of the best new crusades on offer.
    const auto bestOf = [&](size_t count) {
        std::vector<CrusadeConfig> rows;
        for (const auto& crusade : offer()) {
            if (crusade.state() == static_cast<int>(DailyAchieveState::kNotStart))
                rows.push_back(*CrusadeConfig::find(crusade.id()));
        }
        // The highest quality comes first, and the lowest id among equals: quality 5 with id 12,
        // then quality 5 with id 30, then quality 4 with id 3.
        std::ranges::sort(rows, {}, [](const auto& row) { return std::pair(-row.quality, row.id); });
        Items items;
        for (size_t i = 0; i < count; ++i) {
            // at() throws if fewer new crusades are on offer than expected, so a shortage fails
            // the test.
            for (const auto& [id, num] : rows.at(i).reward) items[id] += num;
        }
        return items;
    };

    const CrusadeConfig& away = *CrusadeConfig::find(offer()[0].id());
    const std::vector<int> heroes = fitFor(player, away);
    std::string order = "id: " + std::to_string(away.id);
    for (size_t i = 0; std::cmp_less(i, away.heronum); ++i) order += " heroid_list: " + std::to_string(heroes.at(i));
    ask<msg::msgc10506>(order);
    // One of the five cards went to the crusade above, so four are left, for 4 × 25 = 100
    // diamonds. The rewards must be read before finish(), which takes these crusades off the
    // offer.
    Items best = bestOf(4);
    EXPECT_EQ(finish(), std::pair(std::string("元宝 -100"), best));
    EXPECT_EQ(offer().size(), 1) << "the crusade with heroes continues";

    // Half an hour restores one card.
    pass(1800);
    const auto [price, rewards] = finish();
    EXPECT_EQ(price, "元宝 -25") << "for another crusade, because no new one is on offer";
    // This crusade wasn't on offer before, so its exact rewards can't be compared.
    EXPECT_FALSE(rewards.empty());
    EXPECT_EQ(offer().size(), 1);

    ask<msg::msgc10504>("type: 1 id: " + std::to_string(away.id));
    // An hour restores two cards, so the price is 2 × 25 = 50 diamonds.
    pass(3600);
    best = bestOf(2);
    EXPECT_EQ(finish(), std::pair(std::string("元宝 -50"), best));
    EXPECT_EQ(offer().size(), 3);
}

TEST_F(ServerTest, CrusadeCardIsRestoredAfterHalfAnHour) {
    command("level 60");
    command("heroes 100 25");
    EXPECT_TRUE(has(ask<msg::msgc10505>(), "crusade_card_num: 5"));
    std::string id, hero;
    while (id.empty()) {  // until a crusade needs one strong hero
        const auto offer = get<msg::msgs10507, msg::msgc10507>();
        for (const auto& crusade : offer.crusade_list()) {
            const CrusadeConfig& row = *CrusadeConfig::find(crusade.id());
            // The high value makes sure that the weakened hero below is refused, and a single hero
            // keeps the order simple.
            if (row.value < 300 || row.heronum > 1) continue;
            id = std::to_string(row.id);
            hero = std::to_string(fitFor(player, row).at(0));
        }
    }
    EXPECT_TRUE(has(ask<msg::msgc10506>("id: " + id), "err_code: 尚未达到条件"));  // without heroes
    const std::string order = "id: " + id + " heroid_list: " + hero;
    command("hero " + hero + " 1 0");
    EXPECT_EQ(ask<msg::msgc10506>(order), "err_code: 尚未达到条件");  // the hero isn't strong enough
    command("hero " + hero + " 100 25");
    // The refused orders must not have used a card, so this is the first of five.
    EXPECT_TRUE(has(ask<msg::msgc10506>(order), "crusade_card_num: 4"));
    EXPECT_EQ(ask<msg::msgc10502>("type: 1 id: " + id), "type: 1");
    EXPECT_EQ(gains(), fmt::format("元宝 -{}", CrusadeConfig::find(std::stoi(id))->acceleratemoney));
    EXPECT_TRUE(has(ask<msg::msgc10504>("type: 1 id: " + id), "item"));
    EXPECT_TRUE(has(gains(), "兵法书 +"));
    EXPECT_EQ(ask<msg::msgc10504>("type: 1 id: " + id), "err_code: 尚未达到领取条件");
    // The space after the id keeps 1 from matching 12.
    EXPECT_FALSE(has(ask<msg::msgc10505>(), "crusade_list { id: " + id + " "));
    // A card takes 1,800 seconds, counted from the order. One second earlier it must still be
    // missing.
    pass(1799);
    EXPECT_TRUE(has(ask<msg::msgc10505>(), "crusade_card_num: 4"));
    pass(1);
    const auto restored = get<msg::msgs10505, msg::msgc10505>();
    // With all five cards there, no card is on its way, and the time is 0.
    EXPECT_EQ(std::pair(restored.crusade_card_num(), restored.resume_time()), std::pair(5, int64_t{0}));
    const auto rewards = get<msg::msgs10508, msg::msgc10508>().item();  // uses all five cards at once
    const std::string gained = gains();
    // Five cards at 25 diamonds each.
    EXPECT_TRUE(has(gained, "元宝 -125, "));
    ASSERT_FALSE(rewards.empty());
    for (const auto& item : rewards) EXPECT_TRUE(has(gained, changeOf(item.id(), item.num())));
    // The crusade finished alone and the five finished at once must all count.
    EXPECT_EQ(timesDone(player, ProgressType::kCrusadeDone), 1 + 5);
}
