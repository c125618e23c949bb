/*
 * Checks the court manager and its dialogs: country names, announcements, prices, prison, salary
 * and bows. The fixture's open pushes a complete court in which the player is emperor, holds
 * another office or has none. Tests then tap in a dialog, check the request and answer it with
 * reply, because much of what a dialog shows changes only with the server's message. Times are set
 * relative to the client's server time, so wait can let them pass.
 */
#include "Offices/OfficialManager.h"
#include "Player/GamePlayer.h"
#include "platform/Widgets.h"
#include "proto/Player.pb.h"
#include "shared/lord/PlayerAttr.h"
#include "support/GameTest.h"

namespace {

// open() creates a court with an emperor, the prince of war (role id 3), and prisoners in the cells 1 and 5.
class OfficialTest : public GameTest {
protected:
    // Gives the player the role id 1, which open uses to make him emperor or an official, and
    // enough diamonds for the purchases in the tests.
    void SetUp() override {
        GameTest::SetUp();
        push<msg::msgs10200>("id: 1 name: \"刘备\" diamond: 1000");
        link().sent.clear();
    }
    static int64_t now() { return GamePlayer::instance().getServerTime(); }
    static OfficialManager& court() { return OfficialManager::instance(); }
    static std::string at(int64_t time) { return std::to_string(time); }
    // `own`: the player's office; `more`: further fields.
    void open(int own = 0, const std::string& more = {}) {
        const std::string emperor = own == 1 ? "1" : "2";
        push<msg::msgs13300>(
            "emperor_info { role_id: " + emperor +
            " name: \"曹操\" time: 5 contry_code_info { country_code: \"魏\" times: 4 } }" +
            "member_list { id: 1 role_id: " + emperor + " name: \"曹操\" times: 2 }" +
            "member_list { id: 8 role_id: 3 name: \"张飞\" }" +
            (own > 1 ? "member_list { id: " + std::to_string(own) + " role_id: 1 }" : "") +
            "perisoner_list { id: 1 role_id: 21 name: \"吕布\" release_time: " + at(now() + 60) + " }" +
            "perisoner_list { id: 5 role_id: 22 name: \"袁术\" release_time: " + at(now() + 600) + " }" +
            "worship_times { type_id: 1 worship_times: 1 } worship_times { type_id: 8 worship_times: 1 }" +
            "worship_times { type_id: 9 worship_times: 1 }" + more);
    }
};

// The path names the first cell of the open tab. That is cell 1 on the first tab, but cell 4 on
// the second.
const std::string kCell = "fanren1.OfficialPrisonItemView.prison_node.";

}  // namespace

TEST_F(OfficialTest, NewCountryNameIsUsedForOneDay) {
    EXPECT_EQ(court().getCountryName(), "");
    // Pushes a new name that took effect the given number of seconds ago. The checks fix both
    // borders: at 0 seconds the old name still holds, the new one holds from 1 to 86399, and at
    // 86400, a full day, the old one returns.
    const auto nameAfter = [this](int64_t seconds) {
        push<msg::msgs13300>(
            "emperor_info { time: 5 contry_code_info { country_code: \"魏\" country_code2: \"晋\" "
            "effective_time: " +
            at(now() - seconds) + " } }");
        return court().getCountryName();
    };
    EXPECT_EQ(nameAfter(0), "魏");
    EXPECT_EQ(nameAfter(1), "晋");
    EXPECT_EQ(nameAfter(86399), "晋");
    EXPECT_EQ(nameAfter(86400), "魏");
}

TEST_F(OfficialTest, CountryNameAndNewEmperorAreAnnouncedOnce) {
    EXPECT_FALSE(court().showEditPanel());
    push<msg::msgs13300>(
        "emperor_info { time: 7 name: \"曹操\" contry_code_info { country_code2: \"晋\" effective_time: " +
        at(now() - 5) + " } }");
    // There are two things to announce, the country name and the emperor, so two calls return true
    // and the third finds nothing. Closing the edict then uncovers the dialog about the emperor.
    EXPECT_TRUE(court().showEditPanel());
    EXPECT_TRUE(court().showEditPanel());
    EXPECT_FALSE(court().showEditPanel());
    wait(1);
    tap(needDialog("OfficialEdictPanel"), "button3");
    wait(1);
    EXPECT_EQ(scene().getTopDialog(), &needDialog("OfficialNewEmperor"));
}

