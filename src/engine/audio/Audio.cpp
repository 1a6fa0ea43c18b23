#include "engine/audio/Audio.h"

#include <SDL_mixer.h>

#include <array>
#include <cstring>
#include <map>

#include "base/Log.h"
#include "base/Random.h"
#include "base/Time.h"

namespace {
using Audio::Group;

constexpr int ChannelCount = 32;
constexpr int InterfaceChannels = 8;  // the first ones
constexpr float Farthest = 40;        // metres from the listener at which a sound has faded to nothing
// The same shot ten times a second would sound like a machine gun: sounds outside windows change pitch each time.
constexpr float Pitches[] = {1, 0.94f, 1.05f};
constexpr double ShortestPause = 0.05;  // seconds between two of the same sound: more of them would only be louder

struct Sound {
  std::vector<Mix_Chunk*> pitches;  // none: the file is missing or broken
  size_t next = 0;
  double last = -1;  // Time.real at which it began
};
struct Channel {
  Group group = Group::Sound;
  float volume = 0;
};

struct Player {
  std::string folder;
  std::map<std::string, Sound, std::less<>> sounds;
  std::array<Channel, ChannelCount> channels;
  Mix_Music* music = nullptr;
  float musicVolume = 0, musicShare = 1;
  std::array<float, 4> volumes = {1, 1, 1, 1};  // by Group
  Vec3 listener;
  Quat listenerRotation;
  bool isOpen = false;
};
Player player;

int Loudness(Group group, float volume) {
  float all = player.volumes[static_cast<int>(Group::All)] * player.volumes[static_cast<int>(group)];
  return static_cast<int>(std::lround(Clamp01(volume * all) * MIX_MAX_VOLUME));
}

std::string PathOf(std::string_view name) { return player.folder + "/" + std::string(name) + ".wav"; }

// Changes the pitch by writing another sample rate into bytes 24 to 27 of the WAV header.
Mix_Chunk* Load(std::string_view name, float pitch) {
  constexpr size_t RatePlace = 24, HeaderSize = 44;
  size_t size = 0;
  auto* file = static_cast<char*>(SDL_LoadFile(PathOf(name).c_str(), &size));
  Mix_Chunk* sound = nullptr;
  if (size > HeaderSize) {
    uint32_t rate = 0;
    std::memcpy(&rate, file + RatePlace, sizeof rate);
    rate = static_cast<uint32_t>(static_cast<float>(rate) * pitch);
    std::memcpy(file + RatePlace, &rate, sizeof rate);
    sound = Mix_LoadWAV_RW(SDL_RWFromConstMem(file, static_cast<int>(size)), 1);
  }
  SDL_free(file);
  return sound;
}

Sound& Find(std::string_view name, Group group) {
  auto found = player.sounds.find(name);
  if (found != player.sounds.end()) return found->second;
  Sound& sound = player.sounds[std::string(name)];
  for (float pitch : Pitches) {
    if (Mix_Chunk* loaded = Load(name, pitch)) sound.pitches.push_back(loaded);
    if (group == Group::Interface) break;
  }
  if (sound.pitches.empty()) Log::Warning("Cannot load the sound {}: {}", name, Mix_GetError());
  return sound;
}

void Start(std::string_view name, Group group, float volume, int angle = 0, int distance = 0) {
  if (!player.isOpen || name.empty()) return;
  Sound& sound = Find(name, group);
  if (sound.pitches.empty() || Time.real - sound.last < ShortestPause) return;
  int channel = Mix_GroupAvailable(static_cast<int>(group));
  if (channel < 0) return;
  sound.last = Time.real;
  player.channels[channel] = {group, volume};
  // Before it starts, or it would begin centred. Always: the channel's last sound may have been far away.
  Mix_SetPosition(channel, static_cast<Sint16>(angle), static_cast<Uint8>(distance));
  Mix_Volume(channel, Loudness(group, volume));
  Mix_PlayChannel(channel, sound.pitches[sound.next++ % sound.pitches.size()], 0);
}

void SetMusicVolume() { Mix_VolumeMusic(Loudness(Group::Music, player.musicVolume * player.musicShare)); }

void FreeMusic() {
  Mix_HaltMusic();  // starting the next one during a fade would block until the fade ends
  Mix_FreeMusic(player.music);
  player.music = nullptr;
}
}  // namespace

void Audio::Open(std::string folder) {
  if (player.isOpen) return;
  if (Mix_OpenAudio(44100, AUDIO_S16SYS, 2, 1024) != 0) {
    Log::Warning("Cannot open the sound output: {}", Mix_GetError());
    return;
  }
  Mix_AllocateChannels(ChannelCount);
  Mix_GroupChannels(0, InterfaceChannels - 1, static_cast<int>(Group::Interface));
  Mix_GroupChannels(InterfaceChannels, ChannelCount - 1, static_cast<int>(Group::Sound));
  player.folder = std::move(folder);
  player.isOpen = true;
}

void Audio::Close() {
  if (!player.isOpen) return;
  FreeMusic();
  Mix_HaltChannel(-1);
  for (auto& [name, sound] : player.sounds)
    for (Mix_Chunk* pitch : sound.pitches) Mix_FreeChunk(pitch);
  Mix_CloseAudio();
  player = {};
}

void Audio::PlayMusic(std::string_view name, float volume, bool isLooping) {
  if (!player.isOpen) return;
  FreeMusic();
  player.music = Mix_LoadMUS(PathOf(name).c_str());
  if (!player.music) return Log::Warning("Cannot load the music {}: {}", name, Mix_GetError());
  player.musicVolume = volume;
  SetMusicVolume();
  constexpr int FadeIn = 400;  // milliseconds: a loop does not begin in silence, and would click
  Mix_FadeInMusic(player.music, isLooping ? -1 : 1, FadeIn);
}
void Audio::StopMusic(float fadeSeconds) {
  if (player.music) Mix_FadeOutMusic(static_cast<int>(fadeSeconds * 1000));
}
void Audio::DuckMusic(float share) {
  if (!player.isOpen) return;
  player.musicShare = share;
  SetMusicVolume();
}

void Audio::Play(std::string_view name, float volume) { Start(name, Group::Sound, volume); }
void Audio::PlayInterface(std::string_view name, float volume) { Start(name, Group::Interface, volume); }

void Audio::PlayAt(std::string_view name, Vec3 position, float volume) {
  Vec3 away = player.listenerRotation.Inverse() * (position - player.listener);
  float distance = away.Length() / Farthest;
  if (distance >= 1) return;
  int angle = static_cast<int>(std::atan2(away.x, away.z) / DegreesToRadians);  // clockwise from straight ahead
  Start(name, Group::Sound, volume, (angle + 360) % 360, static_cast<int>(distance * 255));
}

void Audio::PlayOneOf(const std::vector<std::string>& names, Vec3 position) {
  if (!names.empty()) PlayAt(names[Util::Looks.Range(0, static_cast<int>(names.size()))], position);
}

void Audio::SetListener(Vec3 position, Quat rotation) {
  player.listener = position;
  player.listenerRotation = rotation;
}

void Audio::SetVolume(Group group, float volume) {
  player.volumes[static_cast<int>(group)] = volume;
  if (!player.isOpen) return;
  SetMusicVolume();
  for (int i = 0; i < ChannelCount; i++) Mix_Volume(i, Loudness(player.channels[i].group, player.channels[i].volume));
}

void Audio::SetPaused(bool isPaused) {
  if (!player.isOpen) return;
  isPaused ? Mix_PauseMusic() : Mix_ResumeMusic();
  isPaused ? Mix_Pause(-1) : Mix_Resume(-1);
}
