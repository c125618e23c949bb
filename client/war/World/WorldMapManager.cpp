/*
 * Keeps the client's copy of the world map in step with the server. The constructor registers the
 * message handlers: one message fills the whole map, and later ones replace single cities, marches
 * or lords in it. After most changes, observers get a callback and other listeners an event, sent
 * once the new data is stored. Whatever runs out without a message is found by tick(). The request
 * methods at the end only send; the data changes when the server answers.
 */
#include "World/WorldMapManager.h"

#include <algorithm>
#include <functional>
#include <map>
#include <nlohmann/json.hpp>
#include <set>
#include <tuple>

#include "Net/Socket.h"
#include "Player/InitData.h"
#include "Player/SecondsUntil.h"
#include "RedDot/RedDotManager.h"
#include "Scene.h"
#include "Serialize.h"
#include "UI/PopDialogManager.h"
#include "Util/FindIn.h"
#include "Util/Record.h"
#include "Util/Text.h"
#include "WarMap/GameMapManager.h"
#include "WarWeek/EntrantManager.h"
#include "World/WorldEvents.h"
#include "platform/Files.h"
#include "platform/Label.h"
#include "proto/Map.pb.h"
#include "proto/Map1.pb.h"
#include "proto/Match.pb.h"
#include "shared/lord/PlayerAttr.h"
#include "shared/war/CityConfig.h"

using enum MatchRelationType;

namespace {

constexpr const char* kTipFile = "FightTimeTip";

template <class Event>
void tell(const Event& event) {
    // These events carry no data. Listeners query the manager instead, so an event must be sent
    // after the change has been stored.
    EventDispatcher::instance().dispatcher(event);
}

// Adds requests between lords, by the id of the other lord.
template <class List>
void addRequests(std::map<int64_t, MatchRelationType>& requests, const List& list) {
    // There is one entry for each lord, so a later request to or from the same lord replaces the
    // earlier one.
    for (const msg::msgrelation& request : list)
        requests[request.target_id()] = static_cast<MatchRelationType>(request.relation_type());
}

// The dot depends on the player's received requests, so code that changes them has to send
// world_map_relation_changed.
const RedDot diplomacyDot(
    {.node = "sceneUI.panel_btns.diplomatic", .events = {world_map_relation_changed}, .check = [] {
         return GamePlayer::instance().isInWorld() && WorldMapManager::instance().hasRecvRelationRequest();
     }});

}  // namespace

// The first match decides the identity: a lord with colleagues is kJun even if he also has an
// ally, then a master makes him kChen, then an ally makes him kAlly. The index is raised to at
// least 1. The relation to the player and the mark aren't in the message; refreshTies() works them
// out.
WorldRole::WorldRole(const msg::msgmaprole& info)
    : id(info.id()),
      name(info.name()),
      level(info.level()),
      icon(info.icon()),
      effect(info.role_effect()),
      rankLv(info.cur_rank_level()),
      serverId(info.server_id()),
      index(std::max(info.index(), 1)),
      citySkin(info.city_skin()),
      marchSkin(info.mount_skin()),
      mainCity(info.main_city()),
      citys(info.city_list().begin(), info.city_list().end()),
      groupId(info.group_id()),
      groupName(info.group_name()),
      identity(info.colleague_list_size() > 0 ? kJun
               : info.master() > 0            ? kChen
               : info.ally() > 0              ? kAlly
                                              : kSingle),
      master(info.master()),
      ally(info.ally()),
      colleagues(info.colleague_list().begin(), info.colleague_list().end()),
      isKillHanXianDi(info.is_kill_hanxiandi()) {
    addRequests(received, info.request_list());
    addRequests(sent, info.send_list());
}

// ---------------------------------------------------------------- messages of the server

static const MapOfWar emperorMap(GameMapType::kEmperorMap, [] { return &worldMap(); });

