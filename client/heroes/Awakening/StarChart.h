#pragma once

#include <functional>
#include <memory>
#include <vector>

#include "platform/Node.h"

class Art;
class Hero;

// The constellation of a stage of awakening, as a layout draws it: its stars, joined by threads.
//
//   <StarChart name="chart" stage="2"/>
class StarChart : public Node {
public:
    struct Star {
        float percent = 0;  // how far it has come
        bool isOpen = false;
        bool isNext = false;  // the one to raise
    };
    static std::vector<Star> starsOf(const Hero& hero, int stage);
    // As they will look, or as they do before he works at the stage.
    static std::vector<Star> starsOf(const Hero& hero, int stage, bool areLit);

    StarChart();
    void show(int stage, const std::vector<Star>& stars);
    // Hears which star is tapped, from 1.
    void setHandler(std::function<void(int place)> handler) { m_handler = std::move(handler); }
    // Fills the layout of one star.
    static void showStar(const Node& node, const Star& star);

private:
    void load(int stage);

    int m_stage = 0;
    std::vector<std::shared_ptr<Art>> m_threads;  // to each star from the one before it
    std::vector<bool> m_areLit;
    std::function<void(int)> m_handler;
};
