/*
 * Keeps the war boxes of each player, from the slot they occupy to the battle merit and hero
 * fragments they yield. A box is locked (state 0), counting down (state 1, end time ahead) or
 * ready (state 1, end time reached); the last two differ only by the clock, so nothing has to run
 * when a countdown ends. Unlocking starts the countdown, finishing pays to skip it, and opening
 * removes the box and frees its slot. Boxes without a slot go to a waiting list that leaveWarBoxes
 * draws on.
 */
#include "items/WarBoxes.h"

#include <algorithm>
#include <vector>

#include "ServerTables.h"
#include "Tables.h"
#include "Util/FindIn.h"
#include "account/Vip.h"
#include "activities/Missions.h"
#include "heroes/Heroes.h"
#include "items/Items.h"
#include "items/Pool.h"
#include "platform/Random.h"
#include "proto/Match.pb.h"
#include "shared/heroes/HeroTables.h"
#include "shared/items/WarBoxConfig.h"

namespace {

constexpr int kNoBox = 11211, kNotReady = 11212, kOthersOpen = 11213;

struct WarBoxes {
    std::vector<msg::msgbox> boxes;
    bool isNew = true;
    std::vector<int> waiting;  // ids in WarBoxConfig of the boxes that have no slot yet
    SAVED_AS("WarBoxes", boxes, isNew, waiting);
    // Maps saved ids to rows of the table, because the rules below use the result of
    // WarBoxConfig::find without a check. The ids in `waiting` are mapped later, by addWarBox.
    void fitTables() {
        for (msg::msgbox& box : boxes) box.set_box_id(nearestId<WarBoxConfig>(box.box_id()));
    }
};

std::vector<msg::msgbox>& boxesOf(Peer& peer) {
    WarBoxes& own = peer.role().state<WarBoxes>();
    // The flag is cleared before the boxes are added, because addWarBox comes back here through
    // findBox and would otherwise recurse without end.
    if (std::exchange(own.isNew, false) && !peer.role().isNewcomer) {
        // Lords of the developers' account start with three boxes: one ready, one almost ready, one still locked.
        constexpr int kSoon = 120;
        for (const auto& [id, end] : {std::pair<int, int64_t>{2, now()}, {3, now() + kSoon}, {5, 0}}) {
            addWarBox(peer, id);
            // An end time of 0 stands for the locked box and gives state 0; the other two get
            // state 1.
            own.boxes.back().set_state(end > 0);
            own.boxes.back().set_end_time(end);
        }
    }
    return own.boxes;
}

msg::msgbox* findBox(Peer& peer, int slot) { return findIn(boxesOf(peer), slot, &msg::msgbox::box_index); }
bool isCounting(const msg::msgbox& box) { return box.state() > 0 && box.end_time() > now(); }

void sendBoxes(Peer& peer) {
    msg::msgs11212 reply;
    for (const msg::msgbox& box : boxesOf(peer)) {
        *reply.add_box_list() = box;
        msg::msgitemreward& slot = *reply.add_box_id_list();
        slot.set_id(box.box_index());
        slot.set_num(box.box_id());
    }
    peer.send(reply);
}

const RoleRule login(sendBoxes);
const Rule list([](Peer& peer, const msg::msgc11212&) { sendBoxes(peer); });

const Rule unlock([](Peer& peer, const msg::msgc11213& request, msg::msgs11213& reply) {
    msg::msgbox* box = findBox(peer, request.box_index());
    if (!box || box->state() > 0) refuse(kNoBox);
    // Only running countdowns use up the limit, so ready boxes that are still unopened don't block
    // another unlock.
    if (std::ranges::count_if(boxesOf(peer), isCounting) >= cardOf(peer).open_box_num) refuse(kOthersOpen);
    box->set_state(1);
    box->set_end_time(now() + WarBoxConfig::find(box->box_id())->need_time);
    reply.set_box_index(box->box_index());
    reply.set_end_time(box->end_time());
});

const Rule finish([](Peer& peer, const msg::msgc11218& request, msg::msgs11218& reply) {
    msg::msgbox* box = findBox(peer, request.box_index());
    if (!box || (box->state() > 0 && !isCounting(*box))) refuse(kNoBox);
    // The cost is the same for a locked box and for one whose countdown has nearly ended.
    const int cost = WarBoxConfig::find(box->box_id())->cost;
    refuseIf(spend(peer, {{Item::diamond, cost}}));
    box->set_state(1);
    box->set_end_time(now());
    reply.set_box_index(box->box_index());
});

// A box contains battle merit, and for each quality the fragments of one hero.
ItemCounts contentsOf(const WarBoxConfig& box) {
    constexpr int kMerit = 107;  // row of ItemConfig
    ItemCounts items{{kMerit, randomBetween(box.min_merit, box.max_merit)}};
    // The two lists are read in pairs, and surplus entries of the longer one are ignored.
    for (size_t i = 0; i < std::min(box.card_quality.size(), box.card_num.size()); ++i)
        addItems(items, drawPieces(box.card_quality[i], box.card_num[i]));
    return items;
}

const Rule open([](Peer& peer, const msg::msgc11211& request) {
    const msg::msgbox* box = findBox(peer, request.box_index());
    if (!box) refuse(kNoBox);
    if (box->state() == 0 || isCounting(*box)) refuse(kNotReady);
    // The contents must be drawn before the erase, which invalidates `box`.
    const ItemCounts rewards = contentsOf(*WarBoxConfig::find(box->box_id()));
    std::erase_if(boxesOf(peer), [&](const msg::msgbox& one) { return one.box_index() == request.box_index(); });
    giveItems(peer, rewards);
    msg::msgs11211 reply;
    reply.set_box_index(request.box_index());
    describe(rewards, *reply.mutable_reward_list());
    peer.send(reply);
    countMission(peer, ProgressType::kBoxOpened);
});

}  // namespace