WorldMapManager::WorldMapManager() {
    listen(&WorldMapManager::onGetMapInfoReply);
    listen<msg::msgs11110>([this](const msg::msgs11110& push) {
        m_food = push.food();
        m_copper = push.coin();
        // The ids and the numbers are parallel lists, so the loop stops at the end of the shorter
        // one.
        for (int i = 0; i < std::min(push.city_id_size(), push.reserve_force_num_size()); ++i) {
            const auto city = m_cities.find(push.city_id(i));
            if (city == m_cities.end()) continue;
            // The stored message is constant, so a copy is edited and the city is rebuilt. This
            // bypasses setCity() on purpose of cost: observers get a single onResChanged after the
            // loop instead of a city change for each entry.
            msg::msgcity info = city->second.getInfo();
            info.set_reserve_force_num(push.reserve_force_num(i));
            city->second = WorldCity(info);
        }
        notifyObservers(&WorldMapObserver::onResChanged);
    });
    listen<msg::msgs11128>([this](const msg::msgs11128& push) {
        // Only the items in the message are updated, and the others keep their last use.
        // getLeftUseCD() derives the waiting time from these values.
        for (const msg::msgmapitemuse& use : push.item_use_list()) m_planUses[use.item_id()] = use.last_use_time();
        notifyObservers(&WorldMapObserver::onStgItemChanged);
    });
    listen<msg::msgs11130>([this](const msg::msgs11130& push) {
        // Turns a bonus in percent into a factor, so 25 becomes 1.25. WorldCity::getProduct()
        // multiplies the output of each building by it.
        for (const msg::msgbuildingattr& attr : push.attr_list())
            m_outputs[static_cast<BuildType>(attr.building_type())] = 1 + attr.percent() / 100.0;
    });
    listen<msg::msgs11131>([this](const msg::msgs11131& push) {
        m_fightTime = push.fight_time();
        // The new time can end the protection at once, so it is checked here without waiting for
        // the next second.
        tick();
    });
    listen<msg::msgs11125>([this](const msg::msgs11125& push) {
        m_boxes = push.box_num();
        notifyObservers(&WorldMapObserver::onResChanged);
    });
    listenReply<msg::msgs11126>([this](const msg::msgs11126& reply) {
        // The count is reset before the observers are told, so that they no longer find boxes to
        // open.
        m_boxes = 0;
        RewardList rewards;
        for (int i = 0; i < std::min(reply.item_id_list_size(), reply.item_num_list_size()); ++i)
            rewards.emplace_back(reply.item_id_list(i), reply.item_num_list(i));
        g_scene->showReward(rewards);
        notifyObservers(&WorldMapObserver::onResChanged);
    });
    listen(player_attr_changed, [this](const PlayerAttrChange& change) {
        // The attribute also changes when the player enters a map, so the data is dropped only if
        // he is in no world afterwards.
        if (change.attrId == PlayerAttr::map_id && !GamePlayer::instance().isInWorld()) leaveMap();
    });
    // A player who logs in during the emperor war begins on the home screen, which needs the map for its warnings of
    // enemies.
    listen(init_data_finish, [this] {
        if (GamePlayer::instance().isInKingMap()) onGetMapInfoRequest();
    });
    listenToCities();
    listenToMarches();
    listenToRoles();
}

void WorldMapManager::listenToCities() {
    listen<msg::msgs11118>([this](const msg::msgs11118& push) { setCity(push.city()); });
    listenReply<msg::msgs11101>([this](const msg::msgs11101& reply) {
        m_searched.insert(reply.city().city_id());
        setCity(reply.city());
    });
    // Two replies bring the same kind of building list. The handlers hold copies of this lambda,
    // because the local variable is gone by the time a message arrives.
    const auto setBuilds = [this](const auto& reply) {
        changeCity(reply.city_id(),
                   [&reply](msg::msgcity& city) { *city.mutable_building_list() = reply.building_list(); });
    };
    listenReply<msg::msgs11102>([setBuilds](const msg::msgs11102& reply) {
        setBuilds(reply);
        // Sent after the list has been stored, so listeners already see the new end time of the
        // upgrade.
        tell(build_upgrade_start);
    });
    listenReply<msg::msgs11103>([setBuilds](const msg::msgs11103& reply) {
        setBuilds(reply);
        tell(city_create_build);
    });
    // Answers the upgrade of the main building, which has a request of its own, see
    // onUpgradeBuildRequest(). It brings the whole city instead of a building list.
    listenReply<msg::msgs11104>([this](const msg::msgs11104& reply) {
        setCity(reply.city());
        tell(build_upgrade_start);
    });
    listen<msg::msgs11105>([this](const msg::msgs11105& push) {
        changeCity(push.city_id(), [&push](msg::msgcity& city) { city.set_level(push.level()); });
    });
    listenReply<msg::msgs11106>([this](const msg::msgs11106& reply) {
        changeCity(reply.city_id(), [&reply](msg::msgcity& city) { *city.mutable_army_list() = reply.army_list(); });
        notifyObservers(&WorldMapObserver::onAddHeroHp);
        tell(add_troop_hp);
    });
    listenReply<msg::msgs11108>([this](const msg::msgs11108& reply) {
        // The reply replaces the whole list of armies, so a position that is missing from it
        // becomes empty.
        changeCity(reply.city_id(), [&reply](msg::msgcity& city) { *city.mutable_army_list() = reply.army_list(); });
    });
    listenReply<msg::msgs11111>([this](const msg::msgs11111& reply) {
        changeCity(reply.city_id(), [&reply](msg::msgcity& city) { city.set_auto_times(reply.times()); });
    });
    listenReply<msg::msgs11120>([this](const msg::msgs11120& reply) {
        changeCity(reply.city_id(), [&reply](msg::msgcity& city) { city.set_auto_change_force(reply.auto_()); });
    });
}

