#pragma once

#include <functional>
#include <memory>
#include <vector>

#include "platform/Node.h"

class Art;
class Hero;

// The constellation of a stage of awakening (觉醒): the stars and the lines between them. In a layout:
//
//   <StarChart name="chart" stage="2"/>
class StarChart : public Node {
public:
    struct Star {
        float percent = 0;  // the star's progress to its highest level
        bool isOpen = false;
        bool isNext = false;  // the first open star that isn't complete
    };
    static std::vector<Star> starsOf(const Hero& hero, int stage);
    // Returns all stars of a stage as complete (`areLit`) or as locked, whatever the hero has reached.
    static std::vector<Star> starsOf(const Hero& hero, int stage, bool areLit);

    StarChart();
    void show(int stage, const std::vector<Star>& stars);
    // The handler is called when a star is tapped. `place` counts from 1.
    void setHandler(std::function<void(int place)> handler) { m_handler = std::move(handler); }
    // Shows a star in its node. The node must have the layout of the stars in a chart.
    static void showStar(const Node& node, const Star& star);

private:
    void load(int stage);

    int m_stage = 0;
    std::vector<std::shared_ptr<Art>> m_threads;  // the line to each star from the previous one
    std::vector<bool> m_areLit;
    std::function<void(int)> m_handler;
};
