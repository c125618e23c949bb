#pragma once

#include "LegionWar/LegionStateEntry.h"
#include "View.h"

// The stratagems in force that concern the player's legion, and how long they have held. A tap shows their city.
class LegionStateUI : public View, public LegionStateObserver {
public:
    explicit LegionStateUI(Node& slots) : m_slots(slots) {}
    void onEnter() override;
    void onLegionStateEntryChanged() override { refresh(); }

private:
    void refresh();
    Node& m_slots;
};
