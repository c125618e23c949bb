#pragma once

#include "WarWeek/WarStageNode.h"

class InviteListNode;

// Before the teams form: what there is to win.
class KingWarBeforeNode : public WarStageNode {
public:
    KingWarBeforeNode() { fileName = "MenuScene/NodeUI/KingWarBefore"; }

protected:
    void initNode() override;
};

// All teams. Who has none applies to one of them; their leaders gather the others.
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

// Nobody comes or goes any more.
class KingWarPrepareNode : public KingWarSignUpNode {
public:
    void refresh() override;

protected:
    const char* getTimeText() const override { return "KingWar_prepareTime"; }
};

// Who is in a team that still fights can go to the map.
class KingWarFightNode : public KingWarSignUpNode {
public:
    void refresh() override;

protected:
    const char* getTimeText() const override { return "KingWar_fightTime"; }
};

// The three best teams, by their leaders.
class KingWarResultNode : public WarStageNode {
public:
    KingWarResultNode() { fileName = "MenuScene/NodeUI/KingWarResult"; }
    void refresh() override;

    void onKingWarResultNotify() override { refresh(); }
};
