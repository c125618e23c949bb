/*
 * Checks the queue of incoming invitations and the drawer from which lords are invited, by taps,
 * server messages and simulated time. The queue tests hand invitations with callbacks to the
 * InviteManager singleton, let time pass with wait() and then look for the dialog named
 * InvitePanel, which opens by itself. Where answers matter, the callbacks append to a local
 * string, so one comparison at the end proves which of them ran and in which order. The drawer
 * tests share a fixture that loads friends and enters a family before it creates the list.
 */
#include "GameScene.h"
#include "Invite/InviteListNode.h"
#include "Invite/InviteManager.h"
#include "client/legion/FamilyTest.h"
#include "platform/Widgets.h"
#include "proto/Friend.pb.h"

TEST_F(GameTest, InvitationsOpenOneAfterAnother) {
    std::string done;
    // The callbacks run after this call has returned, so they copy the name. They refer to done,
    // which has to live as long as an invitation can still be answered.
    const auto invite = [&](const std::string& name, bool isValid = true) {
        InviteManager::instance().addInvite({.invitation = {.name = name, .inviteText = "争皇夺帝"},
                                             .onCheck = [isValid] { return isValid; },
                                             .onSure = [&done, name] { done += "+" + name; },
                                             .onRefuse = [&done, name] { done += "-" + name; }});
    };
    const auto shown = [this] {
        // One second is enough for an answered panel to go and for the next one to open. An empty
        // string means that no panel is open.
        wait(1);
        Dialog* panel = scene().getDialog("InvitePanel");
        return panel ? textOf(*panel, "name") : "";
    };
    invite("a");
    // Its onCheck returns false, so it never appears: "a" is followed directly by "b".
    invite("gone", false);
    for (const char* name : {"b", "c", "d"}) invite(name);
    EXPECT_EQ(shown(), "a");
    tap(needDialog("InvitePanel"), "ok");
    EXPECT_EQ(shown(), "b");
    tap(needDialog("InvitePanel"), "cancel");
    EXPECT_EQ(shown(), "c");
    // Closing is no answer. Neither callback runs, but the queue still moves on to "d".
    tap(needDialog("InvitePanel"), "close");
    EXPECT_EQ(shown(), "d");
    // Nobody answers "d". With the second in each shown(), it is still open about 10 seconds after
    // the previous panel was closed and gone after about 13. Running out of time calls neither
    // callback, so done contains nothing of "d".
    wait(8);
    EXPECT_EQ(shown(), "d");
    wait(2);
    EXPECT_EQ(shown(), "");
    EXPECT_EQ(done, "+a-b");
}

namespace {
// The flag is what makes invitations wait until this dialog is gone.
struct Victory : Dialog {
    Victory() { isAnnouncement = true; }
};
}  // namespace

TEST_F(GameTest, InvitationOpensAfterAnnouncementWithFullTime) {
    Dialog& moment = scene().openDialog<Victory>();
    wait(0.5f);
    InviteManager::instance().addInvite({.invitation = {.name = "a"}});
    // Longer than an unanswered invitation stays open. If its time ran while it waits behind the
    // announcement, no panel would be left to find.
    wait(15);
    moment.close();
    wait(1);
    EXPECT_TRUE(needDialog("InvitePanel").acceptsTaps());
}

// The invitation opens by itself, so the click was meant for something else.
TEST_F(GameTest, ClickDoesNotAnswerInvitationThatHasJustOpened) {
    InviteManager::instance().addInvite({});
    wait(1);
    const Vec place = needDialog("InvitePanel").need("cancel").worldBox().getCenterXY();
    tapAt(place);
    for (const bool hasMouseMoved : {false, true}) {
        SCOPED_TRACE(hasMouseMoved);
        wait(2);
        tapAt(place);
        // The second pass moves the mouse after the tap, so the protection can't depend on a
        // pointer that has rested since then.
        if (hasMouseMoved) Application::instance().input().push(Input::Phase::Moved, Touch::kMouse, {5, 5});
        InviteManager::instance().addInvite({});
        wait(0.7f);
        clickAgain();
        EXPECT_TRUE(needDialog("InvitePanel").isOpen());
        // Answers the invitation, so that the next pass starts with an empty queue.
        tap(needDialog("InvitePanel"), "cancel");
    }
}

TEST_F(GameTest, LateAnswerToInvitationDoesNotPressButtonBelow) {
    InviteManager::instance().addInvite({.invitation = {.name = "a", .time = 3}});
    wait(1);
    auto& button = scene().add(std::make_shared<Button>("购买"));
    // The button lies exactly below "ok", where a tap meant for the invitation would land once the
    // panel has closed by itself.
    const Vec place = needDialog("InvitePanel").need("ok").worldBox().getCenterXY();
    button.setPosition(place);
    button.onTap([] {});
    while (scene().getDialog("InvitePanel")) frame();
    // One second after the panel has gone, taps at this place are still ignored. After two seconds
    // they count again, or the button would stay dead.
    wait(1);
    EXPECT_TRUE(Application::instance().input().isIgnored(scene(), place));
    wait(1);
    EXPECT_FALSE(Application::instance().input().isIgnored(scene(), place));
}

