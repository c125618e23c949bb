#pragma once

#include <functional>
#include <string>
#include <vector>

#include "platform/Node.h"

// An animated figure or effect, by name. Its data is data/figures/<name>.json: the length of each action, its
// frame events and, where there is art, its pictures. Without a file it is drawn by the theme: an effect as a
// bronze ring, a figure as a war banner; its actions still run and report their end.
class Skeleton : public Node {
public:
    struct Listener {
        std::function<void()> onAnimationComplete;
        std::function<void(const std::string& event)> onAnimationEvent;
    };
    explicit Skeleton(std::string name);

    // "animation", "Stand", "Attack", "Move", "Hit", "Dead" ...
    void play(const std::string& action = "animation", bool loop = false);
    void setListener(Listener listener) { m_listener = std::move(listener); }
    void setMirrored(bool mirrored);
    void setSpeed(float speed) { m_speed = speed; }
    void setFrozen(bool frozen) { m_frozen = frozen; }
    const std::string& getAction() const { return m_action; }
    float getDuration(const std::string& action) const;
    int countEvents(const std::string& action) const;

    void update(float dt) override;

    static void clearCache();

private:
    std::string m_file, m_action;
    Listener m_listener;
    bool m_loop = false, m_frozen = false;
    float m_speed = 1, m_time = 0;
};
