#pragma once

#include <string>

// What everybody who plays reads at the top of his screen.
void broadcast(const std::string& text);
