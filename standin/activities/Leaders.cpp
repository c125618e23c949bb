#include <algorithm>

#include "Activity/ActivityTypes.h"
#include "Festivals/CelebrationTables.h"
#include "Festivals/SecondWeekTables.h"
#include "Hero/HeroTables.h"
#include "People.h"
#include "Util/FindIn.h"
#include "activities/Activities.h"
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
const RoleRule count(nullptr, [](Peer& peer) {
    const int today = isRunning(peer, kSecondWeek) ? activityDay(peer, kSecondWeek) : 0;
    const auto* row = findIn(SecondWeekDayRankingConfig::rows(), today, &SecondWeekDayRankingConfig::day);
    if (row && row->progress_type > 0)
        stateIn<SecondWeekDays>(peer, kSecondWeek).done[today] =
            timesDoneToday(peer, static_cast<Deed>(row->progress_type));
});

int64_t valueOf(int ranking, const Lord& lord) {
    constexpr int kLevelsForAHero = 10;
    const SecondWeekDayRankingConfig* row = dayOf(ranking);
    if (row && row->progress_type > 0) return &lord == &lords().at(static_cast<size_t>(row->day)) ? row->rival : 0;
    if (ranking == kBestKing3) return lord.level / kLevelsForAHero;
    return ranking == kBestKing + 1 || (row && row->day == kMatchDay) ? lord.tier : lord.level;
}

int64_t valueOf(int ranking, Peer& peer) {
    constexpr int kOrange = 5;
    const SecondWeekDayRankingConfig* row = dayOf(ranking);
    if (row && row->progress_type > 0) return stateIn<SecondWeekDays>(peer, kSecondWeek).done[row->day];
    if (ranking != kBestKing3) return valueOf(ranking, lordOf(peer));
    return std::ranges::count_if(heroesOf(peer), [](const msg::msghero& hero) {
        const HeroConfig* hired = HeroConfig::find(hero.type_id());
        return hired && hired->quality >= kOrange;
    });
}

std::pair<int64_t, Lord> leaderOf(int ranking) {
    std::pair<int64_t, Lord> leader;
    const auto compare = [&leader](int64_t value, const Lord& lord) {
        if (value > leader.first) leader = {value, lord};
    };
    for (const Lord& lord : lords()) compare(valueOf(ranking, lord), lord);
    asEachPlayer([&](Peer& peer) { compare(valueOf(ranking, peer), lordOf(peer)); });
    return leader;
}

const Rule tell([](Peer& peer, const msg::msgc12051& request, msg::msgs12051& reply) {
    constexpr int kNobody = 1;
    const int ranking = request.activity_id();
    const SecondWeekDayRankingConfig* row = dayOf(ranking);
    const bool isKnown = row ? row->day <= activityDay(peer, kSecondWeek)  // else its day is still to come
                             : kBestKing <= ranking && ranking <= kBestKing3;
    if (!isKnown) refuse(kNobody);
    const auto [value, lord] = leaderOf(ranking);
    reply.set_name(lord.name);
    reply.set_icon(lord.icon);
    reply.set_value(static_cast<int>(value));
});

void payLeader(Peer& peer, int ranking, const std::string& title, const ItemCounts& reward) {
    if (leaderOf(ranking).second.id == peer.role().id)
        sendMail(peer.role().id, title, "您在“" + title + "”中力压群雄，名列榜首，特此奖赏。", reward);
}

const Activity secondWeek(
    {.id = kSecondWeek, .window = ownDays(8, 14), .tasks = Activity::Tasks::Ever, .afterDay = [](Peer& peer, int day) {
         const auto* row = findIn(SecondWeekDayRankingConfig::rows(), day, &SecondWeekDayRankingConfig::day);
         if (row) payLeader(peer, row->activity_id, row->title, row->reward);
     }});

Activity::Info celebration(int ranking, const char* title) {
    return {.id = ranking, .window = firstDays(kDays), .afterDay = [=](Peer& peer, int day) {
                if (day == kDays) payLeader(peer, ranking, title, CelebrationFirstPlayerConfig::find(ranking)->reward);
            }};
}
const Activity levels(celebration(kBestKing, "武圣战神"));
const Activity offices(celebration(kBestKing + 1, "权御天下"));
const Activity heroes(celebration(kBestKing3, "良将云集"));

}  // namespace
