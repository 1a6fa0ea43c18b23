#include <SDL_log.h>
#include <gtest/gtest.h>
#include <unistd.h>

#include <chrono>
#include <cstdlib>
#include <cstring>
#include <filesystem>
#include <thread>

#include "base/File.h"
#include "base/Log.h"
#include "base/Time.h"
#include "engine/World.h"
#include "engine/animation/Property.h"
#include "engine/audio/Audio.h"
#include "tests/Folders.h"

namespace {
struct Heard {
  int left = 0, right = 0;  // loudest sample of 32767
};

// The loudest samples within half a second of `play`, recorded by a sound card that writes to a file. `isEndOnly` looks
// at the second half only: the card also records sounds that `play` stops again.
template <class F>
Heard Record(F&& play, bool isEndOnly = false) {
  std::string path = testing::TempDir() + "duskward-heard" + std::to_string(getpid());
  SDL_LogSetOutputFunction([](void*, int, SDL_LogPriority, const char*) {}, nullptr);  // it warns of this driver
  setenv("SDL_AUDIODRIVER", "disk", 1);
  setenv("SDL_DISKAUDIOFILE", path.c_str(), 1);
  setenv("SDL_DISKAUDIODELAY", "1", 1);
  Audio::Open(SoundFolder);
  Time.frame++;
  play();
  constexpr size_t HalfSecond = 44100 * 4 / 2;
  const size_t played = std::filesystem::file_size(path);
  for (int i = 0; i < 1000 && std::filesystem::file_size(path) < played + HalfSecond; i++)
    std::this_thread::sleep_for(std::chrono::milliseconds(2));
  Audio::Close();
  std::string data = File::Read(path);
  File::Delete(path);
  Heard heard;
  const size_t end = std::min(data.size(), played + HalfSecond);  // the card may have gone on while this thread slept
  for (size_t i = isEndOnly ? (played + HalfSecond / 2) / 4 * 4 : 0; i + 4 <= end; i += 4) {
    int16_t sample[2];
    std::memcpy(sample, data.data() + i, 4);
    heard.left = std::max(heard.left, std::abs(sample[0]));
    heard.right = std::max(heard.right, std::abs(sample[1]));
  }
  return heard;
}
}  // namespace

TEST(Audio, SoundsAndMusicAreHeardAtTheirVolume) {
  int loud = Record([] { Audio::PlayInterface("sfx_ui_Click"); }).left;
  EXPECT_GT(loud, 5000);
  int half = Record([] {
               Audio::SetVolume(Audio::Group::Interface, 0.5f);
               Audio::PlayInterface("sfx_ui_Click");
             }).left;
  EXPECT_NEAR(half, loud / 2, loud / 20);
  EXPECT_GT(Record([] { Audio::PlayMusic("HomeBgm"); }).left, 500);
}

TEST(Audio, MutedPausedAndStoppedAudioIsSilent) {
  Audio::Play("sfx_ui_Click");  // not open: nothing happens
  EXPECT_EQ(Record([] {
              Audio::SetVolume(Audio::Group::All, 0);
              Audio::PlayMusic("HomeBgm");
              Audio::Play("sfx_ui_Click");
            }).left,
            0);
  EXPECT_EQ(Record(
                [] {
                  Audio::PlayMusic("HomeBgm");
                  Audio::StopMusic();
                  Audio::PlayAt("sfx_ui_Click", {0, 0, 50});
                },
                true)
                .left,
            0);
  EXPECT_EQ(Record(
                [] {
                  Audio::PlayMusic("HomeBgm");
                  Audio::SetPaused(true);
                },
                true)
                .left,
            0);
  EXPECT_EQ(Record([] {  // the player comes back while an advertisement still runs
              Audio::SetVolume(Audio::Group::All, 0);
              Audio::PlayMusic("HomeBgm");
              Audio::SetPaused(true);
              Audio::SetPaused(false);
            })
                .left,
            0);
  EXPECT_EQ(Record(
                [] {
                  Audio::PlayMusic("HomeBgm");
                  Audio::SetVolume(Audio::Group::Music, 0);  // the slider of the settings
                },
                true)
                .left,
            0);
  int warnings = 0;
  Log::Listener listener([&](LogLevel level, std::string_view) { warnings += level == LogLevel::Warning; });
  EXPECT_EQ(Record([] {
              for (int i = 0; i < 3; i++) Audio::Play("no such sound");
            }).left,
            0);
  EXPECT_EQ(warnings, 1);
}

TEST(Audio, MusicTakesTheLowestQuietMusicVolumeAndRecovers) {
  auto add = [](const char* name, float volume) {
    Node* node = World::Create(name);
    Property(*node->Add(*ClassOf<Component>::Find("QuietMusic")), "volume").Set(volume);
    return node;
  };
  auto hear = [&](bool isOver) {
    return Record(
               [&] {
                 Audio::PlayMusic("HomeBgm");
                 Node* quietest = add("quietest", 0.2f);
                 add("other", 0.9f);
                 if (isOver) quietest->Destroy();
               },
               true)
        .left;
  };
  const int sunken = hear(false);
  World::Reset();
  EXPECT_GT(sunken, 0);
  EXPECT_GT(hear(true), 2 * sunken);  // the music may be at another position
  World::Reset();
}

TEST(Audio, ASoundInTheWorldIsLouderOnItsSide) {
  Heard heard = Record([] {
    Audio::SetListener({10, 0, 0}, Quat::AngleAxis(180, {0, 1, 0}));  // looks back, so what lies at 0 is on its right
    Audio::PlayAt("sfx_hit_soft", {0, 0, 0});
  });
  EXPECT_GT(heard.right, 2 * heard.left);
}
