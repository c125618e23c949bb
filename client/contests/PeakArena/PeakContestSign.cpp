#include "Buildings/TerrSign.h"
#include "PeakArena/PeakContestManager.h"

// The sign 挑战 on the building of the peak arena is hidden when the player has no challenges left.
static const TerrSign signSign("DianFengJingJi", {.text = "PeakContest_sign",
                                                  .count =
                                                      [] {
                                                          const auto& contest = PeakContestManager::instance();
                                                          return contest.isOpen() ? contest.getChallengeTimes() : 0;
                                                      },
                                                  .events = {13200, 13203, 13205},
                                                  .closed = "Territory_openArena"});
