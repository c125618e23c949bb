#include "lord/Looks.h"

#include <algorithm>
#include <map>

#include "People.h"
#include "ServerTables.h"
#include "Tables.h"
#include "Util/FindIn.h"
#include "Util/ServerDate.h"
#include "items/Bag.h"
#include "items/Items.h"
#include "shared/lord/AppearanceTables.h"

// The lord's looks: portraits, titles, frames, and the appearance of his city and marches. The server stores which
// looks he owns, until when, and which he wears.

namespace {

constexpr int kNotHis = 10214;
constexpr int64_t kPermanent = -1;

struct Looks {
    std::map<int, std::map<int, int64_t>> owned;  // end times by PlayerEffectType and id of the look
    SAVED_AS("Looks", owned);
};

// A new lord owns his first portrait and the standard appearance of his city and marches.
std::map<int, int64_t>& looksOf(Peer& peer, PlayerEffectType kind) {
    auto& owned = peer.role().state<Looks>().owned;
    if (owned.empty()) {
        owned[static_cast<int>(PlayerEffectType::icon)][peer.role().info.icon()] = kPermanent;
        owned[static_cast<int>(PlayerEffectType::cityicon)][1] = kPermanent;
        owned[static_cast<int>(PlayerEffectType::mounticon)][1] = kPermanent;
    }
    if (kind < PlayerEffectType::icon || kind > PlayerEffectType::kCount) refuse(kNotHis);
    auto& looks = owned[static_cast<int>(kind)];
    std::erase_if(looks, [](const auto& look) { return look.second != kPermanent && look.second < now(); });
    return looks;
}

struct Offer {
    int64_t time = kPermanent;
    std::pair<int, int> price;
    std::vector<std::pair<int, int>> items;
};
template <class Row>
Offer offerOf(int id) {
    const auto row = Row::find(id);
    if (!row) refuse(kNotHis);
    Offer offer{.time = row->time, .items = row->item};
    if constexpr (requires { row->price; }) offer.price = row->price;
    return offer;
}
Offer offerOf(PlayerEffectType kind, int id) {
    switch (kind) {
        case PlayerEffectType::icon: return offerOf<ImageConfig>(id);
        case PlayerEffectType::title: return offerOf<TitleConfig>(id);
        case PlayerEffectType::effect: return offerOf<ImageEffectConfig>(id);
        case PlayerEffectType::cityicon: return offerOf<CityAppearanceConfig>(id);
        case PlayerEffectType::mounticon: return offerOf<MarchAppearanceConfig>(id);
    }
    refuse(kNotHis);
}

// If the lord already owns the look for a limited time, the new time is added.
void grant(Peer& peer, PlayerEffectType kind, int id, int64_t seconds) {
    int64_t& end = looksOf(peer, kind)[id];
    end = seconds == kPermanent || end == kPermanent ? kPermanent : std::max(end, now()) + seconds;
}

void wear(Peer& peer, PlayerEffectType kind, int id, msg::msgs10214& reply) {
    setAttrs(peer, {{attrOfLook(kind), id}});
    reply.set_type(static_cast<int>(kind));
    reply.set_id(id);
    reply.set_end_time(looksOf(peer, kind).at(id));
}

const Rule list([](Peer& peer, const msg::msgc10213&, msg::msgs10213& reply) {
    const auto describe = [&](PlayerEffectType kind, auto* out) {
        for (const auto& [id, end] : looksOf(peer, kind)) {
            auto& look = *out->Add();
            look.set_id(id);
            look.set_end_time(end);
        }
    };
    describe(PlayerEffectType::icon, reply.mutable_icon_list());
    describe(PlayerEffectType::title, reply.mutable_title_list());
    describe(PlayerEffectType::effect, reply.mutable_effect_list());
    describe(PlayerEffectType::cityicon, reply.mutable_city_list());
    describe(PlayerEffectType::mounticon, reply.mutable_mounts_list());
});

const Rule choice([](Peer& peer, const msg::msgc10214& request, msg::msgs10214& reply) {
    const auto kind = static_cast<PlayerEffectType>(request.type());
    if (!looksOf(peer, kind).contains(request.id())) {
        const Offer offer = offerOf(kind, request.id());
        if (offer.price.second <= 0) refuse(kNotHis);
        refuseIf(spend(peer, {offer.price}));
        grant(peer, kind, request.id(), offer.time);
    }
    wear(peer, kind, request.id(), reply);
});

// If the lord already owns the look forever, further items add nothing to it, and the player gets diamonds for them.
const ItemUse unlocking(ItemCommonType::kSkin, [](Peer& peer, const ItemConfig& item, const msg::msgc10603& request) {
    const auto row = ItemMappingConfig::find(item.id);
    if (!row) refuse(kNotHis);
    constexpr int64_t kPaid = 300;
    const auto kind = static_cast<PlayerEffectType>(row->type);
    int64_t spare = 0;
    for (const auto& [itemId, days] : offerOf(kind, row->look).items) {
        if (itemId != item.id) continue;
        const bool isPermanent = valueIn(looksOf(peer, kind), row->look) == kPermanent;
        spare = isPermanent ? request.num() : days == kPermanent ? request.num() - 1 : 0;
        grant(peer, kind, row->look, days == kPermanent ? kPermanent : days * kDaySeconds * request.num());
    }
    msg::msgs10214 push;
    wear(peer, kind, row->look, push);
    peer.send(push);
    return spare > 0 ? ItemCounts{{Item::diamond, spare * kPaid}} : ItemCounts();
});

void takeOffEnded(Peer& peer) {
    const bool isKept = !peer.role().state<Looks>().owned.empty();
    for (int i = 1; isKept && i <= static_cast<int>(PlayerEffectType::kCount); ++i) {
        const auto kind = static_cast<PlayerEffectType>(i);
        const auto& looks = looksOf(peer, kind);
        const int64_t worn = attrOf(peer, attrOfLook(kind));
        if (worn > 0 && !looks.contains(static_cast<int>(worn)))
            setAttrs(peer, {{attrOfLook(kind), looks.empty() ? 0 : looks.begin()->first}});
    }
}
const RoleRule endings(nullptr, takeOffEnded);
// Takes off expired looks, also for players who are offline, because others can see their lords. This happens a second
// after midnight, when the new day's looks have been granted.
const WorldRule night([](int64_t after) { return newDay(after - 1) + 1; }, [] { asEachPlayer(takeOffEnded); });

}  // namespace

void grantLook(Peer& peer, PlayerEffectType kind, int id) { grant(peer, kind, id, offerOf(kind, id).time); }

int frameOf(int64_t lord) {
    const auto role = findRole(lord);
    return role ? role->info.effect() : 0;
}
