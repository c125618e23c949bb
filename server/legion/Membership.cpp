/*
 * Handles what players do with their legions: browsing, applying, founding, managing, leaving,
 * donating and taking rewards. The rules refuse a bad request before they change the legion, which
 * all members share. Apart from founders, lords come in through enter(), which withdraws their
 * other requests, adds them and counts the mission; they go through removeMember() or when the
 * legion is dissolved. The role rules run again and again for each player. They compare the legion
 * with what his client was last told and push the differences, and they also play the part of
 * computer-controlled leaders and applicants.
 */
#include <algorithm>

#include "Commands.h"
#include "Tables.h"
#include "Util/FindIn.h"
#include "Util/ServerDate.h"
#include "Util/TextCheck.h"
#include "account/Login.h"
#include "activities/Missions.h"
#include "activities/Unclaimed.h"
#include "contests/Tier.h"
#include "items/Items.h"
#include "items/Pool.h"
#include "legion/Legions.h"
#include "proto/Group1.pb.h"
#include "social/Chat.h"
#include "social/Mail.h"
#include "social/Talk.h"

namespace {

using namespace LegionError;
using namespace LegionPost;

// The player must be in a legion, since the result of legionOf() isn't checked for null. The
// callers make sure of it with ownLegion(), checkPower() or a test of their own.
LegionMember& memberOf(Peer& peer) { return legionOf(peer)->members.at(peer.role().id); }

// ---------------------------------------------------------------- information about the legion

// Which members were online when the client was last informed.
struct OnlineMembers {
    std::map<int64_t, bool> online;
};

// Updates the player's data as a member every second, and tells the legion if his name or level has changed. Also tells
// him when another member goes online or offline.
const RoleRule membership(sendMembership, [](Peer& peer) {
    const LegionState* legion = legionOf(peer);
    if (!legion) return;
    memberOf(peer).lastSeen = now();
    const Lord self = lordOf(peer);
    // exchange() stores the new values and returns the old ones, so sendMember() already reads the
    // new ones from the legion.
    if (std::exchange(memberOf(peer).lord, self) != self) sendMember(*legion, self.id);
    for (const auto& [id, member] : legion->members) {
        const bool isHere = isOnline(id);
        const auto [told, isNew] = peer.role().state<OnlineMembers>().online.try_emplace(id, isHere);
        // A member who is seen for the first time is only recorded, without a message. After that,
        // a change from false to true or back sends one message, because exchange() has stored the
        // new state by then.
        if (isNew || std::exchange(told->second, isHere) == isHere) continue;
        msg::msgs12113 push;
        ::describe(member, *push.mutable_member());
        peer.send(push);
    }
});
const Rule which([](Peer& peer, const msg::msgc12109&) { sendMembership(peer); });

template <class Out>
void describe(const LegionState& legion, Out& out) {
    out.set_group_id(legion.id);
    out.set_level(legion.level());
    out.set_jifen(legion.score());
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
    SAVED_AS("Given", donations, boxes, hasDividend);
};

// The legion as all members see it, without their list.
msg::msggroup describeToMembers(const LegionState& legion) {
    msg::msggroup info;
    describe(legion, info);
    for (const auto& [id, lord] : legion.requests) describeRequest(currentLord(lord), *info.add_request_list());
    info.set_desc(legion.declaration);
    info.set_auto_join(legion.takesAtOnce);
    info.set_money(legion.funds);
    info.set_loong(legion.loong);
    info.set_junwei(legion.prestige);
    info.set_rating(legion.grade);
    info.set_donation_score(legion.donationScore);
    return info;
}

// The result of describeToMembers() that the client has last received.
struct KnownLegion {
    std::string info;
};

void describeOwn(Peer& peer, msg::msgs12102& reply) {
    const LegionState* legion = legionOf(peer);
    if (!legion) return;
    const Given& given = peer.role().today<Given>();
    reply.set_donation_total_time(given.donations);
    for (const int box : given.boxes) reply.add_donation_reward_record(box);
    msg::msggroup& info = *reply.mutable_group_info();
    info = describeToMembers(*legion);
    // Must come before the member list and the power are added. The rule `changes` compares this
    // text with a fresh describeToMembers(), which has neither, so a later copy would never match
    // and the legion would be sent on every run.
    peer.role().state<KnownLegion>().info = info.SerializeAsString();
    for (const auto& [id, member] : legion->members) ::describe(member, *info.add_member_list());
    info.set_all_power(legion->power());
}
const Rule own([](Peer& peer, const msg::msgc12102&, msg::msgs12102& reply) { describeOwn(peer, reply); });

// Sends the legion again when another member has changed it, for example refused an application.
const RoleRule changes(nullptr, [](Peer& peer) {
    const LegionState* legion = legionOf(peer);
    const std::string& known = peer.role().state<KnownLegion>().info;
    // Sends nothing until the client has loaded its legion once. The text stays after the player
    // leaves, so it differs from that of his next legion, which is then sent without a request.
    // describeOwn() stores the new text, so a change goes out once.
    if (!legion || known.empty() || describeToMembers(*legion).SerializeAsString() == known) return;
    msg::msgs12102 push;
    describeOwn(peer, push);
    peer.send(push);
});

const Rule buildings([](Peer& peer, const msg::msgc12119&, msg::msgs12119& reply) {
    const LegionState& legion = ownLegion(peer);
    for (const auto& [type, building] : legion.buildings) *reply.add_building_list() = building;
});

// ---------------------------------------------------------------- joining a legion

const Rule page([](Peer& peer, const msg::msgc12100& request, msg::msgs12100& reply) {
    std::vector<const LegionState*> all;
    for (const auto& [id, legion] : allLegions()) all.push_back(&legion);
    std::ranges::stable_sort(all, std::greater(), &LegionState::score);
    // Places start at 1 and include both ends: 1 to 10 gives all[0] to all[9]. A start below 1
    // becomes 1, an end beyond the last legion is cut, and a start after the end gives an empty
    // list.
    for (int place = std::max(request.start(), 1); place <= std::min<int64_t>(request.end_index(), std::ssize(all));
         ++place)
        describe(*all[place - 1], *reply.add_group_list());
    for (const LegionState* legion : all) {
        if (legion->requests.contains(peer.role().id)) reply.add_request_id_list(legion->id);
    }
});

// These are the requests for founding a legion, applying to one and joining one at once. Browsing
// the list stays possible below this level.
const LevelRequirement opening([] { return argOf("join_group_level"); }, {12101, 12103, 12112});

struct LastLegion {
    int64_t id = 0;
    SAVED_AS("LastLegion", id);
};
void countJoining(Peer& peer) {
    const LegionState* legion = legionOf(peer);
    const int64_t id = legion ? legion->id : 0;
    // Stores the current legion even if it is 0. A change from 0 to 3 counts, 3 to 3 and 3 to 0
    // don't. Returning to the same legion counts again once a call has noticed the absence in
    // between.
    if (std::exchange(peer.role().state<LastLegion>().id, id) != id && id != 0)
        countMission(peer, ProgressType::kLegionJoined);
}
const RoleRule joined(nullptr, countJoining);  // counts every way of joining, also while the player was offline

void withdrawAll(int64_t roleId) {
    for (auto& [id, legion] : allLegions()) legion.requests.erase(roleId);
}

// The caller must have checked that the lord is in no legion and that there is room for him. His
// requests are withdrawn everywhere, so that no other legion can accept him later. If he is
// offline, the rule `joined` counts the mission when it next runs for him.
void enter(LegionState& legion, const Lord& lord) {
    withdrawAll(lord.id);
    join(legion, lord);
    if (Peer* player = playerOf(lord.id)) countJoining(*player);
}

// Stores the request until an officer decides about it, and informs the legion in its chat.
void addRequest(LegionState& legion, const Lord& lord) {
    if (legion.requests.insert_or_assign(lord.id, lord).second) postLegionNews(legion, lord.name + "申请加入军团。");
}

// If a legion has a computer-controlled leader, he accepts a player's request after a few seconds. Otherwise a player
// with the right post decides.
struct Application {
    int64_t time = 0;  // time of the last request; 0 once the computer-controlled leaders have decided
    SAVED_AS("Application", time);
};
const RoleRule answer(nullptr, [](Peer& peer) {
    constexpr int64_t kThinking = 5;
    int64_t& time = peer.role().state<Application>().time;
    if (time == 0 || now() < time + kThinking) return;
    // Cleared before the search, so the leaders decide once per application. A request to a full
    // legion or to one that a player leads stays there for its officers. The first suitable legion
    // by id wins, and enter() withdraws the other requests.
    time = 0;
    const Lord self = lordOf(peer);
    for (auto& [id, legion] : allLegions()) {
        if (!legion.requests.contains(self.id) || !computerLeaderOf(legion) || isFull(legion)) continue;
        return enter(legion, self);
    }
});

const Rule applying([](Peer& peer, const msg::msgc12103& request) {
    const auto found = allLegions().find(request.group_id());
    if (found == allLegions().end()) refuse(kGone);
    LegionState& legion = found->second;
    const Lord self = lordOf(peer);
    if (legionOf(peer)) refuse(kHasLegion);
    refuseIf(checkJoin(legion, self));
    msg::msgs12103 reply;
    reply.set_group_id(legion.id);
    // This must happen before the reply. Otherwise the client confirms a request instead of welcoming the player.
    if (legion.takesAtOnce) enter(legion, self);
    peer.send(reply);
    if (legion.takesAtOnce) return;
    addRequest(legion, self);
    // A further application restarts the wait for all open requests. After applications at 100 and
    // 103 seconds, the leaders decide at 108.
    peer.role().state<Application>().time = now();
});

const Rule withdrawing([](Peer& peer, const msg::msgc12104& request, msg::msgs12104&) {
    if (const auto found = allLegions().find(request.group_id()); found != allLegions().end())
        found->second.requests.erase(peer.role().id);
});

const Rule joining([](Peer& peer, const msg::msgc12112&) {
    if (legionOf(peer)) refuse(kHasLegion);
    const Lord self = lordOf(peer);
    LegionState* best = nullptr;
    for (auto& [id, legion] : allLegions()) {
        const bool takesHim = legion.takesAtOnce && checkJoin(legion, self) == 0;
        // checkJoin() has covered the conditions and the room, so enter() can follow without
        // another test. On equal scores the legion with the lower id stays.
        if (takesHim && (!best || legion.score() > best->score())) best = &legion;
    }
    if (!best) refuse(kGone);
    msg::msgs12112 reply;
    reply.set_group_id(best->id);
    peer.send(reply);
    enter(*best, self);
});

void checkLegionName(const std::string& name) {
    if (findNameFault(name) != TextFault::kNone) refuse(kNameRefused);
    if (std::ranges::any_of(allLegions(), [&](const auto& one) { return one.second.name == name; })) refuse(kNameTaken);
}
void checkText(const std::string& text) {
    if (!text.empty() && findDescriptionFault(text) != TextFault::kNone) refuse(kNameRefused);
}

// Ids of dissolved legions are never used again, because wars and pledges still contain them.
struct Foundings {
    int64_t last = 0;  // id of the last founded legion; 0: none yet
    SAVED_AS("Foundings", last);
};
int64_t nextLegionId() {
    int64_t& last = World::instance().states.get<Foundings>().last;
    // The highest id of the three sources, plus 1. If the start table ends with 20 and nothing has
    // been founded, the result is 21. If legion 21 is dissolved, it is gone from the map, but
    // `last` still holds 21, so the next one gets 22.
    last = std::max({last, firstLegions().back().id, allLegions().rbegin()->first}) + 1;
    return last;
}

const Rule founding([](Peer& peer, const msg::msgc12101& request) {
    if (legionOf(peer)) refuse(kHasLegion);
    checkLegionName(request.name());
    checkText(request.desc());
    if (peer.role().info.total_recharge_num() < kFamilyCreatLimit) refuse(kConditionNotMet);
    // Paying is the last step that can refuse, so a rejected name or text costs nothing.
    refuseIf(spend(peer, {{Item::diamond, kFamilyCreatCost}}));
    const int64_t id = nextLegionId();
    LegionState& legion = allLegions()[id];
    legion.id = id;
    legion.name = request.name();
    legion.declaration = request.desc();
    // All four buildings must exist from the start, because level() and prerogativeOf() read them
    // with at(), which throws if one is missing.
    for (int type = 1; type <= 4; ++type) {
        legion.buildings[type].set_type(type);
        legion.buildings[type].set_level(1);
    }
    peer.send(msg::msgs12101());
    withdrawAll(peer.role().id);
    // Bypasses join(), which would make the founder an ordinary member and announce him to
    // himself. The rule `joined` counts the mission later.
    legion.members[peer.role().id] = {.lord = lordOf(peer), .post = kLeader, .lastSeen = now()};
    sendMembership(peer);
});

// ---------------------------------------------------------------- managing the legion

// If a player can accept new members, computer-controlled lords ask to join his legion from time to time. If the legion
// accepts lords without a decision, they join immediately. After a decision of the player, they wait for at least a
// minute, unless he calls for new members in the chat.
constexpr int64_t kRequestPause = 60;
const RoleRule requests(nullptr, [](Peer& peer) {
    constexpr int64_t kUntilNextMember = 600, kOffended = 14 * kDaySeconds;
    constexpr size_t kWaiting = 3;
    if (checkPower(peer, &FamilyPowerConfig::agree)) return;
    LegionState& legion = *legionOf(peer);
    if (now() < legion.nextRequest || (!legion.takesAtOnce && legion.requests.size() >= kWaiting)) return;
    // The first candidate moves on by one each minute, so that it isn't always the same lord who
    // asks: at 6000 seconds the search begins with number 100, at 6060 with 101. It ends with the
    // first lord who fits.
    const auto first = static_cast<size_t>(now() / kRequestPause);
    for (size_t number = first; number < first + kLordsWithoutLegion; ++number) {
        const Lord& loner = *findLordWithoutLegion(number);
        if (legionOf(loner.id) || legion.requests.contains(loner.id) || checkJoin(legion, loner) != 0) continue;
        // A lord whom this legion has refused or expelled stays away from it for 14 days, but may
        // still ask others.
        if (now() < valueIn(legion.sentAway, loner.id) + kOffended) continue;
        legion.takesAtOnce ? enter(legion, loner) : addRequest(legion, loner);
        break;
    }
    // Also set if no lord was found, so that the search isn't repeated on every run.
    legion.nextRequest = now() + (legion.takesAtOnce ? kUntilNextMember : kRequestPause);
});

const Rule deciding([](Peer& peer, const msg::msgc12105& request) {
    constexpr int kAccepted = 1;
    refuseIf(checkPower(peer, &FamilyPowerConfig::agree));
    LegionState& legion = ownLegion(peer);
    const auto found = legion.requests.find(request.request_role_id());
    if (found == legion.requests.end()) refuse(kGone);
    // A copy, because enter() erases the request while it still needs the lord. The conditions for
    // joining aren't checked again, so an officer can accept a lord who no longer meets them.
    const Lord lord = currentLord(found->second);
    const bool isAccepted = request.agree() == kAccepted;
    const bool isElsewhere = isAccepted && legionOf(lord.id);
    if (isAccepted && !isElsewhere && isFull(legion)) refuse(kFull);
    // Extends the pause but never shortens it. At 1000 seconds, a next request due at 1030 moves
    // to 1060, while one due at 1500 stays.
    legion.nextRequest = std::max(legion.nextRequest, now() + kRequestPause);
    msg::msgs12105 reply;
    reply.set_request_role_id(lord.id);
    reply.set_agree(request.agree());
    if (isElsewhere) reply.set_err_code(kIsElsewhere);
    peer.send(reply);
    if (isAccepted && !isElsewhere) return enter(legion, lord);
    if (isAccepted) return;
    legion.requests.erase(found);
    legion.sentAway[lord.id] = now();
    sendMail(lord.id, "入团申请", legion.name + "谢绝了您的入团申请。");
});

// Gives a member a post and informs all members.
void setPost(LegionState& legion, int64_t roleId, int post) {
    legion.members.at(roleId).post = post;
    sendMember(legion, roleId);
}

// If the leader leaves, the member with the highest post becomes the leader. Among equal posts, players come before
// computer-controlled lords, and then the highest contribution counts. A legion without members is deleted.
void removeMember(LegionState& legion, int64_t roleId) {
    // A copy, because the post and the name are still needed after the member is erased.
    const LegionMember former = legion.members.at(roleId);
    legion.members.erase(roleId);
    if (legion.members.empty()) {
        // Ends the life of `legion`. Neither this function nor its caller may use the reference
        // after this.
        allLegions().erase(legion.id);
    } else if (former.post == kLeader) {
        // The smallest tuple wins, compared from left to right. A computer-controlled lord with
        // post 2 and 900 contribution gives (2, true, -900), a player with post 2 and 100 gives
        // (2, false, -100). The player comes first, because false is less than true.
        const auto turnOf = [](const auto& one) {
            const auto& [id, member] = one;
            return std::tuple(member.post, findComputerLord(id) != nullptr, -member.contribution);
        };
        const LegionMember& next = std::ranges::min_element(legion.members, {}, turnOf)->second;
        setPost(legion, next.lord.id, kLeader);
        postLegionNews(legion, next.lord.name + "继任军团长。");
    } else {
        postLegionNews(legion, former.lord.name + "离开了军团。");
    }
}

const Rule expelling([](Peer& peer, const msg::msgc12106& request, msg::msgs12106&) {
    const int64_t target = request.target_id();
    const bool isSelf = target == peer.role().id;
    LegionState& legion = ownLegion(peer);
    if (!legion.members.contains(target)) refuse(kGone);
    // Lower numbers are higher posts. An officer with post 2 can expel posts 3 to 5, but not
    // another 2. Leaving on one's own needs no power.
    if (!isSelf && (checkPower(peer, &FamilyPowerConfig::out) || legion.members.at(target).post <= memberOf(peer).post))
        refuse(kNoPower);
    if (!isSelf) {
        legion.sentAway[target] = now();
        sendMail(target, "军团除名", legion.name + "已将您除名。");
    }
    removeMember(legion, target);
    if (Peer* player = playerOf(target)) sendMembership(*player);
});

const Rule dissolving([](Peer& peer, const msg::msgc12133&, msg::msgs12133&) {
    refuseIf(checkPower(peer, &FamilyPowerConfig::dissolution));
    // extract() takes the legion out of the map but keeps its data. The members are thus already
    // without a legion when sendMembership() looks for it, and their names and the legion's are
    // still there for the mails.
    const LegionState ended = std::move(allLegions().extract(legionOf(peer)->id).mapped());
    for (const auto& [id, member] : ended.members) {
        if (Peer* player = playerOf(id)) sendMembership(*player);
        if (id != peer.role().id) sendMail(id, "军团解散", ended.name + "已经解散。");
    }
});

const Rule appointing([](Peer& peer, const msg::msgc12107& request, msg::msgs12107&) {
    LegionState& legion = ownLegion(peer);
    const auto target = legion.members.find(request.target_id());
    if (target == legion.members.end()) refuse(kNoMember);
    LegionMember& self = memberOf(peer);
    const auto& posts = FamilyPowerConfig::find(self.post)->appoint;
    const bool isAllowed = std::find(posts.begin(), posts.end(), request.title()) != posts.end();
    // The comparison also keeps an officer from appointing himself, since his post equals his own.
    if (!isAllowed || target->second.post <= self.post) refuse(kNoPower);
    const auto& limits = FamilyLevelConfig::of(legion.level()).title_limit;
    const auto holders =
        std::ranges::count_if(legion.members, [&](const auto& one) { return one.second.post == request.title(); });
    // The limit of a post is in entry title - 1, so post 3 reads limits[2]. With a limit of 2, one
    // holder leaves room for another and two don't. The leader's post needs no limit, because the
    // old leader steps down below.
    if (request.title() != kLeader && request.title() < kMember && holders >= limits[request.title() - 1].second)
        refuse(kPostFull);
    if (request.title() == kLeader) setPost(legion, self.lord.id, kMember);
    setPost(legion, target->first, request.title());
});

const Rule settling([](Peer& peer, const msg::msgc12108& request, msg::msgs12108&) {
    checkText(request.desc());
    LegionState& legion = ownLegion(peer);
    std::map<int, int> conditions;
    // The two lists belong together by position. Surplus entries of the longer one are ignored,
    // and if a type occurs twice, its last value counts.
    for (int i = 0; i < std::min(request.condition_type_size(), request.condition_value_size()); ++i)
        conditions[request.condition_type(i)] = request.condition_value(i);
    constexpr int kLevel = 1, kTier = 2;
    if (std::ranges::any_of(conditions, [](const auto& one) { return one.first < kLevel || one.first > kTier; }))
        refuse(kUnqualified);
    const bool takesAtOnce = request.auto_() == 1;
    const bool isNewText = !request.desc().empty() && request.desc() != legion.declaration;
    const bool hasNewConditions = conditions != legion.conditions || takesAtOnce != legion.takesAtOnce;
    // Both powers are checked before anything is stored, so a refused request changes nothing. An
    // unchanged part needs no power.
    if (isNewText) refuseIf(checkPower(peer, &FamilyPowerConfig::change_declaration));
    if (hasNewConditions) refuseIf(checkPower(peer, &FamilyPowerConfig::agree));
    legion.conditions = conditions;
    legion.takesAtOnce = takesAtOnce;
    if (isNewText) legion.declaration = request.desc();
    // The request contains both the text and the conditions. The news makes all clients load them again. Otherwise the
    // next officer would send back the old ones.
    if (isNewText) postLegionNews(legion, lordOf(peer).name + "修改了军团宣言。");
    if (hasNewConditions) postLegionNews(legion, lordOf(peer).name + "修改了入团条件。");
    if (!takesAtOnce) return;
    // Loops over a copy, because enter() erases requests from the original. Once the legion is
    // full, checkJoin() fails for the rest, and their requests stay for an officer.
    for (const auto& [id, lord] : std::map(legion.requests)) {
        if (!legionOf(id) && checkJoin(legion, lord) == 0) enter(legion, lord);
    }
});

const Rule renaming([](Peer& peer, const msg::msgc12110& request, msg::msgs12110&) {
    refuseIf(checkPower(peer, &FamilyPowerConfig::change_name));
    checkLegionName(request.name());
    refuseIf(spend(peer, {{Item::diamond, kFamilyRenameCost}}));
    LegionState& legion = *legionOf(peer);
    legion.name = request.name();
    postLegionNews(legion, "本军团更名为" + legion.name + "。");
});

const Rule writing([](Peer& peer, const msg::msgc12126& request, msg::msgs12126&) {
    refuseIf(checkPower(peer, &FamilyPowerConfig::sendmail));
    if (findNameFault(request.title()) != TextFault::kNone) refuse(kNameRefused);
    checkText(request.content());
    for (const auto& [id, member] : legionOf(peer)->members)
        sendMail(id, request.title(), request.content(), memberOf(peer));
});

const Rule succeeding([](Peer& peer, const msg::msgc12132&, msg::msgs12132&) {
    LegionState& legion = ownLegion(peer);
    const auto leader =
        std::ranges::find_if(legion.members, [](const auto& one) { return one.second.post == kLeader; });
    if (leader == legion.members.end()) refuse(kNoPower);  // only possible after a developer's command
    const int64_t away = isOnline(leader->first) ? 0 : now() - leader->second.lastSeen;
    // Up to the first limit nobody can take over, and this includes a leader who is online, whose
    // absence is 0. Up to the second limit it takes the power `successor`, and beyond it any
    // member can do it.
    if (away <= kFamilyHeadOfflineTime ||
        (away <= kFamilyHeadOfflineTime2 && checkPower(peer, &FamilyPowerConfig::successor)))
        refuse(kNoPower);
    setPost(legion, leader->first, kMember);
    setPost(legion, peer.role().id, kLeader);
    sendMail(leader->first, "军团长更替", lordOf(peer).name + "继任军团长。");
});

// ---------------------------------------------------------------- donations and rewards

const Rule donating([](Peer& peer, const msg::msgc12118& request) {
    LegionState& legion = ownLegion(peer);
    const auto row = ContributeConfig::find(request.type());
    int& donations = peer.role().today<Given>().donations;
    if (!row || donations >= kFamilyDonateTimes) refuse(kNoMoreToday);
    refuseIf(spend(peer, row->upcost));
    legion.donate(memberOf(peer), *row);
    msg::msgs12118 reply;
    reply.set_type(request.type());
    reply.set_total_time(++donations);
    reply.set_add_donation_score(row->score);
    peer.send(reply);
    // The same amount counts twice: donate() has added it to his record as a member, and here he
    // gets it as an item.
    giveItems(peer, {{kFamilyContribution, row->contribution}});
    sendMember(legion, peer.role().id);
    countMission(peer, ProgressType::kDonated);
    if (donations == 1) postAsMember(legion, "donated", lordOf(peer).name);
});

ItemCounts takeBox(Peer& peer, Found<ContributeBoxConfig> row) {
    const LegionState& legion = ownLegion(peer);
    Given& given = peer.role().today<Given>();
    // A box needs both the player's own donations and the score of the whole legion today. With a
    // frequency of 2 and a score of 100, two donations aren't enough while the legion is at 90.
    // The box is marked as taken before the reward is returned, so the caller must hand it out.
    if (!row || given.donations < row->frequency || legion.donationScore < row->score) refuse(kNotEarned);
    if (std::ranges::find(given.boxes, row->id) != given.boxes.end()) refuse(kTaken);
    given.boxes.push_back(row->id);
    return row->reward;
}
const Rule box([](Peer& peer, const msg::msgc12153& request, msg::msgs12153& reply) {
    const ItemCounts reward = takeBox(peer, ContributeBoxConfig::find(request.box_id()));
    giveItems(peer, reward);
    ::describe(reward, *reply.mutable_reward_list());
    for (const int taken : peer.role().today<Given>().boxes) reply.add_donation_reward_record(taken);
});
const UnclaimedRule boxes([](Peer& peer, UnclaimedRewards& left) {
    for (const ContributeBoxConfig& row : ContributeBoxConfig::rows())
        left.take("祭祀宝箱", [&] { return takeBox(peer, &row); });
});

const Rule dividendState([](Peer& peer, const msg::msgc12130&, msg::msgs12130& reply) {
    reply.set_is_reward(peer.role().today<Given>().hasDividend);
});

const Rule dividend([](Peer& peer, const msg::msgc12127&) {
    const LegionState& legion = ownLegion(peer);
    const auto row = LegionShareConfig::of(legion.level(), memberOf(peer).post);
    if (!row || legion.buildings.at(1).state() != 0) refuse(kNotEarned);
    // Tests and marks in one step. It comes after the other checks, so that a refusal for unpaid
    // upkeep doesn't use up today's dividend.
    if (std::exchange(peer.role().today<Given>().hasDividend, true)) refuse(kTaken);
    peer.send(msg::msgs12127());
    giveItems(peer, row->office);
});

// ---------------------------------------------------------------- commands for developers

// Gives the lord a post in his legion. If he is in no legion, he first joins the one with id 1.
const Command post("post", [](Peer& peer, int title) {
    if (!legionOf(peer)) enter(allLegions().at(1), lordOf(peer));
    LegionState& legion = *legionOf(peer);
    // Frees the post first: with title 1, the old leader becomes an ordinary member before the
    // lord takes his place.
    for (auto& [id, member] : legion.members) {
        if (title < kMember && member.post == title) setPost(legion, id, kMember);
    }
    setPost(legion, peer.role().id, std::clamp<int>(title, kLeader, kMember));
});

}  // namespace

void answerLegionCall(Peer& peer) {
    // Ends the pause, so the rule `requests` can bring a lord on its next run. If officers decide
    // about requests, its limit on waiting ones still applies.
    if (LegionState* legion = legionOf(peer)) legion->nextRequest = 0;
}
