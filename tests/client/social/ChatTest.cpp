/*
 * Tests the chat from the arriving message to the stored lines, the observers and ChatPanel, and
 * in the other direction from the typed text to the request. Lines enter either as a history
 * (10801), which replaces what was stored, or one by one (10800), which appends. ChatManager holds
 * them by channel, with a merged list for world and server and one conversation for each private
 * partner. Shared reports and invitations travel as text records in the content, and as other
 * players write these, several tests feed broken ones.
 */
#include <google/protobuf/text_format.h>

#include <nlohmann/json.hpp>

#include "Chat/ChatKind.h"
#include "Chat/ChatManager.h"
#include "Chat/ChatPanel.h"
#include "Player/DayEvents.h"
#include "Player/GamePlayer.h"
#include "Util/Record.h"
#include "platform/Label.h"
#include "platform/ScrollView.h"
#include "platform/Widgets.h"
#include "proto/Chat.pb.h"
#include "proto/Group.pb.h"
#include "proto/Match.pb.h"
#include "proto/Player.pb.h"
#include "support/GameTest.h"

using Channel = ChatChannelType;

namespace {

class ChatTest : public GameTest {
protected:
    void SetUp() override {
        GameTest::SetUp();
        // The tests rely on these values: ID 7 marks the player's own lines, while level 40 and
        // tier 9 are high enough to speak in the world channel.
        push<msg::msgs10200>("id: 7 name: '刘玄德' level: 40 diamond: 100");
        push<msg::msgs11200>("rank_level: 9");
        // Empties the queue, so that requests sent during the setup don't show up in a later
        // check.
        while (!nextSent().empty()) {
        }
    }
    // Role 7 is the player.
    void say(Channel channel, int64_t from, const std::string& content, ChatType type = ChatType::kText,
             int64_t to = 0) {
        // The message is built with setters rather than as text, so quotes, backslashes and line
        // breaks in the content reach the client unchanged, without escaping.
        msg::msgs10800 message;
        msg::msgchat& chat = *message.mutable_chat();
        chat.set_channel(static_cast<int>(channel));
        chat.set_type(static_cast<int>(type));
        chat.mutable_from_role()->set_id(from);
        chat.mutable_from_role()->set_name(from == 7 ? "刘玄德" : "云长");
        chat.set_content(content);
        // The receiver matters for private lines; elsewhere it stays 0.
        chat.set_role_id(to);
        link().arrive(10800, message.SerializeAsString());
    }
    ChatManager& chat() { return ChatManager::instance(); }
};

std::vector<std::string> textsOf(const ChatManager::Lines& lines) {
    std::vector<std::string> texts;
    for (const ChatLine& line : lines) texts.push_back(line.content);
    return texts;
}
using Texts = std::vector<std::string>;

}  // namespace

TEST_F(ChatTest, ChannelKeepsOnlyLatestLines) {
    push<msg::msgs10801>("chat_list { channel: 2 type: 1 content: 'a' } chat_list { channel: 3 type: 1 content: 'b' }");
    say(Channel::kWorld, 8, "c");
    say(Channel::kPrivate, 8, "d", ChatType::kText, 7);
    // Both directions of a conversation belong to the partner's list: the line from 8 to 7 and the
    // one from 7 to 8 are both found under 8.
    say(Channel::kPrivate, 7, "e", ChatType::kText, 8);
    EXPECT_EQ(textsOf(chat().geWorldAndServerChatList()), (Texts{"a", "b", "c"}));
    EXPECT_EQ(textsOf(chat().getChatList(Channel::kPrivate, 8)), (Texts{"d", "e"}));
    for (int i = 0; i < 40; ++i) say(Channel::kWorld, 8, std::to_string(i));
    EXPECT_EQ(chat().getChatList(Channel::kWorld).size(), ChatManager::kMaxLines);
    EXPECT_EQ(chat().geWorldAndServerChatList().front().content, "10");
    // The server channel has its own limit, so "b" survives here although the flood of world lines
    // pushed it out of the merged list.
    EXPECT_EQ(textsOf(chat().getChatList(Channel::kServer)), Texts{"b"});
    push<msg::msgs10801>("chat_list { channel: 2 type: 1 content: 'z' }");  // after a new connection
    // A history replaces the stored lines. If it were appended, lines would appear twice after
    // each reconnection.
    EXPECT_EQ(textsOf(chat().geWorldAndServerChatList()), Texts{"z"});
    EXPECT_EQ(textsOf(chat().getChatList(Channel::kWorld)), Texts{"z"});
}

