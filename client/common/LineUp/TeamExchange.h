#pragma once

#include <functional>
#include <vector>

#include "platform/Node.h"

// Lets the player change the order of line-ups that stand below each other: all are framed, a tap chooses one, and a
// tap on another lets the two change places. Their men run across, their flags stay.
//
//   <Node name="row1" ...><TeamRow name="team"/><Include name="exchange"
//   layout="MenuScene/NodeUI/TeamExchange"/></Node>
//
//   m_exchange.init({&need("row1"), &need("row2")}, [this](size_t a, size_t b) { std::swap(m_teams[a], ...); show();
//   });
//
// The children `flag` and `num` of a row make room for the arrow.
class TeamExchange {
public:
    // The handler changes what is kept, and shows it. Its indexes count from 0.
    using Handler = std::function<void(size_t one, size_t other)>;
    void init(std::vector<Node*> rows, Handler onSwap);
    void start() { choose(-1, true); }
    void stop() { choose(-1, false); }
    bool isActive() const { return m_isActive; }

private:
    void choose(int row, bool isActive);
    void swapWith(int row);

    std::vector<Node*> m_rows;
    Handler m_onSwap;
    int m_chosen = -1;  // -1: none
    bool m_isActive = false;
};
