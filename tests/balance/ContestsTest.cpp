#include <algorithm>
#include <map>

#include "Careers.h"
#include "ServerTest.h"
#include "Util/ServerDate.h"
#include "battle/LineUps.h"
#include "contests/Tournament.h"
#include "lord/Drum.h"
#include "proto/Bag.pb.h"
#include "proto/Competitive.pb.h"
#include "proto/CrossServerBattle.pb.h"
#include "proto/Group.pb.h"
#include "proto/Group1.pb.h"
#include "proto/SuperCompete.pb.h"
#include "proto/wroldboss.pb.h"
#include "shared/contests/CompetitionCalendar.h"

namespace {

// Simulated lords after 30, 60 and 120 days (see readLife()). They take part in both arenas, the tournament and the
// fights against bosses. The test upgrades only their drum, not their heroes.
class ContestsTest : public ServerTest {
protected:
    struct Record {
        int arena = 0, peak = 0;  // places in the arena and the peak arena
        int sixteens = 0, championships = 0;
        int areasBoss = 99;         // best place in the damage ranking of the cross-server boss
        int maxDamage = 0;          // how often he was first in the ranking of a national boss, checked every evening
        int legionBosses = 0;       // how often his legion defeated the boss of a chapter
        int64_t hoard = 0;          // his legion's damage to the boss that it calls, on the best day
        int given = 0, active = 0;  // boxes that he got for the legion's donations and activity, on the best day
    };

    void becomeOneOf(int days) {
        constexpr int kFirstDay = 4;  // days between the opening of the server and his start
        const auto role = readLife(days);
        role->serverId = player.role().serverId;
        const int64_t begin = role->info.role_create_time();
        World::instance().pass(static_cast<double>(begin + days * kDaySeconds - now()));
        World::instance().openTime = begin - kFirstDay * kDaySeconds;
        play(role);
        m_best.clear();
        WorldRule::runSecond();
        ask<msg::msgc12112>();  // joins a legion
        ask<msg::msgc12202>(line());
        ask<msg::msgc13200>();  // opens the peak arena, where his strongest line-ups fight
    }
    // Raises the drum to the usual level of a lord with the same number of days and the same level.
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
    // Returns one of `count` line-ups as fields of a request.
    std::string line(int number = 1, int count = 1, const std::string& field = "card_list: ") {
        std::string cards;
        for (const int64_t uid : best(count).at(static_cast<size_t>(number) - 1))
            cards += field + std::to_string(uid) + " ";
        return cards;
    }

    // Challenges the opponent with the best place among those who are offered.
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
    // Fights up to three times a day, first against the vanguards and then against the boss. On Saturdays he leaves
    // these fights to the other members.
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

    static constexpr int kOthers = 100;
    // Returns how many of 100 other lords with the same number of days he defeats.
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
    std::map<int, LineUps> m_best;  // by the number of line-ups
};

}  // namespace

// Each lord takes part for four weeks. His results must be within the expected ranges, and the three lords together
// must not win the tournament too often.
TEST_F(ContestsTest, DailyPlayerReachesExpectedPlaces) {
    struct Range {
        int64_t from, to;
    };
    struct Life {
        int days;
        // Expected places.
        Range arena, peak, areasBoss;
        // Expected results of four weeks, see Record.
        Range sixteens, maxDamage, legionBosses;
        Range hoard, given, active;
    };
    constexpr Life kLives[] = {
        {30, {3, 50}, {3, 60}, {1, 50}, {1, 4}, {1, 130}, {4, 22}, {3'600'000, 20'000'000}, {2, 4}, {4, 4}},
        {60, {1, 30}, {1, 30}, {1, 20}, {2, 4}, {10, 140}, {10, 22}, {4'500'000, 25'000'000}, {3, 4}, {4, 4}},
        {120, {1, 30}, {1, 20}, {1, 10}, {2, 4}, {10, 140}, {10, 22}, {4'500'000, 30'000'000}, {3, 4}, {4, 4}},
    };
    const auto expect = [](const char* what, int64_t value, const Range& range) {
        EXPECT_TRUE(value >= range.from && value <= range.to) << what << ": " << value;
    };
    expect("fight power after 30 days", careerAfter(30).power, {50'000, 110'000});
    int championships = 0;
    for (const Life& life : kLives) {
        SCOPED_TRACE(life.days);
        becomeOneOf(life.days);
        const auto usual = static_cast<double>(careerAfter(life.days).power);
        EXPECT_NEAR(static_cast<double>(powerOf(player)), usual, usual / 10)
            << "record the lords again, see tests/balance/careers.road";
        raiseDrum();
        for (const int lineUps : {1, 3, 5}) {
            const int won = victories(life.days, lineUps);
            EXPECT_TRUE(won > kOthers / 3 && won < kOthers) << won << " victories with " << lineUps << " line-ups";
        }
        const Record record = playFourWeeks();
        expect("place in the arena", record.arena, life.arena);
        expect("place in the peak arena", record.peak, life.peak);
        expect("place at the cross-server boss", record.areasBoss, life.areasBoss);
        expect("weeks among the last sixteen of the tournament", record.sixteens, life.sixteens);
        expect("most damage at the nation's bosses", record.maxDamage, life.maxDamage);
        expect("bosses defeated by the legion", record.legionBosses, life.legionBosses);
        expect("damage to the boss that the legion calls", record.hoard, life.hoard);
        expect("boxes for donations", record.given, life.given);
        expect("boxes for activity", record.active, life.active);
        championships += record.championships;
    }
    EXPECT_LT(championships, 8) << "championships in twelve weeks";
}
