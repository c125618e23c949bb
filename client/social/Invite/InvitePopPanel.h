#pragma once

#include "Dialog.h"

// Somebody invites the player to come along, who has a few seconds to answer. What an answer does, the invitation says:
// derive from this, or hand yours to the InviteManager.
class InvitePopPanel : public Dialog {
public:
    struct Invitation {
        std::string name;  // who invites
        int level = 0, icon = 0, rankLv = 0;
        std::string inviteText;
        int time = 10;  // seconds
    };
    explicit InvitePopPanel(Invitation invitation);

protected:
    void initNode() override;
    void initTouchEvent() override;
    virtual void onSure() {}
    virtual void onRefuse() {}
    // No answer: the seconds are over, or the player closed it.
    virtual void onNoAnswer() { close(); }

private:
    void countDown();
    const Invitation m_invitation;
    int m_left;
};
