#include "Family/FamilyPowerConfig.h"

REGISTER_TABLE(FamilyPowerConfig);
