#pragma once

#include <array>
#include <functional>
#include <memory>

#include "RewardItem.h"
#include "platform/Node.h"

class ItemNode;

// A reel of a slot roulette. It speeds up, turns, and stops with the prize in the middle. In a layout: <SlotReel
// name="reel1"/>
class ActivityHappyTurnNode : public Node {
public:
    void init() override;
    void setContentSize(Size size) override;
    void setItems(RewardList items);
    // Turns the reel until it stops at `won`. All reels start together; a reel with a higher `number` stops later.
    void start(int number, const RewardItem& won, std::function<void()> onEnd);
    void refreshTimes(int times);  // shows "3倍" if all reels have won the same prize; hidden for 1

    void update(float dt) override;

private:
    static constexpr int kCells = 5;  // the middle item and two on each side
    float getWay(float time) const;   // distance in items, see the .cpp file
    void place();

    RewardList m_items;
    std::array<std::shared_ptr<ItemNode>, kCells> m_cells;
    std::array<int, kCells> m_shown{};  // position of each cell's item on the endless strip of items
    std::shared_ptr<Node> m_times;
    // m_middle: the position that was in the middle when the reel last stood still. m_goal: the position at which the
    // reel stops.
    int m_middle = kCells, m_goal = 0;
    RewardItem m_won;
    float m_time = 0, m_steady = 0;  // m_steady: seconds at full speed
    bool m_isTurning = false;
    std::function<void()> m_onEnd;
};
