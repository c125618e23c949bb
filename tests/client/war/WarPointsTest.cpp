/*
 * Feeds the client of the legion war with scores, rankings and box or shop messages and compares
 * what its views and dialogs then show. The player is role 100 of legion 7, and legion 8 is an
 * opponent. Views are created by name and added to the current scene, while dialogs go through
 * openDialog(). Many checks read a view that was opened before the push, so they also show that it
 * updates itself.
 */
#include <nlohmann/json.hpp>

#include "UI/HelpTips.h"
#include "Util/ServerDate.h"
#include "platform/Label.h"
#include "platform/ScrollView.h"
#include "proto/Achievement.pb.h"
#include "proto/LegionMap.pb.h"
#include "proto/LegionMap1.pb.h"
#include "support/WarTest.h"

// The points, rankings, boxes, shop and result of the legion war, as players see them.

namespace {

class WarPointsTest : public WarTest {
protected:
    // The view is made without arguments, so it has to take its content from the data of the war.
    Node& show(const char* view) { return scene().add(Registry::find(view)->make(nullptr)); }
    Dialog& open(const char* dialog, const nlohmann::json& argument = nullptr) {
        return *scene().openDialog(dialog, argument);
    }
    // Returns the text of a label without colour tags.
    static std::string shownText(const Node& owner, const std::string& path) {
        return owner.need<Label>(path).getShownText();
    }
    // Returns the rows of a ranking, for example "1 江东 800, 2 桃园 500".
    std::string rowsOf(const Node& ranking) {
        std::string all;
        // Only four rows are read, and hidden ones are skipped, so an unexpected row among the
        // four changes the string while a missing one leaves no gap.
        for (int row = 1; row <= 4; ++row) {
            const std::string path = "row" + std::to_string(row);
            if (!isShown(ranking, path)) continue;
            all += (all.empty() ? "" : ", ") + textOf(ranking, path + ".place") + " " +
                   textOf(ranking, path + ".name") + " " + shownText(ranking, path + ".score");
        }
        return all;
    }
    // The player's points and those of the legion come in separate messages, so an open panel is
    // updated twice, the first time with the legion's old points.
    void scores(int own, int legion) {
        push<msg::msgs13068>("score: " + std::to_string(own));
        push<msg::msgs13030>("group_id: 7 jifen: " + std::to_string(legion));
    }
};

}  // namespace

TEST_F(WarPointsTest, RankingListsLegionsThatAreOutLast) {
    const Node& ranking = show("Map.LegionRankingView");
    EXPECT_EQ(rowsOf(ranking), "1 桃园 500, 2 江东 0");
    // 12480 points beat 500, so the two legions change places, and the points get a separator for
    // thousands.
    push<msg::msgs13030>("group_id: 8 jifen: 12480");
    EXPECT_EQ(rowsOf(ranking), "1 江东 12,480, 2 桃园 500");
    // load() starts again from the fixture's scores, so 江东 is back at 0. The legion that is out
    // keeps the rank 4 from the server, even though place 3 is free.
    load(R"(quit_group_list { group_id: 9 group_name: "西凉" rank: 4 })");
    EXPECT_EQ(rowsOf(ranking), "1 桃园 500, 2 江东 0, 4 西凉 已淘汰");
    // The exit gives 江东 rank 3, so its row shows a rank instead of points and place 2 disappears.
    push<msg::msgs13024>(R"(group_id: 8 rank: 3 name: "江东")");
    EXPECT_EQ(rowsOf(ranking), "1 桃园 500, 3 江东 第3名, 4 西凉 已淘汰")
        << "a legion that still owns cities isn't shown as defeated";
}

