/*
 * Sets the player's three attack line-ups against those of the challenged lord. m_troops is a
 * draft: readTroops() fills it from the manager, swaps in the edit mode change only the draft, and
 * save() sends it. Changes made in the editor behind the replace button come back through
 * updateTroopData(). Each change of the draft or of the mode must be followed by refresh(), which
 * draws the rows and picks the visible buttons.
 */
#include "PeakArena/PeakContestDefenseFightPanel.h"

#include "AudioEngineEx.h"
#include "LineUp/PeakContestTeamRow.h"
#include "LineUp/TeamFlag.h"
#include "Looks/PlayerPictures.h"
#include "PeakArena/PeakContestArrayPanel.h"
#include "Player/GamePlayer.h"
#include "Serialize.h"
#include "UI/HelpTips.h"
#include "platform/Sprite.h"
#include "platform/Widgets.h"
#include "shared/contests/PeakContestTables.h"

REGISTER_DIALOG(PeakContestDefenseFightPanel, "PeakContest.PeakContestDefenseFightPanel");

PeakContestDefenseFightPanel::PeakContestDefenseFightPanel(Args args) : m_player(std::move(args.player)) {
    fileName = "MenuScene/NodeUI/PeakContestDefenseFight";
}

void PeakContestDefenseFightPanel::initNode() {
    observe(PeakContestManager::instance());
    // `one` and `other` are positions in m_troops, from 0, while the nodes count from 1. A swap of
    // 0 and 2 exchanges the line-ups of pair1 and pair3.
    m_exchange.init({&need("pair1.own"), &need("pair2.own"), &need("pair3.own")}, [this](size_t one, size_t other) {
        std::swap(m_troops[one], m_troops[other]);
        refresh();
    });
    HelpTips::explainOnTap(need("help"), Serialize::text("peak_contest_att_help_tips"));
    need("replace").onTap([this] { openDialog<PeakContestArrayPanel>({.type = TroopType::Attack}); });
    need("change").onTap([this] {
        m_exchange.start();
        refresh();
    });
    // Cancelling needs no undo: reading the manager's line-ups again drops the draft and ends the
    // edit mode.
    need("cancel").onTap([this] { readTroops(); });
    need("save").onTap([this] { confirmShortTroops(*this, m_troops, [this] { save(); }); });
    showOther();
    readTroops();
}

// Called once from initNode(), because m_player is constant. refresh() draws only the player's own
// line-ups and their power.
void PeakContestDefenseFightPanel::showOther() {
    const GamePlayer& own = GamePlayer::instance();
    setPlayerIconNodeImage(need<Sprite>("ownIcon"), own.getIcon(), own.getRoleName());
    need<Label>("ownName").setString(own.getRoleName());
    setPlayerIconNodeImage(need<Sprite>("icon"), m_player.icon(), m_player.name());
    need<Label>("name").setString(m_player.name());
    need<Label>("power").setString(std::to_string(m_player.power()));
    int troop = 0;
    // The three lists are separate fields of the message; their order here decides which pair they
    // appear in.
    for (const auto* cards : {&m_player.card_list1(), &m_player.card_list2(), &m_player.card_list3()}) {
        ++troop;
        PeakContestTeamRow::Infos heroes;
        for (const msg::msgsupercompetecard& card : *cards)
            heroes.push_back({card.card_id(), card.level(), card.star(), card.card_type(), card.awake()});
        Node& pair = need("pair" + std::to_string(troop));
        // Whether a line-up is hidden depends on the lord's rank and on the number of the line-up,
        // from 1.
        pair.need<PeakContestTeamRow>("other").show(heroes, TopArenaRankingConfig::isHidden(m_player.rank_id(), troop));
        pair.need<Label>("otherName").setString(Serialize::format("PeakContest_troop", teamNumeral(troop)));
    }
}

// Changes of the defence line-ups don't matter here. A change of the attack line-ups replaces the
// draft, even in the middle of an exchange.
void PeakContestDefenseFightPanel::updateTroopData(TroopType type) {
    if (type == TroopType::Attack) readTroops();
}

void PeakContestDefenseFightPanel::readTroops() {
    // Stopped before refresh(), which asks isActive() to choose the buttons.
    m_exchange.stop();
    m_troops = PeakContestManager::instance().getMyTroop(TroopType::Attack);
    refresh();
}

void PeakContestDefenseFightPanel::refresh() {
    for (size_t i = 0; i < m_troops.size(); ++i) {
        Node& row = need("pair" + std::to_string(i + 1) + ".own");
        row.need<PeakContestTeamRow>("team").showOwn(m_troops[i]);
        row.need<Label>("num").setString(countOf(m_troops[i]));
    }
    int64_t power = 0;
    for (const auto& troop : m_troops) power += powerOf(troop);
    need<Label>("ownPower").setString(std::to_string(power));
    // Comes before the loops below, so that the edit mode has the last word on whether these
    // buttons are visible.
    showNextStep(m_troops, need<Button>("replace"), need<Button>("fight"), [this] { fight(); });
    // The fight button is hidden during an exchange, so a challenge can't start while the new
    // order is still a draft.
    const bool isChanging = m_exchange.isActive();
    for (const char* button : {"replace", "change", "fight"}) need(button).setVisible(!isChanging);
    for (const char* button : {"cancel", "save"}) need(button).setVisible(isChanging);
}

// The request names only the opponent, by rank and id. The draft isn't part of it.
void PeakContestDefenseFightPanel::fight() {
    PeakContestManager::instance().reqChallengeRole(m_player.rank_id(), m_player.role_id());
    close();
}

// The dialog leaves the edit mode when the server has confirmed the new order. If the server refuses it, the player can
// still cancel.
void PeakContestDefenseFightPanel::save() {
    PeakContestManager::instance().reqSaveTroopData(TroopType::Attack, m_troops);
    AudioEngineEx::playEffect("TopArenaSave.mp3");
}
