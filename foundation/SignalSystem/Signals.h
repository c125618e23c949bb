#pragma once

#include <cstdint>

#include "SignalSystem/SignalSystem.h"

namespace Signals {
inline Signal<> HeroPanelFateTabRedDot;
inline Signal<> FamilyPanelBuildTabRedDot;
inline Signal<> FamilyPanelVitalityTabRedDot;
inline Signal<int, bool> FamilyPanelStrategyTabRedDot;  // id, shown
inline Signal<> FamilyPanelAffairsTabRedDot;
inline Signal<> FamilyPanelSacrifice;
// Of the legion's tricks, by the reply that brings them.
inline Signal<int, int, int64_t, int> NetworkResponse12135;  // trick, souls, time of the donation, state
inline Signal<int, int, int64_t> NetworkResponse12136;       // trick, souls added, time of the donation
inline Signal<int, int64_t> NetworkResponse12139;            // trick, time of the donation
}  // namespace Signals
