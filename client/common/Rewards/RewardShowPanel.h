#pragma once

#include <functional>
#include <string>

#include "Dialog.h"

// Of a reward box.
enum class RewardState {
    kNotFinish = 1,  // its condition isn't met yet
    kCanReward = 2,
    kHasReward = 3
};

// A reward box from near: what it holds, what it still takes, the way to open it.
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
        std::string complex;  // a further line about the rewards
        RewardList rewards;
        std::function<void()> handler;  // takes them; the panel closes. Without it they can only be looked at
        int quality = 5;                // of the chest
        std::string csFileName;         // another layout with the same children
        FIELDS(title, state, text, complex, rewards);
    };
    explicit RewardShowPanel(Args args);

protected:
    void initNode() override;
    virtual bool closesAtTap() const { return true; }  // on the button that takes the rewards, else at the answer
    void setState(RewardState state);

private:
    void showState();

    Args m_args;
};
