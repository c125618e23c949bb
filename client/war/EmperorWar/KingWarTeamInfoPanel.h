#pragma once

#include "Dialog.h"
#include "WarWeek/EntrantManager.h"

class KingWarTeamModel;
struct KingWarRole;

// The leader has a free place, and wants to ask somebody along.
inline constexpr Event<> king_war_show_invite_list{"king_war_show_invite_list"};

// Who is in a team of the emperor war. Others apply to join it here; its leader sends members away.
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
    bool isLeader() const;  // the player, of this team
    void refresh();
    void refreshSeat(Node& seat, const KingWarRole* member, bool isApply);
    void apply();
    void invite();
    void kickOut(size_t seat);

    const int64_t m_teamId;
};
