#pragma once

#include "EventDispatcher.h"

// The initial data of a role login is complete. Managers answer it with what they ask the server for once: they hear it
// in the order of Managers.cpp.
inline constexpr Event<> init_data_finish{"init_data_finish"};
