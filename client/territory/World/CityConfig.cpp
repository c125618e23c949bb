/*
 * Registers the table of the world's cities under its row type.
 */
#include "World/CityConfig.h"

REGISTER_TABLE(CityConfig);
