/*
 * Replays the queued events of a frame against the scene and decides which handlers hear of them.
 * A touch that begins is checked by the click guard and then offered to listeners and nodes. Those
 * that accept become claims of a finger, and later movements and the end follow these claims
 * instead of searching the scene again. A drag can pass the finger on to a list or a map. Handlers
 * may lock input, end touches or remove nodes while they run, so the code keeps weak references,
 * copies handlers before calling them and finds fingers again by id.
 */
#include "platform/Input.h"

#include <algorithm>
#include <cmath>
#include <limits>
#include <utility>

#include "platform/Clock.h"
#include "platform/Label.h"
#include "platform/Log.h"
#include "platform/NodeTree.h"
#include "platform/ScrollView.h"

namespace {
// A distance of exactly 10 is still a tap.
constexpr float kDragDistance = 10;  // distance in design units from which a touch is a drag
// Seconds from the first mouse movement over a node until its tooltip opens. More movements don't
// restart the time.
constexpr double kHintRest = 0.3;

// Compares identity. A reference whose node is gone yields null and so matches no node.
bool lies(const std::weak_ptr<const Node>& held, const Node& node) { return held.lock().get() == &node; }

// Collects the nodes that a touch at this point would reach, the topmost first. If a node swallows the touch, nodes
// below it are left out, but not its ancestors. Returns true if a node swallows the touch.
bool collectTouched(Node& node, Vec point, std::vector<std::shared_ptr<Node>>& found) {
    // Clipping cuts off the whole subtree. Without it, the children are searched even if the point
    // is outside this node, because they can lie outside their parent.
    if (!node.isVisible() || (node.isClipping() && !node.worldBox().isContainsPoint(point))) return false;
    const auto& children = node.getChildren();
    bool isKept = false;
    // The last child is the topmost. Once a child keeps the touch, its siblings below are skipped,
    // but the node itself is still checked. So ancestors follow their descendants in `found`.
    for (auto child = children.rbegin(); !isKept && child != children.rend(); ++child)
        isKept = collectTouched(**child, point, found);
    const TouchHandler* touch = node.getTouch();
    if ((!touch && !node.getTouches()) || !node.isTouched(point)) return isKept;
    found.push_back(node.shared_from_this());
    // `touch` can't be null here: the check above lets a node without getTouches() pass only if it
    // has a handler.
    return isKept || node.getTouches() || touch->isSwallow;
}

void readCaption(const Node& node, std::string& caption) {
    if (!node.isVisible()) return;
    if (const auto* label = dynamic_cast<const Label*>(&node)) caption += label->getShownText();
    for (const auto& child : node.getChildren()) readCaption(*child, caption);
}

// Returns the path and the caption of a node. All numbers in the caption become "0", because they can change with each
// click, as in "刷新(5)".
std::string describe(const Node& node) {
    std::string caption;
    readCaption(node, caption);
    // A run of digits, commas and points shrinks to one "0": "12,480/20,000" becomes "0/0", and
    // "(9)" and "(10)" both become "(0)". Single bytes can be compared because UTF-8 has no ASCII
    // bytes inside longer characters.
    std::ranges::replace_if(caption, [](char c) { return (c >= '0' && c <= '9') || c == ',' || c == '.'; }, '0');
    const auto rest = std::ranges::unique(caption, [](char a, char b) { return a == '0' && b == '0'; });
    caption.erase(rest.begin(), rest.end());
    return node.getPath() + " " + caption;
}

// Finds what the click guard should compare: a careful node with its description, a node that
// counts each click, or just the place. The search ends at a node that swallows the touch or has
// only a TouchesHandler. A tooltip doesn't end it, so a button around the tooltip still decides.
ClickGuard::Target findTarget(Node& scene, Vec place) {
    std::vector<std::shared_ptr<Node>> touched;
    collectTouched(scene, place, touched);
    for (const auto& node : touched) {
        const TouchHandler* touch = node->getTouch();
        if (node->isCareful()) return {place, describe(*node), node->countsEachClick()};
        if (node->countsEachClick()) return {place, "", true};
        if (!touch || (touch->isSwallow && !touch->isHint)) break;
    }
    return {place};
}

// A tooltip is found even if it swallows the touch, because isHint is checked first. Another
// swallowing node or a map above hides it.
std::shared_ptr<Node> findHint(Node& scene, Vec point) {
    std::vector<std::shared_ptr<Node>> touched;
    collectTouched(scene, point, touched);
    for (const auto& node : touched) {
        const TouchHandler* touch = node->getTouch();
        if (touch && touch->isHint) return node;
        if (!touch || touch->isSwallow) break;
    }
    return nullptr;
}

// Zooms a map with the mouse wheel, by simulating two fingers.
void pinch(const TouchesHandler& map, Vec middle, float steps) {
    constexpr int kFirst = -10, kSecond = -11;
    const auto fingers = [&](float apart) {
        const Vec half{apart / 2, 0};
        return std::vector{Touch{.id = kFirst, .location = middle - half},
                           Touch{.id = kSecond, .location = middle + half}};
    };
    // Each step changes the distance by the factor 1.2 around a fixed middle: two steps move the
    // fingers from 100 to 144 apart, minus one step to about 83.
    const auto after = fingers(100 * std::pow(1.2f, steps));
    if (map.onBegan) map.onBegan(fingers(100));
    if (map.onMoved) map.onMoved(after);
    if (map.onEnded) map.onEnded(after);
}
}  // namespace

