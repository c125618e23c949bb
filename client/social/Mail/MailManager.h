#pragma once

#include <vector>

#include "Base/BaseModel.h"
#include "Base/Singleton.h"
#include "RewardItem.h"
#include "proto/Mail.names.h"

struct Mail {
    enum class State {
        kUnread,
        kRead,
        kTaken  // the player has taken the items
    };
    int64_t id = 0;
    std::string title, text, sender;
    int senderTitle = 0;  // the sender's post in the legion; 0 for none
    int64_t time = 0;     // server time in seconds at which the mail was sent
    State state = State::kUnread;
    RewardList rewards;

    bool canTake() const { return !rewards.empty() && state != State::kTaken; }
    bool isWaiting() const { return state == State::kUnread || canTake(); }
};

struct MailObserver {
    virtual void onMailListChange() {}

protected:
    ~MailObserver() = default;
};

// Stores the player's mails (邮件). After each change, sends an event for the red dot on the home screen.
class MailManager : public BaseModel<MailObserver>, public Singleton<MailManager> {
public:
    MailManager();

    const std::vector<Mail>& getMailList() const { return m_mails; }  // the newest first
    const Mail* getMail(int64_t id) const;                            // null if the mail doesn't exist
    bool hasWaiting() const;  // true if a mail is unread or contains items that the player hasn't taken

    void onReadMailRequest(int64_t id);  // sends a request only if the mail is unread
    void onGetMailRewardRequest(int64_t id);

private:
    void onInitMailInfoNotify(const msg::msgs11001& push);
    void onReadMailReply(const msg::msgs11002& reply);
    void onGetMailRewardReply(const msg::msgs11003& reply);
    Mail* find(int64_t id);
    void notifyChange();

    std::vector<Mail> m_mails;
};
