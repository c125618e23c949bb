#include "World/CityConfig.h"

#include "Metadatas/Table.h"

REGISTER_TABLE(CityConfig);
