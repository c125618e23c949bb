#pragma once

#include <functional>
#include <memory>
#include <optional>
#include <string>
#include <utility>
#include <vector>

#include "platform/ClickGuard.h"
#include "platform/Touch.h"

class Node;

// Delivers touches, the mouse and keys to the nodes of the running scene.
class Input {
public:
    enum class Phase {
        Began,
        Moved,
        Ended,
        Cancelled
    };

    // Stores an event until the next dispatch(), which combines movements that follow each other.
    void push(Phase phase, int id, Vec location);
    void dispatch(Node& scene);
    // True while a touch or the mouse is being handled, which means that the current code runs because of the player.
    bool isDispatching() const { return m_isDispatching; }

    // While locked, no touch can begin. lock() also cancels the current touches. The client locks touches while it
    // waits for the reply to a request.
    void lock();
    void unlock() { m_locked = false; }
    bool isLocked() const { return m_locked; }
    void cancelAll();
    // Removes the lock and forgets the last click, because the game restarts or ends.
    void reset();

    ClickGuard& clicks() { return m_clicks; }
    // True if a click at this place would be ignored now.
    bool isIgnored(Node& scene, Vec location) const;
    // Returns the place at which the player aims: that of the mouse. Empty without a mouse, and from the end of a click
    // until 1.5 s after its beginning, because what changes then is probably the result of this click.
    std::optional<Vec> getAim() const;
    // Returns the place of the mouse. Empty after it left the window, and while fingers or keys are used.
    std::optional<Vec> getMouse() const { return m_mouse; }
    // Ends the touches and the focus of a node that left the screen or lost its touch handler.
    void forget(Node& node);

    // Adds a touch handler for the whole scene. It runs before the nodes if `priority` is negative. Otherwise it runs
    // after them, unless a node has swallowed the touch.
    int addListener(TouchHandler handler, int priority);
    void removeListener(int id);

    // Scrolls the list under the mouse, or zooms the map there. A horizontal list scrolls only if no vertical list
    // there can scroll.
    void wheel(Node& scene, Vec location, float steps);

    // Keys and typed text go to the object that has the focus, usually a text input.
    class TextTarget {
    public:
        virtual void onText(const std::string& text) = 0;
        virtual void onKey(const std::string& key) = 0;  // for example "Backspace", "Return" or "Left"
        virtual void onFocusLost() = 0;
        virtual Rect textArea() const = 0;  // in design units on the screen; the input method opens its window there

    protected:
        ~TextTarget() = default;
    };
    void setFocus(TextTarget* target);
    TextTarget* focus() const { return m_focus; }
    void text(const std::string& text);
    // Returns true if no other code should handle the key. Escape first leaves a text input in which the player has
    // typed, or closes a tooltip that a click has opened. The next Escape can then close a dialog.
    bool key(const std::string& key, bool down);

private:
    struct Claim {
        std::weak_ptr<Node> node;  // empty: a listener of the scene
        int listener = 0;
        bool isDrag = false;  // a node around the touched one, which can take over the touch for a drag
        // Path and caption of a careful node. If its caption changes before the touch ends, the touch is cancelled.
        std::string button{};
    };
    struct Finger {
        Touch touch;
        std::vector<Claim> claims;
        std::vector<std::weak_ptr<Node>> all;  // nodes that receive the touches of all fingers
        bool taken = false;                    // a node has taken the touch for a drag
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

    bool began(Node& scene, int id, Vec location);  // returns false if the touch is ignored
    void moved(int id);
    void beginDrag(Finger& finger);
    void ended(int id, std::optional<Vec> lifted = {});  // without a place, the touch is cancelled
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
    ClickGuard m_clicks;
    // When the previous frame began. Clicks during a long frame are handled at its end, so a click can have happened at
    // any time since then.
    double m_lastFrame = 0;

    std::optional<Vec> m_mouse;
    std::weak_ptr<Node> m_hint;  // the node under the mouse that has a tooltip
    Vec m_hintPlace;
    double m_hintSince = 0;
    bool m_isHintClicked = false;
    std::function<void(const Touch&)> m_hintEnd;  // closes the tooltip; null while none is open
};
