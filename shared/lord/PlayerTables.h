#pragma once

#include <nlohmann/json.hpp>

#include "Metadatas/TableRows.h"

// The features with the lord level that opens them, and the buttons of the main screens. Add a row to add a button; use
// the next free id.
struct OpenLevelConfig : Table<OpenLevelConfig> {
    int id = 0;
    std::string name;             // path of the button in the layout of the scene's interface
    int group = 0, priority = 0;  // place of the button; the priorities of a group have no gaps
    // SceneType; 0: all scenes; 10: home and world, 11: home and legion war, 12: world and legion war; below 0: no
    // button. Maps leave out buttons that their layout doesn't contain.
    int scence = -1;
    std::string opens;            // a dialog, or a key from ViewUtil::addJump()
    std::string note, character;  // caption of the button, and the character on it
    std::string layout;           // layout of a button that isn't round
    nlohmann::json uiclass;       // `name` of a special button class, and its arguments
    int guide_id = 0;  // above 0: visible from this step of the tutorial, and while the tutorial isn't running
    int audit = 0;     // 1: hidden in the version for the reviewers of app stores
    int open_level = 0;
    std::string effect;  // name of the effect around the button
    int reddot = 0;      // above 0: the feature can show and hide the button
    // 1 or 0: the button is shown or hidden until the feature decides; below 0: it is shown from `open_level` on.
    // Classes in `uiclass` can replace this value.
    int visible = -1;

    FIELDS(id, name, group, priority, scence, opens, note, character, layout, uiclass, guide_id, audit, open_level,
           effect, reddot, visible);
};

// The experience that a lord needs to get from the previous level to this one.
struct RoleLevelConfig : Table<RoleLevelConfig> {
    int id = 0;
    int64_t exp = 0;
    FIELDS(id, exp);
};

// The fame levels (名望) from 0: the attributes that all heroes get, and the requirements for the next level.
struct RolePrestigeConfig : Table<RolePrestigeConfig> {
    int id = 0;
    int64_t value = -1;  // fame that the next level requires; below 0 at the highest level
    int level = 0;       // lord level that the next fame level requires
    std::vector<std::pair<int, double>> attribute;
    FIELDS(id, value, level, attribute);

    bool isTop() const { return value < 0; }
};
