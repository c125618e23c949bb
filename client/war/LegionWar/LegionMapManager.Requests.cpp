/*
 * Sends the player's orders for formations, marches and cities, and turns the replies into
 * notifications for observers. Orders are passed on with little checking, and hardly any of them
 * changes local data when it is sent. The reply handlers are registered together by listenToCitys.
 * Most of them only pass on the formation, march or city that the reply names, while a saved
 * formation and a started upgrade also update the local copy.
 */
#include "LegionWar/LegionMapManager.h"
#include "Net/Socket.h"
#include "Scene.h"
#include "Serialize.h"
#include "Util/Number.h"
#include "WarMap/WarRequests.h"
#include "proto/LegionMap.pb.h"

// The player's orders for formations, marches and cities.

namespace {

// Send a request whose only field is a formation or a city.
template <class M>
void sendIndex(int biandui) {
    Socket::instance().sendAndLock<M>([&](auto& request) { request.set_index(biandui); });
}
template <class M>
void sendCity(int cityId) {
    Socket::instance().sendAndLock<M>([&](auto& request) { request.set_city_id(cityId); });
}

// Makes one BattleTroop for each troop record, in the order received. It serves attackers and
// guards alike, and an empty list gives an empty vector.
std::vector<BattleTroop> battleTroopsOf(const google::protobuf::RepeatedPtrField<msg::fight_troop_info>& records) {
    std::vector<BattleTroop> troops;
    for (const msg::fight_troop_info& record : records) {
        // The reference stays valid for this pass of the loop, because the vector grows again only
        // at the start of the next one.
        BattleTroop& troop = troops.emplace_back();
        troop.name = record.role_info().name();
        troop.icon = static_cast<int>(record.role_info().icon());
        troop.legionName = record.group_name();
        troop.state = static_cast<LegionTroopState>(record.troop().state());
        for (const msg::legioncard& card : record.troop().card_list()) {
            // The report shows a troop as a whole, so the soldiers of its cards are added up.
            // Cards with 300 of 500 and 0 of 400 give a troop with 300 of 900.
            troop.hp += Number::toAmount(card.hp());
            troop.maxHp += Number::toAmount(card.max_hp());
        }
    }
    return troops;
}

}  // namespace

// The answer is handled by onGetMapInfoReply, which loads the map and registers the other
// handlers.
void LegionMapManager::onGetMapInfoRequest() { Socket::instance().sendAndLock(msg::msgc13000()); }

// --- formations

void LegionMapManager::onUpdateBianDuiRequest(int biandui, const std::vector<int64_t>& heroUids,
                                              const std::string& name) {
    sendBianDui<msg::msgc13004>(biandui, heroUids, name);
}

// Asks for soldiers for the cards of a formation. The numbers in soldiers are matched to the cards
// by position, so the caller has to follow the order of getCardList().
void LegionMapManager::onAddBianDuiResRequest(int biandui, const std::vector<int64_t>& soldiers, int cityId) {
    const LegionBianDui* team = getBianDui(biandui);
    // Without a formation, or with a count that differs from its cards, nothing is sent. Otherwise
    // numbers would end up without a card or cards without a number.
    if (!team || team->getCardList().size() != soldiers.size()) return;
    Socket::instance().sendAndLock<msg::msgc13005>([&](auto& request) {
        request.set_index(biandui);
        // Card ids and soldiers travel as two parallel lists. For three cards and the soldiers
        // 100, 0, 50, the second card gets an entry of 0 instead of being left out, which keeps
        // the third in its place.
        for (const LegionCard& card : team->getCardList()) request.add_card_list(card.getId());
        request.mutable_hp_list()->Assign(soldiers.begin(), soldiers.end());
        // The message has a resource type and a second city as well. This order fixes them to kHp
        // and 0, so cityId is the only city it names.
        request.set_res_type(static_cast<int>(LegionTransType::kHp));
        request.set_city_id(cityId);
        request.set_to_city_id(0);
    });
}

// For these three orders the message type alone says what to do with the formation, so the index
// is enough.
void LegionMapManager::onUndoAddTroopHpRequest(int biandui) { sendIndex<msg::msgc13006>(biandui); }
void LegionMapManager::onAddHpSpeedTroopRequest(int biandui) { sendIndex<msg::msgc13007>(biandui); }
void LegionMapManager::onClearBianDuiHpRequest(int biandui) { sendIndex<msg::msgc13012>(biandui); }

// --- marches

void LegionMapManager::onCreateMarchRequest(const MarchOrder& order) { sendMarch<msg::msgc13009>(order); }

void LegionMapManager::onMarchAddSpeedRequest(int64_t marchId) {
    Socket::instance().sendAndLock<msg::msgc13016>([&](auto& request) { request.set_march_id(marchId); });
}

// --- cities

void LegionMapManager::onTrainChengFangRequest(int cityId, int pos) {
    // Unlike the orders below that go through sendCity, this one also names a position within the
    // city.
    Socket::instance().sendAndLock<msg::msgc13013>([&](auto& request) {
        request.set_city_id(cityId);
        request.set_pos(pos);
    });
}
// These orders differ only in their message type. Picking the wrong one still compiles, as
// sendCity accepts any message with a city_id.
void LegionMapManager::onClearChengFangCreateTimeRequest(int cityId) { sendCity<msg::msgc13014>(cityId); }
void LegionMapManager::onTrainChengFangOnceKeyRequest(int cityId) { sendCity<msg::msgc13015>(cityId); }
void LegionMapManager::onRemoveCityBuildRequest(int cityId) { sendCity<msg::msgc13018>(cityId); }
void LegionMapManager::onGetCityBattleReportRequest(int cityId) { sendCity<msg::msgc13022>(cityId); }

