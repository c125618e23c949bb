/*
 * Defines one signal without arguments, shared by all including files.
 */
#pragma once

#include "SignalSystem/SignalSystem.h"

namespace Signals {
inline Signal<> HeroPanelFateTabRedDot;
}  // namespace Signals
