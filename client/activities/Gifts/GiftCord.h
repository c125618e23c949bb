#pragma once

#include <functional>
#include <string>
#include <vector>

#include "platform/Node.h"

// A progress bar that looks like a cord of red silk. Completed steps have a knot, and a gift can hang below a step. In
// a layout:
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
    // Shows the steps. The first `done` steps are completed.
    void show(std::vector<Step> steps, int done);
    // Called when the player taps a gift. Steps count from 1.
    void setClickHandler(std::function<void(int step)> handler) { m_handler = std::move(handler); }

private:
    void addStep(int number, Vec place);
    void addGift(int number, Vec place);

    std::vector<Step> m_steps;
    int m_done = -1;
    std::function<void(int)> m_handler;
};
