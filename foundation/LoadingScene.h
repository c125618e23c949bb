#pragma once

#include <memory>
#include <vector>

#include "Event/GameEvent.h"
#include "Scene.h"

// Base class of scenes that load in several steps. A cover with a progress bar hides the scene and blocks touches
// meanwhile. The window shows the cover only after 0.8 s, because it would otherwise flash up between two scenes. The
// scene runs the tasks one after another, at most one in each frame, and calls loadFinish() after the last one. If a
// dialog opens then, for example the map of the campaign after a fight, the scene appears together with it.
class LoadingScene : public Scene {
public:
    LoadingScene();
    void onEnter() override;
    void onExit() override;
    void update(float dt) override;

    bool isLoading() const override { return m_layout != nullptr; }
    void addTask(std::unique_ptr<LoadingTask> task) { m_tasks.push_back(std::move(task)); }
    void addTask(std::function<void()> step) { addTask(std::make_unique<GameEvent>(std::move(step))); }

protected:
    // Removes the cover. Derived classes override this function to start their content.
    virtual void loadFinish();
    virtual void updateProgress();
    void showProgress(float share);  // 0 to 1
    void draw(Renderer& renderer, const DrawState& state) override;

private:
    bool isPatient() const;  // the window still shows the picture before

    std::vector<std::unique_ptr<LoadingTask>> m_tasks;
    size_t m_index = 0;
    float m_waited = 0;  // for the current task, in seconds
    double m_begin = 0;  // Clock::steady() when the scene was opened, or when it had been loaded
    std::shared_ptr<Node> m_layout;
    std::shared_ptr<Node> m_cover;  // the same layout after loading, until the first dialog has appeared
};
