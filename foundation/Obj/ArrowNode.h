#pragma once

#include <functional>
#include <memory>
#include <optional>

#include "Action/Parabolic.h"

// An arrow or another projectile. It flies after a delay, calls its end handler and removes itself.
class ArrowNode : public Node {
public:
    struct Info {
        Parabolic::Info path;
        float delay = 0;             // in seconds
        std::shared_ptr<Node> node;  // its picture; null: an arrow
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
