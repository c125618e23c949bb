/*
 * Builds animations as trees of steps. The factory functions wrap steps in Action handles, and a
 * parent step turns its own progress into that of its children, down to the leaves that write to
 * the node or call a function. start() must come before update(), because it resets the state of a
 * run and reads the values to start from. Endless repetitions also consult a pace and a mask that
 * all of them share: the pace lets them move about 20 times per second, and the mask halts those
 * drawn below it.
 */
#include "platform/Action.h"

#include <algorithm>
#include <cmath>
#include <numbers>
#include <utility>

#include "platform/Endless.h"
#include "platform/Log.h"
#include "platform/Node.h"
#include "platform/Random.h"

float ease(Ease curve, float t) {
    constexpr float pi = std::numbers::pi_v<float>, back = 1.70158f, period = 0.3f;
    // Four parabolas, each shifted to its own lowest point. The first reaches 1 at x = 1/2.75, and
    // the second falls to 0.75 at 1.5/2.75 before it returns to 1. `x` is a copy, so changing it
    // is harmless to the caller.
    const auto bounceOut = [](float x) {
        if (x < 1 / 2.75f) return 7.5625f * x * x;
        if (x < 2 / 2.75f) return x -= 1.5f / 2.75f, 7.5625f * x * x + 0.75f;
        if (x < 2.5f / 2.75f) return x -= 2.25f / 2.75f, 7.5625f * x * x + 0.9375f;
        return x -= 2.625f / 2.75f, 7.5625f * x * x + 0.984375f;
    };
    // The ends must be exact. Without these two lines, ExpoIn would begin at 2^-10, about 0.001,
    // and ExpoOut would stop at 0.999.
    if (t <= 0) return 0;
    if (t >= 1) return 1;
    const float r = 1 - t;
    switch (curve) {
        case Ease::Linear: return t;
        case Ease::SineIn: return 1 - std::cos(t * pi / 2);
        case Ease::SineOut: return std::sin(t * pi / 2);
        case Ease::SineInOut: return (1 - std::cos(t * pi)) / 2;
        case Ease::QuadIn: return t * t;
        case Ease::QuadOut: return 1 - r * r;
        case Ease::QuadInOut: return t < 0.5f ? 2 * t * t : 1 - 2 * r * r;
        case Ease::CubicOut: return 1 - r * r * r;
        case Ease::ExpoIn: return std::pow(2.f, 10 * (t - 1));
        case Ease::ExpoOut: return 1 - std::pow(2.f, -10 * t);
        case Ease::BackIn: return t * t * ((back + 1) * t - back);
        case Ease::BackOut: return 1 - r * r * ((back + 1) * r - back);
        case Ease::ElasticIn: return -std::pow(2.f, -10 * r) * std::sin((-r - period / 4) * 2 * pi / period);
        case Ease::ElasticOut: return std::pow(2.f, -10 * t) * std::sin((t - period / 4) * 2 * pi / period) + 1;
        // Joins two curves at half size: 0.25 returns half of ElasticIn at 0.5, and 0.75 returns
        // 0.5 plus half of ElasticOut at 0.5.
        case Ease::ElasticInOut:
            return t < 0.5f ? ease(Ease::ElasticIn, 2 * t) / 2 : 0.5f + ease(Ease::ElasticOut, 2 * t - 1) / 2;
        case Ease::BounceIn: return 1 - bounceOut(r);
        case Ease::BounceOut: return bounceOut(t);
    }
    return t;
}

