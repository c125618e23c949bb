#pragma once

#include <functional>
#include <memory>
#include <string>

#include "platform/Node.h"

class Texture;

// An animated figure or effect. Its data is in data/figures/<name>.json or, if it is final, in data/images/figures/:
//
//   {"kind": "figure", "name": "关羽", "country": 1, "height": 120,
//    "actions": {"Attack": {"time": 0.6, "events": [[0.3, "Fire"]], "frames": ["figures/GuanYu/1.png", "..."]}}}
//
// If this file is missing or contains no frames, the skeleton shows a drawing from data/art, see Art::drawingOf().
// Drawn figures have poses: during an attack, "soldier-foot" becomes "soldier-foot-attack". They have the colours of
// the defenders if they are mirrored. If there is no drawing, the theme draws a bronze ring for an effect, and a war
// banner above three soldiers for a figure.
//
// Actions always run and report their end, even if the file is missing. "Attack" and effects then have the event
// "Fire", for example for the moment of a hit.
class Skeleton : public Node {
public:
    struct Listener {
        // Called at the end of an action, or after each round of a looping action.
        std::function<void()> onAnimationComplete;
        std::function<void(const std::string& event)> onAnimationEvent;
    };
    explicit Skeleton(const std::string& name);
    ~Skeleton() override;

    // Plays an action, for example "Stand", "Move", "Attack", "Hit", "Dead" or "Cheer" for soldiers in a battle. For
    // most effects, it is "animation".
    void play(const std::string& action = "animation", bool loop = false);
    void setListener(Listener listener) { m_listener = std::move(listener); }
    void setMirrored(bool mirrored);
    void setTones(const std::string& tones);  // colours of a drawing from data/art, see Art
    void setBanner(std::string name);         // text on the war banner; "": the name in the figure's file, or 兵
    // Sets the size, 1 being the usual one. Unlike setScale(), this keeps drawings from data/art sharp.
    void setSize(float size);
    // Makes an effect a little larger than a box of this size. Drawings from data/art keep their size.
    void surround(Size box);
    void setSpeed(float speed) { m_speed = speed; }
    void setFrozen(bool frozen) { m_frozen = frozen; }
    // Lets a drawn figure begin its movements later. The events of the action keep their times.
    void setDelay(float seconds) { m_delay = seconds; }
    bool isDrawn() const;    // true if a drawing from data/art is shown
    bool hasFrames() const;  // true for final animations
    void setColor(Color color) override;
    const std::string& getAction() const { return m_action; }
    const std::string& getFile() const { return m_file; }
    float getDuration(const std::string& action) const;
    int countEvents(const std::string& action) const;

    void update(float dt) override;

    // Removes the data of figures and effects that no Skeleton uses any more. The data is read again when it is needed.
    static void clearCache();

private:
    struct Data;
    struct ActionData;
    static std::shared_ptr<const Data> dataOf(const std::string& name);
    const ActionData& actionData(const std::string& action) const;
    void showDrawing();
    void showUnlessFrame(std::shared_ptr<Texture> drawing);  // keeps the last frame of an animation
    void show();

    std::shared_ptr<const Data> m_data;
    std::shared_ptr<class Sprite> m_picture;
    std::shared_ptr<Texture> m_drawing;
    std::string m_file, m_action, m_pose, m_tones, m_banner;
    Listener m_listener;
    bool m_isFigure, m_loop = false, m_frozen = false, m_isOver = true, m_mirrored = false;
    float m_speed = 1, m_time = 0, m_size = 1, m_delay = 0;
    float m_phase, m_reach;  // how far a drawn figure is ahead of others (0 to 1), and how far it moves
    Vec m_shift, m_start;    // distance from the figure's place, now and at the start of the action
    size_t m_nextEvent = 0;
    int m_plays = 0;              // number of calls of play()
    const ActionData* m_playing;  // data of m_action
};
