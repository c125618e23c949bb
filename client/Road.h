#pragma once

#include <optional>
#include <string>
#include <vector>

// A road is a test script: it plays the running client like a player, against a game server. Each line is one step:
//
//   # An item that the lord gets appears in his bag.
//   server give 1001 3
//   tap sceneUI.panel_btns.prop
//   picture bag
//   see DepotMainUI.detail.count 15
//
// A road begins on the home screen. Normally it has a new world: its lord has just been created, it is always the same
// Thursday at 10:05, and the random numbers of the server are always the same. "server luck 2" selects other random
// numbers. The steps are:
//
//   tap PATH            taps the middle of a node
//   take PATH           taps a node until it disappears or a tap doesn't make the client wait for a reply. Closes the
//                       panels with the rewards
//   hold PATH           touches the middle of a node; the finger stays there until the next touch
//   drag PATH DX DY     drags from the middle of a node, by this distance in design units
//   type PATH TEXT      replaces the text of a text input
//   see PATH [TEXT]     checks that the node is shown, even if it is outside the screen. One of the texts in the node
//                       must be equal to TEXT, in which "*" stands for any characters
//   await PATH [TEXT]   does the same, but waits up to two minutes, for example for another player
//   gone PATH           checks that the node is not shown
//   again PATH          closes the dialog that contains the node, and opens it with the same tap as before. The texts
//                       in the node must stay the same. Use this step after the player has spent or gained something
//                       in a dialog: it finds numbers that the open dialog hasn't updated
//   dark PATH           checks that the node contains no red dot
//   power [more]        checks that the fight power of the six strongest heroes is not lower than at the last
//                       check; with "more" it must be higher
//   follow FILE FACTOR  strengthens the lord as the game recommends, until it recommends nothing more. The advice comes
//                       in turn from FunctionMainPanel and from the panel after a defeat. FILE lists the nodes to tap
//                       for each feature, see tests/roads/ways.txt. The fight power must never fall, and in the end it
//                       must be at least FACTOR times as high as before
//   picture NAME [PATH] saves a picture: out/ROAD/NAME.png, or a JPEG for NAME.jpg. In a test, it also compares what
//                       the screen shows with the transcript of the road, see Transcript.h. With a path, it compares
//                       only this node
//   open NAME [JSON]    opens a dialog, scene or view by its module path, or a layout: layout:UI/ConfirmPanel
//   server TEXT         sends a developers' command to the game server: give 1001 3
//   size WIDTH HEIGHT   changes the size of the window, in pixels
//   wait SECONDS        waits in game time, which can pass faster than real time
//   restart [signed-out]  restarts the client and returns to the home screen; with "signed-out" it doesn't sign in
//   cut                 closes the connection to the server
//
// A path begins below the running scene. A step waits until it is possible: for example until the node exists, nothing
// covers it and it shows the text.
struct RoadStep {
    int line = 0;
    std::string text;              // the whole step
    std::string verb, name, rest;  // verb, first word and the rest: "drag", PATH, "DX DY"
};

// Both functions throw std::runtime_error if a step is invalid.
RoadStep readStep(std::string text);
std::vector<RoadStep> readRoad(const std::string& text);

struct Road {
    std::string name;              // file name, for error messages
    std::string pictures = "out";  // the folder for pictures
    std::string transcript;        // see Transcript.h; empty: the road compares no texts
    std::vector<RoadStep> steps;
    bool inWindow = false;  // plays at normal speed, so that people can watch
};

struct RoadFailure {
    // The failed step with its line, for example "mail.road:3: picture gift"; before the first step "on the way home".
    std::string place;
    std::string reason;
    // File name of a picture of the screen when the step failed; empty if it can't be written.
    std::string picture;
    // All steps succeeded, but the screen has shown something else than the transcript.
    bool isOnlyTranscript = false;
};
// Plays the road. Returns nothing if all steps succeeded. An error that the client reports meanwhile also counts as a
// failure.
std::optional<RoadFailure> walk(const Road& road);
