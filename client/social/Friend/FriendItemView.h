#pragma once

#include <functional>

#include "Friend/Friend.h"
#include "NodeView.h"

// Base class of the rows of the FriendPanel, with portrait, name and level.
class LordRow : public NodeView {
public:
    void setModel(const Friend& lord);

protected:
    int64_t m_id = 0;
};

// A friend in the list. A tap selects him.
class FriendItemView : public LordRow {
public:
    struct Info {
        Friend lord;
        bool isChosen = false, hasUnread = false;
    };
    explicit FriendItemView(std::function<void(int64_t id)> choose);
    void setModel(const Info& info);

protected:
    void initNode() override;

private:
    std::function<void(int64_t)> m_choose;
};

// A lord who requests friendship, with buttons to accept and refuse, or a blocked lord, with a button to unblock him.
class FriendAnswerView : public LordRow {
public:
    FriendAnswerView() { fileName = "MenuScene/NodeUI/FriendAnswer"; }
    void setModel(const Friend& lord);

protected:
    void initNode() override;
};
