#include "Arena/ArenaManager.h"
#include "Buildings/TerrSign.h"
#include "Serialize.h"

// The sign on the arena's building shows the number of remaining challenges. If the arena is closed for the player, a
// tap on the building shows the reason.
static const TerrSign signSign("JingJi", {.text = "Arena_challenge",
                                          .count =
                                              [] {
                                                  const auto& arena = ArenaManager::instance();
                                                  return arena.isArenaOpened() ? arena.getLeftChallengeTimes() : 0;
                                              },
                                          .events = {refresh_arena_info, 12203, 12205},
                                          .refusal =
                                              [] {
                                                  const bool isOpen = ArenaManager::instance().isArenaOpened();
                                                  return isOpen ? "" : Serialize::text("Arena_closed");
                                              },
                                          .closed = "Territory_openArena"});
