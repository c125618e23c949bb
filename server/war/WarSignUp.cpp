/*
 * Counts a legion's responses to the weekly war, records a player's own response, and divides the
 * legions into wars. Responses live in the record that m_signUpOf returns and are compared with
 * this week's times. groupLegions() gets the sign-up test from its caller, and entrantOf() then
 * picks the lords of each chosen legion.
 */
#include "war/WarSignUp.h"

#include <algorithm>
#include <random>

WarSignUpRun::WarSignUpRun(Peer& peer, int playType, int needed, SignUpOf signUpOf)
    : m_peer(peer), m_playType(playType), m_needed(needed), m_signUpOf(signUpOf) {}

int64_t WarSignUpRun::timeOf(WeekTime WarWeek::* column) const { return timeThisWeek(warWeekOf(m_playType).*column); }

bool WarSignUpRun::hasResponded(Peer& player) const {
    const WarSignUp& signUp = m_signUpOf(player);
    // The stored fight time ties the response to one war, so last week's response lapses without a
    // reset.
    return signUp.hasResponded && signUp.fightTime == timeOf(&WarWeek::fight_start_time);
}

// A computer-controlled lord responds when he is online. This is checked once an hour, but not for all lords at the
// same time.
static bool hasComputerLordResponded(int64_t id, int64_t from, int64_t until) {
    constexpr int64_t kHour = 3600, kApart = 431;
    // The id shifts the checks within the hour: id 10 gives 4310 % 3600 = 710, so he is checked
    // 710 seconds after `from` and then hourly. Being online only between two checks doesn't
    // count.
    for (int64_t time = from + id * kApart % kHour; time <= until; time += kHour) {
        if (isOnline(id, time)) return true;
    }
    return false;
}

int WarSignUpRun::responses() const {
    const int64_t from = timeOf(&WarWeek::preview_end_time),
                  until = std::min(now(), timeOf(&WarWeek::sign_up_end_time));
    const LegionState* legion = legionOf(m_peer);
    if (!legion || now() < from) return 0;
    int players = 0, comrades = 0;
    for (const auto& [id, member] : legion->members) {
        if (findComputerLord(id)) comrades += hasComputerLordResponded(id, from, until);
        asPlayer(id, [&](Peer& player) { players += hasResponded(player); });
    }
    // The limit comes from the asking player's own record. With 3 players, 9 comrades and a limit
    // of 5, the result is 8.
    return players + std::min(comrades, m_signUpOf(m_peer).comrades);
}

void WarSignUpRun::respond() {
    constexpr int kNotNow = 13529, kHasResponded = 13530, kNoLegion = 13531;
    if (state() != KingWarBtnState::kSignUp) refuse(kNotNow);
    if (!legionOf(m_peer)) refuse(kNoLegion);
    if (hasResponded(m_peer)) refuse(kHasResponded);
    m_signUpOf(m_peer).fightTime = timeOf(&WarWeek::fight_start_time);
    m_signUpOf(m_peer).hasResponded = true;
}

bool WarSignUpRun::isGrouping() const {
    constexpr int64_t kLasts = 8;  // seconds after the sign-up until players see their opponents
    return now() < timeOf(&WarWeek::sign_up_end_time) + kLasts;
}

int64_t WarSignUpRun::sideIn(const WarMap& war) const {
    const int64_t self = m_peer.role().id;
    // A player who has entered keeps his side after changing his legion. Anyone else must have a
    // legion here.
    return war.hasEntered(self) ? war.player(self).legion() : legionOf(self)->id;
}
std::optional<WarResultFlag> WarSignUpRun::result(const WarMap* war) const {
    if (state() < KingWarBtnState::kPrepare || !takesPart(war)) return {};
    // Without a war the result stays kWaiting, even after the grouping. standing() relies on this:
    // it uses `war` only for other results.
    return !war || isGrouping() ? WarResultFlag::kWaiting : war->resultFor(sideIn(*war));
}

WarMember warMemberOf(const LegionState& legion, int64_t role) {
    const auto known = legion.members.find(role);
    return {findLord(role).value(), known == legion.members.end() ? LegionPost::kMember : known->second.post};
}

// Returns all players of the legion and its strongest computer-controlled members: usually eight lords, and more if
// there are more than four players. If the legion is too small, lords without a legion take the free places.
static WarLegion entrantOf(const LegionState& legion, size_t& volunteer) {
    constexpr size_t kMax = 8, kFewest = 4;
    WarLegion entrant{legion.id, legion.name, {}};
    std::vector<WarMember> comrades;
    for (const auto& [id, member] : legion.members) {
        const bool isComputerLord = findComputerLord(id) != nullptr;
        if (isComputerLord || findRole(id))
            (isComputerLord ? comrades : entrant.members).push_back(warMemberOf(legion, id));
    }
    std::ranges::stable_sort(comrades, std::greater(), [](const WarMember& member) { return member.lord.power; });
    // 2 players leave room for 6 comrades, 6 players still for 4, which makes ten lords. The inner
    // min() keeps the unsigned subtraction from wrapping when there are more than 8 players.
    const size_t players = entrant.members.size(), room = std::max(kMax - std::min(players, kMax), kFewest);
    if (comrades.size() > room) comrades.resize(room);
    // `volunteer` also moves past lords who are skipped, and the war's next legion continues from
    // there. When the lords run out, the entrant stays smaller.
    for (; comrades.size() < room && volunteer < kLordsWithoutLegion; ++volunteer) {
        const Lord& lord = *findLordWithoutLegion(volunteer);
        if (!legionOf(lord.id)) comrades.push_back({lord});
    }
    entrant.members.insert(entrant.members.end(), comrades.begin(), comrades.end());
    return entrant;
}

std::vector<std::vector<WarLegion>> groupLegions(const std::function<bool(const LegionState&)>& isSignedUp,
                                                 const std::function<bool(int64_t legion)>& fightsAlready) {
    constexpr size_t kTogether = 4;
    std::vector<const LegionState*> taking, others;
    for (const auto& [id, legion] : allLegions()) {
        if (fightsAlready(id)) continue;
        if (isSignedUp(legion))
            taking.push_back(&legion);
        else if (!hasPlayer(legion))
            others.push_back(&legion);
    }
    std::ranges::stable_sort(taking, std::greater(), &LegionState::power);
    // The day is the seed, so the same list gets the same order all day.
    std::ranges::shuffle(others, std::mt19937(static_cast<unsigned>(serverDayNow())));
    const size_t wars = (taking.size() + kTogether - 1) / kTogether;
    // 5 legions make 2 wars with 3 free places. Without sign-ups there are no wars and no guests.
    const size_t guests = std::min(others.size(), wars * kTogether - taking.size());
    taking.insert(taking.end(), others.begin(), others.begin() + static_cast<std::ptrdiff_t>(guests));
    std::vector<std::vector<WarLegion>> groups(wars);
    // For each war, the number of the next lord without a legion. So no lord fights for two legions in the same war.
    std::vector<size_t> volunteers(wars);
    for (size_t i = 0; i < taking.size(); ++i) {
        // Neighbours in the list share a war, so the strongest meet each other and guests come
        // last. If guests are scarce, sizes stay even: 6 legions in 2 wars give 3 and 3.
        const size_t war = i * wars / taking.size();
        groups[war].push_back(entrantOf(*taking[i], volunteers[war]));
    }
    return groups;
}
