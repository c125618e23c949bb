#pragma once

#include <map>
#include <memory>

#include "Base/BaseModel.h"
#include "Base/Singleton.h"
#include "RewardItem.h"
#include "Util/FindIn.h"

enum class NewActivityType {
    kLuckyRoulette = 54
};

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

// An activity that rewards progress with boxes.
class BoxActivity : public BaseModel<RewardBoxObserver> {
public:
    virtual ~BoxActivity() = default;
    virtual std::vector<RewardBox> getRewardList() const = 0;
    virtual void onGetTurnBoxRequest(int boxId) = 0;
};

// The running activities by their type.
class NewActivityManager : public Singleton<NewActivityManager> {
public:
    BoxActivity* getActivity(NewActivityType type) const { return findIn(m_activities, type); }
    void addActivity(NewActivityType type, std::shared_ptr<BoxActivity> activity) {
        m_activities[type] = std::move(activity);
    }

private:
    std::map<NewActivityType, std::shared_ptr<BoxActivity>> m_activities;
};