TEST_F(OfficialTest, EmperorFromBeforeCreationOfLordIsNotAnnounced) {
    // The lord was created at 100. A reign that began at 99 is older than he is and isn't
    // announced, while one from 101 is.
    push<msg::msgs10200>("id: 1 role_create_time: 100");
    push<msg::msgs13300>("emperor_info { time: 99 name: \"曹操\" }");
    EXPECT_FALSE(court().showEditPanel());
    push<msg::msgs13300>("emperor_info { time: 101 name: \"曹操\" }");
    EXPECT_TRUE(court().showEditPanel());
}

TEST_F(OfficialTest, SearchRefusesInvalidNames) {
    const auto search = [](const std::string& name) { court().onSearchRequest(OfficialSearchType::kJail, name); };
    // The three names are refused for being empty, too long with eight characters, and for the
    // punctuation mark. Seven characters pass, so the limit counts characters and not the bytes of
    // UTF-8.
    for (const char* name : {"", "一二三四五六七八", "吕布!"}) search(name);
    EXPECT_NOTHING_SENT();
    search("一二三四五六七");
    EXPECT_TRUE(nextSent().starts_with("msgc13307 {op_type: 8 name: "));
}

TEST_F(OfficialTest, PricesRiseWithEachUse) {
    // The first two beatings are free, then the price rises from 300 to 600. After 52 the price is
    // 0 again, so only isLimited tells a used-up limit from a free beating.
    const struct {
        int done, price;
        bool isLimited;
    } kHits[] = {{0, 0, false}, {1, 0, false}, {2, 300, false}, {7, 450, false}, {51, 600, false}, {52, 0, true}};
    for (const auto& row : kHits) {
        open(1, "hit_times: " + std::to_string(row.done));
        const auto cost = court().getPowerData().getHitCost();
        EXPECT_EQ(cost.price, row.price) << row.done;
        EXPECT_EQ(cost.isLimited, row.isLimited) << row.done;
    }
    // The first change, with five times left, is free, and the price rises as the number falls.
    // None left, or a number above five, gives 0.
    for (const auto& [left, price] : {std::pair(5, 0), {4, 300}, {1, 3000}, {0, 0}, {6, 0}}) {
        push<msg::msgs13301>("country_code_info { times: " + std::to_string(left) + " }");
        EXPECT_EQ(court().getPowerData().getCouuntryCost().price, price) << left;
    }
    // Fewer remaining times make the throne dearer: 500 at three, 2000 at one. After open() the
    // player isn't the emperor any more, and the price is 0.
    EXPECT_EQ(court().getPowerData().getDemiseCost(3), 500);
    EXPECT_EQ(court().getPowerData().getDemiseCost(1), 2000);
    open();
    EXPECT_EQ(court().getPowerData().getDemiseCost(1), 0);
}

TEST_F(OfficialTest, CourtShowsRemainingActionsOfToday) {
    auto& panel = *scene().openDialog("Official.OfficialPanel");
    EXPECT_SENT("msgc13300", "");
    open(0, "left_hit_times: 2 gift_list { id: 1011 num: 12 }");
    // The court allows bows before the offices 1, 8 and 9, but 9 has no holder, so two remain. Two
    // offices are held, which leaves seven vacant.
    const char* left[] = {"仅限皇帝", "没有朝廷官职", "今日剩余2次", "空缺7席", "剩余12份", "今日剩余2次"};
    for (int i = 0; i < 6; ++i) EXPECT_EQ(textOf(panel, "item" + std::to_string(i + 1) + ".left"), left[i]);
    tap(panel, "item1");
    EXPECT_EQ(tips(), std::vector<std::string>{"只有皇帝可以更改国号"});
    for (const char* emperor : {"emperor", "reigns"}) {
        tap(panel, emperor);
        needDialog("OfficialPersonPanel").close();
        wait(1);
    }
    // left_times: 0 uses up the bow before the emperor, so only the one before office 8 is left.
    reply<msg::msgs13304>("op_type: 6 type_id: 1 left_times: 0");
    EXPECT_EQ(textOf(panel, "item3.left"), "今日剩余1次");
    // The later release is 600 seconds after open, so one second more empties the prison without a
    // message from the server.
    wait(601);  // the last prisoner is released
    EXPECT_EQ(textOf(panel, "item6.left"), "空无一人");
}

