#pragma once

#include <gtest/gtest.h>

#include "foundation/Precompiled.h"
