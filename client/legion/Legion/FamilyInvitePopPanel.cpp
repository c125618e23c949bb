/*
 * Turns the record of an invitation into Args, shows it with the legion's name and, if the player
 * agrees, asks to join. Only the legion's id is kept for onSure().
 */
#include "Legion/FamilyInvitePopPanel.h"

#include <limits>
#include <nlohmann/json.hpp>

#include "Legion/FamilyManager.h"
#include "Legion/FamilyUtil.h"
#include "Serialize.h"
#include "Util/Record.h"

REGISTER_DIALOG(FamilyInvitePopPanel, "Family.FamilyInvitePopPanel");

void from_json(const nlohmann::json& json, FamilyInvitePopPanel::Args& args) {
    // The right side is complete before the assignment, so a record without "time" still gets the
    // default of 30 from args.
    args.invitation = {.name = Record::textOr(json, "roleName"),
                       .level = Record::valueOr(json, "level", 0),
                       .icon = Record::valueOr(json, "icon", 0),
                       .rankLv = Record::valueOr(json, "rank", 0),
                       .time = Record::valueOr(json, "time", args.invitation.time)};
    const std::string id = Record::textOr(json, "groupId");
    // Text that checkIsNum() rejects becomes 0, which openInvitePanel() treats as no id.
    args.familyId = FamilyUtil::checkIsNum(id, std::numeric_limits<int64_t>::max()).value_or(0);
    args.familyName = Record::textOr(json, "groupName");
}

FamilyInvitePopPanel::FamilyInvitePopPanel(Args args)
    : InvitePopPanel([&] {
          args.invitation.inviteText = Serialize::format("family_InvitePop_1", args.familyName);
          return args.invitation;
      }()),
      m_familyId(args.familyId) {}

void FamilyInvitePopPanel::onSure() {
    FamilyManager::instance().onSubmitApplyingRequest(m_familyId);
    close();
}
