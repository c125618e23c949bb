/*
 * Animates a number label according to how many others appeared shortly before it. runAction()
 * derives a slot from the count of remembered entries, which varies the timing and the path of the
 * label, and adds an entry of its own. update() lets these entries run out; without it the count
 * would keep growing.
 */
#include "Unused/NumberAction.h"
#include "platform/Random.h"

#include <algorithm>

namespace {

float randomWhole(int max) { return static_cast<float>(randomBetween(-max, max)); }

Action vanish() {
    return sequence(parallel(scaleTo(0.1f, 0).eased(Ease::QuadIn), moveBy(0.1f, {-20, 5}), fadeOut(0.1f)), delay(0.03f),
                    removeSelf());
}

Action pop(float scale) { return parallel(scaleTo(0.05f, scale).eased(Ease::BackOut), fadeIn(0.05f)); }

}  // namespace

void NumberAction::runAction(Node& label, Style style) {
    std::vector<float>& flying = style == Style::kBurst ? m_bursts : m_actions;
    const int count = static_cast<int>(flying.size()) + 1;
    // Counts 1 to 4 give slots 0 to 3, counts 5 and 6 give 0 again, and 7 gives 1. A heavy number
    // with count 3 thus has slot 2 and a time of 0.2 + 0.4 = 0.6 seconds.
    const float slot = static_cast<float>(std::max(1, count % 5) - 1);
    const float scale = label.getScale(), time = slot * 0.1f + (style == Style::kLight   ? 0.2f
                                                                : style == Style::kHeavy ? 0.4f
                                                                                         : 0.1f);
    // The entry of a light or heavy number slightly outlasts its animation; a burst is forgotten
    // while its label is still moving.
    flying.push_back((style == Style::kBurst ? 0.5f : 0.4f) + time);
    label.setOpacity(0);
    label.setCascadeOpacityEnabled(true);
    if (style == Style::kBurst) {
        label.setScale(2.2f * scale);
        label.runAction(sequence(
            delay(count % 2 == 0 ? 0.1f : 0), parallel(fadeIn(0.1f), scaleTo(0.1f, 1.5f * scale)),
            scaleTo(0.08f, 1.05f * scale).eased(Ease::BackOut), scaleTo(0.02f, scale).eased(Ease::BackIn), delay(0.2f),
            moveBy(0.6f, {0, 80 + static_cast<float>(count)}),
            parallel(scaleTo(time, 0.8f * scale).eased(Ease::QuadIn), fadeOut(time)), delay(0.03f), removeSelf()));
        return;
    }
    const bool isLight = style == Style::kLight;
    label.setScale(0.8f * scale);
    label.setPosition(label.getPosition() + Vec{randomWhole(isLight ? 4 : 10), slot * 10});
    label.runAction(sequence(pop(scale), moveBy(0.05f, {0, 25}), moveBy(0.04f, {0, 12}),
                             moveBy(isLight ? 0 : 0.04f, {0, isLight ? 0.f : 4.f}),
                             moveBy(time, {0, time * (isLight ? 80 : 50)}).eased(Ease::QuadOut), vanish()));
}

void NumberAction::update(float dt) {
    for (std::vector<float>* flying : {&m_actions, &m_bursts}) {
        for (float& left : *flying) left -= dt;
        std::erase_if(*flying, [](float left) { return left <= 0; });
    }
}
