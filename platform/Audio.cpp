#include "platform/Audio.h"

#include <SDL.h>
#include <SDL_mixer.h>

#include <algorithm>
#include <array>
#include <map>
#include <memory>
#include <set>
#include <utility>

#include "platform/Clock.h"
#include "platform/Files.h"
#include "platform/Log.h"

namespace {

struct State {
    bool isOpen = false, musicOn = true, effectsOn = true;
    std::string effect, music;
    std::string heard;  // name of the music that is playing, or would be playing if its file existed
    Mix_Music* playing = nullptr;
    std::map<Mix_Chunk*, int> begun;  // sounds that were started in this frame
    // SDL_mixer uses a channel again when its sound has ended. So callers get unique numbers instead of channels.
    std::array<int, 32> sounds{};
    int lastSound = 0;
    double nextTry = 0;  // time of Clock::steady() when update() tries to open a device; 0: never
} g;

constexpr double kRetryPause = 5;  // seconds

using Effects = std::map<std::pair<std::string, float>, std::shared_ptr<Mix_Chunk>>;  // by name and speed
Effects& effects() {
    static FileCache<Effects> loaded;
    return *loaded;
}

// Where each music was left, in seconds. Otherwise, each fight would have the same first bars.
std::map<std::string, double>& positions() {
    static FileCache<std::map<std::string, double>> left;
    return *left;
}

std::string fileOf(const std::string& name) {
    std::string path = Files::find("sounds/" + Files::storedName(name));
    static FileCache<std::set<std::string>> missing;
    if (path.empty() && missing->insert(name).second) logLine("missing sound: " + name);
    return path;
}

// Returns a copy of the sound with another speed. It is converted as if it had been recorded at another sample rate.
Mix_Chunk* atRate(const Mix_Chunk& sound, float rate) {
    int frequency = 0, channels = 0;
    Uint16 format = 0;
    SDL_AudioCVT change;
    if (!Mix_QuerySpec(&frequency, &format, &channels) || rate <= 0 ||
        SDL_BuildAudioCVT(&change, format, static_cast<Uint8>(channels),
                          static_cast<int>(static_cast<float>(frequency) * rate), format, static_cast<Uint8>(channels),
                          frequency) < 0)
        return nullptr;
    change.len = static_cast<int>(sound.alen);
    change.buf = static_cast<Uint8*>(SDL_malloc(sound.alen * static_cast<size_t>(std::max(1, change.len_mult))));
    std::copy_n(sound.abuf, sound.alen, change.buf);
    change.len_cvt = change.len;
    if (change.needed) SDL_ConvertAudio(&change);
    Mix_Chunk* chunk = Mix_QuickLoad_RAW(change.buf, static_cast<Uint32>(change.len_cvt));
    chunk->allocated = 1;  // Mix_FreeChunk() also frees the samples
    return chunk;
}

Mix_Chunk* load(const std::string& name, float rate = 1) {
    const auto known = effects().find({name, rate});
    if (known != effects().end()) return known->second.get();
    if (rate != 1) {
        const Mix_Chunk* plain = load(name);
        Mix_Chunk* changed = plain ? atRate(*plain, rate) : nullptr;
        effects()[{name, rate}] = {changed, Mix_FreeChunk};
        return changed;
    }
    const std::string path = fileOf(name);
    Mix_Chunk* chunk = path.empty() ? nullptr : Mix_LoadWAV(path.c_str());
    if (!path.empty() && !chunk) logLine("can't be played: " + path);
    effects()[{name, rate}] = {chunk, Mix_FreeChunk};
    return chunk;
}

void leaveMusic() {
    if (g.playing && !g.heard.empty()) positions()[g.heard] = Mix_GetMusicPosition(g.playing);
    g.heard.clear();
}

void endMusic() {
    leaveMusic();
    if (!g.playing) return;
    Mix_HaltMusic();
    Mix_FreeMusic(std::exchange(g.playing, nullptr));
}

// Starts or stops the music according to the last request. This runs once per frame, so a scene can stop the music and
// the next scene can request the same music without an interruption. Other music fades out first.
void followMusic() {
    constexpr int kFade = 400;  // milliseconds
    const std::string wanted = g.musicOn ? g.music : "";
    if (wanted == g.heard) return;
    if (Mix_PlayingMusic() && !Mix_PausedMusic()) {
        if (Mix_FadingMusic() != MIX_FADING_OUT) Mix_FadeOutMusic(kFade);
        leaveMusic();
        return;
    }
    endMusic();
    g.heard = wanted;
    const std::string path = wanted.empty() ? "" : fileOf(wanted);
    g.playing = path.empty() ? nullptr : Mix_LoadMUS(path.c_str());
    if (!g.playing) return;
    const double position = positions()[wanted];
    Mix_FadeInMusicPos(g.playing, -1, position > 0 ? kFade : 0, position);
}

// Returns the channel that plays the sound, or -1 if it has ended. Callers must check this, because SDL_mixer treats -1
// as "all channels".
int channelOf(int sound) {
    for (size_t i = 0; g.isOpen && sound > 0 && i < g.sounds.size(); ++i) {
        if (g.sounds[i] == sound && Mix_Playing(static_cast<int>(i))) return static_cast<int>(i);
    }
    return -1;
}

// Returns the error, or an empty text.
std::string openDevice() {
    if (SDL_InitSubSystem(SDL_INIT_AUDIO) != 0) return SDL_GetError();
    if (Mix_OpenAudio(44100, MIX_DEFAULT_FORMAT, 2, 1024) != 0) {
        const std::string error = SDL_GetError();
        SDL_QuitSubSystem(SDL_INIT_AUDIO);  // otherwise the next try would use the same driver
        return error;
    }
    Mix_AllocateChannels(static_cast<int>(g.sounds.size()));
    g.isOpen = true;
    return {};
}

}  // namespace

