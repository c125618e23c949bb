/*
 * Runs effects and music through SDL's dummy driver, so the tests need no sound device. The
 * fixture writes a small WAV file into a temporary folder, points Files at that folder and only
 * then opens Audio. Effects are followed by the voice numbers that playEffect returns, music by
 * the state of SDL_mixer itself. Audio, the search paths and the environment are shared by the
 * whole process, so TearDown resets the effects switch and the paths.
 */
#include "platform/Audio.h"

#include <SDL2/SDL_mixer.h>
#include <gtest/gtest.h>
#include <unistd.h>

#include <cstdlib>
#include <filesystem>
#include <fstream>

#include "platform/Clock.h"
#include "platform/Files.h"

namespace fs = std::filesystem;

namespace {

// Plays a sound of one second of silence on a device without output.
class AudioTest : public testing::Test {
protected:
    void SetUp() override {
        fs::create_directories(folder / "sounds");
        // One byte per sample on one channel makes this the sample rate, the bytes per second and
        // the size of the data at once.
        constexpr uint32_t kRate = 8000;
        std::ofstream wav(folder / "sounds/Win.wav", std::ios::binary);
        // WAV fields store the lowest byte first: put(8000, 4) writes 40 1F 00 00.
        const auto put = [&wav](uint32_t value, int bytes) {
            for (int i = 0; i < bytes; ++i) wav.put(static_cast<char>(value >> (8 * i)));
        };
        // The RIFF size counts what follows it: 4 bytes for "WAVE", 24 for the format block and 8
        // for the data header make 36, plus the samples.
        wav << "RIFF", put(36 + kRate, 4), wav << "WAVEfmt ", put(16, 4), put(1, 2), put(1, 2), put(kRate, 4);
        // Samples of 8 bits are unsigned, so silence is 0x80 and not 0.
        put(kRate, 4), put(1, 2), put(8, 2), wav << "data", put(kRate, 4), wav << std::string(kRate, '\x80');
        wav.close();
        std::ofstream(folder / "NormalToRenameMap.json") << R"({"Victory.mp3": "Win.wav"})";
        Files::setSearchPaths({folder.string()});
        // Data loaded through the usual folders survives a change of search paths until the caches
        // are cleared.
        Files::clearCaches();
        // SDL reads this variable when audio starts, so it must be set before Audio::open.
        setenv("SDL_AUDIODRIVER", "dummy", 1);
        Audio::open();
    }
    void TearDown() override {
        Audio::setEffectsEnabled(true);
        Audio::close();
        Files::setSearchPaths(usual);
        Files::clearCaches();
        fs::remove_all(folder);
    }

    // Members are initialized before SetUp runs, so this still holds the original paths.
    const std::vector<std::string> usual = Files::searchPaths();
    const fs::path folder = fs::temp_directory_path() / ("warlords-sound-" + std::to_string(getpid()));
};

}  // namespace

TEST_F(AudioTest, StoppingEndedSoundDoesNotStopNextSoundOnSameChannel) {
    const int voice = Audio::playEffect("Win.wav");
    ASSERT_TRUE(Audio::isPlaying(voice));
    Audio::stopEffect(voice);
    EXPECT_FALSE(Audio::isPlaying(voice));
    const int next = Audio::playEffect("Win.wav");
    // The old number must not reach the new sound, even if both used the same mixer channel. 0
    // stands for no voice and must stop nothing either.
    Audio::stopEffect(voice);
    Audio::stopEffect(0);
    EXPECT_TRUE(Audio::isPlaying(next));
}

