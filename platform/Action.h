#pragma once

#include <functional>
#include <memory>
#include <vector>

#include "platform/Color.h"
#include "platform/Geometry.h"

class Node;

enum class Ease {
    Linear,
    SineIn,
    SineOut,
    SineInOut,
    QuadIn,
    QuadOut,
    QuadInOut,
    CubicOut,
    ExpoIn,
    ExpoOut,
    BackIn,
    BackOut,
    ElasticIn,
    ElasticOut,
    ElasticInOut,
    BounceIn,
    BounceOut,
};
float ease(Ease curve, float t);

// An animation of a node: a movement, a fade, a pause, or a combination of these.
//
//   node.runAction(sequence(delay(0.5f), parallel(fadeIn(0.2f), moveBy(0.6f, {0, 100}).eased(Ease::BackOut)),
//                           call([this] { done(); }), removeSelf()));
//
// An action can be stored and run several times, but only on one node at a time.
class Action {
public:
    // Base class of the kinds of actions. update() gets the progress from 0 to 1, and exactly 1 at the end. Some easing
    // curves exceed this range in between. An endless step gets the seconds since its start instead.
    class Step {
    public:
        explicit Step(float seconds) : duration(seconds) {}
        virtual ~Step() = default;
        virtual void start(Node&) {}
        virtual void update(Node&, float progress) = 0;
        const float duration;  // in seconds; kEndless for a step that runs until it is stopped
    };
    static constexpr float kEndless = -1;

    Action() = default;
    explicit Action(std::shared_ptr<Step> step) : m_step(std::move(step)) {}

    Action eased(Ease curve) const;
    float duration() const { return m_step ? m_step->duration : 0; }
    Step* step() const { return m_step.get(); }

private:
    std::shared_ptr<Step> m_step;
};

Action delay(float time);
Action call(std::function<void()> function);  // after an exception, the sequence continues
Action moveTo(float time, Vec position);
Action moveBy(float time, Vec delta);
Action bezierBy(float time, Vec control1, Vec control2, Vec end);
Action scaleTo(float time, float scale);
Action scaleTo(float time, float scaleX, float scaleY);
Action rotateTo(float time, float degrees);
Action rotateBy(float time, float degrees);
Action fadeTo(float time, float opacity);  // 0 to 255
Action fadeIn(float time);
Action fadeOut(float time);
Action shake(float time, float amplitudeX, float amplitudeY);
Action show();
Action hide();
Action removeSelf();
// Calls the function with the progress from 0 to 1 while the action runs.
Action tween(float time, std::function<void(float)> function);

Action sequence(std::vector<Action> actions);
Action parallel(std::vector<Action> actions);
Action repeat(Action action, int times);
Action repeatForever(Action action);

template <class... A>
Action sequence(Action first, A... rest) {
    return sequence(std::vector<Action>{std::move(first), std::move(rest)...});
}
template <class... A>
Action parallel(Action first, A... rest) {
    return parallel(std::vector<Action>{std::move(first), std::move(rest)...});
}
