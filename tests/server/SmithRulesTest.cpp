/*
 * Plays two kinds of timed work through requests: fusing three books into a new item, and
 * engraving an inscription from three stones and a drawing. One request starts the work and
 * another collects the result once the server's clock has reached its end, which pass() brings
 * about without waiting. Hired helpers shorten the work and diamonds finish it at once. A fortune
 * value, raised by elixirs and by the help of others, improves the chance of a good inscription
 * and returns to 0 with the next day. gains() tells the price of the last request only, so it must
 * directly follow the request in question.
 */
#include <fmt/format.h>

#include <set>

#include "ServerTest.h"
#include "activities/Missions.h"
#include "items/Items.h"
#include "platform/Random.h"
#include "proto/Friend.pb.h"
#include "proto/Fuwen.pb.h"
#include "proto/Hero.pb.h"
#include "shared/lord/InscriptionTables.h"

namespace {

constexpr int kBook = 60001, kAdvanced = 60002, kPeerless = 60101, kStone = 120012, kHelmetDrawing = 1101,
              kElixir = 128, kChips = 308, kHour = 3600;

class SmithRulesTest : public ServerTest {
protected:
    // This is just enough for one job with each kind of material, so tests can expect a count of 0
    // once a job has begun. Tests that repeat a job must hand out more.
    SmithRulesTest() { giveItems(player, {{kBook, 3}, {kAdvanced, 3}, {kStone, 3}, {kHelmetDrawing, 1}}); }
    // The books of one kind lie in the bag under a single id, so the same id is sent three times.
    std::string fuse(int book) {
        const std::string uid = std::to_string(uidOf(player, book));
        return ask<msg::msgc10424>("need_item_list: [" + uid + "," + uid + "," + uid + "]");
    }
    // Unlike books, each stone has an id of its own, for example because its attributes differ, so
    // the request needs three different ids.
    std::string stones() {
        std::string list;
        std::set<int64_t> uids;
        // Counts upwards from the first stone and skips ids that are unused or belong to other
        // items. The player must have three stones, because the loop ends only when three are
        // found.
        for (int64_t uid = uidOf(player, kStone); uids.size() < 3; ++uid) {
            if (const auto* item = findItem(player, uid); item && item->type_id() == kStone && uids.insert(uid).second)
                list += "material_list: " + std::to_string(uid) + " ";
        }
        return list;
    }
    // Only starts the work. The inscription is collected with msgc10455 when the time is over, or
    // at once with msgc10456 for diamonds.
    std::string engrave() {
        return ask<msg::msgc10453>(stones() + "scroll_id: " + std::to_string(uidOf(player, kHelmetDrawing)));
    }
};

}  // namespace

TEST_F(SmithRulesTest, FusionTakesThreeBooksAndHidesResultUntilDone) {
    giveItems(player, {{kPeerless, 3}});
    EXPECT_EQ(fuse(kPeerless), "err_code: 无法融合");
    EXPECT_EQ(countOf(player, kPeerless), 3);
    // Sends the same request as fuse(), but as a message, because the following checks need single
    // fields of the reply.
    const auto begun = get<msg::msgs10424, msg::msgc10424>("need_item_list: [" + std::to_string(uidOf(player, kBook)) +
                                                           "," + std::to_string(uidOf(player, kBook)) + "," +
                                                           std::to_string(uidOf(player, kBook)) + "]");
    EXPECT_EQ(countOf(player, kBook), 0);
    // The id 0 hides the result while the fusion runs. The same field is filled when the time is
    // over.
    EXPECT_EQ(begun.mix_data().reward_id(), 0);
    EXPECT_EQ(begun.fortune_value(), 0);
    EXPECT_EQ(begun.mix_data().fortune_value(), 1) << "the fusion keeps the fortune that it started with";
    EXPECT_EQ(begun.mix_data().end_time() - begun.mix_data().timestamp(), 24 * kHour);
    // The time of the start identifies the fusion in the request that collects it. A timestamp of
    // 0 later means that no fusion is left.
    const std::string job = "timestamp: " + std::to_string(begun.mix_data().timestamp());
    EXPECT_EQ(fuse(kAdvanced), "err_code: 无法融合");  // only one at a time
    EXPECT_EQ(ask<msg::msgc10426>(job), "err_code: 尚未完成");
    pass(24 * kHour);
    const auto info = get<msg::msgs10429, msg::msgc10429>();
    EXPECT_GT(info.mix_data().reward_id(), 0);
    const int made = static_cast<int>(info.mix_data().reward_id());
    // Counted before collecting, because the lord may already own some of the item that the fusion
    // makes.
    const int64_t before = countOf(player, made);
    ask<msg::msgc10426>(job);
    EXPECT_EQ(countOf(player, made), before + info.mix_data().reward_count());
    EXPECT_EQ((get<msg::msgs10429, msg::msgc10429>().mix_data().timestamp()), 0);
}

