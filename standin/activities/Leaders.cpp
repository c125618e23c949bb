/*
 * Finds who leads a ranking, tells clients on 12051 and sends the reward by letter when the
 * ranking's day ends. Both ways go through leaderOf(), which works the leader out anew on each
 * call from the boards, the heroes or the deeds kept by day. Nothing stores a winner, so what a
 * client sees can change until the letter is sent.
 */
#include <algorithm>

#include "Activity/ActivityTypes.h"
#include "Festivals/CelebrationTables.h"
#include "Festivals/SecondWeekTables.h"
#include "Hero/HeroTables.h"
#include "People.h"
#include "Util/FindIn.h"
#include "activities/Activities.h"
#include "contests/Rank.h"
#include "heroes/Heroes.h"
#include "proto/Activity1.pb.h"
#include "social/Mail.h"

// Rankings whose first alone is paid: by level, by office and by orange heroes at the end of a lord's first week, and
// one for each day of his second.

namespace {

using namespace NewActivityType;
constexpr int kSecondWeek = 57, kMatchDay = 7, kDays = 7;

const SecondWeekDayRankingConfig* dayOf(int ranking) {
    return findIn(SecondWeekDayRankingConfig::rows(), ranking, &SecondWeekDayRankingConfig::activity_id);
}

// What a lord has done on each day of his second week.
struct SecondWeekDays {
    std::map<int, int64_t> done;
    KEPT("SecondWeekDays", done);
};
// Sets today's entry to the day's total instead of adding to it, so running this again counts
// nothing twice. Entries of earlier days stay as they were.
const RoleRule count(nullptr, [](Peer& peer) {
    const int today = isRunning(peer, kSecondWeek) ? activityDay(peer, kSecondWeek) : 0;
    const auto* row = findIn(SecondWeekDayRankingConfig::rows(), today, &SecondWeekDayRankingConfig::day);
    if (row && row->progress_type > 0)
        stateIn<SecondWeekDays>(peer, kSecondWeek).done[today] =
            timesDoneToday(peer, static_cast<Deed>(row->progress_type));
});

int64_t orangeHeroesOf(Peer& peer) {
    constexpr int kOrange = 5;
    return std::ranges::count_if(heroesOf(peer), [](const msg::msghero& hero) {
        const HeroConfig* hired = HeroConfig::find(hero.type_id());
        return hired && hired->quality >= kOrange;
    });
}

struct Leader {
    int64_t id = 0, value = 0;
    std::string name;
    int icon = 0;
};
// The board needs at least one place. The key for offices holds the tier in multiples of
// kRankTier, and the division drops the rest, which only orders lords of the same tier.
Leader firstOf(RankType board) {
    const msg::msgrankrank place = boardOf(board).front();
    const int64_t key = place.rank_first_key();
    return {place.role_id(), board == RankType::Office ? key / kRankTier : key, place.role_name(), place.role_icon()};
}

Leader leaderOf(int ranking) {
    constexpr int kLevelsForAHero = 10;
    const SecondWeekDayRankingConfig* day = dayOf(ranking);
    const bool isByDeeds = day && day->progress_type > 0;
    // Days of the second week without a deed to count use a board: the seventh goes by office, the
    // others by level. Only deeds and orange heroes are compared one by one below.
    if (!isByDeeds && ranking != kBestKing3) {
        const bool isByOffice = ranking == kBestKing + 1 || (day && day->day == kMatchDay);
        return firstOf(isByOffice ? RankType::Office : RankType::Level);
    }
    Leader leader;
    // Only a greater value takes the lead. On a tie the one compared first keeps it, so a player
    // must surpass the computer-controlled lords, and a value of 0 never leads.
    const auto compare = [&leader](int64_t value, const Lord& lord) {
        if (value > leader.value) leader = {lord.id, value, lord.name, lord.icon};
    };
    if (isByDeeds) {
        compare(day->rival, lords().at(static_cast<size_t>(day->day)));
    } else {
        // Their heroes are estimated from their level: one of level 87 counts as having 8.
        for (const Lord& lord : lords()) compare(lord.level / kLevelsForAHero, lord);
    }
    asEachPlayer([&](Peer& peer) {
        compare(isByDeeds ? stateIn<SecondWeekDays>(peer, kSecondWeek).done[day->day] : orangeHeroesOf(peer),
                lordOf(peer));
    });
    return leader;
}

const Rule tell([](Peer& peer, const msg::msgc12051& request, msg::msgs12051& reply) {
    constexpr int kNobody = 1;
    const int ranking = request.activity_id();
    const SecondWeekDayRankingConfig* row = dayOf(ranking);
    // On the third day the rankings of days 1 to 3 are answered and that of day 4 is refused.
    const bool isKnown = row ? row->day <= activityDay(peer, kSecondWeek)  // else its day is still to come
                             : kBestKing <= ranking && ranking <= kBestKing3;
    if (!isKnown) refuse(kNobody);
    const Leader leader = leaderOf(ranking);
    reply.set_name(leader.name);
    reply.set_icon(leader.icon);
    reply.set_value(static_cast<int>(leader.value));
});

// Has to run as each player, since it pays only the one it runs for, and only if he leads. When a
// computer-controlled lord leads, no letter goes out.
void payLeader(Peer& peer, int ranking, const std::string& title, const ItemCounts& reward) {
    if (leaderOf(ranking).id == peer.role().id)
        sendMail(peer.role().id, title, "您在“" + title + "”中力压群雄，名列榜首，特此奖赏。", reward);
}

const Activity secondWeek(
    {.id = kSecondWeek, .window = ownDays(8, 14), .tasks = Activity::Tasks::Ever, .afterDay = [](Peer& peer, int day) {
         const auto* row = findIn(SecondWeekDayRankingConfig::rows(), day, &SecondWeekDayRankingConfig::day);
         if (row) payLeader(peer, row->activity_id, row->title, row->reward);
     }});

Activity::Info celebration(int ranking, const char* title) {
    // This runs after each of the seven days but pays after the last alone. The ranking needs its
    // row in CelebrationFirstPlayerConfig, as the result of find() is used unchecked.
    return {.id = ranking, .window = firstDays(kDays), .afterDay = [=](Peer& peer, int day) {
                if (day == kDays) payLeader(peer, ranking, title, CelebrationFirstPlayerConfig::find(ranking)->reward);
            }};
}
const Activity levels(celebration(kBestKing, "武圣战神"));
const Activity offices(celebration(kBestKing + 1, "权御天下"));
const Activity heroes(celebration(kBestKing3, "良将云集"));

}  // namespace
