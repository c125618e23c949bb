#include "Dialog.h"

#include <cmath>
#include <utility>

#include "UI/ConfirmPanel.h"
#include "UI/PopDialogManager.h"
#include "platform/Application.h"
#include "platform/Audio.h"
#include "platform/Endless.h"
#include "platform/Layout.h"
#include "platform/Log.h"
#include "platform/Widgets.h"

namespace {
constexpr float kNestedCloseDelay = 0.2f;
// An announcement ignores clicks for this time longer, in seconds. Otherwise players who click quickly to skip a fight
// could close its result.
constexpr float kAnnouncementPause = 0.5f;

// True for layouts that use the whole height of the screen. They neither shrink nor grow.
bool isWhole(Size layout) { return layout.height >= AppCofing::designSize.height; }

// Returns the first visible node that can be tapped and meets the condition. Dialogs on top of this one aren't
// searched.
template <class Meant>
Node* findTappable(const Node& node, const Meant& isMeant) {
    for (const auto& child : node.getChildren()) {
        if (!child->isVisible() || dynamic_cast<Dialog*>(child.get())) continue;
        if (child->hasTouch() && isMeant(*child)) return child.get();
        if (Node* found = findTappable(*child, isMeant)) return found;
    }
    return nullptr;
}

void removeTouches(Node& node) {
    node.removeTouch();
    for (const auto& child : node.getChildren()) removeTouches(*child);
}
}  // namespace

Dialog::Dialog() : m_animator(std::make_shared<Node>()) {
    m_hidesNewTabs = true;
    setTimeScale(std::make_shared<TimeScale>());
}
Dialog::~Dialog() = default;

void Dialog::init() {
    View::init();
    fillScreen();
    if (!noMask) {
        m_mask = &add(std::make_shared<ColorLayer>(kBlack, maskOpacity), -1);
        m_mask->fillScreen();
        m_mask->setTouch({.onEnded = [this](const Touch& touch) { onTapMask(touch); }, .isScale = false});
    }
    addChild(m_animator);
    if (!fileName.empty()) {
        Node& layout = loadLayout(fileName);
        if (!layout.getPlacement()) layout.setPlacement({});  // in the middle
        m_layoutSize = layout.getContentSize();
        layout.setScale(getFittingScale());
        if (Node* button = layout.find("close")) {
            button->onTap([this] { close(); });
            button->setCareful(isQuestion);
            if (m_mask) m_mask->setCareful();  // other dialogs are closed with quick clicks beside them
        }
    }
    // Prices and offers begin anew at midnight.
    if (isQuestion) {
        listen(day_passed, [this] {
            close();
            Application::instance().input().clicks().surprise();
        });
    }
    initNode();
    initListener();
}

void Dialog::setContentSize(Size size) {
    TabView::setContentSize(size);
    if (m_csNode) m_csNode->setScale(getFittingScale());
    if (isBesideNode && isRunning()) close();
}

// Large panels shrink to keep a margin on a narrow screen.
float Dialog::getFittingScale() const {
    constexpr float kMargin = 8;
    const float room = getContentSize().width - 2 * kMargin;
    return !isWhole(m_layoutSize) && m_layoutSize.width > room ? room / m_layoutSize.width : 1;
}

Rect Dialog::getQuickRect() const {
    const Node* frame = find("bg");
    return (frame ? frame : m_csNode)->worldBox();
}

void Dialog::onTapMask(const Touch& touch) {
    onTouchMask(touch);
    const bool isUsed = m_isOpen || !m_owner;  // a dialog that wasn't opened with openDialog() never counts as open
    if (isQuickExit && m_csNode && isUsed && !getQuickRect().isContainsPoint(touch.location)) close();
    // The player has seen what is below a menu without a dark mask, so his next click is meant for it.
    if (m_isClosing && maskOpacity == 0) Application::instance().input().clicks().forgetPlace();
}

void Dialog::closeWith(std::string_view button) {
    need(button).onTap([this] { close(); });
    need(button).setCareful(false);
}

void Dialog::tapClose() {
    const Touch beside{.location = {-1, -1}};
    const auto tap = [beside](const Node& node) {
        const auto tapped = node.getTouch()->onEnded;  // a copy, because the handler can remove the node
        if (tapped) tapped(beside);
    };
    // If a menu or a drawer is open in the dialog, only this is closed.
    if (const Node* mask = findTappable(*this, [](const Node& node) { return node.getName() == "mask"; }))
        return tap(*mask);
    bool hasCross = false;
    for (const char* name : {"close", "closebg", "closebutton", "closedi"}) {
        const Node* cross = find(name);
        hasCross |= cross != nullptr;
        if (!cross || !cross->isShown() || !cross->hasTouch()) continue;
        const std::string question = getLeaveQuestion();
        if (question.empty()) return tap(*cross);
        openDialog<ConfirmPanel>({.text = question, .okHandler = [tap, cross] { tap(*cross); }});
        return;
    }
    // A dialog without a × that can't be closed by a tap outside its frame is closed with its first button. This
    // excludes dialogs with `isAboveAll`.
    const auto isButton = [](const Node& node) { return dynamic_cast<const Button*>(&node) != nullptr; };
    const Node* way = hasCross || isAboveAll ? nullptr : findTappable(*this, isButton);
    onTapMask(beside);
    if (way && !m_isClosing) tap(*way);
}