TEST_F(AudioTest, SoundWithHigherRateEndsEarlier) {
    // At four times the rate, one second of sound lasts about 0.25 seconds. The loop below ends
    // soon after that, while the slow one still has most of its second left.
    const int slow = Audio::playEffect("Win.wav"), quick = Audio::playEffect("Win.wav", false, 4);
    ASSERT_TRUE(Audio::isPlaying(quick));
    for (int i = 0; i < 100 && Audio::isPlaying(quick); ++i) usleep(10'000);
    EXPECT_FALSE(Audio::isPlaying(quick));
    EXPECT_TRUE(Audio::isPlaying(slow));
}

TEST_F(AudioTest, SameSoundPlaysOnlyOnceAtSameTime) {
    const int first = Audio::playEffect("Win.wav");
    for (int i = 0; i < 5; ++i) EXPECT_EQ(Audio::playEffect("Win.wav"), first);
    // Repeated requests share one voice until the next update. After it, the same file starts a
    // second voice beside the first.
    Audio::update();
    EXPECT_NE(Audio::playEffect("Win.wav"), first);
    EXPECT_TRUE(Audio::isPlaying(first));
}

TEST_F(AudioTest, MusicFadesOutUnlessNextSceneHasSameMusic) {
    fs::copy(folder / "sounds/Win.wav", folder / "sounds/Home.wav");
    const auto frames = [](int count) {
        for (int i = 0; i < count; ++i) Audio::update(), usleep(10'000);
    };
    Audio::playMusic("Home.wav");
    frames(1);
    EXPECT_TRUE(Mix_PlayingMusic());
    Audio::stopMusic();  // as when one scene ends and the next one begins
    Audio::playMusic("Home.wav");
    frames(1);
    EXPECT_EQ(Mix_FadingMusic(), MIX_NO_FADING);
    Audio::playMusic("Win.wav");
    frames(1);
    EXPECT_EQ(Mix_FadingMusic(), MIX_FADING_OUT);
    Audio::playMusic("Home.wav");  // the first music again, before it has faded out
    // Allows about two seconds for the fade. The two further frames let update start the music
    // again if the fade ended it.
    for (int i = 0; i < 200 && Mix_FadingMusic() != MIX_NO_FADING; ++i) frames(1);
    frames(2);
    EXPECT_TRUE(Mix_PlayingMusic());

    Audio::setMusicEnabled(false);
    for (int i = 0; i < 200 && Mix_PlayingMusic(); ++i) frames(1);
    EXPECT_FALSE(Mix_PlayingMusic());
    // No new playMusic is needed, because the requested music is remembered while music is off.
    Audio::setMusicEnabled(true);
    frames(1);
    EXPECT_TRUE(Mix_PlayingMusic());
}

TEST_F(AudioTest, MusicContinuesWhereItWasLeft) {
    Files::setSearchPaths(usual);  // SDL_mixer can't start a WAV file in the middle
    constexpr double kLeft = 0.4;
    const auto updateUntil = [](auto&& isReached) {
        for (int i = 0; i < 300 && !isReached(); ++i) Audio::update(), usleep(5000);
    };
    Audio::playMusic("Win.mp3");
    updateUntil([] { return Mix_GetMusicPosition(nullptr) >= kLeft; });
    Audio::stopMusic();
    // The fade must be over. Otherwise the next request could just keep the music that is still
    // playing.
    updateUntil([] { return !Mix_PlayingMusic(); });
    Audio::playMusic("Win.mp3");
    Audio::update();
    EXPECT_GE(Mix_GetMusicPosition(nullptr), kLeft);
}

TEST_F(AudioTest, MusicContinuesWhenLostSoundDeviceReturns) {
    const FrozenClock clock;
    const auto update = [] {
        // Moves the frozen clock on before the update, so that a pause between attempts to reopen
        // the device takes no real time.
        Clock::advance(60);
        Audio::update();
        return Mix_PlayingMusic() != 0;
    };
    Audio::playMusic("Win.wav");
    EXPECT_TRUE(update());
    // This driver starts, but can't open its device.
    setenv("SDL_AUDIODRIVER", "disk", 1);
    // The folder "missing" doesn't exist, so the driver can't create its output file.
    setenv("SDL_DISKAUDIOFILE", (folder / "missing/file").c_str(), 1);
    Audio::onDeviceLost();
    EXPECT_FALSE(update());
    EXPECT_FALSE(update());
    setenv("SDL_AUDIODRIVER", "dummy", 1);
    EXPECT_TRUE(update());
}

TEST_F(AudioTest, MissingSoundIsIgnoredAndRenamedSoundIsFound) {
    EXPECT_EQ(Audio::playEffect("Nothing.mp3"), 0);
    EXPECT_NE(Audio::playEffect("Victory.mp3"), 0);
    // The name that was asked for is kept, not that of the file it maps to.
    EXPECT_EQ(Audio::lastEffect(), "Victory.mp3");
    const int heard = Audio::playEffect("Win.wav", true);
    Audio::setEffectsEnabled(false);
    EXPECT_FALSE(Audio::isPlaying(heard));
    EXPECT_EQ(Audio::playEffect("Win.wav"), 0);
    // TearDown calls close once more, so closing twice must work.
    Audio::close();
    EXPECT_EQ(Audio::playEffect("Win.wav"), 0);
}
