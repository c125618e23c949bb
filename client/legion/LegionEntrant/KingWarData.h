#pragma once

#include "LegionEntrant/WarData.h"

// The emperor war: its teams, who leads them, and how it ended.
class KingWarData : public WarData {
public:
    using WarData::WarData;
};
