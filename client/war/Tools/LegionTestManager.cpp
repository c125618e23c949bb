/*
 * Plays the server of a war inside the client. send() looks up the handler of a request, which
 * changes m_map and answers through tell() before send() returns. createMap() fills m_map with
 * legions and cities and has to run before requests can find anything there. Troops change their
 * state and city through station(), which also keeps the guard lists of the cities correct.
 * everySecond() ends healing and marches whose time is over. The rescue war uses the same code
 * with shifted message numbers and fewer requests.
 */
#include "Tools/LegionTestManager.h"

#include <algorithm>
#include <array>

#include "Hero/HeroManager.h"
#include "Legion/FamilyManager.h"
#include "Metadatas/ArgConfig.h"
#include "platform/Random.h"
#include "proto/Group.pb.h"
#include "proto/Hero.pb.h"
#include "proto/Player.pb.h"
#include "shared/heroes/HeroTables.h"
#include "shared/war/LegionMapTables.h"
#include "shared/war/RescueTables.h"

namespace {

constexpr int kRescueCommands = 1000;  // difference between the message numbers of the two wars
constexpr int kHour = 3600;

// Returns the new end after the remaining time has been halved.
int64_t halved(int64_t end) { return serverTime() + (end - serverTime() + 1) / 2; }

// Searches from the front and returns a pointer to the record in the list, not a copy, so callers
// can change the war through it. Returns null if no record has the id.
template <class Records, class Id>
auto* findBy(Records* records, int64_t id, Id getId) {
    const auto found = std::ranges::find(*records, id, getId);
    return found == records->end() ? nullptr : &*found;
}

bool isIn(const msg::legiontroop& troop, LegionTroopState state) { return troop.state() == static_cast<int>(state); }

// Drops what the cards carry. Their soldiers (hp) stay as they are.
void unload(msg::legiontroop& troop) {
    for (msg::legioncard& card : *troop.mutable_card_list()) {
        card.set_res_type(0);
        card.set_res_num(0);
    }
}

// Copies the current values of the hero. Does nothing if the player doesn't have him.
void fillCard(msg::legioncard& card) {
    const Hero* hero = HeroManager::instance().getHeroByUid(card.id());
    if (!hero) return;
    // hp isn't set here, so a card that is filled again keeps its soldiers while its maximum
    // follows the hero.
    card.set_card_type(hero->getId());
    card.set_star(hero->getStarLv());
    card.set_level(hero->getLevel());
    card.set_fight_power(hero->getFightPower());
    card.set_max_hp(static_cast<int64_t>(hero->getAttr(AttrType::kMaxHp)));
}

// --- the cities of each war

constexpr std::array kRescueStarts{1, 5, 9, 11};

// The overloads hide the differences between the two city tables, so that shareOut() works with
// both. The legion table marks its main cities itself, and the rescue war uses the fixed ids
// above.
bool isStart(const LegionCityConfig& row) { return row.initial_change_tpye == LegionBuildType::kMainCity; }
bool isStart(const RescueEmperorCityConfig& row) { return std::ranges::count(kRescueStarts, row.id) > 0; }
bool isHeldAtFirst(const LegionCityConfig& row) { return row.initial_change_tpye != LegionBuildType::kNone; }
bool isHeldAtFirst(const RescueEmperorCityConfig& row) { return isStart(row); }
bool isOnMap(const LegionCityConfig& row) { return row.type == static_cast<int>(GameMapType::kLegionMap); }
bool isOnMap(const RescueEmperorCityConfig& row) { return row.city_type == LegionCityType::kNormal; }

// Gives each legion the cities that it owns at the beginning, and sets its main city. Returns all cities with the id of
// their legion, or 0 for neutral cities.
template <class Row>
std::vector<std::pair<const WarCityRow*, int64_t>> shareOut(google::protobuf::RepeatedPtrField<msg::legiongroup>& all) {
    std::map<int, int64_t> owners;
    auto legion = all.begin();
    for (const Row& row : Row::rows()) {
        // Start cities go to the legions in the order of the table, one for each legion. When the
        // legions run out, the remaining start cities stay without an owner unless they were given
        // away as neighbours.
        if (legion == all.end() || !isOnMap(row) || !isStart(row)) continue;
        legion->set_main_city(row.id);
        owners[row.id] = legion->group_id();
        for (const int id : row.neighborhood) {
            const auto next = Row::find(id);
            // Only neighbours that are held at the beginning are taken. If two legions claim the
            // same neighbour, the later one gets it.
            if (next && isOnMap(*next) && isHeldAtFirst(*next)) owners[id] = legion->group_id();
        }
        ++legion;
    }
    std::vector<std::pair<const WarCityRow*, int64_t>> citys;
    for (const Row& row : Row::rows()) {
        // The index operator creates a 0 for a city that nobody has claimed, which marks it as
        // neutral.
        if (isOnMap(row)) citys.emplace_back(&row, owners[row.id]);
    }
    return citys;
}

}  // namespace

