/*
 * Fills the invitation dialog and counts down the time to answer. The countdown starts when the
 * dialog has opened, and ends in onNoAnswer() if it reaches 0. The "ok" and "cancel" buttons stop
 * it and call onSure() or onRefuse(), which derived classes override.
 */
#include "Invite/InvitePopPanel.h"

#include "Looks/PlayerPictures.h"
#include "Match/MatchTier.h"
#include "Serialize.h"
#include "platform/Application.h"
#include "platform/Label.h"
#include "platform/Sprite.h"

static constexpr const char* kCountDown = "countDown";

// m_left starts from the member, because the parameter has already been moved from. m_invitation
// must therefore be declared first.
InvitePopPanel::InvitePopPanel(Invitation invitation) : m_invitation(std::move(invitation)), m_left(m_invitation.time) {
    fileName = "MenuScene/NodeUI/TeamMatchingInvitationPopup";
    openAnimation = "open";
}

void InvitePopPanel::initNode() {
    setPlayerIconNodeImage(need<Sprite>("icon"), m_invitation.icon, m_invitation.name);
    need<Label>("name").setString(m_invitation.name);
    need<Label>("office").setString(MatchTier::nameOf(m_invitation.rankLv));
    need<Label>("level").setString("Lv." + std::to_string(m_invitation.level));
    need<Label>("text").setString(m_invitation.inviteText);
    need<Label>("time").setString(Serialize::format("invite_time", m_left));
    const auto answer = [this](const char* button, void (InvitePopPanel::*action)()) {
        need(button).onTap([this, action] {
            // Stops the countdown first, so that onNoAnswer() can't follow an answer. The call
            // through the member pointer is virtual and reaches the override of the derived class.
            removeTimer(kCountDown);
            (this->*action)();
        });
    };
    answer("ok", &InvitePopPanel::onSure);
    answer("cancel", &InvitePopPanel::onRefuse);
    need("close").onTap([this] { onNoAnswer(); });
    need("close").setCareful();
    // An invitation can wait for a long time before it opens.
    addOpenCallBack([this] { setTimer(1, [this] { countDown(); }, kCountDown, m_left); });
}

void InvitePopPanel::countDown() {
    // Decreases m_left before the text is made, so the label and the test below use the same
    // value. If time is 10, the first call shows 9 and the tenth ends the wait.
    need<Label>("time").setString(Serialize::format("invite_time", --m_left));
    if (m_left > 0) return;
    onNoAnswer();
    Application::instance().input().clicks().surprise();  // a late answer must not press a button below
}
