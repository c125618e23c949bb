#pragma once

#include "Invite/InvitePopPanel.h"
#include "Match/MatchManager.h"

// Another lord invites the player into his team for the ranked match.
class InviteMatchPopPanel : public InvitePopPanel, public MatchObserver {
public:
    struct Args {
        RoomRole role;  // who invites
        MatchRelationType relation = MatchRelationType::kAlly;
        int time = 10;  // seconds
    };
    explicit InviteMatchPopPanel(const Args& args);
    void initListener() override;

    void onReponseTeamMatch(int64_t inviterId) override;

protected:
    void onSure() override;
    void onRefuse() override { onNoAnswer(); }
    void onNoAnswer() override;

private:
    const int64_t m_inviterId;
};
// As chat has it: {"role": {"role_id": "22", "role_name": ..., "role_icon": ..., "role_level": ..., "rank_level": ...},
// "relation": 1, "time": 30}
void from_json(const nlohmann::json& json, InviteMatchPopPanel::Args& args);
