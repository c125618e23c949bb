/*
 * Registers the inscriptions and the value ranges of their attributes.
 */
#include "shared/lord/InscriptionTables.h"

#include "Metadatas/Table.h"

REGISTER_TABLE(InscriptionConfig);
REGISTER_TABLE(InscriptionAttributeValueConfig);