void WorldMapManager::listenToMarches() {
    listenReply<msg::msgs11107>([this](const msg::msgs11107& reply) {
        setMarch(reply.object());
        // Marks a march that the player has just sent. The pushes below go through setMarch() too,
        // but send only march_army_changed.
        tell(march_army_start);
    });
    listen<msg::msgs11117>([this](const msg::msgs11117& push) { setMarch(push.object()); });
    listen<msg::msgs11129>([this](const msg::msgs11129& push) { setMarch(push.object()); });
    listen<msg::msgs11127>([this](const msg::msgs11127& push) { removeMarch(push.id()); });
}

void WorldMapManager::listenToRoles() {
    listen<msg::msgs11124>([this](const msg::msgs11124& push) {
        setRole(push.role());
        // setRole() stores a fresh object without relation and mark, so both have to be worked out
        // again before anyone reads them.
        refreshTies();
    });
    listen<msg::msgs11115>([this](const msg::msgs11115& push) {
        const WorldRole* other = getRole(push.target_id());
        // The message is shown only to the lord who is named as the source, and only if the other
        // lord is on the map, because the text needs his name.
        if (!other || push.source_id() != GamePlayer::instance().getPlayerID()) return;
        const auto relation = static_cast<MatchRelationType>(push.relation_type());
        // kSingle means here that no relation came about, so it selects the text for a refusal.
        // Relations other than kAlly and kSingle share the third text.
        const char* text = relation == kAlly ? "World_allied" : relation == kSingle ? "World_refused" : "World_bound";
        g_scene->showMoneyTips(Serialize::format(text, Label::escape(other->name)));
    });
    listen(&WorldMapManager::onRequestsChanged);
    listen(&WorldMapManager::onRoleLost);
    listen<msg::msgs11136>([this](const msg::msgs11136& push) {
        for (const int64_t id : push.killer_list()) {
            if (WorldRole* role = findIn(m_roles, id, &WorldRole::id)) role->isKillHanXianDi = true;
        }
        g_scene->addNoticeBoard(Serialize::format("World_emperor", Label::escape(push.killer_name())));
    });
}

void WorldMapManager::onGetMapInfoReply(const msg::msgs11100& map) {
    // emplace() below doesn't overwrite existing entries, so without clearing first, a reloaded
    // map would keep its old cities and marches.
    m_cities.clear();
    m_marches.clear();
    m_roles.clear();
    m_mapType = map.map_type();
    m_startTime = map.start_time();
    m_fightTime = map.fight_time();
    m_food = map.food();
    m_copper = map.coin();
    m_searched = {map.search_city_list().begin(), map.search_city_list().end()};
    m_boxes = map.box_info_size();
    for (const msg::msgcity& city : map.city_list()) m_cities.emplace(city.city_id(), WorldCity(city));
    for (const msg::msgmapobject& march : map.object_list()) m_marches.emplace(march.id(), MarchArmy(march));
    for (const msg::msgmaprole& role : map.role_list()) setRole(role);
    // Set without telling anyone. If the protection was already over when the map was loaded,
    // tick() must not announce its end as news.
    m_isFighting = !isInProtected();
    // Has to run after all lords are stored, since relations and marks depend on the whole list.
    // It comes before onGetMapInfo, so observers find both ready.
    refreshTies();
    notifyObservers(&WorldMapObserver::onGetMapInfo);
}