// ---------------------------------------------------------------- the connection

LegionTestManager::LegionTestManager(GameMapType map) : m_isRescue(map == GameMapType::kRescueMap) {
    using Self = LegionTestManager;
    on(&Self::onGetMapInfoRequest);
    on(&Self::onUpdateBianDuiRequest);
    on(&Self::onUndoAddHpRequest);
    on(&Self::onAddHpSpeedRequest);
    on(&Self::onCreateMarchRequest);
    on(&Self::onClearTroopHpRequest);
    on(&Self::onMarchAddSpeedRequest);
    // The requests below this block aren't registered for the rescue war. If the client sends one
    // there, send() finds no handler and only unlocks the command.
    if (m_isRescue) {
        on(&Self::onGarrisonRequest);
        return;
    }
    on(&Self::onAddHpRequest);
    on(&Self::onClearChengFangCreateTimeRequest);
    on(&Self::onTrainChengFangOnceKeyRequest);
    on(&Self::onRebuildCityRequest);
    on(&Self::onRemoveCityBuildRequest);
    on(&Self::onUpgradeTechRequest);
    on(&Self::onChangeTechStateRequest);
    on(&Self::onUseLegionJunCeRequest);
}

// Returns null while the socket uses another kind of link.
LegionTestManager* LegionTestManager::running() { return dynamic_cast<LegionTestManager*>(&Socket::instance().link()); }

template <class Request>
void LegionTestManager::on(void (LegionTestManager::*handler)(const Request&)) {
    const int command = commandOf(Request());
    // The shared requests are declared with the numbers of the legion war, so msgc13009 is
    // registered as 14009 in the rescue war. msgc14005 already has its rescue number and must not
    // be shifted again.
    const bool isShifted = m_isRescue && !std::is_same_v<Request, msg::msgc14005>;
    m_handlers[command + (isShifted ? kRescueCommands : 0)] = [this, handler](std::string_view bytes) {
        Request request;
        // Bytes that can't be parsed are dropped without a reply.
        if (request.ParseFromArray(bytes.data(), static_cast<int>(bytes.size()))) (this->*handler)(request);
    };
}

// There is nothing to wait for, so the connection is reported before this call returns.
void LegionTestManager::connect(const std::string&, int, Mode) {
    m_isConnected = true;
    m_events.onConnected();
}

void LegionTestManager::send(int command, std::string_view bytes) {
    const auto handler = m_handlers.find(command);
    if (handler != m_handlers.end()) handler->second(bytes);
    // Handlers return silently when they reject a request, so the command is unlocked here in
    // every case. Otherwise, the client could stay locked.
    Socket::instance().unlockNetMask(command);  // there is no reply after this point
}

template <class Message, class Fill>
void LegionTestManager::tell(const Fill& fill) {
    Message message;
    fill(message);
    // Only messages from the proto file of msgs13000 belong to the war and are shifted. Messages
    // from other files, which signIn() can send too, keep their numbers.
    const bool isShifted = m_isRescue && message.GetDescriptor()->file() == msg::msgs13000::descriptor()->file();
    // The message is serialized although it stays in the process, so the client receives it in the
    // same form as from a server.
    m_events.onMessage(commandOf(message) + (isShifted ? kRescueCommands : 0), message.SerializeAsString());
}

// Sends a reply for success that repeats the identifying fields of the request. A field is copied
// only if both messages have it, which is decided at compile time. So one function serves replies
// with different fields, and a new field needs its own line here.
template <class Reply, class Request>
void LegionTestManager::confirm(const Request& request) {
    tell<Reply>([&](Reply& reply) {
        reply.set_err_code(0);
        if constexpr (requires { reply.set_index(request.index()); }) reply.set_index(request.index());
        if constexpr (requires { reply.set_city_id(request.city_id()); }) reply.set_city_id(request.city_id());
        if constexpr (requires { reply.set_march_id(request.march_id()); }) reply.set_march_id(request.march_id());
        if constexpr (requires { reply.set_tech_type(request.tech_type()); }) reply.set_tech_type(request.tech_type());
    });
}

// The three functions below send a copy of the record, so a handler has to finish its changes
// before it calls them.
void LegionTestManager::onUpdateTroopNotify(const msg::legiontroop& troop) {
    tell<msg::msgs13001>([&](auto& push) { *push.add_update_troop_list() = troop; });
}
void LegionTestManager::onUpdateCityNotify(const msg::legioncity& city) {
    tell<msg::msgs13002>([&](auto& push) { *push.add_city_list() = city; });
}
void LegionTestManager::onMarchChangedNotify(const msg::legionmarch& march) {
    tell<msg::msgs13010>([&](auto& push) { *push.add_update_march_list() = march; });
}

