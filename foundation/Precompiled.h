#pragma once

// The precompiled headers of platform/ and two more headers that nearly every file includes anyway.

#include "platform/Application.h"
#include "platform/Node.h"
#include "platform/Precompiled.h"
