/*
 * Takes a dialog through its life, from building to removal. init() makes the mask and the layout,
 * open() leads through sound and animation to onOpen(), and close() shuts nested dialogs before
 * onClose() ends this one. m_isOpen and m_isClosing are shared by these steps and keep each end of
 * the life from running twice.
 */
#include "Dialog.h"

#include <utility>

#include "platform/Application.h"
#include "platform/Audio.h"
#include "platform/Layout.h"

namespace {
constexpr float kNestedCloseDelay = 0.2f;
}

Dialog::Dialog() = default;
Dialog::~Dialog() = default;

void Dialog::init() {
    View::init();
    setContentSize({Application::instance().visibleRect().width, 540});
    if (!noMask) {
        auto& mask = add(std::make_shared<ColorLayer>(kBlack, maskOpacity), -1);
        mask.setTouch({.onEnded =
                           [this](const Touch& touch) {
                               onTouchMask(touch);
                               // m_isOpen is set only after the opening animation, so a tap on the
                               // mask before that doesn't close the dialog.
                               if (isQuickExit && m_csNode && m_isOpen &&
                                   !getQuickRect().isContainsPoint(touch.location))
                                   close();
                           },
                       .isScale = false});
    }
    // initData() runs before fileName is read, and initNode() after the layout is loaded, so only
    // the latter can count on m_csNode.
    initData();
    if (!fileName.empty()) loadLayout(fileName).setPosition(Application::instance().visibleCenter());
    initNode();
    initListener();
}

Rect Dialog::getQuickRect() const {
    const Node* frame = m_csNode->find("bg");
    return (frame ? frame : m_csNode)->worldBox();
}

void Dialog::open(float delayTime) {
    // Never completes inside openDialog(): tutorial steps that wait for dialog_open rely on that.
    runAction(sequence(delay(delayTime), call([this] {
                           if (!openSound.empty()) Audio::playEffect(openSound);
                           runOpenAnimation();
                       })));
}

void Dialog::runOpenAnimation() {
    if (openAnimation.empty() || !m_csNode) return onOpen();
    Layout::play(*m_csNode, openAnimation, [this] { onOpen(); });
}

void Dialog::onOpen() {
    // The opening animation may end after onClose() has begun; the dialog must not become open
    // again then.
    if (m_isClosing || m_isOpen) return;
    m_isOpen = true;
    initTouchEvent();
    // The list is emptied before it is walked, so a callback that registers another one doesn't
    // change the vector under the loop.
    for (const auto& callback : std::exchange(m_openCallbacks, {})) callback();
    EventDispatcher::instance().dispatcher(dialog_open, this);
}

void Dialog::close() {
    // The nested dialog goes first and this one tries again 0.2 seconds later. Each try looks for
    // a nested dialog anew, so onClose() waits until none is left.
    if (Dialog* nested = getTopDialog()) {
        nested->close();
        setTimer(
            kNestedCloseDelay, [this] { close(); }, "Close");
        return;
    }
    onClose();
}

void Dialog::onClose() {
    if (std::exchange(m_isClosing, true)) return;
    m_isOpen = false;
    if (!closeSound.empty()) Audio::playEffect(closeSound);
    // Lies transparent above the content, to catch touches while the closing animation runs.
    add(std::make_shared<ColorLayer>(kBlack, 0), 99999).setTouch({.isScale = false});
    if (m_owner) m_owner->removerDialog(*this);
    // removeFromParent() may drop the last other reference, at once when there is no animation;
    // the callbacks and the event below still need this object.
    const auto hold = shared_from_this();
    runCloseAnimation();
    for (const auto& callback : std::exchange(m_closeCallbacks, {})) callback(*this);
    EventDispatcher::instance().dispatcher(dialog_close, this);
}

void Dialog::runCloseAnimation() {
    if (closeAnimation.empty() || !m_csNode) return removeFromParent();
    Layout::play(*m_csNode, closeAnimation, [this] { removeFromParent(); });
}

void Dialog::onExit() {
    // m_owner is cleared before the call, so whatever the owner does in it finds no owner here.
    View::onExit();
    // Left without being closed, with its scene as a rule.
    if (m_owner) std::exchange(m_owner, nullptr)->removerDialog(*this);
}
