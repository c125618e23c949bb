#include "Invite/InviteManager.h"
#include "support/GameTest.h"

TEST_F(GameTest, InvitationsComeUpOneAfterAnother) {
    std::string done;
    const auto invite = [&](const std::string& name, bool isValid = true) {
        InviteManager::instance().addInvite({.invitation = {.name = name, .inviteText = "争皇夺帝"},
                                             .onCheck = [isValid] { return isValid; },
                                             .onSure = [&done, name] { done += "+" + name; },
                                             .onRefuse = [&done, name] { done += "-" + name; }});
    };
    const auto shown = [this] {
        wait(1);
        Dialog* panel = scene().getDialog("InvitePanel");
        return panel ? textOf(*panel, "name") : "";
    };
    invite("a");
    invite("gone", false);
    for (const char* name : {"b", "c", "d"}) invite(name);
    EXPECT_EQ(shown(), "a");
    tap(*scene().getDialog("InvitePanel"), "ok");
    EXPECT_EQ(shown(), "b");
    tap(*scene().getDialog("InvitePanel"), "cancel");
    EXPECT_EQ(shown(), "c");
    tap(*scene().getDialog("InvitePanel"), "close");
    EXPECT_EQ(shown(), "d");
    wait(8);
    EXPECT_EQ(shown(), "d");
    wait(2);
    EXPECT_EQ(shown(), "");
    EXPECT_EQ(done, "+a-b");
}
