/*
 * Implements the scene tree: where nodes lie, how they enter and leave the running tree, what they
 * do in a frame, and how they are drawn and touched. Transforms, opacity and gray pass from parent
 * to child in visit(), while boxes and touches are computed from worldTransform(). Actions,
 * timers, updates and the press effect need frames: they call wake(), which registers a running
 * node once, and tick() reports when nothing is left to do. Callbacks can change the tree at many
 * points, so loops that call them work on copies or indices.
 */
#include "platform/Node.h"

#include <algorithm>
#include <utility>

#include "platform/Application.h"
#include "platform/Label.h"
#include "platform/Log.h"
#include "platform/Renderer.h"

// Holds what only some nodes need. life() creates it at first use, so code that merely reads must
// expect m_life to be null.
struct Node::Life {
    // Shared, because tick() goes through a copy of the list: `stopped` is how stopAllActions()
    // reaches an action in that copy.
    struct Running {
        Action action;
        float time = 0;
        bool started = false, stopped = false;
    };
    std::vector<std::shared_ptr<Running>> actions;
    Timer timer;
    std::shared_ptr<TimeScale> timeScale;
    std::unique_ptr<TouchHandler> touch;
    std::unique_ptr<TouchesHandler> touches;
    std::vector<std::weak_ptr<Node>> touchAreas;
    float pressTarget = 1;
    bool updates = false;
};

Node::Node() = default;
Node::~Node() {
    // Other owners can keep a child alive longer than this node, so its pointer to the parent must
    // not dangle.
    for (const auto& child : m_children) child->m_parent = nullptr;
}

Node::Life& Node::life() {
    if (!m_life) m_life = std::make_unique<Life>();
    return *m_life;
}

// ---------------------------------------------------------------- place

Affine Node::localTransform() const {
    // The offset from the anchor to the node's origin. With size 100 x 40, anchor (0.5, 0.5),
    // scale 2 and position (200, 100), the origin lands at (200 - 50 * 2, 100 - 20 * 2) = (100,
    // 60).
    const float px = -m_anchor.x * m_size.width, py = -m_anchor.y * m_size.height;
    Affine t;
    if (m_rotation == 0) {
        t = {m_scale.x, 0, 0, m_scale.y, m_position.x + px * m_scale.x, m_position.y + py * m_scale.y};
    } else {
        const Vec cs = Vec::createByDegree(-m_rotation);
        t = {cs.x * m_scale.x, cs.y * m_scale.x, -cs.y * m_scale.y, cs.x * m_scale.y, 0, 0};
        // The offset is rotated and scaled before the position is added, so the anchor point stays
        // at m_position.
        t.tx = m_position.x + t.a * px + t.c * py;
        t.ty = m_position.y + t.b * px + t.d * py;
    }
    return t;
}

Affine Node::worldTransform() const {
    return m_parent ? m_parent->worldTransform() * localTransform() : localTransform();
}

namespace {
Rect boxOf(const Affine& t, Size size) {
    // All four corners are needed, because rotation can make any of them the outermost. The result
    // is the upright box around them.
    const Vec p[4] = {t.apply({0, 0}), t.apply({size.width, 0}), t.apply({0, size.height}),
                      t.apply({size.width, size.height})};
    const auto [x0, x1] = std::minmax({p[0].x, p[1].x, p[2].x, p[3].x});
    const auto [y0, y1] = std::minmax({p[0].y, p[1].y, p[2].y, p[3].y});
    return {x0, y0, x1 - x0, y1 - y0};
}
}  // namespace

Rect Node::getBoundingBox() const { return boxOf(localTransform(), m_size); }
Rect Node::worldBox() const { return boxOf(worldTransform(), m_size); }

bool Node::isShown() const {
    const Node* node = this;
    while (node && node->m_visible) node = node->m_parent;
    // The loop reaches null only if this node and all its ancestors are visible.
    return !node && m_running;
}

void Node::setContentSize(Size size) {
    if (std::exchange(m_size, size) == size) return;
    // A child can add or remove other children when it gets a new size.
    for (size_t i = 0; i < m_children.size(); ++i) {
        // The copied pointer keeps the child alive if it is removed while it is being placed, and
        // the index stays usable when the vector reallocates.
        const auto child = m_children[i];
        if (child->m_placement) child->place();
    }
    tellParent();
}

