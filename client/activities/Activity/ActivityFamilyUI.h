#pragma once

#include "Activity/ActivityHall.h"

// What the places in the ranking of the legions are worth to their members, and the way to one's own legion.
class ActivityFamilyUI : public ActivityPage {
public:
    explicit ActivityFamilyUI(Args args) : ActivityPage(args) { fileName = "MenuScene/NodeUI/ActivityfamilyBg"; }

protected:
    void initNode() override;
};
