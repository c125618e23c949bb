/*
 * Runs one rescue war on top of WarMap: it builds the map from the config tables, answers the
 * players' requests, keeps a score for each lord and pays the rewards. Requests check the sender
 * and the troops first and refuse before they change anything. Each duel passes through onDuel
 * into m_deeds, which feeds the rankings, the kill boxes and the final mails. tick drives whatever
 * depends on time, from the end of the protection to revivals, simulated fights and the finish.
 * Settlement has to follow finish, because the mails read the legions' final places from m_quit.
 */
#include "war/RescueWar.h"

#include <algorithm>

#include "Tables.h"
#include "Util/FindIn.h"
#include "items/Pool.h"
#include "shared/war/PlayTypeConfig.h"
#include "shared/war/RescueTables.h"

namespace {

// kMapType selects the row of PlayTypeConfig and is also sent to the client. kMapLevel decides
// which reward boxes count in isReached.
constexpr int kMapType = 3, kMapLevel = 1, kSquads = 3;
constexpr int64_t kRevival = 60;  // seconds
// The order matters beyond display: settle numbers the reward types 1, 2 and 3 by position in this
// array, so reordering it would pay the wrong rewards under the wrong titles.
constexpr RescueRankType kRankings[] = {RescueRankType::kShaDi, RescueRankType::kTuLu, RescueRankType::kLianZhan};

}  // namespace

// Builds the whole map in dependent steps: legions first, then cities and roads, then the
// assignment of main cities, which looks up both, and finally the garrisons, whose size depends on
// whether a city is a main city.
RescueWar::RescueWar(int64_t fightTime, const std::vector<WarLegion>& legions)
    : WarMap(fightTime, PlayTypeConfig::find(kMapType)->protect_time) {
    // Phase ends are stored as offsets from m_id. The last phase ends the war, and the end of the
    // one before it starts the decisive phase, so the table needs at least two rows.
    const auto& phases = RescueEmperorTimeConfig::rows();
    m_endTime = m_id + phases.back().end_time;
    m_decisiveTime = m_id + phases[phases.size() - 2].end_time;

    joinLegions(legions);
    for (const RescueEmperorCityConfig& row : RescueEmperorCityConfig::rows()) {
        m_roads[row.id] = knownIds<RescueEmperorCityConfig>(row.neighborhood);
        City& city = m_cities[row.id];
        city.set_city_id(row.id);
        city.set_level(kMapLevel);
        city.set_state(static_cast<int>(LegionCityState::kProtected));
    }
    // A legion's position in the list picks its main city. More legions than configured places
    // would make at() throw.
    const auto& mainCities = ArgConfig::find("rescue_emperor_city_distribution")->arg;
    for (size_t place = 0; place < legions.size(); ++place) {
        const auto mainCity = static_cast<int>(mainCities.at(place).front());
        m_legions.at(legions[place].id).set_main_city(mainCity);
        m_cities.at(RescueEmperorCityConfig::find(mainCity)->id).set_group_id(legions[place].id);
    }
    // Main cities get 9000. For the others, the id spreads the number over five steps from 1200 to
    // 3200: id 2 gives 74 % 5 = 4, so 1200 + 4 * 500 = 3200, and id 3 gives 111 % 5 = 1, so 1700.
    // The same id gives the same number in every war.
    for (const auto& [id, city] : m_cities) makeGarrison(id, isMainCity(id) ? 9000 : 1200 + id * 37 % 5 * 500);
    // A new war starts with both collections empty, whatever the setup above has put into them.
    m_newCities.clear();
    m_newTroops.clear();
}
void RescueWar::equip(WarFighter& self) { self.own.set_max_count(kSquads); }

// A default-constructed war has no cities and so is invalid. The check of the city ids also
// matters for cityName, which uses the table row without testing it for null.
bool RescueWar::isValid() const {
    return !m_cities.empty() && hasKnownHeroes() && std::ranges::all_of(m_cities, [](const auto& city) {
        return RescueEmperorCityConfig::find(city.first) != nullptr;
    });
}

