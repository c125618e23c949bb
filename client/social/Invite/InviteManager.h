#pragma once

#include <deque>
#include <functional>
#include <memory>

#include "Base/Singleton.h"
#include "Invite/InvitePopPanel.h"

// Invitations come up one after another:
//
//   InviteManager::instance().addInvite({{.name = leader.name, .inviteText = "争皇夺帝"},
//                                        .onCheck = [] { return !EntrantManager::instance().isJoinKingWar(); },
//                                        .onSure = [id = team.getId()] { join(id); }});
struct Invite {
    InvitePopPanel::Invitation invitation;
    std::function<bool()> onCheck;  // false: it is out of date, and dropped
    std::function<void()> onSure, onRefuse;
};

class InviteManager : public Singleton<InviteManager> {
public:
    void addInvite(Invite invite);
    // Called when one has gone.
    void showNextSoon();

private:
    void showNext();
    std::deque<Invite> m_waiting;
    std::weak_ptr<Node> m_open;
};
