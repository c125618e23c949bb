#pragma once

#include "Metadatas/TableRows.h"

// The price in diamonds of the first, second, third … purchase of stamina (军令) on a day.
struct VigorConfig : Table<VigorConfig> {
    int id = 0;
    int diamond = 0;
    FIELDS(id, diamond);
};
