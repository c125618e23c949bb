/*
 * Registers the lord's equipment tables; LordEquipWorth calculates attributes from all of them
 * except the unlock table.
 */
#include "shared/lord/LordEquipTables.h"

#include "Metadatas/Table.h"

REGISTER_TABLE(LordEquipSlotUnlockConfig);
REGISTER_TABLE(LordEquipConfig);
REGISTER_TABLE(LordEquipResonanceConfig);
REGISTER_TABLE(LordEquipSlotStrengthenConfig);
REGISTER_TABLE(LordEquipSlotBreachConfig);
REGISTER_TABLE(SlotStrengthenResonanceConfig);
