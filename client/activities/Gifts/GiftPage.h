#pragma once

#include "Activity/ActivityHall.h"

// Base class of pages for recharging, spending and daily rewards. It shows the activity's name, and its period or, in
// layouts with a `timer`, the remaining time.
class GiftPage : public ActivityPage {
public:
    GiftPage(Args args, const char* layout);
    void onEnter() override;
};
