/*
 * Tests the relations between lords in FriendManager and the FriendPanel that shows them. The
 * server sends the complete list as 10900 and changes as 10901; each change carries the flags
 * is_friend, is_black and is_apply, and a message without them ends the relation. Private chat
 * lines add to this, since they make partners known and conversations unread. The panel tests open
 * the dialog, push such changes while it is open and check that selection, rows and requests still
 * concern the right lord.
 */
#include <nlohmann/json.hpp>

#include "Friend/FriendManager.h"
#include "Friend/FriendPanel.h"
#include "Player/GamePlayer.h"
#include "platform/Application.h"
#include "platform/ScrollView.h"
#include "platform/Widgets.h"
#include "proto/Chat.pb.h"
#include "proto/Friend.pb.h"
#include "proto/Player.pb.h"
#include "support/GameTest.h"

namespace {

class FriendTest : public GameTest {
protected:
    void SetUp() override {
        GameTest::SetUp();
        push<msg::msgs10200>("id: 7 name: '刘玄德' level: 40");
        push<msg::msgs10801>(
            "chat_list { channel: 1 type: 1 from_role { id: 30 name: '子敬' } role_id: 7 content: 'a' }");
        // The lords cover the different relations: 7 is the player himself, 12 a friend who is
        // offline, 11 a friend who is online, 13 both friend and blocked, and 14 someone who asks
        // for friendship. Role 30 isn't listed and is known from the chat line above alone.
        push<msg::msgs10900>(
            "friend_list { role { id: 7 name: '刘玄德' } level: 40 online: true is_friend: true }"
            "friend_list { role { id: 12 name: '翼德' } level: 50 is_friend: true }"
            "friend_list { role { id: 11 name: '云长' } level: 40 online: true is_friend: true }"
            "friend_list { role { id: 13 name: '奉先' } level: 60 online: true is_friend: true is_black: true }"
            "friend_list { role { id: 14 name: '孟起' } level: 38 is_apply: true }");
        while (!nextSent().empty()) {
        }
    }
    FriendManager& friends() { return FriendManager::instance(); }
};

}  // namespace

TEST_F(FriendTest, GetFriendFindsListedLordsAndChatPartners) {
    for (const int id : {11, 13, 14, 30}) EXPECT_NE(friends().getFriend(id), nullptr) << id;
    EXPECT_EQ(friends().getFriend(99), nullptr);
    // The name comes from the sender of the chat line.
    EXPECT_EQ(friends().getFriend(30)->getName(), "子敬");
    // Blocking doesn't end a friendship, so both flags can be set.
    EXPECT_TRUE(friends().getFriend(13)->isFriend() && friends().getFriend(13)->isBlackFriend());
}

TEST_F(FriendTest, ObserversAreNotifiedOfNewRelation) {
    struct Ear final : FriendObserver {
        void onAddFriend(const Friend& lord) override { heard += "+" + lord.getName(); }
        void onRemoveFriend(const Friend& lord) override { heard += "-" + lord.getName(); }
        void onAddBlackFriend(const Friend& lord) override { heard += "!" + lord.getName(); }
        void onRemoveBlackFriend(const Friend& lord) override { heard += "." + lord.getName(); }
        std::string heard;
    } ear;
    friends().addObserver(ear);
    push<msg::msgs10901>("friend_info { role { id: 14 name: 'a' } is_friend: true }");
    push<msg::msgs10901>("friend_info { role { id: 14 name: 'b' } is_friend: true is_black: true }");
    // Both flags disappear at once, and observers hear of the friendship first, then of the block.
    push<msg::msgs10901>("friend_info { role { id: 14 name: 'c' } level: 9 }");
    // Just the level changes here and no relation, so nobody is notified. That is why "d" is
    // missing from the expected text.
    push<msg::msgs10901>("friend_info { role { id: 14 name: 'd' } level: 10 }");
    EXPECT_EQ(ear.heard, "+a!b-c.c");
    // ear ends with this test while the manager lives on, so it has to be removed.
    friends().removeObserver(ear);
}

