#pragma once

#include <string>

// Plays music and sound effects from data/sounds by their file name. If a file is missing, this is logged once and no
// sound is played. Without a sound device, nothing is played.
namespace Audio {

// The application calls open() when it creates its window, and close() when it ends.
void open();
void close();
void update();  // called in each frame
// Called when the sound device has disappeared, for example because the sound server restarts. Closes it. From then on,
// update() tries every few seconds to open a device, and continues the music when it succeeds.
void onDeviceLost();

// Plays the music in a loop, from where it was left the last time. Other music fades out first.
void playMusic(const std::string& name);
void stopMusic();
void pauseMusic();
void resumeMusic();

// Returns a number for the functions below, or 0 if nothing is played. The number of a sound that has ended is never
// used again. `rate` is the speed: 2 plays the sound in half the time. If several callers play the same sound in one
// frame, it is played only once, unless `loop` is set.
int playEffect(const std::string& name, bool loop = false, float rate = 1);
void stopEffect(int sound);
void pauseEffect(int sound);
void resumeEffect(int sound);
bool isPlaying(int sound);  // also true while the sound is paused
void pauseAllEffects();
void resumeAllEffects();
void preload(const std::string& name);

// The player's settings. While music is off, playMusic() stores the name, and the music starts when it is switched on.
void setMusicEnabled(bool enabled);
void setEffectsEnabled(bool enabled);

// The names of the last sound and of the current music, even if they can't be heard: "Open_Ui.mp3".
const std::string& lastEffect();
const std::string& lastMusic();

}  // namespace Audio
