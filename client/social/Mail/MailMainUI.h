#pragma once

#include "Dialog.h"
#include "Mail/MailManager.h"

class RankPageListLayer;

// The mail dialog (邮件): the list of mails, and the text and items of the selected one.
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
