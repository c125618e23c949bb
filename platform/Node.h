#pragma once

#include <memory>
#include <optional>
#include <stdexcept>
#include <string>
#include <string_view>
#include <typeinfo>
#include <utility>
#include <vector>

#include "platform/Action.h"
#include "platform/Color.h"
#include "platform/Geometry.h"
#include "platform/Timer.h"
#include "platform/Touch.h"

class Renderer;

// The speed at which a part of the screen lives: a battle at double speed, dialogs over it as ever.
struct TimeScale {
    float factor = 1;
};

// What a node inherits while it is drawn.
struct DrawState {
    Affine transform;   // from the node's own units to pixels
    float opacity = 1;  // 0 to 1
    bool gray = false;
};

// Where a node lies in its parent: the distances of its box from the parent's edges. Two opposite edges stretch it, an
// axis without any centres it.
struct Placement {
    std::optional<float> left, right, top, bottom;
    Vec shift;
};

// An element of the screen. It has a place in its parent (y upwards, rotation clockwise in degrees), a
// size, children, and, when wanted, touch handlers, actions and timers.
//
// Its parent owns it. A node that is removed lives at least until the end of the frame, so a handler may
// remove its own node; its timers and actions rest until it enters the screen again.
class Node : public std::enable_shared_from_this<Node> {
public:
    Node();
    virtual ~Node();
    Node(const Node&) = delete;
    Node& operator=(const Node&) = delete;

    // Runs once after the constructor; what needs virtual functions or shared_from_this() goes here.
    virtual void init() {}

    // --- place and look
    const std::string& getName() const { return m_name; }
    void setName(std::string name) { m_name = std::move(name); }

    Vec getPosition() const { return m_position; }
    float getPositionX() const { return m_position.x; }
    float getPositionY() const { return m_position.y; }
    void setPosition(Vec position) { m_position = position; }
    void setPosition(float x, float y) { m_position = {x, y}; }
    void setPositionX(float x) { m_position.x = x; }
    void setPositionY(float y) { m_position.y = y; }

    // The point of the node, as a share of its size, that lies on its position and that it turns about.
    Vec getAnchorPoint() const { return m_anchor; }
    void setAnchorPoint(Vec anchor) { m_anchor = anchor; }

    Size getContentSize() const { return m_size; }
    // Children that were placed by the edges follow them.
    virtual void setContentSize(Size size);

    float getScale() const { return m_scale.x; }
    float getScaleX() const { return m_scale.x; }
    float getScaleY() const { return m_scale.y; }
    void setScale(float scale) { m_scale = {scale, scale}; }
    void setScaleX(float scale) { m_scale.x = scale; }
    void setScaleY(float scale) { m_scale.y = scale; }

    float getRotation() const { return m_rotation; }
    void setRotation(float degrees) { m_rotation = degrees; }

    bool isVisible() const { return m_visible; }
    // Whether the player can see it: on the screen, and neither it nor anything around it is hidden.
    bool isShown() const;
    void setVisible(bool visible) {
        if (std::exchange(m_visible, visible) != visible) tellParent();
    }

    float getOpacity() const { return m_opacity; }  // 0 to 255
    void setOpacity(float opacity) { m_opacity = opacity; }
    // Whether children fade with the node; they do unless told otherwise.
    void setCascadeOpacityEnabled(bool enabled) { m_cascadeOpacity = enabled; }

    Color getColor() const { return m_color; }
    virtual void setColor(Color color) { m_color = color; }

    // Draws the node and its children grey. It still takes taps.
    bool isGray() const { return m_gray; }
    void setGray(bool gray) { m_gray = gray; }

    // Cuts off what lies outside the node's box, for eye and finger.
    void setClipping(bool clipping) { m_clipping = clipping; }
    bool isClipping() const { return m_clipping; }

    // Where it is drawn beside its place, while blows shake it: several add up, and nothing else sees it move.
    Vec getShake() const { return m_shake; }
    void addShake(Vec delta) { m_shake = m_shake + delta; }

    // Holds until the node is moved otherwise, and again whenever the parent's size changes.
    void setPlacement(const Placement& placement);
    // Where its placement puts it, wherever it was moved since; without a placement, where it is.
    Vec getPlacedPosition() const;

    // In the parent's units, scale and rotation included.
    Rect getBoundingBox() const;
    Affine localTransform() const;
    Affine worldTransform() const;  // to design units of the screen
    Vec convertToWorldSpace(Vec local) const { return worldTransform().apply(local); }
    Vec convertToNodeSpace(Vec world) const { return worldTransform().inverse().apply(world); }
    // From one point of the screen to another, in this node's units.
    Vec wayBetween(Vec from, Vec to) const { return convertToNodeSpace(to) - convertToNodeSpace(from); }
    Rect worldBox() const;