namespace {

using StepPtr = std::shared_ptr<Action::Step>;

// Bends the progress before the inner step sees it. The inner step is shared with the action on
// which eased() was called, not copied, so both use the same running state.
class Eased : public Action::Step {
public:
    Eased(Action inner, Ease curve) : Step(inner.duration()), m_inner(std::move(inner)), m_curve(curve) {}
    void start(Node& node) override { m_inner.step()->start(node); }
    void update(Node& node, float t) override { m_inner.step()->update(node, ease(m_curve, t)); }

private:
    Action m_inner;
    Ease m_curve;
};

// Changes a value of the node from its current value to `value` or, if `relative` is set, by `value`.
template <class Value, class Read, class Write>
class Change : public Action::Step {
public:
    Change(float time, Value value, bool relative, Read read, Write write)
        : Step(time), m_value(value), m_relative(relative), m_read(read), m_write(write) {}
    // Reads the value when the step starts, not when the action is built, so a move in a sequence
    // begins where the previous one ended. From 100, a value of 300 gives a delta of 200, or of
    // 300 if it is relative.
    void start(Node& node) override {
        m_from = m_read(node);
        m_delta = m_relative ? m_value : m_value - m_from;
    }
    // Computed from the start value each time, so rounding errors don't add up, but changes made
    // by others in the meantime are overwritten. A progress of 1.1 overshoots the target by a
    // tenth of the delta.
    void update(Node& node, float t) override { m_write(node, m_from + m_delta * t); }

private:
    Value m_value, m_from{}, m_delta{};
    bool m_relative;
    Read m_read;
    Write m_write;
};

// Deduces the types of the lambdas, so that the factories below needn't name them. Value must
// support +, - and multiplication by a float.
template <class Value, class Read, class Write>
Action change(float time, Value value, bool relative, Read read, Write write) {
    return Action(std::make_shared<Change<Value, Read, Write>>(time, value, relative, read, write));
}

class Function : public Action::Step {
public:
    Function(float time, std::function<void(Node&, float)> function) : Step(time), m_function(std::move(function)) {}
    void update(Node& node, float t) override { m_function(node, t); }

private:
    std::function<void(Node&, float)> m_function;
};

// Relies on the parent step: Sequence and Spawn finish a step with duration 0 in its first update
// and don't update it again in that run, so the function is called once.
Action atOnce(std::function<void(Node&)> function) {
    return Action(std::make_shared<Function>(0.f, [f = std::move(function)](Node& node, float) { f(node); }));
}

// One endless action makes the whole sum endless. An empty list takes 0 seconds.
float sumOf(const std::vector<Action>& actions) {
    float sum = 0;
    for (const Action& action : actions) {
        if (action.duration() < 0) return Action::kEndless;
        sum += action.duration();
    }
    return sum;
}

class Sequence : public Action::Step {
public:
    // The base class is initialised before m_actions, so sumOf() still sees the full list before
    // it is moved away.
    explicit Sequence(std::vector<Action> actions) : Step(sumOf(actions)), m_actions(std::move(actions)) {}
    // Starts none of the actions yet. Each one is started in update() when its turn comes, after
    // the previous one has had its last update.
    void start(Node&) override {
        m_index = 0;
        m_begin = 0;
        m_started = false;
    }
    void update(Node& node, float t) override {
        // A sequence with an endless action is endless, too. `t` is then in seconds instead of from 0 to 1.
        const float time = duration < 0 ? t : t * duration;
        // A long frame can finish several actions. With delay(0.5) and a move of 1 second, t = 0.6
        // means 0.9 seconds: the delay ends, and the move starts and gets 0.4 in the same call.
        while (m_index < m_actions.size()) {
            Step& step = *m_actions[m_index].step();
            if (!m_started) step.start(node);
            m_started = true;
            const float local = time - m_begin;
            if (step.duration < 0) return step.update(node, local);
            // At the end of the sequence, the remaining actions finish whatever the rounding of
            // `time` says. The tolerance keeps an action from waiting another frame for a tiny
            // remainder. An action with duration 0 is over at once, which avoids dividing by 0
            // below.
            const bool isOver = (duration >= 0 && t >= 1) || local >= step.duration - 1e-5f;
            if (!isOver) return step.update(node, local / step.duration);
            // Moves on before the last update of the action, so that an action that throws there
            // isn't run a second time.
            m_begin += step.duration;
            ++m_index;
            m_started = false;
            step.update(node, 1);
        }
    }

private:
    std::vector<Action> m_actions;
    size_t m_index = 0;
    float m_begin = 0;
    bool m_started = false;
};

// Runs its actions side by side and lasts as long as the longest. update() indexes m_over, which
// gets its size in start().
class Spawn : public Action::Step {
public:
    explicit Spawn(std::vector<Action> actions) : Step(longest(actions)), m_actions(std::move(actions)) {}
    void start(Node& node) override {
        m_over.assign(m_actions.size(), false);
        for (const Action& action : m_actions) action.step()->start(node);
    }
    void update(Node& node, float t) override {
        const float time = duration < 0 ? t : t * duration;
        for (size_t i = 0; i < m_actions.size(); ++i) {
            // An action that is over must not write to the node again, or it would override later
            // changes. With a fade of 0.2 and a move of 0.6 seconds, t = 0.5 means 0.3 seconds:
            // the fade is over, and the move gets 0.5.
            if (m_over[i]) continue;
            Step& step = *m_actions[i].step();
            const bool isOver = step.duration >= 0 && ((duration >= 0 && t >= 1) || time >= step.duration - 1e-5f);
            if (isOver) m_over[i] = true;
            step.update(node, isOver ? 1 : step.duration < 0 ? time : time / step.duration);
        }
    }

private:
    static float longest(const std::vector<Action>& actions) {
        float time = 0;
        for (const Action& action : actions) {
            if (action.duration() < 0) return Action::kEndless;
            time = std::max(time, action.duration());
        }
        return time;
    }
    std::vector<Action> m_actions;
    std::vector<bool> m_over;
};

// Restarts the inner action for each repetition, so relative changes add up: three repetitions of
// moveBy() with 10 move the node by 30. A negative `times` repeats without end.
class Repeat : public Action::Step {
public:
    Repeat(Action inner, int times)
        : Step(times < 0 ? Action::kEndless : inner.duration() * static_cast<float>(times)),
          m_inner(std::move(inner)),
          m_times(times) {}
    void start(Node&) override {
        m_done = 0;
        m_started = false;
        m_last = m_still = 0;
    }
    void update(Node& node, float t) override {
        Step& step = *m_inner.step();
        if (m_times < 0) {
            // Skipping a frame loses no time, because `t` counts from the start and the next due
            // frame catches up. The first call isn't skipped, so the animation begins at once.
            if (m_started && Endless::countFrames() == 0) return;
            const float passed = t - std::exchange(m_last, t);
            // The covered time is collected and subtracted below, so the animation resumes where
            // it stopped: covered from 2 to 5 seconds, it continues at 2 and not at 5.
            if (Endless::isMasked(node)) {
                m_still += passed;
                return;
            }
        }
        const float time = duration < 0 ? t - m_still : t * duration;
        // If the action is repeated without end and has no duration, it runs once per frame.
        do {
            if (!m_started) step.start(node);
            m_started = true;
            // Multiplies instead of adding up durations, which would gather rounding errors. With
            // 0.5 seconds per repetition, 1.2 seconds and two done, `local` is 0.2 and the
            // progress 0.4.
            const float local = time - static_cast<float>(m_done) * step.duration;
            const bool isOver = (m_times >= 0 && t >= 1) || local >= step.duration - 1e-5f;
            if (!isOver) return step.update(node, local / step.duration);
            ++m_done;
            m_started = false;
            // For endless repetitions with a duration, the loop ends through the return above,
            // once the elapsed time is used up. Without a duration that point would never come, so
            // the condition stops after one run.
            step.update(node, 1);
        } while (m_times < 0 ? step.duration > 0 : m_done < m_times);
    }

private:
    Action m_inner;
    int m_times;
    int m_done = 0;
    bool m_started = false;
    // For endless repetitions: `m_last` is the time of the last step, and `m_still` is how long the animation has stood
    // still because a dialog covered the node.
    float m_last = 0, m_still = 0;
};

class Shake : public Action::Step {
public:
    Shake(float time, Vec max) : Step(time), m_max(max) {}
    void start(Node&) override { m_now = {}; }
    // Adds only the difference from the previous offset, so a movement can run at the same time.
    // After offsets of 3 and -2, it has added 3 and -5. The last update adds 2, and the sum is 0
    // again.
    void update(Node& node, float t) override {
        std::uniform_real_distribution<float> spread(-1, 1);
        const Vec next = t >= 1 ? Vec{} : Vec{m_max.x * spread(randomSource()), m_max.y * spread(randomSource())};
        node.addShake(next - std::exchange(m_now, next));
    }

private:
    Vec m_max, m_now;
};

struct Rgb {
    float r = 0, g = 0, b = 0;
    friend Rgb operator+(Rgb x, Rgb y) { return {x.r + y.r, x.g + y.g, x.b + y.b}; }
    friend Rgb operator-(Rgb x, Rgb y) { return {x.r - y.r, x.g - y.g, x.b - y.b}; }
    friend Rgb operator*(Rgb x, float k) { return {x.r * k, x.g * k, x.b * k}; }
};

const auto readPosition = [](Node& n) { return n.getPosition(); };
const auto writePosition = [](Node& n, Vec p) { n.setPosition(p); };
const auto readScale = [](Node& n) { return Vec{n.getScaleX(), n.getScaleY()}; };
const auto writeScale = [](Node& n, Vec s) { n.setScaleX(s.x), n.setScaleY(s.y); };
const auto readRotation = [](Node& n) { return n.getRotation(); };
const auto writeRotation = [](Node& n, float r) { n.setRotation(r); };
const auto readOpacity = [](Node& n) { return n.getOpacity(); };
// Curves such as BackOut exceed 1: fading in from 0 would reach about 280 without the limit.
const auto writeOpacity = [](Node& n, float o) { n.setOpacity(std::clamp(o, 0.f, 255.f)); };

}  // namespace

