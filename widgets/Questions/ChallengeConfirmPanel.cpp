/*
 * Registers the dialog by name; its behaviour comes from CostConfirmPanel.
 */
#include "Questions/ChallengeConfirmPanel.h"

REGISTER_DIALOG(ChallengeConfirmPanel, "Stage.ChallengeConfirmPanel");
