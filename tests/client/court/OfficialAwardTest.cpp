/*
 * Checks how the emperor confers offices, dismisses officials, hands over the throne and gives
 * gifts, and that others can't. The fixture puts the player into a legion, and reign then pushes a
 * court whose emperor is either he or another lord. Court messages replace the earlier lists, so
 * replies repeat each office and record that shall remain. Several tests change the court while a
 * dialog is open, to check that a tap acts on the current holder or the lord in the row.
 */
#include "Offices/OfficialManager.h"
#include "client/legion/FamilyTest.h"
#include "platform/Label.h"
#include "proto/OfficialPosition.pb.h"

namespace {

// The player (7) leads the legion 桃园. Either he or 关云长 (8), who is in the same legion, is the emperor.
class OfficialAwardTest : public FamilyTest {
protected:
    // Enters the legion before pushing the court, and drops the messages this causes. `times` goes
    // into the emperor's own entry, and `more` takes further entries, such as those from held, or
    // gifts and records.
    void reign(int64_t emperor, int times = 3, const std::string& more = {}) {
        enterFamily();
        push<msg::msgs13300>("emperor_info { role_id: " + std::to_string(emperor) +
                             " name: '帝' time: 5 group_id: 3 } member_list { id: 1 group_id: 3 name: '帝' role_id: " +
                             std::to_string(emperor) + " times: " + std::to_string(times) + " } " + more);
        forgetSent();
    }
    // The argument is null unless a dialog needs to know its purpose or office, which it gets as
    // "types" and "officialId".
    Dialog& open(const std::string& name, const nlohmann::json& arg = nullptr) {
        Dialog& dialog = *scene().openDialog("Official." + name, arg);
        wait(0.5f);
        return dialog;
    }
    // The text ends with a space, so several entries can be joined with +.
    static std::string held(int office, int64_t role, int times) {
        return "member_list { id: " + std::to_string(office) + " role_id: " + std::to_string(role) +
               " name: '官' group_id: 3 times: " + std::to_string(times) + " } ";
    }
};

}  // namespace

TEST_F(OfficialAwardTest, EmperorConfersVacantOffice) {
    // Role 9 holds office 9, so he is listed below the lords without an office, and 关云长 (8) takes
    // the first row.
    reign(7, 3, held(9, 9, 1));
    Dialog& board = open("OfficialConferPanel");
    tap(board, "back.office9");
    EXPECT_EQ(tips(), std::vector<std::string>{"文武亲王不可册封"});
    EXPECT_EQ(textOf(board, "front.office4.name"), "空缺");
    tap(board, "front.office4");
    auto* award = scene().getDialog("OfficialAwardPanel");
    ASSERT_TRUE(award);
    wait(0.5f);
    EXPECT_EQ(textOf(*award, "members.list.updateItem1.name"), "关云长") << "lords without an office come first";
    tap(*award, "members.list.updateItem1.button");
    EXPECT_SENT("msgc13302", "op_type: 1 role_id: 8 official_id: 4");
    // The reply lists the new holder of office 4. The board, which stayed open under the dialog,
    // must show his name without being opened again.
    reply<msg::msgs13302>("op_type: 1 emperor_info { time: 5 } member_list { id: 4 role_id: 8 name: '关云长' }");
    wait(0.5f);
    EXPECT_FALSE(scene().getDialog("OfficialAwardPanel"));
    EXPECT_EQ(textOf(board, "front.office4.name"), "关云长");
}

TEST_F(OfficialAwardTest, OtherPlayersCannotConferOrDismiss) {
    // Role 8 reigns, so the player has no power. A vacant office gives him a tip, while a held one
    // still opens the dialog about its holder, but without the button.
    reign(8, 3, held(4, 9, 2));
    Dialog& board = open("OfficialConferPanel");
    tap(board, "front.office5");
    EXPECT_EQ(tips(), std::vector<std::string>{"只有皇帝可以册封官职"});
    tap(board, "front.office4");
    auto* person = scene().getDialog("OfficialPersonPanel");
    ASSERT_TRUE(person);
    EXPECT_FALSE(isShown(*person, "button"));
}