// Replaces a city and reports what is different from before. Full and partial city messages both
// end here, except for the reserve soldiers of msgs11110, so the notifications are the same for
// all of them.
void WorldMapManager::setCity(const msg::msgcity& info) {
    const WorldCity city(info);
    const auto known = m_cities.find(city.getCityId());
    // Cities come into being only with the whole map. A message about one that isn't loaded is
    // dropped.
    if (known == m_cities.end()) return;
    const bool hasOwnerChanged = known->second.getOwnerId() != city.getOwnerId();
    // The old state must be read before the assignment below, which overwrites the entry that
    // known points to.
    const bool wasFighting = known->second.isFighting(), wasMy = known->second.isMy();
    known->second = city;
    // A search counts only for the owner at that time. After a change of hands, a city outside the
    // player's side needs a new one.
    if (hasOwnerChanged) m_searched.erase(city.getCityId());
    notifyObservers(&WorldMapObserver::onCityChanged, city.getCityId(), hasOwnerChanged);
    if (hasOwnerChanged) tell(city_owner_changed);
    // Follows onCityChanged, so observers have already seen the new owner when they learn that the
    // city is lost.
    if (wasMy && !city.isMy()) notifyObservers(&WorldMapObserver::onCityLost, city.getCityId());
    if (wasFighting != city.isFighting()) {
        notifyObservers(&WorldMapObserver::onCityFight, city.getCityId());
        tell(city.isFighting() ? fight_start : fight_end);
    }
    // Runs on each update during a fight, not only at its start, so that the battle data follows
    // the current queues.
    if (city.isFighting()) joinBattle(city);
    tell(city_state_changed);
}

// Applies a partial message to a copy of the city's full message and passes the result to
// setCity(), which compares it with the stored one. The change runs before this method returns, so
// it may hold references to the reply.
void WorldMapManager::changeCity(int cityId, const std::function<void(msg::msgcity&)>& change) {
    const WorldCity* city = getCity(cityId);
    if (!city) return;
    msg::msgcity info = city->getInfo();
    change(info);
    setCity(info);
}

// Passes on the report id and both queues as they are now. Side, name and soldiers of each army
// are worked out at this moment and not looked up later.
void WorldMapManager::joinBattle(const WorldCity& city) const {
    BattleDataManager::instance().addBattle({.cityId = city.getCityId(),
                                             .reportId = city.getReportId(),
                                             .defenceQueue = getBattleQueue(city.getDefenceQueue()),
                                             .attackQueue = getBattleQueue(city.getAttackQueue())});
}

void WorldMapManager::setMarch(const msg::msgmapobject& info) {
    const MarchArmy march(info);
    // The second value is true if the march was inserted and false if an entry with this id was
    // replaced. This decides which of the two callbacks the observers get.
    const bool isNew = m_marches.insert_or_assign(march.id, march).second;
    notifyObservers(isNew ? &WorldMapObserver::onAddMarchArmy : &WorldMapObserver::onUpdateMarchArmy, march);
    tell(march_army_changed);
}

void WorldMapManager::removeMarch(int64_t id) {
    // An unknown id changes nothing, so nobody is told.
    if (m_marches.erase(id) == 0) return;
    notifyObservers(&WorldMapObserver::onRemoveMarchArmy, id);
    tell(march_army_changed);
}

// Leaves the relation and the mark of the lord unset and the list unsorted, so callers must run
// refreshTies() afterwards. Adding a lord can move the whole vector, so pointers from getRole()
// must not be kept across this call.
void WorldMapManager::setRole(const msg::msgmaprole& info) {
    const WorldRole role(info);
    if (WorldRole* known = findIn(m_roles, role.id, &WorldRole::id))
        *known = role;
    else
        m_roles.push_back(role);
}

// Gives each lord a character of his name, which represents him on flags and cities. For the player, this is the first
// one. Two lords have the same character only if their names leave no other choice.
void WorldMapManager::assignMarks() {
    // The pointers stay valid because m_roles isn't resized or sorted until the marks are
    // assigned.
    std::vector<WorldRole*> roles;
    for (WorldRole& each : m_roles) roles.push_back(&each);
    const auto isPlayer = [](const WorldRole& each) { return each.id == GamePlayer::instance().getPlayerID(); };
    // False sorts before true, so the player comes first and the others follow by id. The marks
    // therefore don't depend on the current order of m_roles, which refreshTies() changes.
    std::ranges::sort(roles, {}, [&](const WorldRole* each) { return std::pair(!isPlayer(*each), each->id); });

    std::map<std::string, WorldRole*> owners;
    std::set<std::string> tried;
    // If all characters of a name are taken, an owner of one of them changes to another character of his own name.
    const std::function<bool(WorldRole&)> choose = [&](WorldRole& each) {
        // The player has just one choice, so nobody can push him off his first character. If he is
        // called Adam, Anna finds the A taken and gets the n.
        const int length = isPlayer(each) ? 1 : Text::utf8Len(each.name);
        // The first round takes a free character. Only if there is none does the second round ask
        // the owners of taken ones to move.
        for (const bool isFree : {true, false}) {
            for (int position = 1; position <= length; ++position) {
                const std::string mark = Text::getChar(each.name, position);
                if (owners.contains(mark) == isFree) continue;
                // Each character is tried once per search, which ends the recursion. Example
                // without the player: AB owns A, then a lord called A arrives. AB is asked to move
                // and takes B, and the newcomer gets A.
                if (!isFree && (!tried.insert(mark).second || !choose(*owners[mark]))) continue;
                owners[mark] = &each;
                return true;
            }
        }
        return false;
    };
    for (WorldRole* each : roles) {
        // This mark remains if no character can be found, so two lords can then share one.
        each->mark = Text::getChar(each->name, 1);
        tried.clear();
        choose(*each);
    }
    // Written only at the end, because a later lord can still move an earlier one to another
    // character.
    for (const auto& [mark, owner] : owners) owner->mark = mark;
}

