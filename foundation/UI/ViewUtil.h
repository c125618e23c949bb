#pragma once

#include <functional>
#include <nlohmann/json_fwd.hpp>
#include <string>

#include "platform/Label.h"

namespace ViewUtil {

void blinkView(Node& node, bool on);
// Lets a node pulse, like the text "tap to continue".
void pulse(Node& node);
// Makes the node smaller if it is wider than `room`.
void shrinkToWidth(Node& node, float room);
// Moves a panel to a new place within a moment.
void slideTo(Node& panel, const Placement& place);
// For a panel at the side of the screen, which must have a placement. A tap on the handle moves the panel by `away`,
// and the next tap moves it back. The arrow turns round each time.
void slideOnTap(Node& handle, Node& panel, Vec away, Node* arrow = nullptr);

struct Count {
    int64_t startNum = 0, endNum = 0;
    float interval = 0.6f;  // duration in seconds
};
// Counts on the label from one number to another. `step` is called with each number that is shown.
void runCountDownAction(Label& label, Count count, std::function<void(Label&, int64_t)> step = nullptr,
                        std::function<void()> done = nullptr);
inline void startCountUp(Label& label, Count count, std::function<void()> done = nullptr) {
    runCountDownAction(label, count, nullptr, std::move(done));
}

// Opens a screen by a key from addJump() or by the module path of a dialog. Tables and layouts contain such names.
void jumpToPanel(const std::string& name, const nlohmann::json& argument);
bool canJump(const std::string& name);  // true if this screen exists
// Adds a key for jumpToPanel(). `screen` is the module path of the dialog that the function opens in the end.
// makeDoor() uses it to check whether this dialog exists.
void addJump(const std::string& key, std::function<void(const nlohmann::json& argument)> jump,
             const std::string& screen = {});
// Opens the screen when the player taps the node. If the screen doesn't exist yet, an EntryButton looks locked, and a
// tap shows a tip.
void makeDoor(Node& node, const std::string& name);

// Adds a key in the feature to which the screen belongs:
//
//   static const ViewUtil::Jump match("JinRuZhengBa", [](const nlohmann::json&) { openMatch(); });
struct Jump {
    Jump(const std::string& key, std::function<void(const nlohmann::json& argument)> jump,
         const std::string& screen = {}) {
        addJump(key, std::move(jump), screen);
    }
};

}  // namespace ViewUtil
