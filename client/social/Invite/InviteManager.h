#pragma once

#include <deque>
#include <functional>
#include <memory>

#include "Base/Singleton.h"
#include "Invite/InvitePopPanel.h"

// An invitation for the InviteManager, which shows invitations one after another:
//
//   InviteManager::instance().addInvite({.invitation = {.name = leader.name, .inviteText = "争皇夺帝"},
//                                        .onCheck = [] { return !EntrantManager::instance().isJoinKingWar(); },
//                                        .onSure = [id = team.getId()] { join(id); }});
struct Invite {
    InvitePopPanel::Invitation invitation;
    std::function<bool()> onCheck;  // returns false if the invitation is out of date and isn't shown
    std::function<void()> onSure, onRefuse;
};

class InviteManager : public Singleton<InviteManager> {
public:
    // Replaces an invitation from the same lord that hasn't been shown yet.
    void addInvite(Invite invite);
    // Shows the next invitation after a moment, unless one is still open.
    void showNextSoon();

private:
    void showNext();
    std::deque<Invite> m_waiting;
    std::weak_ptr<Node> m_open;
};