TEST_F(SmithRulesTest, AdditionalPagesOfFusionAreHiddenUntilDone) {
    constexpr int kPages = 61999;
    command("fortune 100");
    int64_t pages = 0;
    // The pages are a matter of chance, so a single fusion proves little. Each round brings its
    // own books and the diamonds to finish at once. A round gives either no pages or exactly five,
    // and the sum must match the bag at the end.
    for (int i = 0; i < 20; ++i) {
        giveItems(player, {{kAdvanced, 3}, {Item::diamond, 1000}});
        EXPECT_FALSE(has(fuse(kAdvanced), "particular_reward"));
        EXPECT_FALSE(has(ask<msg::msgc10429>(), "particular_reward"));
        const auto done = get<msg::msgs10430, msg::msgc10430>().receive_data();
        if (done.item_num() > 0) EXPECT_EQ(std::pair(done.item_id(), done.item_num()), std::pair(kPages, 5));
        pages += done.item_num();
    }
    EXPECT_GT(pages, 0) << "a fusion of the best books often leaves pages";
    EXPECT_EQ(countOf(player, kPages), pages);
}

TEST_F(SmithRulesTest, DrawingDecidesPositionOfInscription) {
    engrave();
    EXPECT_EQ(countOf(player, kStone), 0);
    EXPECT_EQ(timesDone(player, ProgressType::kForgeStarted), 1);
    EXPECT_EQ(ask<msg::msgc10455>(), "err_code: 1");
    pass(8 * kHour);
    const int made = get<msg::msgs10455, msg::msgc10455>().reward_id();
    // The last digit of the id is the quality and the rest the kind: 120013 would be kind 12001
    // with quality 3. The quality is also the number of attributes.
    EXPECT_EQ(made / 10, 12001);
    EXPECT_EQ(findItem(player, uidOf(player, made))->msg_alabaster_info().attr_type_list_size(), made % 10);
}

TEST_F(SmithRulesTest, HiredEngraverFinishesInscriptionEarlier) {
    giveItems(player, {{Item::diamond, 10000}});
    engrave();
    EXPECT_TRUE(has(ask<msg::msgc10457>(), "err_code"));  // nobody is hired
    EXPECT_TRUE(has(ask<msg::msgc10454>("id: 2"), "hire_npc_times: 5"));
    EXPECT_EQ(gains(), "元宝 -1050");
    // One call uses up one of the five hired times and takes eight hours off. That is the whole
    // duration, so the inscription can be collected below without moving the clock.
    EXPECT_EQ((get<msg::msgs10457, msg::msgc10457>().hire_npc_times()), 4);
    EXPECT_EQ((get<msg::msgs10452, msg::msgc10452>().hire_npc_times()), 4);
    EXPECT_EQ((get<msg::msgs10455, msg::msgc10455>().reward_id()) / 10, 12001);  // eight hours earlier
}

TEST_F(SmithRulesTest, FortuneRaisesInscriptionQuality) {
    const auto best = [this](const std::string& fortune) {
        int count = 0;
        // Both runs start from the same seed, so the counts don't depend on what was drawn before.
        randomSource().seed(1);
        command(fortune);
        for (int i = 0; i < 150; ++i) {
            giveItems(player, {{kStone, 3}, {kHelmetDrawing, 1}, {Item::diamond, 10000}});
            engrave();
            // Quality 5 is the best. The request finishes the inscription at once, so 150 rounds
            // need no change of the clock.
            count += get<msg::msgs10456, msg::msgc10456>().reward_id() % 10 == 5;
            // Costs come first in the text, and the items given above aren't part of it because
            // they came before the last request.
            EXPECT_TRUE(has(gains(), "元宝 -300, "));
        }
        return count;
    };
    // The best quality has a chance of 1 in 25 without fortune, and 1 in 8 with full fortune.
    const int poor = best("fortune 0");
    // About 150 / 25 = 6 of the best are expected without fortune and 150 / 8 = 19 with it. Asking
    // for more than double instead of triple leaves room for chance.
    EXPECT_GT(best("fortune 100"), 2 * poor);
    EXPECT_GT(countOf(player, kChips), 0) << "some inscriptions leave chips";
}

TEST_F(SmithRulesTest, HiredSmithShortensFusionOnce) {
    giveItems(player, {{Item::diamond, 10000}});
    fuse(kBook);
    EXPECT_EQ(ask<msg::msgc10431>(), "err_code: 无法加速");  // no smith is hired
    EXPECT_EQ(ask<msg::msgc10436>("type_id: 2"), "hire_npc_times: 5");
    EXPECT_EQ(gains(), "元宝 -1050");
    const auto faster = get<msg::msgs10431, msg::msgc10431>();
    EXPECT_EQ(faster.hire_npc_times(), 4);
    // The smith takes 8 of the 24 hours off. A second call for the same fusion is refused although
    // four times are left.
    EXPECT_EQ(faster.mix_data().end_time() - faster.mix_data().timestamp(), 16 * kHour);
    EXPECT_EQ(ask<msg::msgc10431>(), "err_code: 无法加速");
    ask<msg::msgc10425>("id: 1");  // a smith for a day
    EXPECT_EQ(gains(), "元宝 -270");
    EXPECT_EQ((get<msg::msgs10429, msg::msgc10429>().hire_end_time()), now() + 24 * kHour);
    ask<msg::msgc10430>();
    EXPECT_TRUE(has(gains(), "元宝 -420, "));  // 720 for the whole time, and a third of it is over
    EXPECT_EQ((get<msg::msgs10429, msg::msgc10429>().mix_data().timestamp()), 0);
}

