/*
 * Turns what a war wants from a player into work on his account, starting from nothing but his id.
 * Messages and chat lines go through send(), which drops them if no Peer is found. Reading heroes,
 * paying and counting instead run a lambda through asPlayer(). hero() and pay() collect the result
 * in a captured local variable and return it at once, so they rely on the lambda having finished
 * when asPlayer() returns.
 */
#include "war/WarPlayer.h"

#include <algorithm>

#include "People.h"
#include "activities/Missions.h"
#include "heroes/Heroes.h"
#include "legion/Legions.h"
#include "proto/Chat.pb.h"
#include "social/Mail.h"

static msg::msgs10800 chatLine(ChatChannelType channel, const std::string& text, ChatType type = ChatType::kText) {
    msg::msgs10800 push;
    push.mutable_chat()->set_channel(static_cast<int>(channel));
    push.mutable_chat()->set_type(static_cast<int>(type));
    push.mutable_chat()->set_content(text);
    return push;
}

void WarPlayer::send(const google::protobuf::Message& message) const {
    if (Peer* player = playerOf(id)) player->send(message);
}
void WarPlayer::announce(std::string news, ChatType type) const {
    // Every '<' goes, so callers can't use tags either: "<b>" arrives as "b>".
    std::erase(news, '<');  // names of players must not add colour tags
    send(chatLine(ChatChannelType::kSystem, news, type));
}
void WarPlayer::say(const msg::msgrolebase& member, const std::string& text) const {
    msg::msgs10800 push = chatLine(ChatChannelType::kFamily, text);
    *push.mutable_chat()->mutable_from_role() = member;
    send(push);
}

std::optional<WarHero> WarPlayer::hero(int64_t uid) const {
    std::optional<WarHero> found;
    asPlayer(id, [&](Peer& peer) {
        const msg::msghero* hero = findHero(peer, uid);
        // `found` stays empty here, which tells the caller that this hero can't be used.
        if (!hero || hero->primary() != 0) return;
        found.emplace(WarHero{.fighter = heroOf(peer, *hero)});
        found->card.set_id(uid);
        found->card.set_card_type(hero->type_id());
        found->card.set_star(hero->starlv());
        found->card.set_level(hero->level());
        // Power and soldiers come from the fighter built above, so the card agrees with the values
        // used in the fight.
        found->card.set_fight_power(found->fighter.power());
        found->card.set_max_hp(found->fighter.maxSoldiers());
        found->soldierPrice = soldierPriceOf(*hero);
    });
    return found;
}
void WarPlayer::addTeamBonuses(FightSide& side) const {
    // The "::" is needed: without it, the name would mean this member function, which hides the
    // free one.
    asPlayer(id, [&side](Peer& peer) { ::addTeamBonuses(peer, side); });
}

// Legion funds are taken from the legion's record, everything else through spend(). A player
// without a legion always takes the second way. With funds of 500, paying 300 leaves 200 and
// returns 0; paying 300 again returns kNoFunds and leaves the 200 untouched.
int WarPlayer::pay(int itemId, int64_t count) const {
    constexpr int kLegionFunds = 126;  // row of ItemConfig
    LegionState* legion = itemId == kLegionFunds ? legionOf(id) : nullptr;
    int code = LegionError::kNoFunds;
    if (!legion) {
        asPlayer(id, [&](Peer& peer) { code = spend(peer, {{itemId, count}}); });
    } else if (legion->funds >= count) {
        legion->funds -= count;
        code = 0;
    }
    return code;
}
void WarPlayer::give(const ItemCounts& items) const {
    if (!items.empty()) asPlayer(id, [&items](Peer& peer) { giveItems(peer, items); });
}
void WarPlayer::mail(const std::string& title, const std::string& text, const ItemCounts& rewards) const {
    sendMail(id, title, text, rewards);
}
void WarPlayer::mailUnopened(const ItemCounts& boxes) const {
    if (!boxes.empty()) mail("奖励补发", "战斗已经结束，您尚未领取的宝箱随信送达。", boxes);
}
void WarPlayer::addPrestige(int64_t prestige) const {
    asPlayer(id, [prestige](Peer& peer) { ::addPrestige(peer, prestige); });
}
void WarPlayer::count(ProgressType progressType, int64_t key, int64_t amount) const {
    asPlayer(id, [=](Peer& peer) { countMission(peer, progressType, key, amount); });
}
void WarPlayer::countFromMember(ProgressType progressType, int64_t amount) const {
    asPlayer(id, [=](Peer& peer) { ::countFromMember(peer, progressType, amount); });
}

std::vector<int64_t> bestHeroes(Peer& peer, size_t squad) {
    constexpr size_t kSquad = 6;
    std::vector<const msg::msghero*> best;
    for (const msg::msghero& hero : heroesOf(peer)) {
        if (hero.primary() == 0) best.push_back(&hero);
    }
    // The sort isn't stable, so heroes of the same level come in no particular order.
    std::ranges::sort(best, std::greater(), [](const auto* hero) { return hero->level(); });
    std::vector<int64_t> uids;
    // With nine heroes, squad 2 takes the indexes 6 to 8, so it has only three. With five heroes
    // it is empty, because the start, 6, is already past the end.
    for (size_t i = (squad - 1) * kSquad; i < std::min(best.size(), squad * kSquad); ++i) uids.push_back(best[i]->id());
    return uids;
}

std::vector<int> neutralGuards() { return nearestHeroes({10073, 10063, 10117, 10163, 10164, 10107}); }
