/*
 * Changes rectangles, finds where lines cross and inverts transformations. centerScale goes
 * through centerExtend, and raycast tests the edges in turn with isSegmentIntersect. Nothing is
 * kept between calls.
 */
#include "platform/Geometry.h"

#include <array>
#include <cstdio>

Rect& Rect::centerExtend(float dw, float dh) {
    x -= dw / 2;
    y -= dh / 2;
    width += dw;
    height += dh;
    return *this;
}

Rect& Rect::leftExtend(float dw, float dh) {
    x -= dw;
    width += dw;
    y -= dh / 2;
    height += dh;
    return *this;
}

Rect& Rect::centerScale(float scale) { return centerExtend(-width * (1 - scale), -height * (1 - scale)); }

Rect& Rect::merge(const Rect& o) {
    // Both maxima depend on x and y, so they are taken before these change.
    const float right = std::max(getMaxX(), o.getMaxX());
    const float top = std::max(getMaxY(), o.getMaxY());
    x = std::min(x, o.x);
    y = std::min(y, o.y);
    width = right - x;
    height = top - y;
    return *this;
}

Rect::Hit Rect::raycast(Vec a, Vec b) const {
    const Vec lb{x, y}, rb{getMaxX(), y}, rt{getMaxX(), getMaxY()}, lt{x, getMaxY()};
    struct Edge {
        Vec from, to, normal;
    };
    const std::array<Edge, 4> edges{{{lb, rb, {0, 1}}, {rb, rt, {-1, 0}}, {rt, lt, {0, -1}}, {lt, lb, {1, 0}}}};
    for (const Edge& edge : edges) {
        if (const Crossing c = isSegmentIntersect(a, b, edge.from, edge.to); c.crosses)
            return {true, c.point, edge.normal};
    }
    return {};
}

std::string Rect::toString() const {
    char text[128];
    std::snprintf(text, sizeof text, "x:%g, y:%g, width:%g, height:%g", x, y, width, height);
    return text;
}

Crossing isSegmentIntersect(Vec a, Vec b, Vec c, Vec d) {
    const auto cross = [](Vec u, Vec v) { return u.x * v.y - u.y * v.x; };
    // abc and abd have different signs if c and d lie on different sides of the line through a and
    // b. For a (0, 0), b (4, 0), c (1, -1) and d (1, 1) they are -4 and 4, cda is 2 and cdb -6, so
    // t is 0.25 and the point (1, 0).
    const float abc = cross(a - c, b - c);
    const float abd = cross(a - d, b - d);
    if (abc * abd >= 0) return {};
    const float cda = cross(c - a, d - a);
    const float cdb = cda + abc - abd;
    if (cda * cdb >= 0) return {};
    const float t = cda / (abd - abc);
    return {true, a + (b - a) * t};
}

Affine Affine::inverse() const {
    const float det = a * d - b * c;
    // Without an inverse, the result maps every point to (0, 0).
    if (det == 0) return {0, 0, 0, 0, 0, 0};
    const float k = 1 / det;
    return {d * k, -b * k, -c * k, a * k, (c * ty - d * tx) * k, (b * tx - a * ty) * k};
}
