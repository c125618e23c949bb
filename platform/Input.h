#pragma once

#include <functional>
#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "platform/Touch.h"

class Node;

// Brings fingers, the mouse and keys to the nodes of the running scene.
class Input {
public:
    enum class Phase {
        Began,
        Moved,
        Ended,
        Cancelled
    };

    // Collected until the next dispatch(): fingers that move in one frame are one event.
    void push(Phase phase, int id, Vec location);
    void dispatch(Node& scene);
    // Whether what runs just now answers a finger.
    bool isDispatching() const { return m_isDispatching; }

    // While locked no touch begins; those in progress are cancelled.
    void lock();
    void unlock() { m_locked = false; }
    bool isLocked() const { return m_locked; }
    void cancelAll();
    // The game begins anew: nothing holds it any more.
    void reset();

    // What the last touch tapped has been paid for or decided: its place takes no other for half a second, whatever
    // lies there by then. So the second click of a double click buys and decides nothing.
    void blockDoubleTap();
    // A place takes no touch at once, either, where something else has come to lie under the last tap.
    bool isResting(Vec point) const;
    // A node left the screen, or takes no more touches: its own end.
    void forget(Node& node);

    // Listeners of the whole scene, before (priority below 0) or after its nodes.
    int addListener(TouchHandler handler, int priority);
    void removeListener(int id);

    // The wheel scrolls what lies under the mouse: a list that runs sideways where no other takes it.
    void wheel(Node& scene, Vec location, float steps);

    // Keys and typed text go to the node that has the focus, a text input as a rule.
    class TextTarget {
    public:
        virtual void onText(const std::string& text) = 0;
        virtual void onKey(const std::string& key) = 0;  // "Backspace", "Return", "Left" ...
        virtual void onFocusLost() = 0;
        virtual Rect textArea() const = 0;  // on the screen, where the system shows what is being composed

    protected:
        ~TextTarget() = default;
    };
    void setFocus(TextTarget* target);
    TextTarget* focus() const { return m_focus; }
    void text(const std::string& text);
    // Whether the key is spent: Escape ends what is typed, or what a click tells, before it leaves any dialog.
    bool key(const std::string& key, bool down);

private:
    struct Claim {
        std::weak_ptr<Node> node;  // empty for a scene listener
        int listener = 0;
        bool isDrag = false;  // an ancestor that may take over
    };
    struct Finger {
        Touch touch;
        std::vector<Claim> claims;
        std::vector<std::weak_ptr<Node>> all;  // nodes that hear every touch
        bool taken = false;                    // by a drag
    };
    struct Listener {
        int id = 0, priority = 0;
        TouchHandler handler;
    };
    struct Event {
        Phase phase;
        int id;
        Vec location;
    };
    struct Tap;

    void began(Node& scene, int id, Vec location);
    void moved(int id);
    void beginDrag(Finger& finger);
    void ended(int id, Vec location, bool cancelled);
    bool offer(Node& node, Finger& finger);
    bool offerListeners(Finger& finger, bool before);
    void tellAll(Phase phase, const std::vector<Touch>& touches, const std::vector<std::weak_ptr<Node>>& nodes);
    void followMouse(Node& scene, bool isClicked);
    void endHint();
    const TouchHandler* handlerOf(const Claim& claim, std::shared_ptr<Node>& hold) const;

    std::vector<Event> m_events;
    std::vector<Finger> m_fingers;
    std::vector<Listener> m_listeners;
    int m_lastListener = 0;
    bool m_locked = false, m_isDispatching = false;
    TextTarget* m_focus = nullptr;
    std::shared_ptr<const Tap> m_lastTap;
    Vec m_lastTouch, m_restingPlace;
    double m_restsUntil = 0;

    std::optional<Vec> m_mouse;  // unless it has left, or a finger or the keys are used
    std::weak_ptr<Node> m_hint;  // under it
    Vec m_hintPlace;
    double m_hintSince = 0;
    bool m_isHintClicked = false;
    std::function<void(const Touch&)> m_hintEnd;  // while it is told
};