TEST_F(WarPointsTest, RankingHidesPlayersWithoutPoints) {
    Node& ranking = show("Map.LegionPersonalRankingController");
    EXPECT_TRUE(isShown(ranking, "own.notRanked"));
    // 乙 has no value and gets no row, but still takes up a place: the player is in the second row
    // with place 3.
    push<msg::msgs13069>(R"(rank_info { list { roleid: 1 value: 900 role_name: "甲" } list { roleid: 2 role_name: "乙" }
        list { roleid: 100 value: 40 role_name: "刘备" } })");
    wait(0.5f);
    EXPECT_EQ(textOf(ranking, "list.updateItem1.name"), "甲");
    EXPECT_EQ(textOf(ranking, "list.updateItem2.place"), "3");
    // Place "3" and score "40" are joined, which makes 340.
    EXPECT_EQ(textOf(ranking, "own.place") + textOf(ranking, "own.score"), "340");
    // The only detail has type 3 and appears as the points for kills. The other kinds are missing
    // in the message and must read 0.
    push<msg::msgs13068>("score: 40 score_detail_list { type: 3 score: 40 }");
    tap(ranking, "own");
    EXPECT_EQ(shownText(needDialog<HelpTips>(), "text"),
              "运矿积分：0/10,000 建设积分：0/10,000 杀敌积分：40/50,000 损兵积分：0/50,000");
    // An empty ranking must remove the old rows and the player's own place, not leave them as they
    // were.
    push<msg::msgs13069>("rank_info { }");
    EXPECT_TRUE(isShown(ranking, "own.notRanked"));
    EXPECT_FALSE(isShown(ranking, "list.updateItem1"));
}

TEST_F(WarPointsTest, PointBoxNeedsPointsOfPlayerAndLegion) {
    Dialog& panel = open("Map.LegionIntegralPanel");
    wait(0.5f);
    const auto claim = [&] {
        tap(panel, "boxes.updateItem1.claim");
        wait(1.1f);  // until the next tip can appear
    };
    EXPECT_EQ(textOf(panel, "rank"), "未上榜");
    // Both values are one short. The player's points are checked first, so only the tip about them
    // appears.
    scores(1999, 19999);
    claim();
    EXPECT_EQ(tips().back(), "个人积分达到2000");
    scores(2000, 19999);
    claim();
    EXPECT_EQ(tips().back(), "军团积分达到20,000");
    // Covers both refused taps, as no request has been expected since the panel was opened.
    EXPECT_NOTHING_SENT();
    // Reaching the limits exactly is enough: 2000 points of the player and 20,000 of the legion.
    scores(2000, 20000);
    claim();
    EXPECT_SENT("msgc13065", "reward_id: 10101");
    reply<msg::msgs13065>("reward_id: 10101");
    EXPECT_TRUE(isShown(panel, "boxes.updateItem1.taken"));
    EXPECT_FALSE(isShown(panel, "boxes.updateItem1.claim"));
}

TEST_F(WarPointsTest, NewPointsKeepListPosition) {
    Dialog& panel = open("Map.LegionIntegralPanel");
    wait(0.5f);
    auto& list = panel.need<ScrollView>("boxes");
    list.scrollToPercent(100);
    const Vec place = list.getInnerPosition();
    // The address of the row is kept. If the list were rebuilt on new points, another node would
    // be found below, even at the same position.
    const Node* last = panel.need("boxes").find("updateItem1");
    scores(2000, 20000);
    EXPECT_EQ(list.getInnerPosition().x, place.x);
    EXPECT_EQ(panel.need("boxes").find("updateItem1"), last);
}

TEST_F(WarPointsTest, SpecialTaskNeedsEnoughMembersWithPoints) {
    Dialog& panel = open("Map.LegionIntegralPanel");
    wait(0.5f);
    tap(panel, "special");
    EXPECT_NOTHING_SENT();
    std::string roles;
    // Six members, the ids 100 to 105, have 2000 points each. The task needs five, and the count
    // isn't cut off there, so the panel reads 6/5.
    for (int id = 100; id < 106; ++id)
        roles += "role_list { base { id: " + std::to_string(id) + " } group_id: 7 score: 2000 } ";
    load("group_list { group_id: 7 " + roles + "}");
    EXPECT_EQ(textOf(panel, "done"), "6/5");
    tap(panel, "special");
    EXPECT_SENT("msgc13066", "");
    reply<msg::msgs13066>();
    EXPECT_TRUE(!isShown(panel, "special") && isShown(panel, "taken"));
}

TEST_F(WarPointsTest, ExitNoticeShowsRankOfLegion) {
    // Rank 0 is shown as fourth place, while other ranks are shown as they are.
    for (const auto& [rank, place] : {std::pair(1, "第 一 名"), {3, "第 三 名"}, {0, "第 四 名"}, {5, "第 五 名"}}) {
        SCOPED_TRACE(rank);
        Dialog& notice = open("Map.LegionExitMapPanel", {{"id", 8}, {"name", "江东"}, {"rank", rank}});
        EXPECT_EQ(textOf(notice, "place"), place);
        // place is a const char*, so it is turned into a string to compare the characters and not
        // the addresses.
        EXPECT_EQ(isShown(notice, "first"), std::string(place) == "第 一 名");
    }
}

