#pragma once

#include "Achieve/DailyAchieveView.h"
#include "NodeUI.h"

// The poster of a crusade. It sends heroes out, where a quest just begins.
class CrusadeAchieveView : public DailyAchieveView {
public:
    CrusadeAchieveView() : DailyAchieveView("MenuScene/NodeUI/TaskCrusadeItem") {}
    void setModel(const DailyAchieve& crusade);

protected:
    bool canStart() const override { return true; }
    void begin() override;
    void finish() override;
    void accelerate() override;
};

// The page of the crusade: cards, which come back one after another, and what they can be used for.
class CrusadeTabNode : public NodeUI, public DailyAchieveObserver {
public:
    CrusadeTabNode() { fileName = "MenuScene/NodeUI/TaskCrusade"; }
    void onEnter() override;
    void onGetCrusadeInfo() override;
    void onAchieveUpdate() override { refreshHeader(); }

protected:
    void initNode() override;

private:
    void refreshHeader();
    void refreshOffer();
    void finishAll();
};