// Sets the relation of each lord to the player. Lords of the same side are sorted together, the player's side first.
void WorldMapManager::refreshTies() {
    assignMarks();
    if (const WorldRole* found = getMainRole()) {
        const WorldRole own = *found;
        for (WorldRole& role : m_roles) {
            // The order of the checks matters. The player himself gets kSingle, so code that asks
            // for his side must compare the id as well. If his master is lord 7, lord 7 becomes
            // kJun, and another lord with master 7 becomes kTongPao.
            role.relation = role.id == own.id                                 ? kSingle
                            : role.id == own.master                           ? kJun
                            : std::ranges::count(own.colleagues, role.id) > 0 ? kChen
                            : role.id == own.ally                             ? kAlly
                            : own.master > 0 && role.master == own.master     ? kTongPao
                                                                              : kSingle;
        }
    }
    const auto forceOf = [](const WorldRole& role) {
        // Gives all members of a side the same number. A master and his followers share the
        // master's id, and the allies 12 and 30 both get 12, the smaller id.
        return role.master > 0 ? role.master : role.ally > 0 ? std::min(role.id, role.ally) : role.id;
    };
    std::ranges::stable_sort(m_roles, {}, [&, own = GamePlayer::instance().getPlayerID()](const WorldRole& role) {
        const bool isOurs = role.id == own || role.relation != kSingle;
        // The keys are compared from left to right, and false comes first: the player's side, then
        // the sides by number, and within a side the lords without a master before their
        // followers.
        return std::tuple(!isOurs, forceOf(role), role.master > 0);
    });
    notifyObservers(&WorldMapObserver::onMapRoleChanged);
    tell(world_map_relation_changed);
}

void WorldMapManager::onRequestsChanged(const msg::msgs11114& push) {
    WorldRole* own = findIn(m_roles, GamePlayer::instance().getPlayerID(), &WorldRole::id);
    if (!own) return;
    const auto remove = [](auto& requests, const auto& list) {
        for (const msg::msgrelation& request : list) requests.erase(request.target_id());
    };
    // Removals come before additions, so a lord who is in both lists of one message ends up with
    // the new request.
    remove(own->sent, push.del_send_list());
    remove(own->received, push.del_request_list());
    addRequests(own->sent, push.add_send_list());
    addRequests(own->received, push.add_request_list());
    notifyObservers(&WorldMapObserver::onMapRoleChanged);
    tell(world_map_relation_changed);
}

// Called when a lord has been defeated. A dialog opens only if the player has defeated him or has been defeated
// himself. Other defeats cause only a short message.
void WorldMapManager::onRoleLost(const msg::msgs11132& push) {
    const int64_t player = GamePlayer::instance().getPlayerID();
    const bool isOwnEnd = push.id() == player;
    if (isOwnEnd && push.kill_id() == 0) return;  // he has surrendered
    if (!isOwnEnd && push.kill_id() != player) return notifyObservers(&WorldMapObserver::onRoleBeaten, push.name());
    // After a victory, a player on the home screen gets no dialog. His own defeat is still
    // reported there.
    if (!isOwnEnd && g_scene->getType() == SceneType::kHomeScene) return;
    // His own defeat gets another dialog level and may also appear in the MenuScene, while a
    // victory is shown only in the WorldScene.
    PopDialogManager::instance().addPopDialog(
        {.name = "World.LoserShowPanel",
         .arg = std::make_shared<nlohmann::json>(nlohmann::json{{"coin", push.coin()},
                                                                {"food", push.food()},
                                                                {"city_num", push.city_num()},
                                                                {"name", push.name()},
                                                                {"kill_name", push.kill_name()},
                                                                {"city_name", push.city_name()},
                                                                {"isPlayer", isOwnEnd}}),
         .level = isOwnEnd ? DialogLevel::kTopLevel : DialogLevel::kForLevel,
         .scenes =
             isOwnEnd ? std::vector<std::string>{"WorldScene", "MenuScene"} : std::vector<std::string>{"WorldScene"},
         .bCheck = true});
}