// ---------------------------------------------------------------- messages to players

void RescueWar::sendChanges() { sendChangesIn<msg::msgs14001, msg::msgs14010, msg::msgs14002>(); }

int64_t RescueWar::LordResult::of(RescueRankType type) const {
    if (type == RescueRankType::kShaDi) return soldiers;
    return type == RescueRankType::kTuLu ? squads : streak;
}

// Computed afresh from m_deeds at each call. Lords without an entry or with a value of 0 are left
// out, and the stable sort keeps equal lords in the order of allRoles: values 500, 0, 800, 500
// become 800, 500, 500 with the earlier 500 first.
std::vector<RescueWar::Place> RescueWar::ranking(RescueRankType type) const {
    std::vector<Place> places;
    for (const msg::legionrole& role : allRoles()) {
        const auto lordResult = m_deeds.find(role.base().id());
        if (lordResult != m_deeds.end() && lordResult->second.of(type) > 0)
            places.push_back({role, lordResult->second.of(type)});
    }
    std::ranges::stable_sort(places, std::greater(), &Place::value);
    return places;
}

void RescueWar::addRanking(RescueRankType type, msg::legionrankinfo& out) const {
    out.set_type(static_cast<int>(type));
    for (const Place& place : ranking(type)) {
        msg::legionrankrole& entry = *out.add_list();
        entry.set_roleid(place.role.base().id());
        entry.set_role_name(place.role.base().name());
        entry.set_group_name(legionName(place.role.group_id()));
        entry.set_value(place.value);
    }
}

void RescueWar::sendRankings() {
    for (const RescueRankType type : kRankings) {
        msg::msgs14028 push;
        addRanking(type, *push.mutable_rank_info());
        sendToAll(push);
    }
}

void RescueWar::sendKills(const WarFighter& self) const {
    msg::msgs14029 push;
    push.set_kill_force(valueIn(m_deeds, self.id).soldiers);
    self.send(push);
}

void RescueWar::sendRole(const msg::legionrole& role) {
    msg::msgs14003 push;
    *push.add_role_list() = role;
    sendToAll(push);
}

void RescueWar::sendExit(const msg::legionquitgroup& legion) {
    msg::msgs14024 push;
    push.set_group_id(legion.group_id());
    push.set_rank(legion.rank());
    push.set_name(legion.group_name());
    sendToAll(push, true);
}

void RescueWar::addStandings(msg::msgs13516& out, int64_t legionId) const {
    addLegions(out, legionId);
    for (const RescueRankType type : kRankings) {
        auto& list = *out.add_role_rank_info();
        list.set_type(static_cast<int>(type));
        for (const Place& place : ranking(type)) {
            auto& entry = *list.add_role_list();
            entry.set_id(place.role.base().id());
            entry.set_name(place.role.base().name());
            entry.set_icon(static_cast<int>(place.role.base().icon()));
            entry.set_group_name(legionName(place.role.group_id()));
            entry.set_value(place.value);
            // The entry is already in the list, so its size is the rank, starting at 1. Equal
            // values still get different ranks.
            entry.set_rank(list.role_list_size());
        }
    }
}

// ---------------------------------------------------------------- the map and the formations

void RescueWar::enter(WarFighter& self, const msg::msgc14000&, msg::msgs14000& reply) {
    if (isOut(self)) refuse(kOutOfWar);
    msg::legionmap& map = *reply.mutable_map();
    fillMap(map, self);
    map.set_map_type(kMapType);
    map.set_map_level(kMapLevel);
    // The map message has a separate field for each ranking, so these calls can't loop over
    // kRankings.
    addRanking(RescueRankType::kShaDi, *map.mutable_force_kill_rank_info());
    addRanking(RescueRankType::kTuLu, *map.mutable_troop_kill_rank_info());
    addRanking(RescueRankType::kLianZhan, *map.mutable_comb_kill_rank_info());
}