// If an office can't be conferred again, the dialog asks before a dismissal. The holder can change while the question
// is open.
TEST_F(OfficialAwardTest, DismissalIsCancelledWhenHolderHasChanged) {
    // Office 4 can still be conferred twice, so its holder is dismissed at once. Office 5 has no
    // times left, so its dismissal needs the question.
    reign(7, 3, held(4, 9, 2) + held(5, 10, 0));
    tap(open("OfficialPersonPanel", {{"officialId", 4}}), "button");
    EXPECT_SENT("msgc13302", "op_type: 2 role_id: 9");
    reply<msg::msgs13302>("op_type: 2 emperor_info { time: 5 } member_list { id: 1 role_id: 7 } " + held(5, 10, 0));
    // In the first pass role 10 is replaced by role 8 while the question is open, so "ok" must not
    // dismiss the newcomer. In the second pass nothing changes, and role 8 is dismissed as
    // confirmed.
    for (const bool isReplaced : {true, false}) {
        tap(open("OfficialPersonPanel", {{"officialId", 5}}), "button");
        EXPECT_NOTHING_SENT();
        auto* question = scene().getDialog("ChallengeConfirmPanel");
        ASSERT_TRUE(question);
        if (isReplaced)
            push<msg::msgs13300>("emperor_info { time: 5 } member_list { id: 1 role_id: 7 } " + held(5, 8, 0));
        tap(*question, "ok");
        if (isReplaced) {
            EXPECT_NOTHING_SENT();
        } else {
            EXPECT_SENT("msgc13302", "op_type: 2 role_id: 8");
        }
        wait(0.5f);
    }
}

TEST_F(OfficialAwardTest, ThroneIsHandedOverForPrice) {
    // With two times left the throne costs 1000 and a question comes first. With none left the
    // price is 0, and the request is sent without a question.
    for (const auto& [times, price] : {std::pair(2, 1000), std::pair(0, 0)}) {
        reign(7, times);
        Dialog& award = open("OfficialAwardPanel", {{"types", 1}, {"officialId", 1}});
        tap(award, "members.list.updateItem1.button");
        if (price) {
            auto* question = scene().getDialog("CostConfirmPanel");
            ASSERT_TRUE(question);
            EXPECT_NOTHING_SENT();
            EXPECT_EQ(textOf(*question, "prices.price.cost"), std::to_string(price));
            tap(*question, "ok");
        }
        EXPECT_SENT("msgc13302", "op_type: 3 role_id: 8 official_id: 1");
        reply<msg::msgs13302>("op_type: 3");
        wait(0.5f);
    }
}

TEST_F(OfficialAwardTest, TipTellsWhyOfficialCannotGetOfficeOrThrone) {
    for (const auto& [office, reason] : {std::pair(4, "该玩家已有官职"), std::pair(1, "在任官员不能继承皇位")}) {
        // Role 9 holds office 5. The same lord is refused for two reasons, depending on whether an
        // ordinary office or the throne, office 1, is to be given.
        reign(7, 3, held(5, 9, 2));
        Dialog& award = open("OfficialAwardPanel", {{"types", 1}, {"officialId", office}});
        // The result of a search takes the first row of the list, so the next tap hits role 9.
        push<msg::msgs13307>("op_type: 1 member { role_id: 9 name: '官' }");
        tap(award, "members.list.updateItem1.button");
        EXPECT_EQ(tips(), std::vector<std::string>{reason});
        EXPECT_NOTHING_SENT();
        wait(3);
    }
}

