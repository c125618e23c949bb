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

// The speed of a part of the screen. A battle can run at double speed while the dialogs above it run at normal speed.
struct TimeScale {
    float factor = 1;
};

// The values that a node inherits from its parent while it is drawn.
struct DrawState {
    Affine transform;   // from the node's coordinates to pixels
    float opacity = 1;  // 0 to 1
    bool gray = false;
};

// The position of a node in its parent: the distances between the node's box and the parent's edges. Two opposite edges
// stretch the node. Without a horizontal edge the node is centred horizontally, without a vertical one vertically.
struct Placement {
    std::optional<float> left, right, top, bottom;
    Vec shift;
};

// An element of the screen. It has a position in its parent (y points upwards, the rotation is clockwise and in
// degrees), a size and children, and can have touch handlers, actions and timers.
//
// A node belongs to its parent. A removed node exists at least until the end of the frame, so a handler can remove its
// own node.
class Node : public std::enable_shared_from_this<Node> {
public:
    Node();
    virtual ~Node();
    Node(const Node&) = delete;
    Node& operator=(const Node&) = delete;

    // Called by create() after the constructor. Contains code that needs virtual functions or shared_from_this().
    virtual void init() {}

    // --- position and look
    const std::string& getName() const { return m_name; }
    void setName(std::string name) { m_name = std::move(name); }

    Vec getPosition() const { return m_position; }
    float getPositionX() const { return m_position.x; }
    float getPositionY() const { return m_position.y; }
    void setPosition(Vec position) { m_position = position; }
    void setPosition(float x, float y) { m_position = {x, y}; }
    void setPositionX(float x) { m_position.x = x; }
    void setPositionY(float y) { m_position.y = y; }

    // The point of the node that is at its position and that the rotation turns around: (0, 0) is the lower left
    // corner, (1, 1) the upper right one.
    Vec getAnchorPoint() const { return m_anchor; }
    void setAnchorPoint(Vec anchor) { m_anchor = anchor; }

    Size getContentSize() const { return m_size; }
    // Children with a placement move with the edges. A class that computes places itself overrides this function.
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
    // True if the node is on the screen, and neither the node nor one of its parents is hidden. Ignores opacity.
    bool isShown() const;
    void setVisible(bool visible) {
        if (std::exchange(m_visible, visible) != visible) tellParent();
    }

    float getOpacity() const { return m_opacity; }  // 0 to 255
    void setOpacity(float opacity) { m_opacity = opacity; }
    // By default, the opacity of a node also applies to its children.
    void setCascadeOpacityEnabled(bool enabled) { m_cascadeOpacity = enabled; }

    Color getColor() const { return m_color; }
    virtual void setColor(Color color) { m_color = color; }

    // Draws the node and its children in grey. The node still receives taps.
    bool isGray() const { return m_gray; }
    void setGray(bool gray) { m_gray = gray; }

    // Hides everything outside of the node's box. Touches there don't reach the children.
    void setClipping(bool clipping) { m_clipping = clipping; }
    bool isClipping() const { return m_clipping; }

    // The distance at which the node is drawn beside its position while an action shakes it. Several shakes add up. The
    // position itself doesn't change.
    Vec getShake() const { return m_shake; }
    void addShake(Vec delta) { m_shake = m_shake + delta; }

    // The position follows the parent's size. Another position, such as that of an animation, lasts until the parent's
    // size changes.
    void setPlacement(const Placement& placement);
    const Placement* getPlacement() const { return m_placement.get(); }  // null if the node has none
    // Makes the node as large as the screen, also when the size of the screen changes. Its parent must be as large as
    // the screen, too.
    void fillScreen();
    // Returns the position that the placement defines, even if the node has been moved since. Without a placement,
    // returns the current position.
    Vec getPlacedPosition() const;

    // Returns the node's box in the parent's coordinates, after scaling and rotation.
    Rect getBoundingBox() const;
    Affine localTransform() const;
    Affine worldTransform() const;  // to design units on the screen
    Vec convertToWorldSpace(Vec local) const { return worldTransform().apply(local); }
    Vec convertToNodeSpace(Vec world) const { return worldTransform().inverse().apply(world); }
    // Returns the distance between two points of the screen in this node's coordinates.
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
    // With cleanup, the removal ends all timers and actions. Without it, they continue when the node is added again.
    void removeFromParent(bool cleanup = true);
    void removeAllChildren(bool cleanup = true);
    Node* getParent() const { return m_parent; }
    // Returns the children in the order in which they are drawn.
    const std::vector<std::shared_ptr<Node>>& getChildren() const;
    int getLocalZOrder() const { return m_zOrder; }
    void setLocalZOrder(int order);
    int getMaxLocalZOrder() const;  // the highest order among the children, at least 0

