#pragma once

#include <string>

struct LegionState;

// What everybody who plays reads at the top of his screen.
void broadcast(const std::string& text);
// What has happened in a legion, in its channel. Its members' clients ask anew how it stands.
void tellLegion(const LegionState& legion, const std::string& text);