// ---------------------------------------------------------------- creating the war

void LegionTestManager::signIn() {
    constexpr int kLevel = 60, kHeroes = 18;
    constexpr int64_t kLegion = 22345;
    // Each of the three parts is sent only if the client lacks it, so a player who is already
    // logged in keeps the own id, heroes and legion.
    if (GamePlayer::instance().getPlayerID() == 0) {
        tell<msg::msgs10200>([&](auto& push) {
            push.set_id(newId());
            push.set_name("role-1-1");
            push.set_level(kLevel);
            push.set_icon(1);
        });
    }
    if (HeroManager::instance().getHeroGotCount() == 0) {
        tell<msg::msgs10400>([&](auto& push) {
            for (const HeroConfig& row : HeroConfig::rows()) {
                // Takes the first 18 heroes of the table, or all of them if there are fewer.
                if (push.hero_list_size() == kHeroes) break;
                msg::msghero& hero = *push.add_hero_list();
                hero.set_id(newId());
                hero.set_type_id(row.id);
                hero.set_level(kLevel);
                hero.set_quality(row.quality);
            }
        });
    }
    if (!FamilyManager::instance().hasFamily()) tell<msg::msgs12109>([](auto& push) { push.set_group_id(kLegion); });
}

void LegionTestManager::createMap() {
    constexpr int64_t kRes = 20000;
    // Has to come first, because the code below reads the ids of the player and the legion from
    // the client's managers.
    signIn();
    // Also removes the troops and marches of an earlier war, so this can be called again.
    m_map.Clear();
    m_map.set_id(newId());
    m_map.set_map_type(static_cast<int>(m_isRescue ? GameMapType::kRescueMap : GameMapType::kLegionMap));
    // The rescue war starts in an hour, while the legion war started an hour ago.
    m_map.set_fight_time(serverTime() + (m_isRescue ? kHour : -kHour));
    msg::legiongeren& own = *m_map.mutable_geren();
    own.set_group_id(FamilyManager::instance().getMyFamilyId());
    // The number of formations. onUpdateBianDuiRequest() accepts indexes up to it, and
    // everySecond() checks the same range.
    own.set_max_count(m_isRescue ? 1 : 3);
    if (!m_isRescue) {
        m_map.set_map_level(1);
        own.set_food(kRes);
        own.set_coin(kRes);
        own.set_ore(kRes);
    }
    // The legions must exist before makeCitys() can give them cities.
    makeLegions();
    makeCitys();
}

void LegionTestManager::makeLegions() {
    constexpr int kLegions = 4, kMembers = 10;
    for (int number = 1; number <= kLegions; ++number) {
        msg::legiongroup& legion = *m_map.add_group_list();
        // The first legion is the player's and takes the id that createMap() has stored before.
        // The others get new ids.
        legion.set_group_id(number == 1 ? m_map.geren().group_id() : newId());
        legion.set_group_name("group" + std::to_string(number));
        legion.set_group_jifen(randomBetween(100, 1000));
        if (!m_isRescue) legion.set_trick_value(randomBetween(3, 10) * 100);
        for (int member = 1; member <= kMembers; ++member) {
            msg::legionrole& role = *legion.add_role_list();
            // The player is the first member of the first legion. The name built below is then
            // role-1-1, the same as in signIn().
            const bool isPlayer = number == 1 && member == 1;
            role.mutable_base()->set_id(isPlayer ? GamePlayer::instance().getPlayerID() : newId());
            role.mutable_base()->set_name("role-" + std::to_string(number) + "-" + std::to_string(member));
            role.mutable_base()->set_icon(1);
            role.mutable_base()->set_cur_rank_level(randomBetween(1, 15));
            role.set_group_id(legion.group_id());
            role.set_group_office(1);
        }
    }
}

void LegionTestManager::makeCitys() {
    auto& legions = *m_map.mutable_group_list();
    const auto citys = m_isRescue ? shareOut<RescueEmperorCityConfig>(legions) : shareOut<LegionCityConfig>(legions);
    for (const auto& [row, owner] : citys) *m_map.add_city_list() = makeCity(*row, owner);
    // Legion 1 also gets city 118, and legion 2 its neighbour 119. In the rescue war, they get the cities 8 and 9.
    const auto give = [&](int64_t cityId, int legion) {
        // Returns null if the map of this war doesn't have the city. Only the owner changes here.
        // A city that makeCity() has made as neutral keeps level 1 and gets no stock.
        msg::legioncity* city = getCity(cityId);
        if (city) city->set_group_id(legions[legion - 1].group_id());
        return city;
    };
    msg::legioncity* first = give(m_isRescue ? 8 : 118, 1);
    give(m_isRescue ? 9 : 119, 2);
    if (first && !m_isRescue) first->set_build_type(static_cast<int>(LegionBuildType::kArrowTower));
}

