#include <algorithm>
#include <map>

#include "Careers.h"
#include "StandinTest.h"
#include "Tournament/CompetitionCalendar.h"
#include "Util/ServerDate.h"
#include "contests/Ladder.h"
#include "contests/Tournament.h"
#include "lord/Drum.h"
#include "proto/Bag.pb.h"
#include "proto/Competitive.pb.h"
#include "proto/CrossServerBattle.pb.h"
#include "proto/Group.pb.h"
#include "proto/Group1.pb.h"
#include "proto/SuperCompete.pb.h"
#include "proto/wroldboss.pb.h"

namespace {

// Lords who have lived by themselves for so many days, as the command "careers" has kept them. They fight in every
// contest, and don't grow meanwhile.
class ContestsTest : public StandinTest {
protected:
    struct Record {
        int arena = 0, peak = 0;  // places on their ladders
        int sixteens = 0, championships = 0;
        int areasBoss = 99;         // his best place at the boss across servers
        int maxDamage = 0;          // at the nation's bosses, of the evenings
        int legionBosses = 0;       // chapters that his legion has won
        int64_t hoard = 0;          // damage that fills it, on the best day
        int given = 0, active = 0;  // boxes of the legion, on the best day
    };

    void becomeOneOf(int days) {
        constexpr int kFirstDay = 4;  // of the server, when he began
        const auto role = readLife(days);
        role->serverId = player.role().serverId;
        const int64_t begin = role->info.role_create_time();
        World::instance().pass(static_cast<double>(begin + days * kDaySeconds - now()));
        World::instance().openTime = begin - kFirstDay * kDaySeconds;
        play(role);
        m_best.clear();
        WorldRule::runSecond();
        ask<msg::msgc12112>();  // into a legion
        ask<msg::msgc12202>(line());
        ask<msg::msgc13200>();  // where he begins with his strongest
    }
    // As far as that of who has played as long.
    void raiseDrum() {
        const Career career = careerOf(player);
        const int level = drumLevelOf({.days = career.days, .level = career.level});
        const google::protobuf::RepeatedField<int64_t> nobody;
        while (sideOf(player, nobody).drumLevel < level) {
            setItems(kTokens, 100);
            ask<msg::msgc10603>("num: 100 id: " + std::to_string(uidOf(player, kTokens)));
        }
    }
    static constexpr int kTokens = 344;
    static bool isDone(const std::string& reply) { return !has(reply, "err_code"); }
    using LineUps = std::vector<std::vector<int64_t>>;
    const LineUps& best(int count) {
        LineUps& known = m_best[count];
        if (known.empty()) known = strongestLineUps(player, count);
        return known;
    }
    // One of so many line-ups.
    std::string line(int number = 1, int count = 1, const std::string& field = "card_list: ") {
        std::string cards;
        for (const int64_t uid : best(count).at(static_cast<size_t>(number) - 1))
            cards += field + std::to_string(uid) + " ";
        return cards;
    }

    // Against the first of those whom he is offered.
    template <class Challenge, class Others, class AskOthers>
    void climb(const std::string& cards) {
        const auto offered = get<Others, AskOthers>().challenge_member_list();
        if (offered.empty()) return;
        const auto& rival = *offered.rbegin();
        ask<Challenge>("rank_id: " + std::to_string(rival.rank_id()) + " role_id: " + std::to_string(rival.role_id()) +
                       " " + cards);
        pass(600);
    }
    void signUp() {
        std::string lineUps = "type: 1 ";
        for (int number = 1; number <= 5; ++number)
            lineUps += line(number, 5, "card_list" + std::to_string(number) + ": ");
        EXPECT_TRUE(isDone(ask<msg::msgc14601>(lineUps)));
    }
    // Three times, the vanguards before the chief. On Saturdays his comrades have to do without him.
    void fightLegionBoss(int weekday, Record& record) {
        constexpr int kSaturday = 6;
        constexpr int kChapters[] = {1, 4, 2, 5, 3, 6};
        const std::string chapter = "chapter_id: " + std::to_string(kChapters[weekday - 1]) + " ";
        const auto stages = [&] { return get<msg::msgs12117, msg::msgc12117>(chapter).group_boss().stage_list(); };
        for (int number = 1; number <= 3 && weekday != kSaturday; ++number) {
            pass(900);
            const auto all = stages();
            for (const int i : {0, 2, 1}) {
                const std::string stage = "stage_id: " + std::to_string(all[i].stage_id()) + " ";
                if (isDone(ask<msg::msgc12115>(chapter + stage + line(number, 3, "card_id_list: ")))) break;
            }
        }
        command("until " + std::to_string(weekday) + " 13:59");
        record.legionBosses += stages()[1].force_num() == 0;
    }
    void fightNationsBosses(Record& record) {
        for (int boss = 1; boss <= 6; ++boss) {
            const std::string id = "id: " + std::to_string(boss) + " ";
            for (int i = 0; i < 2; ++i) ask<msg::msgc12410>(id + line());
            const auto ranking = get<msg::msgs12411, msg::msgc12411>(id).rankinfo();
            const auto first = std::ranges::max_element(ranking, {}, [](const auto& one) { return one.value(); });
            record.maxDamage += first != ranking.end() && first->role_id() == player.role().id;
        }
    }
    void openBoxes(Record& record) {
        int given = 0, active = 0;
        for (int box = 1; box <= 4; ++box) {
            given += isDone(ask<msg::msgc12153>("box_id: " + std::to_string(box)));
            active += isDone(ask<msg::msgc12129>("type: 2 box_id: " + std::to_string(box + 2)));
        }
        record.given = std::max(record.given, given);
        record.active = std::max(record.active, active);
    }