TEST_F(ChatTest, InvitationsAndNewsAreRemovedAtMidnight) {
    say(Channel::kWorld, 8, "在吗");
    say(Channel::kWorld, 8, "invitation", ChatType::kApplyMatch);
    say(Channel::kPrivate, 8, "invitation", ChatType::kApplyTower, 7);
    say(Channel::kWorld, 0, "军团战已开启");
    // Sets the server's clock to the next midnight. The message counts in milliseconds, hence the
    // factor 1000.
    push<msg::msgs10202>("cur_time: " + std::to_string((serverMidnight(kNow) + kDaySeconds) * 1000));
    say(Channel::kWorld, 0, "神兽现身");  // arrives before the client has noticed the new day
    // Until this event the old lines are still stored. The clean-up must judge a line by its own
    // time, so the news from after midnight stays while the one from before goes. Ordinary text
    // from a player stays in either case.
    EventDispatcher::instance().dispatcher(day_passed);
    EXPECT_EQ(textsOf(chat().getChatList(Channel::kWorld)), (Texts{"在吗", "神兽现身"}));
    EXPECT_EQ(textsOf(chat().geWorldAndServerChatList()), (Texts{"在吗", "神兽现身"}));
    EXPECT_TRUE(chat().getChatList(Channel::kPrivate, 8).empty());
}

TEST_F(ChatTest, LeavingLegionClearsItsChannel) {
    // Arrives before the client knows the player's legion.
    push<msg::msgs10801>("chat_list { channel: 6 type: 1 content: '集结' }");
    // Learning the legion for the first time must not count as a change of legion, or the history
    // that came earlier would be lost.
    push<msg::msgs12109>("group_id: 3");
    EXPECT_EQ(textsOf(chat().getChatList(Channel::kFamily)), Texts{"集结"});
    // An empty message means group 0, that is, no legion.
    push<msg::msgs12109>("");
    EXPECT_TRUE(chat().getChatList(Channel::kFamily).empty());
}

// Observers don't get developers' commands, empty lines in the legion's channel or lines of the rescue war.
TEST_F(ChatTest, ObserversGetOnlyVisibleLines) {
    struct Ear final : ChatObserver {
        void onAddChat(const ChatLine& line) override { heard.push_back(line.content); }
        Texts heard;
    } ear;
    chat().addObserver(ear);
    say(Channel::kPrivate, 7, "give 1001 3", ChatType::kText, 7);
    say(Channel::kFamily, 0, "");
    say(Channel::kRescue, 8, "救驾");
    say(Channel::kFamily, 8, "集结");
    reply<msg::msgs10800>();  // the reply to a developers' command
    EXPECT_EQ(ear.heard, Texts{"集结"});
    EXPECT_TRUE(chat().getChatList(Channel::kPrivate, 7).empty());
    // ear is a local variable and the manager outlives it, so it must be removed before the test
    // ends.
    chat().removeObserver(ear);
}

TEST_F(ChatTest, RefusedLineShowsReason) {
    struct Case {
        Channel channel;
        int level, tier;
        std::string content, tip;
    };
    // Each row breaks one rule and meets the others. Level 29 fails and 30 passes for the world
    // channel, so the row with level 30 and tier 3 is refused for the tier alone; for the server
    // channel the border lies between 4 and 5.
    const Case cases[] = {{Channel::kWorld, 40, 9, "  ", "请先输入聊天内容"},
                          {Channel::kWorld, 40, 9, "<A2>", "聊天内容中有无效字符"},
                          {Channel::kWorld, 29, 9, "a", "君主30级后才能发言"},
                          {Channel::kWorld, 30, 3, "a", "官职达到县尉Ⅱ后才能在世界发言"},
                          {Channel::kServer, 4, 9, "a", "君主5级后才能发言"}};
    for (const Case& c : cases) {
        SCOPED_TRACE(c.tip);
        GamePlayer::instance().setLevel(c.level);
        push<msg::msgs11200>("rank_level: " + std::to_string(c.tier));
        chat().onSendChatRequest(c.channel, c.content);
        EXPECT_EQ(tips(), Texts{c.tip});
        EXPECT_NOTHING_SENT();
        wait(3);
    }
    // Level 5 is the lowest one allowed here, and the limits of the world channel must not apply.
    GamePlayer::instance().setLevel(5);
    chat().onSendChatRequest(Channel::kServer, "hello");
    EXPECT_SENT("msgc10800", "channel: 3 content: \"hello\" role_id: 0");
}

