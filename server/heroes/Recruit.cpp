#include <algorithm>
#include <cmath>
#include <set>

#include "People.h"
#include "ServerTables.h"
#include "Tables.h"
#include "Util/ServerDate.h"
#include "account/Vip.h"
#include "activities/Missions.h"
#include "activities/Unclaimed.h"
#include "heroes/Heroes.h"
#include "items/Items.h"
#include "platform/Random.h"
#include "proto/Recruit.pb.h"
#include "shared/heroes/HeroTables.h"
#include "shared/heroes/RecruitTables.h"
#include "shared/items/ItemIds.h"

// Recruiting (招募). A draw gives random heroes of the chosen country. For a hero whom the lord already has, he gets
// fragments.

namespace {

enum Draw {
    kSingleCommon = 1,
    kMultiCommon = 2,
    kSingleSpecial = 3,
    kMultiSpecial = 4
};
constexpr int kFullFortune = 500, kSureDraw = 5, kMaxAtOnce = 10;
constexpr int64_t kFreeEvery = 2 * kDaySeconds;

struct Recruiting {
    msg::msgs11800 counters;
    bool isNew = true;
    SAVED_AS("Recruiting", counters, isNew);
};
struct Score {
    int score = 0;
    std::set<int> taken;
    bool isNew = true;  // the daily fortune hasn't been added yet
    SAVED_AS("Score", score, taken, isNew);
};

msg::msgs11800& countersOf(Peer& peer) {
    Recruiting& recruiting = peer.role().state<Recruiting>();
    constexpr int kNearlyFull = 455;  // lords of the developers' account soon get a card pack
    if (std::exchange(recruiting.isNew, false) && !peer.role().isNewcomer) recruiting.counters.set_favours(kNearlyFull);
    constexpr int kADay = 15;
    Score& today = peer.role().today<Score>();
    if (std::exchange(today.isNew, false))
        recruiting.counters.set_favours(std::min(recruiting.counters.favours() + kADay, kFullFortune));
    recruiting.counters.set_jifen(today.score);
    recruiting.counters.mutable_jifen_reward_list()->Assign(today.taken.begin(), today.taken.end());
    return recruiting.counters;
}

// Returns a random hero of the country. Common and special draws have different weights. A sure draw returns a hero of
// at least quality 5: heroes of this quality have equal chances, better ones are drawn by their weight.
int draw(int country, bool isSpecial, bool isSure) {
    constexpr int kBest = 5;                  // lowest quality of a sure draw
    std::vector<std::pair<int, int>> heroes;  // weight and hero id
    int sum = 0;
    for (const CardRecruitConfig& row : CardRecruitConfig::rows()) {
        const auto hero = HeroConfig::find(row.id);
        const int weight = isSpecial ? row.weight2 : row.weight1;
        if (!hero || row.country_id != country || weight == 0 || (isSure && hero->quality < kBest)) continue;
        heroes.emplace_back(weight, row.id);
        sum += weight;
    }
    if (heroes.empty()) refuse(kConditionNotMet);
    int rest = randomBetween(1, sum);
    const int drawn = std::ranges::find_if(heroes, [&](const auto& hero) { return (rest -= hero.first) <= 0; })->second;
    const auto isBetter = [](int hero) { return HeroConfig::find(hero)->quality > kBest; };
    if (!isSure || isBetter(drawn)) return drawn;
    std::erase_if(heroes, [&](const auto& hero) { return isBetter(hero.second); });
    return randomOf(heroes).second;
}

struct Recruits {
    std::vector<int> heroes, added;  // `added`: those whom the lord doesn't have yet
    ItemCounts pieces;               // for the others
    int sinceSure = 0;               // special draws since the last sure one
};
Recruits drawHeroes(Peer& peer, int country, int type) {
    const bool isSpecial = type >= kSingleSpecial;
    const int count = type == kSingleCommon || type == kSingleSpecial ? 1 : kMaxAtOnce;
    Recruits drawn{.sinceSure = countersOf(peer).buy_time()};
    constexpr int kLineUp = 6, kPatience = 100;
    for (int i = 0; i < count; ++i) {
        // Until the lord has six heroes, he gets only new ones and no fragments, unless he has all heroes of the
        // country.
        const bool lacksSoldiers = std::ssize(heroesOf(peer)) + std::ssize(drawn.added) < kLineUp;
        const bool isSure = isSpecial && drawn.sinceSure + 1 >= kSureDraw;
        if (isSpecial) drawn.sinceSure = isSure ? 0 : drawn.sinceSure + 1;
        const auto owns = [&](int heroId) {
            return std::ranges::count(drawn.added, heroId) > 0 ||
                   std::ranges::count(heroesOf(peer), heroId, &msg::msghero::type_id) > 0;
        };
        int heroId = draw(country, isSpecial, isSure);
        for (int tries = 0; lacksSoldiers && owns(heroId) && tries < kPatience; ++tries)
            heroId = draw(country, isSpecial, isSure);
        drawn.heroes.push_back(heroId);
        if (!owns(heroId)) {
            drawn.added.push_back(heroId);
        } else if (isSpecial) {
            const int quality = HeroConfig::find(heroId)->quality;
            drawn.pieces.emplace_back(ItemId::kAnyPiece, UniversalConfig::of(quality)->conversion_count);
        } else {
            drawn.pieces.emplace_back(pieceOf(heroId), 10);
        }
    }
    return drawn;
}

// Gives the heroes to the lord and fills the reply. The server sends the new heroes in one message before the reply.
template <class Reply>
void recruit(Peer& peer, const Recruits& drawn, Reply& reply, int country, int type) {
    msg::msgs11800& counters = countersOf(peer);
    msg::msgzhaomuqueue& queue = *reply.add_card_list();
    queue.set_country_id(country);
    queue.set_type(type);
    queue.mutable_card_id()->Assign(drawn.heroes.begin(), drawn.heroes.end());
    counters.set_buy_time(drawn.sinceSure);
    addHeroes(peer, drawn.added);
    giveItems(peer, drawn.pieces);
    countMission(peer, ProgressType::kHeroRecruited, 0, std::ssize(drawn.heroes));
    int fortune = counters.favours();
    for (size_t i = 0; i < drawn.heroes.size(); ++i) fortune += type >= kSingleSpecial ? randomBetween(1, 5) : 2;
    counters.set_favours(std::min(fortune, kFullFortune));
    reply.set_favours(counters.favours());
}

bool isType(int type, int single, int multi) { return type == single || type == multi; }

void checkCountry(Peer& peer, int country) {
    const auto row = CountryConfig::find(country);
    const auto isHis = [row](const msg::msghero& hero) {
        return HeroConfig::find(hero.type_id())->country == row->card_num.first;
    };
    const int64_t day = serverDayNow() - serverDay(peer.role().info.role_create_time()) + 1;
    if (!row || (attrOf(peer, PlayerAttr::level) < row->level && day < row->day &&
                 std::ranges::count_if(heroesOf(peer), isHis) < row->card_num.second))
        refuse(kConditionNotMet);
}

// A membership card can make the first multiple special draw of the day cheaper.
int pay(Peer& peer, int type) {
    auto [item, price] = RecruitPriceConfig::find(type)->price;
    if (type == kMultiSpecial && serverDay(countersOf(peer).five_refresh_time()) != serverDayNow())
        price = static_cast<int>(std::lround(price * (1 - privilegeOf(peer, Privilege::kFiveRecruitCost))));
    return spend(peer, {{item, price}});
}

const RoleRule login([](Peer& peer) { peer.send(countersOf(peer)); });
// The fortune grows and the score begins again.
const WorldRule midnight(newDay, [] { forEachPlayer([](Peer& peer) { peer.send(countersOf(peer)); }); });

const Rule info([](Peer& peer, const msg::msgc11800&) { peer.send(countersOf(peer)); });

const Rule common([](Peer& peer, const msg::msgc11801& request, msg::msgs11801& reply) {
    if (!isType(request.type(), kSingleCommon, kMultiCommon)) refuse(kConditionNotMet);
    checkCountry(peer, request.country_id());
    const Recruits drawn = drawHeroes(peer, request.country_id(), request.type());
    refuseIf(pay(peer, request.type()));
    recruit(peer, drawn, reply, request.country_id(), request.type());
});

const Rule special([](Peer& peer, const msg::msgc11802& request, msg::msgs11802& reply) {
    if (!isType(request.type(), kSingleSpecial, kMultiSpecial)) refuse(kConditionNotMet);
    checkCountry(peer, request.country_id());
    const Recruits drawn = drawHeroes(peer, request.country_id(), request.type());
    msg::msgs11800& counters = countersOf(peer);
    if (request.type() == kSingleSpecial && counters.refresh_interval() <= now())
        counters.set_refresh_interval(static_cast<int>(now() + (cardOf(peer).id > 0 ? kFreeEvery / 2 : kFreeEvery)));
    else
        refuseIf(pay(peer, request.type()));
    if (request.type() == kMultiSpecial) counters.set_five_refresh_time(static_cast<int>(now()));
    recruit(peer, drawn, reply, request.country_id(), request.type());
    peer.role().today<Score>().score += request.type() == kMultiSpecial ? kMaxAtOnce : 1;
    reply.set_buy_time(counters.buy_time());
    reply.set_refresh_interval(counters.refresh_interval());
    reply.set_five_refresh_time(counters.five_refresh_time());
    reply.set_jifen(peer.role().today<Score>().score);
});

const Rule pack([](Peer& peer, const msg::msgc11803& request, msg::msgs11803& reply) {
    msg::msgs11800& counters = countersOf(peer);
    if (counters.favours() < kFullFortune) refuse(kConditionNotMet);
    if (!CountryConfig::find(request.country_id()))
        // The country needn't be open for draws.
        refuse(kConditionNotMet);
    reply.set_drop_id(packOf(request.country_id()));
    counters.set_favours(0);
    giveItems(peer, {{reply.drop_id(), 1}});
});

ItemCounts openBox(Score& today, Found<RecruitBoxConfig> box) {
    if (!box || box->integral > today.score || !today.taken.insert(box->id).second) refuse(kConditionNotMet);
    return box->reward;
}
const UnclaimedRule unclaimed([](Peer& peer, UnclaimedRewards& left) {
    Score& today = peer.role().today<Score>();
    for (const RecruitBoxConfig& box : RecruitBoxConfig::rows())
        left.take("招募积分宝箱", [&] { return openBox(today, &box); });
});
const Rule box([](Peer& peer, const msg::msgc11804& request, msg::msgs11804& reply) {
    Score& today = peer.role().today<Score>();
    giveItems(peer, openBox(today, RecruitBoxConfig::find(request.id())));
    reply.mutable_jifen_reward_list()->Assign(today.taken.begin(), today.taken.end());
});

}  // namespace
