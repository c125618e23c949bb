#pragma once

#include <nlohmann/json_fwd.hpp>

#include "Base/BaseModel.h"
#include "Base/Singleton.h"

struct GuideObserver {
    virtual void onGuideNextStep(int /*entry*/) {}
    // For steps that need a part of the home screen that may be folded. The game doesn't call these functions yet.
    virtual void showBottomButton() {}
    virtual void showTopButton() {}
    virtual void showRecommend() {}

protected:
    ~GuideObserver() = default;
};

// The tutorial. It has no steps yet.
class GuideManager : public BaseModel<GuideObserver>, public Singleton<GuideManager> {
public:
    static constexpr int kMaxGuideStepIndex = 10000;

    struct Progress {
        int entry = 0, unit = 0;
    };
    Progress getProgress() const { return {}; }
    bool isInGuide() const { return m_step != kMaxGuideStepIndex; }
    int getGuideStep() const { return m_step; }  // kMaxGuideStepIndex if the tutorial isn't running
    void setGuideStep(int step) {
        m_step = step;
        notifyObservers(&GuideObserver::onGuideNextStep, step);
    }
    void cancelAncGuider() {}  // cancels a hint that the player can skip; there are none yet
    // Follows a mission's `guide_data`. The ranked match (争霸赛) is the only target so far. For others, the player
    // sees the tip that the feature isn't open yet.
    void triggerAncGuider(const nlohmann::json& guide);

private:
    int m_step = kMaxGuideStepIndex;
};
