/*
 * Shows and sells the goods in the rows of `CompetitionShopConfig`, counting each player's
 * purchases per week. Both requests answer through `sendTournament`, which lists every row with
 * its count.
 */
#include "Tables.h"
#include "Util/FindIn.h"
#include "activities/Missions.h"
#include "items/Purchases.h"
#include "proto/Shop.pb.h"

// The shop of the tournament (演武争霸).

namespace {

struct Tournament {  // reset each week
    Purchases bought;
    SAVED_AS("Tournament", bought);
};

// The reply type is a parameter because viewing and buying answer with different messages but the
// same list.
template <class Reply>
void sendTournament(Peer& peer) {
    Reply reply;
    for (const CompetitionShopConfig& row : CompetitionShopConfig::rows()) {
        auto& slot = *reply.add_queue_list();
        slot.set_trench(row.trench);
        slot.set_config_id(row.id);
        slot.set_buy_times(valueIn(thisWeek<Tournament>(peer).bought, keyOf(row)));
    }
    peer.send(reply);
}

const Rule tournament([](Peer& peer, const msg::msgc11315&) { sendTournament<msg::msgs11315>(peer); });
const Rule sellTournament([](Peer& peer, const msg::msgc11316& request) {
    const auto row = findIn(CompetitionShopConfig::rows(), request.trench(), &CompetitionShopConfig::trench);
    if (!row) refuse(ShopError::kOtherGoods);
    sellForContest(peer, *row, thisWeek<Tournament>(peer).bought);
    // Sent after the sale, so the list already contains the new count.
    sendTournament<msg::msgs11316>(peer);
});

}  // namespace