Action Action::eased(Ease curve) const { return Action(std::make_shared<Eased>(*this, curve)); }

Action delay(float time) {
    return Action(std::make_shared<Function>(time, [](Node&, float) {}));
}
Action call(std::function<void()> function) {
    return atOnce([f = std::move(function)](Node&) { guarded(f); });
}
Action moveTo(float time, Vec p) { return change(time, p, false, readPosition, writePosition); }
Action moveBy(float time, Vec d) { return change(time, d, true, readPosition, writePosition); }
// All points are relative to the position at the start, whose own term is therefore just `*from`.
// Halfway, the offset is 0.375 of each control point plus 0.125 of the end.
Action bezierBy(float time, Vec c1, Vec c2, Vec end) {
    auto from = std::make_shared<Vec>();
    auto path = std::make_shared<Function>(time, [=](Node& node, float t) {
        const float r = 1 - t;
        node.setPosition(*from + c1 * (3 * r * r * t) + c2 * (3 * r * t * t) + end * (t * t * t));
    });
    // The two steps share `from`. The first takes no time and must run before the path reads it,
    // on each run anew.
    return sequence(atOnce([from](Node& node) { *from = node.getPosition(); }), Action(path));
}
Action scaleTo(float time, float s) { return scaleTo(time, s, s); }
Action scaleTo(float time, float x, float y) { return change(time, Vec{x, y}, false, readScale, writeScale); }
// Turns straight from the current number to the given one, not the shorter way round: from 350 to
// 10, it goes back by 340 degrees.
Action rotateTo(float time, float degrees) { return change(time, degrees, false, readRotation, writeRotation); }
Action rotateBy(float time, float degrees) { return change(time, degrees, true, readRotation, writeRotation); }
Action fadeTo(float time, float opacity) { return change(time, opacity, false, readOpacity, writeOpacity); }
// Starts from the current opacity, so a node that is already at 255 shows no change. Set it to 0
// first.
Action fadeIn(float time) { return fadeTo(time, 255); }
Action fadeOut(float time) { return fadeTo(time, 0); }
Action shake(float time, float ax, float ay) { return Action(std::make_shared<Shake>(time, Vec{ax, ay})); }
Action show() {
    return atOnce([](Node& n) { n.setVisible(true); });
}
Action hide() {
    return atOnce([](Node& n) { n.setVisible(false); });
}
Action removeSelf() {
    return atOnce([](Node& n) { n.removeFromParent(); });
}
Action tween(float time, std::function<void(float)> function) {
    return Action(std::make_shared<Function>(time, [f = std::move(function)](Node&, float t) { f(t); }));
}

