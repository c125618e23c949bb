#include "Dialog.h"

#include <utility>

#include "platform/Application.h"
#include "platform/Audio.h"
#include "platform/Layout.h"

namespace {
constexpr float kNestedCloseDelay = 0.2f;
constexpr float kDoubleTap = 0.3f;
}  // namespace

Dialog::Dialog() { m_hidesNewTabs = true; }
Dialog::~Dialog() = default;

void Dialog::init() {
    View::init();
    setContentSize(Application::instance().visibleSize());
    if (!noMask) {
        m_mask = &add(std::make_shared<ColorLayer>(kBlack, maskOpacity), -1);
        m_mask->setTouch({.isScale = false});
    }
    initData();
    if (!fileName.empty()) {
        Node& layout = loadLayout(fileName);
        layout.setPosition(Application::instance().visibleCenter());
        // Large panels shrink to keep off the edges of a narrow screen; what covers the screen does not.
        constexpr float kMargin = 8;
        const Size size = layout.getContentSize(), screen = getContentSize();
        const float room = screen.width - 2 * kMargin;
        if (size.height < screen.height && size.width > room) layout.setScale(room / size.width);
        if (Node* button = layout.find("close")) button->onTap([this] { close(); });
    }
    initNode();
    initListener();
}

Rect Dialog::getQuickRect() const {
    const Node* frame = m_csNode->find("bg");
    return (frame ? frame : m_csNode)->worldBox();
}

void Dialog::open(float delayTime) {
    setOpacity(0);  // until it comes up; its mask keeps touches from what lies below from now on
    const auto tapMask = [this](const Touch& touch) {
        onTouchMask(touch);
        if (isQuickExit && m_csNode && m_isOpen && !getQuickRect().isContainsPoint(touch.location)) close();
    };
    // Never completes inside openDialog(): tutorial steps that wait for dialog_open rely on that.
    runAction(sequence(delay(delayTime), call([this] {
                           if (m_isClosing) return;
                           setOpacity(255);
                           if (!openSound.empty()) Audio::playEffect(openSound);
                           runOpenAnimation();
                       }),
                       // The second of two quick taps on what opened the dialog must not close it.
                       delay(kDoubleTap), call([this, tapMask] {
                           if (m_mask) m_mask->setTouch({.onEnded = tapMask, .isScale = false});
                       })));
}

void Dialog::runOpenAnimation() {
    if (!openAnimation.empty() && m_csNode) return Layout::play(*m_csNode, openAnimation, [this] { onOpen(); });
    // The panel can be used while it still comes up.
    if (m_mask) {
        m_mask->setOpacity(0);
        m_mask->runAction(fadeTo(0.15f, maskOpacity));
    }
    if (m_csNode) {
        const float scale = m_csNode->getScale();
        m_csNode->setOpacity(0);
        m_csNode->setScale(scale * 0.94f);
        m_csNode->runAction(spawn(fadeIn(0.18f), scaleTo(0.18f, scale)).eased(Ease::CubicOut));
    }
    onOpen();
}

void Dialog::onOpen() {
    if (m_isClosing || m_isOpen) return;
    m_isOpen = true;
    initTouchEvent();
    for (const auto& callback : std::exchange(m_openCallbacks, {})) callback();
    EventDispatcher::instance().dispatcher(dialog_open, this);
}

void Dialog::close() {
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
    add(std::make_shared<ColorLayer>(kBlack, 0), 99999).setTouch({.isScale = false});
    if (m_mask) Application::instance().input().cancelAll();  // a finger still on a button taps it no more
    if (m_owner) m_owner->removerDialog(*this);
    const auto hold = shared_from_this();
    runCloseAnimation();
    for (const auto& callback : std::exchange(m_closeCallbacks, {})) callback(*this);
    EventDispatcher::instance().dispatcher(dialog_close, this);
}

void Dialog::runCloseAnimation() {
    if (!closeAnimation.empty() && m_csNode)
        return Layout::play(*m_csNode, closeAnimation, [this] { removeFromParent(); });
    runAction(sequence(fadeOut(0.12f), removeSelf()));
}

void Dialog::onExit() {
    View::onExit();
    // Left without being closed, with its scene as a rule, which then has nothing to resume.
    if (m_owner) std::exchange(m_owner, nullptr)->DialogOwner::removerDialog(*this);
}