void WorldMapManager::leaveMap() {
    if (!isInit()) return;
    // Everything is cleared before the observers are told, so their lookups find no city, march or
    // lord any more. m_mapType is kept on purpose, because isEmperorWar() still has to answer
    // after the player has left.
    m_cities.clear();
    m_marches.clear();
    m_roles.clear();
    m_searched.clear();
    m_outputs.clear();
    m_planUses.clear();
    m_boxes = 0;
    notifyObservers(&WorldMapObserver::onExitWorldMap);
}

// The server doesn't announce the end of the protection, of stratagems and of waiting times. So the client checks them
// every second.
void WorldMapManager::tick() {
    if (!isInit()) return;
    // The flag is touched only once the protection is over. exchange() returns its old value, so
    // the start of the fighting is announced a single time.
    if (!isInProtected() && !std::exchange(m_isFighting, true)) notifyObservers(&WorldMapObserver::onFightTimeStart);
    size_t stgs = 0;
    // Counts the stratagems that are still active in all cities. The size check avoids building a
    // list for cities that have none.
    for (const auto& [id, city] : m_cities) stgs += city.getInfo().state_list_size() > 0 ? city.getStgList().size() : 0;
    // Waiting times are added to the same count, so the end of either kind makes it smaller.
    for (int plan = 1; plan <= kPlanTypes; ++plan) stgs += getLeftUseCD(static_cast<JiCeType>(plan)) > 0;
    // Stores the new count and goes on only if it has dropped, for example from 3 to 2. An equal
    // or higher count sends nothing.
    if (std::exchange(m_stgs, stgs) <= stgs) return;
    notifyObservers(&WorldMapObserver::onStgItemChanged);
    tell(stg_end_update);
}

// ---------------------------------------------------------------- queries

int64_t WorldMapManager::getId() const { return isInit() ? GamePlayer::instance().getMapId() : 0; }
void WorldMapManager::enter(bool) { switchScene("World.WorldScene"); }

const WorldCity* WorldMapManager::getCity(int cityId) const { return findIn(m_cities, cityId); }

std::vector<int> WorldMapManager::getMyCitys() const {
    const WorldRole* own = getMainRole();
    if (!own) return {};
    std::vector<int> citys = own->citys;
    // Puts the main city first and keeps the order of the others. getOrigin() relies on this when
    // cities are equal.
    std::ranges::stable_partition(citys, [own](int city) { return city == own->mainCity; });
    return citys;
}

double WorldMapManager::getOutputFactor(BuildType type) const { return valueIn(m_outputs, type, 1.0); }

std::set<int> WorldMapManager::getTargets(int fromCity) const {
    std::set<int> targets;
    const auto row = CityConfig::find(fromCity);
    // An unknown city has no row and therefore no neighbours, so the result is empty.
    for (const int next : row ? row->neighborhood : std::vector<int>()) {
        const WorldCity* city = getCity(next);
        // During the protection, only neighbours of the player's side can be reached. Afterwards,
        // each loaded neighbour is a target.
        if (city && (city->isOur() || !isInProtected())) targets.insert(next);
    }
    return targets;
}

// Finds the player's city with the most soldiers of his own that borders on the target and isn't
// in a fight. Returns 0 if there is none.
int WorldMapManager::getOrigin(int toCity) const {
    int best = 0;
    int64_t max = 0;
    for (const int id : getMyCitys()) {
        const WorldCity* city = getCity(id);
        if (!city || city->isFighting() || !getTargets(id).contains(toCity)) continue;
        int64_t soldiers = 1;  // a city without soldiers is also possible; the next dialog says what is missing
        for (const auto& [pos, troop] : city->getRoleTroop(GamePlayer::instance().getPlayerID())) soldiers += troop.hp;
        // Only a higher number replaces the best city, so the first one wins a tie, and that is
        // the main city if it qualifies. Because the count starts at 1, even a city without
        // soldiers beats the initial 0.
        if (soldiers <= max) continue;
        max = soldiers;
        best = id;
    }
    return best;
}

const WorldRole* WorldMapManager::getRole(int64_t playerId) const { return findIn(m_roles, playerId, &WorldRole::id); }
const WorldRole* WorldMapManager::getMainRole() const { return getRole(GamePlayer::instance().getPlayerID()); }

// Uses the type of the loaded map, because the player's attribute map_type is reset when he leaves the map.
bool WorldMapManager::isEmperorWar() const { return m_mapType == static_cast<int>(PlayerMapType::kKing); }

