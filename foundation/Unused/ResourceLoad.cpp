/*
 * Turns the resource names of a scene type into a stack of small steps and runs them within a time
 * limit per frame. The constructor asks setOf() for the names and queues the steps; update() calls
 * load() until the stack is empty, reports progress, and at the end records the type, unschedules
 * itself and calls onFinish. The recorded type decides whether the next loader releases old
 * resources before its first step. forceLoad() runs the steps without a schedule or listener.
 */
#include "Unused/ResourceLoad.h"

#include <map>

#include "LogError.h"
#include "platform/Application.h"
#include "platform/Art.h"
#include "platform/Audio.h"
#include "platform/Layout.h"
#include "platform/Log.h"
#include "platform/Renderer.h"
#include "platform/Skeleton.h"
#include "platform/Sprite.h"
#include "platform/Texture.h"
#include "platform/Theme.h"

namespace {

constexpr const char* kCommon = "Common";  // part of every set

std::map<std::string, std::function<ResourceLoad::Set()>>& sets() {
    static std::map<std::string, std::function<ResourceLoad::Set()>> all{
        {kCommon, [] { return ResourceLoad::Set(); }},
        {"GameScene", [] { return ResourceLoad::Set(); }},
        {"MenuScene", [] { return ResourceLoad::Set(); }}};
    return all;
}

ResourceLoad::Set setOf(const std::string& sceneType) {
    const auto found = sets().find(sceneType);
    if (found == sets().end()) {
        logError("not found resource:" + sceneType);
        return {};
    }
    // merge() leaves duplicates behind in `common`, so a name in both sets is loaded once. The
    // pictures are collected afterwards, when the common layouts are included.
    ResourceLoad::Set set = found->second(), common = sets()[kCommon]();
    set.images.merge(common.images);
    set.skeletons.merge(common.skeletons);
    set.sounds.merge(common.sounds);
    set.layouts.merge(common.layouts);
    for (const std::string& layout : set.layouts) {
        for (const std::string& image : Layout::images(layout)) set.images.insert(image);
    }
    return set;
}

}  // namespace

void ResourceLoad::addSet(const std::string& sceneType, std::function<Set()> make) {
    sets()[sceneType] = std::move(make);
}

ResourceLoad::ResourceLoad(std::string sceneType, Listener listener)
    : m_sceneType(std::move(sceneType)), m_listener(std::move(listener)) {
    const Set set = setOf(m_sceneType);
    for (const std::string& sound : set.sounds) m_steps.push_back([sound] { Audio::preload(sound); });
    for (const std::string& name : set.skeletons) m_steps.push_back([name] { Skeleton loaded(name); });
    for (const std::string& image : set.images)
        m_steps.push_back([this, image] {
            const auto texture = m_textures.emplace_back(pictureOf(image));
            Renderer* renderer = Application::instance().renderer();
            if (texture && renderer) renderer->load(*texture);
        });
    m_total = m_steps.size();
}

void ResourceLoad::unloadLast() {
    // The type is empty until a load through update() has finished. If the same type comes again,
    // its resources stay.
    if (s_lastType.empty() || s_lastType == m_sceneType) return;
    Skeleton::clearCache();
    Art::removeUnused();
    Theme::removeUnused();
    TextureCache::removeUnused({"Images/BulletStreak.png", "Images/BulletStreak2.png", "Images/BulletStreak3.png"});
}

void ResourceLoad::load(double limit) {
    const RunTime time;
    // Only the first call unloads, and a negative limit, as in forceLoad(), skips this.
    if (m_loaded == 0 && limit >= 0) unloadLast();
    // Loads at least one resource per frame, even if unloading has taken too long.
    while (!m_steps.empty()) {
        // Steps are taken from the end, so pictures come first, then skeletons, then sounds.
        const auto step = std::move(m_steps.back());
        m_steps.pop_back();
        ++m_loaded;
        step();
        if (time.isTimeOut(limit)) break;
    }
    m_isFinish = m_steps.empty();
}

void ResourceLoad::update(float) {
    constexpr double kMillisecondsAFrame = 30;
    if (m_isFinish) return;
    load(kMillisecondsAFrame);
    if (m_listener.onLoading) m_listener.onLoading(getPercent());
    if (!m_isFinish) return;
    // Set before onFinish is called, so that the callback already sees the new type.
    s_lastType = m_sceneType;
    unscheduleUpdate();
    m_textures.clear();
    if (m_listener.onFinish) m_listener.onFinish();
}

void ResourceLoad::forceLoad(const std::string& sceneType) {
    const RunTime time;
    ResourceLoad(sceneType).load(-1);
    logLine("load " + sceneType + ": " + std::to_string(time.getMilliseconds()) + " ms");
}
