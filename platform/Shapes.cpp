/*
 * Tests points against circles and sectors and computes tangents, angles and reflections, mostly
 * from dot and cross products, so few steps need a square root or an angle.
 */
#include "platform/Shapes.h"

#include <cstdio>

std::string AABB::toString() const {
    char text[96];
    std::snprintf(text, sizeof text, "aabb:(%g, %g), (%g, %g)", double(minX), double(minY), double(maxX), double(maxY));
    return text;
}

FanRange FanRange::create(float firstDegree, float secondDegree, float radius) {
    const Vec first = Vec::createByDegree(firstDegree), second = Vec::createByDegree(secondDegree);
    return {first.x, first.y, second.x, second.y, radius};
}

int FanRange::testPoint(float vx, float vy) const {
    if (Vec{vx, vy}.length() > radius) return 0;
    // The cross products put the point left of the first edge and right of the second, so the
    // edges may be at most 180 degrees apart.
    const auto isBetween = [this, vy](float x) { return minVX * vy - minVY * x >= 0 && maxVX * vy - maxVY * x <= 0; };
    return isBetween(vx) ? 1 : isBetween(-vx) ? -1 : 0;
}

bool isPointInCircle(Vec center, float radius, Vec p) {
    const Vec v = p - center;
    return dotVec(v, v) <= radius * radius;
}

std::vector<Vec> getPointOnCircle(Vec center, float radius, Vec from) {
    const Vec v = from - center;
    // Both values are squared lengths. From (5, 0) to radius 3 around (0, 0) they are 25 and 16,
    // which gives (1.8, 2.4) and (1.8, -2.4).
    const float distance = dotVec(v, v), beyond = distance - radius * radius;
    if (beyond * beyond <= 0.00001f) return {from};
    if (beyond < 0) return {};
    const Vec foot = center + v * (radius * radius / distance);
    const Vec side = Vec{-v.y, v.x} * (radius * std::sqrt(beyond) / distance);
    return {foot + side, foot - side};
}

float dotVec(Vec a, Vec b) { return a.x * b.x + a.y * b.y; }

// The lengths cancel out in atan2, so neither vector must be normalised.
float getAngleTwoVec(Vec a, Vec b) { return std::abs(std::atan2(a.x * b.y - a.y * b.x, dotVec(a, b))) / Vec::kRadian; }

Vec rotate(Vec p, float degree, Vec center) {
    const Vec v = p - center, turn = Vec::createByDegree(degree);
    return center + Vec{v.x * turn.x - v.y * turn.y, v.x * turn.y + v.y * turn.x};
}

Vec getVector(float degree, float length) { return Vec::createByDegree(degree) * length; }

// Dividing by the squared length allows a normal of any length except zero.
Vec mirrorVector(Vec v, Vec normal) { return v - normal * (2 * dotVec(v, normal) / dotVec(normal, normal)); }
