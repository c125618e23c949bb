/*
 * Registers the confirmation dialog by name, so that it can be opened.
 */
#include "Territory/TerrCommonConfirmPanel.h"

REGISTER_DIALOG(TerrCommonConfirmPanel, "Territory.TerrCommonConfirmPanel");
