/*
 * Shows an invitation whose button opens the main panel of the tournament and then closes the
 * invitation.
 */
#include "Dialog.h"
#include "platform/Layout.h"

// Invites the player to sign up for the tournament.
class CompetitionNoticePanel : public Dialog {
public:
    explicit CompetitionNoticePanel(Args = {}) {
        fileName = "GameScene/NodeUI/CompetitionNotice";
        isQuickExit = true;
    }

protected:
    void initNode() override {
        Layout::play(*m_csNode, "animation0", nullptr, true);
        need("dianji").onTap([this] {
            // std::exchange() returns the old value and sets the flag, so the first tap plays the
            // animation and later taps don't restart it.
            if (!std::exchange(m_isStarted, true)) Layout::play(*m_csNode, "start");
        });
        need("button").onTap([this] {
            g_scene->openDialog("Competition.CompetitionMainPanel");
            close();
        });
    }

private:
    bool m_isStarted = false;
};
REGISTER_DIALOG(CompetitionNoticePanel, "Competition.CompetitionNoticePanel");
