#include "platform/Audio.h"

namespace {
std::string g_effect, g_music;
}
void Audio::open() {}
void Audio::close() {}
int Audio::playMusic(const std::string& name, bool) { return g_music = name, 0; }
void Audio::stopMusic() {}
void Audio::pauseMusic() {}
void Audio::resumeMusic() {}
int Audio::playEffect(const std::string& name, bool, float) { return g_effect = name, 0; }
void Audio::stopEffect(int) {}
void Audio::pauseEffect(int) {}
void Audio::resumeEffect(int) {}
void Audio::pauseAllEffects() {}
void Audio::resumeAllEffects() {}
void Audio::preload(const std::string&) {}
void Audio::setMusicEnabled(bool) {}
void Audio::setEffectsEnabled(bool) {}
const std::string& Audio::lastEffect() { return g_effect; }
const std::string& Audio::lastMusic() { return g_music; }
