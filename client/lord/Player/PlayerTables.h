#pragma once

#include <nlohmann/json.hpp>

#include "Metadatas/TableRows.h"

// The entries of features: from which lord level they are open, and which button of a scene's overlay leads there. A
// row is enough to add a button; its id is the next free one.
struct OpenLevelConfig : Table<OpenLevelConfig> {
    int id = 0;
    std::string name;             // the button's path in the overlay's layout
    int group = 0, priority = 0;  // its place; both count without gaps
    int scence = -1;              // the type of the scene, 0 for all; below 0: no button
    std::string opens;            // a dialog, or a feature's key
    std::string note, character;  // what the button says, and the sign on it
    std::string layout;           // for one that isn't round: what it looks like
    nlohmann::json uiclass;       // a button class of its own, by its `name`, and that class's arguments
    int guide_id = 0;             // the tutorial's entry from which it shows
    int audit = 0;                // 1: hidden from a store's reviewers
    int open_level = 0;
    std::string effect;  // around the button
    int reddot = 0;      // above 0: shown as its feature says
    int visible = -1;    // until the feature says something; below 0: as its level says

    FIELDS(id, name, group, priority, scence, opens, note, character, layout, uiclass, guide_id, audit, open_level,
           effect, reddot, visible);
};

// The experience that leads to a lord level from the one below.
struct RoleLevelConfig : Table<RoleLevelConfig> {
    int id = 0;
    int64_t exp = 0;
    FIELDS(id, exp);
};

// What each prestige level gives to all heroes, from 0 up, and what leads to the next one.
struct RolePrestigeConfig : Table<RolePrestigeConfig> {
    int id = 0;
    int64_t value = -1;  // prestige; below 0: there is none above
    int level = 0;       // the lord's
    std::vector<std::pair<int, double>> attribute;
    FIELDS(id, value, level, attribute);

    bool isTop() const { return value < 0; }
};