    // Finds a child by its name or a path ("open.levelup"). Paths leave out nodes without a name. They can also leave
    // out the node that contains a view's layout: "LoginUI.login" finds "LoginUI.m_csNode.login".
    static constexpr std::string_view kLayoutName = "m_csNode";
    Node* getChildByName(std::string_view path) const;
    template <class T = Node>
    T* find(std::string_view path) const {
        return dynamic_cast<T*>(getChildByName(path));
    }
    // Finds a child that must exist, by its name or a path. If it doesn't exist, throws an exception that names the
    // layout and the child.
    template <class T = Node>
    T& need(std::string_view path) const {
        T* child = find<T>(path);
        if (!child) throwMissing(path, typeid(T));
        return *child;
    }
    // The layout from which the children were loaded. Error messages and Layout::play() use it.
    const std::string& getLayoutName() const { return m_layout; }
    void setLayoutName(std::string name) { m_layout = std::move(name); }
    // Returns the names of the nodes from the scene down to this one, joined by dots.
    std::string getPath() const;

    // --- lifetime
    // True if the node is part of the running scene.
    bool isRunning() const { return m_running; }
    virtual void onEnter() {}
    virtual void onExit() {}

    // While enabled, update() is called in every frame in which the node is part of the running scene, even if it is
    // hidden.
    void scheduleUpdate(bool enabled = true);
    virtual void update(float /*dt*/) {}

    void runAction(Action action);
    void stopAllActions();
    bool hasRunningActions() const;

    void setTimer(float delay, std::function<void()> listener, std::string key = {}, int count = 1);
    void removeTimer(std::string_view key);
    void removeAllTimer();

    // Sets the speed for this node and its children. It replaces the speed of the parent.
    void setTimeScale(std::shared_ptr<TimeScale> scale);

    // --- touch
    void setTouch(TouchHandler handler);
    void onTap(std::function<void()> handler);
    void removeTouch();
    const TouchHandler* getTouch() const;
    bool hasTouch() const { return getTouch() != nullptr; }
    void setTouches(TouchesHandler handler);
    const TouchesHandler* getTouches() const;
    // True if the point is on the node. If the node has a touch handler, this includes the handler's `minArea`, the
    // visible Labels among the node's children and its touch areas, even where they are outside of the node's box.
    bool isTouched(Vec world) const;
    // True for +, −, arrows and red buttons without a price: a double click on the node counts twice.
    void countEachClick() { m_countsEachClick = true; }
    virtual bool countsEachClick() const { return m_countsEachClick; }
    // A careful node ignores a slow second click that was meant for something else, see ClickGuard. All Buttons are
    // careful, except where players click quickly and a wrong click does no harm, for example on "OK" below a reward.
    void setCareful(bool careful = true) { m_isCareful = careful; }
    virtual bool isCareful() const { return m_isCareful; }
    // Adds another node whose taps count for this one, such as a plate with the name of a building.
    void addTouchArea(Node& area);
    // Scroll views take over a drag that began on one of their children. isDragTarget() is called when the touch
    // begins: true if the node may take over drags. wantsDrag() is called when the finger has moved: true if the node
    // takes over this drag.
    virtual bool isDragTarget() const { return false; }
    virtual bool wantsDrag(const Touch&) const { return false; }
    virtual bool onWheel(float /*steps*/, bool /*isSideways*/) { return false; }

    // --- called by the engine
    void enterTree();
    void exitTree(bool cleanup);
    bool tick(float dt);  // returns false if the node needs no more updates for now
    void visit(Renderer& renderer, const DrawState& parent);
    void setPressed(bool pressed);

protected:
    // Draws the node itself. Children with a negative order are drawn before the node, the others after it.
    virtual void draw(Renderer&, const DrawState&) {}
    // Called when a child was added or removed, or when its size, order or visibility changed.
    virtual void onChildChanged() {}

private:
    struct Life;  // touch handlers, actions, timers and so on; m_life is null until the node needs them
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
    float m_press = 1;  // scale while a finger presses the node
    int m_zOrder = 0;
    Color m_color;
    bool m_visible = true, m_gray = false, m_clipping = false, m_cascadeOpacity = true;
    bool m_running = false, m_ticking = false, m_countsEachClick = false, m_isCareful = false;
    mutable bool m_unsorted = false;

    Node* m_parent = nullptr;
    mutable std::vector<std::shared_ptr<Node>> m_children;
    std::unique_ptr<Life> m_life;
    std::unique_ptr<Placement> m_placement;
    std::string m_name;
    std::string m_layout;
};

// Creates a node and calls its init(). Use this for all nodes that override init().
template <class T, class... Args>
std::shared_ptr<T> create(Args&&... args) {
    auto node = std::make_shared<T>(std::forward<Args>(args)...);
    node->init();
    return node;
}

// A rectangle of one colour. By default it is as large as the screen. Its opacity doesn't apply to its children.
class ColorLayer : public Node {
public:
    explicit ColorLayer(Color color = kBlack, float opacity = 255);

protected:
    void draw(Renderer&, const DrawState&) override;
};
