#pragma once

#include <functional>
#include <memory>
#include <optional>

#include "Action/Parabolic.h"

// A projectile: it waits, flies, calls its end handler and is gone.
class ArrowNode : public Node {
public:
    struct Info {
        Parabolic::Info path;
        float delay = 0;
        std::shared_ptr<Node> node;  // its picture; an arrow when absent
    };
    explicit ArrowNode(Info info) : m_info(std::move(info)) {}
    void init() override;
    void update(float dt) override;
    void setEndHandler(std::function<void()> handler) { m_onEnd = std::move(handler); }

private:
    Info m_info;
    std::optional<Parabolic> m_path;
    std::function<void()> m_onEnd;
};