TEST_F(OfficialAwardTest, GiftsAreOfferedOnlyToLordsWithoutGift) {
    // The times are out of order on purpose. The newest record, 300, must come first, so the first
    // line names c.
    const std::string records =
        "record_list { role_id: 8 role_name: 'a' time: 100 } record_list { role_name: 'c' time: 300 }"
        "record_list { role_name: 'b' time: 200 } ";
    reign(7, 3, "gift_list { id: 1011 num: 2 } " + records);
    Dialog& panel = open("OfficialAwardPanel", {{"types", 7}});
    EXPECT_EQ(panel.need<Label>("records.list.updateItem1.receiver").getShownText(), "赏赐 c 武将卡包");
    // Role 8 appears in the records, so he is moved down to the fourth row and has a note in place
    // of the button.
    EXPECT_TRUE(isShown(panel, "members.list.updateItem4.note")) << "关云长 already has a gift";
    EXPECT_FALSE(isShown(panel, "members.list.updateItem4.button"));
    tap(panel, "members.list.updateItem2.button");
    // The expected text has the name as octal escapes, because protobuf's text format prints bytes
    // outside ASCII in this way.
    EXPECT_SENT("msgc13303", "gift_id: 1011 role_id: 9 name: \"\\345\\274\\240\\347\\277\\274\\345\\276\\267\"");
    // One gift is left, but the records don't list role 9. A second click at the same spot must
    // still not send another gift.
    reply<msg::msgs13303>("gift_list { id: 1011 num: 1 } member_list { id: 1 role_id: 7 group_id: 3 } " + records);
    wait(0.5f);
    clickAgain();
    EXPECT_NOTHING_SENT();
    // Without gift_list the stock is empty. The panel shows this, and a tap gives a tip and no
    // request.
    reply<msg::msgs13303>("member_list { id: 1 role_id: 7 group_id: 3 } " + records);
    EXPECT_TRUE(isShown(panel, "nostock"));
    tap(panel, "members.list.updateItem2.button");
    EXPECT_NOTHING_SENT();
    EXPECT_EQ(tips(), std::vector<std::string>{"御礼已经赏赐完了"});

    push<msg::msgs13307>("op_type: 7 member { role_id: 99 name: '路人' }");
    wait(0.2f);
    EXPECT_EQ(textOf(panel, "members.list.updateItem1.name"), "路人");
    // An empty result ends the search, so the stranger disappears from the first row.
    push<msg::msgs13307>("op_type: 7");
    wait(0.2f);
    EXPECT_NE(textOf(panel, "members.list.updateItem1.name"), "路人");
}

// The emperor and a prince give gifts at the same time.
TEST_F(OfficialAwardTest, LordsKeepTheirRowsWhenOthersGiveGifts) {
    // Builds a full court state in which the given roles already have a gift. Nine gifts remain in
    // each state, so an empty stock can't be the reason for a missing button.
    const auto court = [](const std::vector<int>& gifted) {
        std::string text = held(1, 7, 3) + "gift_list { id: 1011 num: 9 } ";
        for (const int role : gifted) text += "record_list { role_id: " + std::to_string(role) + " } ";
        return text;
    };
    reign(7, 3, court({}));
    Dialog& panel = open("OfficialAwardPanel", {{"types", 7}});
    push<msg::msgs13307>("op_type: 7 member { role_id: 99 name: '路人' }");
    tap(panel, "members.list.updateItem2.button");
    nextSent();
    // The lord in row 2 has his gift now, but he isn't moved down: row 3 must still be 张翼德.
    // Otherwise a tap already on its way would hit another lord.
    reply<msg::msgs13303>(court({7}));
    EXPECT_EQ(textOf(panel, "members.list.updateItem3.name"), "张翼德");
    // This push stands for gifts from someone else. The rows 1 and 2 lose their buttons where they
    // are, and row 3 still belongs to role 9.
    push<msg::msgs13300>(court({7, 8, 99}));
    EXPECT_FALSE(isShown(panel, "members.list.updateItem1.button")) << "the lord whom the search has found";
    EXPECT_FALSE(isShown(panel, "members.list.updateItem2.button"));
    tap(panel, "members.list.updateItem3.button");
    // The space after the 9 matters: without it, the text would also be found in "role_id: 99".
    EXPECT_NE(nextSent().find("role_id: 9 "), std::string::npos);
    reply<msg::msgs13303>(court({7, 8, 99}));

    aimAt(panel, "members.list.updateItem3.button");
    EXPECT_EQ(textOf(panel, "members.list.updateItem3.name"), "赵子龙");
    // The legion shrinks to the roles 7 and 10, and the court is pushed again after that. Row 3
    // must keep 赵子龙 although lords above him are gone.
    reply<msg::msgs12102>("group_info { group_id: 3 member_list { id: 7 } member_list { id: 10 name: '赵子龙' } }");
    push<msg::msgs13300>(court({7, 8, 99}));
    EXPECT_EQ(textOf(panel, "members.list.updateItem3.name"), "赵子龙") << "a lord above him has left the legion";
}
