#pragma once

#include "Invite/InvitePopPanel.h"

// The invitation of a legion that looks for members. It opens from the chat.
class FamilyInvitePopPanel : public InvitePopPanel {
public:
    struct Args {
        Invitation invitation{.time = 30};  // 30 seconds to answer instead of 10
        int64_t familyId = 0;               // 0: the invitation contains no id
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
