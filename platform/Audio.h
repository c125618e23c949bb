#pragma once

#include <string>

// Music and sound effects by file name, from data/sounds. A missing file is silence, logged once; without a
// sound device everything is silence.
namespace Audio {

void open();
void close();

int playMusic(const std::string& name, bool loop = true);
void stopMusic();
void pauseMusic();
void resumeMusic();

// Gives the channel, 0 for silence.
int playEffect(const std::string& name, bool loop = false, float rate = 1);
void stopEffect(int channel);
void pauseEffect(int channel);
void resumeEffect(int channel);
void pauseAllEffects();
void resumeAllEffects();
void preload(const std::string& name);

// The player's switches.
void setMusicEnabled(bool enabled);
void setEffectsEnabled(bool enabled);

// What was asked for last, for tests: "Open_Ui.mp3".
const std::string& lastEffect();
const std::string& lastMusic();

}  // namespace Audio