TEST_F(WarPointsTest, TapOnExitNoticeOfOwnLegionOpensHome) {
    Dialog& other = open("Map.LegionExitMapPanel", {{"id", 8}, {"name", "江东"}, {"rank", 2}});
    tap(other);
    wait(0.5f);
    EXPECT_NE(scene().getName(), "MenuScene");
    // The rank is the same as above, so only the id of the legion decides whether a tap leads
    // home.
    Dialog& own = open("Map.LegionExitMapPanel", {{"id", 7}, {"name", "桃园"}, {"rank", 2}});
    tap(own);
    wait(0.5f);
    EXPECT_EQ(scene().getName(), "MenuScene");
}

TEST_F(WarPointsTest, WarBoxPanelOpensByItselfOnlyOnce) {
    load("", -1100);  // the box has been announced and appears in 100 seconds
    Node& tip = show("Map.LegionWarBoxTip");
    EXPECT_FALSE(isShown(tip, "tip"));
    wait(1.5f);
    Dialog* panel = scene().getDialog("LegionWarBoxPanel");
    ASSERT_NE(panel, nullptr);
    EXPECT_EQ(shownText(*panel, "text"),
              "据探子回报，战场上即将出现宝匣，可能现于西城，汉中，陈国，新野，请早作准备。");
    // The cities are known now, but the box isn't there yet, so the panel must not show them
    // before its time.
    push<msg::msgs13064>("box_id: 1011 city_list: 136 city_list: 137 city_list: 145");
    EXPECT_FALSE(isShown(*panel, "cities"));
    wait(100);
    EXPECT_EQ(shownText(*panel, "cities.city2"), "、[汉中]");
    // The second city changes from 137 to 141 while the panel is open. The separator belongs to
    // the label of the second city, so it is part of the text.
    push<msg::msgs13064>("box_id: 1011 city_list: 136 city_list: 141 city_list: 145");
    EXPECT_EQ(shownText(*panel, "cities.city2"), "、[新野]");
    tap(*panel, "close");
    // Time for the panel to open by itself again, which it must not do after it has been closed.
    wait(2);
    EXPECT_EQ(textOf(tip, "tip.until.caption"), "宝匣消失：");
    EXPECT_EQ(scene().getDialog("LegionWarBoxPanel"), nullptr);
    Dialog& leftOpen = open("Map.LegionWarBoxPanel");
    EXPECT_TRUE(isShown(leftOpen, "until"));
    // After ten more minutes the box is gone, and both the tip and a panel that was left open have
    // to notice it without a message.
    wait(600);
    EXPECT_FALSE(isShown(tip, "tip"));
    EXPECT_FALSE(isShown(leftOpen, "until"));
}

TEST_F(WarPointsTest, SettlementShowsRankInEachRanking) {
    // In nlohmann::json a braced list of pairs with string keys becomes an object and other lists
    // become arrays. The extra braces make a list of one legion and a list of one lord.
    const nlohmann::json end{{"msg",
                              {{"group_list", {{{"group_id", 7}, {"group_name", "桃园"}}}},
                               {"group_rank_list", {7}},
                               {"role_list", {{{"id", 100}, {"name", "刘备"}}}},
                               {"shadi_list", {100}},
                               {"my_rank_list", {2, 0, 5}}}}};
    Dialog& panel = open("Map.LegionSettlementPanel", end);
    // The first legion of group_rank_list stands on legion2, not on legion1, which stays empty
    // here. The best lord is in best2 in the same way.
    EXPECT_EQ(textOf(panel, "legion2.stone.name"), "桃园");
    EXPECT_FALSE(isShown(panel, "legion1.stone"));
    EXPECT_EQ(textOf(panel, "best2.name1"), "刘备");
    tap(panel, "rewards");
    const Dialog& rewards = needDialog("LegionSettlementReward");
    // my_rank_list holds one rank for each ranking: 2 is second place, 0 is not ranked, 5 is fifth
    // place. There is no fourth entry, so the fourth row is hidden.
    EXPECT_EQ(textOf(rewards, "row1.place"), "第 二 名");
    EXPECT_EQ(textOf(rewards, "row2.place"), "未上榜");
    EXPECT_EQ(textOf(rewards, "row3.place"), "第 五 名");
    EXPECT_FALSE(isShown(rewards, "row4"));
}