TEST_F(SmithRulesTest, HelpFromFriendRaisesFortuneOnce) {
    Player& other = meet("赵云", 60);
    const auto fortune = [this] { return get<msg::msgs10429, msg::msgc10429>().fortune_value(); };
    // Each of the two sends the request with the id of the other, so that they are friends before
    // the call for help. The player is 100001, and meet() has given 100002 to the other.
    ask<msg::msgc10902>("role_id: 100002");
    askAs<msg::msgc10902>(other, "role_id: 100001");
    EXPECT_EQ(ask<msg::msgc10427>("type: 1"), "type: 1");
    EXPECT_TRUE(other.hasReceived("need_help_list")) << "the friend must see the call without a request";
    pass(6);
    // Read after pass(), which also runs what is due by then, so that only the friend's help lies
    // between this value and the next.
    const int before = fortune();
    EXPECT_TRUE(has(askAs<msg::msgc10432>(other), "need_help_list"));
    askAs<msg::msgc10428>(other, "type: 1 roleid: 100001");
    // This must come before hasReceived(), which deletes the stored messages.
    EXPECT_EQ(received().back(), "msgs10432") << "the new list of helpers must be pushed";
    EXPECT_TRUE(player.hasReceived("fortune_value: " + std::to_string(before + 1))) << "the new fortune must be pushed";
    EXPECT_EQ(fortune(), before + 1);
    const auto help = get<msg::msgs10432, msg::msgc10432>().receive_help_list();
    EXPECT_EQ(help[help.size() - 1].role_id(), 100002);
    EXPECT_EQ(help[help.size() - 1].role_name(), "赵云");
    askAs<msg::msgc10428>(other, "type: 1 roleid: 100001");
    EXPECT_EQ(fortune(), before + 1) << "the second help changes nothing";
    // Ten minutes later a new call is possible, and the same friend can help again: help counts
    // once for each call, not once for each friend.
    pass(600);
    ask<msg::msgc10427>("type: 1");
    askAs<msg::msgc10433>(other);  // helps everybody
    EXPECT_EQ(fortune(), before + 2);
    for (int i = 0; i < 2; ++i) {
        pass(600);
        ask<msg::msgc10427>("type: 1");
    }
    EXPECT_EQ((getAs<msg::msgs10432, msg::msgc10432>(other).need_help_list_size()), 1) << "a call replaces the last";
}

TEST_F(SmithRulesTest, FortuneFromElixirsAndHelpIsResetAtMidnight) {
    const auto fortune = [this] { return get<msg::msgs10429, msg::msgc10429>().fortune_value(); };
    giveItems(player, {{Item::diamond, 10000}});
    // The price rises with each purchase of the day, and the sixth is refused.
    for (const int price : {44, 74, 104, 140, 300}) {
        ask<msg::msgc10435>("type_id: 128 buy_count: 1");
        EXPECT_EQ(gains(), fmt::format("元宝 -{}, 转运丹 +1", price));
    }
    EXPECT_EQ(ask<msg::msgc10435>("type_id: 128 buy_count: 1"), "err_code: 今日购买次数已用完");
    ask<msg::msgc10434>("num: 1 type_id: 128 id: " + std::to_string(uidOf(player, kElixir)));
    EXPECT_EQ(fortune(), 5);
    EXPECT_EQ(ask<msg::msgc10427>("type: 2"), "err_code: 暂时无人可以求助");  // the lord is in no legion
    command("post 5");
    ask<msg::msgc10427>("type: 2");
    EXPECT_EQ(ask<msg::msgc10427>("type: 1"),
              "err_code: 暂时无人可以求助");  // the next call is possible after ten minutes
    pass(10);
    EXPECT_EQ(fortune(), 7);
    EXPECT_EQ((get<msg::msgs10432, msg::msgc10432>().receive_help_list_size()), 1);
    // The call before the loop was the first, so rounds 1 to 4 make the second to fifth, and round
    // 5 is the sixth and refused. The ten minutes before each call make sure that the daily limit
    // is the reason, not the waiting time.
    for (int calls = 1; calls <= 5; ++calls) {
        pass(600);
        EXPECT_EQ(ask<msg::msgc10427>("type: 2"), calls < 5 ? "type: 2" : "err_code: 暂时无人可以求助") << calls;
    }
    EXPECT_EQ((get<msg::msgs10429, msg::msgc10429>().send_help_times()), 5);
    // A whole day crosses midnight whatever the hour at the start. The fortune is then 0 again and
    // the first elixir costs 44 as before.
    pass(24 * kHour);
    EXPECT_EQ(fortune(), 0);
    ask<msg::msgc10435>("type_id: 128 buy_count: 1");
    EXPECT_EQ(gains(), "元宝 -44, 转运丹 +1");
}
