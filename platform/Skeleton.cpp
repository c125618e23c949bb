#include "platform/Skeleton.h"

#include <algorithm>
#include <cmath>
#include <map>
#include <nlohmann/json.hpp>
#include <numbers>

#include "platform/Files.h"
#include "platform/Log.h"
#include "platform/Sprite.h"
#include "platform/Theme.h"

struct Skeleton::ActionData {
    float time = 0.5f;
    std::vector<std::pair<float, std::string>> events;  // in their order
    std::vector<std::string> frames;
};

struct Skeleton::Data {
    bool isFigure = false;
    std::string surname = "兵";
    int country = 0;
    float height = 120;
    std::map<std::string, ActionData> actions;
};

namespace {

using Json = nlohmann::json;

template <class Data>
std::map<std::string, std::shared_ptr<const Data>>& cache() {
    static FromFiles<std::map<std::string, std::shared_ptr<const Data>>> known;
    return *known;
}

template <class ActionData>
ActionData readAction(const Json& json) {
    ActionData action;
    action.time = std::max(0.01f, json.value("time", 0.5f));
    for (const Json& event : json.value("events", Json::array()))
        action.events.emplace_back(std::clamp(event.at(0).get<float>(), 0.f, action.time),
                                   event.at(1).get<std::string>());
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
    const auto text = Files::read("figures/" + name + ".json");
    if (!text) {
        logLine("no figure: " + name);
        return data;
    }
    try {
        const Json json = Json::parse(*text);
        data->isFigure = json.value("kind", "effect") == "figure";
        data->surname = json.value("name", data->surname);
        data->country = json.value("country", data->country);
        data->height = json.value("height", data->height);
        const Json actions = json.value("actions", Json::object());
        for (const auto& [action, entry] : actions.items()) data->actions[action] = readAction<ActionData>(entry);
    } catch (const Json::exception& error) {
        reportError("figures/" + name + ".json: " + error.what());
    }
    return data;
}

Skeleton::Skeleton(const std::string& name)
    : m_data(dataOf(name)), m_picture(std::make_shared<Sprite>()), m_isFigure(m_data->isFigure) {
    addChild(m_picture);
    drawPlaceholder();
    m_picture->setVisible(m_isFigure);  // an effect is seen once it plays
    scheduleUpdate();
}

Skeleton::~Skeleton() = default;
void Skeleton::clearCache() {
    std::erase_if(cache<Data>(), [](const auto& entry) { return entry.second.use_count() == 1; });
}

void Skeleton::drawPlaceholder() {
    m_picture->setMissing(m_isFigure ? Theme::banner(m_data->surname, static_cast<Theme::Country>(m_data->country),
                                                     m_data->height, m_mirrored)
                                     : Theme::effectRing());
    setAnchorPoint({0.5f, m_isFigure ? 0 : 0.5f});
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
    m_time = 0;
    m_nextEvent = 0;
    m_isOver = false;
    ++m_plays;
    m_picture->setVisible(true);
    // Only figures stand and fight, also those whose file is missing.
    const bool fights =
        action == "Stand" || action == "Move" || action == "Attack" || action == "Hit" || action == "Dead";
    if (fights && !std::exchange(m_isFigure, true)) drawPlaceholder();
    show();
}

void Skeleton::setMirrored(bool mirrored) {
    if (std::exchange(m_mirrored, mirrored) == mirrored) return;
    drawPlaceholder();
    show();
}

void Skeleton::setColor(Color color) {
    Node::setColor(color);
    show();
}

void Skeleton::update(float dt) {
    const auto hold = shared_from_this();
    const int plays = m_plays;
    float left = dt * m_speed;
    while (!m_isOver && !m_frozen) {
        const ActionData& data = actionData(m_action);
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
        // The listener may have played another action, which begins now, or taken the figure off the screen.
        if (m_plays != plays || !isRunning()) return;
    }
    show();
}

void Skeleton::show() {
    const ActionData& data = actionData(m_action);
    const float share = m_time / data.time;
    const float wave = std::sin(share * std::numbers::pi_v<float>);  // there and back
    if (!data.frames.empty()) {
        const size_t frame =
            std::min(data.frames.size() - 1, static_cast<size_t>(share * static_cast<float>(data.frames.size())));
        if (m_picture->getImage() != data.frames[frame]) m_picture->setImage(data.frames[frame]);
        setContentSize(m_picture->getContentSize());
    }
    const Size size = getContentSize();
    m_picture->setPosition(size.width / 2, size.height / 2);
    m_picture->setColor(getColor());
    if (!data.frames.empty()) {
        m_picture->setFlippedX(m_mirrored);
        m_picture->setScale(1);
        m_picture->setRotation(0);
        m_picture->setOpacity(255);
        return;
    }
    if (!m_isFigure) {
        // Once it opens and fades, looping it pulses.
        m_picture->setScale(m_loop ? 0.9f + 0.1f * wave : 0.4f + 0.8f * share);
        m_picture->setOpacity(m_loop ? 140 + 100 * wave : 255 * (1 - share));
        return;
    }
    const bool dies = m_action == "Dead";
    m_picture->setRotation(m_action == "Attack" ? 12 * wave * (m_mirrored ? -1.f : 1.f) : 0);
    if (m_action == "Hit" && wave > 0.3f) m_picture->setColor({255, 120, 100});
    m_picture->setOpacity(dies ? 255 * (1 - share) : 255);
    if (dies) m_picture->setPositionY(size.height * (0.5f - 0.25f * share));
}
