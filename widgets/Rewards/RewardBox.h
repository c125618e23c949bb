#pragma once

#include <algorithm>
#include <vector>

#include "Base/BaseModel.h"
#include "RewardItem.h"

// A reward box that opens when the player has made enough progress.
struct RewardBox {
    enum class State {
        kClose = 0,  // already taken
        kLock = 1,   // not enough progress yet
        kOpen = 2    // can be taken
    };
    int id = 0;
    State state = State::kLock;
    RewardList reward;
    int times = 0;  // the progress that opens the box
    int place = 1;  // number of the box, from 1; later boxes have better pictures
};

struct BoxProgress {
    bool hasOpen = false;
    int nextGoal = 0;  // progress for the next box; if all are reached, for the last box
};
// Sets the states of all boxes. `taken` contains the ids of the boxes that the player has already taken.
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
    virtual void onGetTurnBox() {}  // the state of a box may have changed

protected:
    ~RewardBoxObserver() = default;
};

// A second base class for activities and managers that have reward boxes.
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