TEST_F(FriendTest, NoRequestIsSentToFriendOrBlockedLord) {
    const std::pair<int, const char*> cases[] = {{11, "你们已经是好友了"}, {13, "对方在您的黑名单中"}};
    for (const auto& [id, tip] : cases) {
        friends().onApplyAddFriendRequest(id);
        EXPECT_EQ(tips(), std::vector<std::string>{tip});
        EXPECT_NOTHING_SENT();
        wait(3);
    }
    // Role 99 is neither friend nor blocked, so the request goes out. It counts as asked once the
    // server has replied.
    friends().onApplyAddFriendRequest(99);
    EXPECT_SENT("msgc10902", "role_id: 99");
    reply<msg::msgs10902>();
    EXPECT_TRUE(friends().hasAsked(99));
    push<msg::msgs10901>("friend_info { role { id: 99 name: '子敬' } is_friend: true }");
    push<msg::msgs10901>("friend_info { role { id: 99 name: '子敬' } }");
    EXPECT_FALSE(friends().hasAsked(99));  // after the end of the friendship, a new request is possible
}

TEST_F(FriendTest, FriendPanelSelectsOnlineFriendFirst) {
    auto& panel = scene().openDialog<FriendPanel>();
    wait(0.5f);
    EXPECT_SENT("msgc10900", "") << "the panel must request who is online";
    // 翼德 has the higher level and comes earlier in the server's list, but he is offline, so 云长 is
    // chosen.
    EXPECT_EQ(textOf(panel, "friends.chosen.name"), "云长");
    EXPECT_EQ(textOf(panel, "friends.tray.list.updateItem1.state"), "在线");
    EXPECT_EQ(textOf(panel, "friends.tray.list.updateItem2.state"), "离线");
    EXPECT_EQ(textOf(panel, "friends.tray.list.updateItem2.level"), "Lv.50");
    // The list contains neither the player himself (id 7) nor the blocked friend (id 13).
    EXPECT_EQ(friends().getFriendList(FriendManager::Kind::kFriend).size(), 2u);
    panel.need<TextInput>("friends.chosen.talk.input").setString("hello");
    tap(panel, "friends.chosen.talk.send");
    EXPECT_SENT("msgc10800", "channel: 1 content: \"hello\" role_id: 11");
    // The server refused the line, so the text must stay for another try.
    reply<msg::msgs10800>("err_code: 10901");
    EXPECT_EQ(panel.need<TextInput>("friends.chosen.talk.input").getString(), "hello");
}

TEST_F(FriendTest, NodeInspectorNamesClassAndLayoutOfTouchedRow) {
    auto& panel = scene().openDialog<FriendPanel>();
    wait(0.5f);
    // The middle of the row is the point the inspector is asked about. Its label has the class on
    // a line of its own and ends with the layout file.
    const Vec row = panel.need("friends.tray.list.updateItem1").worldBox().getCenterXY();
    const auto* label = dynamic_cast<const Label*>(scene().getNodePathByPoint(row));
    ASSERT_NE(label, nullptr);
    EXPECT_TRUE(label->getString().ends_with("FriendItem.xml")) << label->getString();
    EXPECT_NE(label->getString().find("\nFriendItemView\n"), std::string::npos) << label->getString();
}

TEST_F(FriendTest, FriendPanelSelectsFriendWithUnreadLines) {
    push<msg::msgs10800>("chat { channel: 1 type: 1 from_role { id: 12 name: '翼德' } role_id: 7 content: 'a' }");
    // Unread lines outweigh being online: without them 云长 would be chosen, as in the test above.
    EXPECT_EQ(textOf(scene().openDialog<FriendPanel>(), "friends.chosen.name"), "翼德");
}

