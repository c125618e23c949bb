/*
 * Words a legion's invitation for the general pop-up, and answers a yes with an application to
 * that legion.
 */
#include "Family/FamilyInvitePopPanel.h"

#include <limits>
#include <nlohmann/json.hpp>

#include "Family/FamilyManager.h"
#include "Family/FamilyUtil.h"
#include "Serialize.h"
#include "Util/Record.h"

REGISTER_DIALOG(FamilyInvitePopPanel, "Family.FamilyInvitePopPanel");

// The text is written into the invitation before the base is constructed from it, because the base
// is initialised first.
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
