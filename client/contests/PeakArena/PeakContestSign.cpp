#include "Buildings/TerrSign.h"
#include "PeakArena/PeakContestManager.h"

// The peak arena's building says how many challenges are left.
static const TerrSign signSign("DianFengJingJi", {.text = "PeakContest_sign",
                                                  .count =
                                                      [] {
                                                          const auto& contest = PeakContestManager::instance();
                                                          return contest.isOpen() ? contest.getChallengeTimes() : 0;
                                                      },
                                                  .events = {13200, 13203, 13205},
                                                  .closed = "Territory_openArena"});
