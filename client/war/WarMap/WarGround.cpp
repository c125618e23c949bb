/*
 * Paints the ground of a war map, the areas of its owners and small pictures of both, and chooses
 * where drawings stand. On the map y goes up, on the canvas down, so painting turns y into top -
 * y. Rivers, coast and wall come from fixed points and formulas, so the painted ground and the
 * places from sights() agree without shared state. addRoads must run before pictures and sights
 * are requested, since roads are painted and kept free of drawings.
 */
#include "WarMap/WarGround.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <random>
#include <set>

#include "platform/Canvas.h"
#include "platform/ColorGrid.h"
#include "platform/Palette.h"

namespace {

// ---------------------------------------------------------------- regions and rivers

using Names = std::vector<const char*>;
// Drawings are taken in turn, so a name that stands twice comes twice as often: two of three here
// are trees. These names are complete, unlike those in Region::large.
const Names kGroves{"tree", "land-bush", "tree"};
const Names kFirs{"pine", "land-rocks", "pine"};
const Names kReeds{"tree", "land-bush", "tree", "land-bamboo-small"};
const Names kStones{"land-rocks", "land-shrub"};

constexpr Color kSand = rgb(0xE8C98C), kSteppe = rgb(0xD3D19A), kHighland = rgb(0xC9D2AE), kLoess = rgb(0xE3CB96),
                kPlain = rgb(0xE2DDA6), kMeadow = rgb(0xC9D39A), kJungle = rgb(0xB5C88F);

// A part of a map with its own soil and drawings. Every place belongs to the region with the nearest middle.
struct Region {
    Vec middle;  // in shares of the map's size
    Color soil;
    Names large;  // names of drawings without "land-"
    const Names& small;
};

// The lists are static, so the address of a region stays valid and sights() can use it as a key
// for its counters.
const std::vector<Region>& regionsOf(const WarGround& ground) {
    static const std::vector<Region> realm{
        {{0.07f, 0.93f}, kSand, {"dunes", "camels"}, kStones},
        {{0.13f, 0.80f}, kSand, {"dunes", "peaks-snow", "camels"}, kStones},
        {{0.33f, 0.90f}, kSteppe, {"yurts", "herd", "loess"}, kStones},
        {{0.52f, 0.90f}, kSteppe, {"herd", "peaks", "yurts"}, kFirs},
        {{0.74f, 0.89f}, kHighland, {"pines", "peaks", "herd"}, kFirs},
        {{0.90f, 0.86f}, kHighland, {"pines", "peaks-snow", "pines"}, kFirs},
        {{0.10f, 0.64f}, kHighland, {"peaks-snow", "peaks", "pines"}, kFirs},
        {{0.30f, 0.74f}, kLoess, {"loess", "wheat", "loess"}, kStones},
        {{0.46f, 0.76f}, kPlain, {"peaks", "pines", "wheat"}, kFirs},
        {{0.62f, 0.74f}, kPlain, {"wheat", "village", "wood"}, kGroves},
        {{0.78f, 0.70f}, kPlain, {"wheat", "wood", "village"}, kGroves},
        {{0.89f, 0.64f}, kMeadow, {"peaks", "village", "wood"}, kFirs},
        {{0.28f, 0.56f}, kHighland, {"peaks", "pines", "peaks"}, kFirs},
        {{0.46f, 0.58f}, kPlain, {"wheat", "village", "peaks"}, kGroves},
        {{0.62f, 0.55f}, kPlain, {"wheat", "wood", "village"}, kGroves},
        {{0.80f, 0.52f}, kMeadow, {"lake", "paddy", "village"}, kGroves},
        {{0.15f, 0.42f}, kMeadow, {"paddy", "bamboo", "peaks"}, kReeds},
        {{0.32f, 0.38f}, kJungle, {"peaks", "bamboo", "peaks"}, kReeds},
        {{0.50f, 0.37f}, kMeadow, {"lake", "paddy", "wood"}, kGroves},
        {{0.66f, 0.36f}, kMeadow, {"lake", "wood", "paddy"}, kGroves},
        {{0.86f, 0.36f}, kMeadow, {"paddy", "lake", "village"}, kReeds},
        {{0.12f, 0.20f}, kJungle, {"karst", "wood", "bamboo"}, kReeds},
        {{0.34f, 0.16f}, kJungle, {"karst", "paddy", "wood"}, kReeds},
        {{0.54f, 0.18f}, kJungle, {"wood", "karst", "lake"}, kReeds},
        {{0.74f, 0.20f}, kJungle, {"bamboo", "peaks", "paddy"}, kReeds},
        {{0.90f, 0.18f}, kMeadow, {"wood", "karst", "village"}, kGroves},
    };
    static const std::vector<Region> rescue{
        {{0.15f, 0.70f}, kHighland, {"peaks", "pines", "wheat"}, kFirs},
        {{0.20f, 0.20f}, kMeadow, {"wood", "paddy", "village", "lake"}, kGroves},
        {{0.50f, 0.50f}, kPlain, {"wheat", "village", "wood"}, kGroves},
        {{0.50f, 0.85f}, kLoess, {"peaks", "loess", "wheat"}, kFirs},
        {{0.80f, 0.70f}, kPlain, {"wheat", "wood", "village"}, kGroves},
        {{0.80f, 0.20f}, kMeadow, {"lake", "paddy", "village"}, kReeds},
    };
    return ground.isRealm ? realm : rescue;
}

using Line = std::vector<Vec>;

// Returns the points of each river's course. The painted rivers also avoid the cities.
const std::vector<Line>& coursesOn(const WarGround& ground) {
    // In map units, from west to east. These courses start left of the map and end at x = 4420,
    // beyond the largest value of coastAt, 4384, so the sea covers their eastern ends.
    static const std::vector<Line> realm{
        {{-100, 3330}, {200, 3350},  {424, 3395},  {600, 3465},  {760, 3512},  {900, 3650},  {1000, 3850},
         {1040, 4040}, {1184, 4125}, {1420, 4150}, {1600, 4120}, {1720, 3970}, {1655, 3790}, {1650, 3540},
         {1740, 3360}, {1800, 3200}, {1840, 3010}, {1875, 2955}, {1950, 2925}, {2040, 2895}, {2129, 2880},
         {2270, 2960}, {2400, 3022}, {2619, 3020}, {2800, 3110}, {2960, 3260}, {3060, 3390}, {3200, 3502},
         {3400, 3580}, {3540, 3650}, {3654, 3676}, {3850, 3625}, {4000, 3600}, {4420, 3600}},
        {{-100, 1480}, {250, 1470},  {489, 1448},  {790, 1500},  {1000, 1440}, {1174, 1400},
         {1417, 1440}, {1624, 1595}, {1780, 1560}, {1929, 1510}, {2124, 1548}, {2230, 1510},
         {2330, 1468}, {2480, 1480}, {2644, 1562}, {2850, 1660}, {3029, 1725}, {3150, 1715},
         {3254, 1690}, {3400, 1775}, {3570, 1876}, {3780, 1930}, {4004, 1957}, {4420, 1960}}};
    static const std::vector<Line> rescue{{{-100, 700},
                                           {500, 860},
                                           {980, 1080},
                                           {1360, 1215},
                                           {1640, 1215},
                                           {2000, 1230},
                                           {2300, 1500},
                                           {2700, 1700},
                                           {3200, 1800}}};
    return ground.isRealm ? realm : rescue;
}

// Gives the y of the wall at x, within 39 of 4262, as coastAt gives the x of the coast at y,
// within 54 of 4330.
float wallAt(float x) { return 4262 + 26 * std::sin(x / 330) + 13 * std::sin(x / 140 + 1); }
float coastAt(float y) { return 4330 + 34 * std::sin(y / 260) + 20 * std::sin(y / 97 + 2); }

// Returns the coast from south to north.
Line coastUpTo(float top) {
    constexpr float kStep = 20;
    Line coast;
    // Goes past both edges, so the ends stay out of the picture: a top of 4000 gives y from -20 to
    // 4020. The order from south to north matters, because paintWater and pictureOfLands close
    // their shapes through front() and back().
    for (float y = -kStep; y <= top + kStep; y += kStep) coast.push_back({coastAt(y), y});
    return coast;
}

// Returns a smooth curve through the points.
Line curveThrough(const Line& points) {
    constexpr int kSteps = 12;
    Line curve;
    const auto at = [&](size_t i) { return points[std::min(i, points.size() - 1)]; };
    for (size_t i = 0; i + 1 < points.size(); ++i) {
        const Vec a = at(i ? i - 1 : 0), b = at(i), c = at(i + 1), d = at(i + 2);
        for (int step = 0; step < kSteps; ++step) {
            const float t = static_cast<float>(step) / kSteps;
            // A Catmull-Rom curve: at t = 0 this is exactly b, so the curve goes through each
            // given point. Twelve steps per section plus the last point turn 9 points into 97.
            curve.push_back(
                (b * 2 + (c - a) * t + (a * 2 - b * 5 + c * 4 - d) * (t * t) + (b * 3 - a - c * 3 + d) * (t * t * t)) *
                0.5f);
        }
    }
    curve.push_back(points.back());
    return curve;
}

Line riverThrough(const Line& points, const WarGround& ground) {
    constexpr float kAway = 150, kFlat = 1.4f;
    Line river = curveThrough(points);
    // Pushes the points away from the cities by 40 percent of the missing distance: a point 100 to
    // the side of a city moves to 120, then to 132. kFlat stretches the vertical distance, so
    // about 107 is enough above and below. Smoothing can move points back a little, so kAway is an
    // aim and not a guarantee.
    for (int round = 0; round < 8; ++round) {
        for (Vec& point : river) {
            for (const auto& [id, city] : ground.cities) {
                const Vec way{point.x - city.x, (point.y - city.y) * kFlat};
                const float length = std::hypot(way.x, way.y);
                // A point on the city itself has no direction, and its length of 0 must not become
                // a divisor.
                if (length > 1 && length < kAway) point = point + way * ((kAway - length) * 0.4f / length);
            }
        }
    }
    for (int round = 0; round < 6; ++round) {
        for (size_t i = 1; i + 1 < river.size(); ++i) river[i] = (river[i - 1] + river[i] * 2 + river[i + 1]) * 0.25f;
    }
    return river;
}

// Both paint() and roomsOn() call this. Nothing in it is random, so they get the same courses and
// the drawings keep off the painted water.
std::vector<Line> riversOn(const WarGround& ground) {
    std::vector<Line> rivers;
    for (const Line& course : coursesOn(ground)) rivers.push_back(riverThrough(course, ground));
    return rivers;
}

// ---------------------------------------------------------------- soil, water and roads

using Strokes = std::array<std::pair<Ink, float>, 2>;  // colours and widths of two lines, the lower one first

// Widths are in map units and shrink from bank to river, so each line leaves a rim of the one
// below: 62, 57, 47 and 25 in kWater show 2.5, 5 and 11 on each side. A bridge must be longer than
// the bank is wide to reach land, as 76 over 62.
struct Water {
    Strokes bank, river;
    Ink beach;
    Color shallow, deep;  // of the sea
    float bridge;         // length
};
constexpr Water kWater{{{{{rgb(0x4D6A52), 0.4f}, 62}, {rgb(0xF0E4BC), 57}}},
                       {{{rgb(0x7DBBBC), 47}, {rgb(0xA5D6CF), 25}}},
                       {rgb(0xF3E6BE), 0.9f},
                       rgb(0xA5D6CF),
                       rgb(0x6FB0B4),
                       76};
constexpr Water kWaterOnSilk{{{{{rgb(0x38463A), 0.32f}, 34}, {rgb(0xEBCB7C), 31}}},
                             {{{rgb(0x5F9C98), 28}, {{rgb(0x86B8AC), 0.72f}, 12}}},
                             {rgb(0xEBCB7C), 0.9f},
                             rgb(0x86B8AC),
                             rgb(0x5F9C98),
                             54};

// The colours of the regions blend, and each region counts more near its middle.
void paintSoil(Canvas& canvas, const WarGround& ground) {
    constexpr int kCells = 64;
    constexpr float kOnSilk = 0.62f;
    ColorGrid grid{.columns = kCells};
    for (int cell = 0; cell < kCells * kCells; ++cell) {
        const Vec place{(static_cast<float>(cell % kCells) + 0.5f) / kCells,
                        1 - (static_cast<float>(cell / kCells) + 0.5f) / kCells};
        float red = 0, green = 0, blue = 0, sum = 0;
        for (const Region& region : regionsOf(ground)) {
            // The power of -4 lets the nearest region win clearly: at distances of 0.1 and 0.2 the
            // weights are about 3500 and 360. Adding 0.03 keeps the weight finite at the middle
            // itself. Distances are in shares of the map, as in sights(), so soil and drawings
            // follow the same regions.
            const float weight = std::pow(Vec::getDistance(place, region.middle) + 0.03f, -4.f);
            red += weight * region.soil.r;
            green += weight * region.soil.g;
            blue += weight * region.soil.b;
            sum += weight;
        }
        const auto channel = [sum](float value) { return static_cast<uint8_t>(std::lround(value / sum)); };
        grid.colors.push_back({channel(red), channel(green), channel(blue)});
    }
    grid.paint(canvas, ground.size, ground.isSilk ? kOnSilk : 1);
}

// Adds a line to the current path.
void addLine(Canvas& canvas, const Line& line, float top) {
    bool isFirst = true;
    for (const Vec point : line) {
        if (std::exchange(isFirst, false))
            canvas.moveTo(point.x, top - point.y);
        else
            canvas.lineTo(point.x, top - point.y);
    }
}

void trace(Canvas& canvas, const Line& line, float top) {
    canvas.newPath();
    addLine(canvas, line, top);
}

void paintRivers(Canvas& canvas, const std::vector<Line>& rivers, const Strokes& strokes, float top) {
    // Each ink goes along all rivers before the next one, so a lower line can't cover the upper
    // line of another river. paintRoads does the same for roads that meet.
    for (const auto& [ink, width] : strokes) {
        for (const Line& river : rivers) {
            trace(canvas, river, top);
            canvas.stroke(ink, width);
        }
    }
}

void paintWater(Canvas& canvas, const WarGround& ground, const std::vector<Line>& rivers, const Water& water) {
    constexpr float kBeach = 16;
    const float top = ground.size.height, east = ground.size.width;
    const Line coast = ground.isRealm ? coastUpTo(top) : Line();
    paintRivers(canvas, rivers, water.bank, top);
    trace(canvas, coast, top);  // below the rivers' water, so that they flow into the sea
    canvas.stroke(water.beach, kBeach);
    paintRivers(canvas, rivers, water.river, top);
    if (coast.empty()) return;
    const std::pair<float, Color> depths[] = {
        {0, water.shallow}, {26, mix(water.shallow, water.deep, 0.5f)}, {60, water.deep}};
    // Each fill covers the sea from a line further east: with the coast at x = 4330, the tones
    // begin at 4330, 4356 and 4390. The first fill also hides the eastern half of the beach, which
    // leaves 8 of its 16.
    for (const auto& [distance, color] : depths) {
        Line sea{{east, coast.back().y}, {east, coast.front().y}};
        for (const Vec point : coast) sea.push_back({point.x + distance, point.y});
        trace(canvas, sea, top);
        canvas.fill(color);
    }
}

void paintRoads(Canvas& canvas, const WarGround& ground, std::initializer_list<std::pair<Ink, float>> paving) {
    const float top = ground.size.height;
    for (const auto& [ink, width] : paving) {
        for (const auto& [a, b] : ground.roads) canvas.line(a.x, top - a.y, b.x, top - b.y, ink, width, true);
    }
}

// Returns the point at which two lines cross.
std::optional<Vec> crossingOf(Vec a, Vec b, Vec c, Vec d) {
    const Vec first = b - a, second = d - c, between = c - a;
    const auto cross = [](Vec p, Vec q) { return p.x * q.y - p.y * q.x; };
    // This is 0 for parallel lines. The divisions then give infinity or NaN, which the negated
    // test rejects, because comparisons with NaN are false.
    const float area = cross(first, second);
    const float along = cross(between, second) / area, across = cross(between, first) / area;
    // The end of the second line is excluded: it is the start of the river's next piece, and a
    // road through a bend would get two bridges. For (0, 0) to (10, 0) and (4, -5) to (4, 5),
    // along is 0.4 and across 0.5, which gives (4, 0).
    if (!(along >= 0 && along <= 1 && across >= 0 && across < 1)) return std::nullopt;
    return a + first * along;
}

void paintBridges(Canvas& canvas, const WarGround& ground, const std::vector<Line>& rivers, float length) {
    constexpr float kRail = 23, kWidth = 17, kPlank = 2, kGap = 6;
    const float top = ground.size.height;
    for (const auto& [a, b] : ground.roads) {
        const Vec half = (b - a).getNormalize() * (length / 2);
        for (const Line& river : rivers) {
            for (size_t i = 0; i + 1 < river.size(); ++i) {
                const auto middle = crossingOf(a, b, river[i], river[i + 1]);
                if (!middle) continue;
                // The bridge lies along the road with its middle on the crossing. The strokes
                // reuse one path from wide to narrow, so the rails stay visible by 3 on each side.
                trace(canvas, {*middle - half, *middle + half}, top);
                canvas.stroke(rgb(0x6B4A2E), kRail);
                canvas.stroke(rgb(0xD9B37C), kWidth);
                canvas.strokeDashed({rgb(0x8A623C), 0.8f}, kWidth, kPlank, kGap);
            }
        }
    }
}

// The order of the calls is the layering: soil, water, roads, bridges over both, and last a light
// patch at each city over the ends of its roads. A map on silk gets its own background first and
// no patches.
void paint(Canvas& canvas, const WarGround& ground) {
    const float top = ground.size.height;
    const Water& water = ground.isSilk ? kWaterOnSilk : kWater;
    if (ground.isSilk) {
        canvas.box(0, 0, ground.size.width, top);
        canvas.fillVerticalGradient(0, top, {rgb(0xE6D3A4), rgb(0xDCC48E), rgb(0xCDB077)});
    }
    paintSoil(canvas, ground);
    const std::vector<Line> rivers = riversOn(ground);
    paintWater(canvas, ground, rivers, water);
    if (ground.isSilk)
        paintRoads(canvas, ground, {{{rgb(0x685028), 0.42f}, 12.5f}, {rgb(0xF3E6C2), 8.8f}});
    else
        paintRoads(canvas, ground, {{{rgb(0x78623E), 0.45f}, 17}, {rgb(0xEDE2C6), 12}});
    paintBridges(canvas, ground, rivers, water.bridge);
    if (ground.isSilk) return;
    for (const auto& [id, city] : ground.cities) canvas.wash(city.x, top - city.y + 8, 110, 46, {rgb(0xF1E7CE), 0.9f});
}

// ---------------------------------------------------------------- drawings

float distanceTo(Vec point, Vec a, Vec b) {
    const Vec way = b - a, from = point - a;
    const float length = way.x * way.x + way.y * way.y;
    // Clamping keeps the nearest point between a and b: for (0, 0) to (10, 0) and the point (13,
    // 4), 1.3 becomes 1 and the distance is 5. Without any length, a is the nearest point.
    const float share = length > 0 ? std::clamp((from.x * way.x + from.y * way.y) / length, 0.f, 1.f) : 0;
    return Vec::getDistance(point, a + way * share);
}

// Returns the radius of the free circle around a point.
float roomAt(Vec point, const WarGround& ground, const std::vector<Line>& rivers) {
    constexpr float kMost = 100;
    constexpr float kBeside = 78, kAbove = 92, kBelow = 86;  // what a city needs for its roofs, its name and numbers
    constexpr float kRoad = 12, kRiver = 30, kMine = 78, kCoast = 26, kWall = 34;
    constexpr float kCliffs = 99, kMiddle = 62;  // circle around the cliffs of a pass; its middle is above the city
    // Each keep() can only lower this. The result can be negative, such as -12 in the middle of a
    // road, and roomsOn drops such points.
    float room = kMost;
    const auto keep = [&room](float distance) { room = std::min(room, distance); };
    if (ground.isRealm) {
        keep(coastAt(point.y) - point.x - kCoast);
        keep(wallAt(point.x) - point.y - kWall);
    }
    for (const auto& [id, city] : ground.cities) {
        const Vec way = point - city;
        // Distance to a box around the city, 0 inside it: a point 128 to the right and 20 above
        // has 128 - 78 = 50 free.
        keep(std::hypot(std::max(0.f, std::abs(way.x) - kBeside), std::max({0.f, way.y - kAbove, -way.y - kBelow})));
    }
    for (const Vec pass : ground.passes) keep(Vec::getDistance(point, pass + Vec{0, kMiddle}) - kCliffs);
    for (const Vec mine : ground.mines) keep(Vec::getDistance(point, mine) - kMine);
    for (const auto& [a, b] : ground.roads) keep(distanceTo(point, a, b) - kRoad);
    for (const Line& river : rivers) {
        for (const Vec bend : river) keep(Vec::getDistance(point, bend) - kRiver);
    }
    return room;
}

struct Room {
    Vec middle;
    float radius;
};
// Returns circles for drawings that don't overlap, the largest first.
std::vector<Room> roomsOn(const WarGround& ground, float smallest) {
    constexpr float kSquare = 60, kShift = 30;  // one attempt per square, shifted at random
    const std::vector<Line> rivers = riversOn(ground);
    // The fixed seed gives the same shifts each time, so the drawings don't change places between
    // calls.
    std::minstd_rand random(5);
    std::uniform_real_distribution<float> shift(-kShift, kShift);
    std::vector<Room> free, taken;
    for (float y = kSquare / 2; y < ground.size.height; y += kSquare) {
        for (float x = kSquare / 2; x < ground.size.width; x += kSquare) {
            const float across = shift(random), up = shift(random);
            const Vec middle{x + across, y + up};
            free.push_back({middle, roomAt(middle, ground, rivers)});
        }
    }
    // Takes the largest circle until none is left. The others shrink until they at most touch it:
    // beside a radius of 100, a point 130 away keeps up to 30, and one 120 away up to 20, which is
    // dropped if smallest is 27. The taken circle shrinks itself to minus its radius, so the next
    // round removes it; this needs a positive smallest.
    while (true) {
        std::erase_if(free, [smallest](const Room& room) { return room.radius < smallest; });
        if (free.empty()) return taken;
        const Room largest = *std::ranges::max_element(free, {}, &Room::radius);
        taken.push_back(largest);
        for (Room& room : free)
            room.radius = std::min(room.radius, Vec::getDistance(room.middle, largest.middle) - largest.radius);
    }
}

// Adds the long wall, the herds north of it, and the ships on the sea.
void addBorders(std::vector<WarGround::Sight>& sights, const WarGround& ground) {
    constexpr float kPiece = 150, kRise = 11.25f, kPieceScale = 1.25f;
    constexpr float kHerdEvery = 330, kNorth = 118, kHerdScale = 0.8f, kShipEvery = 560, kEast = 82;
    // The wall is a row of pieces that rise or fall by kRise, and foot carries the height from one
    // to the next, so that they join. Each piece heads for wallAt at its far end: foot starts at
    // about 4272.9 and wallAt(150) is about 4284.8, so the first piece rises to 4284.2.
    float foot = wallAt(0);
    for (float x = 0; x < coastAt(foot); x += kPiece) {
        const bool falls = wallAt(x + kPiece) < foot;
        const float next = foot + (falls ? -kRise : kRise);
        sights.push_back(
            {{.name = "land-wall", .scale = kPieceScale, .isMirrored = falls}, {x + kPiece / 2, (foot + next) / 2}});
        foot = next;
    }
    bool isHerd = false;
    for (float x = kHerdEvery / 2; x < ground.size.width - kHerdEvery; x += kHerdEvery) {
        isHerd = !isHerd;
        sights.push_back({{.name = isHerd ? "land-herd" : "land-yurts", .scale = kHerdScale}, {x, wallAt(x) + kNorth}});
    }
    for (float y = kShipEvery / 2; y < ground.size.height; y += kShipEvery)
        sights.push_back({{.name = "land-ship"}, {coastAt(y) + kEast, y}});
}

// ---------------------------------------------------------------- areas of the owners

using Cell = std::pair<int, int>;
// Half the size of a cell, which is a diamond on the map: the corner (x, y) lies at ((y - x) *
// 125, (x + y) * 75). Cell (0, 0) reaches from -125 to 125 across and from 0 to 150 up.
constexpr float kHalfWidth = 125, kHalfHeight = 75;

std::set<Cell> cellsOf(const HeldLand& land) {
    constexpr int kRow = 1000;
    std::set<Cell> cells;
    for (const int key : land.cells) {
        // A key is x * 1000 + y, with y from 0 to 999: 3007 is (3, 7), and -993 is (-1, 7), where
        // plain division would give 0 for x.
        const int x = (key >= 0 ? key : key - kRow + 1) / kRow;  // rounds down, also for negative numbers
        cells.emplace(x, key - x * kRow);
    }
    return cells;
}

// Returns the outlines of the area. The area is on the left side of each line.
std::vector<Line> outlinesOf(const std::set<Cell>& cells) {
    // Only sides without a neighbour in the area become edges. Where two cells touch just at a
    // corner, two edges start there, so this must be a multimap.
    std::multimap<Cell, Cell> edges;  // from one corner to the next
    for (const auto& [x, y] : cells) {
        if (!cells.contains({x - 1, y})) edges.emplace(Cell(x, y), Cell(x, y + 1));
        if (!cells.contains({x, y + 1})) edges.emplace(Cell(x, y + 1), Cell(x + 1, y + 1));
        if (!cells.contains({x + 1, y})) edges.emplace(Cell(x + 1, y + 1), Cell(x + 1, y));
        if (!cells.contains({x, y - 1})) edges.emplace(Cell(x + 1, y), Cell(x, y));
    }
    std::vector<Line> lines;
    while (!edges.empty()) {
        Line& line = lines.emplace_back();
        // Follows the edges from corner to corner and uses up each one. As many edges arrive at a
        // corner as leave it, so a line can only run out at its own start, which isn't repeated at
        // the end. The edges of a hole run the other way round, so it stays empty when the area is
        // filled.
        for (auto edge = edges.begin(); edge != edges.end();) {
            const Cell from = edge->first, to = edge->second;
            edges.erase(edge);
            line.push_back({static_cast<float>(from.second - from.first) * kHalfWidth,
                            static_cast<float>(from.first + from.second) * kHalfHeight});
            edge = edges.find(to);
        }
    }
    return lines;
}

// Makes an outline round. It connects the middles of the edges, which makes stairs straight, and then cuts the corners
// three times.
Line rounded(const Line& outline) {
    Line line;
    for (size_t i = 0; i < outline.size(); ++i) line.push_back((outline[i] + outline[(i + 1) % outline.size()]) * 0.5f);
    for (int round = 0; round < 3; ++round) {
        Line next;
        for (size_t i = 0; i < line.size(); ++i) {
            const Vec a = line[i], b = line[(i + 1) % line.size()];
            // Each side keeps its middle half, so a round doubles the points: a single cell goes
            // from 4 to 32 in three rounds. The index wraps around, because the line is closed.
            next.push_back(a * 0.75f + b * 0.25f);
            next.push_back(a * 0.25f + b * 0.75f);
        }
        line = std::move(next);
    }
    return line;
}

void outline(Canvas& canvas, const HeldLand& land, float top) {
    canvas.newPath();
    for (const Line& line : outlinesOf(cellsOf(land))) {
        addLine(canvas, rounded(line), top);
        canvas.closePath();
    }
}

void paintSewn(Canvas& canvas, const HeldLand& land, float top) {
    const Color color = Art::colorOf(land.tones);
    const bool isOwn = land.border == HeldLand::Border::kGolden;
    // This path serves the fill and all strokes after it, so nothing in between may start a new
    // one. The strokes go from wide to narrow, and each leaves a rim of the one before: 8, 5.5 and
    // 3.6 for the own area.
    outline(canvas, land, top);
    canvas.fill(isOwn ? Ink(rgb(0xFFF3CE), 0.38f) : Ink(color, 0.15f));
    if (isOwn) canvas.stroke({rgb(0x463210), 0.35f}, 8);
    canvas.stroke(isOwn ? Ink(rgb(0x8A6420)) : Ink(mix(color, Palette::ink, 0.25f), 0.55f), isOwn ? 5.5f : 4);
    canvas.strokeDashed(isOwn ? Ink(rgb(0xFFE08C)) : Ink(mix(color, kWhite, 0.25f), 0.9f), isOwn ? 3.6f : 2.4f, 11, 8);
}

// Paints an area of a map on silk for the minimap, as dots at its towns.
void paintTowns(Canvas& canvas, const HeldLand& land, float top) {
    const bool isOwn = land.border == HeldLand::Border::kGolden;
    for (const Vec town : land.towns) {
        canvas.circle(town.x, top - town.y, isOwn ? 66 : 52);
        canvas.fill(Art::colorOf(land.tones));
        if (isOwn) canvas.stroke(rgb(0xFFF0B8), 24);
    }
}

constexpr float kSharpness = 2 / 3.f;  // scale of the map's picture, to save memory

// The border is painted inside of the area, so that the borders of two neighbours are beside each other. It follows the
// coast, too.
void paint(Canvas& canvas, const HeldLand& land, float top, bool isFromAfar) {
    const Color color = Art::colorOf(land.tones);
    // The clip hides the outer half of a stroke, so it is drawn twice as wide: a band of 45
    // strokes 90 and shows 45. The three bands from near add up, strongest at the edge.
    const auto band = [&](float width, float strength) { canvas.stroke({color, strength}, 2 * width); };
    outline(canvas, land, top);
    canvas.fill({color, isFromAfar ? 0.5f : 0.2f});
    canvas.save();
    canvas.clip();
    // The path is built again, because the coast joins it for the strokes but must not be part of
    // the fill or the clip.
    outline(canvas, land, top);
    addLine(canvas, coastUpTo(top), top);
    if (isFromAfar) {
        band(28, 0.9f);
    } else {
        band(45, 0.1f);
        band(23, 0.16f);
        band(7.5f, 1);
    }
    canvas.restore();
}

}  // namespace

