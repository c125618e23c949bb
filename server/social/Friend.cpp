#include <map>

#include "Tables.h"
#include "Util/FindIn.h"
#include "account/Servers.h"
#include "activities/Missions.h"
#include "contests/MatchTeam.h"
#include "contests/Stars.h"
#include "heroes/Heroes.h"
#include "legion/Legions.h"
#include "proto/Friend.pb.h"
#include "shared/heroes/HeroTables.h"

namespace {

// A player's relation to another lord. `isBlack`: the player has blocked the lord. `isApply`: the lord has requested a
// friendship.
struct Relation {
    bool isFriend = false, isBlack = false, isApply = false;
    // What the client has last received.
    bool isOnline = false;
    std::string info;  // the whole msgfriend
    FIELDS(isFriend, isBlack, isApply);
};
struct Relations {
    std::map<int64_t, Relation> all;
    SAVED_AS("Relations", all);
};

std::map<int64_t, Relation>& relationsOf(Peer& peer) {
    auto& all = peer.role().state<Relations>().all;
    if (all.empty() && !peer.role().isNewcomer)
        all = {{{12, {.isFriend = true}},
                {17, {.isFriend = true}},
                {24, {.isFriend = true}},
                {33, {.isFriend = true, .isBlack = true}},
                {41, {.isApply = true}},
                {52, {.isBlack = true}},
                {57, {.isFriend = true}},
                {58, {.isFriend = true}}}};
    return all;
}

void describe(const Lord& lord, Relation& relation, msg::msgfriend& out) {
    describe(lord, *out.mutable_role());
    out.set_level(lord.level);
    out.set_online(relation.isOnline = isOnline(lord.id));
    out.set_is_friend(relation.isFriend);
    out.set_is_black(relation.isBlack);
    out.set_is_apply(relation.isApply);
    relation.info = out.SerializeAsString();
}

void sendFriends(Peer& peer) {
    msg::msgs10900 all;
    for (auto& [id, relation] : relationsOf(peer)) {
        const std::optional<Lord> lord = findLord(id);
        if (lord && (relation.isFriend || relation.isBlack || relation.isApply))
            describe(*lord, relation, *all.add_friend_list());
    }
    peer.send(all);
}

const Rule list([](Peer& peer, const msg::msgc10900&) { sendFriends(peer); });

// Changes the relation to another lord and sends it to the client.
void relate(Peer& peer, int64_t id, const std::function<void(Relation&)>& change) {
    const std::optional<Lord> lord = findLord(id);
    if (!lord || id == peer.role().id) refuse(kNoSuchLord);
    Relation& relation = relationsOf(peer)[id];
    change(relation);
    msg::msgs10901 push;
    describe(*lord, relation, *push.mutable_friend_info());
    peer.send(push);
}

// Sends the list at login, and after that each friend who comes online, goes offline or has a new name or level.
// Friends who stay offline are left out, because each use of an offline lord slows down the next saving.
const RoleRule friends(sendFriends, [](Peer& peer) {
    for (auto& [id, relation] : relationsOf(peer)) {
        if (!relation.isFriend || (!relation.isOnline && !isOnline(id))) continue;
        const std::optional<Lord> lord = findLord(id);
        if (!lord) continue;
        const std::string before = relation.info;
        msg::msgs10901 push;
        describe(*lord, relation, *push.mutable_friend_info());
        if (relation.info != before) peer.send(push);
    }
});

// If the other lord has requested a friendship before, the two become friends at once. Otherwise a computer-controlled
// lord accepts after a few seconds, and a player gets the request unless he has blocked the sender.
const Rule adding([](Peer& peer, const msg::msgc10902& request) {
    constexpr double kThinking = 3;
    const int64_t id = request.role_id(), own = peer.role().id;
    if (id == own || !findLord(id)) refuse(kNoSuchLord);
    const auto befriend = [](Relation& relation) { relation.isFriend = true, relation.isApply = false; };
    peer.send(msg::msgs10902());
    countMission(peer, ProgressType::kFriendAsked);
    if (relationsOf(peer)[id].isApply) {
        relate(peer, id, befriend);
        asPlayer(id, [&](Peer& other) { relate(other, own, befriend); });
    } else if (findComputerLord(id)) {
        after(peer, kThinking, [=](Peer& player) { relate(player, id, befriend); });
    } else if (!hasBlocked(id, own)) {
        asPlayer(id, [own](Peer& other) { relate(other, own, [](Relation& relation) { relation.isApply = true; }); });
    }
});

const Rule ending([](Peer& peer, const msg::msgc10904& request, msg::msgs10904&) {
    const int64_t id = request.role_id(), own = peer.role().id;
    const auto end = [](Relation& relation) { relation.isFriend = relation.isApply = false; };
    const Relation* before = findIn(relationsOf(peer), id);
    const bool wasFriend = before && before->isFriend;
    relate(peer, id, end);
    if (wasFriend) asPlayer(id, [&](Peer& other) { relate(other, own, end); });
});
const Rule blocking([](Peer& peer, const msg::msgc10910& request, msg::msgs10910&) {
    relate(peer, request.role_id(), [](Relation& relation) { relation.isBlack = true; });
});
const Rule unblocking([](Peer& peer, const msg::msgc10911& request, msg::msgs10911&) {
    relate(peer, request.role_id(), [](Relation& relation) { relation.isBlack = false; });
});

// The card of another lord or of the player himself.
const Rule card([](Peer& peer, const msg::msgc10907& request, msg::msgs10907& reply) {
    const std::optional<Lord> found = findLord(request.role_id());
    if (!found) refuse(kNoSuchLord);
    const Lord& lord = *found;
    msg::msgfrienddetail& detail = *reply.mutable_friend_detail();
    detail.set_id(lord.id);
    detail.set_name(lord.name);
    detail.set_level(lord.level);
    detail.set_icon(lord.icon);
    detail.set_server_id(serverOf(peer, lord.id));
    const bool isPlayer = asPlayer(lord.id, [&detail](Peer& player) {
        describeMatches(player, *detail.mutable_battle_info());
        *detail.mutable_hero_list() = heroesOf(player);
    });
    if (!isPlayer) {
        describeMatches(lord, *detail.mutable_battle_info());
        for (const int heroId : lord.heroes()) {
            msg::msghero& hero = *detail.add_hero_list();
            hero.set_type_id(heroId);
            hero.set_level(lord.level);
            hero.set_starlv(starsAt(lord.level));
            hero.set_quality(HeroConfig::find(heroId)->quality);
        }
    }
    describe(lord, *reply.mutable_role_group());
});

}  // namespace

std::vector<Lord> friendsOf(Peer& peer) {
    std::vector<Lord> all;
    for (const auto& [id, relation] : relationsOf(peer)) {
        const std::optional<Lord> lord = findLord(id);
        if (lord && relation.isFriend && !relation.isBlack) all.push_back(*lord);
    }
    return all;
}

bool hasBlocked(int64_t id, int64_t other) {
    bool isBlack = false;
    asPlayer(id, [&](Peer& player) {
        const Relation* relation = findIn(relationsOf(player), other);
        isBlack = relation && relation->isBlack;
    });
    return isBlack;
}
