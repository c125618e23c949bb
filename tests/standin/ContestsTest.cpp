/*
 * Lets lords of 30, 60 and 120 days play the contests for four weeks and holds their places, wins
 * and damage against limits. becomeOneOf loads a life and sets the server's clock to it;
 * playFourWeeks then repeats playADay, which fills a Record, and victories measures him against
 * lords of the same age. The line-ups are kept in m_best, which becomeOneOf empties, so it has to
 * run before best, line or victories. Two further fixtures build on this and print figures:
 * matches won with slower and faster orders, and how fights against twelve foes end.
 */
#include <algorithm>
#include <map>

#include "Careers.h"
#include "StandinTest.h"
#include "Tournament/CompetitionCalendar.h"
#include "Util/ServerDate.h"
#include "contests/Ladder.h"
#include "contests/Tournament.h"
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
        int sixteens = 0, finals = 0, championships = 0;
        // Smaller is better here, so it starts beyond the limits of the test (50, 20 and 10) and
        // std::min in playADay brings it down. A lord who doesn't get to fight that boss keeps 99
        // and fails.
        int areasBoss = 99;         // his best place at the boss across servers
        int mostDamage = 0;         // at the nation's bosses, of the evenings
        int legionBosses = 0;       // chapters that his legion has won
        int64_t hoard = 0;          // damage that fills it, on the best day
        int given = 0, active = 0;  // boxes of the legion, on the best day
    };

    // Sets the clock to his creation time plus the days, and the opening of the server four days
    // before his creation: a lord of 30 days lives on a server of 34. The line-ups are dropped
    // once he is in play, since their uids belong to the lord before him, and the requests at the
    // end already need his own.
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
    // Goes by the printed reply alone: whatever doesn't contain err_code counts as done.
    static bool isDone(const std::string& reply) { return !has(reply, "err_code"); }
    using LineUps = std::vector<std::vector<int64_t>>;
    // Works the line-ups out at the first call for a count; operator[] puts in an empty entry,
    // which is then filled. The reference stays valid while other counts are added, as std::map
    // doesn't move its elements, but not beyond the clear in becomeOneOf.
    const LineUps& best(int count) {
        LineUps& known = m_best[count];
        if (known.empty()) known = strongestLineUps(player, count);
        return known;
    }
    // One of so many line-ups.
    std::string line(int number = 1, int count = 1, const std::string& field = "card_list: ") {
        std::string cards;
        // Numbers begin at 1, so line(2, 3) is index 1 of best(3). If there are fewer line-ups
        // than that, at() throws.
        for (const int64_t uid : best(count).at(static_cast<size_t>(number) - 1))
            cards += field + std::to_string(uid) + " ";
        return cards;
    }

    // Against the first of those whom he is offered.
    template <class Challenge, class Others, class AskOthers>
    void climb(const std::string& cards) {
        const auto offered = get<Others, AskOthers>().challenge_member_list();
        if (offered.empty()) return;
        // The rival is the last entry of the list. With an empty list the try ends above, without
        // a fight and without the wait.
        const auto& rival = *offered.rbegin();
        ask<Challenge>("rank_id: " + std::to_string(rival.rank_id()) + " role_id: " + std::to_string(rival.role_id()) +
                       " " + cards);
        // Ten minutes go by whether he wins or not. The eight climbs of a morning so take up to 80
        // minutes from 8:00, which leaves room before 12:30.
        pass(600);
    }
    void signUp() {
        std::string lineUps = "type: 1 ";
        for (int number = 1; number <= 5; ++number)
            lineUps += line(number, 5, "card_list" + std::to_string(number) + ": ");
        // The five line-ups go out in one request, as card_list1 to card_list5. A refusal fails
        // the test here, because without it the later counts of rounds and finals would mean
        // nothing.
        EXPECT_TRUE(isDone(ask<msg::msgc14601>(lineUps)));
    }
    // Three times, the vanguards before the chief.
    void fightLegionBoss(int weekday, Record& record) {
        // By weekday, so weekday 2 fights chapter 4. There are six entries, which is why playADay
        // calls this only for weekdays below 7.
        constexpr int kChapters[] = {1, 4, 2, 5, 3, 6};
        const std::string chapter = "chapter_id: " + std::to_string(kChapters[weekday - 1]) + " ";
        // Asks the server anew at each call, so that the count at the end sees the men left at
        // that time and not those of an earlier look.
        const auto stages = [&] { return get<msg::msgs12117, msg::msgc12117>(chapter).group_boss().stage_list(); };
        for (int number = 1; number <= 3; ++number) {
            pass(900);
            const auto all = stages();
            // The chief is the middle stage and comes last. The loop stops at the first stage that
            // the server accepts, so each of the three line-ups fights at most once.
            for (const int i : {0, 2, 1}) {
                const std::string stage = "stage_id: " + std::to_string(all[i].stage_id()) + " ";
                if (isDone(ask<msg::msgc12115>(chapter + stage + line(number, 3, "card_id_list: ")))) break;
            }
        }
        command("until " + std::to_string(weekday) + " 13:59");
        // The chapter counts as won if the chief has no men left at 13:59. With six chapters a
        // week, four weeks can give 24.
        record.legionBosses += stages()[1].force_num() == 0;
    }
    void fightNationsBosses(Record& record) {
        for (int boss = 1; boss <= 6; ++boss) {
            const std::string id = "id: " + std::to_string(boss) + " ";
            for (int i = 0; i < 2; ++i) ask<msg::msgc12410>(id + line());
            const auto ranking = get<msg::msgs12411, msg::msgc12411>(id).rankinfo();
            // The ranking isn't taken to be sorted, so the greatest value is searched for. An
            // empty ranking gives end(), which the next line checks before it reads the entry. Six
            // bosses on 28 evenings make 168 the most that can be counted.
            const auto first = std::ranges::max_element(ranking, {}, [](const auto& one) { return one.value(); });
            record.mostDamage += first != ranking.end() && first->role_id() == player.role().id;
        }
    }
    void openBoxes(Record& record) {
        int given = 0, active = 0;
        for (int box = 1; box <= 4; ++box) {
            given += isDone(ask<msg::msgc12153>("box_id: " + std::to_string(box)));
            // The boxes of type 2 that are asked for are 3 to 6, hence the + 2. An opened box
            // counts 1, so both sums reach 4 at most, and the record keeps the best day, not a
            // total.
            active += isDone(ask<msg::msgc12129>("type: 2 box_id: " + std::to_string(box + 2)));
        }
        record.given = std::max(record.given, given);
        record.active = std::max(record.active, active);
    }

    // The hours rise through the day: 8:00, 12:30, 13:59 within fightLegionBoss, 19:00 and 23:50.
    // A step moved out of this order would make "until" name an hour that is already past.
    void playADay(int weekday, Record& record) {
        const std::string day = "until " + std::to_string(weekday);
        command(day + " 8:00");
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
        // Whether the boss is there is learnt from the attack itself. At 23:50 he must then stand
        // in the damage list exactly if that attack was accepted.
        const bool isBossThere = isDone(ask<msg::msgc12416>(line()));
        command(day + " 23:50");
        const auto all = get<msg::msgs12415, msg::msgc12415>().damege_list();
        const auto own = std::ranges::find(all, player.role().id, &msg::msgcsbossdamageinfo::role_id);
        EXPECT_EQ(own != all.end(), isBossThere);
        // The place is his position in the list as the server sends it, counted from 1: index 4 is
        // place 5.
        if (isBossThere) record.areasBoss = std::min(record.areasBoss, static_cast<int>(own - all.begin()) + 1);
        record.hoard = std::max<int64_t>(record.hoard, get<msg::msgs12160, msg::msgc12160>().all_damage());
        openBoxes(record);
    }
    // A round of so many lords has half as many matches: 16 means 8 to look through, 2 means just
    // the final. Either side of a match counts, so this tells that he reached the round, not that
    // he won there.
    bool isIn(int level, int64_t week) {
        for (int index = 1; index <= level / 2; ++index) {
            const TournamentMatch match = matchOf(CompetitionType::kOwn, 1, level, index, week);
            if (match.first.id == player.role().id || match.second.id == player.role().id) return true;
        }
        return false;
    }
    Record playFourWeeks() {
        Record record;
        for (int week = 0; week < 4; ++week) {
            for (int weekday = 1; weekday <= 7; ++weekday) playADay(weekday, record);
            const int64_t held = tournamentWeek(CompetitionType::kOwn);
            record.sixteens += isIn(16, held);
            record.finals += isIn(2, held);
            record.championships += tournamentChampion()->lord.id == player.role().id;
        }
        // These two are the places at the end of the four weeks, not the best on the way, unlike
        // areasBoss.
        record.arena = get<msg::msgs12200, msg::msgc12200>().rank_id();
        record.peak = get<msg::msgs13200, msg::msgc13200>().rank_id();
        return record;
    }

    // Over others who have played as long as he.
    static constexpr int kOthers = 30;
    // He attacks 30 lords with the ids 1 to 30, line-up against line-up in order. A lord is beaten
    // when more than half of these fights are won: 2 of 3, or 3 of 5. All fights are fought, even
    // if the outcome is settled earlier.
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
    struct Life {
        int days;
        // Places that he reaches at least,
        int arena, peak, areasBoss;
        // and how often, in four weeks.
        int sixteens, mostDamage, legionBosses;
        int64_t hoard;
        int given, active;
    };
    // The values follow the order of the fields in Life. In the first row 50, 60 and 50 are places
    // that he mustn't fall behind, while everything from the first 1 on is a least count or
    // damage.
    constexpr Life kLives[] = {
        {30, 50, 60, 50, 1, 1, 4, 3'600'000, 2, 4},
        {60, 15, 20, 20, 2, 10, 10, 4'500'000, 3, 4},
        {120, 5, 10, 10, 2, 10, 10, 4'500'000, 3, 4},
    };
    // Added up over the three lives, since one life sees just four tournaments. Of the twelve
    // together he must reach at least one final and win fewer than eight.
    int finals = 0, championships = 0;
    for (const Life& life : kLives) {
        SCOPED_TRACE(life.days);
        becomeOneOf(life.days);
        // The kept life may differ by a twentieth from the power that careerAfter works out. A
        // wider gap means that the kept lives no longer fit the growth of careers, so the other
        // figures would mislead.
        const auto usual = static_cast<double>(careerAfter(life.days).power);
        EXPECT_NEAR(static_cast<double>(powerOf(player)), usual, usual / 20) << "the command careers is due";
        for (const int lineUps : {1, 3, 5}) {
            const int won = victories(life.days, lineUps);
            // Of 30 he has to beat 11 to 29: neither hopeless among his equals nor sure to win.
            EXPECT_TRUE(won > kOthers / 3 && won < kOthers) << won << " with " << lineUps;
        }
        const Record record = playFourWeeks();
        // A rank of 0 would pass the upper limit, so it is ruled out first.
        EXPECT_TRUE(record.arena > 0 && record.arena <= life.arena) << record.arena;
        EXPECT_TRUE(record.peak > 0 && record.peak <= life.peak) << record.peak;
        EXPECT_LE(record.areasBoss, life.areasBoss);
        EXPECT_GE(record.sixteens, life.sixteens);
        EXPECT_GE(record.mostDamage, life.mostDamage);
        EXPECT_GE(record.legionBosses, life.legionBosses);
        EXPECT_GE(record.hoard, life.hoard);
        EXPECT_GE(record.given, life.given);
        EXPECT_GE(record.active, life.active);
        finals += record.finals;
        championships += record.championships;
    }
    EXPECT_GE(finals, 1);
    EXPECT_LT(championships, 8) << "of twelve";
}

