#include "contests/Ladder.h"

#include <algorithm>
#include <cmath>
#include <set>

#include "ServerTables.h"
#include "Tables.h"
#include "Util/FindIn.h"
#include "battle/LineUps.h"
#include "contests/Stars.h"
#include "heroes/Heroes.h"
#include "items/Pool.h"
#include "platform/Random.h"
#include "social/Mail.h"

namespace {

constexpr int kResting = 12251, kMoved = 12252;
constexpr int kSecondsForADiamond = 30, kRest = 600;

const std::vector<ArenaNPCConfig>& guards() { return ArenaNPCConfig::rows(); }
int lastPlace() { return guards().back().max_num; }

template <class Row>
const Row& bandOf(int place, int Row::* last) {
    return *std::ranges::find_if(Row::rows(), [&](const Row& row) { return place <= row.*last; });
}

// Returns the diamonds for a new best place: the sum for all places that the player has climbed.
int worthOf(int oldBest, int newBest) {
    constexpr int kForADiamond = 100;
    int sum = 0;
    for (int place = newBest; place < (oldBest > 0 ? oldBest : lastPlace() + 1); ++place)
        sum += bandOf(place, &ArenaRankingConfig::lowest).coefficient;
    return (sum + kForADiamond - 1) / kForADiamond;
}

}  // namespace

ItemCounts rewardOf(int place, bool isWon) {
    const ArenaRankingConfig& band = bandOf(place, &ArenaRankingConfig::lowest);
    return isWon ? band.win_reward : band.lose_reward;
}

// The factor for the fight power of several line-ups that the client shows. It differs from strengthOf(), so that the
// shown fight power of computer-controlled lords is comparable with that of players.
static double shownOf(int count) {
    constexpr double kFurther = 0.2;
    return std::pow(count, kFurther);
}

// Returns places whose holders a lord on the place `own` can challenge, the nearest first.
std::set<int, std::greater<>> offersFor(int own, int count) {
    constexpr double kTiny = 1e-6;
    const int band = bandOf(own, &ArenaRankingConfig::lowest).solt_type;
    std::set<int, std::greater<>> found;
    for (int offers = 0; offers < count; ++offers) {
        const ArenaSoltConfig& slot = *ArenaSoltConfig::of(band, offers % ArenaSoltConfig::kSolts + 1);
        if (slot.min_mun <= 0) continue;
        const int first = static_cast<int>(std::ceil(own * (1 - slot.min_mun) - kTiny));
        const int last = static_cast<int>(std::floor(own * (1 - slot.max_mun) + kTiny));
        found.insert(randomBetween(std::max(first, 1), std::max(first, std::min(last, own - 1))));
    }
    return found;
}

const std::map<int, int64_t>& Ladder::holders() const {
    std::map<int, int64_t>& holders = m_info.places().holders;
    if (!holders.empty()) return holders;
    // At the beginning, computer-controlled lords get places in the order of their fight power. Each of them is at
    // least as strong as the guard whose place he gets.
    std::vector<const Lord*> strongest;
    for (const Lord& lord : lords()) {
        if (lord.level >= m_info.level) strongest.push_back(&lord);
    }
    std::ranges::sort(strongest, std::greater(), &Lord::power);
    int place = 0;
    for (const Lord* lord : strongest) {
        ++place;
        while (place <= lastPlace() && guardPowerAt(place) > powerHere(*lord))
            place = bandOf(place, &ArenaNPCConfig::max_num).max_num + 1;
        if (place > lastPlace()) break;
        holders[place] = lord->id;
    }
    return holders;
}

int Ladder::placeOf(int64_t roleId) const {
    for (const auto& [place, holder] : holders()) {
        if (holder == roleId) return place;
    }
    return 0;
}

Rival Ladder::at(int place) const {
    const int64_t holder = valueIn(holders(), place);
    if (const auto lord = findComputerLord(holder)) return lordAt(place, *lord);
    Rival rival;
    const bool isPlayer = asPlayer(holder, [&](Peer& player) {
        rival = {place, lordOf(player), m_info.defence(player)};
        rival.lord.power = powerOf(player, rival.lineUps);
    });
    return isPlayer ? rival : guardAt(place);
}

