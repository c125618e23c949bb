#include "Match/MatchBattleEndPanel.h"

REGISTER_DIALOG(MatchBattleEndPanel, "Match.MatchBattleEndPanel");

void MatchBattleEndPanel::initNode() {
    m_csNode->need("ok").onTap([this] { close(); });
}
