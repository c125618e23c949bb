#pragma once

#include "Metadatas/TableRows.h"

// The tabs of the server list of a package: group ids and their captions.
struct ServerZoomConfig : Table<ServerZoomConfig> {
    int id = 0;
    std::vector<int> name;
    std::vector<std::string> text;
    FIELDS(id, name, text);
};
