#include "WarMap/WarGround.h"

#include <algorithm>
#include <cmath>
#include <random>
#include <set>

#include "platform/Art.h"
#include "platform/Canvas.h"

namespace {

using Line = WarGround::River;

// Returns a smooth curve through the points.
Line curveThrough(const Line& points) {
    constexpr int kSteps = 12;
    Line curve;
    const auto at = [&](size_t i) { return points[std::min(i, points.size() - 1)]; };
    for (size_t i = 0; i + 1 < points.size(); ++i) {
        const Vec a = at(i ? i - 1 : 0), b = at(i), c = at(i + 1), d = at(i + 2);
        for (int step = 0; step < kSteps; ++step) {
            const float t = static_cast<float>(step) / kSteps;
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
    for (int round = 0; round < 8; ++round) {
        for (Vec& point : river) {
            for (const auto& [id, city] : ground.cities) {
                const Vec way{point.x - city.x, (point.y - city.y) * kFlat};
                const float length = std::hypot(way.x, way.y);
                if (length > 1 && length < kAway) point = point + way * ((kAway - length) * 0.4f / length);
            }
        }
    }
    for (int round = 0; round < 6; ++round) {
        for (size_t i = 1; i + 1 < river.size(); ++i) river[i] = (river[i - 1] + river[i] * 2 + river[i + 1]) * 0.25f;
    }
    return river;
}

float distanceTo(Vec point, Vec a, Vec b) {
    const Vec way = b - a, from = point - a;
    const float length = way.x * way.x + way.y * way.y;
    const float share = length > 0 ? std::clamp((from.x * way.x + from.y * way.y) / length, 0.f, 1.f) : 0;
    return Vec::getDistance(point, a + way * share);
}

// Returns the free space around a point: the distance to the nearest city, road or river, minus a margin for cities and
// rivers.
float roomAt(Vec point, const WarGround& ground, const std::vector<Line>& rivers) {
    float room = ground.size.width;
    for (const auto& [id, city] : ground.cities)
        room = std::min(room, std::hypot(point.x - city.x, (point.y - city.y) * 1.5f) - 70);
    for (const auto& [a, b] : ground.roads) room = std::min(room, distanceTo(point, a, b));
    for (const Line& river : rivers) {
        for (const Vec bend : river) room = std::min(room, Vec::getDistance(point, bend) - 30);
    }
    return room;
}

struct Growth {
    Vec place;
    float room;
    bool isHill;
};

// Returns random places for hills and woods. Hills need more space than woods. The places are sorted from north to
// south.
std::vector<Growth> growthOn(const WarGround& ground, const std::vector<Line>& rivers) {
    constexpr float kForHill = 62, kForTree = 34, kTry = 6750;  // kTry is the area per attempt
    const auto tries = static_cast<int>(ground.size.width * ground.size.height / kTry);
    std::minstd_rand random(5);
    std::uniform_real_distribution<float> anywhereX(0, ground.size.width), anywhereY(0, ground.size.height);
    std::vector<Growth> all;
    for (int i = 0; i < tries; ++i) {
        const float x = anywhereX(random), y = anywhereY(random);
        const float room = roomAt({x, y}, ground, rivers);
        if (room < kForTree) continue;
        const bool isHill = room > kForHill;
        const bool isCrowded = std::ranges::any_of(all, [&](const Growth& other) {
            const float apart = isHill && other.isHill ? 120 : isHill || other.isHill ? 72 : 34;
            return std::hypot(x - other.place.x, (y - other.place.y) * 1.6f) < apart;
        });
        if (!isCrowded) all.push_back({{x, y}, room, isHill});
    }
    std::ranges::sort(all, std::greater(), [](const Growth& growth) { return growth.place.y; });
    return all;
}

void trace(Canvas& canvas, const Line& line, float top) {
    canvas.newPath();
    for (const Vec point : line) canvas.lineTo(point.x, top - point.y);
}

void paintRoads(Canvas& canvas, const WarGround& ground, std::initializer_list<std::pair<Ink, float>> paving) {
    const float top = ground.size.height;
    for (const auto& [ink, width] : paving) {
        for (const auto& [a, b] : ground.roads) canvas.line(a.x, top - a.y, b.x, top - b.y, ink, width, true);
    }
}

constexpr Color kGold = rgb(0xEBCB7C);

void paintSilk(Canvas& canvas, const WarGround& ground, const std::vector<Line>& rivers, bool hasGrowth) {
    const float top = ground.size.height;
    canvas.box(0, 0, ground.size.width, top);
    canvas.fillVerticalGradient(0, top, {rgb(0xE6D3A4), rgb(0xDCC48E), rgb(0xCDB077)});
    std::minstd_rand random(3);
    std::uniform_real_distribution<float> x(0, ground.size.width), y(0, top);
    for (int i = 0; i < 70; ++i) canvas.wash(x(random), y(random), 300, 125, {rgb(0x8DAE82), 0.34f});
    constexpr float kWidths[] = {32, 18};
    constexpr std::pair<Ink, std::pair<float, float>> kWater[] = {
        {{rgb(0x38463A), 0.32f}, {1, 6}}, {kGold, {1, 3}}, {rgb(0x5F9C98), {1, 0}}, {rgb(0x86B8AC), {0.72f, 0}}};
    for (const auto& [ink, width] : kWater) {
        for (size_t i = 0; i < rivers.size(); ++i) {
            trace(canvas, rivers[i], top);
            canvas.stroke(ink, kWidths[std::min<size_t>(i, 1)] * width.first + width.second);
        }
    }
    paintRoads(canvas, ground, {{{rgb(0x685028), 0.42f}, 12.5f}, {rgb(0xF3E6C2), 8.8f}});
    if (!hasGrowth) return;
    int count = 0;
    for (const Growth& growth : growthOn(ground, rivers)) {
        constexpr float kArt = 286, kNarrowest = 112, kWidest = 300;
        constexpr int kCloudEvery = 9;
        if (!growth.isHill) continue;
        const float width = std::clamp(growth.room * 2.2f, kNarrowest, kWidest);
        Art::paint(canvas, {.name = "blue-range", .scale = width / kArt}, growth.place.x, top - growth.place.y);
        if (++count % kCloudEvery == 0)
            Art::paint(canvas, {.name = "lucky-cloud", .scale = 0.6f}, growth.place.x,
                       top - growth.place.y - width / 5);
    }
}

void paint(Canvas& canvas, const WarGround& ground, bool hasGrowth) {
    const float top = ground.size.height;
    std::vector<Line> rivers;
    for (const Line& spring : ground.rivers) rivers.push_back(riverThrough(spring, ground));
    if (ground.isSilk) return paintSilk(canvas, ground, rivers, hasGrowth);
    Art::paint(canvas, {.name = "war-ground", .scale = 8}, 0, 0);
    const std::pair<Ink, float> water[] = {
        {{rgb(0x3C483E), 0.3f}, 62}, {rgb(0xC9D6C6), 57}, {rgb(0xA4C0B8), 49}, {rgb(0xB5CDC4), 28}};
    for (const Line& river : rivers) {
        trace(canvas, river, top);
        for (const auto& [ink, width] : water) canvas.stroke(ink, width);
    }
    paintRoads(canvas, ground, {{{rgb(0x78623E), 0.45f}, 17}, {rgb(0xEDE2C6), 12}});
    for (const auto& [id, city] : ground.cities) canvas.wash(city.x, top - city.y + 8, 110, 46, {rgb(0xF1E7CE), 0.9f});
    if (!hasGrowth) return;
    for (const Growth& growth : growthOn(ground, rivers)) {
        constexpr float kHillWidth = 195, kWidest = 250;
        const bool isPine = static_cast<int>(growth.place.x + growth.place.y) % 3 == 0;
        const float scale = growth.isHill ? std::min(kWidest, growth.room * 2.2f) / kHillWidth : 1;
        Art::paint(canvas,
                   {.name = growth.isHill ? "hill"
                            : isPine      ? "pine"
                                          : "tree",
                    .scale = scale},
                   growth.place.x, top - growth.place.y);
    }
}

using Cell = std::pair<int, int>;
constexpr float kHalfWidth = 125, kHalfHeight = 75;

std::set<Cell> cellsOf(const HeldLand& land) {
    constexpr int kRow = 1000;
    std::set<Cell> cells;
    for (const int key : land.cells) {
        const int x = (key >= 0 ? key : key - kRow + 1) / kRow;  // rounds down, also for negative numbers
        cells.emplace(x, key - x * kRow);
    }
    return cells;
}

// Returns the outlines of the area. The area is on the left side of each line.
std::vector<Line> outlinesOf(const std::set<Cell>& cells) {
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
        bool isFirst = true;
        for (const Vec point : rounded(line)) {
            if (std::exchange(isFirst, false))
                canvas.moveTo(point.x, top - point.y);
            else
                canvas.lineTo(point.x, top - point.y);
        }
        canvas.closePath();
    }
}

void paintSewn(Canvas& canvas, const HeldLand& land, float top) {
    const Color color = Art::colorOf(land.tones);
    const bool isOwn = land.border == HeldLand::Border::kGolden;
    outline(canvas, land, top);
    canvas.fill(isOwn ? Ink(rgb(0xFFF3CE), 0.38f) : Ink(color, 0.15f));
    if (isOwn) canvas.stroke({rgb(0x463210), 0.35f}, 8);
    canvas.stroke(isOwn ? Ink(rgb(0x8A6420)) : Ink(mix(color, rgb(0x0E0B0A), 0.25f), 0.55f), isOwn ? 5.5f : 4);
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

// The border is painted inside of the area, so that the borders of two neighbours are beside each other.
void paint(Canvas& canvas, const HeldLand& land, float top, bool isFromAfar) {
    const Color color = Art::colorOf(land.tones);
    const auto band = [&](float width, float strength) { canvas.stroke({color, strength}, 2 * width); };
    outline(canvas, land, top);
    canvas.fill({color, isFromAfar ? 0.5f : 0.2f});
    canvas.save();
    canvas.clip();
    outline(canvas, land, top);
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

const std::vector<WarGround::River>& WarGround::largeRivers() {
    static const std::vector<River> rivers{{{1500, 4600},
                                            {1700, 4000},
                                            {1500, 3500},
                                            {1900, 3050},
                                            {2080, 2700},
                                            {2240, 2480},
                                            {2270, 2370},
                                            {2420, 2280},
                                            {2420, 2190},
                                            {2560, 2110},
                                            {2660, 1980},
                                            {2900, 1700},
                                            {3400, 1640},
                                            {3900, 1300},
                                            {4600, 1250}},
                                           {{-100, 800},
                                            {400, 830},
                                            {760, 970},
                                            {960, 1060},
                                            {1250, 1130},
                                            {1600, 1140},
                                            {2000, 1500},
                                            {2500, 1400},
                                            {2900, 1700}}};
    return rivers;
}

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

std::shared_ptr<Texture> WarGround::picture() const {
    return std::make_shared<Texture>(
        [ground = *this](float) {
            Canvas canvas(ground.size, kSharpness);
            paint(canvas, ground, true);
            return canvas.take();
        },
        size);
}

std::shared_ptr<Texture> WarGround::pictureFromAfar(float width) const {
    return std::make_shared<Texture>(
        [ground = *this, width](float scale) {
            constexpr float kRoad = 12, kCity = 34;
            const float top = ground.size.height;
            Canvas canvas(ground.size, scale * width / ground.size.width);
            paint(canvas, ground, false);
            if (!ground.isSilk) {
                canvas.box(0, 0, ground.size.width, top);
                canvas.fill({rgb(0xE8DCBC), 0.36f});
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
            const bool isSewn = !lands.empty() && lands.front().border != HeldLand::Border::kPlain;
            Canvas canvas(map, width ? scale * *width / map.width : isSewn ? kForSeams : kSharpness);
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
