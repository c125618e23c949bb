#pragma once

#include <functional>
#include <string>
#include <vector>

#include "platform/Node.h"

// A cord of red silk over a number of steps. Those that are done have a knot, and from some hangs a gift. In a layout:
// <GiftCord name="cord"/>
class GiftCord : public Node {
public:
    GiftCord();

    enum class Gift {
        None,
        Tied,   // not reached yet
        Ready,  // can be claimed
        Taken
    };
    struct Step {
        std::string text;
        Gift gift = Gift::None;
        bool operator==(const Step&) const = default;
    };
    // `done` of them lie behind the player.
    void show(std::vector<Step> steps, int done);
    // A tap on a gift; steps count from 1.
    void setClickHandler(std::function<void(int step)> handler) { m_handler = std::move(handler); }

private:
    void addStep(int number, Vec place);
    void addGift(int number, Vec place);

    std::vector<Step> m_steps;
    int m_done = -1;
    std::function<void(int)> m_handler;
};
