#pragma once

// The same as the platform's, for what is built on it. These two reach nearly every file anyway.

#include "platform/Application.h"
#include "platform/Node.h"
#include "platform/Precompiled.h"
