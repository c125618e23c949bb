#pragma once

#include "Dialog.h"
#include "Friend/FriendManager.h"

class ChatView;

// The friends dialog (好友). Its tabs show friends with the private conversation, friendship requests (申请) and
// blocked lords (黑名单).
class FriendPanel : public Dialog {
public:
    struct Args {
        std::string tabIndex = "friend";  // the first tab: "friend", "apply" or "black"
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
    void askToRemove();

    const Args m_args;
    FriendManager::Kind m_kind = FriendManager::Kind::kFriend;
    int64_t m_chosen = 0;
    ptrdiff_t m_place = 0;      // index of the selected friend in the list
    bool m_isRemoving = false;  // the player has asked to remove the selected friend
    std::vector<Friend> m_lords;
    ChatView* m_talk = nullptr;
};