TEST_F(ChatTest, PrivateLineToOneselfIsNotSent) {
    chat().onSendChatRequest(Channel::kPrivate, "give 102 9999", 7);
    EXPECT_NOTHING_SENT();
}

TEST_F(ChatTest, WorldChatAsksForPriceAfterFreeLines) {
    auto& panel = scene().openDialog<ChatPanel>();
    wait(0.5f);
    EXPECT_EQ(chat().getFreeWorldChatNum(), 20);
    say(Channel::kWorld, 8, "a");  // only the player's own lines in the world channel count
    say(Channel::kServer, 7, "a");
    for (int i = 0; i < 19; ++i) say(Channel::kWorld, 7, "a");
    // Of 20 free lines, 19 are used. The line by role 8 and the one in the server channel leave
    // the count alone.
    EXPECT_EQ(chat().getFreeWorldChatNum(), 1);
    say(Channel::kWorld, 7, "a");
    EXPECT_EQ(chat().getFreeWorldChatNum(), 0);
    panel.need<TextInput>("talk.input").setString("今晚攻虎牢");
    tap(panel, "talk.send");
    EXPECT_NOTHING_SENT();
    Dialog* question = scene().getDialog("CostConfirmPanel");
    ASSERT_NE(question, nullptr);
    tap(*question, "ok");
    // The name and the space after it are 10 characters, so this compares the kind of request and
    // ignores its fields.
    EXPECT_EQ(nextSent().substr(0, 10), "msgc10800 ");
    // The text stays in the input field until the server has published the line.
    EXPECT_EQ(panel.need<TextInput>("talk.input").getString(), "今晚攻虎牢");
    say(Channel::kWorld, 7, "今晚攻虎牢");
    EXPECT_EQ(panel.need<TextInput>("talk.input").getString(), "");
    say(Channel::kWorld, 8, "invitation", ChatType::kApplyMatch);
    push<msg::msgs10202>("cur_time: " + std::to_string((serverMidnight(kNow) + kDaySeconds) * 1000));
    EventDispatcher::instance().dispatcher(day_passed);
    // The list holds one line by role 8 and 21 by the player: 19, 1 and the paid one. The line in
    // the server channel isn't in it, and the invitation has been removed.
    EXPECT_EQ(panel.need<ScrollView>("talk.lines.list").getItems().size(), 22u)
        << "invitations must be removed at midnight";
    EXPECT_EQ(chat().getFreeWorldChatNum(), 20);
}

// Other players send the records, so they can contain anything. Colour tags in them are shown as text.
TEST_F(ChatTest, ChatAcceptsMalformedRecords) {
    const ChatType types[] = {ChatType::kShareReport,      ChatType::kApplyGroup, ChatType::kApplyMatch,
                              ChatType::kApplyTeamWarfare, ChatType::kApplyTower, static_cast<ChatType>(99)};
    // The contents are in turn empty, cut off, a bare number, a table whose fields have unexpected
    // types, and a table with a colour tag in its texts. Each is tried with each type, including
    // one given as a raw number.
    const char* contents[] = {"", "{", "7",
                              "{[\"groupName\"]={1},[\"war_full_name\"]=7,[\"role\"]=3,[\"team_type\"]=\"x\"}",
                              "{[\"groupName\"]=\"<Q6>官\",[\"war_full_name\"]=\"<Q6>官\"}"};
    auto& panel = scene().openDialog<ChatPanel>();
    wait(0.5f);
    for (const ChatType type : types) {
        for (const char* content : contents) {
            SCOPED_TRACE(std::to_string(static_cast<int>(type)) + content);
            say(Channel::kWorld, 8, content, type);
            const auto& line = panel.need<ScrollView>("talk.lines.list").getItems().back();
            const auto& words = line->need<Label>("bubble.text");
            // getString() has the markup and getShownText() what the player sees. The tag must
            // still be readable there, which proves that it wasn't applied as a colour.
            if (words.getString().find("官") != std::string::npos)
                EXPECT_NE(words.getShownText().find("<Q6>官"), std::string::npos);
            // Ends a touch on the bubble directly, so the action behind it also has to cope with
            // the broken record.
            line->need("bubble").getTouch()->onEnded({});
            wait(1.5f);
        }
    }
}

