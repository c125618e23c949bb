#pragma once

#include <functional>

#include "NodeView.h"

// A notice that runs once through a strip.
class BroadcastView : public NodeView {
public:
    explicit BroadcastView(std::string text);
    void setFinishHandler(std::function<void()> handler) { m_onFinish = std::move(handler); }

protected:
    void initNode() override;

private:
    std::string m_text;
    std::function<void()> m_onFinish;
};
