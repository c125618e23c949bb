#pragma once

// The precompiled headers of platform/ and two more headers that most files include anyway.

#include "platform/Application.h"
#include "platform/Node.h"
#include "platform/Precompiled.h"
