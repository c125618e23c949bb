#pragma once

#include <algorithm>
#include <cstddef>
#include <cstdint>
#include <limits>
#include <optional>
#include <utility>
#include <vector>

#include "Util/Number.h"

// Ways of marches in the legion war (军团战) and the rescue war (勤王战). The client and the development server use the
// same search, so a march costs what the client has shown.

struct MarchSteps {
    double own = 1, other = 1;  // length of a step into an own city, and into another one
};

struct MarchWay {
    std::vector<int> cities;  // from the start to the target
    double length = 0;
};

struct MarchCosts {
    MarchSteps steps = {};
    double time = 0;  // seconds per unit of length
    double food = 0;  // per unit of length, and per soldier or unit of ore

    // Both are rounded up.
    int64_t timeFor(double length) const { return Number::ceilOrFloor(length * time, true); }
    int64_t foodFor(double length, int64_t amount) const {
        return Number::ceilOrFloor(length * static_cast<double>(amount) * food, true);
    }
};

struct MarchCity {
    const std::vector<int>* roads = nullptr;  // ids of the neighbouring cities; null if the map has no such city
    bool isOwn = false;
};

// Returns the way that a march takes, or nothing if there is none. Without `anyRoad`, the way leads only through own
// cities. `find` returns the MarchCity with an id.
//
// The way has the lowest cost, but not always the lowest length: in the cost, only a step between two own cities is
// cheap; in the length, each step into an own city is. If two ways have the same cost, the one found first counts. So
// another order of the search could change the lengths.
template <class Find>
std::optional<MarchWay> findMarchWay(int from, int to, MarchSteps steps, bool anyRoad, const Find& find) {
    struct Stop {
        MarchCity city = {};
        double cost = std::numeric_limits<double>::infinity();
        int origin = 0;
        bool isOpen = false;  // `open` contains the city, and the search hasn't come to it yet
    };
    std::vector<Stop> stops;  // by city
    const auto stopAt = [&stops](int id) -> Stop& { return stops[static_cast<size_t>(id)]; };
    // Returns false if the map has no such city. Each city is looked up only once, because this takes most of the time.
    const auto isOnMap = [&](int id) {
        const auto place = static_cast<size_t>(id);
        if (place < stops.size() && stops[place].city.roads) return true;
        const MarchCity city = find(id);
        if (!city.roads) return false;
        if (place >= stops.size()) stops.resize(place + 1);
        stops[place].city = city;
        return true;
    };
    if (!isOnMap(from) || !isOnMap(to)) return std::nullopt;
    stopAt(from).cost = 0;
    std::vector<int> open{from};
    const auto isReached = [&](int id) { return stopAt(id).cost < std::numeric_limits<double>::infinity(); };
    // Through own cities, the first way is also the cheapest.
    for (size_t i = 0; i < open.size() && (anyRoad || !isReached(to)); ++i) {
        stopAt(open[i]).isOpen = false;
        const Stop here = stopAt(open[i]);
        for (const int id : *here.city.roads) {
            if (!isOnMap(id)) continue;
            Stop& next = stopAt(id);
            if (!anyRoad && !next.city.isOwn && id != to) continue;
            const double cost = here.cost + (here.city.isOwn && next.city.isOwn ? steps.own : steps.other);
            if (next.cost <= cost) continue;
            next.cost = cost;
            next.origin = open[i];
            if (!std::exchange(next.isOpen, true)) open.push_back(id);
        }
    }
    if (!isReached(to)) return std::nullopt;
    MarchWay way{.cities = {to}};
    while (way.cities.back() != from) {
        way.length += stopAt(way.cities.back()).city.isOwn ? steps.own : steps.other;
        way.cities.push_back(stopAt(way.cities.back()).origin);
    }
    std::ranges::reverse(way.cities);
    return way;
}
