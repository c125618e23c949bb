/*
 * Checks what the relation panel offers for another lord, and what it sends when a question or a
 * letter is answered. The state has two parts: setRoles gives the ties and open requests, with the
 * player as id 1 and the other lord as id 2, and setProtected says whether the protection still
 * lasts. The panel needs a moment to show new roles, so the tests wait after a change before they
 * read or tap the row.
 */
#include "Foreign/ForeignRelationPanel.h"

#include "proto/Map.pb.h"
#include "proto/Player.pb.h"
#include "support/GameTest.h"

using enum MatchRelationType;

namespace {

class ForeignTest : public GameTest {
protected:
    void SetUp() override {
        GameTest::SetUp();
        push<msg::msgs10200>("id: 1");
        // Drops whatever the player data has caused to be sent, so that the checks see only
        // requests made by the test.
        link().sent.clear();
        map().setProtected(true);
    }
    static WorldMapManager& map() { return WorldMapManager::instance(); }
    // What the lord's row offers: his lord, his vassal, his ally.
    std::string offers(const Dialog& panel) {
        wait(0.3f);
        std::string all;
        const std::string row = "tray.diplomaticitem.updateItem2.";
        for (const auto& [button, mark] :
             {std::pair("monarchbutton", 'L'), std::pair("vassalbutton", 'V'), std::pair("leaguebutton", 'A')})
            if (isShown(panel, row + button)) all += mark;
        if (isShown(panel, row + "getletter")) all += "letter";
        if (isShown(panel, row + "relationship")) all += textOf(panel, row + "relationship.text");
        return all;
    }
};

}  // namespace

TEST_F(ForeignTest, WhatBindsLordsDecidesWhatTheyCanBecome) {
    auto& panel = scene().openDialog<ForeignRelationPanel>();
    // The first expected text holds during the protection, the second after it. Then L and V
    // disappear, while A, a letter, a request already sent to this lord and the names of existing
    // ties remain. A lord with one vassal can still take a second, but not a third.
    const struct {
        const char* what;
        WorldRole own, lord;
        std::string protectedOffers, later;
    } kCases[] = {
        {"both are free", {}, {}, "LVA", "A"},
        {"he has a vassal", {}, {.identity = kJun, .colleagues = {3}}, "L", ""},
        {"he has two", {}, {.identity = kJun, .colleagues = {3, 4}}, "n3\nn4", "n3\nn4"},
        {"one has a vassal", {.identity = kJun, .colleagues = {3}}, {}, "V", ""},
        {"and has asked another", {.identity = kJun, .colleagues = {3}, .sent = {{4, kChen}}}, {}, "", ""},
        {"an alliance is asked elsewhere", {.sent = {{4, kAlly}}}, {}, "", ""},
        {"he was asked to be one's lord", {.sent = {{2, kJun}}}, {}, "L", "L"},  // which can be taken back
        {"he has written", {.received = {{2, kChen}}}, {}, "letter", "letter"},
        {"he has an ally", {}, {.identity = kAlly, .ally = 3}, "n3", "n3"},
    };
    for (const auto& row : kCases) {
        SCOPED_TRACE(row.what);
        // The cases are const, so the ids are set in copies.
        WorldRole own = row.own, lord = row.lord;
        own.id = 1;
        lord.id = 2;
        // The case before has ended the protection.
        map().setProtected(true);
        map().setRoles({own, lord, {.id = 3, .name = "n3"}, {.id = 4, .name = "n4"}});
        EXPECT_EQ(offers(panel), row.protectedOffers);
        map().setProtected(false);
        EXPECT_EQ(offers(panel), row.later);
    }
}

TEST_F(ForeignTest, TiesOfLordAndVassalTakeTime) {
    auto& panel = scene().openDialog<ForeignRelationPanel>();
    map().setRoles({{.id = 1}, {.id = 2, .name = "b"}});
    wait(0.5f);
    const std::string row = "tray.diplomaticitem.updateItem2.";
    tap(panel, row + "vassalbutton");
    tap(*scene().getTopDialog(), "ok");
    EXPECT_SENT("msgc11112", "target_id: 2 relation_type: 2");
    reply<msg::msgs11112>();
    wait(0.5f);
    tap(panel, row + "monarchbutton");
    map().setProtected(false);  // while the question stands there
    tap(*scene().getTopDialog(), "ok");
    // The protection is checked again when the question is answered, not only when the button is
    // shown. The player gets a tip, and no request is sent.
    EXPECT_NOTHING_SENT();
    EXPECT_EQ(tips().size(), 1u);
    map().setRoles({{.id = 1, .received = {{2, kAlly}}}, {.id = 2, .name = "b"}});
    wait(0.5f);
    tap(panel, row + "getletter");
    tap(*scene().getTopDialog(), "cancel");
    // Cancelling a letter is a real answer: the refusal goes to the server as 2.
    EXPECT_SENT("msgc11113", "target_id: 2 answer: 2");
}
