#pragma once

#include <nlohmann/json_fwd.hpp>

#include "Base/BaseModel.h"
#include "Base/Singleton.h"

struct GuideObserver {
    virtual void onGuideNextStep(int /*entry*/) {}
    // Called when a step needs a part of the home screen that may be folded.
    virtual void showBottomButton() {}
    virtual void showTopButton() {}
    virtual void showRecommend() {}

protected:
    ~GuideObserver() = default;
};

// The tutorial. It has no steps yet: only triggerAncGuider() does something.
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
    // Leads the player to the place in a mission's `guide_data`. Shows a tip if there is no way to this place.
    // Otherwise a tap on the mission would only close its dialog.
    void triggerAncGuider(const nlohmann::json& guide);

private:
    int m_step = kMaxGuideStepIndex;
};
