#include <algorithm>
#include <ranges>

#include "Actor.h"
#include "Tables.h"
#include "Util/FindIn.h"
#include "Util/ServerDate.h"
#include "legion/Legions.h"
#include "proto/Group.pb.h"
#include "proto/Group1.pb.h"
#include "shared/legion/FamilyTables.h"
#include "shared/legion/RatingTables.h"
#include "shared/legion/ScienceTables.h"
#include "social/Chat.h"
#include "social/Mail.h"
#include "social/Talk.h"
#include "war/WarClock.h"

// The computer-controlled leaders of legions. At midnight they spend the legion's funds on sciences, and on Mondays
// also on buildings. They raise the legion's grade and award military ranks. They send the same requests as a player.

namespace {

constexpr int kReserve = 30;  // after a purchase, the funds must still pay the upkeep of this many days

std::string field(const char* name, int64_t value) { return std::string(name) + ": " + std::to_string(value) + " "; }

// Pairs of a price in funds and an id.
using Wishes = std::vector<std::pair<int64_t, int>>;

// Buys the cheapest wish for which the request succeeds, and returns its id.
template <class Request>
std::optional<int> buy(const LegionState& legion, Actor& leader, const char* id, Wishes wishes) {
    std::ranges::sort(wishes);
    for (const auto& [price, wish] : wishes) {
        if (legion.canSpare(price, kReserve) && leader.does<Request>(field(id, wish))) return wish;
    }
    return std::nullopt;
}

void tell(const LegionState& legion, const std::string& news, const std::string& occasion, const std::string& name) {
    postLegionNews(legion, news);
    postAsMember(legion, occasion, name);
}

void build(const LegionState& legion, Actor& leader) {
    Wishes wishes;
    for (const auto& [type, building] : legion.buildings) {
        const auto row = LegionBuildingConfig::of(static_cast<FamilyBuildType>(type), building.level());
        if (row && !row->upcost.empty()) wishes.emplace_back(row->upcost.front().second, type);
    }
    const auto raised = buy<msg::msgc12120>(legion, leader, "type", wishes);
    if (!raised) return;
    const msg::msggroupbuild& building = legion.buildings.at(*raised);
    const auto& name = LegionBuildingConfig::of(static_cast<FamilyBuildType>(*raised), building.level())->name;
    tell(legion, name + "已升至" + std::to_string(building.level()) + "级", "rose", name);
}

void research(const LegionState& legion, Actor& leader) {
    Wishes wishes;
    for (const TechnologyResearchConfig& row : TechnologyResearchConfig::rows()) {
        const auto level = static_cast<size_t>(valueIn(legion.sciences, row.id));
        if (level < row.Research_cost.size()) wishes.emplace_back(std::get<2>(row.Research_cost[level]), row.id);
    }
    buy<msg::msgc12155>(legion, leader, "id", wishes);
}

// Gives each free military rank to the member with the highest score who doesn't have this rank or a higher one.
void honour(const LegionState& legion, Actor& leader) {
    const auto grade = LegionRankScoreConfig::find(legion.grade);
    if (!grade) return;
    std::vector<const LegionMember*> best;
    for (const auto& [id, member] : legion.members) best.push_back(&member);
    std::ranges::stable_sort(best, std::greater(), &LegionMember::score);
    for (const int rank : grade->impact | std::views::keys) {
        for (const LegionMember* member : best) {
            if (!legion.hasPlaceFor(rank)) break;
            if (member->military > 0 && member->military <= rank) continue;
            leader.does<msg::msgc12148>(field("military_id", rank) + field("role_id", member->lord.id));
        }
    }
}

// Invites all members to the legion war. Sent at the beginning of the day on which the war is fought.
void summon(const LegionState& legion, const LegionMember& leader) {
    for (const auto& [id, member] : legion.members)
        sendMail(id, "军团集结", "今晚军团开战，请诸位下午五点前响应报名，七点准时入场。", leader);
}

}  // namespace

const Lord* computerLeaderOf(const LegionState& legion) {
    const auto found = std::ranges::find_if(legion.members, [](const auto& one) {
        return one.second.post == LegionPost::kLeader && findComputerLord(one.first);
    });
    return found == legion.members.end() ? nullptr : &found->second.lord;
}

void govern(LegionState& legion) {
    const Lord* lord = computerLeaderOf(legion);
    if (!lord) return;
    const auto role = std::make_shared<Role>();
    role->id = lord->id;
    Actor leader(role);
    for (const auto& [type, building] : legion.buildings) {
        if (building.state() != 0 && legion.canSpare(0, 1)) leader.does<msg::msgc12131>(field("type", type));
    }
    while (leader.does<msg::msgc12147>("")) {
        const std::string& grade = LegionRankScoreConfig::find(legion.grade)->name;
        tell(legion, "军团晋升为" + grade, "promoted", grade);
    }
    honour(legion, leader);
    const int today = ServerDate(now()).weekdayFromMonday();
    if (today == 1) build(legion, leader);
    research(legion, leader);
    // Doesn't send the invitation if the server was off that morning and it is too late to sign up.
    constexpr int kLegionWar = 1;
    const WarWeek war = warWeekOf(kLegionWar);
    const int64_t present = World::instance().present();
    const bool canRespond = isSameDay(now(), present) &&
                            WarCalendar::phaseOf(war, openServerTime(), present).state == KingWarBtnState::kSignUp;
    if (canRespond && today == std::get<0>(war.fight_start_time)) summon(legion, legion.members.at(lord->id));
}