void RescueWar::form(WarFighter& self, const msg::msgc14004& request, msg::msgs14004& reply) {
    *reply.mutable_biandui_info() = saveTeam(self, request.index(), request.card_list(), request.name());
}

void RescueWar::garrison(WarFighter& self, const msg::msgc14005& request) {
    if (isOut(self)) refuse(kOutOfWar);
    const Troop* troop = team(self, request.index());
    // Only an idle formation may be stationed. One that waits for its revival has to go through
    // endRevivals first.
    if (!troop || !isIn(*troop, LegionTroopState::kIdle)) refuse(kTroopBusy);
    if (m_legions.at(self.legion()).main_city() != request.city_id()) refuse(kNotOurCity);
    fill(*troop);
    station(*troop, request.city_id());
    msg::msgs14005 reply;
    reply.set_index(request.index());
    reply.set_city_id(request.city_id());
    self.send(reply);
    // This request isn't registered as a WarRule, which would call sendChanges after the handler,
    // so it has to do so here.
    sendChanges();
}

void RescueWar::march(WarFighter& self, const msg::msgc14009& request, msg::msgs14009& reply) {
    if (isOut(self)) refuse(kOutOfWar);
    if (!isFighting()) refuse(kBeforeFight);
    const Troop* troop = team(self, request.index());
    const int from = static_cast<int>(request.from_city()), to = static_cast<int>(request.to_city());
    // The city named by the client must match the troop's real position, so a request based on an
    // outdated map is refused.
    if (!troop || !isIn(*troop, LegionTroopState::kDefensive) || troop->city_id() != from) refuse(kTroopBusy);
    if (!isOurs(self, from)) refuse(kNotOurCity);
    const auto goal = m_cities.find(to);
    if (goal == m_cities.end() || from == to) refuse(kNoWay);
    // Protection is lifted by endPeace in a tick, so a city can still be protected for a moment
    // after isFighting has become true.
    if (goal->second.state() == static_cast<int>(LegionCityState::kProtected)) refuse(kProtectedCity);
    const MarchCosts costs = rescueMarchCosts();
    const auto way = distance(from, to, self.legion(), costs.steps);
    if (!way) refuse(kNoWay);
    if (soldiersOf(*troop) == 0) refuse(kNoSoldiers);
    // All refusals lie above this line, so a refused march leaves the troop as it was.
    change(*troop) = renewed(*troop);
    reply.set_march_id(sendMarch(*troop, from, to, LegionTransType::kHp, soldiersOf(*troop), costs.timeFor(*way)));
}

// A defeated formation gets new soldiers after a minute.
void RescueWar::sendHome(Troop& troop) {
    // The end time is what endRevivals waits for: a troop beaten at second 1000 revives in the
    // first tick from 1060 on. Resetting comb_kill ends the current streak only; the longest one
    // stays in m_deeds.
    setState(troop, LegionTroopState::kAddHp);
    troop.set_endtime(now() + kRevival);
    troop.set_comb_kill(0);
}

void RescueWar::endRevivals() {
    for (const auto& [id, player] : m_players) {
        for (const msg::biandui& squad : player.own.biandui_list()) {
            const Troop* troop = team(player, squad.pos());
            // A troop whose end time is exactly now is revived already. Formations without a troop
            // on the map are skipped.
            if (!troop || !isIn(*troop, LegionTroopState::kAddHp) || troop->endtime() > now()) continue;
            fill(*troop);
            Troop& revived = change(*troop);
            setState(revived, LegionTroopState::kIdle);
            revived.set_endtime(0);
            // The changes go out before the notice, so the client knows the troop's new state when
            // the notice arrives.
            sendChanges();
            msg::msgs14008 push;
            push.set_index(squad.pos());
            player.send(push);
        }
    }
}

// ---------------------------------------------------------------- cities and fights

