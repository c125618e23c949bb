#pragma once

#include <utility>
#include <vector>

#include "platform/Geometry.h"

// Boxes, sectors of a circle, and geometric functions for points, circles and vectors.

struct AABB {
    float minX = 0, minY = 0, maxX = 0, maxY = 0;

    static AABB createByCenter(Vec center, float halfWidth, float halfHeight) {
        return {center.x - halfWidth, center.y - halfHeight, center.x + halfWidth, center.y + halfHeight};
    }
    bool isContainsPoint(Vec p) const { return isContainsXY(p.x, p.y); }
    bool isContainsXY(float px, float py) const { return minX <= px && px <= maxX && minY <= py && py <= maxY; }
    bool isIntersectAABB(const AABB& o) const { return isIntersect(o.minX, o.minY, o.maxX, o.maxY); }
    bool isIntersect(float left, float bottom, float right, float top) const {
        return minX <= right && left <= maxX && minY <= top && bottom <= maxY;
    }
    std::string toString() const;
};

// A sector of a circle. It reaches counter-clockwise from the first edge to the second. The vectors are relative to the
// centre of the circle.
struct FanRange {
    float minVX = 0, minVY = 0, maxVX = 0, maxVY = 0, radius = 0;

    static FanRange create(float firstDegree, float secondDegree, float radius);
    // `vx` and `vy` are relative to the centre. Returns 1 if the point (vx, vy) is in the sector, -1 if only the point
    // (-vx, vy) is, and otherwise 0.
    int testPoint(float vx, float vy) const;
};

inline bool isPointInAABB(Vec min, Vec max, Vec p) { return AABB{min.x, min.y, max.x, max.y}.isContainsPoint(p); }
inline bool isPointInCenterAABB(Vec center, Size size, Vec p) {
    return AABB::createByCenter(center, size.width / 2, size.height / 2).isContainsPoint(p);
}
bool isPointInCircle(Vec center, float radius, Vec p);
// Returns the points where the tangents from a point touch a circle: two points, or the point itself if it is on the
// circle, or none if it is inside.
std::vector<Vec> getPointOnCircle(Vec center, float radius, Vec from);
float dotVec(Vec a, Vec b);
float getAngleTwoVec(Vec a, Vec b);  // 0 to 180 degrees
Vec rotate(Vec p, float degree, Vec center);
Vec getVector(float degree, float length = 1);
Vec mirrorVector(Vec v, Vec normal);  // `normal` is perpendicular to the mirror line