void Input::push(Phase phase, int id, Vec location) { m_events.push_back({phase, id, location}); }

void Input::dispatch(Node& scene) {
    m_isDispatching = true;
    // The destructor runs on each way out, also after an exception. Until then m_lastFrame keeps
    // the beginning of the previous frame, which began() needs for the click guard. `begin` is
    // read now, before handlers take time.
    const struct End {
        Input& input;
        double begin;
        ~End() {
            input.m_isDispatching = false;
            input.m_lastFrame = begin;
        }
    } end{*this, Clock::steady()};
    // Events that a handler pushes meanwhile wait in the emptied queue for the next dispatch().
    const std::vector<Event> events = std::exchange(m_events, {});
    bool isClicked = false, isMoved = false;
    for (const Event& event : events) {
        // Only the last event of the batch counts, so a finger that follows a mouse movement
        // leaves m_mouse empty. Without events it keeps its value.
        m_mouse.reset();
        if (event.id == Touch::kMouse && event.phase != Phase::Cancelled) m_mouse = event.location;
        isMoved |= event.id == Touch::kMouse && event.phase == Phase::Moved;
    }
    for (size_t i = 0; i < events.size();) {
        const Event& event = events[i];
        if (event.phase != Phase::Moved) {
            // A click that began() ignores doesn't open a tooltip either.
            if (event.phase == Phase::Began)
                isClicked |= began(scene, event.id, event.location) && event.id == Touch::kMouse;
            else
                ended(event.id, event.phase == Phase::Ended ? std::optional(event.location) : std::nullopt);
            ++i;
            continue;
        }
        // Combines all movements up to the next touch that begins or ends. Each finger keeps only its last position.
        std::vector<Event> last;
        // For example, finger 1 to A, finger 2 to B and finger 1 to C give two entries: finger 1
        // at C and finger 2 at B.
        for (; i < events.size() && events[i].phase == Phase::Moved; ++i) {
            const auto same = std::ranges::find(last, events[i].id, &Event::id);
            if (same == last.end())
                last.push_back(events[i]);
            else
                same->location = events[i].location;
        }
        std::vector<Touch> touches;
        std::vector<std::weak_ptr<Node>> nodes;
        for (const Event& move : last) {
            const auto finger = std::ranges::find(m_fingers, move.id, [](const Finger& f) { return f.touch.id; });
            if (finger == m_fingers.end()) continue;
            // `previous` becomes the place before the whole batch, so the difference covers all
            // combined movements.
            finger->touch.previous = std::exchange(finger->touch.location, move.location);
            touches.push_back(finger->touch);
            // These nodes get the movements of all fingers in one call, which a zoom with two
            // fingers needs.
            if (nodes.empty()) nodes = finger->all;
        }
        tellAll(Phase::Moved, touches, nodes);
        for (const Touch& touch : touches) moved(touch.id);
    }
    followMouse(scene, isClicked);
    // Must come after followMouse(), which sets infinity for a new node. The minimum then keeps
    // the time of the first movement.
    if (isMoved) m_hintSince = std::min(m_hintSince, Clock::steady());
}

