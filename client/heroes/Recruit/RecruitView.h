#pragma once

#include "Dialog.h"

// Shows the card of a hero that was won. A tap skips the effect.
class RecruitView : public Dialog {
public:
    RecruitView() { fileName = "MenuScene/NodeUI/RecruitView"; }
    void showObtainEffect(const HeroCard& hero);
    void setFinishHandler(std::function<void()> handler) { m_onFinish = std::move(handler); }

protected:
    void onTouchMask(const Touch&) override { finish(); }

private:
    void finish();
    std::function<void()> m_onFinish;
    bool m_isFinished = false;
};