    void playADay(int weekday, Record& record) {
        const std::string day = "until " + std::to_string(weekday);
        command(day + " 8:00");
        raiseDrum();
        for (int i = 0; i < 3; ++i) ask<msg::msgc12118>("type: 1");
        for (int i = 0; i < 5; ++i) climb<msg::msgc12205, msg::msgs12201, msg::msgc12201>(line());
        for (int i = 0; i < 3; ++i) climb<msg::msgc13205, msg::msgs13201, msg::msgc13201>("");
        if (weekday < 7) {
            command(day + " 12:30");
            if (weekday == 3) signUp();
            fightLegionBoss(weekday, record);
        }
        command(day + " 19:00");
        fightNationsBosses(record);
        ask<msg::msgc12163>(line());
        const bool isBossThere = isDone(ask<msg::msgc12416>(line()));
        command(day + " 23:50");
        const auto all = get<msg::msgs12415, msg::msgc12415>().damege_list();
        const auto own = std::ranges::find(all, player.role().id, &msg::msgcsbossdamageinfo::role_id);
        EXPECT_EQ(own != all.end(), isBossThere);
        if (isBossThere) record.areasBoss = std::min(record.areasBoss, static_cast<int>(own - all.begin()) + 1);
        record.hoard = std::max<int64_t>(record.hoard, get<msg::msgs12160, msg::msgc12160>().all_damage());
        openBoxes(record);
    }
    bool isAmongSixteen(int64_t week) {
        constexpr int kSixteen = 16;
        for (int index = 1; index <= kSixteen / 2; ++index) {
            const TournamentMatch match = matchOf(CompetitionType::kOwn, 1, kSixteen, index, week);
            if (match.first.id == player.role().id || match.second.id == player.role().id) return true;
        }
        return false;
    }
    Record playFourWeeks() {
        Record record;
        for (int week = 0; week < 4; ++week) {
            for (int weekday = 1; weekday <= 7; ++weekday) playADay(weekday, record);
            const int64_t held = tournamentWeek(CompetitionType::kOwn);
            record.sixteens += isAmongSixteen(held);
            record.championships += tournamentChampion()->lord.id == player.role().id;
        }
        record.arena = get<msg::msgs12200, msg::msgc12200>().rank_id();
        record.peak = get<msg::msgs13200, msg::msgc13200>().rank_id();
        return record;
    }

    // Over others who have played as long as he.
    static constexpr int kOthers = 30;
    int victories(int days, int lineUps) {
        std::vector<FightSide> own;
        for (const auto& cards : best(lineUps)) own.push_back(sideOf(player, {cards.begin(), cards.end()}));
        int victories = 0;
        for (int64_t id = 1; id <= kOthers; ++id) {
            Lord lord{.id = id, .days = static_cast<double>(days)};
            lord.level = careerOf(lord).level;
            lord.power = careerOf(lord).power;
            const std::vector<FightSide> others = armiesOf(lord, lineUps);
            int won = 0;
            for (size_t i = 0; i < own.size(); ++i) won += fight(own[i], others[i]).state() == 1;
            victories += 2 * won > lineUps;
        }
        return victories;
    }

private:
    std::map<int, LineUps> m_best;  // by how many they are
};

}  // namespace

// He gets on from month to month, is among the first after two, and is the first of all now and then.
TEST_F(ContestsTest, WhatTheyGiveToWhoPlaysDaily) {
    struct Range {
        int64_t from, to;
    };
    struct Life {
        int days;
        // The places that he reaches,
        Range arena, peak, areasBoss;
        // and how often, in four weeks.
        Range sixteens, maxDamage, legionBosses;
        Range hoard, given, active;
    };
    constexpr Life kLives[] = {
        {30, {8, 50}, {8, 60}, {6, 50}, {1, 4}, {1, 80}, {4, 20}, {3'600'000, 20'000'000}, {2, 4}, {4, 4}},
        {60, {3, 20}, {3, 20}, {3, 20}, {2, 4}, {10, 100}, {10, 20}, {4'500'000, 25'000'000}, {3, 4}, {4, 4}},
        {120, {1, 5}, {1, 10}, {1, 10}, {2, 4}, {10, 120}, {10, 20}, {4'500'000, 30'000'000}, {3, 4}, {4, 4}},
    };
    const auto expect = [](const char* what, int64_t value, const Range& range) {
        EXPECT_TRUE(value >= range.from && value <= range.to) << what << ": " << value;
    };
    int championships = 0;
    for (const Life& life : kLives) {
        SCOPED_TRACE(life.days);
        becomeOneOf(life.days);
        const auto usual = static_cast<double>(careerAfter(life.days).power);
        EXPECT_NEAR(static_cast<double>(powerOf(player)), usual, usual / 20) << "the command careers is due";
        raiseDrum();
        for (const int lineUps : {1, 3, 5}) {
            const int won = victories(life.days, lineUps);
            EXPECT_TRUE(won > kOthers / 3 && won < kOthers) << won << " with " << lineUps;
        }
        const Record record = playFourWeeks();
        expect("arena", record.arena, life.arena);
        expect("peak arena", record.peak, life.peak);
        expect("boss across servers", record.areasBoss, life.areasBoss);
        expect("among the sixteen", record.sixteens, life.sixteens);
        expect("most damage", record.maxDamage, life.maxDamage);
        expect("the legion's bosses", record.legionBosses, life.legionBosses);
        expect("hoard", record.hoard, life.hoard);
        expect("boxes for gifts", record.given, life.given);
        expect("boxes for activity", record.active, life.active);
        championships += record.championships;
    }
    EXPECT_LT(championships, 8) << "of twelve";
}