// Expects cities to be filled. The ids come in ascending order, so if 3 and 7 list each other, the
// road is added at 3 and skipped at 7; if only 7 lists 3, it is added at 7. A neighbour without an
// entry of its own gets no road.
void WarGround::addRoads(const std::map<int, std::vector<int>>& neighbours) {
    for (const auto& [id, ends] : neighbours) {
        for (const int next : ends) {
            // A road that is in the lists of both cities must be added only once.
            const auto other = neighbours.find(next);
            const bool isKnown = other == neighbours.end() || (next < id && std::ranges::count(other->second, id) > 0);
            if (!isKnown) roads.emplace_back(cities[id], cities[next]);
        }
    }
}

std::vector<WarGround::Sight> WarGround::sights() const {
    // From kForLarge on, a place gets a large drawing that grows with its room: 47 gives a scale
    // of about 0.6, and the most, 100, about 1.27. Less room gets a small drawing with scale 1.
    constexpr float kForLarge = 47, kForSmall = 27;
    constexpr float kScale = 0.8f / 63;  // scale of a large drawing per unit of room
    std::vector<Sight> all;
    if (isRealm) addBorders(all, *this);
    for (const Vec pass : passes) all.push_back({{.name = "land-pass"}, pass});
    const std::vector<Region>& regions = regionsOf(*this);
    // Counts the drawings per region and size, so that the names come in turn. After each pass
    // through the names the mirroring flips: with three names, turns 0 to 2 are plain and 3 to 5
    // mirrored.
    std::map<std::pair<const Region*, bool>, size_t> turns;
    for (const auto& [place, room] : roomsOn(*this, kForSmall)) {
        const Vec share{place.x / size.width, place.y / size.height};
        const Region& region = *std::ranges::min_element(
            regions, {}, [share](const Region& other) { return Vec::getDistance(share, other.middle); });
        const bool isLarge = room >= kForLarge;
        const Names& names = isLarge ? region.large : region.small;
        const size_t turn = turns[{&region, isLarge}]++;
        const std::string name = names[turn % names.size()];
        all.push_back({{.name = isLarge ? "land-" + name : name,
                        .scale = isLarge ? room * kScale : 1,
                        .isMirrored = turn / names.size() % 2 == 1},
                       place});
    }
    // From north to south, because SightsView draws in this order and a drawing further south must
    // cover the one behind it.
    std::ranges::sort(all, std::greater(), [](const Sight& sight) { return sight.place.y; });
    return all;
}

