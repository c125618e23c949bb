#pragma once

#include <string>

#include "platform/Audio.h"

// Plays sounds and music, several at once. The play functions return a number with which a sound can be stopped or
// paused. For the background music of a screen, use Audio::playMusic().
class AudioEngineEx {
public:
    static void init() { Audio::open(); }
    static int playBackground(const std::string& name) { return Audio::playEffect(name, true); }
    static void stopBackground(int id) { Audio::stopEffect(id); }
    static void pauseBackground(int id) { Audio::pauseEffect(id); }
    static void resumeBackground(int id) { Audio::resumeEffect(id); }
    static void preloadBackground(const std::string& name) { Audio::preload(name); }

    static int playEffect(const std::string& name, float rate = 1) { return Audio::playEffect(name, false, rate); }
    static void stopEffect(int id) { Audio::stopEffect(id); }
    static void pauseAllEffect() { Audio::pauseAllEffects(); }
    static void resumeAllEffect() { Audio::resumeAllEffects(); }
    static void preloadEffect(const std::string& name) { Audio::preload(name); }
};
