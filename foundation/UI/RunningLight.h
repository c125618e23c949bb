#pragma once

#include <functional>
#include <memory>
#include <vector>

#include "platform/Node.h"

// A light that runs around a ring of places, for prize draws. land() sets the place at which it stops and blinks. If
// there are several, it runs on from one to the next.
//
//   m_light = &add(std::make_shared<RunningLight>(lights));   // one node for each place
//   m_light->start();
//   m_light->land({3, 7}, [this] { showPrizes(); });          // when the server has replied
//   m_light->stop();                                          // or if it has refused
class RunningLight : public Node {
public:
    explicit RunningLight(std::vector<std::shared_ptr<Node>> lights);
    // The light begins at the place after this one.
    void start(int after = 1);
    // The light reaches the first place after at least one more lap. `onEnd` is called after the last place, when the
    // light is off.
    void land(std::vector<int> places, std::function<void()> onEnd);
    void stop();

private:
    void step();
    void aimAt(int place, int laps);
    void blink();
    void landed();
    Node& light() const { return *m_lights[static_cast<size_t>(m_place) - 1]; }

    const std::vector<std::shared_ptr<Node>> m_lights;
    int m_place = 1;
    int m_stepsLeft = 0;  // until the next stop; 0: the stop isn't known yet
    std::vector<int> m_goals;
    std::function<void()> m_onEnd;
};
