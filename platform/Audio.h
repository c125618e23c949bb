#pragma once

#include <string>

// Music and sound effects by file name, from data/sounds. A missing file is silence, logged once; without a sound
// device everything is silence.
namespace Audio {

// After the window is there; and before it goes.
void open();
void close();
void update();  // once a frame

// It loops. The music before it fades out; the same music goes on playing.
void playMusic(const std::string& name);
void stopMusic();
void pauseMusic();
void resumeMusic();

// Gives the sound's number, 0 for silence. A sound that has ended can't be stopped any more, whatever plays by then.
// `rate`: 2 plays it in half the time. The same sound begins once a frame, however many ask for it.
int playEffect(const std::string& name, bool loop = false, float rate = 1);
void stopEffect(int sound);
void pauseEffect(int sound);
void resumeEffect(int sound);
bool isPlaying(int sound);  // also while it is paused
void pauseAllEffects();
void resumeAllEffects();
void preload(const std::string& name);

// The player's switches. Music that was asked for begins when it is switched on.
void setMusicEnabled(bool enabled);
void setEffectsEnabled(bool enabled);

// What was asked for last, heard or not: "Open_Ui.mp3".
const std::string& lastEffect();
const std::string& lastMusic();

}  // namespace Audio