int64_t WorldMapManager::getTeam(const WorldRole& role) const {
    // Followers count for their master only in the emperor war. Otherwise each lord is a team of
    // his own.
    return isEmperorWar() && role.master > 0 ? role.master : role.id;
}
size_t WorldMapManager::getTowns(const WorldRole& role) const {
    size_t towns = 0;
    // Adds up the whole team, so each member gets the same number. In the emperor war, a master
    // with 3 cities and followers with 2 and 1 all get 6.
    for (const WorldRole& other : m_roles) towns += getTeam(other) == getTeam(role) ? other.citys.size() : 0;
    return towns;
}

// Ranks the player's side by cities. With 5 on his side and other teams at 8, 5 and 3, one team is
// ahead, so the place is 2, and it is shared because of the team with 5.
std::pair<int, bool> WorldMapManager::getPlace() const {
    size_t towns = 0;  // the highest number on the player's side
    for (const WorldRole& role : m_roles) towns = std::max(towns, isOur(role.id) ? getTowns(role) : 0);
    int place = 1;
    bool isShared = false;
    for (const WorldRole& role : m_roles) {
        // Skips the player's side and the followers of other lords, so that each foreign team is
        // counted once, through its leader.
        if (isOur(role.id) || getTeam(role) != role.id) continue;
        place += getTowns(role) > towns;
        isShared = isShared || getTowns(role) == towns;
    }
    return {place, isShared};
}
bool WorldMapManager::isOur(int64_t playerId) const {
    const WorldRole* role = getRole(playerId);
    // The player's own relation is kSingle, so he has to be recognised separately. An id without a
    // lord on the map, such as the 0 of an unowned city, gives false.
    return role && (role == getMainRole() || role->relation != kSingle);
}
bool WorldMapManager::hasRecvRelationRequest() const {
    const WorldRole* own = getMainRole();
    return own && !own->received.empty();
}

std::vector<MarchArmy> WorldMapManager::getMarchArmyList(int64_t playerId) const {
    std::vector<MarchArmy> marches;
    for (const auto& [id, march] : m_marches) {
        if (march.ownerId == playerId) marches.push_back(march);
    }
    return marches;
}
std::vector<MarchArmy> WorldMapManager::getEnemyMarchArmyToMyCity() const {
    std::vector<MarchArmy> enemies;
    for (const auto& [id, march] : m_marches) {
        // A march can have arrived while its removal by the server is still to come. It is no
        // longer a threat on the way, so it is left out.
        if (march.isEnemyToMyCity() && march.getLeftTime() > 0) enemies.push_back(march);
    }
    return enemies;
}

BattleQueue WorldMapManager::getBattleQueue(const std::vector<MarchArmy>& armies) const {
    BattleQueue queue;
    for (const MarchArmy& army : armies) {
        const WorldRole* role = getRole(army.ownerId);
        // An entry needs the name of the lord, so armies whose owner isn't on the map are left
        // out. The order of the others stays, with the fighting army in front.
        if (role) queue.push_back({army.id, army.ownerId, army.isOur(), role->name, army.getTotalHp()});
    }
    return queue;
}

int WorldMapManager::getValueByUsingJice(JiCeType plan) const {
    const auto row = PlanShopConfig::find(static_cast<int>(plan));
    return row ? row->value : 0;
}
int64_t WorldMapManager::getLeftUseCD(JiCeType plan) const {
    const auto row = PlanShopConfig::find(static_cast<int>(plan));
    const int64_t used = row ? valueIn(m_planUses, row->itemId) : 0;
    // A plan that hasn't been used has the time 0 and no waiting time. If it was used at 1000 and
    // the pause is 600, it is ready at 1600, so 400 seconds are left at 1200.
    return used > 0 ? secondsUntil(used + WorldRules::planPause()) : 0;
}

int64_t WorldMapManager::getEndTime() const {
    // The end of the emperor war comes from its schedule. A match ends a fixed time after its own
    // start.
    return GamePlayer::instance().isInKingMap()
               ? EntrantManager::getFightTime(GameMapType::kEmperorMap, EntrantState::kFinish)
               : m_startTime + WorldRules::matchTime();
}
// Without a loaded map there is no protection, whatever m_fightTime still holds from the last one.
bool WorldMapManager::isInProtected() const { return isInit() && secondsUntil(m_fightTime) > 0; }

// ---------------------------------------------------------------- requests

void WorldMapManager::onGetMapInfoRequest() { Socket::instance().send(msg::msgc11100()); }

