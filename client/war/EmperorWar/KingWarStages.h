#pragma once

#include "WarWeek/WarStageNode.h"

class InviteListNode;

// Before the registration: shows the rewards.
class KingWarBeforeNode : public WarStageNode {
public:
    KingWarBeforeNode() { fileName = "MenuScene/NodeUI/KingWarBefore"; }

protected:
    void initNode() override;
};

// During the registration: the list of all teams. A player without a team can apply to one. Leaders can invite other
// lords.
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

// After the registration: the teams can't change any more.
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
