/*
 * Changes configuration tables in the middle of a test and checks what lords keep and what they
 * see afterwards. Tests first build up a state, such as a sold-out slot, a paid pass or a claimed
 * reward; change() then edits the rows and reloads the states of the lord and of the world, as a
 * restart would. After that the same requests are sent again and compared with the earlier
 * answers. Changes add up within a test, because each call starts from the rows that the previous
 * one left.
 */
#include <functional>
#include <nlohmann/json.hpp>

#include "ServerTest.h"
#include "Tables.h"
#include "Util/ServerDate.h"
#include "activities/Activities.h"
#include "items/Items.h"
#include "platform/Files.h"
#include "proto/Achievement.pb.h"
#include "proto/Activity.pb.h"
#include "proto/Activity1.pb.h"
#include "proto/Bag.pb.h"
#include "proto/Competitive.pb.h"
#include "proto/Group1.pb.h"
#include "proto/Shop.pb.h"
#include "proto/SuperCompete.pb.h"
#include "shared/items/ItemConfig.h"
#include "support/OwnFiles.h"

// Tables can change while lords use shops and activities. They keep what they have paid for, and each shop gives what
// it shows.
class TableChangeTest : public ServerTest {
protected:
    using Rows = nlohmann::json;
    // Changes the rows of a table, and starts the server again.
    void change(const std::string& table, const std::function<void(Rows& rows)>& work) {
        // Reads the table, lets the caller edit its rows in place, writes it back and reloads.
        // Even work that changes nothing therefore causes a restart, which some tests use on
        // purpose.
        const std::string file = "tables/" + table + ".json";
        nlohmann::json all = nlohmann::json::parse(*Files::read(file));
        work(all.at("rows"));
        files.write(file, all.dump());
        // The lord's own data and the data shared by the world are separate sets, and both must
        // meet the new table.
        for (States* states : {&player.role().states, &World::instance().states}) {
            states->getAll();  // reload() keeps only states that have been used
            reload(*states);
        }
    }
    // Gives a reference into the rows, so an assignment to the result changes the table. The id
    // must exist, because the result of the search is used without a check.
    static nlohmann::json& rowIn(Rows& rows, const char* key, int id) {
        return *std::ranges::find_if(rows, [&](const auto& row) { return row.at(key) == id; });
    }
    // Moves the clock in steps of one day, so that each change of day is passed separately. Zero
    // days do nothing.
    void passDays(int days) {
        while (days-- > 0) pass(static_cast<double>(kDaySeconds));
    }

    OwnFiles files;
};

TEST_F(TableChangeTest, OtherItemInShopReplacesSoldOutOne) {
    constexpr int kToken = 1001;
    command("level 70");
    command("peak_place 1");
    command("activity 102 1");
    command("activity 109 1");
    for (const int money : {101, 102, 124, 125, 161, 335, 348}) setItems(money, 10'000'000);
    // Each entry names a table, the column that identifies its rows, a way to find the row on
    // sale, and a purchase from it. The row is a function because two of the shops choose their
    // goods at run time, and the server has to be asked which one is in the first slot.
    const struct {
        const char *table, *id;
        std::function<int()> row;
        std::function<std::string(const std::string& item)> buy;
    } kShops[] = {
        {"JRareStoreConfig", "shopping_order", [] { return 3; },
         [this](const auto&) { return ask<msg::msgc11311>("shop_type: 24 index: 3"); }},
        {"ArenaCommonShopConfig", "id", [] { return 2; },
         [this](const auto&) { return ask<msg::msgc12209>("index: 2"); }},
        {"CompetitionShopConfig", "id", [] { return 3; },
         [this](const auto&) { return ask<msg::msgc11316>("trench: 3"); }},
        {"ItemShopConfig", "id", [] { return 1; }, [this](const auto&) { return ask<msg::msgc10607>("buy_index: 1"); }},
        {"TopArenaFirstShopConfig", "id", [] { return 1; },
         [this](const auto& item) { return ask<msg::msgc13207>("trench: 1 item_id: " + item); }},
        {"TopArenaCommonShopConfig", "id",
         [this] { return get<msg::msgs13208, msg::msgc13208>().queue_list(0).config_id(); },
         [this](const auto&) {
             // The request must name the goods now in the slot, so the id is asked for again
             // before each purchase.
             const auto slot = get<msg::msgs13208, msg::msgc13208>().queue_list(0);
             return ask<msg::msgc13209>("trench: 1 config_id: " + std::to_string(slot.config_id()));
         }},
        {"ScoreShopConfig", "id", [] { return 1; },
         [this](const auto&) { return ask<msg::msgc12037>("activity_id: 109 grid_id: 1"); }},
        {"WestShopConfig", "id",
         [this] {
             const auto shop = get<msg::msgs12027, msg::msgc12027>("activity_id: 102");
             return static_cast<int>(shop.shop_item_list(0).config_id());
         },
         [this](const auto&) { return ask<msg::msgc12028>("activity_id: 102 grid_id: 1"); }},
    };
    for (const auto& shop : kShops) {
        SCOPED_TRACE(shop.table);
        const int row = shop.row();
        std::string item;
        // Used here only to read the item of the row; the table is written back as it was.
        change(shop.table,
               [&](Rows& rows) { item = std::to_string(rowIn(rows, shop.id, row).at("item_id").get<int>()); });
        // Not a mere question: each call tries to buy, and true means that the purchase went
        // through.
        const auto isSold = [&] { return !has(shop.buy(item), "err_code"); };
        const auto buyAll = [&] {
            // The purchases happen in the loop's condition, so its body is empty. It ends at the
            // first refusal or after 20 purchases, and one more attempt must then fail. A shop
            // without a limit is caught this way instead of looping forever.
            for (int times = 0; times < 20 && isSold(); ++times) {
            }
            EXPECT_FALSE(isSold());
        };
        // If the first purchase failed, a later refusal would not prove that the slot was sold
        // out.
        ASSERT_TRUE(isSold());
        buyAll();
        change(shop.table, [&](Rows& rows) { rowIn(rows, shop.id, row)["item_id"] = kToken; });
        // isSold holds item by reference, so purchases that name the item ask for the new one from
        // here on.
        item = std::to_string(kToken);
        // The slot was sold out a moment ago, so purchases of the old item must not count against
        // the new one.
        EXPECT_TRUE(isSold());
        EXPECT_TRUE(has(gains(), "招贤令 +"));
        buyAll();
        // Restarts with the same table. The new item must stay sold out, or a restart would renew
        // the stock.
        change(shop.table, [](Rows&) {});
        EXPECT_FALSE(isSold()) << "after a restart";
    }
    // The client shows the item and the currency from the list, and the rest from the table.
    const auto list = get<msg::msgs12036, msg::msgc12036>("activity_id: 109");
    EXPECT_EQ(list.shop_item_list(0).item_id(), kToken);
    EXPECT_GT(list.shop_item_list(0).cur_buy_times(), 0);
}

