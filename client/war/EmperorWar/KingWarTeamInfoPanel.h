#pragma once

#include "Dialog.h"
#include "WarWeek/EntrantManager.h"

class KingWarTeamModel;
struct KingWarRole;

// Sent when a leader taps the button "invite" in KingWarTeamInfoPanel. KingWarSignUpNode then opens the list of lords.
inline constexpr Event<> king_war_show_invite_list{"king_war_show_invite_list"};

// The members of a team in the emperor war (队伍名单). During the registration, other players can apply here, and the
// leader can invite lords and remove members.
class KingWarTeamInfoPanel : public Dialog, public EntrantObserver {
public:
    struct Args {
        int64_t teamId = 0;
    };
    explicit KingWarTeamInfoPanel(Args args) : m_teamId(args.teamId) { fileName = "MenuScene/NodeUI/KingWarTeamInfo"; }
    void onEnter() override;

    void onKingWarInfoReply() override { refresh(); }
    void onKingWarTeamChange(int64_t teamId) override;

protected:
    void initNode() override;

private:
    KingWarTeamModel* getTeam() const;
    bool isLeader() const;  // the player is the leader of this team
    void refresh();
    void refreshSeat(Node& seat, const KingWarRole* member, bool isApply);
    void apply();
    void invite();
    void kickOut(size_t seat);

    const int64_t m_teamId;
};