std::vector<Rival> Ladder::between(int first, int last) const {
    constexpr int kMax = 100;
    first = std::clamp(first, 1, lastPlace());
    last = std::min({last, lastPlace(), first + kMax - 1});
    std::vector<Rival> rivals;
    for (int place = first; place <= last; ++place) rivals.push_back(at(place));
    return rivals;
}

Rival Ladder::lordAt(int place, const Lord& lord) const {
    Rival rival{place, lord, armiesOf(lord, m_info.lineUps)};
    std::ranges::transform(rival.lineUps, rival.lineUps.begin(), withStars);
    rival.lord.power = powerHere(lord);
    return rival;
}

int64_t Ladder::powerHere(const Lord& lord) const {
    return std::llround(static_cast<double>(lord.power) * shownOf(m_info.lineUps));
}

int64_t Ladder::guardPowerAt(int place) const {
    int64_t& power = m_guardPowers[place];
    if (power == 0) power = guardAt(place).lord.power;
    return power;
}

Rival Ladder::guardAt(int place) const {
    constexpr int kFirstArmy = 9100;
    constexpr double kMaxAbove = 0.05;  // the first guard of a band is stronger than the last one by up to this share
    constexpr double kMaxInitiative = 53;
    constexpr int kShift = 24;  // gives the generals with names from the table portraits of men
    const ArenaNPCConfig& row = bandOf(place, &ArenaNPCConfig::max_num);
    const int count = static_cast<int>(guards().size());
    // Guards have at least the level that the arena requires.
    const int level = std::max(row.level, m_info.level + count - row.id);
    const double strength = 1 + kMaxAbove * (row.max_num - place) / (row.max_num - row.min_num + 1);
    // The first guard of a band has a name from the table.
    const std::string name = place == row.min_num ? row.name : commonName(static_cast<size_t>(place));
    Rival rival{place,
                {.name = name,
                 .icon = commonPortrait(static_cast<size_t>(place + kShift)),
                 .level = level,
                 .tier = std::max(level / 3, 1)},
                {}};
    for (int number = 0; number < m_info.lineUps; ++number) {
        // Further line-ups are those of the neighbouring bands.
        FightSide side = foe(kFirstArmy + (row.id > m_info.lineUps ? row.id - number : row.id + number));
        side.name = name;
        side.level = level;
        side.icon = rival.lord.icon;
        for (FightHero& hero : side.heroes) {
            hero.level = level;
            hero.star = std::max(hero.star, starsAt(level));
            hero.strength *= strength * strengthOf(m_info.lineUps) / m_info.lineUps;
        }
        rival.lineUps.push_back(std::move(side));
    }
    const double shown = shownOf(m_info.lineUps) / strengthOf(m_info.lineUps);
    rival.lord.power = std::llround(static_cast<double>(powerOf(rival.lineUps)) * shown);
    // Guards fight as well as other lords of their level. Their initiative is limited, so that they don't always act
    // before equally strong opponents.
    for (FightSide& side : rival.lineUps) {
        for (FightHero& hero : side.heroes) {
            hero.strength *= craftAt(level);
            hero.values = hero.worth();
            hero.values.setAttr(AttrType::kFirst, std::min(hero.values.getAttr(AttrType::kFirst), kMaxInitiative));
        }
    }
    return rival;
}

void Ladder::offer(Peer& peer) const {
    const int held = placeOf(peer);
    auto found = offersFor(held > 0 ? held : lastPlace() + 1, m_info.offers);
    // The first lord has nobody above him. So he can challenge those who follow him.
    for (int place = 2; held == 1 && place <= 1 + m_info.offers; ++place) found.insert(place);
    Climber& climber = m_info.climber(peer);
    const int victors = placeOf(climber.victor);
    const bool isAbove = victors > 0 && (held == 0 || victors < held);
    if (isAbove && !found.contains(victors)) {
        if (!found.empty()) found.erase(found.begin());
        found.insert(victors);
    }
    climber.offered.assign(found.begin(), found.end());
}

void Ladder::setVictor(int64_t roleId, int64_t victor) const {
    asPlayer(roleId, [&](Peer& beaten) {
        m_info.climber(beaten).victor = victor;
        offer(beaten);
    });
}

