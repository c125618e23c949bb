#include "Net/NetWaitView.h"

#include <utility>

#include "platform/Sprite.h"
#include "platform/Theme.h"

void NetWaitView::init() {
    setName("NetWaitView");
    fillScreen();
    setTouch({.isScale = false});
    setVisible(false);
    setTimeScale(std::make_shared<TimeScale>());  // the time also passes while a battle is paused
}

void NetWaitView::showWaiting() {
    stopAllActions();
    setVisible(true);
    runAction(sequence(delay(0.3f), call([this] {
                           if (m_waitNode) return;
                           auto sign = std::make_shared<Sprite>();
                           sign->setImage("Common/waiting.png", Theme::waitingSign());
                           sign->setScale(0.6f);
                           sign->runAction(repeatForever(rotateBy(5, 360)));
                           addChild(m_waitNode = sign);
                           sign->setPlacement({});
                       }),
                       delay(15), call([this] { m_onTimeOut(); })));
}

void NetWaitView::hideWaiting() {
    stopAllActions();
    setVisible(false);
    if (m_waitNode) std::exchange(m_waitNode, nullptr)->removeFromParent();
}
