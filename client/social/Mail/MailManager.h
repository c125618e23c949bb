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
        kTaken  // what it brought
    };
    int64_t id = 0;
    std::string title, text, sender;
    int senderTitle = 0;  // his post in the legion
    int64_t time = 0;     // when it came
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

// The player's letters. The button of the home screen hears whether one waits.
class MailManager : public BaseModel<MailObserver>, public Singleton<MailManager> {
public:
    MailManager();

    const std::vector<Mail>& getMailList() const { return m_mails; }  // newest first
    const Mail* getMail(int64_t id) const;                            // null when it is gone

    void onReadMailRequest(int64_t id);  // only for one that is new
    void onGetMailRewardRequest(int64_t id);

private:
    void onInitMailInfoNotify(const msg::msgs11001& push);
    void onReadMailReply(const msg::msgs11002& reply);
    void onGetMailRewardReply(const msg::msgs11003& reply);
    Mail* find(int64_t id);
    void notifyChange();

    std::vector<Mail> m_mails;
};
