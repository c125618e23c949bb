#pragma once

#include <functional>
#include <memory>
#include <mutex>
#include <string>
#include <vector>

#include "platform/AppCofing.h"
#include "platform/Input.h"
#include "platform/Node.h"
#include "platform/Timer.h"

class Renderer;

// An object that isn't a node, but is updated in each frame.
class Updatable {
public:
    virtual void update(float dt) = 0;

protected:
    ~Updatable() = default;
};

class ApplicationListener {
public:
    virtual void onEnterForeground() {}
    virtual void onEnterBackground() {}
    virtual void onKeyDown(const std::string& /*key*/) {}  // for example "A", "4", "F2", "+" or "Ctrl+V"
    virtual void onKeyUp(const std::string& /*key*/) {}

protected:
    ~ApplicationListener() = default;
};

// The window, the main loop and the running scene. Each frame handles the events of the system and the network, updates
// the objects of the update list and the nodes, changes the scene or restarts the game if requested, and draws.
class Application {
public:
    struct Options {
        std::string title;
        // Size of the window, in the system's units; without a window, in pixels. With a width of 0, the window gets a
        // size that suits the screen.
        int width = 1280, height = 720;
        bool window = true;  // false: draws into memory, without a window and as fast as possible
        bool draws = true;   // without a window, false draws nothing; for tests without pictures
    };

    static Application& instance();

    // The minimum size of the window. Texts would be unreadable in a smaller one.
    static constexpr int kMinWidth = 480, kMinHeight = 270;

    // `start` starts the game, at the beginning and after each restart(). `stop` ends it after the scene has been
    // removed.
    void open(const Options& options, std::function<void()> start, std::function<void()> stop);
    void run();
    void frame(float dt, bool draws = true);
    void quit() { m_quits = true; }
    bool quits() const { return m_quits; }
    void close();

    // Changes the scene at the end of the frame: the old scene is removed, and then `factory` creates the new one. If
    // this fails, the factory of the old scene creates that scene again.
    void switchScene(std::function<std::shared_ptr<Node>()> factory);
    void restart();
    // Prevents a change of the scene while this node is on the screen. A restart is still possible.
    void holdScene(const std::shared_ptr<Node>& node) { m_holder = node; }
    // True if another scene or a restart has been requested. The connection then delivers no messages, because their
    // receivers may not exist yet.
    bool isChangingScene() const { return m_nextScene || m_restarts; }
    Node* scene() const { return m_scene.get(); }
    // The size of the window, in the system's units. In full-screen mode, this is the size that the window had before.
    Size windowSize() const { return m_windowSize; }

    // Changes the size of the window. Without a window, changes the size of the picture.
    void resize(int width, int height);

    // The visible area in design units. It has the proportions of the window and is at least 720 wide and 540 high.
    // When the window changes, the scene gets the new size, and all nodes with a placement follow.
    Size visibleSize() const { return m_visible; }
    Rect visibleRect() const { return {0, 0, m_visible.width, m_visible.height}; }
    Vec visibleCenter() const { return visibleRect().getCenterXY(); }

    // Objects whose update() runs in each frame. Adding an object twice has no effect. The list can change during an
    // update: added objects are still updated in this frame, removed ones aren't.
    void addToUpdateList(Updatable& entry);
    void removeFromUpdateList(Updatable& entry);

    void addListener(ApplicationListener& listener);
    void removeListener(ApplicationListener& listener);

    // Runs the function later, at the beginning of a frame. A restart discards functions that haven't run yet.
    // Other threads can call only this function.
    void post(std::function<void()> function);

    Timer& getTimer() { return m_timer; }
    Input& input() { return m_input; }
    Renderer* renderer() const { return m_renderer.get(); }
    void savePicture(const std::string& file);
    int64_t frameCount() const { return m_frames; }

    // --- called by nodes
    void addTicking(std::shared_ptr<Node> node);
    void keepUntilFrameEnd(std::shared_ptr<Node> node);

private:
    Application();
    ~Application() = delete;
    void pollEvents();
    void fitWindow();
    void followFocus();
    void applySceneSwitch();
    void setScene(std::shared_ptr<Node> scene);
    std::vector<std::function<void()>> takePosted();
    void draw(bool isHurried = false);

    struct Window;
    std::unique_ptr<Window> m_window;
    std::unique_ptr<Renderer> m_renderer;
    Size m_visible = AppCofing::designSize, m_windowSize;
    bool m_quits = false, m_restarts = false;
    int64_t m_frames = 0;

    std::function<void()> m_start, m_stop;
    std::shared_ptr<Node> m_scene;
    std::weak_ptr<Node> m_holder;
    // m_nextScene creates the scene that was requested, and m_sceneFactory has created the running one.
    std::function<std::shared_ptr<Node>()> m_nextScene, m_sceneFactory;

    std::vector<Updatable*> m_updates;  // null: the object was removed
    std::vector<ApplicationListener*> m_listeners;
    std::vector<std::shared_ptr<Node>> m_ticking;
    std::vector<std::shared_ptr<Node>> m_leaving;
    std::vector<std::function<void()>> m_posted;
    std::mutex m_postedLock;
    Timer m_timer;
    Input m_input;
};
