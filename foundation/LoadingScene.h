#pragma once

#include <memory>
#include <vector>

#include "Event/GameEvent.h"
#include "Scene.h"

// Base class of scenes that load in several steps. A cover with a progress bar hides the scene and blocks touches
// meanwhile. The scene runs the tasks one after another, at most one in each frame, and calls loadFinish() after the
// last one.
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

private:
    std::vector<std::unique_ptr<LoadingTask>> m_tasks;
    size_t m_index = 0;
    float m_waited = 0;  // for the current task, in seconds
    std::shared_ptr<Node> m_layout;
};