ItemCounts drawPieces(int quality, int count) {
    std::vector<int> heroes;
    for (const CardRecruitConfig& row : CardRecruitConfig::rows()) {
        const auto hero = HeroConfig::find(row.id);
        if (hero && hero->quality == quality) heroes.push_back(hero->id);
    }
    return heroes.empty() ? ItemCounts() : ItemCounts{{pieceOf(randomOf(heroes)), count}};
}

bool addWarBox(Peer& peer, int id) {
    for (int slot = 1; slot <= kWarBoxSlots; ++slot) {
        // Takes the lowest free slot but appends the box to the list, so the list isn't
        // necessarily in slot order.
        if (findBox(peer, slot)) continue;
        msg::msgbox box;
        box.set_box_index(slot);
        box.set_box_id(nearestId<WarBoxConfig>(id));
        boxesOf(peer).push_back(box);
        return true;
    }
    return false;
}

// Moves boxes from the beginning of the list to the free slots.
static void fillSlots(Peer& peer, std::vector<int>& ids) {
    while (!ids.empty() && addWarBox(peer, ids.front())) ids.erase(ids.begin());
}
void winWarBoxes(Peer& peer, std::vector<int> ids) {
    fillSlots(peer, ids);
    auto& waiting = peer.role().state<WarBoxes>().waiting;
    // What found no slot goes before the ids already waiting: with one free slot, {4, 5} places 4
    // and puts 5 at the front.
    waiting.insert(waiting.begin(), ids.begin(), ids.end());
}
void leaveWarBoxes(Peer& peer, const std::vector<int>& ids) {
    auto& waiting = peer.role().state<WarBoxes>().waiting;
    waiting.insert(waiting.end(), ids.begin(), ids.end());
    // Filling from the front serves older entries first: with 7 waiting, {8, 9} added and two free
    // slots, 7 and 8 are placed and 9 stays.
    fillSlots(peer, waiting);
    sendBoxes(peer);
}
