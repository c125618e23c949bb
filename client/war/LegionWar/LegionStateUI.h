#pragma once

#include "LegionWar/LegionStateEntry.h"
#include "View.h"

// The icons of active legion strategies and of the possession of the capital. A ring shows how much of a strategy's
// time is over. A tap moves the map to the city.
class LegionStateUI : public View, public LegionStateObserver {
public:
    explicit LegionStateUI(Node& slots) : m_slots(slots) {}
    void onEnter() override;
    void onLegionStateEntryChanged() override { refresh(); }

private:
    void refresh();
    Node& m_slots;
};
