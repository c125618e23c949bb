#pragma once

#include <functional>
#include <memory>
#include <string>
#include <vector>

#include "platform/AppCofing.h"
#include "platform/Input.h"
#include "platform/Node.h"
#include "platform/Timer.h"

class Renderer;

// Something that is updated every frame without being a node.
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
    virtual void onKeyDown(const std::string& /*key*/) {}  // "A", "4", "F2", "+", "Ctrl+V"
    virtual void onKeyUp(const std::string& /*key*/) {}

protected:
    ~ApplicationListener() = default;
};

// The window, the frame loop and the running scene. One frame: events of the system and the network, the
// update list, the nodes, a scene switch or restart if one was asked for, drawing.
class Application {
public:
    struct Options {
        std::string title;
        int width = 1280, height = 720;  // in pixels
        bool window = true;              // without one the client draws into memory, as fast as it can
        bool draws = true;               // tests of logic draw nothing
    };

    static Application& instance();

    // Below it, in pixels, nothing could be read.
    static constexpr int kMinWidth = 480, kMinHeight = 270;

    // `start` makes the whole game: it runs at the beginning and after every restart().
    // `stop` takes it down again.
    void open(const Options& options, std::function<void()> start, std::function<void()> stop);
    void run();
    void frame(float dt, bool draws = true);
    void quit() { m_quits = true; }
    bool quits() const { return m_quits; }
    void close();

    // Applied between frames: the running scene leaves, then the factory makes the new one. If that fails, the scene of
    // before is made anew.
    void switchScene(std::function<std::shared_ptr<Node>()> factory);
    void restart();
    // As long as the node is on the screen, no other scene takes its place. A restart does.
    void holdScene(const std::shared_ptr<Node>& node) { m_holder = node; }
    // Until the next frame: whoever a message is meant for may not be there yet.
    bool isChangingScene() const { return m_nextScene || m_restarts; }
    Node* scene() const { return m_scene.get(); }
    // Of the window, in the system's units; while it fills the screen, that to which it returns.
    Size windowSize() const { return m_windowSize; }

    // The visible area in design units: its height is always the same, its width follows the window.
    Size visibleSize() const { return m_visible; }
    Rect visibleRect() const { return {0, 0, m_visible.width, m_visible.height}; }
    Vec visibleCenter() const { return visibleRect().getCenterXY(); }

    // An object is on the list once. Changes during a pass are allowed: what is added is still updated in
    // it, what is removed is not.
    void addToUpdateList(Updatable& entry);
    void removeFromUpdateList(Updatable& entry);

    void addListener(ApplicationListener& listener);
    void removeListener(ApplicationListener& listener);

    // Runs the function between two frames, on the one thread of the game. Functions posted before a restart
    // are dropped by it.
    void post(std::function<void()> function);

    Timer& getTimer() { return m_timer; }
    Input& input() { return m_input; }
    Renderer* renderer() const { return m_renderer.get(); }
    void savePicture(const std::string& file);
    int64_t frameCount() const { return m_frames; }

    // --- used by nodes
    void addTicking(std::shared_ptr<Node> node);
    void keepUntilFrameEnd(std::shared_ptr<Node> node);

private:
    Application();
    ~Application();
    void pollEvents();
    void followFocus();
    void applySceneSwitch();
    void setScene(std::shared_ptr<Node> scene);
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
    std::function<std::shared_ptr<Node>()> m_nextScene, m_sceneFactory;  // the latter made the running one

    std::vector<Updatable*> m_updates;  // null: removed during the pass
    std::vector<ApplicationListener*> m_listeners;
    std::vector<std::shared_ptr<Node>> m_ticking;
    std::vector<std::shared_ptr<Node>> m_leaving;
    std::vector<std::function<void()>> m_posted;
    Timer m_timer;
    Input m_input;
};
