#pragma once

#include <functional>
#include <memory>

#include "platform/Node.h"

// Lies over the whole screen while the client waits for the network: a sign after a moment, and after a long time the
// connection counts as lost.
class NetWaitView : public Node {
public:
    explicit NetWaitView(std::function<void()> onTimeOut) : m_onTimeOut(std::move(onTimeOut)) {}
    void init() override;

    void showWaiting();  // begins anew
    void hideWaiting();

private:
    std::function<void()> m_onTimeOut;
    std::shared_ptr<Node> m_waitNode;
};
