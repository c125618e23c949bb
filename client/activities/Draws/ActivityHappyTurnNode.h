#pragma once

#include <array>
#include <functional>
#include <memory>

#include "RewardItem.h"
#include "platform/Node.h"

class ItemNode;

// A reel of a slot roulette, as large as its window: it turns ever faster, and slows down until what was won lies in
// its middle. Layouts hold it as <SlotReel name="reel1"/>.
class ActivityHappyTurnNode : public Node {
public:
    void init() override;
    void setContentSize(Size size) override;
    void setItems(RewardList items);
    // The reels of a roulette start together and stop one after another, by their number.
    void start(int number, const RewardItem& won, std::function<void()> onEnd);
    void refreshTimes(int times);  // that its prize was won by all reels; 1: no word of it

    void update(float dt) override;

private:
    static constexpr int kCells = 5;  // from two below the middle to two above
    float getWay(float time) const;   // in items
    void place();

    RewardList m_items;
    std::array<std::shared_ptr<ItemNode>, kCells> m_cells;
    std::array<int, kCells> m_shown{};  // the item of each cell, by its place on the band
    std::shared_ptr<Node> m_times;
    int m_middle = kCells, m_goal = 0;  // places on the band
    RewardItem m_won;
    float m_time = 0, m_steady = 0;  // how long it turns at full speed
    bool m_isTurning = false;
    std::function<void()> m_onEnd;
};