std::shared_ptr<Texture> WarGround::picture() const {
    // The painter has its own copy of the ground, so it doesn't depend on this object's life or
    // later changes.
    return std::make_shared<Texture>(
        [ground = *this](float scale) {
            Canvas canvas(ground.size, std::min(scale, kSharpness));
            paint(canvas, ground);
            return canvas.take();
        },
        size);
}

std::shared_ptr<Texture> WarGround::pictureFromAfar(float width) const {
    return std::make_shared<Texture>(
        [ground = *this, width](float scale) {
            constexpr float kRoad = 12, kCity = 34;
            const float top = ground.size.height;
            // Everything is painted in map units, and only the scale shrinks it: a map 4000 wide,
            // shown 400 wide at scale 2, gets 0.2 pixels per unit.
            Canvas canvas(ground.size, scale * width / ground.size.width);
            paint(canvas, ground);
            if (!ground.isSilk) {
                canvas.box(0, 0, ground.size.width, top);
                canvas.fill({rgb(0xE8DCBC), 0.2f});
            }
            for (const auto& [a, b] : ground.roads)
                canvas.line(a.x, top - a.y, b.x, top - b.y, {rgb(0x604A2C), 0.4f}, kRoad);
            for (const auto& [id, city] : ground.cities) {
                canvas.circle(city.x, top - city.y, kCity);
                canvas.fill(rgb(0x3A2A1C));
            }
            return canvas.take();
        },
        Size{width, width * size.height / size.width});
}

