#include "Arena/ArenaManager.h"
#include "Buildings/TerrSign.h"
#include "Serialize.h"

// The arena's building says how many challenges are left, and who may not enter hears why.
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
