/*
 * Keeps a lord's war boxes in numbered slots and answers the requests to list, unlock, finish and
 * open them. A box waits at state 0, counts down at state 1 while its end time is ahead, and is
 * ready once that has passed. No timer runs for this: isCounting() compares with the clock
 * whenever it is asked. The rules reach the boxes through boxesOf(), which first fills the slots
 * of a new lord, and they rely on refuse() not returning.
 */
#include "items/WarBoxes.h"

#include <algorithm>
#include <vector>

#include "Tables.h"
#include "Util/FindIn.h"
#include "WarBoxes/MatchBox.h"
#include "account/Vip.h"
#include "activities/Missions.h"
#include "items/Items.h"
#include "items/Pool.h"
#include "proto/Match.pb.h"

namespace {

constexpr int kNoBox = 11211, kNotReady = 11212, kOthersOpen = 11213;

// isNew tells a lord who never had boxes from one who has opened them all. By an empty list alone,
// the starting boxes would come back.
struct WarBoxes {
    std::vector<msg::msgbox> boxes;
    bool isNew = true;
    KEPT("WarBoxes", boxes, isNew);
};

std::vector<msg::msgbox>& boxesOf(Peer& peer) {
    WarBoxes& own = peer.role().state<WarBoxes>();
    // The flag has to fall before the loop, because addWarBox() comes back here through findBox()
    // and would start over without end.
    if (std::exchange(own.isNew, false)) {
        // One is ready, one soon, one waits.
        constexpr int kSoon = 120;
        for (const auto& [id, end] : {std::pair<int, int64_t>{2, now()}, {3, now() + kSoon}, {5, 0}}) {
            addWarBox(peer, id);
            own.boxes.back().set_state(end > 0);
            own.boxes.back().set_end_time(end);
        }
    }
    return own.boxes;
}

// The pointer leads into the vector, so adding or erasing a box makes it invalid.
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
    if (std::ranges::count_if(boxesOf(peer), isCounting) >= cardOf(peer).open_box_num) refuse(kOthersOpen);
    box->set_state(1);
    box->set_end_time(now() + WarBoxConfig::find(box->box_id())->need_time);
    reply.set_box_index(box->box_index());
    reply.set_end_time(box->end_time());
});

const Rule finish([](Peer& peer, const msg::msgc11218& request, msg::msgs11218& reply) {
    msg::msgbox* box = findBox(peer, request.box_index());
    // A waiting or counting box can be finished, a ready one can't. The cost doesn't depend on the
    // time left.
    if (!box || (box->state() > 0 && !isCounting(*box))) refuse(kNoBox);
    const int cost = WarBoxConfig::find(box->box_id())->cost;
    refuseIf(spend(peer, {{Item::diamond, cost}}));
    box->set_state(1);
    box->set_end_time(now());
    reply.set_box_index(box->box_index());
});

const Rule open([](Peer& peer, const msg::msgc11211& request) {
    constexpr int kMerit = 107, kPieces = 20107;
    const msg::msgbox* box = findBox(peer, request.box_index());
    if (!box) refuse(kNoBox);
    if (box->state() == 0 || isCounting(*box)) refuse(kNotReady);
    const WarBoxConfig* row = WarBoxConfig::find(box->box_id());
    const ItemCounts rewards{{kMerit, row->max_merit}, {kPieces, row->card_total}};
    // `box` dangles from here on, so the rewards are worked out before.
    std::erase_if(boxesOf(peer), [&](const msg::msgbox& one) { return one.box_index() == request.box_index(); });
    giveItems(peer, rewards);
    msg::msgs11211 reply;
    reply.set_box_index(request.box_index());
    describe(rewards, *reply.mutable_reward_list());
    peer.send(reply);
    countMission(peer, Deed::kBoxOpened);
});

}  // namespace

bool addWarBox(Peer& peer, int id) {
    for (int slot = 1; slot <= kWarBoxSlots; ++slot) {
        // The first call fills a new lord's slots 1 to 3, so his first added box lands in slot 4.
        if (findBox(peer, slot)) continue;
        msg::msgbox box;
        box.set_box_index(slot);
        box.set_box_id(id);
        boxesOf(peer).push_back(box);
        return true;
    }
    return false;
}
