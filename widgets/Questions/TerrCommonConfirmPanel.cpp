/*
 * Registers the dialog by name; its behaviour comes from ConfirmPanel.
 */
#include "Questions/TerrCommonConfirmPanel.h"

REGISTER_DIALOG(TerrCommonConfirmPanel, "Territory.TerrCommonConfirmPanel");