TEST_F(GameTest, NewInvitationReplacesWaitingInvitationOfSameLord) {
    std::string done;
    Dialog& moment = scene().openDialog<Victory>();
    wait(0.5f);
    // The letter is the lord and the digit his invitation: std::string("a2", 1) is "a". Each newer
    // one of "a" removes the waiting one and goes to the end, so b1 is answered before a3.
    for (const char* team : {"a1", "b1", "a2", "a3"})
        InviteManager::instance().addInvite({.invitation = {.name = std::string(team, 1)},
                                             .onSure = [&done, team] { done += std::string(team) + " "; }});
    moment.close();
    for (wait(1); Dialog* panel = scene().getDialog("InvitePanel"); wait(1)) tap(*panel, "ok");
    EXPECT_EQ(done, "b1 a3 ");
}

TEST_F(GameTest, InvitationOpensWhenSceneChangesDuringAnnouncement) {
    scene().openDialog<Victory>();
    wait(0.5f);
    InviteManager::instance().addInvite({.invitation = {.name = "a"}});
    wait(1);
    // The announcement goes with the old scene without a call of close(), so the waiting
    // invitation must not depend on that call.
    switchScene<GameScene>();
    wait(1);
    EXPECT_EQ(textOf(needDialog("InvitePanel"), "name"), "a");
}

namespace {

class InviteListTest : public FamilyTest {
protected:
    void SetUp() override {
        FamilyTest::SetUp();
        // Lord 12 is offline and 13 has a status, so 11 is the only friend who can be invited. He
        // comes first although he is sent second.
        push<msg::msgs10900>(
            "friend_list { role { id: 12 name: '翼德' } level: 50 is_friend: true }"
            "friend_list { role { id: 11 name: '云长' } level: 40 online: true is_friend: true }"
            "friend_list { role { id: 13 name: '奉先' } level: 60 online: true is_friend: true }");
        enterFamily(3);
        m_drawer = &scene().add(create<InviteListNode>(
            InviteListNode::Info{.onInvite = [this](int64_t id) { m_asked += std::to_string(id) + " "; },
                                 .onSelector = [](const InviteLord& lord) { return lord.isOnline && lord.id != 7; },
                                 .getStatus = [](const InviteLord& lord) { return lord.id == 13 ? "队伍中" : ""; }}));
        m_drawer->runOpenAni();
        wait(1);
    }
    std::string row(int index) { return "drawer.list.updateItem" + std::to_string(index); }

    InviteListNode* m_drawer = nullptr;
    // The ids passed to onInvite, each with a space behind it. A repeated invitation would give
    // "11 11 ".
    std::string m_asked;
};

}  // namespace

TEST_F(InviteListTest, LordCanBeInvitedAgainAfterTenSeconds) {
    ASSERT_EQ(textOf(*m_drawer, row(1) + ".name"), "云长") << "lords who can be invited come first";
    EXPECT_EQ(textOf(*m_drawer, row(1) + ".level"), "40");
    EXPECT_EQ(textOf(*m_drawer, row(1) + ".state"), "在线");
    EXPECT_EQ(textOf(*m_drawer, row(2) + ".state"), "队伍中");
    EXPECT_FALSE(isShown(*m_drawer, row(2) + ".invite"));
    tap(*m_drawer, row(1) + ".invite");
    EXPECT_EQ(m_asked, "11 ");
    EXPECT_EQ(textOf(*m_drawer, row(1) + ".time"), "10秒");
    // 10 - 4.5 leaves 5.5 seconds, which are shown as 6 after the reload. A countdown that started
    // again would show 10.
    wait(4.5f);
    EXPECT_FALSE(isShown(*m_drawer, row(1) + ".invite"));
    m_drawer->reload();  // the countdown continues when the list is built again
    EXPECT_EQ(textOf(*m_drawer, row(1) + ".time"), "6秒");
    wait(7);
    EXPECT_TRUE(isShown(*m_drawer, row(1) + ".invite"));
}

TEST_F(InviteListTest, LordUnderMouseKeepsHisRow) {
    // The pointer rests on the first row while another friend comes online. If he were inserted
    // above, the tap below would invite 12 instead of 11.
    aimAt(*m_drawer, row(1) + ".invite");
    push<msg::msgs10901>("friend_info { role { id: 12 name: '翼德' } level: 50 online: true is_friend: true }");
    EXPECT_EQ(textOf(*m_drawer, row(2) + ".name"), "翼德");
    tap(*m_drawer, row(1) + ".invite");
    EXPECT_EQ(m_asked, "11 ");
}

TEST_F(InviteListTest, TabRequestsItsListOnlyEveryTenSeconds) {
    EXPECT_SENT("msgc10900", "");
    tap(*m_drawer, "drawer.family");
    EXPECT_SENT("msgc12102", "");
    EXPECT_EQ(textOf(*m_drawer, row(1) + ".name"), "张翼德");
    EXPECT_EQ(textOf(*m_drawer, row(1) + ".post"), "大鸿胪");
    EXPECT_FALSE(isShown(*m_drawer, row(2)));
    tap(*m_drawer, "drawer.friend");
    EXPECT_NOTHING_SENT();
    // Both lists may be requested again now. Choosing a tab is what sends the request, so the test
    // leaves the friends and comes back.
    wait(10);
    tap(*m_drawer, "drawer.family");
    tap(*m_drawer, "drawer.friend");
    EXPECT_SENT("msgc10900", "");
}

TEST_F(InviteListTest, TapBesideListClosesIt) {
    // A tap inside the drawer must leave it open. The wait gives a wrong closing animation time to
    // finish, so that it would be noticed.
    tapAt(m_drawer->need("drawer").worldBox().getCenterXY());
    wait(0.5f);
    EXPECT_TRUE(m_drawer->isVisible());
    tapAt({20, 20});
    wait(0.5f);
    EXPECT_FALSE(m_drawer->isVisible());
}
