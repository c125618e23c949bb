#pragma once

#include "Dialog.h"

// A dialog (邀请) in which another lord invites the player. It closes by itself when the time to answer is over. To
// define what the buttons do, derive a class from this one, or pass an invitation to the InviteManager.
class InvitePopPanel : public Dialog {
public:
    struct Invitation {
        std::string name;  // the lord who invites
        int level = 0, icon = 0, rankLv = 0;
        std::string inviteText;
        int time = 10;  // seconds to answer
    };
    explicit InvitePopPanel(Invitation invitation);

protected:
    void initNode() override;
    virtual void onSure() {}
    virtual void onRefuse() {}
    // Called when the time is over or the player closes the dialog without an answer.
    virtual void onNoAnswer() { close(); }

private:
    void countDown();
    const Invitation m_invitation;
    int m_left;
};
