#pragma once

#include <nlohmann/json_fwd.hpp>

#include "Base/BaseModel.h"
#include "Base/Singleton.h"

struct GuideObserver {
    virtual void onGuideNextStep(int /*entry*/) {}
    // A step needs a part of the home screen that may be folded.
    virtual void showBottomButton() {}
    virtual void showTopButton() {}
    virtual void showRecommend() {}

protected:
    ~GuideObserver() = default;
};

// The tutorial.
class GuideManager : public BaseModel<GuideObserver>, public Singleton<GuideManager> {
public:
    static constexpr int kMaxGuideStepIndex = 10000;

    struct Progress {
        int entry = 0, unit = 0;
    };
    Progress getProgress() const { return {}; }
    bool isInGuide() const { return m_step != kMaxGuideStepIndex; }
    int getGuideStep() const { return m_step; }  // kMaxGuideStepIndex while none runs
    void setGuideStep(int step) {
        m_step = step;
        notifyObservers(&GuideObserver::onGuideNextStep, step);
    }
    void cancelAncGuider() {}  // the hint that can be skipped
    // Leads the player where a mission's `guide_data` points. Who asks has closed his dialog, so something happens.
    void triggerAncGuider(const nlohmann::json& guide);

private:
    int m_step = kMaxGuideStepIndex;
};
