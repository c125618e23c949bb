#pragma once

#include <functional>
#include <memory>
#include <vector>

#include "Rewards/RewardShowPanel.h"
#include "platform/Node.h"

class Chest;
class Label;
class ProgressBar;

// A progress bar with reward boxes (chests). Each box is at the value that opens it. In a layout:
//   <CommonBox name="box" key="Achieve_merit" left="16" right="16"/>
//
//   auto& boxes = need<CommonBox>("box");
//   boxes.setBoxes({50, 100, 150, 200});
//   boxes.setClickHandler([this](int index, RewardState state) { ... });
//   boxes.setValue(120, {true});  // the player has taken the first box
//
// If setValue() is called again, the bar moves to the new value.
class CommonBox : public Node {
public:
    static constexpr float kHeight = 88;

    explicit CommonBox(const std::string& description = {});
    void setDescription(const std::string& description);
    void setBoxes(std::vector<int64_t> values);
    // `taken` contains true for each box that the player has taken. Missing entries count as false.
    void setValue(int64_t value, const std::vector<bool>& taken);
    // The handler gets the number of the box, from 1.
    void setClickHandler(std::function<void(int index, RewardState state)> handler) { m_handler = std::move(handler); }
    RewardState getState(int index) const { return m_boxes.at(static_cast<size_t>(index) - 1).state; }
    int getQuality(int index) const;  // quality of the chest's picture
    void setContentSize(Size size) override;

private:
    struct Box {
        int64_t value = 0;
        RewardState state = RewardState::kNotFinish;
        std::shared_ptr<Node> node;
        std::shared_ptr<Chest> chest;
        std::shared_ptr<Label> number;
        float x = 0;
    };
    void arrange();
    float getPercent() const;

    int64_t m_value = -1;  // -1: no value has been set yet
    std::vector<Box> m_boxes;
    std::shared_ptr<Label> m_description, m_number;
    std::shared_ptr<ProgressBar> m_bar;
    std::function<void(int, RewardState)> m_handler;
};
