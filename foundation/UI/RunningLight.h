#pragma once

#include <functional>
#include <memory>
#include <vector>

#include "platform/Node.h"

// A light that runs around a ring of places until it is told where to land; there it blinks. With several places it
// runs on from one to the next.
//
//   m_light = &add(std::make_shared<RunningLight>(lights));   // what shines at each place, hidden till then
//   m_light->start();
//   m_light->land({3, 7}, [this] { showPrizes(); });          // once the server has told
//   m_light->stop();                                          // or has refused
class RunningLight : public Node {
public:
    explicit RunningLight(std::vector<std::shared_ptr<Node>> lights);
    // The first place to be lit is the one after this.
    void start(int after = 1);
    // The first one after a full lap more. The light is out when `onEnd` is called.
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
    int m_stepsLeft = 0;  // to the next landing; 0: it isn't known yet
    std::vector<int> m_goals;
    std::function<void()> m_onEnd;
};
