/*
 * Animates one reel by reusing five cells for an endless strip of positions. start() chooses a
 * goal position for the won item, update() advances the time, and place() turns the time into a
 * position through getWay(), moves the cells and refills those that have passed to a new position.
 * Without setItems() just the won item is visible.
 */
#include "Draws/ActivityHappyTurnNode.h"

#include <algorithm>
#include <cmath>

#include "Item/ItemNode.h"
#include "Serialize.h"
#include "platform/Art.h"
#include "platform/Label.h"
#include "platform/Layout.h"
#include "platform/LayoutElement.h"

static const Layout::NewElement slotReelElement("SlotReel",
                                                [](LayoutElement&) { return create<ActivityHappyTurnNode>(); });

namespace {
constexpr float kReelCell = 80, kReelStep = 94;  // height of an item, and distance between the centres of two items
constexpr float kStarts = 1.8f, kStops = 1.8f;   // seconds for speeding up and slowing down
constexpr float kSpeed = 10;                     // highest speed in items per second
}  // namespace

void ActivityHappyTurnNode::init() {
    setClipping(true);
    for (auto& cell : m_cells) {
        cell = create<ItemNode>();
        cell->setCellSize(kReelCell);
        addChild(cell);
    }
    m_times = std::make_shared<Art>("multiple");
    m_times->setName("times");
    auto& text =
        m_times->add(std::make_shared<Label>("", Label::Style{.font = Font::K, .size = 15, .color = "paleGold"}));
    text.setName("text");
    text.setPlacement({});
    addChild(m_times);
    refreshTimes(1);
}

void ActivityHappyTurnNode::setContentSize(Size size) {
    Node::setContentSize(size);
    // The cells exist only after init(), and the size can be set earlier.
    if (m_cells.front()) place();
}

void ActivityHappyTurnNode::setItems(RewardList items) {
    m_items = std::move(items);
    // Positions are never negative, so -1 makes place() refill each visible cell from the new
    // list.
    m_shown.fill(-1);
    place();
}

void ActivityHappyTurnNode::start(int number, const RewardItem& won, std::function<void()> onEnd) {
    refreshTimes(1);
    m_steady = 0.1f + 0.3f * static_cast<float>(number);
    m_time = 0;
    // Speeding up and slowing down each cover half the distance of full speed, hence the halves.
    // Reel 1 has 0.4 s at full speed and moves 10 * (0.9 + 0.4 + 0.9) = 22 items; reel 3 has 1.0 s
    // and moves 28.
    m_goal = m_middle + static_cast<int>(std::lround(kSpeed * (kStarts / 2 + m_steady + kStops / 2)));
    m_won = won;
    m_onEnd = std::move(onEnd);
    m_isTurning = true;
    scheduleUpdate();
}

// Returns how many items the reel has moved at this time. The reel speeds up evenly, turns at full speed, and slows
// down evenly. The total distance is a whole number of items.
float ActivityHappyTurnNode::getWay(float time) const {
    const float all = kStarts / 2 + m_steady + kStops / 2, rest = kStarts + m_steady + kStops - time;
    // Measured in seconds at full speed. For reel 1, `all` is 2.2: after 1.8 s `passed` is 0.9,
    // after 2.2 s it is 1.3 by either of the last two formulas, and after 4 s it is 2.2, the whole
    // way.
    const float passed = time < kStarts  ? time * time / (2 * kStarts)
                         : rest > kStops ? time - kStarts / 2
                                         : all - rest * rest / (2 * kStops);
    return static_cast<float>(m_goal - m_middle) * passed / all;
}

void ActivityHappyTurnNode::update(float dt) {
    m_time += dt;
    if (m_time >= kStarts + m_steady + kStops) {
        m_isTurning = false;
        m_middle = m_goal;
    }
    place();
    if (m_isTurning) return;
    scheduleUpdate(false);
    // Updates are stopped and m_onEnd is emptied before the call, so the callback may start the
    // reel again.
    if (const auto onEnd = std::exchange(m_onEnd, nullptr)) onEnd();
}

void ActivityHappyTurnNode::place() {
    const Size size = getContentSize();
    const float now = static_cast<float>(m_middle) + (m_isTurning ? getWay(m_time) : 0);
    const int middle = static_cast<int>(std::lround(now));
    for (int position = std::max(0, middle - kCells / 2); position <= middle + kCells / 2; ++position) {
        // Five neighbouring positions fall on five different cells. Position 7 takes over cell 2
        // from position 2.
        const auto index = static_cast<size_t>(position % kCells);
        ItemNode& cell = *m_cells.at(index);
        cell.setPosition(size.width / 2, size.height / 2 + kReelStep * (static_cast<float>(position) - now));
        // A cell is filled just once per position. The won item still appears, because the goal
        // lies far beyond the cells that are visible at the start.
        if (std::exchange(m_shown.at(index), position) == position) continue;
        const bool isWon = m_goal > 0 && position == m_goal;
        cell.setVisible(isWon || !m_items.empty());
        if (!cell.isVisible()) continue;
        const RewardItem& item = isWon ? m_won : m_items[static_cast<size_t>(position) % m_items.size()];
        cell.initItem(item.id, item.count);
    }
}

void ActivityHappyTurnNode::refreshTimes(int times) {
    m_times->setVisible(times > 1);
    m_times->need<Label>("text").setString(Serialize::format("HappyPlay_times", times));
    // The place depends on the current size, so it is computed again on each call.
    m_times->setPosition(getContentSize().width / 2 + kReelCell / 2 - 12,
                         getContentSize().height / 2 + kReelCell / 2 - 6);
}
