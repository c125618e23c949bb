/*
 * Registers the confirmation dialog under the name by which it is opened.
 */
#include "Stage/ChallengeConfirmPanel.h"

REGISTER_DIALOG(ChallengeConfirmPanel, "Stage.ChallengeConfirmPanel");
