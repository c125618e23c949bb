#pragma once

#include <algorithm>
#include <cmath>
#include <string>

// Points, sizes and rectangles. They are usually in design units, and y grows upwards. Angles are in degrees.

struct Vec {
    float x = 0, y = 0;

    static float getDistance(Vec p, Vec q) { return (p - q).length(); }
    static Vec createByDegree(float degree) {
        const float radian = degree * kRadian;
        return {std::cos(radian), std::sin(radian)};
    }

    float length() const { return std::hypot(x, y); }
    // The angle to the x axis, counter-clockwise, from -180 to 180.
    float getDegree() const { return std::atan2(y, x) / kRadian; }
    Vec getNormalize() const {
        const float l = length();
        return l > 0 ? Vec{x / l, y / l} : Vec{};
    }
    void normalize() { *this = getNormalize(); }

    friend Vec operator+(Vec a, Vec b) { return {a.x + b.x, a.y + b.y}; }
    friend Vec operator-(Vec a, Vec b) { return {a.x - b.x, a.y - b.y}; }
    friend Vec operator*(Vec a, float k) { return {a.x * k, a.y * k}; }
    friend bool operator==(Vec a, Vec b) = default;

    static constexpr float kRadian = 3.14159265358979f / 180;
};
using Vec2 = Vec;

struct Size {
    float width = 0, height = 0;
    friend bool operator==(Size, Size) = default;
};

// The edges belong to the rectangle: a point on an edge is inside, and rectangles that touch each other intersect.
struct Rect {
    float x = 0, y = 0, width = 0, height = 0;

    float getMaxX() const { return x + width; }
    float getMaxY() const { return y + height; }
    Vec getCenterXY() const { return {x + width / 2, y + height / 2}; }

    bool isContainsPoint(Vec p) const { return isContainsXY(p.x, p.y); }
    bool isContainsXY(float px, float py) const { return x <= px && px <= getMaxX() && y <= py && py <= getMaxY(); }
    bool isIntersectRect(const Rect& o) const {
        return x <= o.getMaxX() && o.x <= getMaxX() && y <= o.getMaxY() && o.y <= getMaxY();
    }

    // These functions change the rectangle and return it.
    Rect& centerExtend(float dw, float dh);
    Rect& leftExtend(float dw, float dh = 0);
    Rect& centerScale(float scale);
    Rect& merge(const Rect& other);

    struct Hit {
        bool hit = false;
        Vec point, normal;  // `normal` points into the rectangle
    };
    // Returns where the line from a to b crosses an edge. If it crosses two edges, the first one in the order bottom,
    // right, top, left counts.
    Hit raycast(Vec a, Vec b) const;

    std::string toString() const;

    friend Rect operator+(const Rect& r, Vec v) { return {r.x + v.x, r.y + v.y, r.width, r.height}; }
    friend bool operator==(const Rect&, const Rect&) = default;
};

struct Crossing {
    bool crosses = false;
    Vec point;
};
// Returns whether the line from a to b crosses the line from c to d, and where. Touching isn't crossing.
Crossing isSegmentIntersect(Vec a, Vec b, Vec c, Vec d);

// A transformation of coordinates: x' = a x + c y + tx,  y' = b x + d y + ty
struct Affine {
    float a = 1, b = 0, c = 0, d = 1, tx = 0, ty = 0;

    Vec apply(Vec p) const { return {a * p.x + c * p.y + tx, b * p.x + d * p.y + ty}; }
    bool isUpright() const { return b == 0 && c == 0; }
    Affine inverse() const;
    // Applies the right transformation first, then the left one.
    friend Affine operator*(const Affine& l, const Affine& r) {
        return {l.a * r.a + l.c * r.b, l.b * r.a + l.d * r.b,          l.a * r.c + l.c * r.d,
                l.b * r.c + l.d * r.d, l.a * r.tx + l.c * r.ty + l.tx, l.b * r.tx + l.d * r.ty + l.ty};
    }
};
