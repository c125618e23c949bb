#include "Invite/InviteManager.h"

#include "UI/PopDialogManager.h"

// The dialog for an invitation from the queue of the InviteManager.
class InvitePanel : public InvitePopPanel {
public:
    using Args = Invite;
    explicit InvitePanel(Args invite) : InvitePopPanel(invite.invitation), m_invite(std::move(invite)) {
        isAboveAll = true;
    }
    // Also called if the dialog closes without an answer.
    void onExit() override {
        InvitePopPanel::onExit();
        InviteManager::instance().showNextSoon();
    }

protected:
    void onSure() override { answer(m_invite.onSure); }
    void onRefuse() override { answer(m_invite.onRefuse); }

private:
    void answer(const std::function<void()>& action) {
        close();
        if (action) action();
    }
    const Invite m_invite;
};

REGISTER_DIALOG(InvitePanel, "Invite.InvitePanel");

void InviteManager::addInvite(Invite invite) {
    std::erase_if(m_waiting, [&](const Invite& other) { return other.invitation.name == invite.invitation.name; });
    m_waiting.push_back(std::move(invite));
    showNextSoon();
}

void InviteManager::showNextSoon() {
    constexpr float kSoon = 0.2f;
    Application::instance().getTimer().setTimer(kSoon, [] { instance().showNext(); }, "InviteManager");
}

void InviteManager::showNext() {
    if (m_waiting.empty() || !m_open.expired()) return;
    // During an announcement, the invitation stays in the queue, because the scene can change at the end of the
    // announcement.
    if (!g_scene || g_scene->isLoading() || PopDialogManager::instance().isAnnouncement()) return showNextSoon();
    const Invite next = std::move(m_waiting.front());
    m_waiting.pop_front();
    if (next.onCheck && !next.onCheck()) return showNext();
    m_open = g_scene->openDialog<InvitePanel>(next).weak_from_this();
    Application::instance().input().clicks().surprise();
}
