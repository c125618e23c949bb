#include "Family/FamilyPowerConfig.h"

#include "Metadatas/Table.h"

REGISTER_TABLE(FamilyPowerConfig);
