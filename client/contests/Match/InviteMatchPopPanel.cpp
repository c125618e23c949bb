#include "Match/InviteMatchPopPanel.h"

#include <nlohmann/json.hpp>

#include "Serialize.h"
#include "Util/Record.h"

REGISTER_DIALOG(InviteMatchPopPanel, "Match.InviteMatchPopPanel");

InviteMatchPopPanel::InviteMatchPopPanel(const Args& args)
    : InvitePopPanel({.name = args.role.name,
                      .level = args.role.level,
                      .icon = args.role.icon,
                      .rankLv = args.role.rankLv,
                      .inviteText = Serialize::text(args.relation == MatchRelationType::kAlly ? "Match_allyTeam"
                                                                                              : "Match_lordTeam"),
                      .time = args.time}),
      m_inviterId(args.role.id) {}

void InviteMatchPopPanel::onEnter() {
    InvitePopPanel::onEnter();
    observe(MatchManager::instance());
}

void InviteMatchPopPanel::onSure() { MatchManager::instance().onReponseTeamMatchRequest(m_inviterId, true); }
void InviteMatchPopPanel::onNoAnswer() {
    MatchManager::instance().onReponseTeamMatchRequest(m_inviterId, false);
    close();
}

void InviteMatchPopPanel::onReponseTeamMatch(int64_t inviterId) {
    if (inviterId == m_inviterId) close();
}