Action sequence(std::vector<Action> actions) { return Action(std::make_shared<Sequence>(std::move(actions))); }
Action parallel(std::vector<Action> actions) { return Action(std::make_shared<Spawn>(std::move(actions))); }
Action repeat(Action action, int times) { return Action(std::make_shared<Repeat>(std::move(action), times)); }
Action repeatForever(Action action) { return Action(std::make_shared<Repeat>(std::move(action), -1)); }

// ---------------------------------------------------------------- pace of endless animations

namespace {
// `frames` is 0 in a frame in which endless animations rest. `waited` is the time since they last
// moved.
struct Pace {
    double time = 0;
    float waited = 0, frames = 1, phase = 0;
};
Pace g_pace;
// Weak, so that the mask can be destroyed without being unset here. isMasked() then returns false.
std::weak_ptr<Node> g_mask;

// A hidden or fully transparent ancestor hides the mask as well, so the whole way up to the root
// is checked.
bool canBeSeen(const Node& mask) {
    for (const Node* node = &mask; node; node = node->getParent()) {
        if (!node->isVisible() || node->getOpacity() <= 0) return false;
    }
    return mask.isRunning();
}
}  // namespace

void Endless::begin() { g_pace = {}; }

// Must run once per frame before the nodes are updated, as Application::frame() does. Time is cut
// into slots of 0.05 seconds, and a frame is due if it enters a new slot. At 60 frames per second,
// about every third one is due, and `frames` is then about 3.
void Endless::passTime(float dt) {
    constexpr double kPerSecond = 20;
    const double before = std::floor(g_pace.time * kPerSecond);
    g_pace.time += dt;
    g_pace.waited += dt;
    const bool isDue = std::floor(g_pace.time * kPerSecond) != before;
    // If `dt` is 0, no new slot is entered, so the division isn't reached.
    g_pace.frames = isDue ? std::exchange(g_pace.waited, 0.f) / dt : 0;
}

