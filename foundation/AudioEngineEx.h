#pragma once

#include <string>

#include "platform/Audio.h"

// Sounds on channels of their own, music among them: several can be heard at once, each is stopped by its number.
// Screens play their one piece of music and their effects through Audio itself.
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
