#include "platform/Skeleton.h"

#include <fmt/format.h>

#include <algorithm>
#include <cmath>
#include <map>
#include <nlohmann/json.hpp>
#include <numbers>
#include <optional>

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
ActionData readAction(const Json& json) {
    constexpr double kShortest = 0.01, kLongest = 3600;
    ActionData action;
    action.time = within(json.value("time", 0.5), kShortest, kLongest);
    for (const Json& event : json.value("events", Json::array()))
        action.events.emplace_back(within(event.at(0).get<double>(), 0, action.time), event.at(1).get<std::string>());
    std::ranges::stable_sort(action.events, {}, [](const auto& event) { return event.first; });
    action.frames = json.value("frames", std::vector<std::string>());
    return action;
}

}  // namespace

std::shared_ptr<const Skeleton::Data> Skeleton::dataOf(const std::string& name) {
    auto& known = cache<Data>()[name];
    if (known) return known;
    auto data = std::make_shared<Data>();
    known = data;
    if (const std::string soldier = Art::placeholderOf("figures/" + name); !soldier.empty()) {
        data->painting = Art::Picture::read(soldier);
        data->isFigure = true;
    } else if (const std::string effect = Art::placeholderOf("effects/" + name); !effect.empty()) {
        data->painting = Art::Picture::read(effect);
    }
    const auto text = Files::read("figures/" + name + ".json");
    if (!text) {
        if (!data->painting) logLine("no figure: " + name);
        return data;
    }
    try {
        constexpr double kLargest = 2000;
        const Json json = Files::parse(*text);
        data->isFigure = json.value("kind", "effect") == "figure";
        data->painting.reset();
        data->name = json.value("name", data->name);
        data->country = static_cast<int>(within(json.value("country", 0.0), 0, kLargest));
        data->height = within(json.value("height", 120.0), 1, kLargest);
        const Json actions = json.value("actions", Json::object());
        for (const auto& [action, entry] : actions.items()) data->actions[action] = readAction<ActionData>(entry);
    } catch (const Json::exception& error) {
        reportError("figures/" + name + ".json: " + error.what());
    }
    return data;
}

Skeleton::Skeleton(const std::string& name)
    : m_data(dataOf(name)),
      m_picture(std::make_shared<Sprite>()),
      m_isFigure(m_data->isFigure),
      m_playing(&actionData({})) {
    addChild(m_picture);
    showPlaceholder();
    m_picture->setVisible(m_isFigure);  // an effect is invisible until play() is called
    scheduleUpdate();
}

Skeleton::~Skeleton() = default;
void Skeleton::clearCache() {
    std::erase_if(cache<Data>(), [](const auto& entry) { return entry.second.use_count() == 1; });
}

// Shows the substitute for missing frames. A picture from data/art has its origin at the node's position. A war banner
// stands on this position, and a ring is centred there.
void Skeleton::showPlaceholder() {
    if (!m_data->painting) {
        // The game adds this kind of pictures with Theme::NewPicture.
        const std::string banner = fmt::format("war-banner:{}:{:.0f}:{:d}:{}", m_data->country, m_data->height,
                                               m_mirrored, m_banner.empty() ? m_data->name : m_banner);
        m_picture->setMissing(m_isFigure ? Theme::placeholder(banner) : Theme::effectRing());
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
    if (const std::string pose = painting.name + "-attack"; m_action == "Attack" && Art::exists(pose))
        painting.name = pose;
    m_picture->setMissing(Art::texture(painting));
    setAnchorPoint(Art::originOf(painting.name, painting.isMirrored));
    setContentSize(m_picture->getContentSize());
}

const Skeleton::ActionData& Skeleton::actionData(const std::string& action) const {
    static const std::map<std::string, ActionData> usual{
        {"Stand", {1.6f, {}, {}}}, {"Move", {0.5f, {}, {}}}, {"Attack", {0.6f, {{0.3f, "Fire"}}, {}}},
        {"Hit", {0.3f, {}, {}}},   {"Dead", {1, {}, {}}},
    };
    static const ActionData effect{0.5f, {{0.25f, "Fire"}}, {}}, pulse{1.6f, {{0.8f, "Fire"}}, {}};
    if (const auto known = m_data->actions.find(action); known != m_data->actions.end()) return known->second;
    if (const auto known = usual.find(action); known != usual.end()) return known->second;
    return m_loop && action == m_action ? pulse : effect;
}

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
    const bool fights =
        action == "Stand" || action == "Move" || action == "Attack" || action == "Hit" || action == "Dead";
    if ((fights && !std::exchange(m_isFigure, true)) || m_data->painting) showPlaceholder();
    show();
}

