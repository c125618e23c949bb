/*
 * Measures three things about war maps: a city update on a large and a small map, the search for a
 * way against a plain search, and the frames of a dragged map against their SDL calls. The first
 * two use War, a map filled from a message and without a scene or a server. The other two send a
 * made-up map through the event dispatcher, open the real scene and share dragOf().
 */
#include <deque>
#include <map>

#include "Bench.h"
#include "LegionWar/LegionMapManager.h"
#include "LegionWar/LegionScene.h"
#include "SameCalls.h"
#include "platform/Application.h"
#include "proto/LegionMap.pb.h"
#include "proto/Map.pb.h"
#include "shared/war/CityConfig.h"

// Speed of the war maps: updates from the server, the search for a way, and drawing.

namespace {

// A war map with this many cities, all owned by the player's legion.
class War : public WarMap {
public:
    explicit War(int cities) : WarMap(GameMapType::kLegionMap), m_count(cities) {
        msg::legionmap map;
        // The player has the same legion as each city from recordOf(), so the whole land is his.
        map.mutable_geren()->set_group_id(7);
        map.add_group_list()->set_group_id(7);
        for (int id = 1; id <= cities; ++id) {
            *map.add_city_list() = recordOf(id);
        }
        loadMap(map);
    }
    void push(const msg::msgs13002& message) { updateCitys(message.city_list()); }
    static msg::legioncity recordOf(int id) {
        msg::legioncity city;
        city.set_city_id(id);
        city.set_group_id(7);
        city.set_level(1);
        city.set_build_type(2);
        for (int troop = 1; troop <= 5; ++troop) city.add_guard_troop_list(troop);
        return city;
    }

    int64_t getStartTime() const override { return 0; }
    // Both ends belong to the range, as the ids run from 1 to m_count.
    std::pair<int, int> getCityRange() const override { return {1, m_count}; }
    // Dereferences the result without a check, so each id asked for needs a row in the table.
    const std::vector<int>& getCityCeils(int id) const override { return CeilsConfig::find(id)->ceilList; }
    int getCityInitLevel() const override { return 1; }
    int getCityMaxLevel() const override { return 2; }
    MarchCosts getMarchCosts(LegionTransType, int, bool) const override { return {}; }
    // The requests below do nothing, so the map changes only through push().
    void onGetMapInfoRequest() override {}
    void onUpdateBianDuiRequest(int, const std::vector<int64_t>&, const std::string&) override {}
    void onCreateMarchRequest(const MarchOrder&) override {}
    void onGetCityBattleReportRequest(int) override {}

protected:
    Found<WarCityRow> findCityRow(int id) const override { return LegionCityConfig::find(id); }
    void openMapScene() override {}

private:
    int m_count;
};

}  // namespace

BENCH(pushForACity) {
    constexpr int kTimes = 3000;
    // City 5 exists on both maps, so both sides handle the same message and differ only in the
    // number of cities.
    msg::msgs13002 message;
    *message.add_city_list() = War::recordOf(5);
    const auto run = [message](const std::shared_ptr<War>& war) {
        return [message, war] {
            for (int i = 0; i < kTimes; ++i) war->push(message);
        };
    };
    return {.name = "a push for a city of 153, against one of 10",
            .limit = 1.3,
            .ours = run(std::make_shared<War>(153)),
            .bare = run(std::make_shared<War>(10))};
}

BENCH(pathAcrossTheLand) {
    // Static, so that the lambdas can bind references to these constants without capturing them.
    static constexpr int kTimes = 300, kFrom = 1, kTo = 125;
    const auto war = std::make_shared<War>(153);
    std::map<int, std::vector<int>> roads;
    // `bare` gets its own copy of the roads and needs nothing from the map while it is measured.
    for (const auto& [id, city] : war->getAllCitys()) roads[id] = city->getNeighborhood();
    return {.name = "the way across 153 cities",
            .limit = 2,
            .ours =
                [war] {
                    for (int i = 0; i < kTimes; ++i) MapPath::getMapPath(*war, kFrom, kTo, LegionTransType::kHp);
                },
            .bare =
                [roads] {
                    for (int i = 0; i < kTimes; ++i) {
                        // Maps each city reached to the one it was reached from. The start is its
                        // own origin, which marks it as visited.
                        std::map<int, int> origins{{kFrom, kFrom}};
                        // A breadth-first search: it takes the oldest open city each time and
                        // stops as soon as the goal has an origin.
                        for (std::deque<int> open{kFrom}; !open.empty() && !origins.contains(kTo); open.pop_front()) {
                            for (const int next : roads.at(open.front())) {
                                // emplace() succeeds only for a city not seen before, so no city
                                // enters the queue twice.
                                if (origins.emplace(next, open.front()).second) open.push_back(next);
                            }
                        }
                    }
                }};
}

