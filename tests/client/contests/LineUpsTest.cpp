/*
 * Checks how line-ups of attack and defence are read, edited, reordered and used for a fight.
 * SetUp provides the heroes, save plays the server's message with the stored line-ups, and a panel
 * opened afterwards shows them. Changes stay in the panel until its save button sends msgc13202;
 * closing or cancelling drops them. Attack and defence are stored separately and appear in the
 * messages as type 1 and type 2.
 */
#include "LineUp/LineUp.h"
#include "PeakArena/PeakContestArrayPanel.h"
#include "PeakArena/PeakContestDefenseFightPanel.h"
#include "PeakArena/PeakContestDefensePanel.h"
#include "PeakArena/PeakContestManager.h"
#include "proto/SuperCompete.pb.h"
#include "shared/heroes/HeroTables.h"
#include "support/HeroTest.h"

namespace {

class LineUpsTest : public HeroTest {
protected:
    // Twenty heroes with ids from 1 on. The last one is the deputy of the one before him.
    void SetUp() override {
        HeroTest::SetUp();
        std::string cards;
        int uid = 0;
        for (const HeroConfig& row : HeroConfig::rows()) {
            // After twenty heroes the remaining rows are only passed over. The table must have at
            // least twenty rows with a country, or the pair of 19 and 20 is incomplete.
            if (row.country == 0 || uid == 20) continue;
            ++uid;
            // The pair is recorded on both sides: 19 names its deputy, and 20 names its primary
            // hero.
            cards += "hero_list { id: " + std::to_string(uid) + " type_id: " + std::to_string(row.id) + " level: 30" +
                     (uid == 19   ? " deputy_pos: 1 deputy_id: 20"
                      : uid == 20 ? " primary: 19"
                                  : "") +
                     " } ";
        }
        own(cards);
    }
    // Both ends are included. If last is first - 1, the loop adds nothing and the line-up is
    // empty.
    static std::string team(const char* name, int first, int last) {
        std::string text = std::string(name) + " {";
        for (int uid = first; uid <= last; ++uid) text += " card_list: " + std::to_string(uid);
        return text + " } ";
    }
    // The queue is cleared after the push, so that later checks see only what the taps send.
    void save(const std::string& teams) {
        push<msg::msgs13200>("challenge_times: 3 " + teams);
        clearSent();
    }
    // Positions without a hero have id 0 and are skipped. The result keeps the order of the
    // positions, and its size is the number of heroes shown.
    static std::vector<int64_t> cards(const Dialog& panel, const std::string& row) {
        std::vector<int64_t> uids;
        for (int i = 1; i <= 6; ++i) {
            const auto& hero = panel.need<PeakContestTeamItemView>(row + ".team.hero" + std::to_string(i)).getModel();
            if (hero.id) uids.push_back(hero.id);
        }
        return uids;
    }
};

}  // namespace

TEST_F(LineUpsTest, HeroCanBeInOnlyOneLineUp) {
    save(team("defened_lineup", 1, 2) + team("defened_lineup", 3, 8));
    auto& editor = scene().openDialog<PeakContestArrayPanel>({});
    const Hero &first = *heroes().getHeroByUid(1), &free = *heroes().getHeroByUid(9);
    editor.addTroopList(first);
    EXPECT_EQ(tips(), std::vector<std::string>{"该武将已有队列"});
    editor.addTroopList(free);
    // Line-ups count from 1, and 0 means that the hero is in none. The new hero joins 1 and 2 in
    // the open line-up, hence (3/6).
    EXPECT_EQ(editor.getCardTroop(9), 1);
    EXPECT_EQ(textOf(editor, "teams.team1.num"), "(3/6)");
    tap(editor, "team.hero1.itembg");
    EXPECT_EQ(editor.getCardTroop(1), 0);
    tap(editor, "teams.team2");
    // Switching to another line-up must not move its heroes.
    EXPECT_EQ(editor.getCardTroop(3), 2);
    tap(editor, "close");
    EXPECT_NOTHING_SENT();
}

// A hero who has become a deputy since the line-up was saved must be removed from it.
TEST_F(LineUpsTest, SavedLineUpsSkipDeputies) {
    HeroCardList saved;
    for (const int uid : {19, 20}) saved.Add(uid);
    // The key is the position, the value the id of the hero and not his uid. The deputy takes no
    // position.
    EXPECT_EQ(lineUpOf(saved), (LineUp{{1, heroes().getHeroByUid(19)->getId()}}));
    // A defence that consists only of a deputy counts as no defence.
    save(team("defened_lineup", 20, 20));
    EXPECT_FALSE(PeakContestManager::instance().isDefened());
}

