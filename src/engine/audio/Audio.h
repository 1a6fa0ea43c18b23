#pragma once
// What the player hears: one piece of music, and sounds that are played once. All are named in content/sounds, from
// which the build makes the files. Without Open (no window, tests) or without a sound card every call is silent; so is
// a sound that does not exist, after one line in the log.
#include <string>
#include <string_view>
#include <vector>

#include "base/Math.h"

namespace Audio {
void Open(std::string folder);
void Close();

// Replaces the music that plays.
void PlayMusic(std::string_view name, float volume = 1, bool isLooping = true);
void StopMusic(float fadeSeconds = 0);
void DuckMusic(float share);  // to this share of its volume, at once; 1 restores it

void Play(std::string_view name, float volume = 1);
void PlayInterface(std::string_view name, float volume = 1);  // never crowded out by the noise of a battle
void PlayAt(std::string_view name, Vec3 position, float volume = 1);
void PlayOneOf(const std::vector<std::string>& names, Vec3 position);  // at random; nothing for an empty list
void SetListener(Vec3 position, Quat rotation);

// 0 to 1; also applies to sounds that are playing.
enum class Group { Music, Sound, Interface, All };
void SetVolume(Group group, float volume);

void SetPaused(bool isPaused);  // music and sounds resume where they stopped
}  // namespace Audio