TEST_F(OfficialTest, BeatingsCostDiamondsAfterFreeOnes) {
    // One free beating is left. It sends msgc13306 without a question, and with the second hit
    // confirmed by the reply, the next one costs 300, as in the table of prices above.
    open(0, "hit_times: 1 left_hit_times: 1");
    auto& panel = *scene().openDialog("Official.OfficialPrisonPanel");
    wait(0.5f);
    tap(panel, kCell + "hit_node");
    EXPECT_SENT("msgc13306", "id: 1");
    reply<msg::msgs13306>("id: 1 hit_times: 2");
    EXPECT_TRUE(isShown(panel, "fanren1.OfficialPrisonItemView.speek"));
    // Taps the prisoner, checks the price in the question and confirms it. Whether a request
    // follows is left to the caller, since two of the three calls must send nothing.
    const auto buy = [&](const char* price = "300") {
        tap(panel, kCell + "hit_node");
        EXPECT_EQ(textOf(needDialog("CostConfirmPanel"), "prices.price.cost"), price);
        tap(needDialog("CostConfirmPanel"), "ok");
        wait(0.5f);
    };
    buy();
    EXPECT_SENT("msgc13308", "id: 1");
    EXPECT_SENT("msgc13300", "");
    // The question still opens, but its confirmation is ignored until the server has answered the
    // first purchase. Otherwise a quick second tap would pay twice.
    buy();  // the first purchase isn't confirmed yet
    EXPECT_NOTHING_SENT();
    reply<msg::msgs13306>("id: 1 hit_times: 3");
    // Ten diamonds don't cover the price of 300, so the confirmation leads to another dialog
    // instead of a request.
    push<msg::msgs10201>("type: " + std::to_string(static_cast<int>(PlayerAttr::diamond)) + " value: 10");
    buy();
    EXPECT_NOTHING_SENT();
    EXPECT_EQ(tips(), std::vector<std::string>());  // the dialog about the missing diamonds is enough
    EXPECT_NE(scene().getDialog("TerrCommonConfirmPanel"), nullptr);
}

TEST_F(OfficialTest, PrisonIsUpdatedByServer) {
    open();
    auto& panel = *scene().openDialog("Official.OfficialPrisonPanel");
    EXPECT_EQ(textOf(panel, kCell + "name"), "吕布");
    // The first release is 60 seconds after open, so the cell empties by the clock alone.
    wait(62);
    EXPECT_FALSE(isShown(panel, "fanren1.OfficialPrisonItemView.prison_node"));  // the prisoner was released
    tap(panel, "tep2");
    EXPECT_EQ(textOf(panel, "fanren2.OfficialPrisonItemView.prison_node.name"), "袁术");
    // The message replaces the whole list of prisoners: 董卓 appears in cell 4, and 袁术, who isn't
    // listed any more, leaves cell 5.
    push<msg::msgs13309>("perisoner_list { id: 4 role_id: 23 name: \"董卓\" release_time: " + at(now() + 60) + " }");
    EXPECT_EQ(textOf(panel, kCell + "name"), "董卓");
    EXPECT_FALSE(isShown(panel, "fanren2.OfficialPrisonItemView.prison_node"));
    tap(panel, "fanren2.OfficialPrisonItemView.jiahao");
    EXPECT_EQ(tips(), std::vector<std::string>{"由皇帝决定关押何人"});
}