std::optional<Vec> Input::getAim() const {
    return m_fingers.empty() && Clock::steady() < m_clicks.getTime() + ClickGuard::kNewButton ? std::nullopt : m_mouse;
}

// Opens the tooltip of the node under the mouse after a moment, or at once when the mouse clicks. Closes it when the
// mouse leaves. (A finger opens it by pressing the node.) If a node appears under a resting mouse, its tooltip opens
// only after the mouse has moved or clicked.
void Input::followMouse(Node& scene, bool isClicked) {
    const std::shared_ptr<Node> hint = m_mouse ? findHint(scene, *m_mouse) : nullptr;
    const Vec place = hint ? hint->worldBox().getCenterXY() : Vec{};
    // The same node counts as a new one if it has moved too far, for example with a scrolled list.
    // m_hintPlace isn't updated in between, so small shifts add up.
    if (!hint || hint != m_hint.lock() || Vec::getDistance(place, m_hintPlace) > kDragDistance) {
        endHint();
        m_hint = hint;
        m_hintPlace = place;
        m_hintSince = std::numeric_limits<double>::infinity();
        m_isHintClicked = false;
    }
    m_isHintClicked |= isClicked;
    const bool isPressed = std::ranges::any_of(m_fingers, [](const Finger& f) { return f.touch.id == Touch::kMouse; });
    // While the mouse button is held, only the click itself opens the tooltip. With m_hintSince at
    // infinity, the difference is minus infinity and the time is not reached.
    const bool isDue = isClicked || (!isPressed && Clock::steady() - m_hintSince >= kHintRest);
    if (!hint || m_hintEnd || m_locked || !isDue) return;
    const TouchHandler handler = *hint->getTouch();
    guarded([&] {
        if (handler.onBegan({.id = Touch::kMouse, .location = *m_mouse})) m_hintEnd = handler.onCancelled;
    });
}

void Input::endHint() {
    // m_hintEnd is emptied before the call, so a handler that gets back here doesn't close the
    // tooltip twice.
    if (const auto end = std::exchange(m_hintEnd, nullptr)) guarded([&] { end({.id = Touch::kMouse}); });
}

// The handler is read just before its call, because the handler of the node before may have
// removed it. A cancelled touch reaches these nodes as onEnded.
void Input::tellAll(Phase phase, const std::vector<Touch>& touches, const std::vector<std::weak_ptr<Node>>& nodes) {
    if (touches.empty()) return;
    for (const auto& weak : nodes) {
        const auto node = weak.lock();
        const TouchesHandler* touched = node ? node->getTouches() : nullptr;
        if (!touched) continue;
        const auto handler = phase == Phase::Began   ? touched->onBegan
                             : phase == Phase::Moved ? touched->onMoved
                                                     : touched->onEnded;
        if (handler) guarded([&] { handler(touches); });
    }
}

bool Input::offerListeners(Finger& finger, bool before) {
    for (const Listener& listener : std::vector(m_listeners)) {
        if ((listener.priority < 0) != before) continue;
        // A handler without onBegan accepts the touch.
        bool claimed = true;
        if (listener.handler.onBegan) guarded([&] { claimed = listener.handler.onBegan(finger.touch); });
        if (!claimed) continue;
        finger.claims.push_back({{}, listener.id, false});
        if (listener.handler.isSwallow) return true;
    }
    return false;
}