void Node::fillScreen() {
    const Size screen = Application::instance().visibleSize();
    setContentSize(screen);
    // Without a parent, place() does nothing, so the position is set here. With a parent, the zero
    // margins then fit the node to the parent's size.
    m_position = {m_anchor.x * screen.width, m_anchor.y * screen.height};
    setPlacement({0, 0, 0, 0, {}});
}

void Node::setPlacement(const Placement& placement) {
    m_placement = std::make_unique<Placement>(placement);
    place();
}

void Node::place() {
    if (!m_parent) return;
    const auto& [left, right, top, bottom, shift] = *m_placement;
    const Size room = m_parent->m_size;
    Size size = m_size;
    // Two opposite margins stretch the node. In a room 300 wide, margins of 10 and 20 give a width
    // of 270; in a room of 25 the result would be -5 and becomes 0.
    if (left && right) size.width = std::max(0.f, room.width - *left - *right);
    if (top && bottom) size.height = std::max(0.f, room.height - *top - *bottom);
    if (size != m_size) setContentSize(size);
    // Must follow the change of size, since the position depends on m_size.
    m_position = getPlacedPosition();
}

Vec Node::getPlacedPosition() const {
    if (!m_parent || !m_placement) return m_position;
    const auto& [left, right, top, bottom, shift] = *m_placement;
    const Size room = m_parent->m_size;
    // The left margin wins over the right one, and without either the node is centered. With room
    // 300, width 100 and a right margin of 20, x is 180; an anchor of 0.5 then gives the position
    // 230. Vertically, the bottom margin wins over the top one.
    const float x = left ? *left : right ? room.width - *right - m_size.width : (room.width - m_size.width) / 2;
    const float y = bottom ? *bottom : top ? room.height - *top - m_size.height : (room.height - m_size.height) / 2;
    return Vec{x + m_anchor.x * m_size.width, y + m_anchor.y * m_size.height} + shift;
}

// ---------------------------------------------------------------- tree

void Node::addChild(std::shared_ptr<Node> child, int localZOrder) {
    Node& node = *child;
    // A node has one parent at most. Without cleanup, its actions and timers survive the move.
    if (node.m_parent) node.removeFromParent(false);
    node.m_parent = this;
    node.m_zOrder = localZOrder;
    if (!m_children.empty() && m_children.back()->m_zOrder > localZOrder) m_unsorted = true;
    m_children.push_back(std::move(child));
    if (m_running) node.enterTree();
    onChildChanged();
}

void Node::removeFromParent(bool cleanup) {
    if (!m_parent) return;
    // Keeps the node alive when erase() drops the parent's pointer.
    const auto self = shared_from_this();
    Node& parent = *m_parent;
    // Runs while m_parent is still set, so onExit() can still use the parent.
    if (m_running) exitTree(cleanup);
    if (m_parent != &parent) return;  // onExit() has already removed the node or moved it to another parent
    m_parent = nullptr;
    std::erase(parent.m_children, self);
    Application::instance().keepUntilFrameEnd(self);
    parent.onChildChanged();
}

void Node::removeAllChildren(bool cleanup) {
    // Each removal erases from m_children, so the loop needs a copy.
    const auto children = m_children;
    for (const auto& child : children) child->removeFromParent(cleanup);
}

const std::vector<std::shared_ptr<Node>>& Node::getChildren() const {
    sortChildren();
    return m_children;
}

void Node::sortChildren() const {
    if (!m_unsorted) return;
    // Stable, so children with equal order keep the sequence in which they were added.
    std::ranges::stable_sort(m_children, {}, &Node::m_zOrder);
    m_unsorted = false;
}

void Node::setLocalZOrder(int order) {
    if (m_zOrder == order) return;
    m_zOrder = order;
    if (m_parent) m_parent->m_unsorted = true;
    tellParent();
}

int Node::getMaxLocalZOrder() const {
    // Starts at 0, so the result is 0 if there are no children or only negative orders.
    int highest = 0;
    for (const auto& child : m_children) highest = std::max(highest, child->m_zOrder);
    return highest;
}