msg::legioncity LegionTestManager::makeCity(const WarCityRow& row, int64_t legionId) {
    constexpr int64_t kStock = 10000, kGarrisonIn = 1000;
    using enum LegionBuildType;
    // The rescue war treats cities without an initial building as main cities.
    const bool hasMainCity = m_isRescue && row.initial_change_tpye == kNone;
    const LegionBuildType building = hasMainCity ? kMainCity : row.initial_change_tpye;
    msg::legioncity city;
    city.set_city_id(row.id);
    city.set_build_type(static_cast<int>(building));
    city.set_group_id(legionId);
    city.set_level(legionId > 0 ? randomBetween(1, 5) : 1);
    if (!m_isRescue) city.set_tech_state(static_cast<int>(LegionBuildState::kNormal));
    // Neutral cities end here, without stock, garrison time or technologies.
    if (legionId == 0) return city;
    if (building == kArrowTower || building == kBoltTower) city.set_damage(randomBetween(10, 100));
    if (building == kBarracks) city.set_force_num(kStock);
    if (building == kWarehouse || building == kMintage) city.set_ore_num(kStock);
    // Times are in seconds of the server clock, so the next garrison is possible in 1000 seconds.
    city.set_cf_next_time(serverTime() + kGarrisonIn);
    if (!m_isRescue) setTechs(city);
    return city;
}

// Replaces the technologies by those of the current building, all at level 1. The build type has
// to be set before the call. A building without a row for level 1 ends with an empty list.
void LegionTestManager::setTechs(msg::legioncity& city) const {
    city.clear_tech_list();
    const auto row = LegionChangeLevelConfig::of(static_cast<LegionBuildType>(city.build_type()), 1);
    if (!row) return;
    for (const auto& [type, highest] : row->technology) {
        msg::legiontech& tech = *city.add_tech_list();
        tech.set_tech_type(static_cast<int>(type));
        tech.set_level(1);
    }
}

// ---------------------------------------------------------------- content of the map

msg::legioncity* LegionTestManager::getCity(int64_t id) {
    return findBy(m_map.mutable_city_list(), id, &msg::legioncity::city_id);
}
msg::legiontroop* LegionTestManager::getTroop(int64_t id) {
    return findBy(m_map.mutable_troop_list(), id, &msg::legiontroop::id);
}
// Goes from the position of a formation to its entry in biandui_list and from there by troop_id to
// the troop. Returns null if either is missing, for example before the player has saved this
// formation.
msg::legiontroop* LegionTestManager::getTeam(int64_t index) {
    const msg::biandui* team = findBy(m_map.mutable_geren()->mutable_biandui_list(), index, &msg::biandui::pos);
    return team ? getTroop(team->troop_id()) : nullptr;
}

// Creates a march that starts now, and returns it without notifying the client. The caller first
// adds the cargo and then calls onMarchChangedNotify(). The march belongs to the legion that owns
// the city of departure, whatever the troop is.
msg::legionmarch& LegionTestManager::addMarch(const msg::legiontroop& troop, int64_t from, int64_t to,
                                              int64_t seconds) {
    msg::legionmarch& march = *m_map.add_march_list();
    march.set_id(newId());
    march.set_troop_id(troop.id());
    march.set_from_city(from);
    march.set_to_city(to);
    march.set_starttime(serverTime());
    march.set_endtime(serverTime() + seconds);
    if (const msg::legioncity* city = getCity(from)) march.set_group_id(city->group_id());
    return march;
}

// Moves a troop to a state and a city, and updates the guard lists and the client. A city's guard
// list contains a troop only while it defends there, so other code should change state and city
// together through this function. A city id of 0 is used for troops that are in no city. Values
// such as the end time must be set before the call, since the troop is sent from here.
void LegionTestManager::station(msg::legiontroop& troop, LegionTroopState state, int64_t cityId) {
    const int64_t id = troop.id();
    // The old city has to be found before city_id is overwritten below.
    msg::legioncity *left = getCity(troop.city_id()), *entered = getCity(cityId);
    const bool leaves = left && std::ranges::count(left->guard_troop_list(), id) > 0;
    if (leaves) {
        auto& guards = *left->mutable_guard_troop_list();
        guards.erase(std::remove(guards.begin(), guards.end(), id), guards.end());
    }
    troop.set_state(static_cast<int>(state));
    troop.set_city_id(cityId);
    const bool guards = entered && state == LegionTroopState::kDefensive;
    // The id was removed above if it was in this list, so a troop that is stationed again in the
    // same city isn't listed twice.
    if (guards) entered->add_guard_troop_list(id);
    onUpdateTroopNotify(troop);
    // A troop that moves its defence from city 8 to city 9 causes a message for both. If it
    // becomes idle in city 8, both pointers are the same, and only the next line sends the city.
    // On departure to city 0, only this line does.
    if (leaves && left != entered) onUpdateCityNotify(*left);
    if (guards || (leaves && left == entered)) onUpdateCityNotify(*entered);
}

