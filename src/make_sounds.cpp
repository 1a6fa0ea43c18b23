// A small synthesizer. Turns the notes in content/sounds into the sounds of the game. Part of the build:
//   make_sounds SOURCE_FOLDER TARGET_FOLDER
//
//   voice Bell partials=[1, 2.8, 5.4] strengths=[1, 0.4, 0.2] decay=0.8     what one note sounds like
//   sound sfx_player_gold beat=0.07 loudness=0.4                            the notes below it, one a beat
//     Bell E6 - B6+E7 .      `-` holds the last note, `.` is silence, + joins notes into a chord
//     Bell ...               a voice that is named again goes on where it stopped
//
// In a loop, a voice with fewer notes than the others begins again.
#include <algorithm>
#include <cmath>
#include <cstdio>
#include <cstring>
#include <map>
#include <numbers>

#include "base/ContentLines.h"
#include "base/File.h"
#include "base/Format.h"
#include "base/Random.h"
#include "base/Record.h"

namespace {
constexpr int Rate = 32000;  // samples a second
constexpr float FullTurn = 2 * std::numbers::pi_v<float>;

struct Voice {
  std::vector<float> partials = {1};   // tones that sound together, as multiples of the note's pitch
  std::vector<float> strengths = {1};  // of each of them
  float breath = 0;                    // strength of noise around the pitch
  float attack = 0.004f;               // seconds until full strength
  float decay = 0.5f;                  // seconds in which it fades to a thousandth
  float hold = 0;                      // share of it that does not fade before the note ends
  float slide = 0;                     // half tones by which the pitch has moved after `decay`
  float tremble = 0;                   // half tones up and down, five times a second
  float side = 0;                      // -1 from the left, 1 from the right
  float volume = 1;
  RECORD(Voice, partials, strengths, breath, attack, decay, hold, slide, tremble, side, volume)
};

struct Sound {
  float beat = 0.1f;      // seconds
  float loudness = 0.5f;  // peak level; 1 is the maximum
  float echo = 0.15f;     // reverb strength
  bool loop = false;      // restarts on the beat, while the last notes fade out
  RECORD(Sound, beat, loudness, echo, loop)
};

struct Note {
  const Voice* voice;
  float pitch;  // Hz
  int beat, beats;
};
struct Score {
  std::string name;
  Sound sound;
  std::vector<Note> notes;
  std::map<const Voice*, int> ends;  // where each voice goes on
};

// The samples of one channel. Loops are ring buffers: a note that passes the end continues at the start.
using Samples = std::vector<float>;

// "A4" is 440 Hz, "Bb3" and "C#5" lie between the white keys.
float Pitch(std::string_view note) {
  constexpr int WhiteKeys[] = {9, 11, 0, 2, 4, 5, 7};  // A to G, in half tones above C
  if (note.size() < 2 || note[0] < 'A' || note[0] > 'G')
    throw std::invalid_argument(FormatText("'{0}' is not a note such as A4, Bb3 or C#5", note));
  int key = WhiteKeys[note[0] - 'A'] + (note[1] == '#') - (note[1] == 'b');
  return 440 * std::exp2(static_cast<float>(key + 12 * (note.back() - '0') - 57) / 12);
}

float Faded(float seconds, float decay) { return std::exp(-6.9f * std::max(0.f, seconds) / decay); }

// Noise that hisses around a pitch: a band-pass filter.
class Breath {
 public:
  explicit Breath(uint64_t seed) : noise(seed) {}
  float Next(float pitch) {
    const float width = 2 * std::sin(FullTurn / 2 * std::min(pitch, Rate / 6.f) / Rate);
    low += width * band;
    band += width * (noise.Range(-1.f, 1.f) - low - 0.7f * band);
    return band;
  }

