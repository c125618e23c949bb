#pragma once

#include <functional>
#include <string>
#include <vector>

#include "EventDispatcher.h"

// What a feature has to say at the building that leads to it. It declares that in its own folder, by the building's
// type_name. A second one for a building is an error:
//
//   static const TerrSign arena("JingJi", {.text = "Arena_challenge",
//                                          .count = [] { return ArenaManager::instance().getLeftChallengeTimes(); },
//                                          .events = {refresh_arena_info}});
class TerrSign {
public:
    struct Rule {
        std::string text;                            // the key of the word over the building
        std::function<int()> count;                  // it is there above 0
        std::vector<EventKey> events;                // after which that is asked again
        std::function<std::string()> refusal;        // why the lord can't go in now; "" when he can
        std::string closed = "Territory_openLevel";  // the key of what he reads before he has the building's level
    };
    TerrSign(const std::string& typeName, Rule rule);
    static const Rule* find(const std::string& typeName);
};
