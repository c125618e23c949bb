#pragma once

#include "Activity/ActivityHall.h"

// Base class of the pages of several activities, for example for recharging and spending. It shows the activity's name,
// and its period or, in layouts with a `timer`, the remaining time.
class GiftPage : public ActivityPage {
public:
    GiftPage(Args args, const char* layout);
    void onEnter() override;
};