void WorldMapManager::onReleationApplyRequest(int64_t playerId, MatchRelationType relation) {
    Socket::instance().sendAndLock<msg::msgc11112>([&](auto& request) {
        request.set_target_id(playerId);
        request.set_relation_type(static_cast<int>(relation));
    });
}
void WorldMapManager::onRelationResponseRequest(int64_t playerId, bool isAccepted) {
    Socket::instance().sendAndLock<msg::msgc11113>([&](auto& request) {
        request.set_target_id(playerId);
        // The answer is a number and not a flag: 1 accepts and 2 refuses.
        request.set_answer(isAccepted ? 1 : 2);
    });
}
void WorldMapManager::onSurrenderRequest() { Socket::instance().sendAndLock(msg::msgc11119()); }

void WorldMapManager::onSearchCityRequest(int cityId) {
    Socket::instance().sendAndLock<msg::msgc11101>([cityId](auto& request) { request.set_city_id(cityId); });
}
void WorldMapManager::onUpgradeBuildRequest(int cityId, int pos) {
    // The main building has its own message without a position, because the city id is enough to
    // find it.
    if (pos == kMainBuild)
        return Socket::instance().sendAndLock<msg::msgc11104>([cityId](auto& request) { request.set_city_id(cityId); });
    Socket::instance().sendAndLock<msg::msgc11102>([=](auto& request) {
        request.set_city_id(cityId);
        request.set_pos(pos);
    });
}
void WorldMapManager::onCreateBuildRequest(int cityId, int pos, BuildType type) {
    Socket::instance().sendAndLock<msg::msgc11103>([=](auto& request) {
        request.set_city_id(cityId);
        request.set_pos(pos);
        request.set_building_type(static_cast<int>(type));
    });
}
void WorldMapManager::onAutoUpgradeRequest(int cityId, int times) {
    Socket::instance().sendAndLock<msg::msgc11111>([=](auto& request) {
        request.set_city_id(cityId);
        request.set_times(times);
    });
}
void WorldMapManager::onAutoFillRequest(int cityId, bool isAuto) {
    Socket::instance().sendAndLock<msg::msgc11120>([=](auto& request) {
        request.set_auto_(isAuto);
        request.set_city_id(cityId);
    });
}
void WorldMapManager::onAddHeroHpRequest(int cityId, const HeroHp& troops) {
    Socket::instance().sendAndLock<msg::msgc11106>([&](auto& request) {
        request.set_city_id(cityId);
        // Heroes and soldiers go into two separate lists, so both must have the same order and
        // length. Each number has to fit into an int.
        for (const int64_t hero : troops.heros) request.add_card_id(hero);
        for (const int64_t hp : troops.hp) request.add_force_num(static_cast<int>(hp));
    });
}
void WorldMapManager::onStationHeroRequest(int cityId, int pos, int64_t hero) {
    Socket::instance().sendAndLock<msg::msgc11108>([=](auto& request) {
        request.set_city_id(cityId);
        request.set_pos(pos);
        request.set_card_id(hero);
    });
}
void WorldMapManager::onDismissRequest(int cityId, int pos) {
    Socket::instance().sendAndLock<msg::msgc11109>([=](auto& request) {
        request.set_city_id(cityId);
        request.set_pos(pos);
    });
}
void WorldMapManager::onMarchRequest(int fromCity, int toCity, const std::map<int, int64_t>& heroes, int64_t reserve) {
    Socket::instance().sendAndLock<msg::msgc11107>([&](auto& request) {
        request.set_from_city_id(fromCity);
        request.set_to_city_id(toCity);
        // Hero and position are added in the same step, which keeps the two lists parallel. The
        // map gives them in ascending order of position.
        for (const auto& [pos, hero] : heroes) {
            request.add_army_id_list(hero);
            request.add_pos_list(pos);
        }
        request.set_reserve_force_num(static_cast<int>(reserve));
    });
}
// The count of boxes stays as it is until the reply brings the rewards and sets it to 0.
void WorldMapManager::onOpenBoxRequest() { Socket::instance().sendAndLock(msg::msgc11126()); }

// ---------------------------------------------------------------- settings and marks

bool WorldMapManager::showsNextFightTimeTip() const {
    // The tip is shown until the player has saved another choice, since a missing record counts as
    // true.
    return Record::valueOr(Files::loadRecord(kTipFile), "show", true);
}
void WorldMapManager::saveShowNextFightTimeTipRecord(bool shows) { Files::saveRecord(kTipFile, {{"show", shows}}); }

void WorldMapManager::addHanXianDiSkillInfo(Node& mark, int64_t playerId) const {
    const WorldRole* role = getRole(playerId);
    // The mark is hidden explicitly if the lord is unknown or lacks the flag, so a node that is
    // used again for another lord doesn't keep its old state.
    mark.setVisible(role && role->isKillHanXianDi);
}