 private:
  RandomGenerator noise;
  float low = 0, band = 0;  // parts of the noise below the pitch and around it
};

void AddNote(const Note& note, const Sound& sound, Samples (&to)[2]) {
  const Voice& voice = *note.voice;
  const float length = sound.beat * static_cast<float>(note.beats);
  const size_t begin = static_cast<size_t>(sound.beat * static_cast<float>(note.beat) * Rate);
  const size_t count = static_cast<size_t>(((voice.hold > 0 ? length : 0) + voice.decay + voice.attack) * Rate);
  const size_t end = to[0].size();
  std::vector<float> phases(voice.partials.size());
  Breath breath(begin + 1);
  float pitch = note.pitch;
  for (size_t i = 0; i < count && (sound.loop || begin + i < end); i++) {
    const float t = static_cast<float>(i) / Rate;
    if (i % 32 == 0)  // every millisecond
      pitch =
          note.pitch *
          std::exp2((voice.slide * std::min(1.f, t / voice.decay) + voice.tremble * std::sin(FullTurn * 5 * t)) / 12);
    float value = 0, held = 0;
    for (size_t p = 0; p < phases.size(); p++) {  // higher ones fade sooner
      phases[p] = std::fmod(phases[p] + FullTurn * pitch * voice.partials[p] / Rate, FullTurn);
      const float tone = voice.strengths[p] * std::sin(phases[p]);
      value += tone * Faded(t, voice.decay / std::sqrt(voice.partials[p]));
      held += tone;
    }
    if (voice.hold > 0) value = value * (1 - voice.hold) + held * voice.hold * Faded(t - length, voice.decay);
    value += voice.breath * breath.Next(pitch) * Faded(t, voice.decay);
    for (size_t side = 0; side < 2; side++)
      to[side][(begin + i) % end] +=
          value * (1 + voice.side * (side ? 0.5f : -0.5f)) * voice.volume * std::min(1.f, t / voice.attack);
  }
}

// The reverb of a small room: four comb filters, then two all-pass filters. A loop runs twice, so that its end rings on
// at its start.
void AddEcho(Samples& samples, const Sound& sound, size_t spread) {
  struct Line {
    Samples past;
    size_t place = 0;
    float feedback;
    float Comb(float in) {
      float out = past[place];
      past[place] = in + out * feedback;
      if (++place == past.size()) place = 0;
      return out;
    }
    float AllPass(float in) { return Comb(in) - in * feedback; }
  };
  auto line = [&](size_t length, float feedback) { return Line{Samples(length + spread), 0, feedback}; };
  Line combs[] = {line(1017, 0.8f), line(1093, 0.79f), line(1187, 0.78f), line(1301, 0.77f)};
  Line passes[] = {line(403, 0.5f), line(160, 0.5f)};
  Samples wet(samples.size());
  for (int round = 0; round <= sound.loop; round++)
    for (size_t i = 0; i < samples.size(); i++) {
      float value = 0;
      for (Line& comb : combs) value += comb.Comb(samples[i]) / 4;
      for (Line& pass : passes) value = pass.AllPass(value);
      wet[i] = value;
    }
  for (size_t i = 0; i < samples.size(); i++) samples[i] += wet[i] * sound.echo;
}

int Beats(const Score& score) {
  int beats = 0;
  for (auto& [voice, end] : score.ends) beats = std::max(beats, end);
  return beats;
}
size_t Length(const Score& score) {
  float ringing = 0;  // seconds after its last beat
  for (auto& [voice, end] : score.ends) ringing = std::max(ringing, voice->decay);
  const float seconds = score.sound.beat * static_cast<float>(Beats(score)) + (score.sound.loop ? 0 : ringing + 0.1f);
  return static_cast<size_t>(seconds * Rate);
}

std::string Wave(const Samples& left, const Samples& right, float loudness) {
  float loudest = 1e-6f;
  for (auto* channel : {&left, &right})
    for (float value : *channel) loudest = std::max(loudest, std::abs(value));
  size_t count = left.size();
  while (count > 1 && std::max(std::abs(left[count - 1]), std::abs(right[count - 1])) < loudest / 2000) count--;
  auto bytes = static_cast<uint32_t>(count * 4);
  std::string file(44 + bytes, '\0');
  auto put = [&](size_t at, auto value) { std::memcpy(&file[at], &value, sizeof value); };
  std::memcpy(file.data(), "RIFF\0\0\0\0WAVEfmt ", 16);
  std::memcpy(&file[36], "data", 4);
  put(4, 36 + bytes);
  put(16, 16u);
  put(20, uint16_t{1});
  put(22, uint16_t{2});
  put(24, uint32_t{Rate});
  put(28, uint32_t{Rate * 4});
  put(32, uint16_t{4});
  put(34, uint16_t{16});
  put(40, bytes);
  for (size_t i = 0; i < count; i++)
    for (size_t side = 0; side < 2; side++)
      put(44 + i * 4 + side * 2, static_cast<int16_t>((side ? right : left)[i] / loudest * loudness * 32767));
  return file;
}

std::string Play(const Score& score) {
  Samples channels[2];
  for (Samples& channel : channels) channel.resize(Length(score));
  for (Note note : score.notes) {
    const int round = score.sound.loop ? score.ends.at(note.voice) : Beats(score);
    for (; note.beat < Beats(score); note.beat += round) AddNote(note, score.sound, channels);
  }
  for (size_t side = 0; side < 2; side++) {
    AddEcho(channels[side], score.sound, side * 23);
    constexpr size_t Fade = Rate / 16;  // fades out the reverb at the end
    for (size_t i = 0; i < Fade && !score.sound.loop; i++)
      channels[side][channels[side].size() - 1 - i] *= static_cast<float>(i) / Fade;
  }
  return Wave(channels[0], channels[1], score.sound.loudness);
}

class Reader {
 public:
  std::map<std::string, Voice, std::less<>> voices;
  std::vector<Score> scores;

