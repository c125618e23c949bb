#include "Obj/ArrowNode.h"

#include <utility>

#include "platform/Sprite.h"

void ArrowNode::init() {
    m_info.path.arrowNode = weak_from_this();
    m_path.emplace(m_info.path);
    setPosition(m_info.path.bx, m_info.path.by);
    if (!m_info.node) {
        m_info.node = std::make_shared<Sprite>("WarScene/jian.png");
    }
    m_info.node->setVisible(false);
    addChild(m_info.node);
    scheduleUpdate();
}

void ArrowNode::update(float dt) {
    if (m_info.delay > 0) {
        m_info.delay -= dt;
        return;
    }
    m_info.node->setVisible(true);
    m_path->update(dt);
    if (!m_path->isFinish()) return;
    if (const auto onEnd = std::exchange(m_onEnd, nullptr)) onEnd();
    removeFromParent();
}