TEST_F(OfficialTest, OnlyResultOfLastSearchCanBeJailed) {
    open(1);
    // The value of "types" is the number of the cell and comes back as id: 2 in the final request.
    auto& panel = *scene().openDialog("Official.OfficialPrisonSearchPanel", {{"types", 2}});
    reply<msg::msgs13307>("op_type: 8 member { id: 8 role_id: 3 name: \"张飞\" }");
    tap(panel, "button2");  // 张飞 holds an office
    EXPECT_NOTHING_SENT();
    EXPECT_FALSE(panel.isClosing());
    reply<msg::msgs13307>("op_type: 8 member { role_id: 9 name: \"马超\" }");
    // A failed search must discard the earlier result. Otherwise the button would still jail 马超,
    // although the last search found nobody.
    reply<msg::msgs13307>("err_code: 13307");
    tap(panel, "button2");
    EXPECT_NOTHING_SENT();
    auto& next = *scene().openDialog("Official.OfficialPrisonSearchPanel", {{"types", 2}});
    reply<msg::msgs13307>("op_type: 8 member { role_id: 9 name: \"马超\" }");
    tap(next, "button2");
    EXPECT_SENT("msgc13305", "id: 2 role_id: 9");
}

TEST_F(OfficialTest, EdictAcceptsOnlyOneOrTwoChineseCharacters) {
    open(1);
    auto& panel = *scene().openDialog("Official.OfficialEdictPanel", {{"types", "kcreate"}});
    auto& input = panel.need<TextInput>("silk.kcreate.input");
    // Refused are an empty name, Latin letters and three characters. The dialog must stay on top,
    // without a question about the price.
    for (const char* name : {"", "AB", "大汉朝"}) {
        input.setString(name);
        tap(panel, "btns.button2");
    }
    EXPECT_EQ(scene().getTopDialog(), &panel);
    // The court from open has four changes left, which is no longer the free one, so a question
    // about the price comes before the request.
    input.setString("蜀汉");
    tap(panel, "btns.button2");
    tap(needDialog("CostConfirmPanel"), "ok");
    EXPECT_TRUE(nextSent().starts_with("msgc13301"));
    reply<msg::msgs13301>("country_code_info { country_code: \"蜀汉\" times: 3 }");
    EXPECT_EQ(court().getCountryName(), "蜀汉");
}

TEST_F(OfficialTest, BowIsPossibleOnceBeforeEachHolder) {
    open();
    auto& panel = *scene().openDialog("Official.OfficialWorshipPanel");
    EXPECT_EQ(textOf(panel, "lord3.name"), "空缺");
    // Office 9 has no holder, so the third button sends nothing although a bow is still recorded
    // for it.
    tap(panel, "button3");
    EXPECT_NOTHING_SENT();
    tap(panel, "button2");
    EXPECT_SENT("msgc13304", "op_type: 6 type_id: 8");
    // The answer of the official is shown at once, before the server replies. The reply has no
    // left_times, which reads as 0 and blocks a second bow.
    EXPECT_TRUE(isShown(panel, "talk2"));
    reply<msg::msgs13304>("op_type: 6 type_id: 8");
    tap(panel, "button2");
    EXPECT_NOTHING_SENT();
}

TEST_F(OfficialTest, SalaryCanBeCollectedOnceADay) {
    open();
    auto& panel = *scene().openDialog("Official.OfficialSalaryPanel");
    EXPECT_FALSE(isShown(panel, "own"));
    // The dialog stays open while a new court is pushed. It must show the player's own office as
    // soon as he holds one.
    open(4, "salary_times: 1");
    EXPECT_EQ(textOf(panel, "own.title"), "太尉");
    tap(panel, "own.button");
    EXPECT_SENT("msgc13304", "op_type: 4");
    reply<msg::msgs13304>("op_type: 4");
    // The label changes only with the server's reply, and after that the button sends nothing
    // more.
    EXPECT_EQ(panel.need<Button>("own.button").getString(), "今日已领取");
    tap(panel, "own.button");
    EXPECT_NOTHING_SENT();
}
