/*
 * Opens RoleInfoPanel for a lord by ID and plays the server's answer, message 10907, which fills
 * the card. The same panel serves another player, a computer-controlled lord and the player
 * himself (ID 42), and the tests compare the texts, buttons and requests of these cases. Each test
 * opens the card first and replies afterwards, because the panel matches the reply to the ID it
 * was opened with.
 */
#include "Dialog.h"
#include "Match/MatchTier.h"
#include "Player/GamePlayer.h"
#include "platform/Widgets.h"
#include "proto/Friend.pb.h"
#include "proto/Player.pb.h"
#include "support/GameTest.h"

namespace {

class RoleInfoTest : public GameTest {
protected:
    void SetUp() override {
        GameTest::SetUp();
        push<msg::msgs10200>("id: 42 name: \"刘备\" level: 99");
        link().sent.clear();
    }
    Dialog& open(int id) {
        scene().openDialog("RoleInfoPanel", {{"id", id}});
        wait(0.3f);
        return needDialog("RoleInfoPanel");
    }
    static std::string card(int id, const std::string& battles = "") {
        return "friend_detail { id: " + std::to_string(id) + " name: \"曹操\" level: 30 icon: 2 battle_info { " +
               battles + " } }";
    }
};

}  // namespace

TEST_F(RoleInfoTest, LordCardShowsResultsAndSendsFriendRequestOnce) {
    Dialog& panel = open(77);
    reply<msg::msgs10907>(card(78));  // the reply for another card
    // No tab is selected until the reply for ID 77 arrives; a late answer for another lord must
    // not fill this card.
    EXPECT_EQ(panel.getCurSelectTab(), "");
    reply<msg::msgs10907>(
        card(77, "match_num: 9 win_num: 7 pingfen: 3.456 title_num_list { title_id: 9 title_num: 1 }"));
    EXPECT_FALSE(isShown(panel, "qieye"));
    const Node& page = *panel.getTabNode("base");
    // The win rate is 7 / 9 = 0.7778, shown as 77.78%, and the score 3.456 is rounded to 3.46. The
    // one title with ID 9 doesn't add to the stars, so these stay at X0.
    const std::pair<const char*, const char*> shown[] = {
        {"tips", "曹操"},  {"position", "未加入军团"}, {"winlv", "77.78%"},  {"score", "3.46"},
        {"starnum", "X0"}, {"battletimes", "9"},       {"other.count", "0"}, {"level", "30"}};
    for (const auto& [part, text] : shown) EXPECT_EQ(textOf(page, part), text) << part;
    // The reply has no rank, and the card then shows the name of tier 1.
    EXPECT_EQ(textOf(page, "maquis"), MatchTier::nameOf(1));
    tap(panel.getTabNode("base")->need("other.addfriend"));
    EXPECT_SENT("msgc10907", "role_id: 77");
    EXPECT_SENT("msgc10902", "role_id: 77");
    // Tapping alone doesn't disable the button; the server's reply does.
    EXPECT_TRUE(page.need<Button>("other.addfriend").looksEnabled());
    reply<msg::msgs10902>();
    EXPECT_FALSE(page.need<Button>("other.addfriend").looksEnabled()) << "the button is grey after the request";
}

TEST_F(RoleInfoTest, LordCardShowsComputerControlledLordFromTable) {
    Dialog& panel = open(4);
    // The reply says 曹操 and level 30, but for lord 4 the name, level and number of heroes come
    // from the client's table. The battle results still come from the reply.
    reply<msg::msgs10907>(card(4, "kill: 3 assist: 2 city_num: 9"));
    const Node& page = *panel.getTabNode("base");
    EXPECT_EQ(textOf(page, "tips"), "孙权");
    EXPECT_EQ(textOf(page, "level"), "10");
    EXPECT_EQ(textOf(page, "kas"), "3/2/2");
    EXPECT_EQ(textOf(page, "other.count"), "5");
    tap(panel.getTabNode("base")->need("other.checkherolist"));
    EXPECT_NE(scene().getDialog("RoleHeroPanel"), nullptr);
}

TEST_F(RoleInfoTest, HeroListOfOtherLordShowsStars) {
    Dialog& panel = open(77);
    reply<msg::msgs10907>("friend_detail { id: 77 hero_list { type_id: 10001 level: 60 starLv: 16 } }");
    tap(panel.getTabNode("base")->need("other.checkherolist"));
    wait(0.5f);
    const Node& hero = needDialog("RoleHeroPanel").need("heroList.updateItem1");
    // A starLv of 16 lights the third star but not the fourth.
    EXPECT_TRUE(isShown(hero, "stars.on3"));
    EXPECT_FALSE(isShown(hero, "stars.on4"));
}

TEST_F(RoleInfoTest, OwnLordCardUpdatesWithNameAndLevel) {
    Dialog& panel = open(42);
    reply<msg::msgs10907>(card(42, "cur_rank_level: 25"));
    Node& page = *panel.getTabNode("base");
    EXPECT_TRUE(isShown(panel, "qieye"));
    EXPECT_EQ(textOf(page, "nextoffice"), "已达最大官职");
    // The open card must follow changes of the player's own data without a new 10907 reply.
    push<msg::msgs10210>("name: \"刘玄德\"");
    EXPECT_EQ(textOf(page, "tips"), "刘玄德");
    GamePlayer::instance().setLevel(100);
    EXPECT_EQ(textOf(page, "own.exp"), "0");
    tap(panel, "qieye.teb2");
    EXPECT_FALSE(page.isVisible());
}

TEST_F(RoleInfoTest, LordCardRenamesOwnLordAndBlocksOthers) {
    // Renaming passes through a cost confirmation, so the player needs diamonds.
    GamePlayer::instance().setDiamond(200);
    Dialog& own = open(42);
    reply<msg::msgs10907>(card(42));
    link().sent.clear();
    tap(*own.getTabNode("base"), "own.changename");
    wait(1);
    Dialog& box = needDialog("QueueRenamePanel");
    box.need<TextInput>("editor").setString("Xuande");
    tap(box, "confirm");
    wait(1);
    tap(needDialog("CostConfirmPanel"), "ok");
    EXPECT_SENT("msgc10210", "name: \"Xuande\"");
    reply<msg::msgs10210>("name: \"Xuande\"");
    wait(1);
    // open() looks the dialog up by name, so the first card must be gone before the second one is
    // opened.
    own.close();
    wait(1);

    Dialog& other = open(77);
    reply<msg::msgs10907>(card(77));
    link().sent.clear();
    tap(*other.getTabNode("base"), "other.addblacklist");
    EXPECT_SENT("msgc10910", "role_id: 77");
    push<msg::msgs10901>("friend_info { role { id: 77 } is_friend: true is_black: true }");
    // A lord who is both friend and blocked offers no button for a friend request.
    EXPECT_FALSE(isShown(*other.getTabNode("base"), "other.addfriend"));
}