Node* Node::getChildByName(std::string_view path) const {
    const size_t dot = path.find('.');
    const std::string_view name = path.substr(0, dot);
    for (const auto& child : m_children) {
        // Children without a name, and layout roots unless they are asked for, don't count as a
        // step of the path: the whole path is searched below them.
        if (child->m_name.empty() || (child->m_name == kLayoutName && name != kLayoutName)) {
            if (Node* found = child->getChildByName(path)) return found;
        } else if (child->m_name == name) {
            // The first child with the right name decides. For "panel.title", a "panel" without
            // "title" gives null here, even if a later sibling is also called "panel".
            return dot == std::string_view::npos ? child.get() : child->getChildByName(path.substr(dot + 1));
        }
    }
    return nullptr;
}

void Node::throwMissing(std::string_view path, const std::type_info& type) const {
    // If the child exists, its type is the problem, and the message says so instead of listing
    // names.
    const bool exists = getChildByName(path) != nullptr;
    // Finds the first part of the path that doesn't exist.
    if (const size_t dot = path.rfind('.'); !exists && dot != std::string_view::npos)
        need(path.substr(0, dot)).throwMissing(path.substr(dot + 1), type);
    const Node* owner = getChildByName(kLayoutName);
    if (!owner) owner = this;
    while (owner->m_layout.empty() && owner->m_parent) owner = owner->m_parent;
    throw std::runtime_error(
        "layout \"" + owner->m_layout + "\": child \"" + std::string(path) + "\" of \"" + m_name +
        (exists ? "\" is no " + std::string(type.name()) : "\" is missing; it has:" + childNames()));
}

std::string Node::childNames() const {
    std::string names;
    for (const auto& child : m_children) {
        const bool counts = !child->m_name.empty() && child->m_name != kLayoutName;
        // Descends through the same children that getChildByName() looks through, so the list
        // shows names with which a path can begin.
        names += counts ? " " + child->m_name : child->childNames();
    }
    return names;
}

std::string Node::getPath() const {
    std::string path = m_parent ? m_parent->getPath() : "";
    if (!m_name.empty()) path += (path.empty() ? "" : ".") + m_name;
    return path;
}

// ---------------------------------------------------------------- life

void Node::enterTree() {
    if (m_running) return;
    // Set before onEnter(), so that children added there enter at once through addChild(). The
    // loop below then finds them running and enterTree() returns.
    m_running = true;
    // Timers or actions can have been set before the node was running, when wake() ignored them.
    if (m_life) wake();
    guarded([this] { onEnter(); });
    // onEnter() can add children, which are then already running, and can also remove this node.
    const auto children = m_children;
    for (const auto& child : children) {
        if (m_running && child->m_parent == this) child->enterTree();
    }
}

void Node::exitTree(bool cleanup) {
    if (!m_running) return;
    const auto children = m_children;
    // Children leave before their parent, the reverse of entering. The copy allows onExit() to
    // change the list.
    for (const auto& child : children) child->exitTree(cleanup);
    m_running = false;
    Application::instance().input().forget(*this);
    guarded([this] { onExit(); });
    // Without cleanup, actions and timers stay as they are and continue when the node enters a
    // tree again.
    if (cleanup && m_life) {
        stopAllActions();
        m_life->timer.removeAllTimer();
        m_press = m_life->pressTarget = 1;
    }
}

void Node::wake() {
    // m_ticking prevents a second registration, which would tick the node twice per frame.
    if (m_ticking || !m_running) return;
    m_ticking = true;
    Application::instance().addTicking(shared_from_this());
}

void Node::scheduleUpdate(bool enabled) {
    life().updates = enabled;
    if (enabled) wake();
}

void Node::runAction(Action action) {
    // An action without a step is dropped here, because tick() dereferences the step unchecked.
    if (!action.step()) return;
    life().actions.push_back(std::make_shared<Life::Running>(Life::Running{std::move(action)}));
    wake();
}

void Node::stopAllActions() {
    if (!m_life) return;
    // Clearing the list isn't enough if this is called from an action: tick() still holds its copy
    // and skips only what is marked.
    for (const auto& running : m_life->actions) running->stopped = true;
    m_life->actions.clear();
    m_shake = {};
}

bool Node::hasRunningActions() const { return m_life && !m_life->actions.empty(); }

void Node::setTimer(float delay, std::function<void()> listener, std::string key, int count) {
    life().timer.setTimer(delay, std::move(listener), std::move(key), count);
    wake();
}

