#include "platform/Skeleton.h"

#include <fmt/format.h>

#include <algorithm>
#include <cmath>
#include <map>
#include <nlohmann/json.hpp>
#include <numbers>
#include <optional>
#include <utility>

#include "platform/Action.h"
#include "platform/Art.h"
#include "platform/Endless.h"
#include "platform/Files.h"
#include "platform/Log.h"
#include "platform/Sprite.h"
#include "platform/Theme.h"

struct Skeleton::ActionData {
    float time = 0.5f;
    std::vector<std::pair<float, std::string>> events;  // time in seconds and name, sorted by time
    std::vector<std::string> frames;
};

struct Skeleton::Data {
    bool isFigure = false;
    std::string name = "兵";
    int country = 0;
    float height = 120;
    std::map<std::string, ActionData> actions;
    std::optional<Art::Picture> painting;
    std::string frame;  // the first frame of the file, for actions without frames; empty if there are none
};

namespace {

using Json = nlohmann::json;

template <class Data>
std::map<std::string, std::shared_ptr<const Data>>& cache() {
    static FileCache<std::map<std::string, std::shared_ptr<const Data>>> known;
    return *known;
}

// Limits a number from a file, because an int or a float can't store every number.
float within(double number, double min, double max) { return static_cast<float>(std::clamp(number, min, max)); }

template <class ActionData>
ActionData readAction(const Json& json, const std::string& figure) {
    constexpr double kShortest = 0.01, kLongest = 3600;
    ActionData action;
    action.time = within(json.value("time", 0.5), kShortest, kLongest);
    for (const Json& event : json.value("events", Json::array()))
        action.events.emplace_back(within(event.at(0).get<double>(), 0, action.time), event.at(1).get<std::string>());
    std::ranges::stable_sort(action.events, {}, [](const auto& event) { return event.first; });
    for (const std::string& frame : json.value("frames", std::vector<std::string>())) {
        if (Files::exists(frame))
            action.frames.push_back(frame);
        else
            logLine("figures/" + figure + ".json: no picture " + frame);
    }
    return action;
}

// What a drawn figure does at a moment of an action.
struct Moment {
    std::string_view pose;  // "": the usual picture
    Vec shift;              // distance from its place; x is positive in the direction in which the figure looks
    float turn = 0;         // in degrees
};

// Returns the value of a curve that goes through these points.
float valueAt(float time, std::initializer_list<std::pair<float, float>> points) {
    auto last = *points.begin();
    for (const auto& point : points) {
        if (time < point.first)
            return std::lerp(last.second, point.second,
                             ease(Ease::SineInOut, (time - last.first) / (point.first - last.first)));
        last = point;
    }
    return last.second;
}

Vec hop(float height, float share) { return {0, height * std::abs(std::sin(share * std::numbers::pi_v<float>))}; }

// `phase` is from 0 to 1 and differs from figure to figure. Times are in seconds.
Moment momentOf(std::string_view action, float time, float phase) {
    constexpr float kRest = 0.8f, kStep = 0.25f, kBlow = 0.2f, kCheer = 0.48f;
    if (action == "Move") {
        const float steps = time / kStep;
        return {.pose = std::fmod(steps, 2.f) < 1 ? "move" : "", .shift = hop(3, steps)};
    }
    if (action == "Attack")
        return {.pose = time < 0.21f   ? "ready"
                        : time < 0.46f ? "attack"
                                       : "",
                .shift = {valueAt(time, {{0, 0}, {0.14f, -5}, {0.21f, -5}, {0.28f, 9}, {0.42f, 9}, {0.56f, 0}}), 0}};
    if (action == "Hit")
        return {.pose = time < kBlow ? "hit" : "", .shift = {valueAt(time, {{0, 0}, {0.05f, -11}, {0.28f, 0}}), 0}};
    if (action == "Dead")
        return {.pose = time < kBlow ? "hit" : "dead",
                .shift = {valueAt(time, {{0, 0}, {kBlow, -16 - 8 * phase}}), 0},
                .turn = time < kBlow ? 0 : 70 * phase - 35};
    if (action == "Cheer") {
        if (time < kCheer) return {.pose = "cheer", .shift = hop(6, time / kCheer)};
        return {};
    }
    return {.pose = time < kRest ? "" : "rest"};
}

// True for the actions in which a figure leaves its place.
bool isMovement(std::string_view action) {
    constexpr std::string_view kMovements[] = {"Move", "Attack", "Hit", "Dead", "Cheer"};
    return std::ranges::find(kMovements, action) != std::end(kMovements);
}

}  // namespace