// ---------------------------------------------------------------- the map and the formations

void LegionTestManager::onGetMapInfoRequest(const msg::msgc13000&) {
    tell<msg::msgs13000>([&](auto& reply) {
        reply.set_err_code(0);
        *reply.mutable_map() = m_map;
    });
}

void LegionTestManager::onUpdateBianDuiRequest(const msg::msgc13004& request) {
    msg::legiongeren& own = *m_map.mutable_geren();
    // Positions count from 1. With three formations, 0 and 4 are ignored without a reply.
    if (request.index() < 1 || request.index() > own.max_count()) return;
    msg::biandui* team = findBy(own.mutable_biandui_list(), request.index(), &msg::biandui::pos);
    msg::legiontroop* troop = getTeam(request.index());
    // The first time a position is saved, a troop and its formation are created together. Later
    // requests reuse both, so the troop keeps its id, state and city.
    if (!team || !troop) {
        troop = m_map.add_troop_list();
        troop->set_id(newId());
        troop->set_role_id(GamePlayer::instance().getPlayerID());
        troop->set_state(static_cast<int>(LegionTroopState::kIdle));
        team = own.add_biandui_list();
        team->set_troop_id(troop->id());
        team->set_pos(request.index());
    }
    team->set_name(request.name());
    // The cards are built anew, so the soldiers and the cargo of the former cards are gone, even
    // for heroes who stay in the formation.
    troop->clear_card_list();
    for (int i = 0; i < request.card_list_size(); ++i) {
        msg::legioncard& card = *troop->add_card_list();
        card.set_id(request.card_list(i));
        card.set_pos(i + 1);
        fillCard(card);
    }
    // The troop goes first, because the formation in the reply refers to it by id.
    onUpdateTroopNotify(*troop);
    tell<msg::msgs13004>([&](auto& reply) {
        reply.set_err_code(0);
        *reply.mutable_biandui_info() = *team;
    });
}

void LegionTestManager::onAddHpRequest(const msg::msgc13005& request) {
    constexpr int64_t kTime = 600;
    msg::legiontroop* troop = getTeam(request.index());
    if (!troop) return;
    // Uses only complete pairs: three cards with two numbers fill two cards.
    for (int i = 0; i < std::min(request.card_list_size(), request.hp_list_size()); ++i) {
        msg::legioncard* card = findBy(troop->mutable_card_list(), request.card_list(i), &msg::legioncard::id);
        if (!card) continue;
        fillCard(*card);
        card->set_res_type(request.res_type());
        // The soldiers wait as cargo. They are added to hp only when the time is over, so
        // onUndoAddHpRequest() can simply drop them.
        card->set_res_num(request.hp_list(i));
    }
    troop->set_endtime(serverTime() + kTime);
    // The troop is assigned to the city now but doesn't guard it until onAddHpFinishNotify().
    station(*troop, LegionTroopState::kAddHp, request.city_id());
    confirm<msg::msgs13005>(request);
}

// Only in the rescue war, where soldiers are free.
void LegionTestManager::onGarrisonRequest(const msg::msgc14005& request) {
    msg::legiontroop* troop = getTeam(request.index());
    if (!troop || !getCity(request.city_id())) return;
    for (msg::legioncard& card : *troop->mutable_card_list()) {
        fillCard(card);
        // Must follow fillCard(), which updates the maximum.
        card.set_hp(card.max_hp());
    }
    unload(*troop);
    station(*troop, LegionTroopState::kDefensive, request.city_id());
    confirm<msg::msgs14005>(request);
}

void LegionTestManager::onUndoAddHpRequest(const msg::msgc13006& request) {
    msg::legiontroop* troop = getTeam(request.index());
    if (!troop) return;
    unload(*troop);
    troop->set_endtime(0);
    troop->set_add_speed_time(0);
    // The troop stays in its city with the soldiers that it had before the healing.
    station(*troop, LegionTroopState::kIdle, troop->city_id());
    confirm<msg::msgs13006>(request);
}

