#pragma once

// Headers that many files include. They are precompiled, see tools/Precompiled.cmake. Files must still include what
// they use: this header only saves compile time.

#include <fmt/printf.h>
#include <google/protobuf/generated_message_reflection.h>
#include <google/protobuf/message.h>
#include <google/protobuf/repeated_field.h>

#include <algorithm>
#include <cmath>
#include <deque>
#include <functional>
#include <map>
#include <memory>
#include <nlohmann/json.hpp>
#include <numeric>
#include <optional>
#include <random>
#include <set>
#include <sstream>
#include <string>
#include <string_view>
#include <unordered_map>
#include <variant>
#include <vector>

// Json.cpp contains the compiled template.
extern template class nlohmann::basic_json<>;