void Node::removeTimer(std::string_view key) {
    if (m_life) m_life->timer.removeTimer(key);
}

void Node::removeAllTimer() {
    if (m_life) m_life->timer.removeAllTimer();
}

void Node::setTimeScale(std::shared_ptr<TimeScale> scale) { life().timeScale = std::move(scale); }

// Returns whether the node needs the next frame. Each return of false also clears m_ticking, so
// that wake() can register the node again.
bool Node::tick(float dt) {
    if (!m_running || !m_life) return m_ticking = false;
    Life& life = *m_life;
    const float realTime = dt;
    // Only the nearest time scale on the way to the root applies; factors don't multiply. A node
    // with 0.5 below a parent with 2 runs at half speed.
    for (const Node* node = this; node; node = node->m_parent) {
        if (node->m_life && node->m_life->timeScale) {
            dt *= node->m_life->timeScale->factor;
            break;
        }
    }
    if (m_press != life.pressTarget) {
        // The press effect uses unscaled time. The whole way from 1 to 0.95 takes 0.06 seconds and
        // the way back 0.12: at 60 frames per second, four and eight frames.
        const float step = 0.05f * realTime / (life.pressTarget < 1 ? 0.06f : 0.12f);
        m_press = m_press > life.pressTarget ? std::max(life.pressTarget, m_press - step)
                                             : std::min(life.pressTarget, m_press + step);
    }
    if (life.updates) guarded([&] { update(dt); });
    if (!life.timer.empty()) life.timer.update(dt);

    if (!life.actions.empty()) {
        // Actions that a step starts go into life.actions, not into this copy, and so begin in the
        // next frame.
        const auto actions = life.actions;
        for (const auto& running : actions) {
            if (running->stopped) continue;
            const bool ok = guarded([&] {
                Action::Step& step = *running->action.step();
                if (!std::exchange(running->started, true)) step.start(*this);
                running->time += dt;
                const bool endless = step.duration < 0;
                // The tolerance absorbs rounding errors in the summed time. A step of duration 0
                // is over in its first tick, which also avoids dividing by zero below.
                const bool over = !endless && running->time >= step.duration - 1e-5f;
                if (over) running->stopped = true;
                // A finished step gets exactly 1, an endless one (negative duration) the elapsed
                // seconds, any other the fraction done.
                step.update(*this, over ? 1 : endless ? running->time : running->time / step.duration);
            });
            // An action that throws is removed; otherwise it could throw again in each frame.
            if (!ok) running->stopped = true;
        }
        std::erase_if(life.actions, [](const auto& running) { return running->stopped; });
        if (life.actions.empty()) m_shake = {};
    }
    // m_running is tested again because the callbacks above can have removed the node.
    if (m_running && (life.updates || !life.timer.empty() || !life.actions.empty() || m_press != life.pressTarget))
        return true;
    return m_ticking = false;
}

// ---------------------------------------------------------------- drawing

void Node::visit(Renderer& renderer, const DrawState& parent) {
    if (!m_visible) return;
    Affine place = localTransform();
    // The shake moves only the drawing; bounding boxes and touches ignore it.
    place.tx += m_shake.x;
    place.ty += m_shake.y;
    DrawState state{parent.transform * place, parent.opacity * m_opacity / 255, parent.gray || m_gray};
    // Without cascading, the children don't depend on this node's opacity and must be drawn even
    // if it is 0.
    if (state.opacity <= 0 && m_cascadeOpacity) return;
    if (m_press != 1) {
        // Keeps the center in place while the node shrinks. With width 100 and m_press 0.95 the
        // shift is 2.5, so the content spans 2.5 to 97.5.
        const Vec c{m_size.width / 2 * (1 - m_press), m_size.height / 2 * (1 - m_press)};
        state.transform = state.transform * Affine{m_press, 0, 0, m_press, c.x, c.y};
    }
    // All early returns lie above this line, so each pushClip() is matched by the popClip() at the
    // end.
    if (m_clipping) renderer.pushClip(state, {0, 0, m_size.width, m_size.height});
    if (m_children.empty()) {
        draw(renderer, state);
    } else {
        sortChildren();
        DrawState below = state;
        if (!m_cascadeOpacity) below.opacity = parent.opacity;
        size_t i = 0;
        // Children with a negative order are drawn behind the node's own content, the others in
        // front of it.
        for (; i < m_children.size() && m_children[i]->m_zOrder < 0; ++i) m_children[i]->visit(renderer, below);
        draw(renderer, state);
        for (; i < m_children.size(); ++i) m_children[i]->visit(renderer, below);
    }
    if (m_clipping) renderer.popClip();
}

