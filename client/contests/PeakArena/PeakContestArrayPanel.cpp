/*
 * Sets up the shared team editor for the arena's number of troops. A type other than Attack gets
 * the defence title.
 */
#include "PeakArena/PeakContestArrayPanel.h"

REGISTER_DIALOG(PeakContestArrayPanel, "PeakContest.PeakContestArrayPanel");

PeakContestArrayPanel::PeakContestArrayPanel(Args args)
    : TeamsPanel({.troops = PeakContestManager::kTroops,
                  .title = args.type == TroopType::Attack ? "PeakContest_attackTroops" : "PeakContest_defenceTroops"}),
      m_args(args) {}