// The decree pass (政令), the wishing wheel (神兽祈愿) and 全服消费 run at the same time in the ninth week of the
// server.
TEST_F(TableChangeTest, ActivityThatHasBegunKeepsItsDatesAndData) {
    constexpr int kDecree = 114, kWishes = 112, kSpending = 36, kDay = 61;
    command("level 70");
    // 57 days after the fourth day is day 61, which lies in the ninth week (days 57 to 63).
    passDays(kDay - 4);  // the lord was created on the fourth day
    // This name hides the fixture's pass() inside the test; the clock is moved with passDays()
    // instead.
    const auto pass = [this] { return get<msg::msgs11912, msg::msgc11912>().decreearg(); };
    const auto pool = [this] { return get<msg::msgs12056, msg::msgc12056>().pool_id(); };
    command("recharge 52");
    ASSERT_EQ(pass().vip(), 1);
    setItems(Item::diamond, 10'000);
    const int prizes = pool();
    std::map<int, ActivityWindow> before;
    for (const int id : {kDecree, kWishes, kSpending}) {
        ASSERT_TRUE(isRunning(player, id)) << id;
        before[id] = *windowOf(player, id);
        // Marks a row as claimed directly in the stored data. If a table change started the
        // activity again, the mark would be gone.
        claimedRowsOf(player, id).insert(1);
    }
    for (const int days : {-3, 6, -3}) {  // -3, 3 and 0 compared with the first dates
        SCOPED_TRACE(days);
        // The shifts add up: the dates are 3 days early, then 3 days late, then as at first.
        change("ActivityCalendarConfig", [&](Rows& rows) {
            for (auto& row : rows) row["first_day"] = row["first_day"].get<int>() + days;
        });
        for (const auto& [id, window] : before) {
            EXPECT_EQ(windowOf(player, id)->begin, window.begin) << id;
            EXPECT_EQ(windowOf(player, id)->end, window.end) << id;
            EXPECT_TRUE(claimedRowsOf(player, id).contains(1)) << id;
        }
        EXPECT_EQ(pass().vip(), 1);
        EXPECT_EQ(pool(), prizes);
        // A lord who comes later has the new dates, but shares the rankings.
        Player& other = meet("关云长", 70);
        const auto spentByAll = [&] { return getAs<msg::msgs12030, msg::msgc12030>(other).all_consumption(); };
        const int64_t spent = spentByAll();
        // The first lord spends and the second one looks at the total. It can only rise by 100 if
        // both still share one count, although their dates may differ.
        EXPECT_EQ(spend(player, {{Item::diamond, 100}}), 0);
        EXPECT_EQ(spentByAll(), spent + 100);
    }
    // By now the first run is over and a new one has begun, so the pass paid for in the old run no
    // longer counts.
    passDays(17);
    EXPECT_EQ(activityDay(player, kDecree), 1);
    EXPECT_EQ(pass().vip(), 0);
}

// Two activities run on the first seven days of the server. The calendar moves one of them by three days, and the other
// one by four.
TEST_F(TableChangeTest, ActivityBeginsAgainIfRunsShareLessThanHalfOfTheirTime) {
    // A run of days 1 to 7 moved to days 4 to 10 shares four of its seven days with the old one,
    // more than half, and counts as the same run. Moved to days 5 to 11 it shares only three, and
    // counts as a new one.
    constexpr int kSpending = 36, kLuckyDraw = 43;
    command("level 70");
    for (const int id : {kSpending, kLuckyDraw}) claimedRowsOf(player, id).insert(1);
    change("ActivityCalendarConfig", [&](Rows& rows) {
        rowIn(rows, "id", kSpending)["first_day"] = 4;
        rowIn(rows, "id", kLuckyDraw)["first_day"] = 5;
    });
    // The lord is on the fourth day of the server, so the old run goes on for him until its end.
    EXPECT_EQ(activityDay(player, kLuckyDraw), 4);
    // A lord who comes now has the new dates.
    Player& other = meet("关云长", 70);
    // Counts the lords who compete with the newcomer in the activity, himself included.
    const auto rivals = [&](int activityId) {
        int sum = 0;
        asEachRival(other, activityId, [&sum](Peer&) { ++sum; });
        return sum;
    };
    // On day 5 both activities run for the newcomer. The first lord shares the rankings of the one
    // that kept its run, but is still in the old run of the other.
    passDays(1);
    EXPECT_EQ(rivals(kSpending), 2);
    EXPECT_EQ(rivals(kLuckyDraw), 1);
    // On day 8 the old dates have ended. The activity that kept its run is over for the first
    // lord, and he keeps his claims. The other one begins again for him, with no claims, and he
    // joins the newcomer's rankings.
    passDays(3);
    EXPECT_FALSE(isRunning(player, kSpending));
    EXPECT_TRUE(claimedRowsOf(player, kSpending).contains(1));
    EXPECT_TRUE(isRunning(player, kLuckyDraw));
    EXPECT_TRUE(claimedRowsOf(player, kLuckyDraw).empty());
    EXPECT_EQ(rivals(kLuckyDraw), 2);
}

TEST_F(TableChangeTest, OfferOfNewSeasonIsNotPaidByOldPurchase) {
    constexpr int kOffers = 3;
    command("offer");
    const auto claim = [this](int offer) { return ask<msg::msgc11902>("type: 13 id: " + std::to_string(offer)); };
    for (int offer = 1; offer <= kOffers; ++offer) {
        // Recharges 87, 88 and 89 pay for offers 1, 2 and 3.
        command("recharge " + std::to_string(86 + offer));
        EXPECT_FALSE(has(claim(offer), "err_code"));
    }
    // Offer 1 becomes offer 4, still paid by recharge 87. The earlier payment was used for offer 1
    // and must not open the new one.
    change("PushGiftConfig", [](Rows& rows) {
        for (auto& row : rows) row["id"] = row["id"].get<int>() + kOffers;
    });
    EXPECT_EQ(claim(kOffers + 1), "err_code: 尚未达到领取条件");
    command("recharge 87");
    pass(60);
    EXPECT_FALSE(has(claim(kOffers + 1), "err_code")) << "the purchase counts until the player claims the offer";
}

TEST_F(TableChangeTest, DecreePassOffersTasksOfNewSeason) {
    command("activity 114 1");
    const auto tasks = [this] { return get<msg::msgs11912, msg::msgc11912>().decreearg().cur_mission_size(); };
    const int before = tasks();
    // None of the old task ids remains in the table, so the number can only hold if tasks from the
    // new rows take their place.
    change("DecreeTaskConfig", [](Rows& rows) {
        for (auto& row : rows) row["id"] = row["id"].get<int>() + 1000;
    });
    EXPECT_EQ(tasks(), before);
}

TEST_F(TableChangeTest, ActivityKeepsItsDataWhileRowIsMissing) {
    constexpr int kDecree = 114;
    command("level 70");
    passDays(5);
    command("tier 10");
    command("recharge 52");
    // Leaves one claimed reward in the pass, which must survive together with the paid status.
    ask<msg::msgc11914>("reward_id: 1001");
    for (const std::string table : {"ActivityTypeConfig", "ActivityCalendarConfig"}) {
        SCOPED_TRACE(table);
        Rows whole;
        change(table, [&](Rows& rows) {
            whole = rows;
            // std::erase_if works on standard containers, so the array inside the JSON value is
            // taken by reference. The copy made before it allows the row to be put back.
            std::erase_if(rows.get_ref<Rows::array_t&>(), [](const auto& row) { return row.at("id") == kDecree; });
        });
        // Time passes and the lord asks for the pass while the row is missing. These are the
        // moments when the server could drop the data of an activity it no longer knows.
        pass(1);
        ask<msg::msgc11912>();
        change(table, [&](Rows& rows) { rows = whole; });
        const auto decree = get<msg::msgs11912, msg::msgc11912>().decreearg();
        EXPECT_EQ(decree.vip(), 1);
        EXPECT_EQ(decree.rewardlist_size(), 1);
    }
}
