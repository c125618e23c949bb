#pragma once

#include "WarWeek/WarStageNode.h"

class InviteListNode;

// Before the registration: shows the reward for the leader of the best team.
class KingWarBeforeNode : public WarStageNode {
public:
    KingWarBeforeNode() { fileName = "MenuScene/NodeUI/KingWarBefore"; }

protected:
    void initNode() override;
};

// During the registration: the list of all teams. A player who has no teammates can apply to another team. Leaders can
// invite other lords.
class KingWarSignUpNode : public WarStageNode {
public:
    KingWarSignUpNode() { fileName = "MenuScene/NodeUI/KingWarSignUp"; }
    void refresh() override;

    void onKingWarInfoReply() override { refresh(); }
    void onKingWarDisposeApplyReply() override { refresh(); }
    void onKingWarTeamChange(int64_t) override { refresh(); }

protected:
    void initNode() override;
    void refreshNode() override;
    virtual const char* getTimeText() const { return "KingWar_signUpTime"; }

private:
    InviteListNode* m_invites = nullptr;
};

// After the registration: players can't change the teams any more.
class KingWarPrepareNode : public KingWarSignUpNode {
public:
    void refresh() override;

protected:
    const char* getTimeText() const override { return "KingWar_prepareTime"; }
};

// During the fights: players who take part and haven't been defeated can go to the map.
class KingWarFightNode : public KingWarSignUpNode {
public:
    void refresh() override;

protected:
    const char* getTimeText() const override { return "KingWar_fightTime"; }
};

// After the war: the leaders of the three best teams.
class KingWarResultNode : public WarStageNode {
public:
    KingWarResultNode() { fileName = "MenuScene/NodeUI/KingWarResult"; }
    void refresh() override;

    void onKingWarResultNotify() override { refresh(); }
};