TEST_F(FriendTest, FriendPanelSelectsNextFriendAfterRemoval) {
    // Gives the list three rows: 云长, who is online, then 翼德 and 汉升.
    push<msg::msgs10901>("friend_info { role { id: 15 name: '汉升' } level: 30 is_friend: true }");
    auto& panel = scene().openDialog<FriendPanel>({.defaultFriendId = 12});
    wait(0.5f);
    link().sent.clear();
    const auto remove = [&](const std::string& lord) {
        tap(panel, "friends.chosen.remove");
        wait(0.5f);
        tap(panel, "ConfirmPanel.ok");
        EXPECT_SENT("msgc10904", "role_id: " + lord);
        // The change arrives before the reply to the request, so the panel has to choose the next
        // lord with the removed one already gone from the list.
        push<msg::msgs10901>("friend_info { role { id: " + lord + " } }");
        reply<msg::msgs10904>();
        wait(0.5f);
    };
    remove("12");
    // The lord after the removed one moves up and is chosen. When the last one goes there is no
    // next, and the choice falls back to the one before.
    EXPECT_EQ(textOf(panel, "friends.chosen.name"), "汉升");
    remove("15");  // the last friend in the list
    EXPECT_EQ(textOf(panel, "friends.chosen.name"), "云长");
}

TEST_F(FriendTest, ConversationIsHiddenAfterFriendHasEndedFriendship) {
    auto& panel = scene().openDialog<FriendPanel>({.defaultFriendId = 12});
    wait(0.5f);
    link().sent.clear();
    auto& input = panel.need<TextInput>("friends.chosen.talk.input");
    // Gives the input field the focus and leaves a draft in it. The friendship then ends while the
    // player is still typing.
    tap(panel, "friends.chosen.talk.input");
    Application::instance().input().text("密谈");
    push<msg::msgs10901>("friend_info { role { id: 12 name: '翼德' } }");
    push<msg::msgs10901>("friend_info { role { id: 11 name: '云长' } is_friend: true }");  // goes offline
    EXPECT_FALSE(isShown(panel, "friends.chosen"));
    // The conversation is hidden, but the key could still reach the field. The draft must not go
    // to someone who is no longer a friend.
    Application::instance().input().key("Return", true);
    EXPECT_NOTHING_SENT();
    tap(panel, "friends.tray.list.updateItem1");
    EXPECT_EQ(textOf(panel, "friends.chosen.name"), "云长");
    // The draft was meant for 翼德 and must not be carried over to the lord chosen now.
    EXPECT_EQ(input.getString(), "");
}

TEST_F(FriendTest, FriendshipRequestCanBeRefusedOrAccepted) {
    auto& panel = scene().openDialog<FriendPanel>({.tabIndex = "apply"});
    wait(0.5f);
    EXPECT_SENT("msgc10900", "");
    EXPECT_TRUE(friends().hasWaiting(FriendManager::Kind::kApplying));
    tap(panel, "others.tray.list.updateItem1.refuse");
    EXPECT_SENT("msgc10904", "role_id: 14");
    reply<msg::msgs10904>();
    // No 10901 message has followed the refusal, so the lord is still listed and his request can
    // be accepted.
    tap(panel, "others.tray.list.updateItem1.accept");
    EXPECT_SENT("msgc10902", "role_id: 14");
    push<msg::msgs10901>("friend_info { role { id: 14 name: '孟起' } is_friend: true }");
    reply<msg::msgs10902>();
    EXPECT_EQ(tips(), std::vector<std::string>{"已同意好友申请"});
    frame();
    EXPECT_TRUE(isShown(panel, "others.empty"));
    EXPECT_FALSE(friends().hasWaiting(FriendManager::Kind::kApplying));
    tap(panel, "tab3");
    // The tabs for requests and blocked lords use the same list node, so the rows must change
    // their buttons with the tab.
    EXPECT_FALSE(isShown(panel, "others.tray.list.updateItem1.accept"));
    tap(panel, "others.tray.list.updateItem1.unblock");
    EXPECT_SENT("msgc10911", "role_id: 13");
}

TEST_F(FriendTest, LordUnderMouseKeepsHisRow) {
    push<msg::msgs10901>("friend_info { role { id: 15 } level: 30 is_apply: true }");
    auto& panel = scene().openDialog<FriendPanel>({.tabIndex = "apply"});
    wait(0.5f);
    // The pointer now rests on role 15 in the second row. The new request from role 16, with level
    // 60, must not move him away, or the tap would accept a different lord.
    aimAt(panel, "others.tray.list.updateItem2.accept");
    push<msg::msgs10901>("friend_info { role { id: 16 } level: 60 is_apply: true }");
    link().sent.clear();
    tap(panel, "others.tray.list.updateItem2.accept");
    EXPECT_SENT("msgc10902", "role_id: 15");
    reply<msg::msgs10902>();
    tap(panel, "tab1");
    aimAt(panel, "friends.tray.list.updateItem2");
    // 云长 loses his place as the one online friend, yet 翼德 must stay in row 2 while the pointer is
    // there.
    push<msg::msgs10901>("friend_info { role { id: 11 name: '云长' } is_friend: true }");  // goes offline
    tap(panel, "friends.tray.list.updateItem2");
    EXPECT_EQ(textOf(panel, "friends.chosen.name"), "翼德");
}