    // --- tree
    void addChild(std::shared_ptr<Node> child, int localZOrder = 0);
    template <class T>
    T& add(std::shared_ptr<T> child, int localZOrder = 0) {
        T& node = *child;
        addChild(std::move(child), localZOrder);
        return node;
    }
    // Without clean-up, timers and actions go on when the node is added again.
    void removeFromParent(bool cleanup = true);
    void removeAllChildren(bool cleanup = true);
    Node* getParent() const { return m_parent; }
    // In drawing order.
    const std::vector<std::shared_ptr<Node>>& getChildren() const;
    int getLocalZOrder() const { return m_zOrder; }
    void setLocalZOrder(int order);
    int getMaxLocalZOrder() const;  // among the children, at least 0

    // A child by name or by a path ("open.levelup"). Nodes without a name do not count in paths; the one that holds a
    // layout may be left out ("LoginUI.login" is "LoginUI.m_csNode.login").
    static constexpr std::string_view kLayoutName = "m_csNode";
    Node* getChildByName(std::string_view path) const;
    template <class T = Node>
    T* find(std::string_view path) const {
        return dynamic_cast<T*>(getChildByName(path));
    }
    // The same for a child that must exist; if it doesn't, the error names the layout and the child.
    template <class T = Node>
    T& need(std::string_view path) const {
        T* child = find<T>(path);
        if (!child) throwMissing(path, typeid(T));
        return *child;
    }
    // The layout that the children come from, for error texts and timelines.
    const std::string& getLayoutName() const { return m_layout; }
    void setLayoutName(std::string name) { m_layout = std::move(name); }
    // Names of the nodes from the scene down to this one, joined by dots.
    std::string getPath() const;

    // --- life
    // Whether the node is part of the running scene.
    bool isRunning() const { return m_running; }
    virtual void onEnter() {}
    virtual void onExit() {}

    // update() is called every frame while the node is on the screen.
    void scheduleUpdate(bool enabled = true);
    virtual void update(float /*dt*/) {}

    void runAction(Action action);
    void stopAllActions();
    bool hasRunningActions() const;

    void setTimer(float delay, std::function<void()> listener, std::string key = {}, int count = 1);
    void removeTimer(std::string_view key);
    void removeAllTimer();

    // The clock of this node and everything in it, in place of the parent's.
    void setTimeScale(std::shared_ptr<TimeScale> scale);

    // --- touch
    void setTouch(TouchHandler handler);
    void onTap(std::function<void()> handler);
    void removeTouch();
    const TouchHandler* getTouch() const;
    bool hasTouch() const { return getTouch() != nullptr; }
    void setTouches(TouchesHandler handler);
    const TouchesHandler* getTouches() const;
    // Within its box, the words in or below it, or what it has as its own. Those count where they are seen.
    bool isTouched(Vec world) const;
    // What hangs beside the node and belongs to it, such as a plate with its name: touched there, the node is touched.
    void addTouchArea(Node& area);
    // Scroll views take over a drag that began on one of their children: they are asked at the touch's
    // beginning whether they ever would, and once the finger has moved whether they want this one.
    virtual bool isDragTarget() const { return false; }
    virtual bool wantsDrag(const Touch&) const { return false; }
    virtual bool onWheel(float /*steps*/, bool /*isSideways*/) { return false; }

    // --- called by the frame loop
    void enterTree();
    void exitTree(bool cleanup);
    bool tick(float dt);  // false: nothing to do any more
    void visit(Renderer& renderer, const DrawState& parent);
    void setPressed(bool pressed);

protected:
    // Draws the node itself; children are drawn after it, those of negative order before.
    virtual void draw(Renderer&, const DrawState&) {}
    // A child came, went, or changed its size, order or visibility.
    virtual void onChildChanged() {}

private:
    struct Life;  // touch handlers, actions and timers: most nodes have none
    Life& life();
    void wake();
    void tellParent() {
        if (m_parent) m_parent->onChildChanged();
    }
    void sortChildren() const;
    void place();
    [[noreturn]] void throwMissing(std::string_view path, const std::type_info& type) const;
    std::string childNames() const;

    Vec m_position, m_anchor, m_scale{1, 1}, m_shake;
    Size m_size;
    float m_rotation = 0;
    float m_opacity = 255;
    float m_press = 1;  // the size under a finger
    int m_zOrder = 0;
    Color m_color;
    bool m_visible = true, m_gray = false, m_clipping = false, m_cascadeOpacity = true;
    bool m_running = false, m_ticking = false;
    mutable bool m_unsorted = false;

    Node* m_parent = nullptr;
    mutable std::vector<std::shared_ptr<Node>> m_children;
    std::unique_ptr<Life> m_life;
    std::unique_ptr<Placement> m_placement;
    std::string m_name;
    std::string m_layout;
};

// Every node is made by this: it constructs, then runs init().
template <class T, class... Args>
std::shared_ptr<T> create(Args&&... args) {
    auto node = std::make_shared<T>(std::forward<Args>(args)...);
    node->init();
    return node;
}

// Fills the screen with one colour. Its children keep their own opacity.
class ColorLayer : public Node {
public:
    explicit ColorLayer(Color color = kBlack, float opacity = 255);

protected:
    void draw(Renderer&, const DrawState&) override;
};
