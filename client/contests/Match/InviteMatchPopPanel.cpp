/*
 * Turns an invitation from the chat into a dialog and sends the player's answer to MatchManager.
 * The base class gets what is to be displayed, while m_inviterId is kept to address the answer and
 * to recognise its confirmation.
 */
#include "Match/InviteMatchPopPanel.h"

#include <cstdlib>

#include <nlohmann/json.hpp>

#include "Match/RoomViews.h"
#include "Util/Record.h"

REGISTER_DIALOG(InviteMatchPopPanel, "Match.InviteMatchPopPanel");

void from_json(const nlohmann::json& json, InviteMatchPopPanel::Args& args) {
    const nlohmann::json role = Record::valueOr(json, "role", nlohmann::json::object());
    // The id comes as text. Text that does not begin with a number gives 0.
    args.role.id = std::atoll(Record::textOr(role, "role_id").c_str());
    args.role.name = Record::textOr(role, "role_name");
    args.role.icon = Record::valueOr(role, "role_icon", 0);
    args.role.level = Record::valueOr(role, "role_level", 0);
    args.role.rankLv = Record::valueOr(role, "rank_level", 0);
    args.relation = static_cast<MatchRelationType>(Record::valueOr(json, "relation", 0));
    // Without a time in the message, the default from Args stays, which is 10 seconds.
    args.time = Record::valueOr(json, "time", args.time);
}

InviteMatchPopPanel::InviteMatchPopPanel(const Args& args)
    : InvitePopPanel({.name = args.role.name,
                      .level = args.role.level,
                      .icon = args.role.icon,
                      .rankLv = args.role.rankLv,
                      .inviteText = matchTeamName(args.relation),
                      .time = args.time}),
      m_inviterId(args.role.id) {}

void InviteMatchPopPanel::initListener() { observe(MatchManager::instance()); }

// Accepting does not close the dialog here. That happens in onReponseTeamMatch(), when the answer
// concerns this inviter.
void InviteMatchPopPanel::onSure() { MatchManager::instance().onReponseTeamMatchRequest(m_inviterId, true); }
// A refusal takes this path too, so the inviter gets the same negative answer in both cases.
void InviteMatchPopPanel::onNoAnswer() {
    MatchManager::instance().onReponseTeamMatchRequest(m_inviterId, false);
    close();
}

void InviteMatchPopPanel::onReponseTeamMatch(int64_t inviterId) {
    if (inviterId == m_inviterId) close();
}