  void Read(std::string_view text) {
    for (const ContentLine& line : ContentLines(text)) try {
        ReadLine(line);
      } catch (const std::exception& e) {
        throw std::invalid_argument(FormatText("{0}: {1}", line.number, e.what()));
      }
  }

 private:
  void ReadLine(const ContentLine& line) {
    std::string_view rest = line.text;
    std::string first(NextWord(rest));
    if (line.indent > 0) return ReadNotes(first, rest);
    std::string name(NextWord(rest));
    if (first == "voice") return ReadFields(voices[name], rest);
    if (first != "sound")
      throw std::invalid_argument(FormatText("a line must begin with voice or sound, not with '{0}'", first));
    scores.push_back({name, {}, {}, {}});
    ReadFields(scores.back().sound, rest);
  }
  template <class R>
  static void ReadFields(R& record, std::string_view text) {
    while (!text.empty()) {
      std::string_view value = NextPart(text, ' ');
      if (value.empty()) continue;
      std::string_view name = NextPart(value, '=');
      const Field* field = FindField(TypeOf<R>(), name);
      if (!field) throw std::invalid_argument(FormatText("there is no field '{0}'", name));
      ReadText(field->type(), field->In(&record), value);
    }
  }
  void ReadNotes(const std::string& voiceName, std::string_view text) {
    auto voice = voices.find(voiceName);
    if (voice == voices.end() || scores.empty())
      throw std::invalid_argument(FormatText("there is no voice '{0}'", voiceName));
    Score& score = scores.back();
    int& beat = score.ends[&voice->second];
    size_t chord = score.notes.size();  // the notes that `-` holds
    for (std::string_view word = NextWord(text); !word.empty(); word = NextWord(text)) {
      if (word == "|") continue;
      if (word == "-")
        for (size_t i = chord; i < score.notes.size(); i++) score.notes[i].beats++;
      else
        chord = score.notes.size();
      while (word != "-" && word != "." && !word.empty())
        score.notes.push_back({&voice->second, Pitch(NextPart(word, '+')), beat, 1});
      beat++;
    }
  }
};
}  // namespace

int main(int count, char** arguments) {
  if (count != 3) {
    std::fprintf(stderr, "usage: make_sounds SOURCE_FOLDER TARGET_FOLDER\n");
    return 2;
  }
  const std::string folder = arguments[1];
  for (const std::string& file : File::List(folder)) try {
      Reader reader;  // voices belong to their file
      reader.Read(File::Read(folder + "/" + file));
      for (const Score& score : reader.scores)
        File::Write(std::string(arguments[2]) + "/" + score.name + ".wav", Play(score));
    } catch (const std::exception& e) {
      std::fprintf(stderr, "%s/%s:%s\n", folder.c_str(), file.c_str(), e.what());
      return 1;
    }
}