void LegionTestManager::onAddHpSpeedRequest(const msg::msgc13007& request) {
    msg::legiontroop* troop = getTeam(request.index());
    if (!troop) return;
    // The remaining time is halved and rounded up: 101 seconds become 51, and 5 become 3. One
    // second stays one second, so the end is left to everySecond().
    troop->set_endtime(halved(troop->endtime()));
    troop->set_add_speed_time(troop->add_speed_time() + 1);
    onUpdateTroopNotify(*troop);
    confirm<msg::msgs13007>(request);
}

void LegionTestManager::onAddHpFinishNotify(msg::legiontroop& troop, int64_t index) {
    troop.set_endtime(0);
    troop.set_add_speed_time(0);
    for (msg::legioncard& card : *troop.mutable_card_list()) {
        // Cards without waiting soldiers are left alone. For the others, 300 soldiers and 200
        // waiting ones become 500, and the cargo is cleared so that it can't be added again.
        if (card.res_type() != static_cast<int>(LegionTransType::kHp)) continue;
        card.set_hp(card.hp() + card.res_num());
        card.set_res_type(0);
        card.set_res_num(0);
    }
    // Leaving the healing state also keeps everySecond() from finishing the same troop again. From
    // now on, the city lists it as a guard.
    station(troop, LegionTroopState::kDefensive, troop.city_id());
    tell<msg::msgs13008>([index](auto& push) { push.set_index(index); });
}

void LegionTestManager::onClearTroopHpRequest(const msg::msgc13012& request) {
    msg::legiontroop* troop = getTeam(request.index());
    // Only a troop that defends a city can be dismissed. In other states the request is ignored
    // without a reply.
    if (!troop || !isIn(*troop, LegionTroopState::kDefensive)) return;
    unload(*troop);
    for (msg::legioncard& card : *troop->mutable_card_list()) card.set_hp(0);
    station(*troop, LegionTroopState::kIdle, troop->city_id());
    confirm<msg::msgs13012>(request);
}

// ---------------------------------------------------------------- marches

void LegionTestManager::onCreateMarchRequest(const msg::msgc13009& request) {
    constexpr int64_t kTime = 300;
    msg::legiontroop* troop = getTeam(request.index());
    if (!troop || !getCity(request.from_city()) || !getCity(request.to_city())) return;
    int64_t sum = 0;
    // The cargo is assigned by the position of the card, not by its id. With two cards and the
    // numbers 100, 200 and 50, the march carries 300, because the third number has no card.
    for (int i = 0; i < std::min(troop->card_list_size(), request.res_list_size()); ++i) {
        troop->mutable_card_list(i)->set_res_type(request.res_type());
        troop->mutable_card_list(i)->set_res_num(request.res_list(i));
        sum += request.res_list(i);
    }
    msg::legionmarch& march = addMarch(*troop, request.from_city(), request.to_city(), kTime);
    march.set_res_type(request.res_type());
    march.set_res_num(sum);
    // On the road the troop is in no city, so it also leaves the guard list of the city that it
    // has defended.
    station(*troop, LegionTroopState::kMarch, 0);
    onMarchChangedNotify(march);
    tell<msg::msgs13009>([&](auto& reply) {
        reply.set_err_code(0);
        reply.set_march_id(march.id());
    });
}

void LegionTestManager::onMarchAddSpeedRequest(const msg::msgc13016& request) {
    msg::legionmarch* march = findBy(m_map.mutable_march_list(), request.march_id(), &msg::legionmarch::id);
    if (!march) return;
    // Even if the new end has been reached, the march stays in the list until everySecond() finds
    // it.
    march->set_endtime(halved(march->endtime()));
    march->set_addspeedtime(march->addspeedtime() + 1);
    onMarchChangedNotify(*march);
    confirm<msg::msgs13016>(request);
}

// The march must be in the list, since the result of the search isn't checked. everySecond()
// passes ids that it has just read from there.
void LegionTestManager::onMarchFinishNotify(int64_t marchId) {
    auto& marchs = *m_map.mutable_march_list();
    const auto found = std::ranges::find(marchs, marchId, &msg::legionmarch::id);
    // This has to be a copy, because erase() destroys the record and the code below still needs
    // it.
    const msg::legionmarch march = *found;
    marchs.erase(found);
    if (msg::legiontroop* troop = getTroop(march.troop_id())) {
        // Soldiers stay as guards of the city they reach. With other cargo, the troop drops it on
        // arrival and is idle in no city, ready for a new order.
        const bool stays = march.res_type() == static_cast<int>(LegionTransType::kHp);
        if (!stays) unload(*troop);
        station(*troop, stays ? LegionTroopState::kDefensive : LegionTroopState::kIdle, stays ? march.to_city() : 0);
    }
    tell<msg::msgs13010>([marchId](auto& push) { push.add_arrive_march_list(marchId); });
}

