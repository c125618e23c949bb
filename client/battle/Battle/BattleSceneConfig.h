#pragma once

#include <map>
#include <string>
#include <vector>

#include "Metadatas/TableRows.h"
#include "platform/Geometry.h"

// A battlefield: its picture and the place of each troop.
struct BattleSceneConfig : Table<BattleSceneConfig> {
    struct Image {
        std::string file;
        float scalex = 1, scaley = 1;  // not used: the picture covers the screen, whatever its size
        float x = 0, y = 0;            // offset from the middle of the screen
        std::string dixing;            // a second picture, drawn over the first
        FIELDS(file, scalex, scaley, x, y, dixing);
        // Returns the file's name with the land, for example "BackgroundMap/zhanchang1.jpg night", because the
        // picture's drawing exists in several lands, see pictureOf().
        std::string fileIn(const std::string& land) const { return land.empty() ? file : file + " " + land; }
    };
    struct Troop {
        float x = 0, y = 0;  // middle of the troop in the layers of BattleSceneView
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
    std::map<int, Troop> troop;  // by BattlePerformer::getId()
    std::vector<int> soilder;    // ids of BattleSoilderConfig for the troop types 1 to 4 and for the wall
    Effect effect;
    FIELDS(id, image, troop, soilder, effect);
};

// The places of the soldiers within a troop. The offsets are for an attacking troop, which faces right. They are
// mirrored for a defending troop, except hitted_point and the places of the soldiers on the wall.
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
    std::vector<Soilder> stand_format, attack_format;  // archers use attack_format while they shoot
    // Distance between the foremost soldiers and those of an attacker. For the wall: distance between its middle and
    // the attacker.
    Point attack_point;
    Point hitted_point;  // where the stones of siege cars explode; not used for the wall
    FIELDS(id, soilder_id, stand_format, attack_format, attack_point, hitted_point);
};