TEST_F(ChatTest, RecordsOfOtherPlayersDoNotBreakOrFillChannel) {
    const std::string text(600, 'a');
    // The names are a table with the byte 255, which can't occur in UTF-8, then 600 letters as
    // plain text, then the same letters inside a table.
    for (const std::string& name : {std::string("{\"\\255\"}"), "\"" + text + "\"", "{\"" + text + "\"}"}) {
        SCOPED_TRACE(name);
        say(Channel::kWorld, 8, "{[\"groupName\"]=" + name + "}", ChatType::kApplyGroup);
        EXPECT_LT(chat().getChatList(Channel::kWorld).back().getRichText().size(), 100);
    }
}

TEST_F(ChatTest, LineBreaksOfOtherPlayersDoNotFillChannel) {
    say(Channel::kWorld, 8, "a\n\n\nb");
    // Here the breaks are written as escapes inside the record, so they appear only once it has
    // been read. Both ways must end with "ab": the breaks are dropped, not turned into spaces.
    say(Channel::kWorld, 8, "{[\"groupName\"]=\"a\\n\\n\\nb\"}", ChatType::kApplyGroup);
    for (const ChatLine& line : chat().getChatList(Channel::kWorld))
        EXPECT_NE(line.getRichText().find("ab"), std::string::npos);
}

TEST_F(ChatTest, PostedRecordKeepsItsTexts) {
    // The quote in the name would end the text early if the record didn't escape it.
    chat().onApplyJoinGroupRequest(16, "飞熊\"军");
    msg::msgc10803 request;
    ASSERT_EQ(link().sent.back().name, "msgc10803");
    ASSERT_TRUE(google::protobuf::TextFormat::ParseFromString(link().sent.back().text, &request));
    const nlohmann::json record = ChatKind::read(request.content());
    EXPECT_EQ(record["groupName"], "飞熊\"军");
    // IDs are written as text, but level and rank as numbers.
    EXPECT_EQ(record["groupId"], "16");
    EXPECT_EQ(record["roleId"], "7");
    EXPECT_EQ(record["level"], 40);
    EXPECT_EQ(record["rank"], 9);
    EXPECT_EQ(request.channel(), static_cast<int>(Channel::kWorld));
    reply<msg::msgs10803>("type: 4");
    EXPECT_EQ(tips(), Texts{"战报已分享"});
}

// The list doesn't scroll while the player reads older lines.
TEST_F(ChatTest, ListScrollsToNewLineOnlyWhenPlayerIsAtEnd) {
    // One line fewer than the limit: the first new line below still fits, and the next two each
    // push out the oldest.
    for (int i = 0; i < 29; ++i) say(Channel::kWorld, 8, std::to_string(i));
    auto& panel = scene().openDialog<ChatPanel>();
    wait(0.5f);
    auto& list = panel.need<ScrollView>("talk.lines.list");
    EXPECT_EQ(list.getInnerPosition().y, 0);
    list.setInnerPosition({0, -300});
    // The row is kept itself, not its index, because the index shifts when older rows are removed.
    // Its place is measured relative to the list, so it shows whether the text moves under the
    // reader's eyes.
    const auto read = list.getItems()[20];
    const float place = list.convertToNodeSpace(read->worldBox().getCenterXY()).y;
    for (int i = 0; i < 3; ++i) {  // the oldest lines are removed
        say(Channel::kWorld, 8, "新");
        EXPECT_NEAR(list.convertToNodeSpace(read->worldBox().getCenterXY()).y, place, 1);
    }
    EXPECT_EQ(list.getItems().size(), ChatManager::kMaxLines);
    // The player's own line scrolls to the end, at y = 0, even while he is reading older ones.
    say(Channel::kWorld, 7, "我");
    EXPECT_EQ(list.getInnerPosition().y, 0);
}
