/*
 * Runs quests and crusades through their whole course: the offer, the start, the wait and the
 * reward. Time moves only through pass(), so a test decides when something is over. Requests to
 * start that succeed may answer with nothing, and the changes then arrive as messages of their
 * own. The tests also check that refused requests cost no diamonds.
 */
#include "Quests/QuestTables.h"
#include "Quests/QuestTypes.h"
#include "StandinTest.h"
#include "Util/ServerDate.h"
#include "heroes/Heroes.h"
#include "items/Items.h"
#include "proto/Quest.pb.h"

namespace {

// The id of the first record in a list.
std::string firstId(const std::string& list) {
    // The list must hold an "id: ", whose four characters are skipped. From "id: 12 state: 1" this
    // gives "12", and an id at the very end is taken up to the end of the text.
    const size_t at = list.find("id: ") + 4;
    return list.substr(at, list.find(' ', at) - at);
}

}  // namespace

TEST_F(StandinTest, QuestsRunOneAtATimeAndPayWhenTheyAreOver) {
    const std::string id = firstId(ask<msg::msgc10500>());
    EXPECT_TRUE(has(ask<msg::msgc10504>("id: " + id), "err_code: 10712"));
    EXPECT_EQ(ask<msg::msgc10501>("id: " + id), "");
    EXPECT_EQ(told(), (std::vector<std::string>{"msgs10500", "msgs10501"}));
    // While the quest runs, starting it again and asking for 10503 are both answered with 10501.
    // After 1000 seconds it is over and shows state 3.
    EXPECT_TRUE(has(ask<msg::msgc10501>("id: " + id), "err_code: 10501"));
    EXPECT_TRUE(has(ask<msg::msgc10503>(), "err_code: 10501"));
    pass(1000);
    EXPECT_TRUE(has(ask<msg::msgc10500>(), "state: 3"));
    ask<msg::msgc10503>();
    EXPECT_EQ(firstId(ask<msg::msgc10500>()), id);  // what waits is kept
    EXPECT_TRUE(has(ask<msg::msgc10504>("id: " + id), "item"));
    EXPECT_TRUE(has(ask<msg::msgc10504>("id: " + id), "err_code: 10712"));
}

TEST_F(StandinTest, AQuestThatRunsOverMidnightDoesntCountAsLessThanNone) {
    // Moves to 30 seconds before the next midnight. At 20:00 that is 86400 - 72000 - 30 = 14370
    // seconds. The 60 seconds below then end half a minute into the new day, with the quest still
    // running.
    pass(static_cast<double>(serverMidnight(now()) + 86400 - now() - 30));
    EXPECT_EQ(ask<msg::msgc10501>("id: " + firstId(ask<msg::msgc10500>())), "");
    pass(60);
    const auto quests = get<msg::msgs10500, msg::msgc10500>();
    EXPECT_TRUE(std::ranges::any_of(quests.dailyquests(), [](const auto& quest) {
        return quest.state() == static_cast<int>(DailyAchieveState::kUpdating);
    }));
    // The quest was begun yesterday, so it must not be taken off today's count, which would fall
    // below 0.
    EXPECT_EQ(quests.achievecount(), 0);
}

TEST_F(StandinTest, NobodyPaysForAnOfferThatHasNoPlace) {
    command("heroes 60 25");  // each is good enough for any of them
    auto hero = heroesOf(player).begin();
    const auto offer = get<msg::msgs10505, msg::msgc10505>();
    for (const auto& crusade : offer.crusade_list()) {
        std::string who = "id: " + std::to_string(crusade.id());
        // The iterator goes on from one crusade to the next, so no hero is sent twice. The lord
        // needs at least as many heroes as all the crusades ask for together.
        for (int i = 0; i < CrusadeConfig::find(crusade.id())->heronum; ++i)
            who += " heroid_list: " + std::to_string((hero++)->type_id());
        EXPECT_TRUE(has(ask<msg::msgc10506>(who), "crusade_info")) << who;
    }
    EXPECT_EQ(ask<msg::msgc10507>(), "err_code: 10501");
    pass(86400);
    const int64_t diamonds = countOf(player, Item::diamond);
    // After a day the crusades are over but unclaimed, so no place is free for a new offer. The
    // count of diamonds is taken before the request to show that nothing was paid.
    EXPECT_EQ(ask<msg::msgc10507>(), "err_code: 10507") << "each waits for its reward";
    EXPECT_EQ(countOf(player, Item::diamond), diamonds);
    const auto quests = get<msg::msgs10500, msg::msgc10500>();
    for (const auto& quest : quests.dailyquests()) {
        EXPECT_EQ(ask<msg::msgc10501>("id: " + std::to_string(quest.id())), "");
        // One second more than the quest lasts, so it is over before the next one starts.
        pass(quest.totalsecond() + 1);
    }
    EXPECT_EQ(ask<msg::msgc10503>(), "err_code: 10507");
    EXPECT_EQ(countOf(player, Item::diamond), diamonds);
}

TEST_F(StandinTest, ACrusadeTakesACardThatComesBack) {
    command("level 60");
    const std::string offer = ask<msg::msgc10505>(), id = firstId(offer);
    EXPECT_TRUE(has(offer, "crusade_card_num: 5")) << offer;
    EXPECT_TRUE(has(ask<msg::msgc10506>("id: " + id), "err_code: 10712"));  // nobody goes
    std::string sent;
    const auto sendOut = [&] {
        // How many heroes the crusade needs depends on the offer, so one, two and three are tried
        // in turn. Once an answer holds crusade_info, the rest are skipped, and `sent` keeps that
        // answer.
        for (const char* heroes : {"heroid_list: 10001", "heroid_list: 10001 heroid_list: 10002",
                                   "heroid_list: 10001 heroid_list: 10002 heroid_list: 10003"}) {
            if (!has(sent, "crusade_info")) sent = ask<msg::msgc10506>("id: " + id + " " + heroes);
        }
    };
    for (const char* hero : {"10001", "10002", "10003"}) command("hero " + std::string(hero) + " 1 0");
    sendOut();
    EXPECT_EQ(sent, "err_code: 10712");  // they aren't strong enough
    for (const char* hero : {"10001", "10002", "10003"}) command("hero " + std::string(hero) + " 100 25");
    sendOut();
    EXPECT_TRUE(has(sent, "crusade_card_num: 4")) << sent;
    // This ends the crusade at once, so its reward can be claimed without waiting. The card is a
    // matter of time: it is back after half an hour.
    EXPECT_EQ(ask<msg::msgc10502>("type: 1 id: " + id), "type: 1");
    EXPECT_TRUE(has(ask<msg::msgc10504>("type: 1 id: " + id), "item"));
    pass(1801);
    EXPECT_TRUE(has(ask<msg::msgc10505>(), "crusade_card_num: 5"));
}