#include "World/CityConfig.h"
#include "activities/Missions.h"
#include "platform/Random.h"
#include "proto/Map.pb.h"
#include "proto/Match.pb.h"
#include "war/OwnRealm.h"

// How many of 20 matches he wins with an order every so many seconds.
class MatchesTry : public ContestsTest {
protected:
    // Gives at most one order that is accepted, and looks at the map anew each time. Filling up a
    // town comes before placing a hero at home, and that before an attack. A refused hero or
    // attack leads on to the next choice, while filling up ends the turn whatever the reply.
    void order() {
        const auto map = get<msg::msgs11100, msg::msgc11100>();
        const int64_t own = player.role().id;
        std::set<int64_t> friends{own, 0};
        // True for himself and for lords whose ally or master he is. An id that isn't among the
        // roles gives false, so its towns may be attacked.
        const auto bound = [&](int64_t id) {
            for (const auto& role : map.role_list())
                if (role.id() == id) return role.id() == own || role.ally() == own || role.master() == own;
            return false;
        };
        // The pointers lead into map, which lives until the end of this call. The order by id also
        // decides which town is filled up first.
        std::map<int, const msg::msgcity*> towns;
        for (const auto& town : map.city_list()) towns[town.city_id()] = &town;
        // fill
        for (const auto& [id, town] : towns) {
            if (town->owner_id() != own || town->fighting_state() > 0) continue;
            std::string cards;
            int lack = 0;
            for (const auto& army : town->army_list()) {
                if (army.owner_id() != own) continue;
                lack += army.max_hp() - army.cur_hp();
                cards += " card_id: " + std::to_string(army.id()) + " force_num: " + std::to_string(army.max_hp());
            }
            // The reserve must exceed both half of what is lacking and 200: for 1000 missing men
            // it takes 501, for 300 it takes 201.
            if (lack > 0 && town->reserve_force_num() > lack / 2 && town->reserve_force_num() > 200) {
                ask<msg::msgc11106>("city_id: " + std::to_string(id) + cards);
                return;
            }
        }
        // heroes at home
        const auto home = towns.find(map.main_city());
        if (home != towns.end() && home->second->fighting_state() == 0 && home->second->reserve_force_num() > 1500 &&
            home->second->army_list_size() < 6) {
            std::set<int> taken;
            for (const auto& army : home->second->army_list()) taken.insert(army.pos());
            // Finds the lowest free place: with armies on 1, 2 and 4 it is 3.
            int pos = 1;
            while (taken.contains(pos)) ++pos;
            for (const int64_t uid : best(3).at(0)) {
                if (isDone(ask<msg::msgc11108>("city_id: " + std::to_string(home->first) +
                                               " card_id: " + std::to_string(uid) + " pos: " + std::to_string(pos))))
                    return;
            }
        }
        // attack
        std::vector<std::tuple<int64_t, int, int>> ways;
        for (const auto& [id, town] : towns) {
            if (town->owner_id() != own || town->fighting_state() > 0) continue;
            int64_t men = 0, most = 0;
            for (const auto& army : town->army_list()) men += army.cur_hp(), most += army.max_hp();
            // A town with less than half of its full strength doesn't attack: 400 men of 1000
            // stay, 500 go.
            if (men * 2 < most || men == 0) continue;
            for (const int next : CityConfig::find(id)->neighborhood) {
                const auto* other = towns.at(next);
                if (bound(other->owner_id())) continue;
                // A town without an owner doubles the weight: 600 men beside one count 1200 and
                // are tried before 1000 men beside a rival's town.
                ways.emplace_back(men * (other->owner_id() == 0 ? 2 : 1), id, next);
            }
        }
        std::ranges::sort(ways, std::greater());
        for (const auto& [men, from, to] : ways) {
            std::string text = "from_city_id: " + std::to_string(from) + " to_city_id: " + std::to_string(to);
            int kept = from == map.main_city() && towns[from]->army_list_size() >= 3 ? 1 : 0;
            for (const auto& army : towns[from]->army_list()) {
                if (army.owner_id() != own) continue;
                // In the main city with three armies or more, kept starts at 1, so the first of
                // his own is skipped and stays as a guard. After that kept is 0 or less and the
                // others march.
                if (kept-- > 0) continue;
                text += " army_id_list: " + std::to_string(army.id()) + " pos_list: " + std::to_string(army.pos());
            }
            if (isDone(ask<msg::msgc11107>(text))) return;
        }
    }
    int won(int every, int count) {
        const auto before = timesDone(player, Deed::kMatchWon);
        for (int match = 0; match < count; ++match) {
            ask<msg::msgc11201>("relation_type: 1");
            ask<msg::msgc11203>("is_ready: true");
            pass(5);
            const std::string begun = ask<msg::msgc11204>();
            // If no match has begun there is nothing to count, so the reply to the start is shown
            // as the reason and the tries end with 0.
            if (!realmOf(player)) {
                ADD_FAILURE() << begun;
                return 0;
            }
            forget();
            int n = 0;
            // Bounds a match that doesn't end: after 399 orders the loop stops, which is 23,940
            // seconds at one a minute and half of that at one each 30.
            while (realmOf(player) && ++n < 400) {
                order();
                pass(every);
            }
            pass(30);
        }
        return static_cast<int>(timesDone(player, Deed::kMatchWon) - before);
    }
};
TEST_F(MatchesTry, Twenty) {
    for (int days : {30, 60, 120}) {
        becomeOneOf(days);
        const int slow = won(60, 20);
        // Reads the life again, so that the faster pace starts from the same lord and not from one
        // with twenty matches behind him.
        becomeOneOf(days);
        const int fast = won(30, 20);
        printf("MATCHES days %d: %d of 20 with an order a minute, %d with one each 30 s\n", days, slow, fast);
    }
}
#include "Battle/AttributeHelper.h"
#include "Careers.h"
#include "battle/Fight.h"
#include "heroes/Heroes.h"
#include "items/Items.h"
#include "items/Pool.h"
#include "territory/Buildings.h"
class WeighTry : public ContestsTest {};
TEST_F(WeighTry, Lives) {
    for (int days : {30, 60, 120}) {
        becomeOneOf(days);
        const auto& cards = best(1).front();
        const FightSide side = sideOf(player, {cards.begin(), cards.end()});
        printf("LIFE %d hall %d drum %d beast %d\n", days, buildingLevel(player, TerrBuildType::kGuanfu),
               side.drumLevel, side.beastId);
        for (const auto& hero : side.heroes) {
            const auto v = [&](int id) { return hero.values.getAttr(id); };
            printf(
                "  %d atk %.0f mag %.0f def %.0f/%.0f hp %.0f extra %.0f %.0f %.0f %.0f crit %.2f anti %.2f %.2f %.2f "
                "dodge %.2f pen %.2f block %.2f %.2f burst %.2f heal %.2f first %.0f add %.2f red %.2f\n",
                hero.heroId, v(101), v(107), v(103), v(109), v(2), v(117), v(118), v(119), v(120), v(7), v(16), v(17),
                v(18), v(8), v(9), v(124), v(123), v(125), v(206), v(100), v(115) + v(105), v(116) + v(106));
        }
        for (int lineUps : {1, 3, 5}) printf("  won %d of 30 with %d\n", victories(days, lineUps), lineUps);
        for (int boss = 1; boss <= 12; ++boss) {
            FightSide foes = foe(player, 7100 + boss);
            // Just the men grow with the server; the foes' other values stay as foe has made them.
            for (FightHero& hero : foes.heroes) hero.men *= growthOfServer();
            // The same side meets all twelve foes, so the lines can be compared. What is printed
            // is the share of men left: 0.25 means that a quarter still stands.
            const auto report = fight(side, foes, {.rounds = 6});
            printf("  boss %d keeps %.2f, own %.2f\n", boss,
                   double(report.defence().force_num_result()) / double(report.defence().force_num_init()),
                   double(report.attack().force_num_result()) / double(report.attack().force_num_init()));
        }
    }
}
