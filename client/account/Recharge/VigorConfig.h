#pragma once

#include "Metadatas/TableRows.h"

// The price of the day's first, second ... purchase of stamina.
struct VigorConfig : Table<VigorConfig> {
    int id = 0;
    int diamond = 0;
    FIELDS(id, diamond);
};
