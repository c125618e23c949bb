/*
 * Derives the progress of computer-controlled lords from the recorded progress of one simulated
 * lord. lived() loads the rows, placeOf() finds the two rows around a number of days or a level,
 * and Between interpolates between them; the functions for lords and for the server's growth build
 * on this. The command at the end plays a newcomer day by day with simulateDay() and records the
 * rows through careerOf(Peer&), so both kinds of lords are measured in the same way.
 */
#include "Careers.h"

#include <fmt/format.h>
#include <algorithm>
#include <fstream>
#include <nlohmann/json.hpp>

#include "Commands.h"
#include "DailyLife.h"
#include "FieldReader.h"
#include "FieldWriter.h"
#include "Util/FindIn.h"
#include "Util/ServerDate.h"
#include "battle/LineUps.h"
#include "contests/Tier.h"
#include "platform/Clock.h"

namespace {

// The rows are read on the first call and then kept, so rows that are written after that take
// effect only after a restart. They must be sorted by days and also by level, because placeOf()
// does a binary search on either.
const std::vector<Career>& lived() {
    static const std::vector<Career> all = [] {
        std::vector<Career> read;
        FieldReader("careers").read(nlohmann::json::parse(std::ifstream("server/data/careers.json")), read);
        return read;
    }();
    return all;
}

// A point between two rows of server/data/careers.json, for interpolation.
struct Between {
    const Career &last, &next;
    double part;  // 0 at `last`, 1 at `next`

    template <class Value>
    Value operator()(Value from, Value to) const {
        // The cast cuts off decimals. Without this small addition, a product that should be 3 but
        // comes out as 2.9999999 would become 2.
        constexpr double kTiny = 1e-6;
        return from + static_cast<Value>(static_cast<double>(to - from) * part + kTiny);
    }
    int64_t timesDone(ProgressType progressType) const {
        return (*this)(last.timesDone(progressType), next.timesDone(progressType));
    }
};

template <class Value>
Between placeOf(double value, Value Career::* field) {
    // Finds the first row above the value, so `last` is the latest row that doesn't exceed it,
    // even if several rows share a level. The two fields therefore differ and the division below
    // is never by zero. Outside the recorded range, both rows are the same and nothing is
    // extrapolated.
    const auto next = std::ranges::upper_bound(lived(), value, {}, field);
    if (next == lived().begin()) return {*next, *next, 0};
    const Career& last = *std::prev(next);
    if (next == lived().end()) return {last, last, 0};
    return {last, *next, static_cast<double>(value - last.*field) / static_cast<double>((*next).*field - last.*field)};
}

std::string fileOf(int life) { return fmt::format("server/data/lives/{}.json", life); }

}  // namespace

int64_t Career::timesDone(ProgressType progressType) const { return valueIn(done, progressType); }

Career careerAfter(double days) {
    const Between place = placeOf(days, &Career::days);
    const auto& [last, next, part] = place;
    Career career{days, place(last.level, next.level), place(last.tier, next.tier), place(last.power, next.power),
                  next.done};
    // The copy of next.done only supplies the kinds; each count is replaced by the interpolated
    // one.
    for (auto& [progressType, times] : career.done) times = place.timesDone(progressType);
    return career;
}

double daysTo(int level) {
    const auto [last, next, part] = placeOf(level, &Career::level);
    return last.days + (next.days - last.days) * part;
}

double growthOfServer() {
    constexpr int kMonth = 30;
    const auto days = static_cast<double>(serverDayNow() - serverDay(World::instance().openTime));
    return static_cast<double>(careerAfter(days).power) / static_cast<double>(careerAfter(kMonth).power);
}

Career careerOf(const Lord& lord) {
    // Some lords choose better heroes than others, so their fight power differs at the same level.
    constexpr int64_t kParts = 100, kWorst = 50, kApart = 80, kMixed = 37;
    Career career = careerAfter(lord.days);
    // The percentage depends only on the id, so a lord keeps it for good. It lies between 50 and
    // 129: for id 12, 12 * 37 % 100 is 44, 44 * 80 / 100 is 35, and he gets 85% of the recorded
    // power.
    career.power = career.power * (kWorst + lord.id * kMixed % kParts * kApart / kParts) / kParts;
    return career;
}

int64_t doneSince(const Lord& lord, ProgressType progressType, int64_t time) {
    const auto daysSince = [&lord](int64_t since) {
        return static_cast<double>(now() - since) / kDaySeconds * lord.pace();
    };
    // Without the limit, a lord beyond the last row would seem to do nothing any more, because
    // both ends of the period would get the same count. With it, he repeats the last recorded
    // days: if the rows end at day 120, two days at pace 1 count as days 118 to 120.
    const double days = std::min(lord.days + daysSince(serverMidnight(now())), lived().back().days);
    const auto doneAfter = [progressType](double day) { return placeOf(day, &Career::days).timesDone(progressType); };
    return doneAfter(days) - doneAfter(days - daysSince(time));
}

Career careerOf(Peer& peer) {
    using enum ProgressType;
    const msg::msgs10200& info = peer.role().info;
    Career career{static_cast<double>(now() - info.role_create_time()) / kDaySeconds,
                  static_cast<int>(info.level()),
                  tierOf(peer).now,
                  powerOf(peer),
                  {}};
    for (const ProgressType progressType :
         {kHeroRecruited, kEquipRaised, kBuildingWork, kStageWon, kMatchWon, kDiamondsSpent})
        career.done[progressType] = timesDone(peer, progressType);
    return career;
}

std::shared_ptr<Role> readLife(int days) {
    const auto life = std::make_shared<nlohmann::json>(nlohmann::json::parse(std::ifstream(fileOf(days))));
    const auto role = std::make_shared<Role>();
    from_json(life->at("info"), role->info);
    role->id = role->info.id();
    // The function shares ownership of the document, so it can still be called after readLife()
    // has returned. A state that isn't in the file, such as those that keepLife() leaves out, is
    // read as null.
    role->states = States([life](const std::string& name) { return life->at("states").value(name, nlohmann::json()); });
    return role;
}

// Saves the lord without his mails and his old fights, because these are long.
static void keepLife(const Role& role, int days) {
    auto states = role.states.write();
    for (const char* name : {"Box", "Matches", "TournamentLord"}) states.erase(name);
    std::ofstream(fileOf(days)) << nlohmann::json{{"info", role.info}, {"states", states}} << "\n";
}

// "careers 120": simulates a newcomer for 120 days and writes server/data/careers.json with his progress on some of
// these days. For the days 30, 60 and 120, it also saves the lord for readLife().
static const Command careers("careers", [](Peer& peer, int days) {
    constexpr int kKept[] = {0, 1, 2, 4, 7, 10, 14, 20, 30, 45, 60, 90, 120, 180}, kWhole[] = {30, 60, 120};
    const FrozenClock clock;
    Command::run(peer, "newcomer");
    const auto role = findRole(peer.role().id);
    std::string rows;
    for (int day = 0; day <= days; ++day) {
        if (day > 0) simulateDay(role, kAllChapters);
        peer.enter(role);
        Career career = careerOf(peer);
        // Replaces the days calculated from the clock with the whole number, so that the rows lie
        // exactly on the days in kKept.
        career.days = day;
        if (std::ranges::count(kWhole, day) > 0) keepLife(*role, day);
        if (std::ranges::count(kKept, day) > 0) rows += (rows.empty() ? "[\n" : ",\n") + writeFields(career).dump();
    }
    std::ofstream("server/data/careers.json") << rows << "\n]\n";
});
