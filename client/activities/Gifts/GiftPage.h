#pragma once

#include "Activity/ActivityHall.h"

// A page of a hall for what is paid or counted day by day: at its top stand the activity's name and its time, from when
// until when or, in a layout with a `timer`, what is left of it.
class GiftPage : public ActivityPage {
public:
    GiftPage(Args args, const char* layout);
    void onEnter() override;
};
