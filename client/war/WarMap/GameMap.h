#pragma once

#include <cstdint>

enum class GameMapType {
    kNone = 0,
    kLegionMap = 1,   // legion against legion
    kEmperorMap = 2,  // for the throne, in the open world
    kRescueMap = 3    // to rescue the emperor
};

// A map on which a war is fought, as its registry sees it.
class GameMap {
public:
    virtual ~GameMap() = default;
    virtual bool isInit() const = 0;    // the player takes part in its war
    virtual int64_t getId() const = 0;  // at the server; 0 before the first load
    // Asks for its state and then switches to its scene. `isReturn`: from a battle, where the player can't stay; when
    // the server refuses, he is told so at home.
    virtual void enter(bool isReturn = false) = 0;
};
