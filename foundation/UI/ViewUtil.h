#pragma once

#include <functional>
#include <nlohmann/json_fwd.hpp>
#include <string>

#include "platform/Label.h"

namespace ViewUtil {

void blinkView(Node& node, bool on);
// The pulse of "tap to continue".
void pulse(Node& node);
// Smaller, if it is wider than the room that it has.
void shrinkToWidth(Node& node, float room);
// A panel at the screen's side: a tap on its handle slides it away by this much, the next one back to its place. The
// arrow turns round.
void slideOnTap(Node& handle, Node& panel, Vec away, Node* arrow = nullptr);

struct Count {
    int64_t startNum = 0, endNum = 0;
    float interval = 0.6f;  // how long it runs
};
// The number on the label runs from one value to another; `step` sees each that is shown.
void runCountDownAction(Label& label, Count count, std::function<void(Label&, int64_t)> step = nullptr,
                        std::function<void()> done = nullptr);
inline void startCountUp(Label& label, Count count, std::function<void()> done = nullptr) {
    runCountDownAction(label, count, nullptr, std::move(done));
}

// Opens the screen that a table or a layout names: a dialog's module path, or a key that a feature has added.
void jumpToPanel(const std::string& name, const nlohmann::json& argument);
bool canJump(const std::string& name);  // its feature exists
// `screen`: what the key leads to in the end, if its door is to wear a lock until that exists.
void addJump(const std::string& key, std::function<void(const nlohmann::json& argument)> jump,
             const std::string& screen = {});
// A tap on the node opens the screen. An entry button whose feature doesn't exist wears its lock, and says so.
void makeDoor(Node& node, const std::string& name);

// A feature's own key, beside what it opens:
//
//   static const ViewUtil::Jump match("JinRuZhengBa", [](const nlohmann::json&) { openMatch(); });
struct Jump {
    Jump(const std::string& key, std::function<void(const nlohmann::json& argument)> jump,
         const std::string& screen = {}) {
        addJump(key, std::move(jump), screen);
    }
};

}  // namespace ViewUtil