std::shared_ptr<const Skeleton::Data> Skeleton::dataOf(const std::string& name) {
    auto& known = cache<Data>()[name];
    if (known) return known;
    auto data = std::make_shared<Data>();
    known = data;
    if (const std::string soldier = Art::drawingOf("figures/" + name); !soldier.empty()) {
        data->painting = Art::Picture::read(soldier);
        data->isFigure = true;
    } else if (const std::string effect = Art::drawingOf("effects/" + name); !effect.empty()) {
        data->painting = Art::Picture::read(effect);
    }
    const auto text = Files::read("figures/" + name + ".json");
    if (!text) {
        if (!data->painting) logLine("no figure: " + name);
        return data;
    }
    const Json json = Files::parse(*text);
    if (json.is_discarded()) {
        reportError("figures/" + name + ".json is no valid JSON");
        return data;
    }
    try {
        constexpr double kLargest = 2000;
        data->isFigure = json.value("kind", "effect") == "figure";
        data->name = json.value("name", data->name);
        data->country = static_cast<int>(within(json.value("country", 0.0), 0, kLargest));
        data->height = within(json.value("height", 120.0), 1, kLargest);
        const Json actions = json.value("actions", Json::object());
        for (const auto& [action, entry] : actions.items()) {
            data->actions[action] = readAction<ActionData>(entry, name);
            const auto& frames = data->actions[action].frames;
            if (!frames.empty() && data->frame.empty()) data->frame = frames.front();
        }
        if (!data->frame.empty()) data->painting.reset();
    } catch (const Json::exception& error) {
        reportError("figures/" + name + ".json: " + error.what());
    }
    return data;
}

Skeleton::Skeleton(const std::string& name)
    : m_data(dataOf(name)),
      m_picture(std::make_shared<Sprite>()),
      m_file(name),
      m_isFigure(m_data->isFigure),
      m_phase(Endless::nextPhase()),
      m_playing(&actionData({})) {
    addChild(m_picture);
    showDrawing();
    const Size size = getContentSize();
    m_reach = size.width < size.height ? 1 : 0.3f;  // wide figures, such as carts, are heavy
    m_picture->setVisible(m_isFigure);              // an effect is invisible until play() is called
    scheduleUpdate();
}

Skeleton::~Skeleton() = default;
void Skeleton::clearCache() {
    std::erase_if(cache<Data>(), [](const auto& entry) { return entry.second.use_count() == 1; });
}

// Shows the drawing for missing frames. A picture from data/art has its origin at the node's position. A war banner
// stands on this position, and a ring is centred there.
void Skeleton::showDrawing() {
    if (!m_data->painting) {
        // The game adds this kind of pictures with Theme::NewPicture.
        const std::string banner = fmt::format("war-banner:{}:{:.0f}:{:d}:{}", m_data->country, m_data->height,
                                               m_mirrored, m_banner.empty() ? m_data->name : m_banner);
        const auto frame = TextureCache::get(m_data->frame);
        showUnlessFrame(frame ? frame : m_isFigure ? Theme::drawing(banner) : Theme::effectRing());
        m_picture->setFlippedX(frame && m_mirrored);
        setAnchorPoint({0.5f, m_isFigure ? 0 : 0.5f});
        setContentSize(m_picture->getContentSize());
        return;
    }
    Art::Picture painting = *m_data->painting;
    painting.isMirrored = painting.isMirrored != m_mirrored;
    painting.scale *= m_size;
    if (!m_tones.empty())
        painting.tones = m_tones;
    else if (m_mirrored && m_isFigure && painting.tones.empty())
        painting.tones = "defenders";
    // A name that ends with "@" belongs to a file with all poses, see Art.
    const std::string pose = painting.name + (painting.name.ends_with('@') ? "" : "-") + m_pose;
    if (!m_pose.empty() && Art::exists(pose)) painting.name = pose;
    showUnlessFrame(Art::texture(painting));
    setAnchorPoint(Art::originOf(painting.name, painting.isMirrored));
    setContentSize(m_picture->getContentSize());
}

