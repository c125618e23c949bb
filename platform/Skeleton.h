#pragma once

#include <functional>
#include <memory>
#include <string>

#include "platform/Node.h"

// An animated figure or effect, by name. Its data is data/figures/<name>.json:
//
//   {"kind": "figure", "name": "关羽", "country": 1, "height": 120,
//    "actions": {"Attack": {"time": 0.6, "events": [[0.3, "Fire"]], "frames": ["GuanYu/attack1.png", "..."]}}}
//
// Where there are no frames, art stands in for it, by the names "figures/..." and "effects/...": soldiers ("BuBing1")
// are painted, and mirrored ones wear the defenders' colours; effects open and fade, or pulse. Else the theme draws it:
// an effect as a bronze ring, a figure as a war banner over three soldiers that leans, flashes and sinks. Its actions
// run and report their end in any case, also without a file, and "Attack" and effects then have one event, "Fire", half
// way, so that blows land.
class Skeleton : public Node {
public:
    struct Listener {
        std::function<void()> onAnimationComplete;  // at the end of an action, of each round if it loops
        std::function<void(const std::string& event)> onAnimationEvent;
    };
    explicit Skeleton(const std::string& name);
    ~Skeleton() override;

    // "animation", "Stand", "Attack", "Move", "Hit", "Dead" ...
    void play(const std::string& action = "animation", bool loop = false);
    void setListener(Listener listener) { m_listener = std::move(listener); }
    void setMirrored(bool mirrored);
    void setTones(const std::string& tones);  // of a painted one, see Art
    void setBanner(std::string name);         // in place of its own; "": its own
    // How large it is drawn: a painted one is crisp in any size, while one that is scaled blurs.
    void setSize(float size);
    // A ring that stands in for a missing effect lies closely round a box of this size.
    void surround(Size box);
    void setSpeed(float speed) { m_speed = speed; }
    void setFrozen(bool frozen) { m_frozen = frozen; }
    void setColor(Color color) override;
    const std::string& getAction() const { return m_action; }
    float getDuration(const std::string& action) const;
    int countEvents(const std::string& action) const;

    void update(float dt) override;

    // Data that no figure uses any more is read again when it is needed.
    static void clearCache();

private:
    struct Data;
    struct ActionData;
    static std::shared_ptr<const Data> dataOf(const std::string& name);
    const ActionData& actionData(const std::string& action) const;
    void showPlaceholder();
    void show();

    std::shared_ptr<const Data> m_data;
    std::shared_ptr<class Sprite> m_picture;
    std::string m_action, m_tones, m_banner;
    Listener m_listener;
    bool m_isFigure, m_loop = false, m_frozen = false, m_isOver = true, m_mirrored = false;
    float m_speed = 1, m_time = 0, m_size = 1;
    size_t m_nextEvent = 0;
    int m_plays = 0;              // how often play() was called
    const ActionData* m_playing;  // of m_action
};
