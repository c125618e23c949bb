#include <algorithm>

#include "Commands.h"
#include "Family/FamilyTypes.h"
#include "Items.h"
#include "Legions.h"
#include "Mail.h"
#include "Missions.h"
#include "Pool.h"
#include "Tables.h"
#include "Tier.h"
#include "proto/Group1.pb.h"

namespace {

enum ErrorCode {
    kGone = 1,  // the other one, or the legion
    kNameTaken = 10013,
    kNotYet = 10712,
    kHasLegion = 11117,
    kNoLegion = 12201,
    kNoPower = 12202,
    kFull = 12203,
    kUnqualified = 12204,
    kPostFull = 12206,
    kNoMoreToday = 12207,
    kIsElsewhere = 12208,
    kTaken = 12209
};
enum Post {
    kLeader = 1,
    kMember = 5
};

LegionMember& selfOf(Peer& peer) { return legionOf(peer)->members.at(peer.role().id); }

// ---------------------------------------------------------------- which legion, and how it stands

// Players were there last while they played.
const RoleRule membership(sendMembership, [](Peer& peer) {
    if (legionOf(peer)) selfOf(peer).lastSeen = now();
});
const Rule<msg::msgc12109> which([](Peer& peer, const msg::msgc12109&) { sendMembership(peer); });

template <class Out>
void describe(const LegionState& legion, Out& out) {
    out.set_group_id(legion.id);
    out.set_level(legion.level());
    int64_t score = 0;
    for (const auto& [id, member] : legion.members) score += member.score;
    out.set_jifen(score);
    out.set_member_num(static_cast<int>(legion.members.size()));
    for (const auto& [type, value] : legion.conditions) {
        out.add_condition_type(type);
        out.add_condition_value(value);
    }
    out.set_group_name(legion.name);
}

void describeRequest(const Lord& lord, msg::msggrouprequest& out) {
    out.set_id(lord.id);
    out.set_name(lord.name);
    out.set_level(lord.level);
    out.set_icon(lord.icon);
    out.set_rank_level(lord.tier);
}

struct Given {
    int donations = 0;
    std::vector<int> boxes;
    bool hasDividend = false;
};

const Rule<msg::msgc12102> own([](Peer& peer, const msg::msgc12102&) {
    msg::msgs12102 reply;
    LegionState* legion = legionOf(peer);
    if (!legion) return peer.send(reply);
    const Given& given = peer.role().today<Given>();
    reply.set_donation_total_time(given.donations);
    for (const int box : given.boxes) reply.add_donation_reward_record(box);
    msg::msggroup& info = *reply.mutable_group_info();
    describe(*legion, info);
    int64_t power = 0;
    for (const auto& [id, member] : legion->members) {
        ::describe(member, *info.add_member_list());
        power += member.lord.power;
    }
    for (const auto& [id, lord] : legion->requests) describeRequest(lord, *info.add_request_list());
    info.set_desc(legion->declaration);
    info.set_auto_join(legion->takesAtOnce);
    info.set_money(legion->funds);
    info.set_loong(legion->loong);
    info.set_all_power(power);
    info.set_junwei(legion->prestige);
    info.set_rating(legion->grade);
    info.set_donation_score(legion->todaysScore());
    peer.send(reply);
});

const Rule<msg::msgc12119> buildings([](Peer& peer, const msg::msgc12119&) {
    const LegionState* legion = legionOf(peer);
    if (!legion) return refuse<msg::msgs12119>(peer, kNoLegion);
    msg::msgs12119 reply;
    for (const auto& [type, building] : legion->buildings) *reply.add_building_list() = building;
    peer.send(reply);
});

// ---------------------------------------------------------------- the way into one

const Rule<msg::msgc12100> page([](Peer& peer, const msg::msgc12100& request) {
    std::vector<const LegionState*> all;
    for (const auto& [id, legion] : allLegions()) all.push_back(&legion);
    std::ranges::stable_sort(all, std::greater(), [](const LegionState* legion) { return legion->level(); });
    msg::msgs12100 reply;
    for (int place = std::max(request.start(), 1); place <= std::min<int>(request.end_index(), all.size()); ++place)
        describe(*all[place - 1], *reply.add_group_list());
    for (const LegionState* legion : all) {
        if (legion->requests.contains(peer.role().id)) reply.add_request_id_list(legion->id);
    }
    peer.send(reply);
});

int whyNot(const LegionState& legion, const Lord& lord) {
    const auto value = [&](int condition) {
        const auto found = legion.conditions.find(condition);
        return found == legion.conditions.end() ? 0 : found->second;
    };
    if (lord.level < value(1) || lord.tier < value(2)) return kUnqualified;
    return static_cast<int>(legion.members.size()) >= legion.mostMembers() ? kFull : 0;
}

void enter(LegionState& legion, const Lord& lord) {
    for (auto& [id, other] : allLegions()) other.requests.erase(lord.id);
    join(legion, lord);
}

// Where somebody plays the leader, he decides; the others think about it for a moment.
const Rule<msg::msgc12103> applying([](Peer& peer, const msg::msgc12103& request) {
    constexpr double kThinking = 5;
    const auto found = allLegions().find(request.group_id());
    if (found == allLegions().end()) return refuse<msg::msgs12103>(peer, kGone);
    LegionState& legion = found->second;
    const Lord self = lordOf(peer);
    if (legionOf(peer)) return refuse<msg::msgs12103>(peer, kHasLegion);
    if (const int error = whyNot(legion, self)) return refuse<msg::msgs12103>(peer, error);
    msg::msgs12103 reply;
    reply.set_group_id(legion.id);
    peer.send(reply);
    if (legion.takesAtOnce) return enter(legion, self);
    legion.requests[self.id] = self;
    const bool isPlayers = std::ranges::any_of(
        legion.members, [](const auto& one) { return one.second.post == kLeader && !findLord(one.first); });
    if (isPlayers) return;
    after(peer, kThinking, [id = legion.id](Peer& player) {
        const auto there = allLegions().find(id);
        const bool isWaiting = there != allLegions().end() && there->second.requests.contains(player.role().id);
        if (isWaiting && !legionOf(player)) enter(there->second, lordOf(player));
    });
});

const Rule<msg::msgc12104> withdrawing([](Peer& peer, const msg::msgc12104& request) {
    if (const auto found = allLegions().find(request.group_id()); found != allLegions().end())
        found->second.requests.erase(peer.role().id);
    msg::msgs12104 reply;
    reply.set_group_id(request.group_id());
    peer.send(reply);
});

const Rule<msg::msgc12112> joining([](Peer& peer, const msg::msgc12112&) {
    if (legionOf(peer)) return refuse<msg::msgs12112>(peer, kHasLegion);
    const Lord self = lordOf(peer);
    for (auto& [id, legion] : allLegions()) {
        if (!legion.takesAtOnce || whyNot(legion, self)) continue;
        msg::msgs12112 reply;
        reply.set_group_id(id);
        peer.send(reply);
        return enter(legion, self);
    }
    refuse<msg::msgs12112>(peer, kGone);
});

bool isNameTaken(const std::string& name) {
    return std::ranges::any_of(allLegions(), [&](const auto& one) { return one.second.name == name; });
}

const Rule<msg::msgc12101> founding([](Peer& peer, const msg::msgc12101& request) {
    if (legionOf(peer)) return refuse<msg::msgs12101>(peer, kHasLegion);
    if (isNameTaken(request.name())) return refuse<msg::msgs12101>(peer, kNameTaken);
    if (peer.role().info.total_recharge_num() < kFamilyCreatLimit) return refuse<msg::msgs12101>(peer, kNotYet);
    if (const int error = spend(peer, {{Item::diamond, kFamilyCreatCost}})) return refuse<msg::msgs12101>(peer, error);
    const int64_t id = allLegions().rbegin()->first + 1;
    LegionState& legion = allLegions()[id];
    legion.id = id;
    legion.name = request.name();
    legion.declaration = request.desc();
    for (int type = 1; type <= 4; ++type) {
        legion.buildings[type].set_type(type);
        legion.buildings[type].set_level(1);
    }
    peer.send(msg::msgs12101());
    legion.members[peer.role().id] = {.lord = lordOf(peer), .post = kLeader, .lastSeen = now()};
    sendMembership(peer);
});

// ---------------------------------------------------------------- running it

// Whoever may take in others soon has somebody to decide about; one of them belongs elsewhere by then.
struct NextRequest {
    int64_t time = 0;
};
const RoleRule requests(nullptr, [](Peer& peer) {
    constexpr int64_t kPause = 60;
    constexpr size_t kWaiting = 3;
    if (lacksPower(peer, "agree")) return;
    LegionState& legion = *legionOf(peer);
    int64_t& next = peer.role().state<NextRequest>().time;
    if (now() < next || legion.requests.size() >= kWaiting) return;
    const Lord& loner = *findLoner(static_cast<size_t>(now() / kPause));
    if (!legion.members.contains(loner.id)) legion.requests[loner.id] = loner;
    next = now() + kPause;
});

const Rule<msg::msgc12105> deciding([](Peer& peer, const msg::msgc12105& request) {
    constexpr int kAccepted = 1;
    msg::msgs12105 reply;
    reply.set_request_role_id(request.request_role_id());
    reply.set_agree(request.agree());
    const auto answer = [&](int error) {
        if (error) reply.set_err_code(error);
        peer.send(reply);
    };
    if (const int error = lacksPower(peer, "agree")) return answer(error);
    LegionState& legion = *legionOf(peer);
    const auto found = legion.requests.find(request.request_role_id());
    if (found == legion.requests.end()) return answer(kGone);
    const Lord lord = found->second;
    if (request.agree() != kAccepted) {
        legion.requests.erase(found);
        return answer(0);
    }
    const bool isElsewhere =
        std::ranges::any_of(allLegions(), [&](const auto& one) { return one.second.members.contains(lord.id); });
    if (isElsewhere) return answer(kIsElsewhere);
    if (static_cast<int>(legion.members.size()) >= legion.mostMembers()) return answer(kFull);
    answer(0);
    enter(legion, lord);
});

// The leader's place goes to the next in rank. Without anybody left the legion is gone.
void removeMember(LegionState& legion, int64_t roleId) {
    const bool wasLeader = legion.members.at(roleId).post == kLeader;
    legion.members.erase(roleId);
    if (legion.members.empty()) {
        allLegions().erase(legion.id);
    } else if (wasLeader) {
        std::ranges::min_element(legion.members, {}, [](const auto& one) { return one.second.post; })->second.post =
            kLeader;
    }
}

const Rule<msg::msgc12106> expelling([](Peer& peer, const msg::msgc12106& request) {
    const int64_t target = request.target_id();
    const bool isSelf = target == peer.role().id;
    LegionState* legion = legionOf(peer);
    if (!legion) return refuse<msg::msgs12106>(peer, kNoLegion);
    if (!legion->members.contains(target)) return refuse<msg::msgs12106>(peer, kGone);
    if (!isSelf && (lacksPower(peer, "out") || legion->members.at(target).post <= selfOf(peer).post))
        return refuse<msg::msgs12106>(peer, kNoPower);
    removeMember(*legion, target);
    if (Peer* player = playerOf(target)) sendMembership(*player);
    msg::msgs12106 reply;
    reply.set_target_id(target);
    peer.send(reply);
});

const Rule<msg::msgc12133> dissolving([](Peer& peer, const msg::msgc12133&) {
    if (const int error = lacksPower(peer, "dissolution")) return refuse<msg::msgs12133>(peer, error);
    const auto members = legionOf(peer)->members;
    allLegions().erase(legionOf(peer)->id);
    for (const auto& [id, member] : members) {
        if (Peer* player = playerOf(id)) sendMembership(*player);
    }
    peer.send(msg::msgs12133());
});

const Rule<msg::msgc12107> appointing([](Peer& peer, const msg::msgc12107& request) {
    LegionState* legion = legionOf(peer);
    if (!legion) return refuse<msg::msgs12107>(peer, kNoLegion);
    const auto target = legion->members.find(request.target_id());
    if (target == legion->members.end()) return refuse<msg::msgs12107>(peer, kGone);
    LegionMember& self = selfOf(peer);
    const auto posts = rowOf("FamilyPowerConfig", "level", self.post)["appoint"];
    const bool isAllowed = std::find(posts.begin(), posts.end(), request.title()) != posts.end();
    if (!isAllowed || target->second.post <= self.post) return refuse<msg::msgs12107>(peer, kNoPower);
    const auto limits = rowOf("FamilyLevelConfig", "level", legion->level())["title_limit"];
    const auto holders =
        std::ranges::count_if(legion->members, [&](const auto& one) { return one.second.post == request.title(); });
    if (request.title() != kLeader && request.title() < kMember && holders >= limits[request.title() - 1][1])
        return refuse<msg::msgs12107>(peer, kPostFull);
    if (request.title() == kLeader) self.post = kMember;
    target->second.post = request.title();
    tellMember(*legion, target->first);
    msg::msgs12107 reply;
    reply.set_target_id(request.target_id());
    reply.set_title(request.title());
    peer.send(reply);
});

const Rule<msg::msgc12108> settling([](Peer& peer, const msg::msgc12108& request) {
    LegionState* legion = legionOf(peer);
    if (!legion) return refuse<msg::msgs12108>(peer, kNoLegion);
    std::map<int, int> conditions;
    for (int i = 0; i < std::min(request.condition_type_size(), request.condition_value_size()); ++i)
        conditions[request.condition_type(i)] = request.condition_value(i);
    const bool takesAtOnce = request.auto_() == 1;
    if (request.desc() != legion->declaration) {
        if (const int error = lacksPower(peer, "change_declaration")) return refuse<msg::msgs12108>(peer, error);
    }
    if (conditions != legion->conditions || takesAtOnce != legion->takesAtOnce) {
        if (const int error = lacksPower(peer, "agree")) return refuse<msg::msgs12108>(peer, error);
    }
    legion->conditions = conditions;
    legion->takesAtOnce = takesAtOnce;
    if (!request.desc().empty()) legion->declaration = request.desc();
    msg::msgs12108 reply;
    *reply.mutable_condition_type() = request.condition_type();
    *reply.mutable_condition_value() = request.condition_value();
    reply.set_auto_(request.auto_());
    reply.set_desc(request.desc());
    peer.send(reply);
});

const Rule renaming([](Peer& peer, const msg::msgc12110& request, msg::msgs12110&) {
    refuseIf(lacksPower(peer, "change_name"));
    if (isNameTaken(request.name())) refuse(kNameTaken);
    refuseIf(spend(peer, {{Item::diamond, kFamilyRenameCost}}));
    legionOf(peer)->name = request.name();
});

const Rule<msg::msgc12111> raising([](Peer& peer, const msg::msgc12111&) {
    if (const int error = lacksPower(peer, "level_up")) return refuse<msg::msgs12111>(peer, error);
    msg::msggroupbuild& hall = legionOf(peer)->buildings[1];
    if (hall.level() >= static_cast<int>(rowsOf("FamilyLevelConfig").size()))
        return refuse<msg::msgs12111>(peer, kNotYet);
    hall.set_level(hall.level() + 1);
    peer.send(msg::msgs12111());
});

const Rule<msg::msgc12126> writing([](Peer& peer, const msg::msgc12126& request) {
    if (const int error = lacksPower(peer, "sendmail")) return refuse<msg::msgs12126>(peer, error);
    for (const auto& [id, member] : legionOf(peer)->members) {
        if (Peer* player = playerOf(id)) sendMail(*player, request.title(), request.content());
    }
    peer.send(msg::msgs12126());
});

const Rule<msg::msgc12132> succeeding([](Peer& peer, const msg::msgc12132&) {
    LegionState* legion = legionOf(peer);
    if (!legion) return refuse<msg::msgs12132>(peer, kNoLegion);
    const auto leader =
        std::ranges::find_if(legion->members, [](const auto& one) { return one.second.post == kLeader; });
    const int64_t away = playerOf(leader->first) || leader->second.isHere ? 0 : now() - leader->second.lastSeen;
    if (away <= kFamilyHeadOfflineTime || (away <= kFamilyHeadOfflineTime2 && lacksPower(peer, "successor")))
        return refuse<msg::msgs12132>(peer, kNoPower);
    leader->second.post = kMember;
    selfOf(peer).post = kLeader;
    tellMember(*legion, leader->first);
    tellMember(*legion, peer.role().id);
    peer.send(msg::msgs12132());
});

// ---------------------------------------------------------------- giving and taking

const Rule<msg::msgc12118> donating([](Peer& peer, const msg::msgc12118& request) {
    LegionState* legion = legionOf(peer);
    if (!legion) return refuse<msg::msgs12118>(peer, kNoLegion);
    const auto row = rowOf("ContributeConfig", "id", request.type());
    int& donations = peer.role().today<Given>().donations;
    if (row.is_null() || donations >= kFamilyDonateTimes) return refuse<msg::msgs12118>(peer, kNoMoreToday);
    if (const int error = spend(peer, row["upcost"])) return refuse<msg::msgs12118>(peer, error);
    const int contribution = row["contribution"];
    constexpr int kChamber = 3, kFactor = 1007;
    const double factor = std::max(legion->prerogativeOf(kChamber, kFactor), 1.0);
    legion->funds += std::lround(row["funds"].get<double>() * factor);
    legion->donationScore = legion->todaysScore() + row["score"].get<int>();
    selfOf(peer).contribution += contribution;
    msg::msgs12118 reply;
    reply.set_type(request.type());
    reply.set_total_time(++donations);
    reply.set_add_donation_score(row["score"]);
    peer.send(reply);
    giveItems(peer, {{kFamilyContribution, contribution}});
    countMission(peer, Deed::kDonated);
});

const Rule<msg::msgc12153> box([](Peer& peer, const msg::msgc12153& request) {
    LegionState* legion = legionOf(peer);
    if (!legion) return refuse<msg::msgs12153>(peer, kNoLegion);
    const auto row = rowOf("ContributeBoxConfig", "id", request.box_id());
    Given& given = peer.role().today<Given>();
    if (std::ranges::find(given.boxes, request.box_id()) != given.boxes.end())
        return refuse<msg::msgs12153>(peer, kTaken);
    if (row.is_null() || given.donations < row["frequency"] || legion->todaysScore() < row["score"])
        return refuse<msg::msgs12153>(peer, kNotYet);
    given.boxes.push_back(request.box_id());
    const ItemCounts items = row["reward"];
    giveItems(peer, items);
    msg::msgs12153 reply;
    ::describe(items, *reply.mutable_reward_list());
    for (const int taken : given.boxes) reply.add_donation_reward_record(taken);
    peer.send(reply);
});

const Rule<msg::msgc12130> dividendState([](Peer& peer, const msg::msgc12130&) {
    msg::msgs12130 reply;
    reply.set_is_reward(peer.role().today<Given>().hasDividend);
    peer.send(reply);
});

const Rule<msg::msgc12127> dividend([](Peer& peer, const msg::msgc12127&) {
    const LegionState* legion = legionOf(peer);
    if (!legion) return refuse<msg::msgs12127>(peer, kNoLegion);
    const auto row = rowOf("LegionShareConfig", "level", legion->level() * 100 + selfOf(peer).post);
    if (row.is_null() || legion->buildings.at(1).state() != 0) return refuse<msg::msgs12127>(peer, kNotYet);
    if (std::exchange(peer.role().today<Given>().hasDividend, true)) return refuse<msg::msgs12127>(peer, kTaken);
    peer.send(msg::msgs12127());
    giveItems(peer, row["office"]);
});

// ---------------------------------------------------------------- commands

// A post in the lord's legion; without one he first joins the legion that takes everybody.
const Command post("post", [](Peer& peer, int title) {
    if (!legionOf(peer)) enter(allLegions().at(1), lordOf(peer));
    LegionState& legion = *legionOf(peer);
    for (auto& [id, member] : legion.members) {
        if (title < kMember && member.post == title) member.post = kMember;
    }
    selfOf(peer).post = std::clamp<int>(title, kLeader, kMember);
    tellMember(legion, peer.role().id);
});

}  // namespace
