#pragma once

#include "Invite/InvitePopPanel.h"

// Somebody calls for members of his legion.
class FamilyInvitePopPanel : public InvitePopPanel {
public:
    struct Args {
        Invitation invitation{.time = 30};  // the player has asked for it and reads it first
        int64_t familyId = 0;               // 0: the invitation names none
        std::string familyName;
    };
    explicit FamilyInvitePopPanel(Args args);

protected:
    void onSure() override;
    void onRefuse() override { close(); }

private:
    const int64_t m_familyId;
};
void from_json(const nlohmann::json& json, FamilyInvitePopPanel::Args& args);
