#pragma once

#include <algorithm>
#include <vector>

#include "Base/BaseModel.h"
#include "RewardItem.h"

// A box of rewards for progress made.
struct RewardBox {
    enum class State {
        kClose = 0,  // taken
        kLock = 1,
        kOpen = 2  // ready to take
    };
    int id = 0;
    State state = State::kLock;
    RewardList reward;
    int times = 0;  // the progress it needs
    int place = 1;  // in its list, where each is better than the one before
};

// Sets the state of every box by the progress and the boxes taken already.
struct BoxProgress {
    bool hasOpen = false;
    int nextGoal = 0;  // of the first box that isn't reached; of the last one, when all are
};
inline BoxProgress refreshRewardList(std::vector<RewardBox>& boxes, int score, const std::vector<int>& taken) {
    BoxProgress progress;
    for (RewardBox& box : boxes) {
        const bool isTaken = std::ranges::find(taken, box.id) != taken.end();
        box.state = isTaken              ? RewardBox::State::kClose
                    : score >= box.times ? RewardBox::State::kOpen
                                         : RewardBox::State::kLock;
        progress.hasOpen |= box.state == RewardBox::State::kOpen;
        if (progress.nextGoal <= score) progress.nextGoal = box.times;
    }
    return progress;
}

struct RewardBoxObserver {
    virtual void onGetTurnBox() {}  // one was opened

protected:
    ~RewardBoxObserver() = default;
};

// What an activity that rewards progress with boxes derives from, beside its own base.
class BoxActivity {
public:
    virtual std::vector<RewardBox> getRewardList() const = 0;
    virtual void onGetTurnBoxRequest(int boxId) = 0;
    Observers<RewardBoxObserver>& boxes() { return m_boxes; }

protected:
    ~BoxActivity() = default;

private:
    Observers<RewardBoxObserver> m_boxes;
};
