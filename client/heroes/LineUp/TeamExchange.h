#pragma once

#include <functional>
#include <vector>

#include "platform/Node.h"

// Lets the player change the order of several line-ups that are shown in rows. All rows get a frame. The player taps
// two rows, and their heroes change places. The flags of the rows stay.
//
//   <Node name="row1" ...>
//     <TeamRow name="team"/>
//     <Include name="exchange" layout="MenuScene/NodeUI/TeamExchange"/>
//   </Node>
//
//   m_exchange.init({&need("row1"), &need("row2")}, [this](size_t a, size_t b) {
//       std::swap(m_teams[a], m_teams[b]);
//       show();
//   });
//
// The children `flag` and `num` of a row are hidden while the row shows an arrow.
class TeamExchange {
public:
    // The handler must swap the two line-ups in the caller's data and update the rows. The indexes count from 0.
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
