#pragma once

#include <string>

#include "Metadatas/TableRows.h"

// The membership cards; row 0 is what everybody has.
struct VipConfig : Table<VipConfig> {
    int id = 0;
    std::string name;
    int open_box_num = 2;  // war boxes that may count down at once
    FIELDS(id, name, open_box_num);
};
