#pragma once

#include "Invite/InvitePopPanel.h"
#include "Match/MatchManager.h"

// Shows that another lord invites the player to his team for a match.
class InviteMatchPopPanel : public InvitePopPanel, public MatchObserver {
public:
    struct Args {
        RoomRole role;  // the leader of the team
        MatchRelationType relation = MatchRelationType::kAlly;
        int time = 10;  // seconds until the dialog closes by itself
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
// Reads an invitation from the chat: {"role": {"role_id": "22", "role_name": ..., "role_icon": ..., "role_level": ...,
// "rank_level": ...}, "relation": 1, "time": 30}
void from_json(const nlohmann::json& json, InviteMatchPopPanel::Args& args);
