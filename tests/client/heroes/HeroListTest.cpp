/*
 * Checks the saved queues of heroes, the dialog that lists the heroes, and the hero page opened
 * from its rows. The tests fill the managers with server messages, open the dialog and compare the
 * rows through shown(), often again after another message has arrived, because an open dialog has
 * to follow such changes. The queue chosen in the list also decides which heroes the arrows of the
 * hero page can reach.
 */
#include "Hero/Fighters.h"
#include "Hero/HeroItemView.h"
#include "Hero/HeroListPanel.h"
#include "Hero/HeroPanel.h"
#include "Queues/HeroListManager.h"
#include "platform/ScrollView.h"
#include "proto/Map.pb.h"
#include "proto/Match.pb.h"
#include "support/HeroTest.h"

namespace {

using Ids = std::vector<int>;

class HeroListTest : public HeroTest {
protected:
    HeroListManager& lists() { return HeroListManager::instance(); }
    static std::string uid(int heroId) { return std::to_string(uidOf(heroId)); }
    // Returns the visible heroes in their order.
    Ids shown(const Node& panel) {
        Ids ids;
        // The numbers of the rows have no gaps, so the first one that isn't found ends the loop.
        // Hidden rows are skipped but don't end it.
        for (int i = 1; auto* view = panel.find<HeroItemView>("heroList.updateItem" + std::to_string(i)); ++i) {
            if (view->isVisible()) ids.push_back(view->getHeroId());
        }
        return ids;
    }
    // Messages sent while the list opens are kept, so a test that checks a request calls
    // clearSent() itself.
    HeroListPanel& open() {
        auto& panel = scene().openDialog<HeroListPanel>();
        wait(1);
        return panel;
    }
};

}  // namespace

TEST_F(HeroListTest, QueueReceivedBeforeItsHeroesShowsThemLater) {
    push<msg::msgs10208>("queue_list { index: 2 name: 'van' card_id: " + uid(kCaoCao) + " card_id: " + uid(kGuanYu) +
                         " card_id: " + uid(kCaoCao) + " }");
    // The queue remembers the ids, but doesn't list heroes that the player doesn't have yet.
    EXPECT_EQ(lists().getList(2)->getHeroList(), Ids());
    own(card(kGuanYu) + card(kCaoCao));
    clearSent();
    // kCaoCao was sent twice and appears once, at his first place.
    EXPECT_EQ(lists().getList(2)->getHeroList(), (Ids{kCaoCao, kGuanYu}));
    lists().onEditListNameRequest(2, "rear");
    // A new name is sent together with all heroes of the queue. The name in the client waits for
    // the reply, so an error leaves "van" in place.
    EXPECT_SENT("msgc10207", "index: 2 name: \"rear\" card_id: " + uid(kCaoCao) + " card_id: " + uid(kGuanYu));
    reply<msg::msgs10207>("err_code: 10401");
    EXPECT_EQ(lists().getList(2)->getName(), "van");
    reply<msg::msgs10207>("queue { index: 2 name: 'rear' }");
    EXPECT_EQ(lists().getList(2)->getName(), "rear");
    // The reply replaces the whole queue. It contains no heroes, so the list is empty afterwards.
    EXPECT_EQ(lists().getList(2)->getHeroList(), Ids());
}

TEST_F(HeroListTest, QueuesOpenByLevelTierOrPurchase) {
    const auto open = [this] {
        std::string all;
        // One digit for each queue, beginning with queue 1: "110000" means that the first two are
        // open.
        for (int i = 1; i <= HeroListManager::kMaxListCount; ++i) all += lists().getList(i)->isOpen() ? '1' : '0';
        return all;
    };
    EXPECT_EQ(open(), "000000");
    setLord(30);
    EXPECT_EQ(open(), "110000");
    push<msg::msgs11200>("rank_level: 12");
    EXPECT_EQ(open(), "111100");
    const Dialog& panel = *scene().openDialog("List.ListDescPanel");
    EXPECT_TRUE(isShown(panel, "list6.lock"));
    reply<msg::msgs10206>("index: 6");
    // The purchase opens queue 6 by itself, and queue 5 before it stays closed.
    EXPECT_EQ(open(), "111101");
    EXPECT_FALSE(isShown(panel, "list6.lock"));
    EXPECT_EQ(lists().getList(0), nullptr);
    EXPECT_EQ(lists().getList(7), nullptr);
}

