/*
 * Registers the tables for portraits, frames, titles, town skins and march skins.
 */
#include "shared/lord/AppearanceTables.h"

#include "Metadatas/Table.h"

REGISTER_TABLE(ImageConfig);
REGISTER_TABLE(ImageEffectConfig);
REGISTER_TABLE(TitleConfig);
REGISTER_TABLE(CityAppearanceConfig);
REGISTER_TABLE(MarchAppearanceConfig);