float Endless::countFrames() { return g_pace.frames; }

// Returns values from 0 up to but not including 1. After begin(), they are about 0.618, 0.236 and
// 0.854.
float Endless::nextPhase() {
    constexpr float kGoldenRatio = 0.618034f;  // spreads any number of values evenly
    return g_pace.phase = std::fmod(g_pace.phase + kGoldenRatio, 1.f);
}

void Endless::setMask(const std::shared_ptr<Node>& mask) { g_mask = mask; }

// Returns true if the node is drawn before a visible mask. If a root has the children home and
// dialog, in this order, a node in home is masked by a mask in dialog, but not the other way
// round.
bool Endless::isMasked(const Node& node) {
    const auto mask = g_mask.lock();
    if (!mask || !canBeSeen(*mask)) return false;
    // Finds the common ancestor of the two nodes. Of its two children on the way down, the first one is drawn below.
    for (const Node* above = mask.get(); above->getParent(); above = above->getParent()) {
        for (const Node* below = &node; below; below = below->getParent()) {
            if (below == above) return false;  // the node is the mask, contains it or is in it
            // Only siblings can be compared by drawing order, so both chains are climbed until
            // their nodes have the same parent.
            if (below->getParent() != above->getParent()) continue;
            const auto& children = above->getParent()->getChildren();
            const auto first = std::ranges::find_if(
                children, [=](const auto& child) { return child.get() == above || child.get() == below; });
            return first->get() == below;
        }
    }
    // The nodes have no common ancestor, so neither covers the other.
    return false;
}
