#include "Hero/HeroManager.h"
#include "RedDot/RedDotManager.h"

static const RedDot levelDot({.node = "sceneUI.saint_btns.saint", .events = {saint_change}, .check = [] {
                                  return HeroManager::instance().getSaintInfo().canUpgradeSaintLev();
                              }});
static const RedDot boxesDot({.node = "sceneUI.saint_btns.saintBox", .events = {saint_change}, .check = [] {
                                  return HeroManager::instance().getSaintInfo().hasSanitRewardOpen();
                              }});
