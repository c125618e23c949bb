#pragma once

#include <memory>
#include <vector>

#include "Event/GameEvent.h"
#include "Scene.h"

// Base of every scene that builds itself in steps before the player may touch it: it covers the screen, runs one task a
// frame and calls loadFinish() after the last.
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
    // Subclasses start their content here, after the base's.
    virtual void loadFinish();
    virtual void updateProgress();
    void showProgress(float share);  // 0 to 1

private:
    std::vector<std::unique_ptr<LoadingTask>> m_tasks;
    size_t m_index = 0;
    float m_waited = 0;  // for the current task, in seconds
    std::shared_ptr<Node> m_layout;
};
