#pragma once

#include "Dialog.h"
#include "Friend/FriendManager.h"

class ChatView;

// Friends and the talk with one of them, who asks to be one, and whom the player has blocked.
class FriendPanel : public Dialog {
public:
    struct Args {
        std::string tabIndex = "friend";  // or "apply", "black"
        int64_t defaultFriendId = 0;
        FIELDS(tabIndex, defaultFriendId);
    };
    explicit FriendPanel(Args args);

protected:
    void initNode() override;

private:
    bool show(FriendManager::Kind kind);
    void refresh();
    void refreshChosen();
    void choose(int64_t id);
    void askToRemove() const;

    const Args m_args;
    FriendManager::Kind m_kind = FriendManager::Kind::kFriend;
    int64_t m_chosen = 0;
    ptrdiff_t m_place = 0;  // of the chosen friend
    std::vector<Friend> m_lords;
    ChatView* m_talk = nullptr;
};