TEST_F(HeroListTest, HeroListShowsDeputiesBehindTheirPrimaryHero) {
    setLord(30);
    own(card(kZhaoYun, "quality: 6") +
        card(kGuanYu, "quality: 7 level: 9 starLv: 5 deputy_pos: 1 deputy_id: " + uid(kGuanPing)) +
        card(kGuanPing, "quality: 4 primary: " + uid(kGuanYu)) + card(kZhangFei, "quality: 7"));
    auto& panel = open();
    EXPECT_EQ(shown(panel), (Ids{kGuanYu, kZhaoYun, kZhangFei}));
    // The count includes the deputy, although his row is hidden until "select" is tapped.
    EXPECT_EQ(textOf(panel, "count"), "4名");
    EXPECT_EQ(textOf(panel, "heroList.updateItem1.corps"), "《关羽军团》");
    EXPECT_FALSE(isShown(panel, "heroList.updateItem2.corps"));
    tap(panel, "select");
    EXPECT_EQ(shown(panel), (Ids{kGuanYu, kGuanPing, kZhaoYun, kZhangFei}));
    EXPECT_EQ(textOf(panel, "heroList.updateItem2.state"), "副将");

    // When a hero becomes a deputy, his card and the card of the earlier deputy are updated immediately.
    reply<msg::msgs10405>(card(kGuanYu, "deputy_pos: 1 deputy_id: " + uid(kZhaoYun), "card"));
    // kGuanPing is free again and moves from his place behind kGuanYu to the end, as his quality
    // is the lowest.
    EXPECT_EQ(shown(panel), (Ids{kGuanYu, kZhaoYun, kZhangFei, kGuanPing}));
    EXPECT_EQ(textOf(panel, "heroList.updateItem2.state"), "副将");
    EXPECT_EQ(textOf(panel, "heroList.updateItem4.state"), "空闲中");
}

// The state of a hero arrives in a message of its own, not with his other data.
TEST_F(HeroListTest, HeroCardShowsStateFromWorldMap) {
    own(card(kGuanYu));
    auto& panel = open();
    EXPECT_EQ(textOf(panel, "heroList.updateItem1.state"), "空闲中");
    push<msg::msgs11116>("chagne_list { id: " + uid(kGuanYu) + " state: 3 city_id: 7 }");
    EXPECT_EQ(textOf(panel, "heroList.updateItem1.state"), "驻防中");
}

TEST_F(HeroListTest, SixStrongestHeroesComeFirstInHeroList) {
    setLord(30);
    std::string all = card(kGuanYu, "quality: 7 level: 1 deputy_pos: 1 deputy_id: " + uid(kZhangFei)) + card(kZhangFei);
    for (const int fighter : {kZhaoYun, kLiuBei, kCaoCao, kLuBu, kHuangZhong, kDiaoChan})
        all += card(fighter, "quality: 5 starLv: 5 level: 30");
    own(all);
    auto& panel = open();
    Ids expected = getFighterIds();
    // This must hold for the test to mean something: an order by quality alone would put kGuanYu
    // first.
    ASSERT_EQ(expected.back(), kGuanYu) << "his quality is high, but his level is 1";
    EXPECT_EQ(shown(panel), expected);
    tap(panel, "select");
    // kZhangFei serves kGuanYu, who is last, so his row comes after all others.
    expected.push_back(kZhangFei);
    EXPECT_EQ(shown(panel), expected);
}

TEST_F(HeroListTest, ArrowMarksHeroesThatCanBeImproved) {
    setLord(30);
    own(card(kGuanYu, "quality: 7 level: 9") + card(kZhangFei, "quality: 7 level: 2") +
        card(kZhaoYun, "quality: 6 level: 1 starLv: 4"));
    auto& panel = open();
    const auto marks = [&] {
        std::string all;
        // The digits follow the rows: kGuanYu, kZhaoYun, kZhangFei.
        for (int i = 1; i <= 3; ++i)
            all += isShown(panel, "heroList.updateItem" + std::to_string(i) + ".up") ? '1' : '0';
        return all;
    };
    EXPECT_EQ(shown(panel), (Ids{kGuanYu, kZhaoYun, kZhangFei}));
    EXPECT_EQ(marks(), "000");
    push<msg::msgs10601>("bag_item_list { id: 5 type_id: 113 num: 35 }");  // enough for a phase, which requires level 3
    EXPECT_EQ(marks(), "100");
    // A number of 0 takes the first item away again. The other item helps kZhaoYun alone, whose
    // next step from starLv 4 completes a star.
    push<msg::msgs10601>("bag_item_list { id: 5 type_id: 113 num: 0 } bag_item_list { id: 6 type_id: 20005 num: 20 }");
    EXPECT_EQ(marks(), "010");
}

