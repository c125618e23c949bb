/*
 * Extends the general invitation pop-up by a legion's id and name; the id is kept for onSure(),
 * and a refusal only closes.
 */
#pragma once

#include "Invite/InvitePopPanel.h"

// Somebody calls for members of his legion.
class FamilyInvitePopPanel : public InvitePopPanel {
public:
    struct Args {
        Invitation invitation;
        int64_t familyId = 0;  // 0: the invitation names none
        std::string familyName;
        // The invitation's own fields are read beside the legion's, not from a nested object.
        FIELDS(named("roleName", invitation.name), named("level", invitation.level), named("icon", invitation.icon),
               named("rank", invitation.rankLv), named("time", invitation.time), named("groupId", familyId),
               named("groupName", familyName));
    };
    explicit FamilyInvitePopPanel(Args args);

protected:
    void onSure() override;
    void onRefuse() override { close(); }

private:
    const int64_t m_familyId;
};