// Measures some frames while the player drags the map of the current scene.
static Comparison dragOf(const char* name) {
    constexpr int kPlaces = 8;
    Application& application = Application::instance();
    // Runs at least one frame before asking, and then goes on until the scene has loaded.
    do application.frame(0.1f);
    while (g_scene->isLoading());
    const auto drag = [&application] {
        // Throws std::bad_cast if the current scene is no MapScene.
        auto& scene = dynamic_cast<MapScene&>(*g_scene);
        for (int i = 0; i < kPlaces; ++i) {
            // The eight places run from (0.4, 0.5) to (0.47, 0.535), and each call of `drag`
            // starts again at the first.
            scene.focusePoint(Vec{0.4f, 0.5f} + Vec{0.01f, 0.005f} * static_cast<float>(i));
            // No time passes, so only the place of the map changes between the frames.
            application.frame(0);
        }
    };
    // One round before the recording, so that work needed only at the first sight of a place isn't
    // recorded.
    drag();
    return {.name = name, .limit = 1.3, .ours = drag, .bare = [calls = callsOf(drag)] {
                for (const auto& call : calls) call();
            }};
}

// Two legions share all cities, and 200 formations are marching.
BENCH(frameOfTheDraggedMap) {
    constexpr int kCities = 153, kMarches = 200;
    msg::msgs13000 reply;
    msg::legionmap& map = *reply.mutable_map();
    map.set_id(1);
    map.set_map_type(1);
    map.set_map_level(1);
    map.mutable_geren()->set_group_id(7);
    for (const int legion : {7, 8}) map.add_group_list()->set_group_id(legion);
    for (int id = 1; id <= kCities; ++id) {
        msg::legioncity& city = *map.add_city_list() = War::recordOf(id);
        // Cities with even ids belong to legion 7, the player's, and those with odd ids to legion
        // 8.
        city.set_group_id(7 + id % 2);
    }
    for (int id = 1; id <= kMarches; ++id) {
        msg::legionmarch& march = *map.add_march_list();
        march.set_id(id);
        march.set_group_id(8);
        // Gives an odd id from 1 to 151, so the next city exists too: march 10 goes from 11 to 12.
        // As odd cities belong to legion 8, each march leads from its own city to one of legion 7.
        march.set_from_city(id % (kCities - 2) / 2 * 2 + 1);
        march.set_to_city(march.from_city() + 1);
        // So late that no march arrives during the measurement.
        march.set_endtime(INT32_MAX);
    }
    LegionMapManager::instance().setShowHelpWhenEnterMap(false);
    // The map is delivered before its scene opens. In the benchmark of the world it is the other
    // way round.
    EventDispatcher::instance().dispatcher(commandOf(reply), reply);
    switchScene<LegionScene>();
    return dragOf("a frame of the dragged war map");
}

// The world map during a ranked match (争霸赛): 16 lords share all towns, and 200 armies are marching.
BENCH(frameOfTheDraggedWorld) {
    constexpr int kMarches = 200, kLords = 16;
    msg::msgs11100 map;
    for (int id = 1; id <= kLords; ++id) {
        msg::msgmaprole& role = *map.add_role_list();
        role.set_id(id);
        role.set_index(id);
        role.set_name("刘备");
    }
    for (const CityConfig& row : CityConfig::rows()) {
        msg::msgcity& town = *map.add_city_list();
        town.set_city_id(row.id);
        town.set_owner_id(row.id % kLords + 1);
        town.set_level(row.id % 5 + 1);
        // The list counts from 0 and the lords from 1, so both lines name the same lord: town 20
        // has owner 5, who is at index 4.
        map.mutable_role_list(row.id % kLords)->add_city_list(row.id);
    }
    for (int id = 1; id <= kMarches; ++id) {
        // The remainder starts again at the first rows if there are fewer towns than marches.
        const CityConfig& from = CityConfig::rows()[static_cast<size_t>(id) % CityConfig::rows().size()];
        msg::msgmapobject& march = *map.add_object_list();
        march.set_id(id);
        march.set_owner_id(id % kLords + 1);
        march.set_from_city(from.id);
        // Each town used as a start needs at least one neighbour, since front() of an empty list
        // is undefined.
        march.set_to_city(from.neighborhood.front());
        march.set_end_time(INT32_MAX);
    }
    // The scene opens first and gets a frame, and only then does the map arrive.
    switchScene("World.WorldScene");
    Application::instance().frame(0.1f);
    EventDispatcher::instance().dispatcher(commandOf(map), map);
    return dragOf("a frame of the dragged open world");
}
