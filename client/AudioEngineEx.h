/*
 * Forwards each call to Audio. Music is started through the same playEffect as other sounds, so
 * both are handled by id in the same way.
 */
#pragma once

#include "platform/Audio.h"

// Sounds on channels addressed by id, music among them: several can play at once.
namespace AudioEngineEx {
inline void init() { Audio::open(); }
// The caller must keep the returned id, since stopping, pausing and resuming the music need it.
inline int playBackground(const std::string& name) { return Audio::playEffect(name, true); }
inline void stopBackground(int id) { Audio::stopEffect(id); }
inline void pauseBackground(int id) { Audio::pauseEffect(id); }
inline void resumeBackground(int id) { Audio::resumeEffect(id); }
inline void preloadBackground(const std::string& name) { Audio::preload(name); }
inline int playEffect(const std::string& name) { return Audio::playEffect(name); }
inline void stopEffect(int id) { Audio::stopEffect(id); }
inline void pauseAllEffect() { Audio::pauseAllEffects(); }
inline void resumeAllEffect() { Audio::resumeAllEffects(); }
inline void preloadEffect(const std::string& name) { Audio::preload(name); }
}  // namespace AudioEngineEx
