#pragma once

#include <vector>

#include "Dialog.h"
#include "Match/MatchManager.h"

// A team gathers for the ranked match: its members' seats, and whom they can ask along.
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
