/*
 * Tests the evening boss fight: when it is open, which heroes and teams may take part, what the
 * editor and the team dialog save and send, and the damage shown at the end. Text messages play
 * the part of the server: push, reply and setTime change the state of the managers, taps act on
 * the dialogs, and the checks read tips, texts and sent messages. The clock starts at the last
 * setTime and moves on with wait, so a test that depends on the opening hours sets it before it
 * opens a panel.
 */
#include "CrossServerBoss/CrossServerBossDialogs.h"
#include "CrossServerBoss/CrossServerBossPanel.h"
#include "Fight/StageVictoryPanel.h"
#include "Player/GamePlayer.h"
#include "Questions/CostConfirmPanel.h"
#include "Util/ServerDate.h"
#include "support/HeroTest.h"

namespace {

using State = CrossServerBossState;

class CrossServerBossTest : public HeroTest {
protected:
    // The value is a Sunday, 16:00 in UTC, which is Monday 00:00 at UTC+8. All weekdays and hours
    // in the tests are offsets from it, so it must stay the midnight at which a Monday begins.
    static constexpr int64_t kMonday = 1'700'409'600;  // 00:00 in the time zone of the server
    CrossServerBossManager& boss() { return CrossServerBossManager::instance(); }
    // Weekdays count from 1 for Monday, seconds from midnight. The message carries milliseconds,
    // hence the factor 1000: setTime(2, 64800) means Tuesday, 18:00.
    void setTime(int weekday, int64_t seconds) {
        push<msg::msgs10202>("cur_time: " + std::to_string((kMonday + (weekday - 1) * kDaySeconds + seconds) * 1000));
    }
    // Takes consecutive hero ids: team(7, 4) gives the uids of 7, 8, 9 and 10. A size below 6
    // makes a team that is not full.
    static std::vector<int64_t> team(int first, size_t size = 6) {
        std::vector<int64_t> uids;
        for (size_t i = 0; i < size; ++i) uids.push_back(uidOf(first + static_cast<int>(i)));
        return uids;
    }
};

}  // namespace

TEST_F(CrossServerBossTest, BossAppearsOnThreeEvenings) {
    struct Case {
        int weekday;
        int64_t time;
        State state;
        int64_t left;
        bool isShown;
    };
    // 18:00 and 20:00 in seconds since midnight.
    constexpr int64_t kOpen = 64800, kClose = 72000;
    // The closing second still counts as open, with 0 seconds left; one second later the state is
    // kEnd. On a day without the boss, the seconds run to the next opening: from Sunday 18:00 to
    // Tuesday 18:00 it is two days. isShow depends on the day here, not on the hour, so it is true
    // at 9:00 and also after the end.
    for (const Case& c :
         {Case{2, 32400, State::kNotOpen, kOpen - 32400, true}, Case{2, kOpen, State::kOpen, 7200, true},
          Case{4, kClose, State::kOpen, 0, true}, Case{6, kClose + 1, State::kEnd, 0, true},
          Case{1, kOpen, State::kNotOpen, kDaySeconds, false},
          Case{7, kOpen, State::kNotOpen, 2 * kDaySeconds, false}}) {
        SCOPED_TRACE(std::to_string(c.weekday) + " " + std::to_string(c.time));
        setTime(c.weekday, c.time);
        const auto time = CrossServerBossManager::getTime();
        EXPECT_EQ(std::tuple(time.state, time.seconds), std::tuple(c.state, c.left));
        EXPECT_EQ(CrossServerBossManager::isShow(), c.isShown);
    }
}

TEST_F(CrossServerBossTest, FightButtonWorksOnlyWhenBossIsOpen) {
    // Five seconds before the opening. The first tap comes at 64796 and is refused, the second at
    // 64802 in the same panel, so the button must follow the clock while the panel stays open.
    setTime(2, 64795);
    auto& panel = scene().openDialog<CrossServerBossPanel>();
    wait(1);
    EXPECT_FALSE(boss().canFight());
    tap(panel, "fight");
    EXPECT_EQ(tips(), std::vector<std::string>{"Boss未开启或已结束"});
    wait(6);
    tap(panel, "fight");
    EXPECT_NE(panel.getDialog<CrossServerBossArrayPanel>(), nullptr);
}