void LegionTestManager::everySecond() {
    for (int64_t index = 1; index <= m_map.geren().max_count(); ++index) {
        msg::legiontroop* troop = getTeam(index);
        if (troop && isIn(*troop, LegionTroopState::kAddHp) && troop->endtime() <= serverTime())
            onAddHpFinishNotify(*troop, index);
    }
    // The ids are collected first, because onMarchFinishNotify() erases from the list that this
    // loop reads.
    std::vector<int64_t> arrived;
    for (const msg::legionmarch& march : m_map.march_list()) {
        if (march.endtime() <= serverTime()) arrived.push_back(march.id());
    }
    for (const int64_t id : arrived) onMarchFinishNotify(id);
}

// ---------------------------------------------------------------- cities

void LegionTestManager::onClearChengFangCreateTimeRequest(const msg::msgc13014& request) {
    constexpr int64_t kNextIn = 300;
    constexpr int kQuality = 1;
    msg::legioncity* city = getCity(request.city_id());
    const auto map = LegionMapRoomConfig::of(static_cast<int>(m_map.map_type()), static_cast<int>(m_map.map_level()));
    // Without a level for this map or a garrison row of this quality, the row is null and the
    // request is ignored.
    const auto row = map ? LegionDefenseNpcConfig::of(*map, kQuality) : nullptr;
    if (!city || !row) return;
    // The city refers to this troop through cf_list. station() isn't used, so the troop doesn't
    // appear in the guard list.
    msg::legiontroop& troop = *m_map.add_troop_list();
    troop.set_id(newId());
    troop.set_role_id(GamePlayer::instance().getPlayerID());
    troop.set_city_id(city->city_id());
    troop.set_state(static_cast<int>(LegionTroopState::kDefensive));
    troop.set_type(static_cast<int>(LegionTroopType::kChengFang));
    for (size_t i = 0; i < row->hero.size(); ++i) {
        const auto values = HeroNpcConfig::find(row->hero[i].first);
        const auto leader = BehaviorConfig::find(row->hero[i].second);
        if (!values || !leader) continue;
        msg::legioncard& card = *troop.add_card_list();
        card.set_id(newId());
        card.set_card_type(leader->hero_id);
        card.set_star(1);
        card.set_level(values->level);
        card.set_fight_power(100);
        // The position follows the row, not the number of cards added. If the second of three
        // heroes is skipped, the positions are 1 and 3.
        card.set_pos(static_cast<int64_t>(i) + 1);
        card.set_hp(static_cast<int64_t>(values->kMaxHp));
        card.set_max_hp(card.hp());
    }
    city->set_cf_next_time(serverTime() + kNextIn);
    msg::chengfang& unit = *city->add_cf_list();
    unit.set_config_id(row->id);
    unit.set_troop_id(troop.id());
    unit.set_quality(kQuality);
    // The troop goes before the city, so that the client knows it when the city's new unit refers
    // to it.
    onUpdateTroopNotify(troop);
    onUpdateCityNotify(*city);
    confirm<msg::msgs13014>(request);
}

void LegionTestManager::onTrainChengFangOnceKeyRequest(const msg::msgc13015& request) {
    msg::legioncity* city = getCity(request.city_id());
    if (!city) return;
    const auto quality = static_cast<int>(ArgConfig::getNumber("legion_war_city_npc_train_quality"));
    // One request raises all units of the city to the configured quality. Their troops stay
    // unchanged.
    for (msg::chengfang& unit : *city->mutable_cf_list()) unit.set_quality(quality);
    onUpdateCityNotify(*city);
    confirm<msg::msgs13015>(request);
}

void LegionTestManager::onRebuildCityRequest(const msg::msgc13017& request) {
    msg::legioncity* city = getCity(request.city_id());
    if (!city) return;
    city->set_build_type(request.build_type());
    // Must follow the new build type, which it reads. The technologies start again at level 1,
    // even if the type is the same as before.
    setTechs(*city);
    onUpdateCityNotify(*city);
    confirm<msg::msgs13017>(request);
}

void LegionTestManager::onRemoveCityBuildRequest(const msg::msgc13018& request) {
    msg::legioncity* city = getCity(request.city_id());
    if (!city) return;
    city->set_build_type(0);
    city->clear_tech_list();
    onUpdateCityNotify(*city);
    confirm<msg::msgs13018>(request);
}

