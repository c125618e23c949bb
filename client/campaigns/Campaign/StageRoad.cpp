/*
 * Paints one curved road through a row of points as three strokes over the same path: a wide base,
 * a golden line up to the progress point and dashes for the rest. Trees go on top. The picture is
 * requested under a key built from width, progress and points.
 */
#include "Campaign/StageRoad.h"

#include <algorithm>

#include "platform/Art.h"
#include "platform/Palette.h"
#include "platform/ThemePictures.h"

std::shared_ptr<Texture> StageRoad::picture(Size size, const std::vector<Vec>& feet, int won,
                                            std::span<const Tree> trees) {
    const auto draw = [feet, won, trees](Canvas& c) {
        constexpr int kSteps = 14;  // line segments from one stage or chapter to the next
        // With 5 points and `won` 2, `last` is 4 * 14 = 56 and `gold` is 28, which is the third
        // point. `won` 5 would give 70 and is capped at 56. Without points, `last` is 0 and no
        // line is drawn.
        const int last = std::max(static_cast<int>(feet.size()) - 1, 0) * kSteps;
        const int gold = std::min(won * kSteps, last);
        const auto trace = [&](int from, int to) {
            c.newPath();
            for (int i = from; i <= to; ++i) {
                const auto index = static_cast<size_t>(i / kSteps);
                const Vec a = feet[index], b = feet[std::min(index + 1, feet.size() - 1)];
                const float t = static_cast<float>(i % kSteps) / kSteps, u = 1 - t;
                // Both control points of this Bézier curve have the x of the middle, so the road
                // leaves and reaches each point horizontally.
                const float middle = (a.x + b.x) / 2, far = t * t * (t + 3 * u);
                const Vec point{u * u * u * a.x + 3 * u * t * middle + t * t * t * b.x,
                                (1 - far) * a.y + far * b.y - 4};
                i == from ? c.moveTo(point.x, point.y) : c.lineTo(point.x, point.y);
            }
        };
        if (last > 0) {
            trace(0, last);
            c.stroke({Palette::paper2, 0.4f}, 13);
            c.stroke(Palette::paper0, 10);
        }
        if (gold > 0) {
            trace(0, gold);
            c.stroke(rgb(0xB98A3E), 4);
        }
        if (gold < last) {
            trace(gold, last);
            c.strokeDashed({Palette::paper2, 0.75f}, 3.4f, 3, 7);
        }
        for (const Tree& tree : trees)
            Art::paint(c, {.name = tree.isPine ? "pine" : "tree", .scale = tree.size}, tree.x, tree.y);
    };
    std::string key = keyOf("stageRoad", size.width, won);
    for (const Vec foot : feet) key += keyOf("", foot.x, foot.y);
    return ::picture(key, size, 0, draw);
}