// Offers the touch to the node and its children, the topmost first. Returns true if one of them has swallowed the
// touch.
bool Input::offer(Node& node, Finger& finger) {
    if (!node.isVisible()) return false;
    if (node.isClipping() && !node.worldBox().isContainsPoint(finger.touch.location)) return false;
    // A copy, because handlers can change the children. `i` runs down through both loops: children
    // with an order of 0 or more are above the node and asked before it, those with a negative
    // order after it. This needs children sorted by their order.
    const auto children = node.getChildren();
    size_t i = children.size();
    bool swallowed = false;
    while (!swallowed && i > 0 && children[i - 1]->getLocalZOrder() >= 0) swallowed = offer(*children[--i], finger);
    const TouchHandler* touch = node.getTouch();
    if (touch && touch->isHint && finger.touch.id == Touch::kMouse) touch = nullptr;  // see followMouse()
    if (touch && !swallowed && node.isTouched(finger.touch.location)) {
        bool claimed = true;
        const TouchHandler handler = *touch;
        if (handler.onBegan) guarded([&] { claimed = handler.onBegan(finger.touch); });
        if (claimed) {
            // Described after onBegan, so a caption that this handler changes itself doesn't
            // cancel the touch.
            finger.claims.push_back({node.weak_from_this(), 0, false, node.isCareful() ? describe(node) : ""});
            if (handler.isScale) node.setPressed(true);
            swallowed = handler.isSwallow;
        }
    } else if (touch && swallowed && node.isDragTarget()) {
        // A list around the touched node can still take over the touch for a drag.
        finger.claims.push_back({node.weak_from_this(), 0, true});
        // The list learns where the touch starts, but its answer is ignored. It gets no movements
        // until beginDrag() picks its claim.
        if (touch->onBegan) guarded([&] { touch->onBegan(finger.touch); });
    }
    if (node.getTouches() && node.isTouched(finger.touch.location)) {
        finger.all.push_back(node.weak_from_this());
        swallowed = true;
    }
    while (!swallowed && i > 0) swallowed = offer(*children[--i], finger);
    return swallowed;
}

// The same check as in began(), but it records nothing and leaves out the lock.
bool Input::isIgnored(Node& scene, Vec location) const {
    return !m_clicks.counts(findTarget(scene, location), m_lastFrame);
}

bool Input::began(Node& scene, int id, Vec location) {
    if (m_locked) return m_clicks.onClickDuringRequest(location), false;
    const ClickGuard::Target target = findTarget(scene, location);
    if (!m_clicks.counts(target, m_lastFrame)) return false;
    m_clicks.onClick(target);
    setFocus(nullptr);  // if the tap is on a text input, that input takes the focus afterwards
    ended(id);          // if the end of the previous touch was lost
    Finger finger{{id, location, location, location}, {}, {}, false};
    if (!offerListeners(finger, true) && !offer(scene, finger)) offerListeners(finger, false);
    const auto all = finger.all;
    const Touch touch = finger.touch;
    if (m_locked) {  // a handler has locked touches, for example by sending a request
        // cancelAll() skips nodes that have lost their handler meanwhile, so the pressed look is
        // removed here.
        for (const Claim& claim : finger.claims) {
            if (const auto node = claim.node.lock(); node && !claim.isDrag) node->setPressed(false);
        }
    }
    // The finger is entered only now. A lock() from one of the handlers above couldn't find it,
    // which is why cancelAll() is needed again.
    m_fingers.push_back(std::move(finger));
    if (m_locked)
        cancelAll();
    else
        tellAll(Phase::Began, {touch}, all);
    return true;
}

// Returns null if the listener was removed, or if the node is gone or has no handler now. `hold`
// keeps the node alive for the caller and stays empty for a listener. The pointer can become
// invalid once a handler runs, so callers first copy the function they need.
const TouchHandler* Input::handlerOf(const Claim& claim, std::shared_ptr<Node>& hold) const {
    if (claim.listener) {
        const auto listener = std::ranges::find(m_listeners, claim.listener, &Listener::id);
        return listener == m_listeners.end() ? nullptr : &listener->handler;
    }
    hold = claim.node.lock();
    return hold ? hold->getTouch() : nullptr;
}

