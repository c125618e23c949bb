/*
 * Lets one line-up dialog do two jobs, chosen by isDefender: saving the arena defence or preparing
 * an attack. Both start from the defence held by ArenaManager and differ in their texts, their
 * refusal and what a confirmation does. A defence goes to ArenaManager as a request, an attack
 * goes to the caller's battleHandler.
 */
#include "Arena/ArenaEmbattlePanel.h"

#include "Arena/ArenaManager.h"
#include "Player/GamePlayer.h"
#include "Serialize.h"
#include "Util/NodeUtil.h"
#include "platform/Widgets.h"

REGISTER_DIALOG(ArenaEmbattlePanel, "Arena.ArenaEmbattlePanel");

LineUp ArenaEmbattlePanel::getHeroSource() const { return ArenaManager::instance().getDefence(); }

void ArenaEmbattlePanel::initBaseInfo() {
    const bool isDefender = m_args.isDefender;
    const auto text = [this](const char* label, const char* key) {
        need<Label>(label).setString(Serialize::text(key));
    };
    text("title", isDefender ? "Arena_EmbattlePanel_2" : "Arena_EmbattlePanel_6");
    text("bg3.consume", isDefender ? "Arena_EmbattlePanel_3" : "Arena_EmbattlePanel_8");
    text("bg3.tagettext", isDefender ? "Arena_EmbattlePanel_4" : "Arena_EmbattlePanel_7");
    showTarget(isDefender ? Serialize::text("Arena_EmbattlePanel_5") : m_args.player.getName(),
               GamePlayer::instance().getRoleName());
    need<Button>("Battlebutton")
        .setString(Serialize::text(isDefender ? "Arena_EmbattlePanel_1" : "Arena_EmbattlePanel_9"));
}

void ArenaEmbattlePanel::refreshBaseInfo() {
    FormationPanel::refreshBaseInfo();
    need<Label>("bg3.cost").setString(std::to_string(ArenaManager::powerOf(getLineUp())));
}

// An empty result means that there is no objection.
std::string ArenaEmbattlePanel::getRefusal() const {
    if (!getLineUp().empty()) return {};
    return Serialize::text(m_args.isDefender ? "Arena_EmbattlePanel_10" : "Arena_EmbattlePanel_11");
}

// The dialog closes at once and doesn't wait for the server's reply. An attack without a
// battleHandler just closes, so a caller who wants a fight must pass one.
void ArenaEmbattlePanel::onConfirm() {
    if (m_args.isDefender)
        ArenaManager::instance().onSetCardListRequest(getLineUp());
    else if (m_args.battleHandler)
        m_args.battleHandler(getLineUp());
    close();
}
