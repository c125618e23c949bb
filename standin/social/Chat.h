#pragma once

#include <string>

#include "People.h"

struct LegionState;

// What everybody who plays reads at the top of his screen.
void broadcast(const std::string& text);
// What has happened in a legion, in its channel. Its members' clients ask anew how it stands, unless one of them has
// said it.
void tellLegion(const LegionState& legion, const std::string& text, const Lord& speaker = {});