TEST_F(HeroListTest, SelectedQueueIsKeptWhenListIsReopened) {
    setLord(30);
    own(card(kGuanYu) + card(kZhangFei) + card(kZhaoYun));
    push<msg::msgs10208>("queue_list { index: 1 name: 'van' card_id: " + uid(kZhaoYun) + " card_id: " + uid(kZhangFei) +
                         " }");
    auto& panel = open();
    tap(panel, "listbtnxiala");
    EXPECT_TRUE(isShown(panel, "queue_list.rows.selectbg2"));
    EXPECT_FALSE(isShown(panel, "queue_list.rows.selectbg3"));
    // Going back closes the open drop-down list first and leaves the dialog itself open.
    scene().leaveTopDialog();
    EXPECT_FALSE(isShown(panel, "queue_list"));
    tap(panel, "listbtnxiala");
    // The tap is aimed at a point outside the drop-down list, which has to close it as well.
    tapAt(panel.need("count").worldBox().getCenterXY());
    EXPECT_FALSE(isShown(panel, "queue_list"));
    EXPECT_FALSE(panel.isClosing());
    tap(panel, "listbtnxiala");
    tap(panel, "queue_list.rows.selectbg1");
    EXPECT_EQ(shown(panel), (Ids{kZhaoYun, kZhangFei}));
    panel.close();
    wait(1);
    auto& again = open();
    // The choice of the queue outlives the closed dialog, so a new one starts with it.
    EXPECT_EQ(textOf(again, "name"), "van");
    tap(again, "heroList.updateItem1.bg");
    auto* hero = scene().getDialog<HeroPanel>();
    ASSERT_NE(hero, nullptr);
    // The page was opened from the first row, so there is no hero to the left. The queue has two
    // heroes, and after one step there is none to the right.
    EXPECT_FALSE(isShown(*hero, "zuo"));
    tap(*hero, "you");
    EXPECT_EQ(hero->getHeroId(), kZhangFei);
    EXPECT_FALSE(isShown(*hero, "you"));
}

TEST_F(HeroListTest, EscapeTurnsHeroCardBackBeforeItClosesPage) {
    setLord(30);
    own(card(kGuanYu));
    tap(open(), "heroList.updateItem1.bg");
    auto& page = needDialog<HeroPanel>();
    tap(page, "attrBtn");
    EXPECT_FALSE(isShown(page, "left.HeroCard"));
    scene().leaveTopDialog();
    // The first step back only turns the card to its front and restores the text of the button.
    // The second one closes the page.
    EXPECT_TRUE(isShown(page, "left.HeroCard"));
    EXPECT_EQ(page.need<Button>("attrBtn").getString(), "查看属性");
    EXPECT_FALSE(page.isClosing());
    scene().leaveTopDialog();
    EXPECT_TRUE(page.isClosing());
}

TEST_F(HeroListTest, ArrowsOfHeroPageFollowRowsAfterHeroHasGrown) {
    setLord(30);
    own(card(kGuanYu, "level: 20") + card(kZhangFei, "level: 10") + card(kZhaoYun, "level: 5"));
    auto& panel = open();
    const Ids rows = shown(panel);
    // The hero in the last row becomes the strongest by level. A new sorting would move him to the
    // top, but the rows must not jump while the list is open.
    push<msg::msgs10404>(card(rows.back(), "level: 30", "card"));
    EXPECT_EQ(shown(panel), rows);
    tap(panel, "heroList.updateItem1.bg");
    auto& page = needDialog<HeroPanel>();
    // The arrows must visit the heroes in the order of the visible rows, not in that of their new
    // strength. The last hero has no next one, so there is no tap after him.
    for (const int heroId : rows) {
        EXPECT_EQ(page.getHeroId(), heroId);
        if (heroId != rows.back()) tap(page, "you");
    }
}

TEST_F(HeroListTest, SaintPanelOpensOnlyAfterReply) {
    setLord(60);
    own(card(kGuanYu, "level: 60 starLv: 25"));
    // Without a possible upgrade the button would have nothing to request.
    ASSERT_TRUE(heroes().getSaintInfo().canUpgradeSaintLev());
    auto& panel = open();
    clearSent();
    tap(panel, "wusheng.button");
    EXPECT_SENT("msgc10421", "up_saint_level: 3");
    // The request alone changes nothing on the screen. The dialog and the new level in the list
    // both wait for the reply.
    EXPECT_EQ(scene().getDialog("SaintUpgradePanel"), nullptr);
    reply<msg::msgs10421>("saint_level: 3");
    EXPECT_NE(scene().getDialog("SaintUpgradePanel"), nullptr);
    EXPECT_EQ(textOf(panel, "wusheng.level"), "3级");
}
