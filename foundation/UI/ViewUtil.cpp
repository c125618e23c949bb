/*
 * Animates nodes and labels, and opens screens by name. The animation helpers set a starting state
 * and then hand the node actions that run over the following frames. The jump helpers share one
 * table: addJump() fills it, jumpToPanel() looks there first and otherwise opens a dialog of that
 * name, and makeDoor() connects a node's tap to this lookup.
 */
#include "UI/ViewUtil.h"

#include <algorithm>
#include <cmath>
#include <map>
#include <nlohmann/json.hpp>
#include <stdexcept>

#include "Scene.h"
#include "platform/Widgets.h"

namespace {
struct JumpEntry {
    std::function<void(const nlohmann::json&)> jump;
    std::string screen;
};
// A local static is built on first use, so Jump objects in other source files can register during
// static initialization in any order.
std::map<std::string, JumpEntry>& jumps() {
    static std::map<std::string, JumpEntry> all;
    return all;
}
}  // namespace

void ViewUtil::blinkView(Node& node, bool on) {
    node.stopAllActions();
    node.setOpacity(255);
    if (on) node.runAction(repeatForever(sequence(fadeTo(0.6f, 90), fadeTo(0.6f, 255))));
}

void ViewUtil::pulse(Node& node) {
    const float scale = node.getScale();
    node.setVisible(true);
    node.runAction(repeatForever(sequence(parallel(scaleTo(0.4f, scale * 1.03f), fadeTo(0.4f, 64)),
                                          parallel(scaleTo(0.4f, scale), fadeTo(0.4f, 255)))));
}

void ViewUtil::shrinkToWidth(Node& node, float room) {
    // The lower bound of 1 prevents a division by zero for an empty node. A width of 200 in a room
    // of 150 gives 0.75; a narrower node gets scale 1.
    node.setScale(std::min(1.f, room / std::max(1.f, node.getContentSize().width)));
}

void ViewUtil::slideTo(Node& panel, const Placement& place) {
    const Vec from = panel.getPosition();
    panel.setPlacement(place);
    // Back to the old position, so that the slide starts there. The target is read again at each
    // step.
    panel.setPosition(from);
    panel.stopAllActions();
    panel.runAction(tween(0.3f, [&panel, from](float t) {
                        panel.setPosition(from + (panel.getPlacedPosition() - from) * t);
                    }).eased(Ease::SineOut));
}

void ViewUtil::slideOnTap(Node& handle, Node& panel, Vec away, Node* arrow) {
    handle.onTap([&panel, arrow, away, isAway = std::make_shared<bool>(false)] {
        *isAway = !*isAway;
        // The shift is changed relative to the placement, not to the position on screen, so a tap
        // during a slide adds no error: an `away` of -300 takes a shift of 0 to -300 and back to
        // 0.
        Placement place = *panel.getPlacement();
        place.shift = place.shift + (*isAway ? away : away * -1);
        slideTo(panel, place);
        if (arrow) arrow->setRotation(arrow->getRotation() + (*isAway ? 180 : -180));
    });
}

void ViewUtil::runCountDownAction(Label& label, Count count, std::function<void(Label&, int64_t)> step,
                                  std::function<void()> done) {
    const auto show = [&label, count, step = std::move(step)](float progress) {
        const auto way = static_cast<double>(count.endNum - count.startNum) * static_cast<double>(progress);
        // From 10 to 0 at progress 0.25 the way is -2.5, which llround() rounds away from zero to
        // -3, so 7 is shown.
        const int64_t number = count.startNum + std::llround(way);
        label.setString(std::to_string(number));
        if (step) step(label, number);
    };
    show(0);  // otherwise the label would show its old text for one frame
    label.stopAllActions();
    label.runAction(sequence(tween(count.interval, show), call([done = std::move(done)] {
                                 if (done) done();
                             })));
}

void ViewUtil::addJump(const std::string& key, std::function<void(const nlohmann::json&)> jump,
                       const std::string& screen) {
    // emplace() keeps the first entry, so a duplicate key is reported and doesn't replace it.
    if (!jumps().emplace(key, JumpEntry{std::move(jump), screen}).second)
        throw std::logic_error("a second jump " + key);
}

void ViewUtil::jumpToPanel(const std::string& name, const nlohmann::json& argument) {
    if (const auto jump = jumps().find(name); jump != jumps().end()) return jump->second.jump(argument);
    g_scene->openDialog(name, argument);
}

bool ViewUtil::canJump(const std::string& name) {
    const auto jump = jumps().find(name);
    if (jump == jumps().end()) return Registry::find(name);
    return jump->second.screen.empty() || Registry::find(jump->second.screen);
}

void ViewUtil::makeDoor(Node& node, const std::string& name) {
    if (auto* entry = dynamic_cast<EntryButton*>(&node)) entry->setLocked(!canJump(name));
    node.onTap([name] { jumpToPanel(name, nullptr); });
    node.setCareful(false);
}
