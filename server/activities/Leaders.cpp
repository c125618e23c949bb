#include <algorithm>

#include "Careers.h"
#include "People.h"
#include "Util/FindIn.h"
#include "activities/Activities.h"
#include "contests/Tier.h"
#include "heroes/Heroes.h"
#include "heroes/Saint.h"
#include "proto/Activity1.pb.h"
#include "shared/activities/ActivityTypes.h"
#include "shared/activities/CelebrationTables.h"
#include "shared/activities/SecondWeekTables.h"
#include "shared/heroes/HeroTables.h"
#include "social/Mail.h"

// Rankings that reward only the first place. Three of them last for a lord's first week: by saint level, by tier (官职)
// and by the number of heroes who are at least orange. In his second week there is one for each day.

namespace {

using namespace NewActivityType;
constexpr int kSecondWeek = 57;  // row of ActivityTypeConfig
constexpr int kMatchDay = 7, kDays = 7;

Found<SecondWeekDayRankingConfig> dayOf(int ranking) {
    return findIn(SecondWeekDayRankingConfig::rows(), ranking, &SecondWeekDayRankingConfig::activity_id);
}

// What a lord has done in his second week, by day. Used for the rankings that count a type of progress.
struct SecondWeekDays {
    std::map<int, int64_t> done;
    SAVED_AS("SecondWeekDays", done);
};
const RoleRule count(nullptr, [](Peer& peer) {
    const int today = isRunning(peer, kSecondWeek) ? activityDay(peer, kSecondWeek) : 0;
    const auto row = findIn(SecondWeekDayRankingConfig::rows(), today, &SecondWeekDayRankingConfig::day);
    if (row && row->progress_type != ProgressType())
        stateIn<SecondWeekDays>(peer, kSecondWeek).done[today] = timesDoneToday(peer, row->progress_type);
});

int64_t orangeHeroesOf(Peer& peer) {
    constexpr int kOrange = 5;
    return std::ranges::count_if(heroesOf(peer), [](const msg::msghero& hero) {
        const auto hired = HeroConfig::find(hero.type_id());
        return hired && hired->quality >= kOrange;
    });
}

struct Leader {
    int64_t id = 0, value = 0;
    std::string name;
    int icon = 0;
};

// Returns the leader of a ranking. The lord competes with the players whose activity began at the same time as his, and
// with computer-controlled lords of similar progress (Lord::days). With the same value, a player is ahead of a
// computer-controlled lord.
Leader firstOf(Peer& peer, int ranking) {
    constexpr int kLevelsForAHero = 3;
    const auto day = dayOf(ranking);
    const int activity = day ? kSecondWeek : ranking;
    const int days = day ? kDays + day->day : std::min(activityDay(peer, activity), kDays);
    const bool isByProgress = day && day->progress_type != ProgressType();
    const bool isBySaint = ranking == kBestKing, isByHeroes = ranking == kBestKing3;
    const bool isByOffice = ranking == kBestKing + 1 || (day && day->day == kMatchDay);
    Leader leader;
    const auto compare = [&leader](int64_t value, const Lord& lord) {
        if (value > leader.value) leader = {lord.id, value, lord.name, lord.icon};
    };
    asEachRival(peer, activity, [&](Peer& player) {
        const Lord lord = lordOf(player);
        compare(isByProgress ? stateIn<SecondWeekDays>(player, kSecondWeek).done[day->day]
                : isByHeroes ? orangeHeroesOf(player)
                : isByOffice ? lord.tier
                : isBySaint  ? saintLevelOf(player)
                             : lord.level,
                lord);
    });
    const auto doneThen = [&](const Lord& lord) {
        const int64_t begin = windowOf(peer, activity)->begin + (day->day - 1) * kDaySeconds;
        const auto progressType = day->progress_type;
        return doneSince(lord, progressType, begin) -
               doneSince(lord, progressType, std::min(now(), begin + kDaySeconds));
    };
    for (const Lord* lord : allLords()) {
        if (lord->days <= days - 1 || lord->days > days) continue;
        compare(isByProgress ? doneThen(*lord)
                : isByHeroes ? lord->level / kLevelsForAHero
                : isByOffice ? lord->tier
                : isBySaint  ? saintLevelBy(lord->power)
                             : lord->level,
                *lord);
    }
    return leader;
}

const Rule tell([](Peer& peer, const msg::msgc12051& request, msg::msgs12051& reply) {
    constexpr int kNobody = 1;
    const int ranking = request.activity_id();
    const auto row = dayOf(ranking);
    const bool isKnown = row ? row->day <= activityDay(peer, kSecondWeek)  // false if the ranking's day hasn't come yet
                             : kBestKing <= ranking && ranking <= kBestKing3;
    if (!isKnown) refuse(kNobody);
    const Leader leader = firstOf(peer, ranking);
    if (leader.id == 0) refuse(kNobody);
    reply.set_name(leader.name);
    reply.set_icon(leader.icon);
    reply.set_value(static_cast<int>(leader.value));
});

void payLeader(Peer& peer, int ranking, const std::string& title, const ItemCounts& reward) {
    if (firstOf(peer, ranking).id == peer.role().id)
        sendMail(peer.role().id, title, "您在“" + title + "”中力压群雄，名列榜首，特此奖赏。", reward);
}

const Activity secondWeek({
    .id = kSecondWeek,
    .window = ownDays(8, 14),
    .isDaily = true,
    .tasks = Activity::Tasks::WhileItRuns,
    .tokens = {kSecondWeekKeyItemId1, kSecondWeekKeyItemId2},
    .afterDay =
        [](Peer& peer, int day) {
            const auto row = findIn(SecondWeekDayRankingConfig::rows(), day, &SecondWeekDayRankingConfig::day);
            if (row) payLeader(peer, row->activity_id, row->title, row->reward);
        },
});

Activity::Info celebration(int ranking, const char* title) {
    return {.id = ranking, .window = firstDays(kDays), .afterDay = [=](Peer& peer, int day) {
                if (day == kDays) payLeader(peer, ranking, title, CelebrationFirstPlayerConfig::find(ranking)->reward);
            }};
}
const Activity levels(celebration(kBestKing, "武圣战神"));
const Activity offices(celebration(kBestKing + 1, "权御天下"));
const Activity heroes(celebration(kBestKing3, "良将云集"));

}  // namespace