void Dialog::showMask(bool shown) {
    if (shown && isDark()) Endless::setMask(m_mask->shared_from_this());
    if (!m_mask || std::exchange(m_showsMask, shown) == shown || !m_isOpen) return;
    fadeMask();
}

void Dialog::fadeMask() {
    // An opaque mask is the background of a dialog that fills the screen. It stays visible below other dialogs.
    const float to = m_showsMask || maskOpacity == 255 ? maskOpacity : 0;
    m_animator->runAction(
        tween(0.15f, [this, from = m_mask->getOpacity(), to](float t) { m_mask->setOpacity(from + (to - from) * t); }));
}

bool Dialog::acceptsTaps() const { return m_isOpen && !Application::instance().input().clicks().isDialogOpening(); }

void Dialog::open(float delayTime) {
    if (stays) Application::instance().holdScene(shared_from_this());
    if (isAnnouncement) PopDialogManager::instance().beginAnnouncement(*this);
    setOpacity(0);  // invisible until the delay has passed; the mask blocks touches from now on
    Input& input = Application::instance().input();
    if (m_mask) input.cancelAll();  // ends touches of the nodes below the dialog
    // A question that the player has switched off has no mask, but a double click must not pay twice there, either.
    if (m_mask || isQuestion)
        input.clicks().onDialogOpen(getPath(), delayTime + (isAnnouncement ? kAnnouncementPause : 0));
    // Even without a delay, the dialog finishes opening only after openDialog() has returned.
    m_animator->runAction(sequence(delay(delayTime), call([this] {
                                       setOpacity(255);
                                       if (!openSound.empty()) Audio::playEffect(openSound);
                                       runOpenAnimation();
                                   })));
}

void Dialog::runOpenAnimation() {
    if (!openAnimation.empty() && m_csNode) return Layout::play(*m_csNode, openAnimation, [this] { onOpen(); });
    // The dialog counts as open while this animation is still running.
    if (m_mask) {
        m_mask->setOpacity(0);
        fadeMask();
    }
    if (m_csNode) {
        // A layout that fills the screen only fades in.
        const float grows = isWhole(m_csNode->getContentSize()) ? 0 : 0.06f;
        const auto show = [this, grows](float t) {
            m_csNode->setOpacity(255 * t);
            m_csNode->setScale(getFittingScale() * (1 - grows + grows * t));
        };
        show(0);
        m_animator->runAction(tween(0.18f, show).eased(Ease::CubicOut));
    }
    onOpen();
}

void Dialog::onOpen() {
    if (m_isClosing || m_isOpen) return;
    m_isOpen = true;
    for (const auto& callback : std::exchange(m_openCallbacks, {})) guarded(callback);
    EventDispatcher::instance().dispatcher(dialog_open, this);
}

void Dialog::close() {
    if (Dialog* nested = getTopDialog()) {
        nested->close();
        setTimer(kNestedCloseDelay, [this] { close(); }, "Close");
        return;
    }
    onClose();
}

// Closes the question above this dialog, because it would be about something that is over. A question that is only just
// opening stays, because some dialogs ask it while they close.
void Dialog::closeQuestion() const {
    const auto& dialogs = m_owner->getAllDialogs();
    const auto above = std::ranges::find(dialogs, this, &std::shared_ptr<Dialog>::get) - dialogs.begin() + 1;
    if (above >= std::ssize(dialogs)) return;
    const auto question = dialogs[static_cast<size_t>(above)];
    if (question->isQuestion && question->isOpen()) question->close();
}

void Dialog::onClose() {
    if (std::exchange(m_isClosing, true)) return;
    m_isOpen = false;
    if (m_owner) closeQuestion();
    if (!closeSound.empty()) Audio::playEffect(closeSound);
    m_animator->stopAllActions();
    if (m_mask) removeTouches(*this);
    if (m_owner) guarded([this] { m_owner->removerDialog(*this); });  // can open the next dialog, which can fail
    const auto hold = shared_from_this();
    runCloseAnimation();
    for (const auto& callback : std::exchange(m_closeCallbacks, {})) guarded([&] { callback(*this); });
    EventDispatcher::instance().dispatcher(dialog_close, this);
}

void Dialog::runCloseAnimation() {
    if (!closeAnimation.empty() && m_csNode)
        return Layout::play(*m_csNode, closeAnimation, [this] { removeFromParent(); });
    m_animator->runAction(sequence(tween(0.12f, [this, from = getOpacity()](float t) { setOpacity(from * (1 - t)); }),
                                   call([this] { removeFromParent(); })));
}

void Dialog::onExit() {
    View::onExit();
    if (auto* order = PopDialogManager::existing(); order && isAnnouncement) order->endAnnouncement(*this);
    if (m_owner && !m_isOpen && !m_isClosing && !isVisible())
        logLine(getName() + " was never visible: the scene changed during an announcement");
    // Calls the function of DialogOwner, not of Scene, because Scene's function would resume the game.
    if (m_owner) std::exchange(m_owner, nullptr)->DialogOwner::removerDialog(*this);
}
