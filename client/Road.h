#pragma once

#include <optional>
#include <string>
#include <vector>

// What a player does, step by step, in the running client against a game server: one step a line.
//
//   # The bag: what is used is gone, and pays.
//   server give 1001 3
//   tap sceneUI.panel_btns.prop
//   picture bag
//   see DepotMainUI.m_csNode.pane.count 2
//
// A road begins at home, as a lord who was made a moment ago: always on the same Thursday at 10:05 and with the same
// luck. "server luck 2" gives it another one. Its steps:
//
//   tap PATH            touches the middle of a node
//   take PATH           taps a node as long as that brings something, and closes what shows the rewards
//   hold PATH           the same, but the finger rests there until the next touch
//   drag PATH DX DY     from the middle of a node, in design units
//   type PATH TEXT      into a text input, in place of what it holds
//   see PATH [TEXT]     the node is shown; TEXT is one of the texts in it, "*" stands for any part of one. It may
//                       lie off the screen
//   await PATH [TEXT]   the same, once another player has done his part
//   gone PATH           the node is not shown
//   dark PATH           no red dot is lit in the node
//   power [more]        the six strongest are worth no less than at the last such step, or more
//   follow FILE FACTOR  does what the list behind the lord's power names first, every other time what a defeat leads
//                       to, until nothing is left: never weaker, and in the end worth so many times as much. The
//                       file says what he touches there: tests/roads/ways.txt
//   picture NAME        out/ROAD/NAME.png, or a JPEG for NAME.jpg
//   open NAME [JSON]    a dialog, scene or view by module path, or a bare layout: layout:UI/ConfirmPanel
//   server TEXT         a developers' command to the game server: give 1001 3
//   wait SECONDS        of the game, which runs faster than a player's
//   restart [signed-out]  the client starts anew and returns home, or stays where a player signs in
//   cut                 the connection is lost
//
// A path begins below the running scene, as in tables. Steps wait until they can be done: until the node is there,
// nothing covers it, it shows the text.
struct RoadStep {
    int line = 0;
    std::string text;  // as written
    std::string verb, name, rest;
};

// Both throw std::runtime_error for what is no step.
RoadStep readStep(std::string text);
std::vector<RoadStep> readRoad(const std::string& text);

struct Road {
    std::string name;  // stands before the line in messages
    std::string pictures = "out";
    std::vector<RoadStep> steps;
    bool inWindow = false;  // at a speed that can be followed
};

struct RoadFailure {
    std::string place;  // the line, as the road has it
    std::string reason;
    std::string picture;  // of what was on the screen then
};
// Goes the road; an error that is reported on the way ends it too.
std::optional<RoadFailure> walk(const Road& road);
