#pragma once

#include <vector>

#include "Dialog.h"
#include "Match/MatchManager.h"

// The dialog in which a team gathers before a match (君臣组队, 同盟组队). It shows the members of the team. It also
// lists the player's friends and the members of his legion, so that he can invite them.
class BuildRoomPanel : public Dialog, public MatchObserver {
public:
    BuildRoomPanel() { fileName = "MenuScene/NodeUI/TeamMatching"; }
    void onExit() override;

    void onGetMatchInfo() override;
    void onRoomChanged() override { refresh(); }
    void onInviteFriend(int64_t) override { refreshInvites(); }
    void onExitTeamBattle(int64_t targetId, int64_t sourceId) override;
    void onDissolveTeam() override { close(); }

protected:
    void initNode() override;
    std::string getLeaveQuestion() const override;

private:
    void refresh();
    void refreshInvites();
    void refreshApply();
    void act();
    void leave();
    void applyWorld();
    void talk();
    void onTalkChanged(bool isIn);

    InviteType m_type = InviteType::kFriend;
    bool m_isTalking = false;
};