void RescueWar::investigate(WarFighter&, const msg::msgc14026& request, msg::msgs14026& reply) {
    const auto city = m_cities.find(static_cast<int>(request.city_id()));
    if (city == m_cities.end()) refuse(kNoWay);
    // The guards may include beaten troops. They add nothing to the sum of soldiers, but they must
    // not be counted, hence countFit for the number.
    const std::vector<int64_t> guards = guardsOf(city->second);
    int64_t soldiers = 0;
    for (const int64_t id : guards) soldiers += soldiersOf(m_troops.at(id));
    reply.set_troop_count(countFit(guards));
    reply.set_total_force(soldiers);
}

// Beaten troops stay in the lists of the city until the siege ends.
int64_t RescueWar::countFit(const std::vector<int64_t>& troops) const {
    // Each id must still exist in m_troops, or at() throws.
    return std::ranges::count_if(troops, [this](int64_t id) { return soldiersOf(m_troops.at(id)) > 0; });
}

void RescueWar::listFights(WarFighter&, const msg::msgc14022& request, msg::msgs14022& reply) {
    const auto city = m_cities.find(static_cast<int>(request.city_id()));
    if (city == m_cities.end()) refuse(kNoWay);
    const auto& attackers = city->second.attack_troop_list();
    reply.set_attack_count(countFit({attackers.begin(), attackers.end()}));
    reply.set_defend_count(countFit(guardsOf(city->second)));
    // A city without recorded fights gives an empty list rather than a refusal. onSiege erases a
    // city's records.
    const auto fights = m_cityFights.find(request.city_id());
    if (fights != m_cityFights.end()) reply.mutable_fight_list()->Assign(fights->second.begin(), fights->second.end());
}

void RescueWar::watchFight(WarFighter&, const msg::msgc14030& request, msg::msgs14030& reply) {
    *reply.mutable_report() = needReport(request.report_id());
}

// Both sides get credit for the soldiers that they have killed, but only the winner for a defeated troop.
void RescueWar::credit(const Troop& troop, int64_t killed, bool hasWon) {
    // Troops with role id 0 belong to no lord. Without this return they would all share one entry
    // in m_deeds.
    if (troop.role_id() == 0) return;
    LordResult& lordResult = m_deeds[troop.role_id()];
    lordResult.soldiers += killed;
    lordResult.squads += hasWon ? 1 : 0;
    // Keeps the longest streak over all formations of the lord. It reads comb_kill, so the
    // winner's count must be raised before this call.
    lordResult.streak = std::max(lordResult.streak, troop.comb_kill());
}

const std::string& RescueWar::cityName(int64_t id) const { return RescueEmperorCityConfig::find(id)->city_name; }

// Raises the winner's streak before the two credits, which read it. If the attacker kills 300,
// loses 500 and is beaten, his lord gets 300 soldiers, and the guard's lord gets 500 soldiers and
// one defeated troop.
void RescueWar::onDuel(Troop& attacker, Troop& guard, const City& city, const Duel& duel) {
    Troop& winner = duel.hasWon ? attacker : guard;
    winner.set_comb_kill(winner.comb_kill() + 1);
    credit(attacker, duel.killed, duel.hasWon);
    credit(guard, duel.lost, !duel.hasWon);
    // The list of fights shows both troops as they were before the duel. But the winner's streak already includes this
    // victory, and the loser's streak is 0.
    msg::msgfightinfo& fight = m_cityFights[city.city_id()].emplace_back();
    fight.set_report_id(duel.reportId);
    for (const auto& [side, troop, came] : {std::tuple(fight.mutable_attack_troop(), &attacker, &duel.attacker),
                                            std::tuple(fight.mutable_defend_troop(), &guard, &duel.guard)}) {
        // Must come before the assignment below, so that the state from before the duel replaces
        // whatever this call writes to the troop field.
        describeTroop(troop->id(), *side);
        *side->mutable_troop() = *came;
        side->mutable_troop()->set_comb_kill(troop == &winner ? winner.comb_kill() : 0);
    }
    sendRankings();
    for (const Troop* troop : {&attacker, &guard}) {
        if (const WarFighter* player = playerOf(*troop)) sendKills(*player);
    }
}

// ---------------------------------------------------------------- boxes for kills

