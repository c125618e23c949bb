#pragma once

#include <map>
#include <string>
#include <vector>

#include "Metadatas/TableRows.h"
#include "platform/Geometry.h"

// A battlefield: its picture and where each troop stands.
struct BattleSceneConfig : Table<BattleSceneConfig> {
    struct Image {
        std::string file;
        float scalex = 1, scaley = 1, x = 0, y = 0;  // from the middle of the screen
        std::string dixing;                          // a second picture over it
        FIELDS(file, scalex, scaley, x, y, dixing);
    };
    struct Troop {
        float x = 0, y = 0;  // its middle, on the screen of 960 x 540 that stands in the middle of any other
        float scale = 1;
        int zorder = 0;
        FIELDS(x, y, scale, zorder);
    };
    struct Effect {
        float scale = 1, numberscale = 1;
        FIELDS(scale, numberscale);
    };
    int id = 0;
    Image image;
    std::map<int, Troop> troop;  // by troop id
    std::vector<int> soilder;    // formations of the troop types 1 to 4, and of the wall
    Effect effect;
    FIELDS(id, image, troop, soilder, effect);
};

// How the soldiers of a troop stand. All offsets are those of an attacker's troop, which faces right.
struct BattleSoilderConfig : Table<BattleSoilderConfig> {
    struct Soilder {
        float x = 0, y = 0, scale = 1;
        FIELDS(x, y, scale);
    };
    struct Point {
        float x = 0, y = 0;
        FIELDS(x, y);
    };
    int id = 0;
    int soilder_id = 0;
    std::vector<Soilder> stand_format, attack_format;  // the second while archers shoot
    Point attack_point;                                // how far before the troop an attacker stops
    Point hitted_point;                                // where projectiles burst on it
    FIELDS(id, soilder_id, stand_format, attack_format, attack_point, hitted_point);
};