TEST_F(FriendTest, FriendPanelTabScrollsToTop) {
    // Of the 40 lords, the 20 with even IDs ask for friendship and the 20 with odd IDs are
    // blocked, so both tabs have long lists.
    for (int id = 100; id < 140; ++id) {
        const std::string lord = "friend_info { role { id: " + std::to_string(id) + " } ";
        push<msg::msgs10901>(lord + (id % 2 == 0 ? "is_apply: true }" : "is_black: true }"));
    }
    auto& panel = scene().openDialog<FriendPanel>({.tabIndex = "apply"});
    wait(0.5f);
    auto& list = panel.need<ScrollView>("others.tray.list");
    const Vec top = list.getInnerPosition();
    list.scrollToBottom();
    // If the list couldn't scroll at all, the last check would pass without proving anything.
    ASSERT_NE(list.getInnerPosition(), top);
    tap(panel, "tab3");
    EXPECT_EQ(list.getInnerPosition(), top);
}

TEST_F(FriendTest, LongConversationStaysReadAfterReply) {
    push<msg::msgs10800>("chat { channel: 1 type: 1 from_role { id: 12 name: '翼德' } role_id: 7 content: 'a' }");
    // The friend's line is read now. The player's own lines below then fill the conversation up to
    // its limit and push it out.
    friends().setRead(12);
    const std::string reply = "{ channel: 1 type: 1 from_role { id: 7 } role_id: 12 content: 'b' }";
    std::string history;
    // Builds the history for the next login along with the live lines, so both hold the same
    // conversation.
    for (size_t i = 0; i < ChatManager::kMaxLines; ++i) {
        push<msg::msgs10800>("chat " + reply);
        history += "chat_list " + reply;
    }
    // The history has no line from the friend any more. That the last line read can't be found in
    // it must not make the conversation unread.
    push<msg::msgs10801>(history);
    EXPECT_FALSE(friends().hasUnread(12));
}

TEST_F(FriendTest, LinesAreUnreadUntilConversationIsOpened) {
    using Kind = FriendManager::Kind;
    push<msg::msgs10800>("chat { channel: 1 type: 1 from_role { id: 12 name: '翼德' } role_id: 7 content: 'a' }");
    EXPECT_TRUE(friends().hasWaiting(Kind::kFriend));
    scene().openDialog<FriendPanel>({.defaultFriendId = 12});
    wait(0.5f);
    EXPECT_FALSE(friends().hasWaiting(Kind::kFriend));
    push<msg::msgs10800>("chat { channel: 1 type: 1 from_role { id: 12 name: '翼德' } role_id: 7 content: 'b' }");
    // The conversation is open, so the new line counts as read at once.
    EXPECT_FALSE(friends().hasWaiting(Kind::kFriend));

    // The lines still count as read after the next login.
    const std::string read =
        "chat_list { channel: 1 type: 1 from_role { id: 12 name: '翼德' } role_id: 7 content: 'a' }"
        "chat_list { channel: 1 type: 1 from_role { id: 12 name: '翼德' } role_id: 7 content: 'b' }";
    push<msg::msgs10801>(read);
    EXPECT_FALSE(friends().hasWaiting(Kind::kFriend));
    // The third line has the same text as the second. Two lines were read and three are there now,
    // so the repeated text must still be noticed as new.
    push<msg::msgs10801>(read +
                         "chat_list { channel: 1 type: 1 from_role { id: 12 name: '翼德' } role_id: 7 content: 'b' }");
    EXPECT_TRUE(friends().hasWaiting(Kind::kFriend));
}
