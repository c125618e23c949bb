#pragma once

#include <functional>
#include <string>
#include <vector>

#include "EventDispatcher.h"

// A sign above a building that only opens a feature. It is declared with the type_name of the building, usually in the
// folder of the feature. A building can have only one sign:
//
//   static const TerrSign arena("JingJi", {.text = "Arena_challenge",
//                                          .count = [] { return ArenaManager::instance().getLeftChallengeTimes(); },
//                                          .events = {refresh_arena_info}});
class TerrSign {
public:
    struct Rule {
        std::string text;                            // key of the text on the sign
        std::function<int()> count;                  // the sign is visible if this returns more than 0
        std::vector<EventKey> events;                // events after which `count` is called again
        std::function<std::string()> refusal;        // returns why the feature is closed now, or "" if it is open
        std::string closed = "Territory_openLevel";  // key of the text that is shown while the lord's level is too low
    };
    TerrSign(const std::string& typeName, Rule rule);
    static const Rule* find(const std::string& typeName);
};
