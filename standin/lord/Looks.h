#pragma once

#include <cstdint>

int frameOf(int64_t lord);  // round his portrait; 0: none, as with all of the computer's