// Called when a finger has moved far enough for a drag. The innermost node that wants the drag takes the touch over
// from the other touch handlers. If a map is dragged, the touches of the nodes on it are cancelled.
void Input::beginDrag(Finger& finger) {
    const Touch touch = finger.touch;
    std::vector<Claim> lost;
    for (const Claim& claim : finger.claims) {
        const auto node = claim.node.lock();
        if (!node || !node->wantsDrag(touch)) continue;
        // The new claim isn't a drag claim, so it receives movements and the end. The exchange
        // replaces the list that this loop runs over, so the loop must stop here.
        lost = std::exchange(finger.claims, {Claim{claim.node, 0, false}});
        // If the node had already claimed the touch itself, it isn't told that the touch was
        // cancelled.
        std::erase_if(lost, [&](const Claim& other) { return lies(other.node, *node); });
        finger.taken = true;
        break;
    }
    for (const auto& weak : finger.all) {
        const auto map = weak.lock();
        if (!map || finger.taken) continue;
        // Moves the claims of nodes on the map to the back and returns that part. Listeners have
        // no node and keep their claims.
        const auto inside = std::ranges::stable_partition(finger.claims, [&](const Claim& claim) {
            const auto node = claim.node.lock();
            return !node || !isInside(*node, *map);
        });
        lost.insert(lost.end(), inside.begin(), inside.end());
        finger.claims.erase(inside.begin(), inside.end());
    }
    // The claims are settled before the first handler runs. A handler may end the touch, so
    // `finger` isn't used from here on.
    for (const Claim& claim : lost) {
        std::shared_ptr<Node> hold;
        const TouchHandler* handler = handlerOf(claim, hold);
        if (!handler) continue;
        if (hold && !claim.isDrag) hold->setPressed(false);
        if (const auto cancelled = handler->onCancelled) guarded([&] { cancelled(touch); });
    }
}

void Input::moved(int id) {
    const auto find = [this, id] {
        return std::ranges::find(m_fingers, id, [](const Finger& f) { return f.touch.id; });
    };
    auto finger = find();
    if (finger == m_fingers.end()) return;
    const Touch touch = finger->touch;
    // Measured from the start, not along the way. Until a node takes the drag, further movements
    // ask again, so a list that refuses at first can still take over.
    if (!finger->taken && Vec::getDistance(touch.start, touch.location) > kDragDistance) beginDrag(*finger);
    finger = find();  // a handler may have ended all touches
    if (finger == m_fingers.end()) return;
    for (const Claim& claim : std::vector(finger->claims)) {
        std::shared_ptr<Node> hold;
        const TouchHandler* handler = handlerOf(claim, hold);
        if (!handler || claim.isDrag) continue;
        if (const auto onMoved = handler->onMoved) guarded([&] { onMoved(touch); });
    }
}

void Input::ended(int id, std::optional<Vec> lifted) {
    const auto found = std::ranges::find(m_fingers, id, [](const Finger& f) { return f.touch.id; });
    if (found == m_fingers.end()) return;
    // The finger leaves the list before handlers run, so a handler that calls lock() can't end it
    // a second time.
    const Finger finger = std::move(*found);
    m_fingers.erase(found);
    Touch touch = finger.touch;
    touch.previous = touch.location;
    if (lifted) touch.location = *lifted;
    const bool isMapMoved = !finger.all.empty() && Vec::getDistance(touch.start, touch.location) > kDragDistance;
    if (finger.taken || isMapMoved)
        m_clicks.forgetPlace();
    else
        m_clicks.setPlace(touch.location);
    for (const Claim& claim : finger.claims) {
        std::shared_ptr<Node> hold;
        const TouchHandler* handler = handlerOf(claim, hold);
        if (!handler) continue;
        if (hold && !claim.isDrag) hold->setPressed(false);
        // A listener has no area to miss. A node that took the drag only has to be running, since
        // the finger may have left it. A tapped node must be shown and still under the finger.
        const bool isThere =
            !hold || (finger.taken ? hold->isRunning() : hold->isShown() && hold->isTouched(touch.location));
        // Other numbers don't matter: "(5)" turning into "(4)" is still a tap, but a new word
        // cancels it. Only claims of nodes have a button text, so `hold` is set.
        const bool isChanged = !claim.button.empty() && claim.button != describe(*hold);
        const bool isTap = lifted && !claim.isDrag && isThere && !isChanged;
        // A drag claim that wasn't picked ends with onCancelled even if the finger was lifted
        // normally.
        if (const auto end = isTap ? handler->onEnded : handler->onCancelled) guarded([&] { end(touch); });
    }
    tellAll(Phase::Ended, {touch}, finger.all);
}

