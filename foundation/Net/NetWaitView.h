#pragma once

#include <functional>
#include <memory>

#include "platform/Node.h"

// Covers the whole screen while the client waits for the server. A waiting sign appears after a moment. If the server
// still hasn't replied after a long time, the view calls `onTimeOut`, which closes the connection.
class NetWaitView : public Node {
public:
    explicit NetWaitView(std::function<void()> onTimeOut) : m_onTimeOut(std::move(onTimeOut)) {}
    void init() override;

    void showWaiting();  // starts the waiting time again
    void hideWaiting();

private:
    std::function<void()> m_onTimeOut;
    std::shared_ptr<Node> m_waitNode;
};
