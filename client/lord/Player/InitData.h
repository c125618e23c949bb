#pragma once

#include "EventDispatcher.h"

// Sent after a login, when all initial data has arrived. Managers then request further data. They receive the event in
// the order of client/Managers.cpp.
inline constexpr Event<> init_data_finish{"init_data_finish"};
