/*
 * Takes diamonds from the lord's purse and sends changed values as two parallel lists, where the
 * nth value belongs to the nth type.
 */
#include "Money.h"

void pushAttrs(Peer& peer, std::initializer_list<std::pair<PlayerAttr, int64_t>> attrs) {
    msg::msgs10201 push;
    for (const auto& [attr, value] : attrs) {
        push.add_type(static_cast<int>(attr));
        push.add_value(value);
    }
    peer.send(push);
}

bool pay(Peer& peer, int64_t diamonds) {
    auto& info = peer.role().info;
    if (info.diamond() < diamonds) return false;
    info.set_diamond(info.diamond() - diamonds);
    return true;
}