void Skeleton::showUnlessFrame(std::shared_ptr<Texture> drawing) {
    if (m_picture->getTexture() == m_drawing) m_picture->setTexture(drawing);
    m_drawing = std::move(drawing);
}

const Skeleton::ActionData& Skeleton::actionData(const std::string& action) const {
    static const std::map<std::string, ActionData> usual{
        {"Stand", {1.6f, {}, {}}}, {"Move", {0.5f, {}, {}}}, {"Attack", {0.6f, {{0.3f, "Fire"}}, {}}},
        {"Hit", {0.3f, {}, {}}},   {"Dead", {1, {}, {}}},    {"Cheer", {0.8f, {}, {}}},
    };
    static const ActionData effect{0.5f, {{0.25f, "Fire"}}, {}}, pulse{1.6f, {{0.8f, "Fire"}}, {}};
    static const ActionData drawnEffect{0.5f, {{0, "Fire"}}, {}};  // appears at once, and so do its numbers
    if (const auto known = m_data->actions.find(action); known != m_data->actions.end()) return known->second;
    if (const auto known = usual.find(action); known != usual.end()) return known->second;
    if (m_loop && action == m_action) return pulse;
    return isDrawn() && !m_isFigure ? drawnEffect : effect;
}

bool Skeleton::isDrawn() const { return m_data->painting.has_value(); }
bool Skeleton::hasFrames() const { return !m_data->frame.empty(); }
float Skeleton::getDuration(const std::string& action) const { return actionData(action).time; }
int Skeleton::countEvents(const std::string& action) const {
    return static_cast<int>(actionData(action).events.size());
}

void Skeleton::play(const std::string& action, bool loop) {
    m_action = action;
    m_loop = loop;
    m_playing = &actionData(action);
    m_time = 0;
    m_nextEvent = 0;
    m_isOver = false;
    ++m_plays;
    m_picture->setVisible(true);
    // Only figures have these actions, so this must be a figure, even if its file is missing.
    if ((action == "Stand" || isMovement(action)) && !std::exchange(m_isFigure, true)) showDrawing();
    // The figure moves on from where it is.
    const Vec last = m_shift;
    m_start = {};
    show();
    m_start = last - m_shift;
    show();
}

void Skeleton::setMirrored(bool mirrored) {
    if (std::exchange(m_mirrored, mirrored) == mirrored) return;
    showDrawing();
    show();
}

void Skeleton::setTones(const std::string& tones) {
    m_tones = tones;
    showDrawing();
}

void Skeleton::setBanner(std::string name) {
    m_banner = std::move(name);
    showDrawing();
}

void Skeleton::setSize(float size) {
    m_size = size;
    showDrawing();
    show();
}

void Skeleton::surround(Size box) {
    // kRing is the radius of the ring in its usual size. kAround is a share of the box's longer side.
    constexpr float kRing = 52, kGap = 5, kAround = 0.55f, kPoint = 20;
    if (m_isFigure || m_data->painting) return;
    const float side = std::max(box.width, box.height);
    if (hasFrames() && side < kPoint) return;  // the box only marks a place
    const Size frame = m_drawing->size();
    const float radius = hasFrames() ? std::max(frame.width, frame.height) / 2 : kRing;
    const float size = (kAround * side + kGap) / radius;
    if (size != m_size) setSize(size);  // maps call this at each refresh of a town
}