ColorLayer::ColorLayer(Color color, float opacity) {
    setColor(color);
    setOpacity(opacity);
    // The layer's opacity applies to its color only, not to nodes placed on it.
    setCascadeOpacityEnabled(false);
    setContentSize(Application::instance().visibleSize());
}

void ColorLayer::draw(Renderer& renderer, const DrawState& state) {
    const Size size = getContentSize();
    renderer.fillRect(state, {0, 0, size.width, size.height}, getColor());
}

// ---------------------------------------------------------------- touch

void Node::setTouch(TouchHandler handler) { life().touch = std::make_unique<TouchHandler>(std::move(handler)); }
// Uses the node's single touch handler, so it replaces one set earlier, and a later setTouch()
// replaces it.
void Node::onTap(std::function<void()> handler) {
    setTouch({.onEnded = [handler = std::move(handler)](const Touch&) { handler(); }});
}
void Node::removeTouch() {
    if (!getTouch()) return;
    Application::instance().input().forget(*this);
    m_life->touch.reset();
}
const TouchHandler* Node::getTouch() const { return m_life ? m_life->touch.get() : nullptr; }
void Node::setTouches(TouchesHandler handler) { life().touches = std::make_unique<TouchesHandler>(std::move(handler)); }
const TouchesHandler* Node::getTouches() const { return m_life ? m_life->touches.get() : nullptr; }

void Node::addTouchArea(Node& area) {
    // Drops areas that no longer exist, and this area if it is already known, so adding it twice
    // leaves one entry.
    std::erase_if(life().touchAreas, [&area](const auto& known) {
        const auto node = known.lock();
        return !node || node.get() == &area;
    });
    life().touchAreas.push_back(area.weak_from_this());
}

namespace {
// `min` is the smallest area that can be touched. A smaller node also reacts around its edges.
bool covers(const Node& node, Vec world, Vec min) {
    const Size size = node.getContentSize();
    Rect box{0, 0, size.width, size.height};
    const Affine t = node.worldTransform();
    // `min` is in world units and is converted with the scale of each axis. With min.x 80 and
    // scale 0.5, 160 local units are needed; a node 100 wide lacks 60. A scale of 0 would make the
    // division and the inverse impossible.
    const float sx = std::hypot(t.a, t.b), sy = std::hypot(t.c, t.d);
    if (sx <= 0 || sy <= 0) return false;
    box.centerExtend(std::max(0.f, min.x / sx - size.width), std::max(0.f, min.y / sy - size.height));
    return box.isContainsPoint(t.inverse().apply(world));
}

bool isCutOff(const Node& node, Vec world) {
    // Looks for an ancestor that clips and whose world box doesn't contain the point.
    const Node* at = node.getParent();
    while (at && !(at->isClipping() && !at->worldBox().isContainsPoint(world))) at = at->getParent();
    return at != nullptr;
}
}  // namespace

bool Node::isTouched(Vec world) const {
    const TouchHandler* touch = getTouch();
    // Only the node itself gets the enlarged area. Labels and added areas, which can stick out of
    // its box, must be hit exactly, be shown and not be clipped away.
    if (covers(*this, world, touch ? touch->minArea : Vec())) return true;
    if (!touch) return false;
    const auto isPart = [world](const Node* part) {
        return part && part->isShown() && covers(*part, world, {}) && !isCutOff(*part, world);
    };
    return std::ranges::any_of(m_children, [&](const auto& child) { return isPart(dynamic_cast<Label*>(&*child)); }) ||
           std::ranges::any_of(m_life->touchAreas, [&](const auto& area) { return isPart(area.lock().get()); });
}

void Node::setPressed(bool pressed) {
    // Sets only the target; tick() moves m_press toward it over the next frames.
    life().pressTarget = pressed ? 0.95f : 1;
    wake();
}