// Other lords continue to fight, and the rewards depend on the final places.
TEST_F(CrossServerBossTest, RankingIsRequestedEachMinuteAndAtEnd) {
    // The requests are expected on opening, 60 seconds later and at the end after 90 seconds. The
    // waits end at 5, 65 and 95 seconds, so each of them contains exactly one request.
    setTime(2, 72000 - 90);
    scene().openDialog<CrossServerBossPanel>();
    const auto timesAskedIn = [this](float seconds) {
        wait(seconds);
        int times = 0;
        // Empties the whole queue, so that no message is counted again in the next wait. The bool
        // adds 1 for a ranking request and 0 for any other message.
        for (std::string sent = nextSent(); !sent.empty(); sent = nextSent()) times += sent.starts_with("msgc12415");
        return times;
    };
    EXPECT_EQ(timesAskedIn(5), 1);
    EXPECT_EQ(timesAskedIn(60), 1);
    EXPECT_EQ(timesAskedIn(30), 1);
    EXPECT_EQ(timesAskedIn(120), 0);
}

TEST_F(CrossServerBossTest, TeamsMustBeFullAndWithoutGaps) {
    struct Case {
        TroopList teams;
        const char* refusal;
    };
    // The order of the checks matters where two reasons apply: an empty first team followed by
    // three heroes is refused for the missing heroes, not for the gap. The gap is named only when
    // the later team is full. Empty teams at the end are allowed.
    for (const Case& c :
         {Case{{}, "当前无队列"}, Case{{{}, {}}, "当前无队列"}, Case{{team(1), team(7, 4)}, "当前2队出战武将不足6人"},
          Case{{{}, team(1)}, "无法跨队编辑武将"}, Case{{{}, team(1, 3)}, "当前2队出战武将不足6人"},
          Case{{team(1), team(7), {}}, ""}})
        EXPECT_EQ(CrossServerBossManager::getRefusal(c.teams), c.refusal);
}

TEST_F(CrossServerBossTest, EditorSavesSingleFullTeam) {
    std::string cards;
    for (int i = 0; i < 6; ++i) cards += card(kGuanYu + i, "starLv: 20");
    own(cards);
    auto& editor = scene().openDialog<CrossServerBossArrayPanel>();
    wait(1);
    tap(editor, "save");
    EXPECT_EQ(tips().back(), "当前无队列");
    wait(3);
    for (int i = 1; i <= 6; ++i) tap(editor, "heroList.updateItem" + std::to_string(i) + ".hero.itembg");
    tap(editor, "save");
    EXPECT_EQ(tips().back(), "保存成功");
    // The teams that were left empty in the editor are not part of the saved list.
    EXPECT_EQ(boss().reqGetTroopData().size(), 1u);
}

// After the editor, the dialog with the saved teams opens.
TEST_F(CrossServerBossTest, EditorAsksBeforeItDropsUnsavedTeams) {
    std::string cards;
    for (int i = 0; i < 7; ++i) cards += card(kGuanYu + i, "starLv: 20");
    own(cards);
    // Six of the seven heroes are in the saved team, so one is left to start a second, unsaved
    // team.
    boss().reqSaveTroopData({team(kGuanYu)});
    Application::instance().resize(960, 720);
    auto& editor = scene().openDialog<CrossServerBossArrayPanel>();
    wait(1);
    tap(editor, "teams.team2");
    tap(editor, "heroList.updateItem7.hero.itembg");
    // Cancelling the question must leave the same editor open. Only the second attempt, answered
    // with ok, drops the changes.
    editor.tapClose();
    tap(needDialog("ConfirmPanel"), "cancel");
    wait(1);
    EXPECT_EQ(scene().getTopDialog(), &editor);
    tap(editor, "close");
    tap(needDialog("ConfirmPanel"), "ok");
    wait(1);
    clickAgain();  // this must not begin the only fight of the evening
    EXPECT_EQ(scene().getTopDialog(), &needDialog("CrossServerBossDefensePanel"));
}

