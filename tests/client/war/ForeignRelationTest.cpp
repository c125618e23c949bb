#include "World/ForeignRelationPanel.h"

#include "Player/GamePlayer.h"
#include "proto/Map.pb.h"
#include "proto/Player.pb.h"
#include "support/GameTest.h"

namespace {

class ForeignTest : public GameTest {
protected:
    void SetUp() override {
        GameTest::SetUp();
        push<msg::msgs10200>("id: 1 map_id: 7");
        link().sent.clear();
    }
    // Loads a map with four lords. Lord 1 is the player and gets the fields `own`; lord 2 is called b and gets the
    // fields `lord`.
    void load(const std::string& own, const std::string& lord, bool isProtected = true) {
        const int64_t fight = GamePlayer::instance().getServerTime() + (isProtected ? 1000 : -1);
        push<msg::msgs11100>("city_list { city_id: 1 } fight_time: " + std::to_string(fight) + " role_list { id: 1 " +
                             own + " city_list: 1 } role_list { id: 2 name: 'b' " + lord +
                             " } role_list { id: 3 name: 'n3' } role_list { id: 4 name: 'n4' }");
    }
    // The rows are sorted by alliances, so b's row isn't always the same.
    std::string rowOfB(const Dialog& panel) {
        for (int row = 1; row <= 4; ++row) {
            const std::string path = "tray.diplomaticitem.updateItem" + std::to_string(row) + ".";
            if (textOf(panel, path + "name") == "b") return path;
        }
        return "";
    }
    // Returns what b's row shows. L, V and A are the buttons with which the player asks b to become his master, vassal
    // or ally, or withdraws this request. "letter" means that b has sent a request. The names are b's master, vassals
    // or ally.
    std::string offers(const Dialog& panel) {
        wait(0.3f);
        std::string all;
        const std::string row = rowOfB(panel);
        for (const auto& [button, mark] :
             {std::pair("monarchbutton", 'L'), std::pair("vassalbutton", 'V'), std::pair("leaguebutton", 'A')})
            if (isShown(panel, row + button)) all += mark;
        if (isShown(panel, row + "getletter")) all += "letter";
        if (isShown(panel, row + "relationship")) all += textOf(panel, row + "relationship.text");
        return all;
    }
};

}  // namespace

TEST_F(ForeignTest, OfferedRelationsDependOnExistingAlliances) {
    auto& panel = scene().openDialog<ForeignRelationPanel>();
    const struct {
        const char *what, *own, *lord;
        std::string protectedOffers, later;
    } kCases[] = {
        {"both are free", "", "city_list: 2", "LVA", "A"},
        {"b has lost all his towns", "", "", "", ""},
        {"b has a vassal", "", "colleague_list: 3 city_list: 2", "L", ""},
        {"b has two vassals", "", "colleague_list: [3, 4]", "n3\nn4", "n3\nn4"},
        {"the player has a vassal", "colleague_list: 3", "city_list: 2", "V", ""},
        {"the player has a vassal and has asked another lord",
         "colleague_list: 3 send_list { target_id: 4 relation_type: 2 }", "city_list: 2", "", ""},
        {"the player has asked another lord for an alliance", "send_list { target_id: 4 relation_type: 3 }",
         "city_list: 2", "", ""},
        // The button L now withdraws the request.
        {"the player has asked b to be his master", "send_list { target_id: 2 relation_type: 1 }", "", "L", "L"},
        {"b has sent a request", "request_list { target_id: 2 relation_type: 2 }", "", "letter", "letter"},
        {"b has an ally", "", "ally: 3", "n3", "n3"},
    };
    for (const auto& row : kCases) {
        SCOPED_TRACE(row.what);
        load(row.own, row.lord);
        EXPECT_EQ(offers(panel), row.protectedOffers);
        load(row.own, row.lord, false);
        EXPECT_EQ(offers(panel), row.later);
    }
}

TEST_F(ForeignTest, VassalRequestIsRefusedAfterProtectionEnds) {
    auto& panel = scene().openDialog<ForeignRelationPanel>();
    load("", "city_list: 2");
    wait(0.5f);
    const std::string row = rowOfB(panel);
    tap(panel, row + "vassalbutton");
    tap(needDialog("ConfirmPanel"), "ok");
    EXPECT_SENT("msgc11112", "target_id: 2 relation_type: 2");
    reply<msg::msgs11112>();
    wait(0.5f);
    tap(panel, row + "monarchbutton");
    load("", "city_list: 2", false);  // the protection ends while the dialog is open
    tap(needDialog("ConfirmPanel"), "ok");
    EXPECT_NOTHING_SENT();
    EXPECT_EQ(tips().size(), 1u);
    load("request_list { target_id: 2 relation_type: 3 }", "", false);
    wait(0.5f);
    tap(panel, row + "getletter");
    tap(needDialog("ConfirmPanel"), "close");
    EXPECT_NOTHING_SENT() << "closing the letter doesn't answer it";
    wait(0.5f);
    tap(panel, row + "getletter");
    tap(needDialog("ConfirmPanel"), "cancel");
    EXPECT_SENT("msgc11113", "target_id: 2 answer: 2");
}
