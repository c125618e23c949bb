/*
 * Stores the beast's id, then fills the tab if that beast exists.
 */
#include "Beasts/BeastGrowthTab.h"

void BeastGrowthTab::setModel(int beastId) {
    m_beastId = beastId;
    if (const GameBeast* beast = getBeast()) show(*beast);
}