void Skeleton::setColor(Color color) {
    Node::setColor(color);
    show();
}

void Skeleton::update(float dt) {
    if (m_loop) {
        // A figure that walks or cheers needs every frame.
        if (!isMovement(m_action)) dt *= Endless::countFrames();
        // A walking figure keeps moving below a dark mask, because its node does, too.
        if (dt <= 0 || (m_action != "Move" && Endless::isMasked(*this))) return;
    }
    const auto hold = shared_from_this();
    const int plays = m_plays;
    float left = dt * m_speed;
    while (!m_isOver && !m_frozen) {
        const ActionData& data = *m_playing;
        const bool isEvent = m_nextEvent < data.events.size();
        const float next = isEvent ? data.events[m_nextEvent].first : data.time;
        if (next - m_time > left) {
            m_time += left;
            break;
        }
        left -= next - m_time;
        m_time = next;
        if (isEvent) {
            const std::string event = data.events[m_nextEvent++].second;
            if (const auto tell = m_listener.onAnimationEvent) guarded([&] { tell(event); });
        } else {
            m_isOver = !m_loop;
            if (m_loop) m_time = 0, m_nextEvent = 0, m_start = {};
            if (const auto tell = m_listener.onAnimationComplete) guarded(tell);
        }
        // The listener may have started another action or removed the figure from the screen.
        if (m_plays != plays || !isRunning()) return;
    }
    show();
}

void Skeleton::show() {
    const ActionData& data = *m_playing;
    const float share = m_time / data.time, side = m_mirrored ? -1 : 1;
    const float wave = std::sin(share * std::numbers::pi_v<float>);  // from 0 to 1 and back
    float scale = 1, rotation = 0, opacity = 255;
    m_shift = {};
    if (!data.frames.empty()) {
        const size_t frame =
            std::min(data.frames.size() - 1, static_cast<size_t>(share * static_cast<float>(data.frames.size())));
        if (const auto picture = TextureCache::get(data.frames[frame])) m_picture->setTexture(picture);
        setContentSize(m_picture->getContentSize());
        m_picture->setFlippedX(m_mirrored);
    } else if (!m_isFigure && isDrawn()) {
        scale = m_loop ? 0.97f + 0.05f * wave : 0.6f + 0.45f * std::sqrt(share);
        opacity = m_loop ? 190 + 65 * wave : 255 * std::min(1.f, (1 - share) / 0.4f);
    } else if (!m_isFigure) {
        // An effect that plays once grows and fades. A looping one pulses.
        scale = m_loop ? 0.9f + 0.1f * wave : 0.4f + 0.8f * share;
        opacity = m_loop ? 140 + 100 * wave : 255 * (1 - share);
    } else if (isDrawn()) {
        constexpr float kGlide = 0.1f;  // seconds in which a figure leaves the position of its last action
        const float time =
            m_loop ? std::fmod(m_time + m_phase * data.time, data.time) : std::max(0.f, m_time - m_delay);
        const Moment moment = momentOf(m_action, time, m_phase);
        if (m_pose != moment.pose) {
            m_pose = moment.pose;
            showDrawing();
        }
        rotation = side * m_reach * moment.turn;
        m_shift = Vec{side * moment.shift.x, moment.shift.y} * (m_reach * m_size) +
                  m_start * std::max(0.f, 1 - m_time / kGlide);
    } else if (m_action == "Attack") {
        rotation = 12 * wave * side;
    } else if (m_action == "Dead") {
        opacity = 255 * (1 - share);
        m_shift.y = -0.25f * share * getContentSize().height;
    }
    if (!m_data->painting) scale *= m_size;
    const Size size = getContentSize();
    const Vec anchor = getAnchorPoint();
    m_picture->setAnchorPoint(anchor);
    m_picture->setPosition(Vec{size.width * anchor.x, size.height * anchor.y} + m_shift);
    m_picture->setScale(scale);
    m_picture->setRotation(rotation);
    m_picture->setOpacity(opacity);
    m_picture->setColor(getColor());
}