void Ladder::sendBeaten(int64_t roleId, int64_t victor) const {
    setVictor(roleId, victor);
    if (Peer* player = playerOf(roleId)) m_info.tell(*player);
}

std::vector<Rival> Ladder::offered(Peer& peer) const {
    if (m_info.climber(peer).offered.empty()) offer(peer);
    std::vector<Rival> rivals;
    for (const int place : m_info.climber(peer).offered) rivals.push_back(at(place));
    return rivals;
}

Rival Ladder::opponent(Peer& peer, int place, int64_t roleId) const {
    if (attrOf(peer, PlayerAttr::level) < m_info.level) refuse(kFeatureClosed);
    const Climber& climber = m_info.climber(peer);
    if (climber.readyAt > now()) refuse(kResting);
    Rival rival;
    if (std::ranges::count(climber.offered, place) > 0) rival = at(place);
    if (rival.place == 0 || rival.lord.id != roleId || roleId == peer.role().id) {
        m_info.tell(peer);  // otherwise, the arena would go on offering the old opponent
        refuse(kMoved);
    }
    return rival;
}

int Ladder::take(Peer& peer, int place) const {
    if (place < 1 || place > lastPlace()) refuse(kMoved);
    if (const int held = placeOf(peer); held > 0 && held <= place) return 0;
    swap(peer.role().id, place);
    Climber& climber = m_info.climber(peer);
    if (climber.best > 0 && climber.best <= place) return 0;
    return worthOf(std::exchange(climber.best, place), place);
}

void Ladder::swap(int64_t roleId, int place) const {
    const int before = placeOf(roleId);
    std::map<int, int64_t>& holders = m_info.places().holders;
    const int64_t beaten = valueIn(holders, place);
    holders.erase(before);
    if (before > 0 && beaten > 0) holders[before] = beaten;
    holders[place] = roleId;
}

void Ladder::simulateNight() const {
    const auto mayCome = [this](const Lord& lord) { return lord.level >= m_info.level; };
    for (const Lord& lord : lords()) {
        if (mayCome(lord)) challenge(lord);
    }
    // Computer-controlled members of a player's legion also make challenges, even if they aren't in lords().
    for (const auto& [id, legion] : allLegions()) {
        for (const auto& [memberId, member] : legion.members) {
            const auto lord = hasPlayer(legion) ? findComputerLord(memberId) : nullptr;
            if (lord && !findIn(lords(), memberId, &Lord::id) && mayCome(*lord)) challenge(*lord);
        }
    }
}

void Ladder::challenge(const Lord& lord) const {
    const int held = placeOf(lord.id), own = held > 0 ? held : lastPlace() + 1;
    const auto offered = offersFor(own, m_info.offers);
    if (offered.empty()) return;
    const int place = *std::next(offered.begin(), randomBetween<std::ptrdiff_t>(0, std::ssize(offered) - 1));
    const int64_t holder = valueIn(holders(), place);
    const auto other = findComputerLord(holder);
    if (other || holder == 0) {
        if (powerHere(lord) > (other ? powerHere(*other) : guardPowerAt(place))) swap(lord.id, place);
        return;
    }
    const Rival attacker = lordAt(held, lord), defender = at(place);
    const bool isWon = defender.lord.power == 0 || m_info.fight(attacker, defender);
    if (isWon) swap(lord.id, place);
    if (isWon) setVictor(holder, lord.id);
    const std::string now = held > 0 ? "，您的名次降至第" + std::to_string(held) + "名。" : "，您已跌出排名。";
    sendMail(holder, m_info.name + "战报",
             "昨夜" + lord.name + "向您挑战，" + (isWon ? "击败了您的守军" + now : "被您的守军击退。"));
    if (Peer* player = playerOf(holder)) m_info.tell(*player);
}

void Ladder::rest(Peer& peer) const {
    m_info.climber(peer).readyAt = now() + kRest;
    m_info.climber(peer).victor = 0;
}

void Ladder::endRest(Peer& peer) const {
    int64_t& readyAt = m_info.climber(peer).readyAt;
    const int64_t left = readyAt - now();
    if (left <= 0) return;
    refuseIf(spend(peer, {{Item::diamond, (left + kSecondsForADiamond - 1) / kSecondsForADiamond}}));
    readyAt = now();
}