void RescueWar::showKills(WarFighter& self, const msg::msgc14029&, msg::msgs14029& reply) {
    reply.set_kill_force(valueIn(m_deeds, self.id).soldiers);
}

// The threshold is inclusive: a box for 5000 soldiers opens at exactly 5000.
bool RescueWar::isReached(const WarFighter& self, const RescueEmperorBoxRewardConfig& box) const {
    return box.map_level == kMapLevel && box.prestige_num <= valueIn(m_deeds, self.id).soldiers;
}
bool RescueWar::isTaken(const WarFighter& self, const RescueEmperorBoxRewardConfig& box) {
    return std::ranges::count(self.own.reward_list(), box.id) > 0;
}

void RescueWar::takeBox(WarFighter& self, const msg::msgc14027& request, msg::msgs14027&) {
    const auto row = RescueEmperorBoxRewardConfig::find(request.box_id());
    if (isOut(self)) refuse(kOutOfWar);
    // Also covers an unknown box id, for which row is null.
    if (!row || !isReached(self, *row)) refuse(kNotReached);
    if (isTaken(self, *row)) refuse(kUsedUp);
    // Recording the box makes isTaken true, which refuses a second request and keeps settle from
    // mailing the same box again.
    self.own.add_reward_list(row->id);
    self.give({row->reward.begin(), row->reward.end()});
}

// Raises only the killed soldiers, not the defeated troops or the streak. The new total also
// counts for the boxes.
void RescueWar::addKills(const WarFighter& self, int64_t soldiers) {
    m_deeds[self.id].soldiers += soldiers;
    sendRankings();
    sendKills(self);
}

// ---------------------------------------------------------------- the clock

void RescueWar::endPeace() {
    // m_isPeace lets this run once. Otherwise each tick would set every city back to normal and
    // wipe out any other state.
    if (!m_isPeace || !isFighting()) return;
    m_isPeace = false;
    for (auto& [id, city] : m_cities) change(city).set_state(static_cast<int>(LegionCityState::kNormal));
}

// The computer attacks main cities only in the last phase. In a legion with players, the computer-controlled members
// march only every other minute, unless a player has defeated one troop for each five minutes of fighting.
bool RescueWar::mayMarch(const City& from, const City& to) {
    constexpr int64_t kMinute = 60, kForSquad = 300;
    const std::vector<WarFighter*> players = playersOf(from.group_id());
    // After 1500 seconds of fighting, a player with 5 defeated troops reaches 5 * 300 = 1500 and
    // the legion marches freely; with 4 he reaches only 1200. One such player is enough.
    const bool isLed = !hasPlayer(from.group_id()) || std::ranges::any_of(players, [this](const WarFighter* player) {
        return valueIn(m_deeds, player->id).squads * kForSquad >= now() - m_fightTime;
    });
    // Legions that must wait do so in even minutes of the clock: second 120 is in minute 2 and
    // waits, second 180 is in minute 3 and marches.
    const bool waits = !isLed && now() / kMinute % 2 == 0;
    return isFighting() && !waits && (!isMainCity(to.city_id()) || now() >= m_decisiveTime);
}

// A legion is worth the number of cities it holds now.
int64_t RescueWar::worthOf(const msg::legiongroup& legion) const {
    return std::ranges::count_if(m_cities,
                                 [&legion](const auto& entry) { return entry.second.group_id() == legion.group_id(); });
}