TEST_F(CrossServerBossTest, VictoryDialogShowsDamageOfAllTeams) {
    const auto report = [](int id, int left) {
        const std::string now = std::to_string(GamePlayer::instance().getServerTime());
        const std::string men = " card_list { card_type: 10001 init_pos: 1 force_num: 100 owner_id: ";
        // The digit 9 is appended to the text of the current time, which makes the end about ten
        // times as large as the start. The fight is therefore still running when the report
        // arrives.
        return "report_list { id: " + std::to_string(id) + " state: 2 start_time: " + now + " end_time: " + now +
               "9 attack { id: 1" + men +
               "1 } } defence { id: 2 force_num_init: 5000 force_num_result: " + std::to_string(left) + men +
               "2 } } } ";
    };
    reply<msg::msgs12416>(report(60, 4200) + report(61, 4900));
    // The boss lost 800 soldiers in the first fight and 100 in the second. The damage is higher, because he was also
    // healed.
    push<msg::msgs12415>("self_damege: 1300");
    wait(2);
    BattleDataManager::instance().exitBattle(true);
    wait(1);
    auto* end = scene().getDialog<StageVictoryPanel>();
    ASSERT_NE(end, nullptr);
    // The two reports alone would give 800 + 100 = 900, so 1300 can come only from self_damege.
    EXPECT_EQ(textOf(*end, "damage.number"), "1300");
}

TEST_F(CrossServerBossTest, EditorShowsRequiredStarsWithoutHeroes) {
    // One star level too low: the next test expects 15 to be accepted and 14 to be left out.
    own(card(kGuanYu, "starLv: 14"));
    auto& editor = scene().openDialog<CrossServerBossArrayPanel>();
    wait(1);
    EXPECT_TRUE(editor.need("nobody").isShown());
    EXPECT_EQ(textOf(editor, "nobody.note"), "限3星以上武将");
}

// Heroes who have fought are available again when the boss comes the next time.
TEST_F(CrossServerBossTest, UsedHeroesAndDeputiesAreNotOffered) {
    // The first hero is exactly at the limit and the second one below it. The last has enough
    // stars, but is the deputy of the first and so must not be offered.
    own(card(kGuanYu, "starLv: 15") + card(kZhangFei, "starLv: 14") + card(kZhaoYun, "starLv: 20") +
        card(kLuBu, "starLv: 20 primary: " + std::to_string(uidOf(kGuanYu))));
    const auto able = [this] {
        std::set<int> ids;
        for (const Hero* hero : boss().getCanEmbattleHeroList()) ids.insert(hero->getId());
        return ids;
    };
    EXPECT_EQ(able(), (std::set{kGuanYu, kZhaoYun}));
    reply<msg::msgs12415>("card_list: " + std::to_string(uidOf(kGuanYu)) + " change_times: 1");
    EXPECT_EQ(able(), std::set{kZhaoYun});
    // An answer replaces the list of used heroes and does not add to it, so an empty one makes all
    // of them available again.
    reply<msg::msgs12415>();
    EXPECT_EQ(able(), (std::set{kGuanYu, kZhaoYun}));
}

TEST_F(CrossServerBossTest, MoraleIsPaidForSingleTeam) {
    std::string cards;
    for (int i = 0; i < 12; ++i) cards += card(kGuanYu + i, "starLv: 20");
    own(cards);
    push<msg::msgs10201>("type: 10 value: 1000");
    // Twelve heroes fill two teams. The third stays empty to show that it adds nothing to the
    // request.
    boss().reqSaveTroopData({team(kGuanYu), team(kGuanYu + 6), {}});
    auto& panel = scene().openDialog<CrossServerBossDefensePanel>({.cardList = boss().reqGetTroopData()});
    wait(1);
    tap(panel, "list.updateItem2.morale");
    auto* question = panel.getDialog<CostConfirmPanel>();
    ASSERT_NE(question, nullptr);
    tap(*question, "ok");
    wait(1);
    EXPECT_EQ(textOf(panel, "price.value.count"), "360");
    clearSent();
    tap(panel, "fight");
    const std::string sent = nextSent();
    // The flags follow the order of the teams, and only the second team was paid for. The brace
    // directly after its flag shows that the empty team gets none.
    EXPECT_NE(sent.find("user_gold: false user_gold: true}"), std::string::npos) << sent;
    EXPECT_EQ(sent.find("msgc12416 {id: 1 card_list: " + std::to_string(uidOf(kGuanYu))), 0u) << sent;
}
