#pragma once

#include "Metadatas/TableRows.h"

// The tabs of the server list, for one package of the game: the ids of the server groups and their captions.
struct ServerZoomConfig : Table<ServerZoomConfig> {
    int id = 0;
    std::vector<int> name;
    std::vector<std::string> text;
    FIELDS(id, name, text);
};