void Skeleton::setMirrored(bool mirrored) {
    if (std::exchange(m_mirrored, mirrored) == mirrored) return;
    showPlaceholder();
    show();
}

void Skeleton::setTones(const std::string& tones) {
    m_tones = tones;
    showPlaceholder();
}

void Skeleton::setBanner(std::string name) {
    m_banner = std::move(name);
    showPlaceholder();
}

void Skeleton::setSize(float size) {
    m_size = size;
    showPlaceholder();
    show();
}

void Skeleton::surround(Size box) {
    // kRing is the radius of the ring in its usual size. kAround is a share of the box's longer side.
    constexpr float kRing = 52, kGap = 5, kAround = 0.55f;
    if (m_isFigure || m_data->painting || !m_data->actions.empty()) return;
    setSize((kAround * std::max(box.width, box.height) + kGap) / kRing);
}

void Skeleton::setColor(Color color) {
    Node::setColor(color);
    show();
}

void Skeleton::update(float dt) {
    // Only looping effects have the speed of endless animations. Figures don't, because they may be walking.
    if (m_loop && !m_isFigure) {
        dt *= Endless::countFrames();
        if (dt <= 0 || Endless::isMasked(*this)) return;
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
            if (m_loop) m_time = 0, m_nextEvent = 0;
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
    float scale = 1, rotation = 0, opacity = 255, rise = 0;
    Color color = getColor();
    if (!data.frames.empty()) {
        const size_t frame =
            std::min(data.frames.size() - 1, static_cast<size_t>(share * static_cast<float>(data.frames.size())));
        if (m_picture->getImage() != data.frames[frame]) m_picture->setImage(data.frames[frame]);
        setContentSize(m_picture->getContentSize());
        m_picture->setFlippedX(m_mirrored);
    } else if (!m_isFigure && m_data->painting) {
        scale = m_loop ? 0.97f + 0.05f * wave : 0.6f + 0.45f * std::sqrt(share);
        opacity = m_loop ? 190 + 65 * wave : 255 * std::min(1.f, (1 - share) / 0.4f);
    } else if (!m_isFigure) {
        // An effect that plays once grows and fades. A looping one pulses.
        scale = m_loop ? 0.9f + 0.1f * wave : 0.4f + 0.8f * share;
        opacity = m_loop ? 140 + 100 * wave : 255 * (1 - share);
    } else {
        constexpr float kHop = 2;
        const bool isSoldier = m_data->painting.has_value();
        if (m_action == "Move" && isSoldier) rise = kHop * std::abs(std::sin(2 * share * std::numbers::pi_v<float>));
        if (m_action == "Attack" && !isSoldier) rotation = 12 * wave * side;
        if (m_action == "Hit" && wave > 0.3f && color == kWhite) color = {255, 120, 100};
        if (m_action == "Dead") {
            opacity = 255 * (1 - share);
            const Size size = getContentSize();
            if (isSoldier && size.width < size.height)
                rotation = -80 * std::min(1.f, 2 * share) * side;  // falls backwards
            else if (isSoldier)
                rotation = 16 * std::min(1.f, 2 * share) * side;  // a wide figure, such as a cart, only tilts
            else
                rise = -0.25f * share * size.height;
        }
    }
    if (!m_data->painting) scale *= m_size;
    const Size size = getContentSize();
    const Vec anchor = getAnchorPoint();
    m_picture->setAnchorPoint(anchor);
    m_picture->setPosition(size.width * anchor.x, size.height * anchor.y + rise);
    m_picture->setScale(scale);
    m_picture->setRotation(rotation);
    m_picture->setOpacity(opacity);
    m_picture->setColor(color);
}
