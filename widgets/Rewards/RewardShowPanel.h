#pragma once

#include <functional>
#include <string>

#include "Dialog.h"

// The state of a reward box.
enum class RewardState {
    kNotFinish = 1,  // the condition isn't met yet
    kCanReward = 2,
    kHasReward = 3
};

// Shows the content of a reward box and its condition. If the condition is met, a button takes the content.
//
//   g_scene->openDialog<RewardShowPanel>({.title = box.name, .state = boxes.getState(index),
//                                         .text = condition,
//                                         .rewards = rewardsOf(box.reward),
//                                         .handler = [index] { claim(index); }});
class RewardShowPanel : public Dialog {
public:
    struct Args {
        std::string title;
        RewardState state = RewardState::kNotFinish;
        std::string text;     // the condition
        std::string complex;  // an additional line about the rewards
        RewardList rewards;
        std::function<void()> handler;  // takes the rewards; without a handler there is no button
        int quality = 5;                // quality of the chest's picture
        std::string csFileName;         // another layout with the same children
        FIELDS(title, state, text, complex, rewards);
    };
    explicit RewardShowPanel(Args args);

protected:
    void initNode() override;
    virtual bool closesAtTap() const { return true; }  // false: the button doesn't close the dialog
    void setState(RewardState state);

private:
    void showState();

    Args m_args;
};
