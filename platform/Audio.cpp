#include "platform/Audio.h"

#include <SDL.h>
#include <SDL_mixer.h>

#include <map>
#include <set>

#include "platform/Files.h"
#include "platform/Log.h"

namespace {

struct State {
    bool isOpen = false, musicOn = true, effectsOn = true;
    std::string effect, music;
    bool musicLoops = true;
    Mix_Music* playing = nullptr;
    std::map<std::string, Mix_Chunk*> effects;
    std::set<std::string> missing;
} g;

std::string fileOf(const std::string& name) {
    std::string path = Files::find("sounds/" + name);
    if (path.empty() && g.missing.insert(name).second) logLine("no sound: " + name);
    return path;
}

Mix_Chunk* load(const std::string& name) {
    const auto known = g.effects.find(name);
    if (known != g.effects.end()) return known->second;
    const std::string path = fileOf(name);
    return g.effects[name] = path.empty() ? nullptr : Mix_LoadWAV(path.c_str());
}

void startMusic() {
    if (!g.isOpen || !g.musicOn || g.music.empty()) return;
    const std::string path = fileOf(g.music);
    g.playing = path.empty() ? nullptr : Mix_LoadMUS(path.c_str());
    if (g.playing) Mix_PlayMusic(g.playing, g.musicLoops ? -1 : 0);
}

void endMusic() {
    if (!g.playing) return;
    Mix_HaltMusic();
    Mix_FreeMusic(g.playing);
    g.playing = nullptr;
}

}  // namespace

void Audio::open() {
    if (g.isOpen || !SDL_WasInit(SDL_INIT_AUDIO)) return;
    g.isOpen = Mix_OpenAudio(44100, MIX_DEFAULT_FORMAT, 2, 1024) == 0;
    if (!g.isOpen) return logLine(std::string("no sound device: ") + Mix_GetError());
    Mix_AllocateChannels(32);
}

void Audio::close() {
    if (!g.isOpen) return;
    endMusic();
    for (const auto& [name, chunk] : g.effects) Mix_FreeChunk(chunk);
    g.effects.clear();
    Mix_CloseAudio();
    g.isOpen = false;
}

void Audio::playMusic(const std::string& name, bool loop) {
    if (name == g.music && g.playing) return;
    endMusic();
    g.music = name;
    g.musicLoops = loop;
    startMusic();
}

void Audio::stopMusic() {
    endMusic();
    g.music.clear();
}
void Audio::pauseMusic() {
    if (g.playing) Mix_PauseMusic();
}
void Audio::resumeMusic() {
    if (g.playing) Mix_ResumeMusic();
}

int Audio::playEffect(const std::string& name, bool loop) {
    g.effect = name;
    Mix_Chunk* chunk = g.isOpen && g.effectsOn ? load(name) : nullptr;
    return chunk ? Mix_PlayChannel(-1, chunk, loop ? -1 : 0) + 1 : 0;
}
// Channels count from 1; 0 is silence.
void Audio::stopEffect(int channel) {
    if (g.isOpen && channel > 0) Mix_HaltChannel(channel - 1);
}
void Audio::pauseEffect(int channel) {
    if (g.isOpen && channel > 0) Mix_Pause(channel - 1);
}
void Audio::resumeEffect(int channel) {
    if (g.isOpen && channel > 0) Mix_Resume(channel - 1);
}
void Audio::pauseAllEffects() {
    if (g.isOpen) Mix_Pause(-1);
}
void Audio::resumeAllEffects() {
    if (g.isOpen) Mix_Resume(-1);
}
void Audio::preload(const std::string& name) {
    if (g.isOpen) load(name);
}

void Audio::setMusicEnabled(bool enabled) {
    if (g.musicOn == enabled) return;
    g.musicOn = enabled;
    if (enabled)
        startMusic();
    else
        endMusic();
}

void Audio::setEffectsEnabled(bool enabled) {
    g.effectsOn = enabled;
    if (!enabled && g.isOpen) Mix_HaltChannel(-1);
}

const std::string& Audio::lastEffect() { return g.effect; }
const std::string& Audio::lastMusic() { return g.music; }