void Input::lock() {
    // Set first, so that the handlers called by cancelAll() already see the lock.
    m_locked = true;
    cancelAll();
}

// Current touches, listeners and the focus stay as they are.
void Input::reset() {
    m_locked = false;
    m_clicks = {};
    m_lastFrame = 0;
}

// The loop ends because ended() removes the finger before it calls a handler.
void Input::cancelAll() {
    while (!m_fingers.empty()) ended(m_fingers.back().touch.id);
}

// Must be called while a shared_ptr still owns the node. In its destructor the weak references
// have expired, and lies() would find no claim.
void Input::forget(Node& node) {
    if (m_focus && dynamic_cast<TextTarget*>(&node) == m_focus) setFocus(nullptr);
    // The touches are collected first, because the handlers called below can change m_fingers. The
    // fingers stay, with the claims of other nodes.
    std::vector<Touch> claimed, heard;
    for (Finger& finger : m_fingers) {
        if (std::erase_if(finger.claims, [&](const Claim& claim) { return !claim.listener && lies(claim.node, node); }))
            claimed.push_back(finger.touch);
        if (std::erase_if(finger.all, [&](const auto& held) { return lies(held, node); }))
            heard.push_back(finger.touch);
    }
    for (const Touch& touch : claimed) {
        node.setPressed(false);
        const TouchHandler* handler = node.getTouch();
        if (const auto cancelled = handler ? handler->onCancelled : nullptr) guarded([&] { cancelled(touch); });
    }
    tellAll(Phase::Ended, heard, {node.weak_from_this()});
}

int Input::addListener(TouchHandler handler, int priority) {
    // Keeps the list sorted by priority; equal ones stay in the order in which they were added.
    // Ids start at 1, because 0 in a claim stands for a node.
    const auto after = std::ranges::upper_bound(m_listeners, priority, {}, &Listener::priority);
    m_listeners.insert(after, {++m_lastListener, priority, std::move(handler)});
    return m_lastListener;
}
void Input::removeListener(int id) {
    // A current touch of this listener gets no onCancelled, because handlerOf() doesn't find it
    // any more.
    std::erase_if(m_listeners, [id](const Listener& l) { return l.id == id; });
}

void Input::setFocus(TextTarget* target) {
    // The new focus is set before the old target hears of it, so its callback sees the new state.
    // The pointer isn't owned: a target must give up the focus before it is destroyed.
    if (TextTarget* old = std::exchange(m_focus, target); old && old != target) guarded([&] { old->onFocusLost(); });
}
void Input::text(const std::string& text) {
    if (m_focus) guarded([&] { m_focus->onText(text); });
}
bool Input::key(const std::string& key, bool down) {
    if (!down) return false;
    const TextTarget* before = m_focus;
    // Read before endHint(), which empties m_hintEnd. A tooltip that opened without a click closes
    // too, but Escape then still goes on to other code.
    const bool hadHint = m_hintEnd && m_isHintClicked;
    // Without a place, followMouse() finds no node, so the tooltip stays closed until the mouse is
    // used again.
    m_mouse.reset();
    endHint();
    if (m_focus) guarded([&] { m_focus->onKey(key); });
    return key == "Escape" && (hadHint || m_focus != before);
}

void Input::wheel(Node& scene, Vec location, float steps) {
    m_clicks.forgetPlace();
    std::vector<std::shared_ptr<Node>> touched;
    // While locked, the list stays empty, so nothing scrolls or zooms.
    if (!m_locked) collectTouched(scene, location, touched);
    const auto scrolls = [&](bool isSideways) {
        return std::ranges::any_of(touched, [&](const std::shared_ptr<Node>& node) {
            bool isTaken = false;
            guarded([&] { isTaken = node->onWheel(steps, isSideways); });
            return isTaken;
        });
    };
    // The second pass for horizontal lists runs only if the first found nothing. While a finger is
    // down, there is no zoom, because the simulated fingers would mix with the real touch.
    if (scrolls(false) || scrolls(true) || !m_fingers.empty()) return;
    const auto map = std::ranges::find_if(touched, &Node::getTouches);
    if (map != touched.end()) guarded([&] { pinch(*(*map)->getTouches(), location, steps); });
}