TEST_F(WarPointsTest, SettlementOpensOnHomeScreen) {
    // The result arrives while the player is still outside the home scene. It has to be kept until
    // that scene is open and ready.
    push<msg::msgs13071>(R"(group_list { group_id: 7 group_name: "桃园" score: 147679 } group_rank_list: 7
        role_list { id: 100 name: "刘备" } shadi_list: 100 my_rank_list: 0 my_rank_list: 1 my_rank_list: 0)");
    wait(1);
    EXPECT_EQ(scene().getDialog("LegionSettlementPanel"), nullptr);
    switchScene("Home.MenuScene");
    wait(1);
    push<msg::msgs11900>();  // the home scene needs this message
    wait(3);
    const Dialog* panel = scene().getDialog("LegionSettlementPanel");
    ASSERT_NE(panel, nullptr);
    EXPECT_EQ(textOf(*panel, "legion2.stone.name"), "桃园");
    EXPECT_EQ(textOf(*panel, "legion2.stone.points"), "147,679");
    EXPECT_EQ(textOf(*panel, "best2.name1"), "刘备");
}

TEST_F(WarPointsTest, ClosingShopSendsOnlyOneRequest) {
    const std::string open = "shop_key: 1011 over_time: " + std::to_string(now() + 5);
    // Three merchants get the same closing time. If each led to its own request, the last check
    // would find two more.
    for (int merchant = 0; merchant < 3; ++merchant) reply<msg::msgs13060>(open);
    wait(6);
    EXPECT_SENT("msgc13060", "");
    EXPECT_NOTHING_SENT();
}

TEST_F(WarPointsTest, ShopRewardPanelClosesWhenGoodsChange) {
    reply<msg::msgs13060>("shop_key: 1011 jifen: 135");
    open("Store.BarracksSoreAwardPanel", {{"storeNumber", 1}, {"myScore", 135}});
    // New points with the same shop_key leave the panel open. Only another key, which stands for
    // other goods, closes it.
    reply<msg::msgs13060>("shop_key: 1011 jifen: 145");
    EXPECT_NE(scene().getTopDialog(), nullptr);
    reply<msg::msgs13060>("shop_key: 1012");
    wait(1);
    EXPECT_EQ(scene().getTopDialog(), nullptr);
}

TEST_F(WarPointsTest, TapOnMerchantRequestsShopFirst) {
    Node& merchant = show("Map.TerrBarrackShopView");
    EXPECT_SENT("msgc13060", "");
    EXPECT_FALSE(scene().isTouchLocked());
    EXPECT_FALSE(merchant.isVisible());  // until the server has sent the opening times
    const std::string later = " over_time: " + std::to_string(now() + 3 * kDaySeconds);
    // Key 0 with a later over_time means that the shop is closed for now, so the merchant is
    // visible but a tap gives only a tip.
    reply<msg::msgs13060>("shop_key: 0" + later);
    EXPECT_TRUE(merchant.isVisible());
    tap(merchant, "merchant");
    EXPECT_SENT("msgc13060", "");
    EXPECT_TRUE(tips().empty());
    reply<msg::msgs13060>("shop_key: 0" + later);
    // Only the beginning of the tip is compared. size() counts the bytes of the UTF-8 text, as
    // substr() does.
    EXPECT_EQ(tips().back().substr(0, std::string("军营商店明日").size()), "军营商店明日");
    // A reply that doesn't follow a tap opens no shop, even if the last tap was refused.
    tap(merchant, "merchant");
    reply<msg::msgs13060>("err_code: 13080");
    wait(1.5f);
    reply<msg::msgs13060>("shop_key: 1011" + later);
    EXPECT_EQ(scene().getTopDialog(), nullptr);
    // Without a time there is nothing left to open, so the merchant is hidden again.
    reply<msg::msgs13060>("shop_key: 0 over_time: 0");
    EXPECT_FALSE(merchant.isVisible());
}
