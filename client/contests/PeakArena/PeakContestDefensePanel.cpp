/*
 * Shows the player's three line-ups of one type, attack or defence, and lets him change their
 * order. The order is changed in the draft m_troops, which readTroops() loads from the manager and
 * the save button sends back. The edit mode of m_exchange decides which buttons refresh() shows.
 */
#include "PeakArena/PeakContestDefensePanel.h"

#include "AudioEngineEx.h"
#include "LineUp/PeakContestTeamRow.h"
#include "PeakArena/PeakContestArrayPanel.h"
#include "Serialize.h"
#include "platform/Label.h"

REGISTER_DIALOG(PeakContestDefensePanel, "PeakContest.PeakContestDefensePanel");

PeakContestDefensePanel::PeakContestDefensePanel(Args args) : m_type(args.type) {
    fileName = "MenuScene/NodeUI/PeakContestDefense";
}

void PeakContestDefensePanel::initNode() {
    observe(PeakContestManager::instance());
    const bool isAttack = m_type == TroopType::Attack;
    need<Label>("title").setString(
        Serialize::text(isAttack ? "PeakContest_attackTroops" : "PeakContest_defenceTroops"));
    // The positions count from 0 and the rows from 1, so swapping 0 and 1 exchanges row1 and row2.
    m_exchange.init({&need("row1"), &need("row2"), &need("row3")}, [this](size_t one, size_t other) {
        std::swap(m_troops[one], m_troops[other]);
        refresh();
    });
    need("replace").onTap([this] { openDialog<PeakContestArrayPanel>({.type = m_type}); });
    need("change").onTap([this] {
        m_exchange.start();
        refresh();
    });
    need("cancel").onTap([this] { readTroops(); });
    need("save").onTap([this] {
        AudioEngineEx::playEffect("TopArenaSave.mp3");
        // The dialog closes right after sending and doesn't wait for an answer.
        PeakContestManager::instance().reqSaveTroopData(m_type, m_troops);
        close();
    });
    readTroops();
}

void PeakContestDefensePanel::updateTroopData(TroopType type) {
    // The manager reports both types; the other one must not overwrite this draft.
    if (type == m_type) readTroops();
}

void PeakContestDefensePanel::readTroops() {
    // Ends the edit mode first, since refresh() reads it. Opening, cancelling and updates from the
    // manager all come through here.
    m_exchange.stop();
    m_troops = PeakContestManager::instance().getMyTroop(m_type);
    refresh();
}

void PeakContestDefensePanel::refresh() {
    for (size_t i = 0; i < m_troops.size(); ++i) {
        Node& row = need("row" + std::to_string(i + 1));
        row.need<PeakContestTeamRow>("team").showOwn(m_troops[i]);
        row.need<Label>("num").setString(countOf(m_troops[i]));
    }
    need("change").setVisible(!m_exchange.isActive());
    need("cancel").setVisible(m_exchange.isActive());
    need("save").setVisible(m_exchange.isActive());
}
