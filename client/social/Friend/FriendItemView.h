#pragma once

#include <functional>

#include "Friend/Friend.h"
#include "NodeView.h"

// Somebody in a list, with his portrait.
class LordRow : public NodeView {
public:
    void setModel(const Friend& lord);

protected:
    int64_t m_id = 0;
};

// A friend; a tap chooses him.
class FriendItemView : public LordRow {
public:
    struct Info {
        Friend lord;
        bool isChosen = false, hasUnread = false;
    };
    explicit FriendItemView(std::function<void(int64_t id)> choose);
    void setModel(const Info& info);

protected:
    void initData() override;

private:
    std::function<void(int64_t)> m_choose;
};

// Somebody who asks for friendship, or who is blocked, with what can be done about it.
class FriendAnswerView : public LordRow {
public:
    FriendAnswerView() { fileName = "MenuScene/NodeUI/FriendAnswer"; }
    void setModel(const Friend& lord);

protected:
    void initData() override;
};
