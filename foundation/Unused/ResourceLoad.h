#pragma once

#include <functional>
#include <memory>
#include <set>
#include <string>
#include <vector>

#include "Util/RunTime.h"
#include "platform/Application.h"

class Texture;

// Loads the resources for a type of scene, some of them in each frame, and releases those of the previous type.
class ResourceLoad final : public Updatable {
public:
    // Names as in code: "WarScene/jian.png" for a picture, "BuBing1" for a skeleton.
    struct Set {
        std::set<std::string> images, skeletons, sounds;
        std::set<std::string> layouts;  // all pictures of these layouts are loaded
    };
    struct Listener {
        std::function<void(float percent)> onLoading;
        std::function<void()> onFinish;
    };
    static void addSet(const std::string& sceneType, std::function<Set()> make);
    static const std::string& getLastSceneType() { return s_lastType; }
    // Loads everything at once.
    static void forceLoad(const std::string& sceneType);

    explicit ResourceLoad(std::string sceneType, Listener listener = {});
    ~ResourceLoad() { unscheduleUpdate(); }
    void scheduleUpdate() { Application::instance().addToUpdateList(*this); }
    void unscheduleUpdate() { Application::instance().removeFromUpdateList(*this); }
    void update(float dt = 0) override;
    float getPercent() const {
        return m_total == 0 ? 100 : 100 * static_cast<float>(m_loaded) / static_cast<float>(m_total);
    }

private:
    void unloadLast();
    void load(double limit);

    std::string m_sceneType;
    Listener m_listener;
    std::vector<std::function<void()>> m_steps;  // the next step is at the end
    size_t m_total = 0, m_loaded = 0;
    bool m_isFinish = false;
    std::vector<std::shared_ptr<Texture>> m_textures;  // kept until everything has been loaded

    inline static std::string s_lastType;
};