void LegionTestManager::onUpgradeTechRequest(const msg::msgc13019& request) {
    msg::legioncity* city = getCity(request.city_id());
    msg::legiontroop* troop = getTeam(request.biandui_index());
    if (!city || !troop || !findBy(city->mutable_tech_list(), request.tech_type(), &msg::legiontech::tech_type)) return;
    // The troop keeps its city but stops guarding it.
    station(*troop, LegionTroopState::kTechAddSpeed, troop->city_id());
    // station() sends the city only if its guard list changes, so it is sent here for an idle
    // troop too.
    onUpdateCityNotify(*city);
    // confirm() doesn't copy the formation, the speed-up or the position, so this reply is filled
    // by hand.
    tell<msg::msgs13019>([&](auto& reply) {
        reply.set_err_code(0);
        reply.set_city_id(request.city_id());
        reply.set_tech_type(request.tech_type());
        reply.set_biandui_index(request.biandui_index());
        reply.set_add_speed_id(request.add_speed_id());
        reply.set_pos(request.pos());
        reply.set_is_rate(request.is_rate());
    });
}

void LegionTestManager::onChangeTechStateRequest(const msg::msgc13020& request) {
    msg::legioncity* city = getCity(request.city_id());
    if (!city || !findBy(city->mutable_tech_list(), request.tech_type(), &msg::legiontech::tech_type)) return;
    onUpdateCityNotify(*city);
    confirm<msg::msgs13020>(request);
}

void LegionTestManager::onUseLegionJunCeRequest(const msg::msgc13028& request) {
    const bool isForAll = request.type() == static_cast<int>(LegionStrategyType::kHuanBing);
    tell<msg::msgs13028>([&](auto& reply) {
        reply.set_err_code(0);
        // This type applies to no single city, so the reply has city 0 instead of the requested
        // one.
        reply.set_city_id(isForAll ? 0 : request.city_id());
        reply.set_type(request.type());
    });
}

// ---------------------------------------------------------------- functions for tests

void LegionTestManager::changeCityState(int cityId, LegionCityState state) {
    msg::legioncity* city = getCity(cityId);
    // Without a change there is no message, so repeated calls don't disturb the client.
    if (!city || city->state() == static_cast<int>(state)) return;
    city->set_state(static_cast<int>(state));
    onUpdateCityNotify(*city);
}

void LegionTestManager::changeCityOnwer(int cityId, int64_t legionId) {
    msg::legioncity* city = getCity(cityId);
    if (!city || city->group_id() == legionId) return;
    city->set_group_id(legionId);
    onUpdateCityNotify(*city);
}

// The names come from makeLegions(), so "group2" chooses the second legion. With an unknown name,
// the city goes to the player's own legion.
void LegionTestManager::changeCityToOur(int cityId, const std::string& legionName) {
    const auto legion = std::ranges::find(m_map.group_list(), legionName, &msg::legiongroup::group_name);
    changeCityOnwer(cityId, legion == m_map.group_list().end() ? m_map.geren().group_id() : legion->group_id());
}

void LegionTestManager::changeCityToMy(int cityId) { changeCityOnwer(cityId, m_map.geren().group_id()); }

// Starts a march from a city of another legion, with a new troop of six cards. Nothing happens if
// the city of departure is unknown, neutral or the player's own. The city of arrival isn't
// checked. After 120 seconds, everySecond() ends the march like one of the player's.
void LegionTestManager::createEnemyMarch(const EnemyMarch& order) {
    constexpr int kCards = 6, kFirstHero = 10002;
    constexpr int64_t kTime = 120, kHp = 2000;
    const msg::legioncity* from = getCity(order.fromCity);
    if (!from || from->group_id() == 0 || from->group_id() == m_map.geren().group_id()) return;
    const auto legion = std::ranges::find(m_map.group_list(), from->group_id(), &msg::legiongroup::group_id);
    if (legion == m_map.group_list().end()) return;
    msg::legiontroop& troop = *m_map.add_troop_list();
    troop.set_id(newId());
    // The troop belongs to the legion's first member. This needs at least one role, and
    // makeLegions() creates ten.
    troop.set_role_id(legion->role_list(0).base().id());
    troop.set_city_id(order.fromCity);
    troop.set_state(static_cast<int>(LegionTroopState::kDefensive));
    troop.set_type(static_cast<int>(LegionTroopType::kRoleTroop));
    for (int i = 0; i < kCards; ++i) {
        msg::legioncard& card = *troop.add_card_list();
        card.set_id(newId());
        // The six cards get the types 10002 to 10007.
        card.set_card_type(kFirstHero + i);
        card.set_star(1);
        card.set_level(10);
        card.set_fight_power(1000);
        card.set_pos(i + 1);
        card.set_hp(kHp);
        card.set_max_hp(kHp);
    }
    onUpdateTroopNotify(troop);
    msg::legionmarch& march = addMarch(troop, order.fromCity, order.toCity, kTime);
    // The type decides what happens on arrival: with kHp the troop becomes a guard of the city,
    // otherwise it becomes idle. Both values must be set before the march is sent.
    march.set_res_type(static_cast<int>(order.transType));
    march.set_res_num(order.resNum);
    onMarchChangedNotify(march);
}
