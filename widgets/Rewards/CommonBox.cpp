/*
 * Draws a progress bar with a chest for each goal and keeps the bar, the chests and their states
 * in step with one value. setBoxes() creates the chests, arrange() gives them their places, and
 * getPercent() derives the length of the bar from these places, so it needs arrange() to have run
 * before. setValue() then moves the bar and sets the states that taps report to the handler. After
 * setBoxes(), the states stay at kNotFinish until setValue() is called.
 */
#include "Rewards/CommonBox.h"

#include <algorithm>

#include "Elements/Marks.h"
#include "UI/ViewUtil.h"
#include "platform/Label.h"
#include "platform/Layout.h"
#include "platform/LayoutElement.h"
#include "platform/Widgets.h"

namespace {

constexpr float kBarY = 22, kBarHeight = 12, kChest = 44, kChestStep = 56;

const Layout::NewElement commonBoxElement("CommonBox", [](LayoutElement& e) { return create<CommonBox>(e.words()); });

std::shared_ptr<Label> addLabel(Node& parent, const Label::Style& style, Vec anchor, Vec place) {
    auto label = std::make_shared<Label>("", style);
    label->setAnchorPoint(anchor);
    label->setPosition(place);
    parent.addChild(label);
    return label;
}

}  // namespace

CommonBox::CommonBox(const std::string& description) {
    m_description = addLabel(*this, {.size = 16, .color = "New3"}, {0, 0.5f}, {0, 76});
    m_number = addLabel(*this, {.font = Font::SB, .size = 26, .color = "A2"}, {0, 0.5f}, {0, 50});
    m_number->setName("value");
    m_bar = std::make_shared<ProgressBar>(Size{100, kBarHeight});
    m_bar->setAnchorPoint({0, 0.5f});
    m_bar->setPosition(0, kBarY);
    addChild(m_bar);
    setDescription(description);
    // Must come last, because it calls arrange(), which uses the labels and the bar.
    setContentSize({600, kHeight});
}

void CommonBox::setDescription(const std::string& description) { m_description->setString(description); }

void CommonBox::setBoxes(std::vector<int64_t> values) {
    for (const Box& box : m_boxes) box.node->removeFromParent();
    m_boxes.clear();
    for (const int64_t value : values) {
        const int index = static_cast<int>(m_boxes.size()) + 1;
        Box& box = m_boxes.emplace_back();
        box.value = value;
        box.node = std::make_shared<Node>();
        box.node->setName("box" + std::to_string(index));
        box.node->setContentSize({kChestStep, kHeight});
        box.node->setAnchorPoint({0.5f, 0});
        // Captures the number instead of the Box, because m_boxes can move its elements while it
        // grows.
        box.node->onTap([this, index] {
            if (m_handler) m_handler(index, getState(index));
        });
        box.chest = std::make_shared<Chest>(1, Chest::State::Closed, kChest);
        box.chest->setPosition(kChestStep / 2, kBarY + kBarHeight / 2 + kChest * 0.45f);
        box.node->addChild(box.chest);
        box.number = addLabel(*box.node, {.font = Font::SB, .size = 16}, {0.5f, 0.5f}, {kChestStep / 2, 6});
        box.number->setString(std::to_string(value));
        addChild(box.node);
    }
    arrange();
}

int CommonBox::getQuality(int index) const {
    constexpr int kBest = 6;
    // The last box has quality 6 and each earlier one is a step lower, but not below 1. Four boxes
    // get 3, 4, 5 and 6; with seven, the first two both get 1.
    return std::max(1, kBest - static_cast<int>(m_boxes.size()) + index);
}

void CommonBox::setContentSize(Size size) {
    Node::setContentSize(size);
    arrange();
}

// Positions the boxes by their values. Boxes that would overlap each other or the text are moved apart.
void CommonBox::arrange() {
    // The bar ends half a chest before the right edge, so that a chest whose middle is at the end
    // of the bar still fits.
    const float width = getContentSize().width, max = width - kChest / 2;
    m_bar->setContentSize({max, kBarHeight});
    if (m_boxes.empty()) return;
    const float words = std::max({m_description->getContentSize().width, m_number->getContentSize().width, kChestStep});
    float min = words + kChestStep / 2;
    for (Box& box : m_boxes) {
        // The first pass goes from left to right and pushes boxes away from the text and from
        // their left neighbour. It expects ascending values, the last one above 0, since that is
        // the divisor. With a width of 600, max is 578, and boxes for 190 and 200 come to 549.1
        // and 605.1.
        box.x = std::max(min, max * static_cast<float>(box.value) / static_cast<float>(m_boxes.back().value));
        min = box.x + kChestStep;
    }
    float last = max;
    // The second pass goes back from the right end and pulls boxes inside the bar again. In the
    // same example, 605.1 becomes 578, and 549.1 becomes 522, one step to the left of it.
    for (size_t i = m_boxes.size(); i-- > 0; last -= kChestStep) {
        m_boxes[i].x = std::min(m_boxes[i].x, last);
        last = m_boxes[i].x;
        m_boxes[i].node->setPosition(m_boxes[i].x, 0);
    }
    if (m_value >= 0) m_bar->setPercent(getPercent());
}

// Returns how far the bar is filled. The bar reaches a box exactly when the value does, even if the box has been moved.
float CommonBox::getPercent() const {
    float x = 0;
    int64_t value = 0;
    for (const Box& box : m_boxes) {
        if (m_value < box.value) {
            // Interpolates between the previous box and this one. With boxes for 190 and 200 at
            // 522 and 578, the value 195 gives x = 550, which is 95.2% of a bar of 578. The
            // divisor is above 0 even for equal values, because m_value has reached the previous
            // box but not this one.
            const auto part = static_cast<float>(m_value - value) / static_cast<float>(box.value - value);
            return 100 * (x + (box.x - x) * part) / m_bar->getContentSize().width;
        }
        x = box.x;
        value = box.value;
    }
    return 100;
}

void CommonBox::setValue(int64_t value, const std::vector<bool>& taken) {
    // Comes before arrange(), which measures this label to keep the boxes off the text.
    m_number->setString(std::to_string(value));
    arrange();  // sets the bar to the old value, where the animation starts
    const int64_t before = std::exchange(m_value, value);
    // The first value and an unchanged one are shown at once, without an animation.
    if (before < 0 || before == value) {
        m_bar->setPercent(getPercent());
    } else {
        ViewUtil::startCountUp(*m_number, {.startNum = before, .endNum = value});
        m_bar->runTo(getPercent(), 0.6f);
    }
    for (size_t i = 0; i < m_boxes.size(); ++i) {
        Box& box = m_boxes[i];
        // A taken box counts as taken even if the value is below its goal.
        box.state = i < taken.size() && taken[i] ? RewardState::kHasReward
                    : value >= box.value         ? RewardState::kCanReward
                                                 : RewardState::kNotFinish;
        box.chest->show(getQuality(static_cast<int>(i) + 1), box.state == RewardState::kHasReward ? Chest::State::Taken
                                                             : box.state == RewardState::kCanReward
                                                                 ? Chest::State::Ready
                                                                 : Chest::State::Closed);
        box.number->setColorId(box.state == RewardState::kHasReward ? "New3" : "A0");
    }
}
