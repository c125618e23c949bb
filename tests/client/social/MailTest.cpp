/*
 * Checks the mail dialog and the menu's red dot against the messages of the server. Mails arrive
 * in msgs11001, showing an unread one sends msgc11002 and taking its items sends msgc11003, while
 * the seal and the gift change with the replies. The other tests follow the selection through a
 * long list and check how the day of a mail is written.
 */
#include "Home/MenuBtnStore.h"
#include "Mail/MailItemView.h"
#include "Mail/MailMainUI.h"
#include "Player/GamePlayer.h"
#include "Util/NodeUtil.h"
#include "Util/ServerDate.h"
#include "proto/Mail.pb.h"
#include "support/GameTest.h"

TEST_F(GameTest, MailIsMarkedAsReadAndItsItemsAreTakenOnce) {
    const auto waits = [this] {
        wait(0.1f);
        return MenuBtnStore::instance().getRedDotValue("email");
    };
    // Mail 2 is newer, so it gets the first row and is opened without a tap. Mail 1 is already
    // read and has no items, which leaves mail 2 as the only reason for the red dot.
    push<msg::msgs11001>(
        "mail_list { id: 1 title: '旧' time: 10 state: 1 }"
        "mail_list { id: 2 title: '新' time: 20 sender: '孔明' sender_title: 2 reward_list { id: 101 num: 500 } }");
    EXPECT_EQ(waits(), true);
    auto& panel = scene().openDialog<MailMainUI>();
    wait(0.5f);
    EXPECT_EQ(textOf(panel, "letter.title"), "新");
    EXPECT_EQ(textOf(panel, "letter.post"), "副团长");
    EXPECT_SENT("msgc11002", "id: 2");
    const std::string first = "tray.list.updateItem1.", second = "tray.list.updateItem2.";
    EXPECT_TRUE(isShown(panel, first + "sealed"));
    EXPECT_EQ(textOf(panel, first + "sender"), "孔明");
    // Mail 1 names no sender, so the system is shown instead.
    EXPECT_EQ(textOf(panel, second + "sender"), "系统");
    EXPECT_FALSE(isShown(panel, second + "gift"));
    reply<msg::msgs11002>("id: 2");
    EXPECT_EQ(waits(), true);
    EXPECT_FALSE(isShown(panel, first + "sealed"));
    EXPECT_TRUE(hasRedDot(panel.need(first + "row")));  // its items are still waiting
    EXPECT_FALSE(hasRedDot(panel.need(second + "row")));
    tap(panel, "letter.gift.take");
    EXPECT_SENT("msgc11003", "id: 2");
    EXPECT_TRUE(isShown(panel, "letter.gift.take"));  // until the server has replied
    reply<msg::msgs11003>("id: 2");
    EXPECT_FALSE(isShown(panel, "letter.gift.take"));
    EXPECT_TRUE(isShown(panel, "letter.gift.taken"));
    EXPECT_EQ(waits(), false);
    EXPECT_FALSE(hasRedDot(panel.need(first + "row")));
    // This mail was read before and contains nothing, so opening it needs no request and shows no
    // gift.
    tap(panel, "tray.list.updateItem2");
    EXPECT_EQ(textOf(panel, "letter.title"), "旧");
    EXPECT_FALSE(isShown(panel, "letter.gift"));
    EXPECT_NOTHING_SENT();
    // An empty message replaces the whole list instead of adding nothing to it, so the open letter
    // has to disappear too.
    push<msg::msgs11001>();
    wait(0.1f);
    EXPECT_FALSE(isShown(panel, "letter"));
}

TEST_F(GameTest, MailPanelSelectsNextMailWithItemsAfterTaking) {
    std::string letters;
    for (int id = 1; id <= 20; ++id)  // the newest first; mails 11 and 12 contain no items
        letters += "mail_list { id: " + std::to_string(id) + " title: '" + std::to_string(id) +
                   "' state: 1 time: " + std::to_string(100 - id) +
                   (id == 11 || id == 12 ? " }" : " reward_list { id: 101 num: 5 } }");
    push<msg::msgs11001>(letters);
    auto& panel = scene().openDialog<MailMainUI>();
    wait(0.5f);
    tap(panel, "tray.list.updateItem2");
    // The loop never taps the list, so each id proves which mail the panel has selected by itself.
    // It searches downwards and skips mails without items, from 10 to 13, then continues at the
    // top: 20 is followed by mail 1, which was passed over at the start.
    for (const int id : {2, 3, 4, 5, 6, 7, 8, 9, 10, 13, 14, 15, 16, 17, 18, 19, 20, 1}) {
        tap(panel, "letter.gift.take");
        EXPECT_SENT("msgc11003", "id: " + std::to_string(id));
        reply<msg::msgs11003>("id: " + std::to_string(id));
        // Rows are counted from the visible top, so mail 13 in the second row means that the list
        // has scrolled.
        if (id == 10)
            EXPECT_EQ(textOf(panel, "tray.list.updateItem2.title"), "13")
                << "the selected mail must not be at the faded edge of the list";
    }
    EXPECT_FALSE(isShown(panel, "letter.gift.take"));
}

TEST_F(GameTest, MailListShowsDayOfMail) {
    const int64_t midnight = serverMidnight(GamePlayer::instance().getServerTime());
    // One minute on either side of midnight changes the day. Another 86400 seconds earlier it is
    // 23:59 two days ago, where month and day replace the words.
    EXPECT_EQ(getSentTime(midnight + 60), "今天 00:01");
    EXPECT_EQ(getSentTime(midnight - 60), "昨天 23:59");
    EXPECT_EQ(getSentTime(midnight - 86400 - 60), serverdate("%m-%d", midnight - 86400 - 60));
}
