#include "Buildings/TerrSign.h"
#include "PeakArena/PeakContestManager.h"

// The sign on the building of the peak arena shows the number of remaining challenges.
static const TerrSign signSign("DianFengJingJi", {.text = "PeakContest_sign",
                                                  .count =
                                                      [] {
                                                          const auto& contest = PeakContestManager::instance();
                                                          return contest.isOpen() ? contest.getChallengeTimes() : 0;
                                                      },
                                                  .events = {13200, 13203, 13205},
                                                  .closed = "Territory_openArena"});
