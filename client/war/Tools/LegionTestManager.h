#pragma once

#include <functional>
#include <map>
#include <string>
#include <string_view>

#include "Base/SecondTick.h"
#include "platform/Link.h"
#include "proto/LegionMap.pb.h"
#include "proto/RescueMap.pb.h"
#include "shared/war/GameMap.h"
#include "shared/war/LegionMapUtil.h"

struct WarCityRow;

// A simple game server inside the client, for developers of the war maps. It simulates a war of four legions.
// Formations can refill, march and defend cities, but there are no fights and no prices. GameMapUtil connects it
// instead of the real server. Requests that it doesn't simulate get no reply.
//
// Many messages of the rescue war have the same content as those of the legion war, and their numbers are higher by
// 1000. One exception is 14005, which stations a formation.
class LegionTestManager : public Link {
public:
    explicit LegionTestManager(GameMapType map);
    // Returns the connected LegionTestManager, or null.
    static LegionTestManager* running();

    // Creates the war. Before this call, the map is empty. If the lord, his heroes or his legion don't exist yet, they
    // are created.
    void createMap();

    void connect(const std::string& host, int port, Mode mode) override;
    void send(int command, std::string_view bytes) override;
    void close() override { m_isConnected = false; }
    bool isConnected() const override { return m_isConnected; }

    // --- functions that change the war for a test
    void changeCityState(int cityId, LegionCityState state);
    void changeCityOnwer(int cityId, int64_t legionId);
    // "group1" to "group4"; any other name means the player's legion.
    void changeCityToOur(int cityId, const std::string& legionName);
    void changeCityToMy(int cityId);
    struct EnemyMarch {
        int fromCity = 0, toCity = 0;
        LegionTransType transType = LegionTransType::kHp;
        int64_t resNum = 0;
    };
    void createEnemyMarch(const EnemyMarch& order);  // works only from a city of another legion

private:
    // --- creating the war
    void signIn();
    void makeLegions();
    void makeCitys();
    msg::legioncity makeCity(const WarCityRow& row, int64_t legionId);
    void setTechs(msg::legioncity& city) const;
    int64_t newId() { return ++m_lastId; }

    // --- requests
    template <class Request>
    void on(void (LegionTestManager::*handler)(const Request&));
    void onGetMapInfoRequest(const msg::msgc13000& request);
    void onUpdateBianDuiRequest(const msg::msgc13004& request);
    void onAddHpRequest(const msg::msgc13005& request);
    void onGarrisonRequest(const msg::msgc14005& request);
    void onUndoAddHpRequest(const msg::msgc13006& request);
    void onAddHpSpeedRequest(const msg::msgc13007& request);
    void onCreateMarchRequest(const msg::msgc13009& request);
    void onClearTroopHpRequest(const msg::msgc13012& request);
    void onClearChengFangCreateTimeRequest(const msg::msgc13014& request);
    void onTrainChengFangOnceKeyRequest(const msg::msgc13015& request);
    void onMarchAddSpeedRequest(const msg::msgc13016& request);
    void onRebuildCityRequest(const msg::msgc13017& request);
    void onRemoveCityBuildRequest(const msg::msgc13018& request);
    void onUpgradeTechRequest(const msg::msgc13019& request);
    void onChangeTechStateRequest(const msg::msgc13020& request);
    void onUseLegionJunCeRequest(const msg::msgc13028& request);

    // --- replies and pushes
    template <class Message, class Fill>
    void tell(const Fill& fill);
    // Sends a reply without an error. The reply contains the formation, city, march and technology of the request if
    // both messages have these fields.
    template <class Reply, class Request>
    void confirm(const Request& request);
    void onUpdateTroopNotify(const msg::legiontroop& troop);
    void onUpdateCityNotify(const msg::legioncity& city);
    void onMarchChangedNotify(const msg::legionmarch& march);

    // --- simulation
    void everySecond();
    void onAddHpFinishNotify(msg::legiontroop& troop, int64_t index);
    void onMarchFinishNotify(int64_t marchId);

    msg::legioncity* getCity(int64_t id);
    msg::legiontroop* getTroop(int64_t id);
    msg::legiontroop* getTeam(int64_t index);  // the formation's troop, or null if the formation has never been saved
    msg::legionmarch& addMarch(const msg::legiontroop& troop, int64_t from, int64_t to, int64_t seconds);
    // Changes the state and the city of a troop, and updates the defenders of its old and its new city.
    void station(msg::legiontroop& troop, LegionTroopState state, int64_t cityId);

    const bool m_isRescue;
    bool m_isConnected = true;
    int64_t m_lastId = 10000;
    msg::legionmap m_map;
    std::map<int, std::function<void(std::string_view)>> m_handlers;  // by message number
    SecondTick m_tick{[this] { everySecond(); }};
};