void Audio::open() {
    if (g.isOpen) return;
    if (const std::string error = openDevice(); !error.empty()) logLine("no sound device: " + error);
}

void Audio::onDeviceLost() {
    if (!g.isOpen) return;
    logLine("the sound device has disappeared");
    close();
    g.nextTry = Clock::steady() + kRetryPause;
}

void Audio::close() {
    g.nextTry = 0;
    if (!g.isOpen) return;
    endMusic();
    Mix_HaltChannel(-1);
    effects().clear();
    Mix_CloseAudio();
    SDL_QuitSubSystem(SDL_INIT_AUDIO);
    g.isOpen = false;
}

void Audio::update() {
    if (g.nextTry > 0 && Clock::steady() >= g.nextTry)
        g.nextTry = openDevice().empty() ? 0 : Clock::steady() + kRetryPause;
    if (!g.isOpen) return;
    g.begun.clear();
    followMusic();
}

void Audio::playMusic(const std::string& name) { g.music = name; }
void Audio::stopMusic() { g.music.clear(); }
void Audio::pauseMusic() {
    if (g.playing) Mix_PauseMusic();
}
void Audio::resumeMusic() {
    if (g.playing) Mix_ResumeMusic();
}

int Audio::playEffect(const std::string& name, bool loop, float rate) {
    g.effect = name;
    Mix_Chunk* chunk = g.isOpen && g.effectsOn ? load(name, rate) : nullptr;
    if (!chunk) return 0;
    int& sound = g.begun[chunk];
    if (!loop && isPlaying(sound)) return sound;
    const int channel = Mix_PlayChannel(-1, chunk, loop ? -1 : 0);
    return sound = channel < 0 ? 0 : g.sounds[static_cast<size_t>(channel)] = ++g.lastSound;
}
void Audio::stopEffect(int sound) {
    if (const int channel = channelOf(sound); channel >= 0) Mix_HaltChannel(channel);
}
void Audio::pauseEffect(int sound) {
    if (const int channel = channelOf(sound); channel >= 0) Mix_Pause(channel);
}
void Audio::resumeEffect(int sound) {
    if (const int channel = channelOf(sound); channel >= 0) Mix_Resume(channel);
}
bool Audio::isPlaying(int sound) { return channelOf(sound) >= 0; }
void Audio::pauseAllEffects() {
    if (g.isOpen) Mix_Pause(-1);
}
void Audio::resumeAllEffects() {
    if (g.isOpen) Mix_Resume(-1);
}
void Audio::preload(const std::string& name) {
    if (g.isOpen) load(name);
}

void Audio::setMusicEnabled(bool enabled) { g.musicOn = enabled; }
void Audio::setEffectsEnabled(bool enabled) {
    g.effectsOn = enabled;
    if (!enabled && g.isOpen) Mix_HaltChannel(-1);
}

const std::string& Audio::lastEffect() { return g.effect; }
const std::string& Audio::lastMusic() { return g.music; }
