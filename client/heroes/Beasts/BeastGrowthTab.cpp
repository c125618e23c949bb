#include "Beasts/BeastGrowthTab.h"

void BeastGrowthTab::onEnter() {
    NodeUI::onEnter();
    observe(DepotManager::instance());
}

void BeastGrowthTab::setModel(int beastId) {
    m_beastId = beastId;
    refresh();
}

void BeastGrowthTab::refresh() {
    if (const GameBeast* beast = getBeast()) show(*beast);
}