// Computer-controlled lords also get credit for fights that don't take place: each lord defeats about one troop in
// eight minutes. When the server is more than 23 days old, they defeat more.
void RescueWar::fightUnseen() {
    constexpr int64_t kMinute = 60, kEvery = 8, kDay = 23;
    // Never below 23, so younger servers use the same rate as one of 23 days.
    const int64_t days = std::max(kDay, serverDay(m_fightTime) - serverDay(World::instance().openTime));
    const int64_t until = std::min(now(), m_endTime);
    // Raised to the start of the fighting, so no minute before it counts. The value is kept after
    // the raise, so that the comparison at the end detects only minutes that were simulated.
    const int64_t before = m_unseenUntil = std::max(m_unseenUntil, m_fightTime);
    // Advances in whole minutes and leaves the rest for a later call. After a longer gap it
    // catches up on each missed minute, but never past the end of the war.
    for (; m_unseenUntil + kMinute <= until; m_unseenUntil += kMinute) {
        for (const auto& [id, legion] : m_legions) {
            for (const msg::legionrole& role : legion.role_list()) {
                // Skips lords who take part as players. The others score with a chance of days /
                // 184 per minute: 23 days give 1 in 8, 46 days give 1 in 4, and from 184 days on
                // it happens every minute.
                if (has(role.base().id()) || static_cast<int64_t>(m_random()) % (kEvery * kDay) >= days) continue;
                LordResult& lordResult = m_deeds[role.base().id()];
                // Adds 1100 to 1999 soldiers.
                lordResult.soldiers += 1100 + static_cast<int64_t>(m_random() % 900);
                // Counts the defeated troop first, then derives a streak of about half the total:
                // the first troop gives 1 / 2 + 1 = 1, the fifth gives 5 / 2 + 1 = 3.
                lordResult.streak = std::max(lordResult.streak, ++lordResult.squads / 2 + 1);
            }
        }
    }
    if (m_unseenUntil != before) sendRankings();
}

// Sends the rewards by mail: for the player's rank in each ranking, for the rank of his legion, and the boxes that he
// hasn't collected. Players who have never saved a formation get nothing.
void RescueWar::settle(const WarFighter& self) {
    if (self.own.biandui_list().empty()) return;
    // Indexed by reward type minus 1: the three rankings in the order of kRankings, then the
    // legion.
    constexpr const char* kTitles[] = {"杀兵排名奖励", "杀敌排名奖励", "连斩排名奖励", "军团排名奖励"};
    // Mails the reward row that matches the type and place; without such a row, nothing is sent.
    // The text names the last legion in m_quit as the winner, so m_quit must not be empty.
    const auto pay = [&](int type, int64_t place) {
        const auto row = findIn(RescueEmperorRuleRewardConfig::rows(), true,
                                [&](const auto& reward) { return reward.reward_type == type && reward.isFor(place); });
        if (row)
            self.mail(kTitles[type - 1],
                      "勤王战第" + std::to_string(place) + "名。获胜军团：" + m_quit.back().group_name(),
                      row->reward_list);
    };
    int type = 0;
    for (const RescueRankType rankType : kRankings) {
        const std::vector<Place> places = ranking(rankType);
        const auto own = std::ranges::find(places, self.id, [](const Place& place) { return place.role.base().id(); });
        // Counts rankings in which the lord has no place too, so that the type stays in step with
        // kRankings and the legion's reward ends up as type 4.
        ++type;
        if (own != places.end()) pay(type, own - places.begin() + 1);
    }
    if (const auto* legion = findIn(m_quit, self.legion(), &msg::legionquitgroup::group_id))
        pay(type + 1, legion->rank());
    // Rewards of all uncollected boxes are added up and handed over together.
    ItemCounts unopened;
    for (const RescueEmperorBoxRewardConfig& box : RescueEmperorBoxRewardConfig::rows()) {
        if (isReached(self, box) && !isTaken(self, box)) addItems(unopened, box.reward);
    }
    self.mailUnopened(unopened);
}

// endPeace is listed before marches and sieges, so that they find the cities unprotected once
// fighting starts, and sendChanges comes last to include what the other steps changed.
void RescueWar::tick() {
    runGuarded([this] { fightUnseen(); }, [this] { endPeace(); }, [this] { endRevivals(); }, [this] { tickMarches(); },
               [this] { tickSieges(); }, [this] { tickComputer(); }, [this] { sendChanges(); });
    // The war goes on while there is time left and at least two legions remain. A single remaining
    // legion ends it early.
    if (now() < m_endTime && m_legions.size() > 1) return;
    finish();
    for (const auto& entry : m_players) runGuarded([&] { settle(entry.second); });
}