TEST_F(LineUpsTest, EmptyLineUpIsNotSaved) {
    struct Case {
        int counts[3];
        const char* question;  // "": saved without a question; null: refused
    };
    // An empty line-up is refused outright, while a short one only leads to a question, which
    // names the first that is short: with 5, 6 and 5 heroes it is the first, not the third. The
    // counts never exceed 18 in total, so the deputy pair stays out of the way.
    for (const Case& set : {Case{{6, 3, 0}, nullptr}, Case{{6, 6, 4}, "当前3队出战武将不足6人，是否继续？"},
                            Case{{5, 6, 5}, "当前1队出战武将不足6人，是否继续？"}, Case{{6, 6, 6}, ""}}) {
        std::string teams;
        int uid = 1;
        for (const int count : set.counts) {
            teams += team("defened_lineup", uid, uid + count - 1);
            uid += count;
        }
        SCOPED_TRACE(teams);
        save(teams);
        auto& editor = scene().openDialog<PeakContestArrayPanel>({});
        tap(editor, "teams.team3");
        tap(editor, "save");
        Dialog* question = editor.getDialog("ConfirmPanel");
        // True only for a text that is neither null nor empty.
        EXPECT_EQ(question != nullptr, set.question && *set.question);
        if (question) {
            EXPECT_EQ(textOf(*question, "text"), set.question);
            tap(*question, "ok");
        }
        EXPECT_EQ(nextSent().substr(0, 9), set.question ? "msgc13202" : "");
        reply<msg::msgs13202>("err_code: 1");
        scene().closeAllDialog();
        wait(1);
    }
}

TEST_F(LineUpsTest, EditorRemovesDeputiesAndMissingHeroes) {
    // Of the four saved uids, 20 is a deputy and 21 does not exist, which leaves 18 and 19.
    save(team("defened_lineup", 18, 21));
    EXPECT_EQ(textOf(scene().openDialog<PeakContestArrayPanel>({}), "teams.team1.num"), "(2/6)");
}

TEST_F(LineUpsTest, ChangedOrderIsSentOnlyWhenSaved) {
    save(team("defened_lineup", 1, 6) + team("defened_lineup", 7, 8) + team("defened_lineup", 9, 9));
    auto& panel = scene().openDialog<PeakContestDefensePanel>({});
    const auto swap = [&] {
        tap(panel, "change");
        tap(panel, "row1.exchange.frame");
        tap(panel, "row3.exchange.arrow");
        // Read right after the second tap, before the movement has run. A smaller y than at the
        // end means that the row comes from below.
        const float start = panel.need("row1.team").worldBox().getCenterXY().y;
        wait(0.3f);
        EXPECT_EQ(cards(panel, "row1"), std::vector<int64_t>{9});
        EXPECT_LT(start, panel.need("row1.team").worldBox().getCenterXY().y) << "the hero comes from the third row";
    };
    swap();
    tap(panel, "cancel");
    EXPECT_EQ(cards(panel, "row1").size(), 6u);
    // This works a second time only because cancel has restored the old order. Otherwise the
    // exchange would bring the six heroes back to the first row.
    swap();
    tap(panel, "save");
    // Whole line-ups change places: the lists of the first and third row are exchanged, and the
    // second stays as it was.
    EXPECT_SENT(
        "msgc13202",
        "type: 2 card_list1: 9 card_list2: 7 card_list2: 8 card_list3: 1 card_list3: 2 card_list3: 3 card_list3: "
        "4 card_list3: 5 card_list3: 6");
}

TEST_F(LineUpsTest, AttackKeepsOldOrderWhenServerRefusesNewOne) {
    save(team("attack_lineup", 1, 6) + team("attack_lineup", 7, 12) + team("attack_lineup", 13, 18));
    auto& panel = scene().openDialog<PeakContestDefenseFightPanel>({});
    const auto swapAndSave = [&](const std::string& answer) {
        tap(panel, "change");
        tap(panel, "pair1.own.exchange.frame");
        tap(panel, "pair2.own.exchange.cover");  // a tap on the heroes has the same effect as a tap on the arrow
        wait(0.3f);
        tap(panel, "save");
        reply<msg::msgs13202>(answer);
    };
    // After the error the panel stays in its changing mode, so the fight button is hidden until
    // cancel or a successful save.
    swapAndSave("err_code: 1");
    EXPECT_FALSE(isShown(panel, "fight"));
    tap(panel, "cancel");
    EXPECT_EQ(cards(panel, "pair1.own").front(), 1);
    swapAndSave("type: 1 card_list1: 7 card_list2: 1 card_list3: 13");
    EXPECT_TRUE(isShown(panel, "fight"));
    EXPECT_EQ(cards(panel, "pair1.own").front(), 7);
}

TEST_F(LineUpsTest, AttackRequiresHeroesInAllLineUps) {
    save(team("defened_lineup", 1, 6));
    msg::msgsupercompete other;
    other.set_rank_id(2);
    other.set_role_id(77);
    // Only the first line-up of the opponent has a hero. The other two are empty, which the panel
    // treats as hidden.
    other.add_card_list1()->set_card_type(kLuBu);
    auto& panel = scene().openDialog<PeakContestDefenseFightPanel>({.player = other});
    // The best lords hide some of their line-ups. In a hidden line-up, all six positions show a question mark.
    EXPECT_FALSE(isShown(panel, "pair1.other.hero1.wenhao"));
    EXPECT_TRUE(isShown(panel, "pair2.other.hero6.wenhao"));
    EXPECT_EQ(textOf(panel, "ownPower"), "0");  // the heroes of the defence don't count
    tap(panel, "fight");
    EXPECT_EQ(tips(), std::vector<std::string>{"防守部队不能为空"});
    EXPECT_NOTHING_SENT();
    // One hero in each line-up is enough for an attack; they need not be full.
    save(team("attack_lineup", 1, 1) + team("attack_lineup", 2, 2) + team("attack_lineup", 3, 3));
    push<msg::msgs13202>("type: 1 card_list1: 1 card_list2: 2 card_list3: 3");
    tap(panel, "fight");
    EXPECT_SENT("msgc13205", "rank_id: 2 role_id: 77");
}