std::shared_ptr<Texture> pictureOfLands(std::vector<HeldLand> lands, Size map, std::optional<float> width) {
    return std::make_shared<Texture>(
        [lands = std::move(lands), map, width](float scale) {
            constexpr float kForSeams = 0.4f;  // share of the map's size; this is enough for areas on silk
            // The first area decides for the whole list, so plain and sewn borders must not be
            // mixed. An empty list counts as plain.
            const bool isSewn = !lands.empty() && lands.front().border != HeldLand::Border::kPlain;
            Canvas canvas(map, width ? scale * *width / map.width : std::min(scale, isSewn ? kForSeams : kSharpness));
            // Areas end at the coast. The map of the rescue war is too small to reach it.
            Line dryLand = coastUpTo(map.height);
            // Closes the shape along the west edge from north to south, because the coast runs
            // from south to north.
            dryLand.insert(dryLand.end(), {{0, dryLand.back().y}, {0, dryLand.front().y}});
            trace(canvas, dryLand, map.height);
            canvas.clip();
            for (const HeldLand& land : lands) {
                if (!isSewn)
                    paint(canvas, land, map.height, width.has_value());
                else if (width)
                    paintTowns(canvas, land, map.height);
                else
                    paintSewn(canvas, land, map.height);
            }
            return canvas.take();
        },
        width ? Size{*width, *width * map.height / map.width} : map);
}
