#pragma once

#include <gtest/gtest.h>

#include "platform/Precompiled.h"