void LegionMapManager::onRebuildCityRequest(int cityId, LegionBuildType buildType) {
    Socket::instance().sendAndLock<msg::msgc13017>([&](auto& request) {
        request.set_city_id(cityId);
        request.set_build_type(static_cast<int>(buildType));
    });
}

void LegionMapManager::onUpgradeCityRequest(int cityId) {
    // Starting an upgrade is expressed through the state field, and this order has no other value
    // for it.
    constexpr int kBegin = 1;
    Socket::instance().sendAndLock<msg::msgc13020>([&](auto& request) {
        request.set_city_id(cityId);
        request.set_tech_type(0);
        request.set_state(kBegin);
    });
}

// Passes all its arguments on unchanged and checks none of them, so the caller must supply a valid
// combination. The tech_type is 0, as in onUpgradeCityRequest.
void LegionMapManager::onCityUpgradeAddSpeedRequest(int cityId, int pos, int biandui, int addSpeedId, bool isRate) {
    Socket::instance().sendAndLock<msg::msgc13019>([&](auto& request) {
        request.set_city_id(cityId);
        request.set_tech_type(0);
        request.set_biandui_index(biandui);
        request.set_add_speed_id(addSpeedId);
        request.set_pos(pos);
        request.set_is_rate(isRate);
    });
}

// --- replies

void LegionMapManager::listenToCitys() {
    using Observer = WarMapObserver;
    // This reply brings the whole formation, which is saved. The formation replies after it carry
    // just an index and store nothing here.
    listenReply<msg::msgs13004>([this](const auto& reply) { saveBianDui(reply.biandui_info()); });
    listenReply<msg::msgs13005>(
        [this](const auto& reply) { notifyBianDui(&Observer::onAddBianDuiRes, reply.index()); });
    listenReply<msg::msgs13006>(
        [this](const auto& reply) { notifyBianDui(&Observer::onUndoAddBianDuiHp, reply.index()); });
    listenReply<msg::msgs13007>(
        [this](const auto& reply) { notifyBianDui(&Observer::onAddBianDuiHpSpeed, reply.index()); });
    listenReply<msg::msgs13012>(
        [this](const auto& reply) { notifyBianDui(&Observer::onClearBianDuiHp, reply.index()); });

    // Passes on the id of the new march without looking it up, so an observer can't assume from
    // this notification that getMarch finds it.
    listenReply<msg::msgs13009>(
        [this](const auto& reply) { notifyObservers(&Observer::onCreateMarch, reply.march_id()); });
    // A march can be gone by the time the reply arrives, so observers hear of it only if it still
    // exists.
    listenReply<msg::msgs13016>([this](const auto& reply) {
        if (getMarch(reply.march_id())) notifyObservers(&Observer::onMarchAddSpeed, reply.march_id());
    });

    // The city replies below go through notifyCity. Training also shows a tip, which comes before
    // the notification.
    listenReply<msg::msgs13013>([this](const auto& reply) {
        g_scene->showTipByKey("legion_trained");
        notifyCity(&Observer::onTrainChengFang, reply.city_id());
    });
    listenReply<msg::msgs13014>(
        [this](const auto& reply) { notifyCity(&Observer::onClearChengFangTime, reply.city_id()); });
    listenReply<msg::msgs13015>(
        [this](const auto& reply) { notifyCity(&Observer::onTrainChengFangOnceKey, reply.city_id()); });
    listenReply<msg::msgs13017>([this](const auto& reply) { notifyCity(&Observer::onRebuildCity, reply.city_id()); });
    listenReply<msg::msgs13018>([this](const auto& reply) { notifyCity(&Observer::onRemoveBuild, reply.city_id()); });
    listenReply<msg::msgs13019>(
        [this](const auto& reply) { notifyCity(&Observer::onCityUpgradeAddSpeed, reply.city_id()); });
    listenReply(&LegionMapManager::onUpgradeCityReply);
    listenReply(&LegionMapManager::onGetCityBattleReportReply);
}

// The reply names just the city, so the client sets the upgrading state itself. This happens
// before the notification, so observers already see it. A city that isn't on the map is skipped.
void LegionMapManager::onUpgradeCityReply(const msg::msgs13020& reply) {
    LegionCity* city = getCity(static_cast<int>(reply.city_id()));
    if (!city) return;
    city->setBuildState(LegionBuildState::kUpgrading);
    notifyObservers(&WarMapObserver::onUpgradeCity, city->getId());
}

// Builds the report for this one notification and keeps no copy in the manager, so an observer
// that needs it later has to store it.
void LegionMapManager::onGetCityBattleReportReply(const msg::msgs13022& reply) {
    notifyObservers(&WarMapObserver::onGetCityBattleReport,
                    CityBattle{.cityId = static_cast<int>(reply.city_id()),
                               .attackers = battleTroopsOf(reply.attack_troop_list()),
                               .guards = battleTroopsOf(reply.guard_troop_list())});
}
