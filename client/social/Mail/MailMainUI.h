#pragma once

#include "Dialog.h"
#include "Mail/MailManager.h"

class RankPageListLayer;

// The player's letters, the chosen one opened, and what it brings.
class MailMainUI : public Dialog, public MailObserver {
public:
    MailMainUI() { fileName = "MenuScene/NodeUI/MailMain"; }
    void onMailListChange() override;

protected:
    void initNode() override;

private:
    void refresh();
    RankPageListLayer& showList();
    void refreshLetter(const Mail& mail);
    void choose(int64_t id);

    int64_t m_chosen = 0;
    std::vector<Mail> m_mails;
};
