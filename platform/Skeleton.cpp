#include "platform/Skeleton.h"

#include <algorithm>
#include <cmath>
#include <map>
#include <nlohmann/json.hpp>

#include "platform/Files.h"
#include "platform/Log.h"
#include "platform/Sprite.h"
#include "platform/Theme.h"

struct Skeleton::ActionData {
    float time = 0.5f;
    std::vector<std::pair<float, std::string>> events;
    std::vector<std::string> frames;
};

struct Skeleton::Data {
    bool isFigure = false;
    std::string surname;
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
}  // namespace

Skeleton::Skeleton(const std::string& name) {
    auto& known = cache<Data>()[name];
    if (!known) {
        auto data = std::make_shared<Data>();
        const auto text = Files::read("figures/" + name + ".json");
        if (!text) logLine("no figure: " + name);
        try {
            const Json json = text ? Json::parse(*text) : Json::object();
            data->isFigure = json.value("kind", "effect") == "figure";
            data->surname = json.value("name", "");
            data->country = json.value("country", 0);
            data->height = json.value("height", 120.f);
            for (const auto& [action, entry] : json.value("actions", Json::object()).items()) {
                ActionData& read = data->actions[action];
                read.time = std::max(0.01f, entry.value("time", 0.5f));
                for (const Json& event : entry.value("events", Json::array()))
                    read.events.emplace_back(event.at(0).get<float>(), event.at(1).get<std::string>());
                read.frames = entry.value("frames", std::vector<std::string>());
            }
        } catch (const Json::exception& error) {
            reportError("figure " + name + ": " + error.what());
        }
        known = data;
    }
    m_data = known;
    setAnchorPoint({0.5f, m_data->isFigure ? 0 : 0.5f});
    m_picture = std::make_shared<Sprite>(
        m_data->isFigure
            ? Theme::banner(m_data->surname, static_cast<Theme::Country>(m_data->country), m_data->height, false)
            : Theme::effectRing());
    setContentSize(m_picture->getContentSize());
    m_picture->setPosition(getContentSize().width / 2, getContentSize().height / 2);
    addChild(m_picture);
    scheduleUpdate();
}

Skeleton::~Skeleton() = default;
void Skeleton::clearCache() {
    std::erase_if(cache<Data>(), [](const auto& entry) { return entry.second.use_count() == 1; });
}

const Skeleton::ActionData& Skeleton::actionData(const std::string& action) const {
    static const ActionData unknown;
    const auto found = m_data->actions.find(action);
    return found == m_data->actions.end() ? unknown : found->second;
}

float Skeleton::getDuration(const std::string& action) const { return actionData(action).time; }
int Skeleton::countEvents(const std::string& action) const {
    return static_cast<int>(actionData(action).events.size());
}

void Skeleton::play(const std::string& action, bool loop) {
    m_action = action;
    m_loop = loop;
    m_time = 0;
    m_isOver = false;
    show();
}

void Skeleton::setMirrored(bool mirrored) {
    m_mirrored = mirrored;
    m_picture->setFlippedX(mirrored);
}

void Skeleton::update(float dt) {
    if (m_isOver || m_frozen) return;
    // A handler may play another action, take this node off the screen or freeze it: then the rest of the frame's time
    // belongs to nobody.
    const auto hold = shared_from_this();
    const std::string action = m_action;
    const ActionData& data = actionData(action);
    float left = dt * m_speed;
    while (left > 0 && !m_isOver && !m_frozen) {
        const float from = m_time, to = std::min(data.time, from + left);
        left -= to - from;
        m_time = to;
        for (const auto& [at, event] : data.events) {
            const bool isDue = (at > from || (at == 0 && from == 0)) && at <= to;
            if (!isDue || !m_listener.onAnimationEvent) continue;
            const auto tell = m_listener.onAnimationEvent;
            guarded([&, name = event] { tell(name); });
            if (m_action != action || m_time != to) return;
        }
        if (to < data.time) break;
        m_isOver = !m_loop;
        if (m_loop) m_time = 0;
        if (const auto complete = m_listener.onAnimationComplete) guarded(complete);
        if (m_action != action) return;
    }
    show();
}

void Skeleton::show() {
    const ActionData& data = actionData(m_action);
    const float share = m_time / data.time;
    if (!data.frames.empty()) {
        const size_t frame =
            std::min(data.frames.size() - 1, static_cast<size_t>(share * static_cast<float>(data.frames.size())));
        return m_picture->setImage(data.frames[frame]);
    }
    const float wave = std::sin(share * 3.14159f);  // there and back
    if (!m_data->isFigure) {
        // Once it opens and fades, looping it pulses.
        m_picture->setScale(m_loop ? 0.9f + 0.1f * wave : 0.4f + 0.8f * share);
        m_picture->setOpacity(m_loop ? 140 + 100 * wave : 255 * (1 - share));
        return;
    }
    const bool dies = m_action == "Dead";
    m_picture->setRotation(m_action == "Attack" ? 12 * wave * (m_mirrored ? -1.f : 1.f) : 0);
    m_picture->setColor(m_action == "Hit" && wave > 0.3f ? Color{255, 120, 100} : kWhite);
    m_picture->setOpacity(dies ? 255 * (1 - share) : 255);
    m_picture->setPositionY(getContentSize().height * (dies ? 0.5f - 0.25f * share : 0.5f));
}
